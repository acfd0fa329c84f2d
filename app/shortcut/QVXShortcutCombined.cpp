#include "QVXShortcutCombined.h"

#include "QVXShortCutItem.h"

#include <algorithm>

QVXShortcutCombined::QVXShortcutCombined(QObject *parent)
    : QObject(parent)
{
}

QVXShortcutCombined::~QVXShortcutCombined() = default;

std::unique_ptr<QVXShortCutItem> QVXShortcutCombined::createItem()
{
    return std::make_unique<QVXShortCutItem>();
}

void QVXShortcutCombined::addStItem(std::unique_ptr<QVXShortCutItem> item)
{
    m_items.push_back(std::move(item));
}

std::unique_ptr<QVXShortCutItem> QVXShortcutCombined::removeOne(const QVXShortCutItem *item)
{
    const int index = indexOf(item);
    if (index < 0)
        return nullptr;
    std::unique_ptr<QVXShortCutItem> removed = std::move(m_items[index]);
    m_items.erase(m_items.begin() + index);
    return removed;
}

void QVXShortcutCombined::deleteAll()
{
    m_items.clear();
}

int QVXShortcutCombined::indexOf(const QVXShortCutItem *item) const
{
    const auto found = std::find_if(m_items.begin(), m_items.end(),
                                    [item](const auto &entry) { return entry.get() == item; });
    return found == m_items.end() ? -1 : static_cast<int>(found - m_items.begin());
}

QVXShortCutItem *QVXShortcutCombined::findIdItem(int id) const
{
    for (const auto &item : m_items) {
        if (item->getShortcutId() == id)
            return item.get();
    }
    return nullptr;
}

QVXShortCutItem *QVXShortcutCombined::findSameItem(Qt::Key key, Qt::KeyboardModifiers modifiers,
                                                   int exceptId, bool useTemp) const
{
    if (key == Qt::Key_unknown && modifiers == Qt::NoModifier)
        return nullptr;
    for (const auto &item : m_items) {
        if (item->getShortcutId() != exceptId && item->compareKey(key, modifiers, useTemp))
            return item.get();
    }
    return nullptr;
}
