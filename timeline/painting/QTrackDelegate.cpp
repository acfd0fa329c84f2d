#include "QTrackDelegate.h"

#include "QBaseDetailsModel.h"
#include "QMediaBlockChunk.h"
#include "QTLTransitionDelegate.h"
#include "QTimelinePrivate.h"
#include "QTrackBlockDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackOptionItem.h"
#include "QTrackView.h"

#include <QPainter>
#include <QScrollBar>

#include <algorithm>

namespace {

constexpr int kHintWidth = 200;
constexpr int kMarginPx = 4;    // a short block is drawn up to 3 pixels longer than it is
constexpr int kHatchFade = 10;  // the hatch of a locked track is that much fainter than its shade

}  // namespace

QTrackDelegate::QTrackDelegate(QObject *parent)
    : QStyledItemDelegate(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTrackDelegate"))
    , m_blockPainter(new QTrackBlockDelegate(this))
{
    addChildObject(m_blockPainter);
    QPalette colors;
    colors.setColor(QPalette::Active, QPalette::Window, QColor(21, 25, 28));
    colors.setColor(QPalette::Disabled, QPalette::Window, QColor(255, 255, 255, 20));
    colors.setColor(QPalette::Inactive, QPalette::Window, QColor(0, 0, 0, 120));
    colors.setColor(QPalette::All, QPalette::Link, QColor(31, 36, 42));
    setPalette(colors);
}

QTrackDelegate::~QTrackDelegate() = default;

void QTrackDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                           const QModelIndex &index) const
{
    const QTrackItemChunk *track = dataForIndex(index);
    if (!track)
        return;
    QRect area = option.rect;
    if (!track->getIsReverseTrack()) {
        const int line = m_reverse ? area.top() : area.bottom();
        painter->fillRect(area.left(), line, area.width(), 1,
                          palette().color(QPalette::Active, QPalette::Link));
        area.adjust(0, m_reverse ? 1 : 0, 0, m_reverse ? 0 : -1);
    }
    const QColor color = rowColor(*track);
    painter->fillRect(area, palette().color(QPalette::Active, QPalette::Window));
    painter->fillRect(area, color);

    QTrackOptionItem item;
    item.acceptHeadTail = m_acceptHeadTail;
    item.rowColor = color;
    item.frameRoundWidth = m_frameRoundWidth;
    item.frameWidth = m_frameWidth;
    item.frameSelectWidth = m_frameSelectWidth;
    QStyleOptionViewItem blockOption(option);
    blockOption.rect = QRect(option.rect.left(), option.rect.top() + (m_reverse ? 1 : 0),
                             option.rect.width(), option.rect.height() - 1);
    paintBlocks(*painter, blockOption, item, *track);

    if (!track->trackIsVisible())
        painter->fillRect(area, palette().color(QPalette::Inactive, QPalette::Window));
    if (track->trackIsLocked()) {
        QColor shade = palette().color(QPalette::Disabled, QPalette::Window);
        painter->fillRect(area, shade);
        shade.setAlpha(std::max(0, shade.alpha() - kHatchFade));
        painter->fillRect(area, QBrush(shade, Qt::FDiagPattern));
    }
}

/// The option's rectangle is the part of the row that blocks take.
void QTrackDelegate::paintBlocks(QPainter &painter, QStyleOptionViewItem &option,
                                 const QTrackOptionItem &item, const QTrackItemChunk &track) const
{
    const std::vector<PlacedBlock> blocks = visibleBlocks(track, option.rect);
    const auto *view = qobject_cast<const QTrackView *>(option.widget);
    const QRegion region = view ? view->paintRegion() : QRegion();
    const auto isPainted = [&region](const PlacedBlock &placed) {
        return region.isEmpty() || region.intersects(placed.rect);
    };
    const auto isCopy = [](const PlacedBlock &placed) {
        return placed.block->getRealBodyChunk() != nullptr;
    };

    // Zoomed out, thousands of blocks lie on one another. Who is covered by the next is left out,
    // so each pixel column has one at most.
    const PlacedBlock *next = nullptr;
    std::vector<const PlacedBlock *> shown;
    for (auto placed = blocks.rbegin(); placed != blocks.rend(); ++placed) {
        if (isCopy(*placed) || !isPainted(*placed))
            continue;
        if (next && next->rect.contains(placed->rect) && m_blockPainter->isOpaque(next->block))
            continue;
        shown.push_back(next = &*placed);
    }
    for (auto placed = shown.rbegin(); placed != shown.rend(); ++placed) {
        option.rect = (*placed)->rect;
        m_blockPainter->paint(&painter, option, item, (*placed)->block);
    }

    // A transition reaches over the neighbour of its block, so it may be seen where the block is
    // not.
    for (const PlacedBlock &placed : blocks) {
        if (!placed.block->transitionControllerIfAny() || isCopy(placed))
            continue;
        option.rect = placed.rect;
        m_blockPainter->transitionDelegate()->paint(&painter, option, item, placed.block);
    }
    for (const PlacedBlock &placed : blocks) {
        if (!placed.block->getFakebodyChunk() || isCopy(placed) || !isPainted(placed))
            continue;
        option.rect = placed.rect;
        m_blockPainter->paintMask(&painter, option, item, placed.block);
    }
    for (const PlacedBlock &placed : blocks) {
        if (!isCopy(placed) || !isPainted(placed))
            continue;
        option.rect = placed.rect;
        m_blockPainter->paint(&painter, option, item, placed.block);
    }
}

/// Those that the view shows, in the order in which they are painted.
std::vector<QTrackDelegate::PlacedBlock> QTrackDelegate::visibleBlocks(const QTrackItemChunk &track,
                                                                       const QRect &row) const
{
    const QTimelinePrivate *scale = TimelineInfo();
    const QScrollBar *scrollBar = scale ? scale->getViewHScorllBar() : nullptr;
    if (!scrollBar)
        return {};
    const int scrolled = scrollBar->value();
    const int right = scrollBar->pageStep() + 1;
    const qint64 from = scale->PosConvertTime(scrolled - kMarginPx);
    const qint64 to = scale->PosConvertTime(scrolled + right + kMarginPx);

    const std::vector<TrackTimeIndex::Entry> &entries = track.timeIndex().entries();
    auto entry =
        std::partition_point(entries.begin(), entries.end(),
                             [from](const TrackTimeIndex::Entry &e) { return e.latestEnd < from; });
    std::vector<PlacedBlock> blocks;
    for (; entry != entries.end() && entry->start <= to; ++entry) {
        if (entry->end < from)
            continue;
        const int x = entry->block->getVisibleStartX(scale, false) - scrolled;
        const int width = entry->block->getVisibleLength(scale, false);
        if (std::max(x, 0) <= std::min(x + width, right))
            blocks.push_back({entry->block, QRect(row.left() + x, row.top(), width, row.height())});
    }

    // Selected blocks lie below others that start with them, but above all on the main track.
    const auto isBelow = [isMain = track.getIsMainTrack()](const PlacedBlock &a,
                                                           const PlacedBlock &b) {
        const int checkA = a.block->GetCheck();
        const int checkB = b.block->GetCheck();
        if (isMain)
            return checkA < checkB;
        const qint64 startA = a.block->getBlockStartTime();
        const qint64 startB = b.block->getBlockStartTime();
        return startA != startB ? startA < startB : checkA > checkB;
    };
    if (!std::is_sorted(blocks.begin(), blocks.end(), isBelow))
        std::stable_sort(blocks.begin(), blocks.end(), isBelow);
    return blocks;
}

QColor QTrackDelegate::rowColor(const QTrackItemChunk &track) const
{
    if (track.getIsReverseTrack())
        return palette().color(QPalette::Active, QPalette::Window);
    return track.GetID() % 2 == 0 ? m_evenColor : m_oddColor;
}

QSize QTrackDelegate::sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const
{
    const QTrackItemChunk *track = dataForIndex(index);
    return track ? QSize(kHintWidth, track->getItemHeight() - 1)
                 : QStyledItemDelegate::sizeHint(option, index);
}

QWidget *QTrackDelegate::createEditor(QWidget *, const QStyleOptionViewItem &,
                                      const QModelIndex &) const
{
    return nullptr;
}

void QTrackDelegate::setTrackBlockDelegate(QTrackBlockDelegate *painter)
{
    if (!painter || painter == m_blockPainter)
        return;
    removeChildObject(m_blockPainter);
    if (!m_blockPainterReplaced)
        delete m_blockPainter;
    m_blockPainterReplaced = true;
    m_blockPainter = painter;
    painter->setParent(this);
    addChildObject(painter);
}

void QTrackDelegate::setFrameWidth(int width)
{
    m_frameWidth = width;
    m_frameSelectWidth = width;
}

void QTrackDelegate::setBgColor(const QColor &even, const QColor &odd)
{
    m_evenColor = even;
    m_oddColor = odd;
}

void QTrackDelegate::getBgColor(QColor &even, QColor &odd) const
{
    even = m_evenColor;
    odd = m_oddColor;
}

QTrackItemChunk *QTrackDelegate::dataForIndex(const QModelIndex &index) const
{
    return static_cast<QTrackItemChunk *>(QBaseDetailsModel::chunkOf(index));
}
