#include "NewSubtitleShortcut.h"

#include "QVXProjectSetting.h"
#include "QVXShortCutItem.h"

namespace {

const QString s_group = QStringLiteral("SUBTITLE_ITEM");
const QString s_key = QStringLiteral("newBlockShortcut_key");
const QString s_modifiers = QStringLiteral("newBlockShortcut_modif");

int storedNumber(const QString &name, int defaultValue)
{
    return QVXProjectSetting::GetItemValue(s_group, name, QString::number(defaultValue)).toInt();
}

}  // namespace

NewSubtitleShortcut NewSubtitleShortcut::read()
{
    return {static_cast<Qt::Key>(storedNumber(s_key, Qt::Key_Return)),
            Qt::KeyboardModifiers(storedNumber(s_modifiers, Qt::NoModifier))};
}

void NewSubtitleShortcut::save() const
{
    QVXProjectSetting::SetItemValue(s_group, s_key, QString::number(key));
    QVXProjectSetting::SetItemValue(s_group, s_modifiers,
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
