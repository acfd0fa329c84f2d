#include "QVXMessageBox.h"

#include "DeliberateAnswer.h"
#include "QProjectConfig.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"

#include <QFontMetrics>
#include <QPainter>
#include <QScreen>

#include <algorithm>

namespace {

constexpr int kSide = 21;
constexpr int kIconSize = 40;
constexpr int kMessageBesideIcon = 76;
constexpr int kMessageWidth = 400;
constexpr int kLeastWidth = 322;
constexpr int kButtonGap = 11;
constexpr int kMessageFlags = Qt::AlignLeft | Qt::AlignTop | Qt::TextWordWrap;

void (*s_optionCallback)(QVXMessageBoxOption *) = nullptr;

QVXMessageBoxOption defaultOption()
{
    const QString common = QVXProjectPath::getResourcePath() + QLatin1String("/image/common/");
    QVXMessageBoxOption option;
    option.okText = QVXMessageBox::tr("OK");
    option.cancelText = QVXMessageBox::tr("Cancel");
    option.yesText = QVXMessageBox::tr("Yes");
    option.noText = QVXMessageBox::tr("No");
    option.btnImage = common + QLatin1String("btn_common.png");
    option.defaultBtnImage = option.btnImage;
    option.bgImage = common + QLatin1String("bg_2.png");
    option.closeImage = QVXProjectPath::getResourcePath() + QLatin1String("/image/btn_close.png");
    option.iconImage[QVXMessageBox::WarningIcon] = common + QLatin1String("msg_warning.png");
    option.iconImage[QVXMessageBox::SuccessIcon] = common + QLatin1String("msg_success.png");
    option.iconImage[QVXMessageBox::ErrorIcon] = common + QLatin1String("msg_error.png");
    option.iconImage[QVXMessageBox::HelpIcon] = common + QLatin1String("msg_help.png");
    return option;
}

}  // namespace

QVXMessageBox::QVXMessageBox(QWidget *parent)
    : QVXDialog(parent)
    , m_option(defaultOption())
    , m_closeButton(new QVXBaseButton(this))
{
    if (s_optionCallback)
        s_optionCallback(&m_option);
    initLook();
    m_closeButton->setButtonImage(m_option.closeImage, true);
    m_closeButton->setFocusPolicy(Qt::NoFocus);
    m_closeButton->setToolTip(tr("Close"));
    connect(m_closeButton, &QVXBaseButton::clicked, this, &QVXMessageBox::reject);
}

void QVXMessageBox::initLook()
{
    setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint);
    setAttribute(Qt::WA_TranslucentBackground);
    setPalette(m_option.palette);
    setFont(m_option.titleFont);

    // The colour shows only when the picture is missing: a translucent window would be invisible.
    setBackgrounColor(Qt::white);
    setBackgroundImage(m_option.bgImage, true);
    const rectSize corner{58, 58};
    setGridViewInfo(corner, corner, corner, corner);
    setStretchPolicy(0);
    setMoveTopHeight(m_option.topHeight + 1);

    const QString title = QProjectConfig::getProjectConfig()->projectName();
    setWindowTitle(title);
    setDlgTitle(title);
    setTitleRect({0, 1, 0, 0});
    setAlignment(Qt::AlignCenter);
}

void QVXMessageBox::setMessage(const QString &message)
{
    m_message = message;
    update();
}

void QVXMessageBox::setMessageIcon(Icon icon)
{
    const QString path = m_option.iconImage[icon];
    m_icon = path.isEmpty() ? QImage() : QImage(path);
    update();
}

void QVXMessageBox::addButton(const QString &text, int resultCode, bool isDefault)
{
    auto *button = new QVXBaseButton(this);
    button->setButtonImage(isDefault ? m_option.defaultBtnImage : m_option.btnImage, true);
    const QColor *colors = isDefault ? m_option.defaultBtnTextColor : m_option.btnTextColor;
    button->setTextColor(colors[0], colors[1], colors[2], colors[3]);
    button->setFont(m_option.messageFont);
    button->setText(text);
    button->resize(std::max(75, button->fontMetrics().horizontalAdvance(text) + 24), 24);
    button->setAutoDefault(true);  // Return presses the one that has the focus
    button->setDefault(isDefault);
    connect(button, &QVXBaseButton::clicked, this, [this, resultCode] { done(resultCode); });
    m_buttons.push_back(button);
}

void QVXMessageBox::reject()
{
    done(closeResult());
}

int QVXMessageBox::ShowMessage(QWidget *parent, const QString &message, const QString &title,
                               Icon icon, ButtonStyle flags)
{
    QVXMessageBox box(parent);
    if (!title.isEmpty()) {
        box.setWindowTitle(title);
        box.setDlgTitle(title);
    }
    box.setMessage(message);
    box.setMessageIcon(icon);
    const auto add = [&](const QString &text, Result result) {
        box.addButton(text, result, flags & FirstIsDefault && box.m_buttons.empty());
    };
    if (flags & OkButton)
        add(box.m_option.okText, OkResult);
    if (flags & YesNoButtons) {
        const bool losesWork = flags & YesLosesWork;
        add(box.m_option.yesText, YesResult);
        if (losesWork)
            new DeliberateAnswer(*box.m_buttons.back());
        box.addButton(box.m_option.noText, NoResult, losesWork);
    }
    if (flags & CancelButton)
        add(box.m_option.cancelText, CancelResult);
    return box.exec();
}

void QVXMessageBox::setOptionCallback(void (*callback)(QVXMessageBoxOption *))
{
    s_optionCallback = callback;
}

void QVXMessageBox::setVisible(bool visible)
{
    // Before the window exists: one that is moved while it appears can end up anywhere.
    if (visible && !m_laidOut) {
        m_laidOut = true;
        // A single answer takes Return, too, without standing out.
        if (m_buttons.size() == 1)
            m_buttons.front()->setDefault(true);
        layOut();
    }
    QVXDialog::setVisible(visible);
}

void QVXMessageBox::layOut()
{
    int buttons = 0;
    for (const QVXBaseButton *button : m_buttons)
        buttons += button->width() + (buttons > 0 ? kButtonGap : 0);
    const QSize message = messageSize(kMessageWidth);
    resize(std::max({kLeastWidth, messageLeft() + message.width() + kSide, buttons + 2 * kSide}),
           m_option.topHeight + 24 + std::max(kIconSize, message.height()) + 24 +
               m_option.bottomHeight + 1);

    QWidget *below = parentWidget() ? parentWidget()->window() : nullptr;
    if (below) {
        centerOver(*below, *this);
    } else {
        QRect place = rect();
        place.moveCenter(screen()->availableGeometry().center());
        move(place.topLeft());
    }
}

void QVXMessageBox::resetControlLocation()
{
    m_closeButton->move(9, 6);
    int right = width() - kSide;
    for (auto button = m_buttons.rbegin(); button != m_buttons.rend(); ++button) {
        const int left = right - (*button)->width();
        (*button)->move(left, bandTop(*button, m_option.bottomHeight));
        right = left - kButtonGap;
    }
}

void QVXMessageBox::paintEvent(QPaintEvent *event)
{
    QVXDialog::paintEvent(event);
    QPainter painter(this);
    drawIcon(painter);
    drawMessage(painter);
}

void QVXMessageBox::drawIcon(QPainter &painter)
{
    if (!m_icon.isNull())
        QBaseImageDraw::drawBtnImageBg(
            painter, {kSide, centredTop(kIconSize), kIconSize, kIconSize}, m_icon, false);
}

void QVXMessageBox::drawMessage(QPainter &painter)
{
    const QSize size = messageSize(std::min(kMessageWidth, width() - messageLeft() - kSide));
    painter.setFont(m_option.messageFont);
    painter.setPen(palette().color(QPalette::WindowText));
    painter.drawText(QRect(QPoint(messageLeft(), centredTop(size.height())), size), kMessageFlags,
                     m_message);
}

int QVXMessageBox::messageLeft() const
{
    return m_icon.isNull() ? kSide : kMessageBesideIcon;
}

QSize QVXMessageBox::messageSize(int width) const
{
    return QFontMetrics(m_option.messageFont)
        .boundingRect(QRect(0, 0, width, QWIDGETSIZE_MAX), kMessageFlags, m_message)
        .size();
}

int QVXMessageBox::centredTop(int height) const
{
    const int top = m_option.topHeight;
    const int bottom = this->height() - m_option.bottomHeight - 1;
    return top + (bottom - top - height) / 2 + m_option.iconOffset;
}
