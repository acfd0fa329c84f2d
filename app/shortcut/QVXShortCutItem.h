#pragma once

#include <QKeySequence>
#include <QObject>
#include <QString>

/// A keyboard shortcut with its number and name. Besides the key in force it keeps the one that is
/// being edited and the one of the factory. Key_unknown without modifiers means none.
class QVXShortCutItem : public QObject
{
    Q_OBJECT

public:
    explicit QVXShortCutItem(QObject *parent = nullptr);

    /// The same in all files.
    void setShortcutId(int id) { m_id = id; }
    int getShortcutId() const { return m_id; }
    /// Free for the caller.
    void setIndex(int index) { m_index = index; }
    int Index() const { return m_index; }
    void setDescribe(const QString &text) { m_description = text; }
    QString getDescribe() const { return m_description; }

    void setKeyAndModifiers(Qt::Key key, Qt::KeyboardModifiers modifiers);
    void getKeyAndModifiers(Qt::Key &key, Qt::KeyboardModifiers &modifiers) const;
    void setTempKeyAndModifier(Qt::Key key, Qt::KeyboardModifiers modifiers);
    void getTempKeyAndModifier(Qt::Key &key, Qt::KeyboardModifiers &modifiers) const;
    void setDefaulKeyAndModifier(Qt::Key key, Qt::KeyboardModifiers modifiers);
    void getDefaulKeyAndModifier(Qt::Key &key, Qt::KeyboardModifiers &modifiers) const;
    /// The key in force, with `<`, `>` and `?` as the keys that carry these signs with Shift.
    void getUiKeyAndModifier(Qt::Key &key, Qt::KeyboardModifiers &modifiers) const;
    /// The first key of the sequence comes into force.
    void setKeySequence(const QKeySequence &sequence);

    // `useTemp` means the key being edited, else it is the one in force.

    /// Brings the edited key into force, or gives the edit up.
    void saveTempKeyAndModifier(bool commit);
    /// Whether the edited key is the one in force.
    bool compareKey() const;
    bool compareKey(const QVXShortCutItem *other, bool useTemp) const;
    bool compareKey(Qt::Key key, Qt::KeyboardModifiers modifiers, bool useTemp) const;
    void clearShortcut(bool useTemp);
    QString getShortCut(bool useTemp) const;

    /// As the user reads it: "⇧ + ⌘ + S".
    static QString getShortCutString(Qt::Key key, Qt::KeyboardModifiers modifiers);
    static QString ModifiersConvertString(Qt::KeyboardModifiers modifiers);
    /// Empty for keys without a name here.
    static QString KeycodeConvertString(Qt::Key key);
    /// Reads "modifiers*key"; without a "*" it is false and nothing is set.
    static bool analysisKeyAndmodifier(const QString &text, Qt::Key &key,
                                       Qt::KeyboardModifiers &modifiers);

    // Hot keys that work while another program has the keyboard. Only macOS offers them; elsewhere
    // they are never registered.

    bool registerHotKey() { return false; }
    bool unregisterHotKey() { return false; }
    bool unregisterHotKey(Qt::Key, Qt::KeyboardModifiers) { return false; }
    bool isRegisterSuccess() const { return false; }
    /// Key of the American layout; 0 for all others and for A.
    static quint32 nativeKeycode(Qt::Key key);
    static quint32 nativeModifiers(Qt::KeyboardModifiers modifiers);
    void activateShortcut() { emit activated(); }

signals:
    void activated();

private:
    struct Shortcut
    {
        Qt::Key key = Qt::Key_unknown;
        Qt::KeyboardModifiers modifiers;

        bool operator==(const Shortcut &other) const
        {
            return key == other.key && modifiers == other.modifiers;
        }
    };
    const Shortcut &shortcut(bool useTemp) const { return useTemp ? m_edited : m_current; }

    int m_id = -1;
    int m_index = -1;
    QString m_description;
    Shortcut m_current;
    Shortcut m_edited;
    Shortcut m_default;
};
