#include "QInitProject.h"

#include "ProductColors.h"
#include "ProductInfo.h"
#include "QProjectConfig.h"
#include "QVXMessageBox.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"

#include <QCoreApplication>
#include <QWidget>

#include <algorithm>

namespace {

constexpr int kTopBand = 22;
constexpr int kBottomBand = 50;

const QString s_pathGroup = QStringLiteral("Open_path");
const QString s_pathKey = QStringLiteral("Open_path_value");
const QString s_outputGroup = QStringLiteral("OutPut_path");
const QString s_outputKey = QStringLiteral("path_value");

}  // namespace

QString QInitProject::m_globalPath;

void QInitProject::InitProject(QWidget *window)
{
    QProjectConfig *config = QProjectConfig::getProjectConfig();
    config->setCompanyName(ProductInfo::company());
    config->setProjectName(ProductInfo::name());
    config->setProjectShortName(ProductInfo::shortName());
    config->setTransparentMargins(1);
    config->setDlgTopAndBottom(kTopBand, kBottomBand);
    config->setFont(window->font());
    InitMessageBox();
}

void QInitProject::InitMessageBox()
{
    QVXMessageBox::setOptionCallback(MessageBoxOptionCallback);
}

void QInitProject::releseProject()
{
    QProjectConfig::releaseProjectConfig();
}

void QInitProject::setGlobalPath(QString path)
{
    m_globalPath = path.isEmpty() ? QVXProjectPath::getDocumentPath(QString(), QString()) : path;
    QVXProjectSetting::SetItemValue(s_pathGroup, s_pathKey, m_globalPath);
}

QString QInitProject::getGlobalPath()
{
    if (m_globalPath.isEmpty()) {
        m_globalPath = QVXProjectSetting::GetItemValue(
            s_pathGroup, s_pathKey, QVXProjectPath::getDocumentPath(QString(), QString()));
    }
    return m_globalPath;
}

void QInitProject::setOutputPath(const QString &path)
{
    QVXProjectSetting::SetItemValue(s_outputGroup, s_outputKey, path);
}

QString QInitProject::getOutputPath()
{
    return QVXProjectSetting::GetItemValue(s_outputGroup, s_outputKey, defaultOutputPath());
}

QString QInitProject::defaultOutputPath()
{
    return QVXProjectPath::getDocumentPath(QString(), QString()) + QLatin1String("/Export/");
}

void MessageBoxOptionCallback(QVXMessageBoxOption *option)
{
    if (!option)
        return;
    option->okText = QCoreApplication::translate("QInitProject", "OK");
    option->cancelText = QCoreApplication::translate("QInitProject", "Cancel");
    option->yesText = QCoreApplication::translate("QInitProject", "Yes");
    option->noText = QCoreApplication::translate("QInitProject", "No");

    const QColor ink = ProductColors::ink;
    const QColor colors[] = {ink, ink, ink, ProductColors::grey};
    std::copy(std::begin(colors), std::end(colors), option->btnTextColor);
    std::fill(std::begin(option->defaultBtnTextColor), std::end(option->defaultBtnTextColor),
              ProductColors::white);
    option->defaultBtnImage =
        QVXProjectPath::getResourcePath() + QLatin1String("/image/common/btn_common1.png");

    option->palette.setColor(QPalette::WindowText, ink);
    option->palette.setColor(QPalette::Text, ink);
    for (QFont *font : {&option->titleFont, &option->messageFont}) {
        font->setFamily(QStringLiteral("helvetica neue"));
        font->setPixelSize(13);
    }
    option->topHeight = kTopBand;
    option->bottomHeight = kBottomBand;
    option->iconOffset = -7;
}
