#include "QTrackHeaderView.h"

#include "QBaseDetailsModel.h"
#include "QBaseImageDraw.h"
#include "QBaseTrackHeaderControl.h"
#include "QChunkControl.h"
#include "QTrackHeaderDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"
#include "QVXStyleButton.h"
#include "UndoBracket.h"

#include <QPainter>

namespace {

constexpr QSize kButtonSize(20, 10);
constexpr int kDefaultHeight = 60;
constexpr int kAnyHeight = 100000;
constexpr int kDropSignHeight = 2;
constexpr int kDensity = 2;  // of pictures

/// An image in memory, written as its address, or a file.
QImage headerImage(const std::string &reference)
{
    const QString text = QString::fromStdString(reference);
    if (!text.startsWith(QLatin1String("0x")))
        return QImage(text);
    const auto *image =
        reinterpret_cast<const QImage *>(quintptr(text.midRef(2).toULongLong(nullptr, 16)));
    return image ? *image : QImage();
}

}  // namespace

QTrackHeaderView::QTrackHeaderView(QTrackView *trackView, Qt::Orientation orientation,
                                   QWidget *parent)
    : QHeaderView(orientation, parent)
    , m_trackView(trackView)
    , m_buttonGroup(0)
    , m_delegate(new QTrackHeaderDelegate(this))
{
    for (std::unique_ptr<QVXStyleButton> &button : m_buttons) {
        button = std::make_unique<QVXStyleButton>();
        button->resize(kButtonSize);
        m_buttonGroup.addButton(button.get());
    }
    setItemDelegate(m_delegate);
    connect(m_delegate, &QTrackHeaderDelegate::emitChangeName, this,
            &QTrackHeaderView::changeTrackName);

    setSectionsMovable(false);
    setSectionsClickable(true);
    setAcceptDrops(true);
    setMouseTracking(true);
    applyHeightLimits();
    setDefaultSectionSize(kDefaultHeight);

    QPalette colors = palette();
    colors.setColor(QPalette::Text, Qt::white);
    colors.setColor(QPalette::Window, QColor(42, 49, 55));
    colors.setColor(QPalette::Button, QColor(54, 67, 71));
    colors.setColor(QPalette::Link, QColor(31, 35, 42));
    colors.setColor(QPalette::Light, Qt::white);
    setPalette(colors);
}

QTrackHeaderView::~QTrackHeaderView()
{
    setTrackHeaderControl(nullptr);
}

QVXStyleButton *QTrackHeaderView::styleButton(standardBtnType type) const
{
    return type >= 0 && type < int(m_buttons.size()) ? m_buttons[type].get() : nullptr;
}

void QTrackHeaderView::setTrackHeaderControl(QBaseTrackHeaderControl *control)
{
    if (control)
        control->addRef();
    if (m_control)
        m_control->release();
    m_control = control;
    viewport()->update();
}

QTrackItemChunk *QTrackHeaderView::trackAt(int logical) const
{
    return model() ? static_cast<QTrackItemChunk *>(
                         QBaseDetailsModel::chunkOf(model()->index(logical, 0)))
                   : nullptr;
}

QTrackItemChunk *QTrackHeaderView::ordinaryTrackAt(int logical) const
{
    QTrackItemChunk *track = trackAt(logical);
    return track && !track->getIsReverseTrack() && !track->getIsEmptyTrack() ? track : nullptr;
}

QString QTrackHeaderView::trackName(int logical) const
{
    const QTrackItemChunk *track = ordinaryTrackAt(logical);
    if (!track)
        return {};
    const QString name = QString::fromStdString(track->getTrackName());
    return name.isEmpty() ? QString::fromStdString(track->GetTitle()) : name;
}

QString QTrackHeaderView::trackId(int logical) const
{
    const QTrackItemChunk *track = ordinaryTrackAt(logical);
    return track ? QString::number(track->GetID()) : QString();
}

QRect QTrackHeaderView::sectionRect(int logical) const
{
    return {0, sectionViewportPosition(logical), viewport()->width(), sectionSize(logical)};
}

QRect QTrackHeaderView::contentRect(const QRect &section) const
{
    return section.adjusted(0, m_reverse ? 1 : 0, 0, m_reverse ? 0 : -1);
}

QRect QTrackHeaderView::logicalTextRect(int logical) const
{
    const QRect section = sectionRect(logical);
    const int height = fontMetrics().height();
    return {QPoint(m_textLeft, section.top() + (section.height() - height) / 2),
            QSize(section.right() - m_textRight - m_textLeft + 1, height)};
}

QRect QTrackHeaderView::visualRect(const QModelIndex &index) const
{
    return index.isValid() ? sectionRect(index.row()) : QRect();
}

void QTrackHeaderView::updateLogical(int logical)
{
    if (logical >= 0 && logical < count())
        viewport()->update(sectionRect(logical));
}

void QTrackHeaderView::setDefaultSectionSize(int size)
{
    // Rows that get another height here tell the track view, which must not lose it again.
    m_trackView->verticalHeader()->setDefaultSectionSize(size);
    QHeaderView::setDefaultSectionSize(size);
}

void QTrackHeaderView::setReverse(bool reverse)
{
    m_reverse = reverse;
    applyHeightLimits();
    viewport()->update();
}

void QTrackHeaderView::setMinAndMaxHeight(int minimum, int maximum)
{
    m_minimumHeight = minimum;
    m_maximumHeight = maximum;
    applyHeightLimits();
}

/// The placeholder row of the reverse layout may have any height.
void QTrackHeaderView::applyHeightLimits()
{
    setMinimumSectionSize(m_reverse ? 0 : m_minimumHeight);
    setMaximumSectionSize(m_reverse ? kAnyHeight : m_maximumHeight);
}

void QTrackHeaderView::paintEvent(QPaintEvent *event)
{
    QHeaderView::paintEvent(event);
    QPainter painter(viewport());
    painter.setPen(palette().color(QPalette::Link));
    const int right = viewport()->width() - 1;
    painter.drawLine(right, 0, right, viewport()->height() - 1);
}

void QTrackHeaderView::paintSection(QPainter *painter, const QRect &rect, int logical) const
{
    if (rect.isEmpty())
        return;
    painter->save();
    const bool isTop = m_reverse && logical == 0;
    painter->fillRect(QRect(rect.left(), m_reverse ? rect.top() : rect.bottom(), rect.width(), 1),
                      palette().color(isTop ? QPalette::Window : QPalette::Link));
    const QRect content = contentRect(rect);
    drawBackground(painter, content, logical);
    paintButtonControl(painter, content, logical);
    drawImage(painter, content, logical);
    drawText(painter, content, logical);
    drawIndexes(painter, content, logical);
    drawSwapAcceptSign(painter, content, logical);
    painter->restore();
}

void QTrackHeaderView::drawBackground(QPainter *painter, const QRect &rect, int logical) const
{
    QTrackItemChunk *track = trackAt(logical);
    QColor color = palette().color(QPalette::Button);
    if (track) {
        color = track->GetID() % 2 == 0 ? m_evenColor : m_oddColor;
        if (track->getIsReverseTrack())
            color = palette().color(QPalette::Window);
        if (m_control)
            m_control->trackBgColor(track, color);
    }
    painter->fillRect(rect, color);
}

void QTrackHeaderView::drawImage(QPainter *painter, const QRect &rect, int logical) const
{
    QTrackItemChunk *track = ordinaryTrackAt(logical);
    if (!track)
        return;
    const std::string reference = track->getHeaderImage();
    QImage image;
    if (!reference.empty())
        image = headerImage(reference);
    else if (m_control)
        image = m_control->trackImage(track);
    if (image.isNull())
        return;
    const QSize size = image.size() / kDensity;
    const QPoint place(rect.left() + m_imageLeft, rect.top() + (rect.height() - size.height()) / 2);
    QBaseImageDraw::drawImage(*painter, QRect(place, size), QRect(QPoint(0, 0), size), image);
}

void QTrackHeaderView::drawText(QPainter *painter, const QRect &rect, int logical) const
{
    if (!m_nameShown)
        return;
    const QRect area = rect.adjusted(m_textLeft, 0, -m_textRight, 0);
    painter->setRenderHint(QPainter::TextAntialiasing);
    painter->setPen(palette().color(QPalette::Text));
    painter->setFont(font());
    painter->drawText(area, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine,
                      fontMetrics().elidedText(trackName(logical), Qt::ElideRight, area.width()));
}

void QTrackHeaderView::drawIndexes(QPainter *painter, const QRect &rect, int logical) const
{
    if (!m_idShown)
        return;
    QFont idFont = font();
    idFont.setPixelSize(m_idFontSize);
    const QFontMetrics metrics(idFont);
    const QRect area(rect.left() + m_idMargin, rect.top() + m_idTop, rect.width() - 2 * m_idMargin,
                     metrics.height());
    painter->setRenderHint(QPainter::TextAntialiasing);
    painter->setPen(m_idColor);
    painter->setFont(idFont);
    painter->drawText(area, Qt::AlignLeft | Qt::AlignTop,
                      metrics.elidedText(trackId(logical), Qt::ElideRight, area.width()));
}

/// Where a dragged row would go: above the section while it is dragged upward, else below.
void QTrackHeaderView::drawSwapAcceptSign(QPainter *painter, const QRect &rect, int logical) const
{
    if (!m_rowDrag.row.isValid() || logical != m_rowDrag.dropRow)
        return;
    const int top = m_rowDrag.upward ? rect.top() : rect.bottom() + 1 - kDropSignHeight;
    painter->fillRect(QRect(rect.left(), top, rect.width(), kDropSignHeight),
                      palette().color(QPalette::Light));
}

void QTrackHeaderView::paintButtonControl(QPainter *painter, const QRect &rect, int logical) const
{
    if (m_buttonGroup.customDraw())
        return;
    for (const QDelegateControl::PlacedWidget &placed : placeButtons(rect, logical)) {
        const QChunkControlAttribute *attribute =
            trackAt(logical)->getChunkControl()->getControlAttribute(placed.widget);
        static_cast<QVXStyleButton *>(placed.widget)
            ->paintInCell(painter, placed.rect, false, attribute->enabled, m_mousePoint);
    }
}

/// The buttons that the track of a section offers, inside the content of the section.
std::vector<QDelegateControl::PlacedWidget> QTrackHeaderView::placeButtons(const QRect &rect,
                                                                           int logical) const
{
    QTrackItemChunk *track = m_buttonsShown ? ordinaryTrackAt(logical) : nullptr;
    if (!track)
        return {};
    std::vector<QDelegateControl::PlacedWidget> placed;
    int width = 0;
    int height = 0;
    for (const std::unique_ptr<QVXStyleButton> &button : m_buttons) {
        const QChunkControlAttribute *attribute =
            track->getChunkControl()->getControlAttribute(button.get());
        if (!attribute || attribute->hidden || !button->isShow())
            continue;
        placed.push_back({button.get(), QRect(QPoint(0, 0), button->size())});
        width += button->width() + m_buttonGap;
        height += button->height() + m_buttonGap;
    }
    const int right = rect.right() + 1 - m_buttonRight;
    QPoint place(right - (width - m_buttonGap) + 1,
                 rect.top() + (rect.height() - (height - m_buttonGap) + 1) / 2);
    for (QDelegateControl::PlacedWidget &button : placed) {
        if (m_buttonsStacked) {
            button.rect.moveTo(right - button.rect.width(), place.y());
            place.ry() += button.rect.height() + m_buttonGap;
        } else {
            button.rect.moveTo(place.x(), rect.top() + (rect.height() - button.rect.height()) / 2);
            place.rx() += button.rect.width() + m_buttonGap;
        }
    }
    return placed;
}

void QTrackHeaderView::setBgColor(const QColor &even, const QColor &odd)
{
    m_evenColor = even;
    m_oddColor = odd;
    viewport()->update();
}

void QTrackHeaderView::getBgColor(QColor &even, QColor &odd) const
{
    even = m_evenColor;
    odd = m_oddColor;
}

void QTrackHeaderView::setImageLeft(int left)
{
    m_imageLeft = left;
    viewport()->update();
}

void QTrackHeaderView::setTrackNameShow(bool show)
{
    m_nameShown = show;
    viewport()->update();
}

void QTrackHeaderView::setTextMargin(int left, int right)
{
    m_textLeft = left;
    m_textRight = right;
    viewport()->update();
}

void QTrackHeaderView::getTextMargin(int &left, int &right) const
{
    left = m_textLeft;
    right = m_textRight;
}

void QTrackHeaderView::setIndexTagShow(bool show)
{
    m_idShown = show;
    viewport()->update();
}

void QTrackHeaderView::setIndexesDraw(int fontSize, int margin, int top, const QColor &color)
{
    m_idFontSize = fontSize;
    m_idMargin = margin;
    m_idTop = top;
    m_idColor = color;
    viewport()->update();
}

void QTrackHeaderView::setControlShow(bool show)
{
    m_buttonsShown = show;
    viewport()->update();
}

void QTrackHeaderView::setBtnLayout(bool stacked)
{
    m_buttonsStacked = stacked;
    viewport()->update();
}

void QTrackHeaderView::setButtonRight(int distance)
{
    m_buttonRight = distance;
    viewport()->update();
}

void QTrackHeaderView::setButtonGap(int gap)
{
    m_buttonGap = gap;
    viewport()->update();
}

void QTrackHeaderView::editTrackName(int row)
{
    if (m_nameEditEnabled && ordinaryTrackAt(row))
        edit(model()->index(row, 0));
}

void QTrackHeaderView::changeTrackName(QModelIndex index, QString text)
{
    const QPersistentModelIndex row = index;  // the events end a gesture, which may shift the rows
    const UndoBracket events(m_trackView->undoManager(),
                             QStringLiteral("QTrackHeaderView::change trackName"), false);
    emit emitChangeTrackName(row, text);
}
