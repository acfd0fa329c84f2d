#include "QTrackManager.h"
#include "RegisterTest.h"
#include "TimelineBatch.h"
#include "TreeRange.h"

#include <QSignalSpy>
#include <QTest>

namespace {

constexpr qint64 kSecond = 1000000;

QList<qint64> starts(const QTrackItemChunk *track)
{
    QList<qint64> result;
    for (const QMediaBlockChunk *block : blocksOf(*track))
        result.append(block->getBlockStartTime() / kSecond);
    return result;
}

}  // namespace

class TrackManagerTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void init();
    void cleanup();

    void negativeStartAppends();
    void lengthFollowsBlocks();
    void deletionTellsOnce();
    void deletionSparesFixedTracksAndDragCopies();
    void rippleClosesGaps_data();
    void rippleClosesGaps();
    void rowsAreRenumbered();
    void hidingAndLockingDeselect();
    void clipboardKeepsOrigins();
    void batchHoldsSignalsBack();
    void releasingForgetsEverything();
    void combinedBlockSurvivesItsTrack();

private:
    QTrackItemChunk *addTrack();
    /// Times in seconds.
    QMediaBlockChunk *addBlock(QTrackItemChunk *track, int start, int length,
                               bool selected = false);

    QTrackManager *m_manager = nullptr;
};

void TrackManagerTest::initTestCase()
{
    qRegisterMetaType<QMediaBlockChunk *>("QMediaBlockChunk*");
    qRegisterMetaType<QTrackItemChunk *>("QTrackItemChunk*");
}

void TrackManagerTest::init()
{
    m_manager = new QTrackManager;
}

void TrackManagerTest::cleanup()
{
    m_manager->release();
}

QTrackItemChunk *TrackManagerTest::addTrack()
{
    QTrackItemChunk *track = m_manager->creatTrackItem();
    m_manager->insertTrack(track, m_manager->getTrackCount());
    return track;
}

QMediaBlockChunk *TrackManagerTest::addBlock(QTrackItemChunk *track, int start, int length,
                                             bool selected)
{
    QMediaBlockChunk *block =
        m_manager->creatAddBlockChunk(track, length * kSecond, start * kSecond, MediaText, 0, 0);
    block->SetCheck(selected ? 2 : 0);
    return block;
}

void TrackManagerTest::negativeStartAppends()
{
    QTrackItemChunk *track = addTrack();
    addBlock(track, 1, 2);
    QSignalSpy duration(m_manager, &QTrackManager::emitPlayDurationChange);
    const QMediaBlockChunk *block =
        m_manager->creatAddBlockChunk(track, 2 * kSecond, -1, MediaText, 1, 2);
    QCOMPARE(block->getBlockStartTime(), 3 * kSecond);
    QCOMPARE(block->getSourceDuration(), 2 * kSecond + 3);
    QCOMPARE(duration.count(), 1);
    QCOMPARE(duration.first().first().toLongLong(), 5 * kSecond);

    QVERIFY(!m_manager->creatAddBlockChunk(track, 0, 0, MediaText, 0, 0));
    QCOMPARE(track->getChildrenCount(), 2);
}

void TrackManagerTest::lengthFollowsBlocks()
{
    QMediaBlockChunk *last = addBlock(addTrack(), 5, 2);
    addBlock(addTrack(), 1, 3);
    QCOMPARE(m_manager->getPlayDuration(), 7 * kSecond);
    QCOMPARE(m_manager->blockChunkCompareMaxTime(7 * kSecond), 0);

    QSignalSpy duration(m_manager, &QTrackManager::emitPlayDurationChange);
    m_manager->updateMaxTime(0);
    QCOMPARE(duration.count(), 0);  // nothing new
    last->SetCheck(2);
    m_manager->deleteSelectBlockChunk();
    QCOMPARE(duration.count(), 1);
    QCOMPARE(duration.first().first().toLongLong(), 4 * kSecond);

    m_manager->setFixedPlayTime(10 * kSecond);
    m_manager->updateMaxTime(20 * kSecond);
    QCOMPARE(m_manager->getPlayDuration(), 10 * kSecond);
    m_manager->setFixedPlayTime(0);
    QCOMPARE(m_manager->getPlayDuration(), 4 * kSecond);
}

void TrackManagerTest::deletionTellsOnce()
{
    QTrackItemChunk *track = addTrack();
    for (int i = 0; i < 6; ++i)
        addBlock(track, i, 1, i % 2 == 0);
    QSignalSpy deleted(m_manager, &QTrackManager::emitDeletedBlock);
    QSignalSpy selection(m_manager, &QTrackManager::emitBlockSelectChange);
    // The block still lies on its track when its deletion is told.
    connect(m_manager, &QTrackManager::emitDeletedBlock, this,
            [track](QMediaBlockChunk *block, bool isFinal) {
                QVERIFY(isFinal);
                QVERIFY(track->indexOf(block) >= 0);
            });
    m_manager->deleteSelectBlockChunk();
    QCOMPARE(starts(track), (QList<qint64>{1, 3, 5}));
    QCOMPARE(deleted.count(), 3);
    QCOMPARE(selection.count(), 1);

    m_manager->deleteSelectBlockChunk();
    QCOMPARE(deleted.count(), 3);
    QCOMPARE(selection.count(), 1);
}

void TrackManagerTest::deletionSparesFixedTracksAndDragCopies()
{
    QTrackItemChunk *fixed = addTrack();
    fixed->setMainTrackAttribute(1);
    addBlock(fixed, 0, 1, true);
    QTrackItemChunk *track = addTrack();
    QMediaBlockChunk *real = addBlock(track, 0, 1, true);
    addBlock(track, 2, 1, true)->setRealBodyChunk(real);
    m_manager->deleteSelectBlockChunk();
    QCOMPARE(starts(fixed), QList<qint64>{0});
    QCOMPARE(starts(track), QList<qint64>{2});
}

void TrackManagerTest::rippleClosesGaps_data()
{
    QTest::addColumn<QList<int>>("blocks");  // starts in seconds, each a second long
    QTest::addColumn<QList<int>>("selected");
    QTest::addColumn<QList<qint64>>("left");
    QTest::addColumn<int>("moved");
    QTest::newRow("one") << QList<int>{0, 2, 4, 6} << QList<int>{1} << QList<qint64>{0, 3, 5} << 2;
    QTest::newRow("each moves once")
        << QList<int>{0, 1, 2, 3, 4} << QList<int>{0, 1, 3} << QList<qint64>{0, 1} << 2;
    QTest::newRow("equal start stays")
        << QList<int>{1, 1, 5} << QList<int>{0} << QList<qint64>{1, 4} << 1;
    QTest::newRow("never before zero")
        << QList<int>{0, 0, 0, 1} << QList<int>{0, 1, 2} << QList<qint64>{0} << 1;
    QTest::newRow("none selected") << QList<int>{0, 2} << QList<int>{} << QList<qint64>{0, 2} << 0;
}

void TrackManagerTest::rippleClosesGaps()
{
    QFETCH(QList<int>, blocks);
    QFETCH(QList<int>, selected);
    QFETCH(int, moved);
    QTrackItemChunk *track = addTrack();
    for (int i = 0; i < blocks.size(); ++i)
        addBlock(track, blocks.at(i), 1, selected.contains(i));
    QTrackItemChunk *other = addTrack();
    addBlock(other, 8, 1);

    QSignalSpy operated(m_manager, &QTrackManager::emitBlockOperatedChange);
    QSignalSpy selection(m_manager, &QTrackManager::emitBlockSelectChange);
    m_manager->rippleDeleteSelectBlockChunk();
    QTEST(starts(track), "left");
    QCOMPARE(starts(other), QList<qint64>{8});
    QCOMPARE(operated.count(), moved);
    for (const QList<QVariant> &arguments : operated)
        QCOMPARE(arguments.at(1).toInt(), int(BlockMoved));
    QCOMPARE(selection.count(), selected.isEmpty() ? 0 : 1);
}

void TrackManagerTest::rowsAreRenumbered()
{
    QTrackItemChunk *a = addTrack();
    QTrackItemChunk *b = addTrack();
    QTrackItemChunk *c = addTrack();
    const auto verifyRows = [this](const QList<QTrackItemChunk *> &expected) {
        QCOMPARE(m_manager->getTrackCount(), expected.size());
        for (int row = 0; row < expected.size(); ++row) {
            QCOMPARE(m_manager->indexOf(expected.at(row)), row);
            QCOMPARE(expected.at(row)->GetID(), row);
        }
    };
    QVERIFY(m_manager->trackMoveInstallToTrack(a, c));
    verifyRows({b, c, a});
    QVERIFY(m_manager->trackMoveInstallToTrack(a, b));
    verifyRows({a, b, c});
    QVERIFY(m_manager->swapTrackItem(a, c));
    verifyRows({c, b, a});
    QTrackItemChunk stranger;
    QVERIFY(!m_manager->swapTrackItem(a, &stranger));

    QTrackItemChunk *inserted = m_manager->creatTrackItem();
    m_manager->insertTrack(inserted, 1);
    verifyRows({c, inserted, b, a});
    m_manager->deleteTrack(b);
    verifyRows({c, inserted, a});

    QVERIFY(m_manager->addReverseTrack());
    QVERIFY(!m_manager->addReverseTrack());
    QCOMPARE(m_manager->getPreviousForTrack(c), nullptr);
    QCOMPARE(m_manager->getPreviousForTrack(a), inserted);
    addBlock(a, 0, 1);
    m_manager->delectEmptyTrack();
    QCOMPARE(m_manager->getTrackCount(), 2);
    QVERIFY(m_manager->removeReverseTrack());
    QCOMPARE(m_manager->indexOf(a), 0);
}

void TrackManagerTest::hidingAndLockingDeselect()
{
    QTrackItemChunk *track = addTrack();
    QMediaBlockChunk *block = addBlock(track, 0, 1, true);
    QSignalSpy selection(m_manager, &QTrackManager::emitBlockSelectChange);
    QSignalSpy visible(m_manager, &QTrackManager::emitTrackVisible);
    m_manager->setTrackVisible(track, false);
    m_manager->setTrackVisible(track, false);
    QCOMPARE(block->GetCheck(), 0);
    QCOMPARE(visible.count(), 2);
    QCOMPARE(selection.count(), 1);

    block->SetCheck(2);
    m_manager->setTrackLocked(track, true);
    QCOMPARE(selection.count(), 2);
    QVERIFY(track->trackIsLocked());

    block->SetCheck(2);
    m_manager->setHiddenTracksEditable(true);
    m_manager->setTrackVisible(track, false);
    QCOMPARE(block->GetCheck(), 2);
}

void TrackManagerTest::clipboardKeepsOrigins()
{
    QTrackItemChunk *fixed = addTrack();
    fixed->setMainTrackAttribute(1);
    addBlock(fixed, 0, 1, true);
    addBlock(addTrack(), 3, 1, true);
    addBlock(addTrack(), 5, 1, true);
    // The application puts a copy of its own data into each block.
    connect(m_manager, &QTrackManager::emitBlockChunkCopyData, this,
            [](QMediaBlockChunk *block, QVariant &variant) {
                variant = block->getBlockStartTime() / kSecond;
            });
    QVERIFY(m_manager->copySelectBlockChunk());
    m_manager->trackChunks()->setCheckAllItem(false);
    QVERIFY(!m_manager->copySelectBlockChunk());  // and keeps what it has

    const QList<QMediaBlockChunk *> &copies = m_manager->getClipboardList();
    QCOMPARE(copies.size(), 2);
    QCOMPARE(copies.at(0)->getVariant().toInt(), 3);
    QCOMPARE(copies.at(1)->getVariant().toInt(), 5);
    QCOMPARE(copies.at(1)->getTempRow(), 2);
    QCOMPARE(m_manager->getCopyMinimum(), 3 * kSecond);
    QCOMPARE(m_manager->getCopyMinRow(), 1);
}

void TrackManagerTest::batchHoldsSignalsBack()
{
    QSignalSpy selection(m_manager, &QTrackManager::emitBlockSelectChange);
    QSignalSpy duration(m_manager, &QTrackManager::emitPlayDurationChange);
    QSignalSpy added(m_manager, &QTrackManager::emitAddedBlock);
    QSignalSpy finished(m_manager, &QTrackManager::emitBatchFinished);
    {
        const TimelineBatch batch(m_manager);
        QTrackItemChunk *track = addTrack();
        for (int i = 0; i < 3; ++i) {
            const TimelineBatch inner(m_manager);
            addBlock(track, i, 1, true);
            m_manager->checkStateChanged();
        }
        QCOMPARE(added.count(), 3);
        QCOMPARE(selection.count() + duration.count() + finished.count(), 0);
        QCOMPARE(m_manager->getPlayDuration(), 3 * kSecond);
    }
    QCOMPARE(selection.count(), 1);
    QCOMPARE(duration.count(), 1);
    QCOMPARE(duration.first().first().toLongLong(), 3 * kSecond);
    QCOMPARE(finished.count(), 1);
}

void TrackManagerTest::releasingForgetsEverything()
{
    for (int row = 0; row < 3; ++row) {
        QTrackItemChunk *track = addTrack();
        addBlock(track, 0, 1, true);
        addBlock(track, 2, 1);
    }
    auto *track = static_cast<QTrackItemChunk *>(m_manager->trackChunks()->getChildren(0));
    m_manager->releaseTrackBlockChunk(track);
    QCOMPARE(m_manager->trackChunks()->getFileCount(), 4);
    QCOMPARE(m_manager->getBlockChunkSelectCount(), 2);
    QCOMPARE(track->getLastLocationNode(), nullptr);

    QSignalSpy all(m_manager, &QTrackManager::emitDeleteAllTrack);
    m_manager->releaseDatas();
    QCOMPARE(all.count(), 1);
    QCOMPARE(m_manager->getTrackCount(), 0);
    QCOMPARE(m_manager->trackChunks()->getFileCount(), 0);
    QCOMPARE(m_manager->getBlockChunkSelectCount(), 0);
}

void TrackManagerTest::combinedBlockSurvivesItsTrack()
{
    QTrackItemChunk *track = addTrack();
    QVERIFY(!m_manager->setCombinedMediaData(addBlock(track, 0, 1)));
    QCOMPARE(m_manager->getBlockChunkCount(), 1);

    QMediaBlockChunk *combined = addBlock(track, 1, 1);
    combined->setMediaType(MediaCombined);
    QVERIFY(m_manager->setCombinedMediaData(combined));
    QCOMPARE(m_manager->getCombinedMediaChunk(), combined);
    QCOMPARE(m_manager->getTrackCount(), 0);
    addBlock(addTrack(), 0, 1);
    QCOMPARE(m_manager->getBlockChunkCount(), 1);
}

static const RegisterTest<TrackManagerTest> s_registered("asan");

#include "TrackManagerTest.moc"
