#include "QSubtitleItemWgt.h"

#include "PlainText.h"
#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXLineEdit.h"
#include "QVXProjectPath.h"
#include "QVXRadioButton.h"

#include <QKeyEvent>

#include <algorithm>

namespace {

constexpr int kSide = 20;
constexpr int kGap = 5;
constexpr int kMostNameWidth = 205;
constexpr int kAroundName = 10;  // margins of the field

}  // namespace

QSubtitleItemWgt::QSubtitleItemWgt(QWidget *parent)
    : QBaseSubtitleItemWgt(parent)
    , m_radio(new QVXRadioButton(this))
    , m_edit(new QVXLineEdit(this))
    , m_rename(new QVXBaseButton(this))
    , m_delete(new QVXBaseButton(this))
{
    Init();
}

void QSubtitleItemWgt::Init()
{
    QInitCtrlStyle::InitRadio(m_radio);
    QInitCtrlStyle::InitLineEdit(m_edit, 150, 20);
    const QString folder = QVXProjectPath::getResourcePath("image/Toolbar/");
    m_rename->setButtonImage(folder + "btn_change_naem.png", true);
    m_rename->hide();
    m_delete->setButtonImage(folder + "btn_delete_item.png", true);
    m_delete->setFocusPolicy(Qt::NoFocus);
    // Return in the name field must not press one of them.
    m_rename->setAutoDefault(false);
    m_delete->setAutoDefault(false);
    m_edit->installEventFilter(this);
    stopEditing();

    connect(m_radio, &QVXRadioButton::clicked, this, &QSubtitleItemWgt::emitSelectItem);
    connect(m_rename, &QVXBaseButton::clicked, this, &QSubtitleItemWgt::OnBtnChange);
    connect(m_delete, &QVXBaseButton::clicked, this, &QSubtitleItemWgt::emitDeleteItem);
    connect(m_edit, &QLineEdit::textChanged, this, &QSubtitleItemWgt::OnTextChange);
    connect(m_edit, &QLineEdit::editingFinished, this, &QSubtitleItemWgt::finishChangeName);
}

void QSubtitleItemWgt::setName(QString name)
{
    m_name = name;
    m_previousName = name;
    resetControlLocation();
}

void QSubtitleItemWgt::setSelected(bool bselect)
{
    m_radio->setChecked(bselect);
}

// Renaming

void QSubtitleItemWgt::OnBtnChange()
{
    m_edit->setBackgroundImage(QVXProjectPath::getResourcePath("image/common/context.png"));
    m_edit->setTextMargins(5, 0, 0, 0);
    m_edit->setReadOnly(false);
    m_edit->setText(m_name);
    m_edit->selectAll();
    m_edit->setFocus();
}

void QSubtitleItemWgt::OnTextChange(QString text)
{
    if (!m_edit->hasFocus() || m_edit->isReadOnly())
        return;
    m_isEdited = true;
    m_name = text;
    resetControlLocation();
}

void QSubtitleItemWgt::finishChangeName()
{
    if (!m_isEdited)
        return;
    stopEditing();
    setName(m_name.isEmpty() ? m_previousName : m_name);
    emit emitChangeItemName();
}

void QSubtitleItemWgt::stopEditing()
{
    m_isEdited = false;
    m_edit->setReadOnly(true);
    m_edit->setBackgroundImage(QString());
    m_edit->setTextMargins(5, 0, 0, 0);
}

bool QSubtitleItemWgt::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress && m_edit->isReadOnly()) {
        event->ignore();  // goes on to the row: the name is a part of it
        return true;
    }
    if (event->type() == QEvent::KeyPress && !m_edit->isReadOnly() &&
        static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape) {
        stopEditing();
        setName(m_previousName);
        return true;
    }
    return QBaseSubtitleItemWgt::eventFilter(watched, event);
}

// Layout

void QSubtitleItemWgt::enterEvent(QEvent *event)
{
    QBaseSubtitleItemWgt::enterEvent(event);
    m_rename->show();
}

void QSubtitleItemWgt::leaveEvent(QEvent *event)
{
    QBaseSubtitleItemWgt::leaveEvent(event);
    m_rename->hide();
}

void QSubtitleItemWgt::resetControlLocation()
{
    const auto place = [this](QWidget *control, int left) {
        control->move(left, height() / 2 - control->height() / 2);
    };
    const auto after = [](const QWidget *control) {
        return control->x() + control->width() + kGap;
    };
    place(m_radio, kSide);
    place(m_delete, width() - kSide - m_delete->width());
    place(m_edit, after(m_radio));
    fitName(m_delete->x() - kGap - m_rename->width() - kGap - m_edit->x());
    place(m_rename, after(m_edit));
}

void QSubtitleItemWgt::fitName(int room)
{
    const int most = std::min(kMostNameWidth, room);
    const QFontMetrics metrics = m_edit->fontMetrics();
    const int wanted = metrics.horizontalAdvance(m_name) + kAroundName;
    m_edit->resize(std::min(wanted, most), m_edit->height());
    m_edit->setToolTip(wanted > most ? PlainText::inToolTip(m_name) : QString());
    if (m_edit->isReadOnly()) {
        m_edit->setText(wanted > most
                            ? metrics.elidedText(m_name, Qt::ElideMiddle, most - kAroundName)
                            : m_name);
        m_edit->setCursorPosition(0);
    }
}
