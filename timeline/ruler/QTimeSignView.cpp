#include "QTimeSignView.h"

#include "QBaseImageDraw.h"
#include "QTLPlayControl.h"
#include "QTimelinePrivate.h"
#include "QVXMenu.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLAddSignCommand.h"
#include "VXTLRemoveSignCommand.h"
#include "VXTLSignChangeCommand.h"

#include <QPainter>
#include <QScrollBar>

#include <algorithm>

namespace {

constexpr int kPaintMarginPx = 10;  // a tag beyond the edge still reaches into the strip

auto placeOf(std::vector<std::unique_ptr<QTimeSignInfo>> &signs, const QTimeSignInfo *sign)
{
    return std::find_if(signs.begin(), signs.end(),
                        [sign](const auto &item) { return item.get() == sign; });
}

}  // namespace

QTimeSignView::QTimeSignView(QWidget *parent)
    : QWidget(parent)
    , m_signImage(QTimeSignInfo::signBtnImage())
    , m_gesture([this] { letGo(); })
{
    setAttribute(Qt::WA_TranslucentBackground);
    setMouseTracking(true);
    setFocusPolicy(Qt::ClickFocus);
    QPalette colors = palette();
    colors.setColor(QPalette::Active, QPalette::Link, QColor(242, 208, 54));
    colors.setColor(QPalette::Inactive, QPalette::Link, QColor(56, 177, 240));
    setPalette(colors);
    InitMenu();
}

QTimeSignView::~QTimeSignView() = default;

void QTimeSignView::InitMenu()
{
    m_menu = new QVXMenu(this);
    m_menu->addAction(tr("Modify Marker"), this, &QTimeSignView::actEditMarker);
    m_menu->addSeparator();
    m_menu->addAction(tr("Delete"), this, &QTimeSignView::actDelete);
    m_menu->addAction(tr("Delete All Markers"), this, &QTimeSignView::actDeleteAll);
}

void QTimeSignView::setSignBtnImage(const QString &file)
{
    const QImage image(file);
    if (image.isNull())
        return;
    m_signImage = image;
    update();
}

QTimeSignInfo *QTimeSignView::at(int index) const
{
    return index >= 0 && index < count() ? m_signs[size_t(index)].get() : nullptr;
}

int QTimeSignView::indexOf(qint64 time) const
{
    const auto sign = std::find_if(m_signs.begin(), m_signs.end(),
                                   [time](const auto &item) { return item->time == time; });
    return sign == m_signs.end() ? -1 : int(sign - m_signs.begin());
}

QTimeSignInfo *QTimeSignView::findSign(const QTimeSignInfo &record) const
{
    const auto sign = std::find_if(m_signs.begin(), m_signs.end(),
                                   [&record](const auto &item) { return *item == record; });
    return sign == m_signs.end() ? at(indexOf(record.time)) : sign->get();
}

/// Before a change: a marker that is being dragged is recorded first.
void QTimeSignView::finishGesture()
{
    if (m_undoManager)
        m_undoManager->finishGesture();
}

void QTimeSignView::announceChange()
{
    update();
    emit emitUpdateSign();
}

QTimeSignInfo *QTimeSignView::addSign(qint64 time)
{
    QTimeSignInfo info;
    info.time = time;
    return addSign(info);
}

QTimeSignInfo *QTimeSignView::addSign(const QTimeSignInfo &info)
{
    if (info.time < 0)
        return nullptr;
    const UndoBracket bracket(m_undoManager, QStringLiteral("QTimeSignView::addSign"));
    m_signs.push_back(std::make_unique<QTimeSignInfo>(info.unselected()));
    QTimeSignInfo *sign = m_signs.back().get();
    pushCommand<VXTLAddSignCommand>(m_undoManager, this, sign);
    announceChange();
    return sign;
}

int QTimeSignView::addSignOnPlayTime(QTimeSignInfo **sign)
{
    if (!m_playControl)
        return -1;
    const qint64 time = m_playControl->playTime();
    *sign = at(indexOf(time));
    if (*sign)
        return 0;
    *sign = addSign(time);
    return 1;
}

void QTimeSignView::removeSign(qint64 time)
{
    removeSign(at(indexOf(time)));
}

bool QTimeSignView::removeSign(QTimeSignInfo *sign)
{
    if (placeOf(m_signs, sign) == m_signs.end())
        return false;
    const UndoBracket bracket(m_undoManager, QStringLiteral("QTimeSignView::removeSign"));
    pushCommand<VXTLRemoveSignCommand>(m_undoManager, this, sign);
    takeSign(sign);
    announceChange();
    return true;
}

/// Null for a marker that is not on the strip.
std::unique_ptr<QTimeSignInfo> QTimeSignView::takeSign(const QTimeSignInfo *sign)
{
    const auto place = placeOf(m_signs, sign);
    if (place == m_signs.end())
        return nullptr;
    if (m_operated == sign)
        m_operated = nullptr;
    if (m_hovered == sign)
        m_hovered = nullptr;
    std::unique_ptr<QTimeSignInfo> taken = std::move(*place);
    m_signs.erase(place);
    return taken;
}

void QTimeSignView::changeSingInfo(QTimeSignInfo *sign, const QTimeSignInfo &values)
{
    if (!sign || *sign == values)
        return;
    finishGesture();
    const QTimeSignInfo old = *sign;
    *sign = values.unselected();
    announceChange();
    const UndoBracket bracket(m_undoManager, QStringLiteral("QTimeSignView::changeSingInfo"));
    pushCommand<VXTLSignChangeCommand>(m_undoManager, this, sign, old, values);
}

void QTimeSignView::clear()
{
    finishGesture();
    if (m_signs.empty())
        return;
    const UndoBracket bracket(m_undoManager, QStringLiteral("QTimeSignView::clear"));
    releaseSign();
}

/// Deletes all markers, within the undo step of the caller.
void QTimeSignView::releaseSign()
{
    m_operated = nullptr;
    m_hovered = nullptr;
    for (const auto &sign : m_signs)
        pushCommand<VXTLRemoveSignCommand>(m_undoManager, this, sign.get());
    m_signs.clear();
    announceChange();
}

QTimelinePrivate *QTimeSignView::TimelineInfo() const
{
    return m_timeline->TimelineInfo();
}

int QTimeSignView::scrollValue() const
{
    return TimelineInfo()->getViewHScorllBar()->value();
}

int QTimeSignView::signX(const QTimeSignInfo &sign) const
{
    return TimelineInfo()->timeConvertVisiblePos(sign.time) - scrollValue();
}

void QTimeSignView::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    const QSize cell(m_signImage.width() / 8, m_signImage.height() / 2);
    for (const auto &sign : m_signs) {
        const int x = signX(*sign);
        if (x < -kPaintMarginPx || x > width() + kPaintMarginPx)
            continue;
        const QRect target(QPoint(x - cell.width() / 2, height() - cell.height()), cell);
        const QRect source(QPoint(sign->selected ? cell.width() : 0, 0), cell);
        QBaseImageDraw::drawImage(painter, target, source, m_signImage);
    }
}
