#include "NewSubtitleShortcut.h"

#include "QVXProjectSetting.h"
#include "QVXShortCutItem.h"

namespace {

const QString kGroup = QStringLiteral("SUBTITLE_ITEM");
const QString kKey = QStringLiteral("newBlockShortcut_key");
const QString kModifiers = QStringLiteral("newBlockShortcut_modif");

int storedNumber(const QString &name, int defaultValue)
{
    return QVXProjectSetting::GetItemValue(kGroup, name, QString::number(defaultValue)).toInt();
}

}  // namespace

NewSubtitleShortcut NewSubtitleShortcut::read()
{
    return {static_cast<Qt::Key>(storedNumber(kKey, Qt::Key_Return)),
            Qt::KeyboardModifiers(storedNumber(kModifiers, Qt::NoModifier))};
}

void NewSubtitleShortcut::save() const
{
    QVXProjectSetting::SetItemValue(kGroup, kKey, QString::number(key));
    QVXProjectSetting::SetItemValue(kGroup, kModifiers,
                                    QString::number(static_cast<int>(modifiers)));
}

NewSubtitleShortcut NewSubtitleShortcut::withoutKeypad() const
{
    return {key == Qt::Key_Enter ? Qt::Key_Return : key, modifiers & ~Qt::KeypadModifier};
}

QKeySequence NewSubtitleShortcut::sequence() const
{
    const NewSubtitleShortcut plain = withoutKeypad();
    return QKeySequence(static_cast<int>(plain.modifiers) | plain.key);
}

QString NewSubtitleShortcut::text() const
{
#ifdef Q_OS_MACOS
    return QVXShortCutItem::getShortCutString(key, modifiers).trimmed();
#else
    return sequence().toString(QKeySequence::NativeText);
#endif
}
