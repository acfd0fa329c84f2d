#include "DrawnComboBox.h"

#include "QVXBaseButton.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QFile>
#include <QLineEdit>
#include <QMouseEvent>

DrawnComboBox::DrawnComboBox(QWidget *parent)
    : QComboBox(parent)
    , QVXBaseRectImageDraw(this)
{
    connect(this, qOverload<int>(&QComboBox::currentIndexChanged), this,
            [this](int index) { drawTextChange(itemText(index)); });
}

bool DrawnComboBox::cutStyleString(QString &text, QString begin, QString end)
{
    const int from = text.indexOf(begin);
    if (from < 0)
        return false;
    const int afterBegin = from + begin.size();
    const int to = text.indexOf(end, afterBegin);
    text.remove(from, (to < 0 ? afterBegin : to + end.size()) - from);
    return true;
}

void DrawnComboBox::setStyleRule(const QString &begin, const QString &value, const QString &end)
{
    cutStyleString(m_styleText, begin, end);
    m_styleText += begin + value + end;
    applyStyle();
}

void DrawnComboBox::applyStyle()
{
    // A popup that exists already keeps its former border, unless the sheet is taken away first.
    setStyleSheet(QString());
    setStyleSheet(m_styleText);
}

void DrawnComboBox::setBackgroundImage(QString file)
{
    if (!QVXBaseRectImageDraw::setBackgroundImage(file))
        return;
    m_styleText += QLatin1String("QComboBox {background-color:transparent;border:none}"
                                 "QComboBox QAbstractItemView{background-color:transparent;}");
    applyStyle();
    dressLineEdit();
}

void DrawnComboBox::setButtonImage(QString file, bool keepSize)
{
    delete m_button;
    m_button = nullptr;
    if (!QFile::exists(file))
        return;
    m_button = new QVXBaseButton(this);
    m_button->setButtonImage(file, true);
    m_button->setFocusProxy(this);  // all keys are the box's
    m_button->show();
    m_buttonKeepsSize = keepSize;
    connect(m_button, &QPushButton::clicked, this, &DrawnComboBox::showPopup);
}

void DrawnComboBox::setButtonKeepSize(bool keepSize)
{
    m_buttonKeepsSize = keepSize;
    placeButton();
}

void DrawnComboBox::setBtnMargins(int left, int top, int right, int bottom)
{
    setBtnMargins(QMargins(left, top, right, bottom));
}

void DrawnComboBox::setBtnMargins(const QMargins &margins)
{
    m_buttonMargins = margins;
    update();
    updateGeometry();
}

void DrawnComboBox::placeButton()
{
    if (!m_button)
        return;
    QMargins &margins = m_buttonMargins;
    if (margins.left() < 0)
        margins.setLeft(width() - m_button->width() - margins.right());
    if (margins.top() < 0)
        margins.setTop((height() - m_button->height() - margins.bottom()) / 2);
    if (m_buttonKeepsSize)
        m_button->move(margins.left(), margins.top());
    else
        m_button->setGeometry(rect().marginsRemoved(margins));
}

void DrawnComboBox::setEditable(bool editable)
{
    QComboBox::setEditable(editable);
    if (lineEdit())
        lineEdit()->show();
    dressLineEdit();
}

void DrawnComboBox::dressLineEdit()
{
    if (!lineEdit() || !isCustomDraw())
        return;
    const QString rule =
        QStringLiteral("QLineEdit {background-color:transparent;border:none;color:%1}")
            .arg(lineEditColor().name());
    if (lineEdit()->styleSheet() != rule)
        lineEdit()->setStyleSheet(rule);
    lineEdit()->setFont(font());  // not inherited by a widget with a style sheet
}

void DrawnComboBox::placeLineEdit()
{
    // Qt puts it back on many occasions, for instance when another item is chosen.
    const QRect place = rect().marginsRemoved(drawTextMargins());
    if (lineEdit() && lineEdit()->geometry() != place)
        lineEdit()->setGeometry(place);
}

void DrawnComboBox::setShowText(QString text)
{
    setToolTip(text);
    setDrawText(text);
}

void DrawnComboBox::showPopup()
{
    QComboBox::showPopup();
    view()->window()->installEventFilter(this);
}

bool DrawnComboBox::isOnBox(const QMouseEvent &event) const
{
    return rect().contains(mapFromGlobal(event.globalPos()));
}

bool DrawnComboBox::eventFilter(QObject *object, QEvent *event)
{
    if (object == view()->window()) {
        if (event->type() == QEvent::MouseButtonPress) {
            // A press on the box closes its popup. Where the platform replays such a press
            // (Wayland), the same click would open it again; Qt prevents that only for boxes
            // without a line edit.
            if (isOnBox(*static_cast<QMouseEvent *>(event)))
                view()->window()->setAttribute(Qt::WA_NoMouseReplay);
        } else if (event->type() == QEvent::MouseButtonRelease) {
            // Only a button held for long closes the popup that it opened. Qt measures when it gets
            // the release, which is late after a popup that took long to show.
            const auto &release = *static_cast<QMouseEvent *>(event);
            const ulong heldFor = release.timestamp() - m_pressTime;
            if (isOnBox(release) && heldFor < ulong(QApplication::doubleClickInterval()))
                return true;
        } else if (event->type() == QEvent::Hide) {
            resetBtnState();  // the popup has taken the release of the press that opened it
        }
    }
    return QComboBox::eventFilter(object, event);
}

void DrawnComboBox::mousePressEvent(QMouseEvent *event)
{
    m_pressTime = event->timestamp();
    if (!m_button || !isEditable()) {
        mousePressEventDraw(event);
        QComboBox::mousePressEvent(event);
    }
    emit emitClicked();
}

void DrawnComboBox::mouseReleaseEvent(QMouseEvent *event)
{
    mouseReleaseEventDraw(event);
    QComboBox::mouseReleaseEvent(event);
    if (lineEdit() && lineEdit()->isHidden())
        emit emitShowPopup();
}

void DrawnComboBox::wheelEvent(QWheelEvent *event)
{
    if (!isWheelEnabled()) {
        event->ignore();
        return;
    }
    event->accept();  // also what is only a part of a step, or the parent would scroll
    if (m_wheelSteps.add(*event))
        QComboBox::wheelEvent(event);
}

void DrawnComboBox::enterEvent(QEvent *event)
{
    QComboBox::enterEvent(event);
    enterEventDraw(event);
}

void DrawnComboBox::leaveEvent(QEvent *event)
{
    QComboBox::leaveEvent(event);
    leaveEventDraw(event);
}

void DrawnComboBox::changeEvent(QEvent *event)
{
    changeEventDraw(event);
    QComboBox::changeEvent(event);
    if (event->type() == QEvent::EnabledChange || event->type() == QEvent::FontChange)
        dressLineEdit();
}

void DrawnComboBox::resizeEvent(QResizeEvent *event)
{
    QComboBox::resizeEvent(event);
    placeButton();
}

void DrawnComboBox::showEvent(QShowEvent *event)
{
    QComboBox::showEvent(event);
    placeButton();
}

void DrawnComboBox::paintEvent(QPaintEvent *event)
{
    if (!isCustomDraw()) {
        QComboBox::paintEvent(event);
        return;
    }
    setTextDrawable(!lineEdit() || lineEdit()->isHidden());
    if (m_button && m_button->x() > width() / 2) {
        // The text never runs under the button.
        QMargins margins = drawTextMargins();
        if (margins.right() < width() - m_button->x()) {
            margins.setRight(width() - m_button->x());
            setDrawTextMargins(margins);
        }
    }
    placeLineEdit();
    QVXBaseRectImageDraw::paintEvent(event);
}
