#include "QVXAboutDlg.h"

#include "ProductInfo.h"
#include "QProjectConfig.h"
#include "QVXInitStyleManager.h"
#include "QVXProjectPath.h"

#include <QDesktopServices>
#include <QLabel>
#include <QPainter>
#include <QUrl>

namespace {

QString image(const char *name)
{
    return QVXProjectPath::getResourcePath() + QLatin1String("/image/") + QLatin1String(name);
}

}  // namespace

QVXAboutDlg::QVXAboutDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_title(new QLabel(this))
    , m_version(new QLabel(this))
    , m_visit(new QLabel(this))
    , m_link(new QLabel(this))
    , m_icon(image("common/icon600x600.png"))
{
    Init();
    InitCtrl();
    setHomeUrl(ProductInfo::homeAddress());
}

void QVXAboutDlg::Init()
{
    QVXInitStyleManager::getInstance()->InitStyle(this, VX_UI::VXDialog,
                                                  QStringLiteral("VXABOUT_DLG"), QString());
    setDlgTitle(tr("About"));
    const QMargins margins = QProjectConfig::getProjectConfig()->getTransparentMargins();
    setFixedSize(QSize(400, 240).grownBy(margins));
}

void QVXAboutDlg::InitCtrl()
{
    addClosingBtn();
    addMinBtn(image("btn_min.png"), true);
    addMaxBtn(image("btn_max.png"), true);

    QFont font = QProjectConfig::getProjectConfig()->font();
    for (QLabel *label : {m_title, m_version, m_visit, m_link}) {
        // In pixels, as the places are: the lines would overlap on screens with many dots per inch.
        font.setPixelSize(label == m_title ? 15 : 13);
        label->setFont(font);
        label->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
        setLabelStyle(*label);
    }
    m_title->setText(ProductInfo::name());
    m_version->setText(QStringLiteral("%1 %2").arg(tr("Version"), ProductInfo::version()));
    m_visit->setText(tr("Visit:"));
    m_link->setTextInteractionFlags(Qt::LinksAccessibleByMouse | Qt::LinksAccessibleByKeyboard);
    connect(m_link, &QLabel::linkActivated, this, &QVXAboutDlg::OnClickHome);
}

void QVXAboutDlg::setLabelStyle(QLabel &label)
{
    QPalette palette;
    palette.setColor(QPalette::WindowText,
                     QVXInitStyleManager::getInstance()->projectPalette().text);
    label.setPalette(palette);
}

void QVXAboutDlg::setHomeUrl(const QString &url)
{
    m_homeUrl = url;
    const QColor color = QVXInitStyleManager::getInstance()->projectPalette().highlight;
    m_link->setText(QStringLiteral("<a style='color: %1' href='%2'>%2</a>")
                        .arg(color.name(), url.toHtmlEscaped()));
    m_visit->setVisible(!url.isEmpty());
    m_link->setVisible(!url.isEmpty());
    resetControlLocation();
}

void QVXAboutDlg::OnClickHome(QString)
{
    if (!m_homeUrl.isEmpty())
        QDesktopServices::openUrl(QUrl(m_homeUrl, QUrl::TolerantMode));
}

void QVXAboutDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_title->adjustSize();
    m_title->move(140, 80);
    m_version->setGeometry(140, 100, width() - 141, 20);
    m_visit->adjustSize();
    m_visit->setGeometry(50, 150, m_visit->width(), 21);
    m_link->adjustSize();
    m_link->setGeometry(m_visit->geometry().right() + 5, 150, m_link->width(), 21);
}

void QVXAboutDlg::paintEvent(QPaintEvent *event)
{
    QVXStandardDialog::paintEvent(event);
    if (m_icon.isNull())
        return;
    const qreal ratio = devicePixelRatioF();
    if (m_shownIcon.isNull() || m_shownIcon.devicePixelRatio() != ratio) {
        m_shownIcon =
            m_icon.scaled(QSize(70, 70) * ratio, Qt::KeepAspectRatio, Qt::SmoothTransformation);
        m_shownIcon.setDevicePixelRatio(ratio);
    }
    QPainter(this).drawPixmap(50, 60, m_shownIcon);
}
