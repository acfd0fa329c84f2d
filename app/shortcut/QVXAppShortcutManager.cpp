#include "QVXAppShortcutManager.h"

#include "QVXProjectPath.h"
#include "QVXShortCutItem.h"
#include "QVXShortcutXmlConfig.h"

QVXAppShortcutManager::QVXAppShortcutManager(QObject *parent)
    : QObject(parent)
{
}

QVXAppShortcutManager::~QVXAppShortcutManager() = default;

void QVXAppShortcutManager::Release::operator()(QVXShortcutCombined *list) const
{
    QVXShortcutXmlConfig::releaseCombined(list);
}

void QVXAppShortcutManager::loadShortcutData(QString userPath, QString defaultPath)
{
    if (userPath.isEmpty())
        userPath = QVXProjectPath::getResourcePath() + QLatin1String("/shortcut.xml");
    if (defaultPath.isEmpty())
        defaultPath = QVXProjectPath::getResourcePath() + QLatin1String("/shortcutDefault.xml");
    m_user.reset(QVXShortcutXmlConfig::analysisXml(userPath));
    m_app.reset(QVXShortcutXmlConfig::analysisXml(defaultPath));
    m_default.reset(QVXShortcutXmlConfig::analysisXml(defaultPath));
    synchrCombinedItem();
    synchrDefault();
}

void QVXAppShortcutManager::synchrCombinedItem()
{
    if (!m_app || !m_user)
        return;
    for (int i = 0; i < m_app->count(); ++i) {
        QVXShortCutItem *item = m_app->at(i);
        Qt::Key key;
        Qt::KeyboardModifiers modifiers;
        if (const QVXShortCutItem *own = m_user->findIdItem(item->getShortcutId())) {
            own->getKeyAndModifiers(key, modifiers);
            item->setKeyAndModifiers(key, modifiers);
        } else {
            item->getKeyAndModifiers(key, modifiers);
            if (m_user->findSameItem(key, modifiers, item->getShortcutId(), false))
                item->clearShortcut(false);
        }
    }
}

void QVXAppShortcutManager::synchrDefault()
{
    if (!m_app || !m_default)
        return;
    for (int i = 0; i < m_app->count(); ++i) {
        QVXShortCutItem *item = m_app->at(i);
        if (const QVXShortCutItem *factory = m_default->findIdItem(item->getShortcutId())) {
            Qt::Key key;
            Qt::KeyboardModifiers modifiers;
            factory->getKeyAndModifiers(key, modifiers);
            item->setDefaulKeyAndModifier(key, modifiers);
        }
    }
}

void QVXAppShortcutManager::synchrDefaultItem()
{
    if (!m_app || !m_default)
        return;
    for (int i = 0; i < m_default->count(); ++i) {
        const QVXShortCutItem &factory = *m_default->at(i);
        const int id = factory.getShortcutId();
        if (m_app->findIdItem(id))
            continue;
        QVXShortCutItem *item = QVXShortcutCombined::createItem();
        item->setShortcutId(id);
        Qt::Key key;
        Qt::KeyboardModifiers modifiers;
        factory.getKeyAndModifiers(key, modifiers);
        if (!m_app->findSameItem(key, modifiers, id, false))
            item->setKeyAndModifiers(key, modifiers);
        m_app->addStItem(item);
    }
}

QString QVXAppShortcutManager::getStTextForId(int id) const
{
    const QVXShortCutItem *item = m_app ? m_app->findIdItem(id) : nullptr;
    return item ? item->getShortCut(false) : QString();
}

int QVXAppShortcutManager::getShortcutToId(Qt::Key key, Qt::KeyboardModifiers modifiers) const
{
    if (!m_app)
        return -1;
    for (int i = 0; i < m_app->count(); ++i) {
        if (m_app->at(i)->compareKey(key, modifiers, false))
            return m_app->at(i)->getShortcutId();
    }
    return -1;
}
