#include "QVXShortcutCombined.h"

#include "QVXShortCutItem.h"

QVXShortcutCombined::QVXShortcutCombined(QObject *parent)
    : QObject(parent)
{
}

QVXShortcutCombined::~QVXShortcutCombined()
{
    deleteAll();
}

QVXShortCutItem *QVXShortcutCombined::createItem()
{
    return new QVXShortCutItem;
}

void QVXShortcutCombined::deleteAll()
{
    qDeleteAll(m_items);
    clear();
}

QVXShortCutItem *QVXShortcutCombined::findIdItem(int id) const
{
    for (QVXShortCutItem *item : m_items) {
        if (item->getShortcutId() == id)
            return item;
    }
    return nullptr;
}

QVXShortCutItem *QVXShortcutCombined::findSameItem(Qt::Key key, Qt::KeyboardModifiers modifiers,
                                                   int exceptId, bool useTemp) const
{
    if (key == Qt::Key_unknown && modifiers == Qt::NoModifier)
        return nullptr;
    for (QVXShortCutItem *item : m_items) {
        if (item->getShortcutId() != exceptId && item->compareKey(key, modifiers, useTemp))
            return item;
    }
    return nullptr;
}
