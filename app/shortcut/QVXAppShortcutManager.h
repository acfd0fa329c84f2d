#pragma once

#include "QVXShortcutCombined.h"

#include <memory>

/// For callers that attach something of their own to the manager.
class QVXStInfoDelegate
{
public:
    virtual ~QVXStInfoDelegate() = default;
};

/// The shortcuts of the application: those of a default file with the user's keys from a second
/// file. Without the files there are no lists, and nothing is found.
class QVXAppShortcutManager : public QObject
{
    Q_OBJECT

public:
    explicit QVXAppShortcutManager(QObject *parent = nullptr);
    ~QVXAppShortcutManager() override;

    /// Empty paths mean files in the resource folder.
    void loadShortcutData(QString userPath, QString defaultPath);

    /// The user's keys replace those of the application's list. A shortcut that the user gave to
    /// another command is taken away.
    void synchrCombinedItem();
    /// The defaults of the application's list become those of the default file.
    void synchrDefault();
    /// Adds what only the default file has.
    void synchrDefaultItem();

    // Valid until the next `loadShortcutData`; may be null.
    QVXShortcutCombined *appShortcutCombined() const { return m_app.get(); }
    QVXShortcutCombined *getDefaultStCombined() const { return m_default.get(); }

    /// What the user reads for the shortcut with this id.
    QString getStTextForId(int id) const;
    /// -1 when nobody has this shortcut.
    int getShortcutToId(Qt::Key key, Qt::KeyboardModifiers modifiers) const;

    /// Not owned.
    void setShortcutDelegate(QVXStInfoDelegate *delegate) { m_delegate = delegate; }
    QVXStInfoDelegate *getShortcutDelegate() const { return m_delegate; }

private:
    struct Release
    {
        void operator()(QVXShortcutCombined *list) const;
    };
    using List = std::unique_ptr<QVXShortcutCombined, Release>;

    List m_app;
    List m_default;
    List m_user;
    QVXStInfoDelegate *m_delegate = nullptr;
};
