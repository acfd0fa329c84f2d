// Going from line to line and finding text in them.
#include "BlockTimes.h"
#include "QMainWidget.h"
#include "QSearchSubtitleDlg.h"
#include "QSubtitleProEditorWgt.h"
#include "QTLPlayManager.h"
#include "QTLPlayWidget.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "SubtitleBlock.h"
#include "TimelineBatch.h"
#include "TreeRange.h"

#include <QGuiApplication>
#include <QScrollBar>

#include <algorithm>

QMediaBlockChunk *QMainWidget::getCurBkChunk() const
{
    if (QMediaBlockChunk *selected = onlySelectedBlock())
        return selected;
    const qint64 time = m_playManager->currtPlayTime();
    for (QMediaBlockChunk *block : readingOrder()) {
        if (block->getBlockStartTime() < time && endOf(*block) > time)
            return block;
    }
    return nullptr;
}

QMediaBlockChunk *QMainWidget::getBoolEndsBkChunk(bool first) const
{
    QMediaBlockChunk *found = nullptr;
    for (const QTrackItemChunk *track : tracksOf(*trackManager()->trackChunks())) {
        QMediaBlockChunk *block =
            first ? track->getFirstLocationNode() : track->getLastLocationNode();
        if (!block || !track->trackIsVisible())
            continue;
        const bool isNearer =
            !found || (first ? block->getBlockStartTime() < found->getBlockStartTime()
                             : endOf(*block) >= endOf(*found));
        if (isNearer)
            found = block;
    }
    return found;
}

/// The blocks of the visible tracks by start; those that start together from top to bottom.
std::vector<QMediaBlockChunk *> QMainWidget::readingOrder() const
{
    struct Place
    {
        qint64 start;
        int row;
        QMediaBlockChunk *block;
    };
    std::vector<Place> places;
    for (const QTrackItemChunk *track : tracksOf(*trackManager()->trackChunks())) {
        if (!track->trackIsVisible())
            continue;
        const int row = m_timeline->indexOf(track);
        for (QMediaBlockChunk *block : blocksOf(*track))
            places.push_back({block->getBlockStartTime(), row, block});
    }
    std::stable_sort(places.begin(), places.end(), [](const Place &a, const Place &b) {
        return a.start != b.start ? a.start < b.start : a.row < b.row;
    });
    std::vector<QMediaBlockChunk *> blocks;
    for (const Place &place : places)
        blocks.push_back(place.block);
    return blocks;
}

/// All blocks in the order in which steps from the current one come to them: once around, the
/// current one last. Without one the way begins at the play head. `ahead` tells how many come
/// before the other end.
std::vector<QMediaBlockChunk *> QMainWidget::wayFromHere(bool forward, int &ahead) const
{
    std::vector<QMediaBlockChunk *> blocks = readingOrder();
    auto here = std::find(blocks.begin(), blocks.end(), getCurBkChunk());
    if (here == blocks.end()) {
        const qint64 time = m_playManager->currtPlayTime();
        here = std::find_if(blocks.begin(), blocks.end(), [time](const QMediaBlockChunk *block) {
            return block->getBlockStartTime() >= time;
        });
    } else if (forward) {
        ++here;
    }
    ahead = int(forward ? blocks.end() - here : here - blocks.begin());
    std::rotate(blocks.begin(), here, blocks.end());
    if (!forward)
        std::reverse(blocks.begin(), blocks.end());
    return blocks;
}

QMediaBlockChunk *QMainWidget::neighbourChunk(bool next, bool wrap) const
{
    int ahead = 0;
    const std::vector<QMediaBlockChunk *> way = wayFromHere(next, ahead);
    return ahead > 0 || (wrap && !way.empty()) ? way.front() : nullptr;
}

QMediaBlockChunk *QMainWidget::getNextChunk(bool wrap) const
{
    return neighbourChunk(true, wrap);
}

QMediaBlockChunk *QMainWidget::getPreChunk(bool wrap) const
{
    return neighbourChunk(false, wrap);
}

void QMainWidget::OnActBeginBkChunk()
{
    if (const QMediaBlockChunk *first = getBoolEndsBkChunk(true)) {
        changedPlayTime(first->getBlockStartTime());
        scrollToBlock(*first, first->getBlockStartTime());
    }
}

void QMainWidget::OnActEndBkChunk()
{
    if (const QMediaBlockChunk *last = getBoolEndsBkChunk(false)) {
        changedPlayTime(endOf(*last));
        scrollToBlock(*last, endOf(*last));
    }
}

void QMainWidget::OnActionNextSubtitle()
{
    selectOnly(getNextChunk(false));
}

void QMainWidget::OnActionPreSubtitle()
{
    selectOnly(getPreChunk(false));
}

/// The change of the selection takes the play head to the block. Null changes nothing.
void QMainWidget::selectOnly(QMediaBlockChunk *block)
{
    if (!block)
        return;
    const TimelineBatch batch(trackManager());
    trackView()->deSelectAllBlock();
    trackView()->selectBlock(block, true);
    scrollToBlock(*block, block->getBlockStartTime());
}

/// To its row, and along it to `time`.
void QMainWidget::scrollToBlock(const QMediaBlockChunk &block, qint64 time)
{
    scrollTo(m_timeline->indexOf(static_cast<QTrackItemChunk *>(block.getParent())), time);
}

/// The play head takes the view along only when it moves, and may stop at its very edge.
void QMainWidget::scrollTo(int row, qint64 time)
{
    trackView()->showIndexValidLocation(row);
    constexpr int kSeenBehindPx = 40;  // enough to make out a block that begins there
    QScrollBar *bar = m_timeline->horizontalScrollBar();
    const int x = m_timeline->TimelineInfo()->timeConvertVisiblePos(time);
    if (x < bar->value() || x + kSeenBehindPx > bar->value() + bar->pageStep())
        bar->setValue(x - bar->pageStep() / 4);
}

/// Its middle lies in the part of the timeline that is shown.
bool QMainWidget::isInSight(const QMediaBlockChunk &block) const
{
    const QTrackView *view = trackView();
    const int row = m_timeline->indexOf(static_cast<const QTrackItemChunk *>(block.getParent()));
    const qint64 middle = block.getBlockStartTime() + block.getBlockDuration() / 2;
    const QPoint place(m_timeline->TimelineInfo()->timeConvertVisiblePos(middle) -
                           m_timeline->horizontalScrollBar()->value(),
                       view->rowViewportPosition(row) + view->rowHeight(row) / 2);
    return view->viewport()->rect().contains(place);
}

/// On timeline and picture.
void QMainWidget::showPlace(int row, qint64 start, qint64 end)
{
    qint64 time = m_playManager->currtPlayTime();
    if (time < start || time >= end) {
        time = start;
        changedPlayTime(time);
    }
    scrollTo(row, time);
}

/// A typed time has moved the whole line away from there. The picture goes along if it showed the
/// line, and also if that is out of sight now. Who plays the film or clicks outside the panel has
/// chosen where to go on.
void QMainWidget::followEditedLine(qint64 oldStart, qint64 oldEnd)
{
    const bool isClickElsewhere =
        QGuiApplication::mouseButtons() != Qt::NoButton && !m_proPanel->underMouse();
    if (!m_editedBlock || isClickElsewhere || m_playWidget->isPlaying())
        return;
    const qint64 time = m_playManager->currtPlayTime();
    const bool wasShown = time >= oldStart && time < oldEnd;
    if (wasShown || !isInSight(*m_editedBlock))
        showPlace(m_timeline->indexOf(static_cast<QTrackItemChunk *>(m_editedBlock->getParent())),
                  m_editedBlock->getBlockStartTime(), endOf(*m_editedBlock));
}

// Search

namespace {

/// A blank may be one that does not break, an accent can be a sign of its own, and Turkish has two
/// letters i. "İ" in small letters is an "i" with such a sign.
QString comparable(const QString &text, bool caseInsensitive)
{
    const QLatin1Char blank(' ');
    const QString composed = text.normalized(QString::NormalizationForm_C)
                                 .replace(QChar::Nbsp, blank)
                                 .replace(QChar(0x202F), blank);
    if (!caseInsensitive)
        return composed;
    const QLatin1String i("i");
    return composed.toLower().replace(QStringLiteral("i\u0307"), i).replace(QChar(0x131), i);
}

}  // namespace

void QMainWidget::OnActionSearch()
{
    QSearchSubtitleDlg dialog;
    CenterDlg(dialog);
    connect(&dialog, &QSearchSubtitleDlg::emitSearchSubtitle, this, &QMainWidget::OnSubTitleSearch);
    dialog.exec();
}

bool QMainWidget::compareSubtitleText(QMediaBlockChunk *block, QString text,
                                      bool caseInsensitive) const
{
    const QBaseSubtitleInfo *line = subtitleLine(block);
    if (!line)
        return false;
    const auto letterCase = caseInsensitive ? Qt::CaseInsensitive : Qt::CaseSensitive;
    // In the line as it stands, a letter is also found without the accents that follow it.
    return line->text.contains(text, letterCase) ||
           comparable(line->text, caseInsensitive)
               .contains(comparable(text, caseInsensitive), letterCase);
}

void QMainWidget::OnSubTitleSearch(QString text, bool caseInsensitive, bool forward)
{
    int ahead = 0;
    for (QMediaBlockChunk *block : wayFromHere(forward, ahead)) {
        if (compareSubtitleText(block, text, caseInsensitive)) {
            selectOnly(block);
            return;
        }
    }
}
