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

const QString kPathGroup = QStringLiteral("Open_path");
const QString kPathKey = QStringLiteral("Open_path_value");
const QString kOutputGroup = QStringLiteral("OutPut_path");
const QString kOutputKey = QStringLiteral("path_value");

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
    QVXProjectSetting::SetItemValue(kPathGroup, kPathKey, m_globalPath);
}

QString QInitProject::getGlobalPath()
{
    if (m_globalPath.isEmpty()) {
        m_globalPath = QVXProjectSetting::GetItemValue(
            kPathGroup, kPathKey, QVXProjectPath::getDocumentPath(QString(), QString()));
    }
    return m_globalPath;
}

void QInitProject::setOutputPath(const QString &path)
{
    QVXProjectSetting::SetItemValue(kOutputGroup, kOutputKey, path);
}

QString QInitProject::getOutputPath()
{
    return QVXProjectSetting::GetItemValue(kOutputGroup, kOutputKey, defaultOutputPath());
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

    const QColor ink = ProductColors::kInk;
    const QColor colors[] = {ink, ink, ink, ProductColors::kGrey};
    std::copy(std::begin(colors), std::end(colors), option->btnTextColor);
    std::fill(std::begin(option->defaultBtnTextColor), std::end(option->defaultBtnTextColor),
              ProductColors::kWhite);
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
