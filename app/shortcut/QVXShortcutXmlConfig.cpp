#include "QVXShortcutXmlConfig.h"

#include "QVXShortCutItem.h"
#include "QVXShortcutCombined.h"
#include "WholeFile.h"

#include <QDomDocument>
#include <QFile>
#include <QSaveFile>

namespace {

const QString kRoot = QStringLiteral("ROOTITEM");
const QString kId = QStringLiteral("id");
const QString kShortcut = QStringLiteral("shortcut");

}  // namespace

QVXShortcutCombined *QVXShortcutXmlConfig::analysisXml(const QString &path)
{
    QDomDocument document;
    if (!isValidFile(path, document))
        return nullptr;
    auto *list = new QVXShortcutCombined;
    const QDomNodeList nodes = document.documentElement().childNodes();
    for (int i = 0; i < nodes.count(); ++i) {
        const QDomElement element = nodes.at(i).toElement();
        QVXShortCutItem *item = QVXShortcutCombined::createItem();
        item->setShortcutId(element.attribute(kId).toInt());
        Qt::Key key = Qt::Key_unknown;
        Qt::KeyboardModifiers modifiers;
        if (QVXShortCutItem::analysisKeyAndmodifier(element.attribute(kShortcut), key, modifiers))
            item->setKeyAndModifiers(key, modifiers);
        list->addStItem(item);
    }
    return list;
}

void QVXShortcutXmlConfig::releaseCombined(QVXShortcutCombined *list)
{
    delete list;
}

bool QVXShortcutXmlConfig::isValidFile(const QString &path, QDomDocument &document)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    QString error;
    if (!document.setContent(&file, &error)) {
        qWarning("Warning QVXShortcutXmlConfig::isValidFile: %s", qPrintable(error));
        document = QDomDocument();
        document.appendChild(document.createElement(kRoot));
    }
    return true;
}

void QVXShortcutXmlConfig::saveShortcutItem(const QString &path, const QVXShortcutCombined *list,
                                            bool useTemp)
{
    if (!list || path.isEmpty())
        return;
    QDomDocument document;
    QDomElement root = document.createElement(kRoot);
    document.appendChild(root);
    for (int i = 0; i < list->count(); ++i) {
        const QVXShortCutItem &item = *list->at(i);
        Qt::Key key;
        Qt::KeyboardModifiers modifiers;
        if (useTemp)
            item.getTempKeyAndModifier(key, modifiers);
        else
            item.getKeyAndModifiers(key, modifiers);
        QDomElement element = document.createElement(QStringLiteral("st_item"));
        element.setAttribute(kId, item.getShortcutId());
        element.setAttribute(kShortcut,
                             QStringLiteral("%1*%2").arg(static_cast<uint>(modifiers)).arg(key));
        element.setAttribute(QStringLiteral("describe"), item.getDescribe());
        element.setAttribute(QStringLiteral("keyboard"), item.getShortCut(useTemp));
        root.appendChild(element);
    }
    SaveXml(path, document);
}

void QVXShortcutXmlConfig::SaveXml(const QString &path, const QDomDocument &document)
{
    QSaveFile file(path);
    const QByteArray text = document.toByteArray(4);
    if (!file.open(QIODevice::WriteOnly) || file.write(text) != text.size() || !commitWhole(file))
        qWarning("error::ParserXML->writeOperateXml->file.open\n");
}
