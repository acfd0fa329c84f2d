#pragma once

#include <QList>
#include <QObject>

class QVXShortCutItem;

/// An ordered list of shortcuts, which it owns.
class QVXShortcutCombined : public QObject
{
    Q_OBJECT

public:
    explicit QVXShortcutCombined(QObject *parent = nullptr);
    ~QVXShortcutCombined() override;

    /// A new item, the caller's until `addStItem`.
    [[nodiscard]] static QVXShortCutItem *createItem();
    void addStItem(QVXShortCutItem *item) { m_items.append(item); }
    /// Both delete nothing: what leaves the list is the caller's again.
    bool removeOne(QVXShortCutItem *item) { return m_items.removeOne(item); }
    void clear() { m_items.clear(); }
    void deleteAll();

    int count() const { return m_items.size(); }
    QVXShortCutItem *at(int index) const { return m_items.at(index); }
    /// -1 when it is not in the list.
    int indexOf(QVXShortCutItem *item) const { return m_items.indexOf(item); }

    /// The first with this id, or null.
    QVXShortCutItem *findIdItem(int id) const;
    /// The first item with another id and this shortcut (`useTemp`: as edited), or null. The empty
    /// shortcut belongs to nobody.
    QVXShortCutItem *findSameItem(Qt::Key key, Qt::KeyboardModifiers modifiers, int exceptId,
                                  bool useTemp) const;

private:
    QList<QVXShortCutItem *> m_items;
};
