#include "EditedTimeline.h"

#include "ActiveWindow.h"

#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "TimelineBatch.h"
#include "UndoBracket.h"
#include "VXTLAddMediaCommand.h"
#include "VXTLMediaMoveCommands.h"
#include "VXTLSetMediaTimeCommand.h"

#include <QApplication>
#include <QMouseEvent>
#include <QScreen>
#include <QTest>
#include <QWheelEvent>
#include <QWindow>

namespace {

qint64 microseconds(double seconds)
{
    return qRound64(seconds * EditedTimeline::kSecond);
}

}  // namespace

EditedTimeline::EditedTimeline()
    : timeline(0)
    , tracks(timeline.trackManager(false))
    , undo(timeline.undoManager())
{
    undo->setUndoStack(&stack);
    timeline.setEmptyTrackHide(true);
}

bool EditedTimeline::show(int width, int height)
{
    timeline.resize(width, height);
    return showActive(&timeline);
}

void EditedTimeline::setPixelsPerSecond(int pixels)
{
    timeline.TimelineInfo()->setSecondPixelLen(pixels);
    view()->timeScaleChange();
}

QImage EditedTimeline::screen() const
{
    return timeline.screen()
        ->grabWindow(timeline.winId())
        .toImage()
        .convertToFormat(QImage::Format_RGB32);
}

bool EditedTimeline::isPainted()
{
    QCoreApplication::processEvents();
    return screen() == timeline.grab().toImage().convertToFormat(QImage::Format_RGB32);
}

QPoint EditedTimeline::at(double seconds, int row) const
{
    const QModelIndex index = timeline.indexForRow(timeline.sourceToSortIndex(row));
    return {timeline.TimelineInfo()->timeConvertVisiblePos(microseconds(seconds)) -
                view()->viewGlobalPos(QPoint()).x(),
            view()->visualRect(index).center().y()};
}

void EditedTimeline::sendMouse(QWidget *target, QEvent::Type type, const QPointF &place)
{
    const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const auto buttons = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, place.toPoint(), place + target->mapTo(target->window(), QPoint()),
                      place + target->mapToGlobal(QPoint()), button, buttons, {});
    QCoreApplication::sendEvent(target, &event);
}

void EditedTimeline::sendWheel(const QPoint &place, const QPoint &angle)
{
    QWheelEvent event(place, timeline.mapToGlobal(place), {}, angle, Qt::NoButton, {},
                      Qt::NoScrollPhase, false);
    QSpontaneKeyEvent::setSpontaneous(&event);  // else it doesn't go on to the parents
    qApp->notify(timeline.windowHandle(), &event);
}

void EditedTimeline::swipe(const QPoint &place, Qt::Orientation orientation)
{
    for (int i = 0; i < 40; ++i) {
        // A finger never moves quite evenly.
        const QPoint angle = i % 4 == 2 ? QPoint(6, 2) : QPoint(-15, i % 4 - 1);
        sendWheel(place, orientation == Qt::Horizontal ? angle : angle.transposed());
    }
}

QMediaBlockChunk *EditedTimeline::addLine(int row, double start, double duration,
                                          const QString &text)
{
    const UndoBracket bracket(undo, "add line");
    QMediaBlockChunk *block = tracks->creatBlockChunk(microseconds(duration), MediaText);
    block->setBlockStartTime(microseconds(start));
    block->setBlockName(text.toStdString());
    block->setVariant(text);
    timeline.addBlockChunkRefresh(track(row), block, true);
    pushCommand<VXTLAddMediaCommand>(undo, &timeline, block);
    return block;
}

void EditedTimeline::addTrack()
{
    timeline.addTrackItemChunk(TrackItemAny);
}

void EditedTimeline::select(const std::vector<QMediaBlockChunk *> &blocks)
{
    timeline.trackViewView()->deSelectAllBlock();
    for (QMediaBlockChunk *block : blocks)
        block->SetCheck(2);
    tracks->checkStateChanged();
}

std::vector<QMediaBlockChunk *> EditedTimeline::selected() const
{
    std::vector<QMediaBlockChunk *> result;
    for (QMediaBlockChunk *block : blocks()) {
        if (block->GetCheck() == 2)
            result.push_back(block);
    }
    return result;
}

QStringList EditedTimeline::selectedTexts() const
{
    QStringList texts;
    for (const QMediaBlockChunk *block : selected())
        texts << QString::fromStdString(block->GetTitle());
    return texts;
}

void EditedTimeline::deleteSelected()
{
    timeline.trackViewView()->deleteAllSelectBlock();
}

void EditedTimeline::rippleDeleteSelected()
{
    timeline.trackViewView()->rippleDeleteAllSelectBlock();
}

void EditedTimeline::drag(double seconds, int rows, int steps)
{
    const std::vector<QMediaBlockChunk *> moved = selected();
    for (QMediaBlockChunk *block : moved) {
        auto *from = static_cast<QTrackItemChunk *>(block->getParent());
        block->savePressValue();
        block->savePressUndoValue();
        block->savePressUndoRow(timeline.indexOf(from));
    }
    undo->setCurrtCommand(nullptr);
    ++m_gestureId;
    for (int step = 1; step <= steps; ++step) {
        for (QMediaBlockChunk *block : moved) {
            auto *from = static_cast<QTrackItemChunk *>(block->getParent());
            auto *to = track(tracks->indexOf(from) + (step == steps ? rows : 0));
            if (to != from) {
                tracks->removeBlockChunk(from, block, false);
                tracks->addTrackBlockChunk(to, block);
                block->SetCheck(2);
            }
            block->setBlockStartTime(block->getPressStartTime() +
                                     microseconds(seconds) * step / steps);
            tracks->blockMoveOperated(block, 3);
        }
        stack.push(new VXTLMediaMoveCommands(&timeline, moved, 3, m_gestureId));
        if (!undo->currtCommand())
            undo->setCurrtCommand(const_cast<QUndoCommand *>(stack.command(stack.index() - 1)));
    }
    undo->setCurrtCommand(nullptr);
}

void EditedTimeline::trimEnd(QMediaBlockChunk *block, double duration)
{
    const UndoBracket bracket(undo, "trimBkChunk");
    VXTLMediaTimeInfo after = block->getCurrtTimeInfo();
    after.duration = microseconds(duration);
    pushCommand<VXTLSetMediaTimeCommand>(undo, &timeline, block, after, BlockRightChanged);
    timeline.trackViewView()->refreshMediaTimeInfo(&after, block, BlockRightChanged);
}

void EditedTimeline::split(double time)
{
    timeline.playControl()->setCurrentTime(microseconds(time), false);
    timeline.trackViewView()->cutApartSelectChunk();
}

std::vector<QMediaBlockChunk *> EditedTimeline::blocks() const
{
    std::vector<QMediaBlockChunk *> result;
    for (IBaseChunk *track : *tracks->trackChunks()->getChildrenList()) {
        for (IBaseChunk *block : *static_cast<QTrackItemChunk *>(track)->getChildrenList())
            result.push_back(static_cast<QMediaBlockChunk *>(block));
    }
    return result;
}

QTrackItemChunk *EditedTimeline::track(int row) const
{
    return static_cast<QTrackItemChunk *>(tracks->trackChunks()->getChildren(unsigned(row)));
}

QMediaBlockChunk *EditedTimeline::line(const QString &text) const
{
    for (QMediaBlockChunk *block : blocks()) {
        if (QString::fromStdString(block->getBlockName()) == text)
            return block;
    }
    return nullptr;
}

QStringList EditedTimeline::state() const
{
    QStringList result;
    for (int row = 0; row < tracks->getTrackCount(); ++row) {
        const QTrackItemChunk *item = track(row);
        QStringList lines;
        for (IBaseChunk *child : *item->getChildrenList()) {
            const auto *block = static_cast<QMediaBlockChunk *>(child);
            lines << QString("%1+%2 %3 %4")
                         .arg(block->getBlockStartTime(), 12)
                         .arg(block->getBlockDuration())
                         .arg(QString::fromStdString(block->getBlockName()),
                              block->getVariant().toString());
        }
        lines.sort();
        result << QString("%1 %2 visible %3 locked %4: ")
                          .arg(row)
                          .arg(QString::fromStdString(item->getTrackName()))
                          .arg(item->trackIsVisible())
                          .arg(item->trackIsLocked()) +
                      lines.join(", ");
    }
    return result;
}

void EditedTimeline::checkOneStep(const QStringList &before, int place)
{
    const QStringList after = state();
    QCOMPARE(stack.index(), place + 1);
    for (int i = 0; i < 2; ++i) {
        stack.undo();
        QCOMPARE(state(), before);
        stack.redo();
        QCOMPARE(state(), after);
    }
    QVERIFY(!undo->currtCommand());
}
