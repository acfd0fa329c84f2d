#include "QMainDialog.h"

#include "QMainWidget.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"

QMainDialog::QMainDialog(QWidget *parent)
    : QSubrOutlineDialog(parent)
{
    setFixedSize(1040, 750);
    setStretchPolicy(3);
    Init();
}

void QMainDialog::Init()
{
    setTitleRect({0, 1, 0, 0});
    setAlignment(Qt::AlignCenter);
    setBackgrounColor(Qt::white);
    addClosingBtn();
    m_workspace = new QMainWidget(this);
    retranslateUi();
}

void QMainDialog::retranslateUi()
{
    setDlgTitle(tr("Subtitle Editor"));
    m_workspace->retranslateUi();
}

void QMainDialog::languageChange(const QString &name)
{
    const QString list = QVXProjectPath::getResourcePath("Language/Language.xml");
    QVXProjectSetting::setLanguageType(QVXProjectSetting::GetLanguageFile(list, name).second);
}

void QMainDialog::moveEvent(QMoveEvent *event)
{
    QSubrOutlineDialog::moveEvent(event);
    if (m_workspace)
        m_workspace->updateGestureOperatingPos();
}

void QMainDialog::changeEvent(QEvent *event)
{
    QSubrOutlineDialog::changeEvent(event);
    if (m_workspace)
        m_workspace->updateGestureOperatingPos();
}

void QMainDialog::resetControlLocation()
{
    QSubrOutlineDialog::resetControlLocation();
    if (!m_workspace)
        return;
    const int top = closeBtn()->geometry().bottom() + 5;
    m_workspace->setGeometry(0, top, width(), height() - top);
}
