#include "EditedTimeline.h"
#include "QMediaBlockChunk.h"
#include "QTLCutBtnDrawWgt.h"
#include "QTLCutEventFilter.h"
#include "QTLHeadTailDelegate.h"
#include "QTLMediaSignController.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLSpeedRateDelegate.h"
#include "QTimeSignInfo.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RegisterTest.h"

#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

/// Gesture filters and painters of effects on a timeline that has only subtitle lines.
class EffectFilterTest : public QObject
{
    Q_OBJECT

private slots:
    void blocksLieInTheirRow();
    void eventsReachTheView();
    void markersAreSnapPositions();
    void paintersShareTheTimeline();
    void splitButtonStaysHidden();
    void managerOutlivesTheWidget();
};

void EffectFilterTest::blocksLieInTheirRow()
{
    EditedTimeline line;
    QScrollBar scrollBar(Qt::Horizontal);
    scrollBar.setValue(4);
    line.timeline.TimelineInfo()->setViewHScorllBar(&scrollBar);
    const QTrackView *view = line.timeline.trackViewView();
    const QTLBaseTrackViewEventFilter *filter = view->cutFilter();

    const QModelIndex row = line.timeline.indexForRow(line.timeline.sourceToSortIndex(1));
    const QRect whole = view->visualRect(row);
    QCOMPARE(filter->drawTrackRect(row), whole.adjusted(0, 1, 0, 0));
    line.timeline.setReverse(false);
    QCOMPARE(filter->drawTrackRect(line.timeline.indexForRow(0)).top(),
             view->visualRect(line.timeline.indexForRow(0)).top());

    line.timeline.TimelineInfo()->setSecondPixelLen(2);
    const QMediaBlockChunk *block = line.addLine(0, 3, 5, "A");
    QCOMPARE(filter->drawMediaRect(QRect(100, 20, 500, 39), block), QRect(102, 20, 10, 39));
    QCOMPARE(filter->drawMediaRect(QRect(100, 20, 500, 39), nullptr), QRect());
}

void EffectFilterTest::eventsReachTheView()
{
    EditedTimeline line;
    line.addLine(1, 0, 30, "A");
    QTrackView *view = line.timeline.trackViewView();
    view->resize(400, 300);
    view->show();
    QSignalSpy pressed(view, &QTrackView::pressed);
    const QModelIndex row = line.timeline.indexForRow(line.timeline.sourceToSortIndex(1));
    QTest::mouseClick(view->viewport(), Qt::LeftButton, {}, view->visualRect(row).center());
    QCOMPARE(pressed.count(), 1);
}

void EffectFilterTest::markersAreSnapPositions()
{
    EditedTimeline line;
    QMediaBlockChunk *block = line.addLine(1, 10, 5, "A");
    block->setTrimLeftTimeLeng(2 * EditedTimeline::kSecond);
    for (const int time : {2, 5, 7, 20}) {
        auto *marker = new QTimeSignInfo;
        marker->time = time * EditedTimeline::kSecond;
        block->getSignController()->signList()->push_back(marker);
    }
    QTLMediaSignEventFilter *filter = line.timeline.trackViewView()->mediaSignFilter();
    std::vector<qint64> times;
    filter->getAllMediaNearSignPos(times, block);
    QVERIFY(times.empty());
    filter->getAllMediaNearSignPos(times, nullptr);
    QCOMPARE(times, std::vector<qint64>({13 * EditedTimeline::kSecond}));
    filter->clear();
    QVERIFY(block->getSignController()->signList()->empty());
}

void EffectFilterTest::paintersShareTheTimeline()
{
    EditedTimeline line;
    QTLHeadTailDelegate outer(nullptr);
    QTLSpeedRateDelegate inner(nullptr);
    outer.addChildObject(&inner);
    QTest::ignoreMessage(QtWarningMsg, "PrivateCommon m_tlWgt is empty!");
    QVERIFY(!inner.trackIsEditEnable(line.track(1)));
    outer.setTimelineWgt(&line.timeline);
    QCOMPARE(inner.TimelineInfo(), line.timeline.TimelineInfo());
    QVERIFY(inner.trackIsEditEnable(line.track(1)));
    line.track(1)->setTrackLocked(true);
    QVERIFY(!inner.trackIsEditEnable(line.track(1)));
}

void EffectFilterTest::splitButtonStaysHidden()
{
    EditedTimeline line;
    QTLCutEventFilter *filter = line.timeline.trackViewView()->cutFilter();
    QVERIFY(filter->cutBtnWgt());
    line.timeline.show();
    QVERIFY(!filter->cutEnable());
    filter->setCutOperateEnable(true);
    QVERIFY(filter->cutEnable());
}

void EffectFilterTest::managerOutlivesTheWidget()
{
    auto line = std::make_unique<EditedTimeline>();
    QTrackManager *tracks = line->timeline.trackManager(true);
    line->select({line->addLine(1, 0, 2, "A")});
    line.reset();
    tracks->deleteSelectBlockChunk();
    QCOMPARE(tracks->getBlockChunkCount(), 0);
    tracks->release();
}

static const RegisterTest<EffectFilterTest> s_registered("asan");

#include "EffectFilterTest.moc"
