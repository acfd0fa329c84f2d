#include "QSubtitlePreferWgt.h"

#include "NewSubtitleShortcut.h"
#include "ProductColors.h"
#include "QInitCtrlStyle.h"
#include "QVXAppShortcutManager.h"
#include "QVXLineEditEx.h"
#include "QVXMessageBox.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"
#include "QVXSpinBox.h"

#include <QLabel>
#include <QShortcut>

namespace {

constexpr int kDefaultLength = 3000;

const QString kGroup = QStringLiteral("SUBTITLE_ITEM");
const QString kLengthKey = QStringLiteral("newBlockLength");

}  // namespace

QSubtitlePreferWgt::QSubtitlePreferWgt(QWidget *parent)
    : QBasePreferWgt(parent)
    , m_lengthLabel(new QLabel(this))
    , m_unitLabel(new QLabel(this))
    , m_shortcutLabel(new QLabel(this))
    , m_length(new QVXSpinBox(this))
    , m_shortcut(new QVXLineEditEx(this))
    , m_manager(new QVXAppShortcutManager(this))
{
    initCtrl();
    InitShortCut();
    retranslateUi();
}

void QSubtitlePreferWgt::initCtrl()
{
    addTitleLab(getTagName(), 14);
    for (QLabel *label : {m_lengthLabel, m_unitLabel, m_shortcutLabel})
        QInitCtrlStyle::InitLabel(label, 13);

    QInitCtrlStyle::InitSpinBox(m_length, 83, 22);
    m_length->setRange(1, 600000);
    QInitCtrlStyle::InitPalette(m_length, QPalette::WindowText, ProductColors::kInk);
    m_length->setAlignment(Qt::AlignCenter);
    m_storedLength =
        QVXProjectSetting::GetItemValue(kGroup, kLengthKey, QString::number(kDefaultLength))
            .toInt();
    m_length->setValue(m_storedLength);

    QInitCtrlStyle::InitLineEdit(m_shortcut, 153, 22);
    m_shortcut->setBackgroundImage(QVXProjectPath::getResourcePath() +
                                   QLatin1String("/image/Menu/edit_shortCut.png"));
    m_shortcut->setAlignment(Qt::AlignCenter);
    connect(m_shortcut, &QVXLineEditEx::emitShortcutChange, this,
            &QSubtitlePreferWgt::btnShortCutChange);
}

void QSubtitlePreferWgt::InitShortCut()
{
    m_newBlock.setDefaulKeyAndModifier(Qt::Key_Return, Qt::NoModifier);
    const auto stored = NewSubtitleShortcut::read();
    m_newBlock.setKeyAndModifiers(stored.key, stored.modifiers);
    m_newBlock.saveTempKeyAndModifier(false);
    showEditedShortcut();

    const QString folder = QVXProjectPath::getResourcePath(QStringLiteral("shortcut"));
    m_manager->loadShortcutData(folder + QLatin1String("/tempShortcut.xml"),
                                folder + QLatin1String("/shortcutDefault.xml"));
    // Only Qt knows all presses that mean them: where "=" needs Shift, Ctrl+Shift+0 is Ctrl+=.
    const QVXShortcutCombined *others = m_manager->appShortcutCombined();
    for (int i = 0; others && i < others->count(); ++i) {
        NewSubtitleShortcut other;
        others->at(i)->getKeyAndModifiers(other.key, other.modifiers);
        auto *shortcut = new QShortcut(other.sequence(), m_shortcut);
        shortcut->setContext(Qt::WidgetShortcut);
        connect(shortcut, &QShortcut::activated, this,
                [this, other] { btnShortCutChange(other.key, other.modifiers); });
    }
}

void QSubtitlePreferWgt::showEditedShortcut()
{
    Qt::Key key;
    Qt::KeyboardModifiers modifiers;
    m_newBlock.getTempKeyAndModifier(key, modifiers);
    m_shortcut->showShortcut(key, modifiers);
}

void QSubtitlePreferWgt::retranslateUi()
{
    m_lengthLabel->setText(tr("New subtitle block length:"));
    m_unitLabel->setText(tr("ms"));
    m_shortcutLabel->setText(tr("New subtitle block shortcuts:"));
    resetControlLocation();
}

void QSubtitlePreferWgt::resetControlLocation()
{
    QBasePreferWgt::resetControlLocation();
    for (QLabel *label : {m_lengthLabel, m_unitLabel, m_shortcutLabel})
        label->adjustSize();
    m_lengthLabel->move(55, titleLab()->geometry().bottom() + 25);
    placeAfter(m_lengthLabel, m_length);
    placeAfter(m_length, m_unitLabel, 10);
    m_shortcutLabel->move(55, m_lengthLabel->geometry().bottom() + 20);
    placeAfter(m_shortcutLabel, m_shortcut);
}

void QSubtitlePreferWgt::btnShortCutChange(Qt::Key key, Qt::KeyboardModifiers modif)
{
    const QVXShortcutCombined *others = m_manager->appShortcutCombined();
    const NewSubtitleShortcut typed = NewSubtitleShortcut{key, modif}.withoutKeypad();
    if (!others || !others->findSameItem(typed.key, typed.modifiers, -1, false)) {
        m_newBlock.setTempKeyAndModifier(key, modif);
        return;
    }
    showEditedShortcut();
    QVXMessageBox::ShowMessage(
        this,
        tr("The \"%1\" shortcut is already in use.\nPlease enter another shortcut.")
            .arg(typed.text()),
        QString(), QVXMessageBox::ErrorIcon,
        QVXMessageBox::OkButton | QVXMessageBox::FirstIsDefault);
}

void QSubtitlePreferWgt::saveSetting()
{
    if (m_length->value() != m_storedLength) {
        QVXProjectSetting::SetItemValue(kGroup, kLengthKey, QString::number(m_length->value()));
        emit emitBlockLenChange();
    }
    if (!m_newBlock.compareKey()) {
        NewSubtitleShortcut edited;
        m_newBlock.getTempKeyAndModifier(edited.key, edited.modifiers);
        edited.save();
        emit eimtShortcutChange(edited.key, edited.modifiers);
    }
}

void QSubtitlePreferWgt::resetDefault()
{
    Qt::Key key;
    Qt::KeyboardModifiers modifiers;
    m_newBlock.getDefaulKeyAndModifier(key, modifiers);
    m_newBlock.setTempKeyAndModifier(key, modifiers);
    showEditedShortcut();
    m_length->setValue(kDefaultLength);
}
