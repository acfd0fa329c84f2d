#pragma once

#include <QObject>

#include <memory>
#include <vector>

class QVXShortCutItem;

/// An ordered list of shortcuts, which it owns.
class QVXShortcutCombined : public QObject
{
    Q_OBJECT

public:
    explicit QVXShortcutCombined(QObject *parent = nullptr);
    ~QVXShortcutCombined() override;

    /// An item for `addStItem`.
    static std::unique_ptr<QVXShortCutItem> createItem();
    void addStItem(std::unique_ptr<QVXShortCutItem> item);
    /// Gives the item back to the caller; null when it is not in the list.
    std::unique_ptr<QVXShortCutItem> removeOne(const QVXShortCutItem *item);
    void deleteAll();

    int count() const { return static_cast<int>(m_items.size()); }
    QVXShortCutItem *at(int index) const { return m_items[index].get(); }
    /// -1 when it is not in the list.
    int indexOf(const QVXShortCutItem *item) const;

    /// The first with this id, or null.
    QVXShortCutItem *findIdItem(int id) const;
    /// The first item with another id and this shortcut (`useTemp`: as edited), or null. The empty
    /// shortcut belongs to nobody.
    QVXShortCutItem *findSameItem(Qt::Key key, Qt::KeyboardModifiers modifiers, int exceptId,
                                  bool useTemp) const;

private:
    std::vector<std::unique_ptr<QVXShortCutItem>> m_items;
};
