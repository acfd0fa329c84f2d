#include "GeneralWidget.h"

#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "QVXComboBox.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"
#include "YesNoSetting.h"

#include <QLabel>

namespace {

const QString kLanguageGroup = QStringLiteral("Language_item");
const QString kLanguageKey = QStringLiteral("Language_Name");

constexpr int kMinimise = 0;
constexpr int kExit = 1;

QString resource(const char *path)
{
    return QVXProjectPath::getResourcePath() + QLatin1String(path);
}

QString languageList()
{
    return resource("/Language/Language.xml");
}

}  // namespace

GeneralWidget::GeneralWidget(QWidget *parent)
    : QBasePreferWgt(parent)
    , m_languageLabel(new QLabel(this))
    , m_updateLabel(new QLabel(this))
    , m_closeLabel(new QLabel(this))
    , m_resetLabel(new QLabel(this))
    , m_language(new QVXComboBox(this))
    , m_update(new QVXCheckBox(this))
    , m_close(new QVXComboBox(this))
    , m_reset(new QVXBaseButton(this))
{
    InitBtn();
    retranslateUi();
}

void GeneralWidget::InitBtn()
{
    addTitleLab(getTagName(), 14);
    for (QLabel *label : {m_languageLabel, m_updateLabel, m_closeLabel, m_resetLabel})
        QInitCtrlStyle::InitLabel(label, 12);
    QInitCtrlStyle::InitVXCombox1(m_language, 120, 22);
    QInitCtrlStyle::InitVXCombox1(m_close, 140, 22);  // for "Minimize to Tray"

    m_update->setCheckImage(resource("/image/Menu/button_on.png"),
                            resource("/image/Menu/button_off.png"), QString(), true);
    m_update->adjustSize();
    m_storedUpdate = YesNoSettings::kUpdateAutomatically.isOn();
    m_update->setChecked(m_storedUpdate);

    m_close->addItems({tr("Minimize to Tray"), tr("Exit")});
    m_storedExit = YesNoSettings::kExitOnClose.isOn();
    m_close->setCurrentIndex(m_storedExit ? kExit : kMinimise);

    QInitCtrlStyle::InitVXButton(m_reset, 51, 22);
    connect(m_reset, &QVXBaseButton::clicked, this, &GeneralWidget::OnBtnReset);

    InitLanguage();
    m_languageLabel->hide();
    m_language->hide();
}

void GeneralWidget::InitLanguage()
{
    const QStringList names = QVXProjectSetting::GetLanguage(languageList());
    m_language->addItems(names);
    const QString stored =
        QVXProjectSetting::GetItemValue(kLanguageGroup, kLanguageKey, QStringLiteral("English"));
    m_storedLanguage = qMax(0, names.indexOf(stored));
    m_language->setCurrentIndex(m_storedLanguage);
    connect(m_language, QOverload<int>::of(&QComboBox::activated), this,
            &GeneralWidget::languageChange);
}

void GeneralWidget::retranslateUi()
{
    m_close->setItemText(kMinimise, tr("Minimize to Tray"));
    m_close->setItemText(kExit, tr("Exit"));
    m_reset->setText(tr("Reset"));
    const auto setText = [](QLabel *label, const QString &text) {
        QInitCtrlStyle::InitLabelSize(label, 300, text, Qt::ElideMiddle);
    };
    setText(m_languageLabel, tr("Language:"));
    setText(m_updateLabel, tr("Automatically check for updates:"));
    setText(m_closeLabel, tr("When close the main interface:"));
    setText(m_resetLabel, tr("Reset all program warning:"));
    InitCtrl();
}

void GeneralWidget::InitCtrl()
{
    constexpr int kLeft = 55;
    m_updateLabel->move(kLeft, titleLab()->geometry().bottom() + 25);
    m_languageLabel->move(m_updateLabel->pos());
    m_closeLabel->move(kLeft, m_updateLabel->geometry().bottom() + 20);
    m_resetLabel->move(kLeft, m_closeLabel->geometry().bottom() + 20);
    placeAfter(m_languageLabel, m_language);
    placeAfter(m_updateLabel, m_update);
    placeAfter(m_closeLabel, m_close);
    placeAfter(m_resetLabel, m_reset);
}

void GeneralWidget::saveSetting()
{
    if (m_update->isChecked() != m_storedUpdate) {
        YesNoSettings::kUpdateAutomatically.store(m_update->isChecked());
        emit sendUpdate(m_update->isChecked());
    }
    const bool exit = m_close->currentIndex() == kExit;
    if (exit != m_storedExit)
        YesNoSettings::kExitOnClose.store(exit);
    if (getChangeLanguage()) {
        QVXProjectSetting::SetItemValue(kLanguageGroup, kLanguageKey, m_language->currentText());
        emit emitLangugeChangeSet(true);
    }
    if (m_resetReminders)
        ResetConfig();
    m_resetReminders = false;
}

bool GeneralWidget::getChangeLanguage() const
{
    return m_language->count() > 0 && m_language->currentIndex() != m_storedLanguage;
}

void GeneralWidget::ResetConfig()
{
    for (const YesNoSetting &question :
         {YesNoSettings::kAskOnClose, YesNoSettings::kAskBeforeListGoes,
          YesNoSettings::kAskBeforeTrackGoes})
        question.store(true);
}

void GeneralWidget::resetDefault()
{
    m_close->setCurrentIndex(kExit);
    m_language->setCurrentIndex(0);
    languageChange(0);
    m_update->setChecked(false);
}

void GeneralWidget::languageChange(int)
{
    const QPair<QString, QString> language =
        QVXProjectSetting::GetLanguageFile(languageList(), m_language->currentText());
    QVXProjectSetting::setLanguageType(language.second);
    emit sendLanguageName(resource("/Language/") + language.first);
}
