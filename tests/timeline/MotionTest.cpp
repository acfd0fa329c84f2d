#include "BlockEffects.h"
#include "QFileMotionBlockChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLMotionController.h"
#include "QTLMotionDelegate.h"
#include "QTLMotionEventFilter.h"
#include "QTLMotionManager.h"
#include "QTLPlayControl.h"
#include "QTrackBlockDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackOptionItem.h"
#include "QTrackView.h"
#include "QVXProjectPath.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QDialog>
#include <QPainter>
#include <QScrollBar>
#include <QSignalSpy>
#include <QStyleOptionViewItem>
#include <QTest>

using namespace BlockEffects;

namespace {

const QColor kAccepting(67, 155, 238);
const QColor kTarget(21, 182, 116);

}  // namespace

/// Motions on blocks: their edits, their button and drags of them.
class MotionTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup() { m_host.reset(); }

    void orderIsKept();
    void insertedBlockBringsItsMotions();
    void commandsKeepTheirOwnData();
    void refusalsAreNoSteps();
    void undoAsksNoPolicy();
    void buttonPlace_data();
    void buttonPlace();
    void buttonShowsTheCount();
    void realMouseClicksTheButton();
    void pressEnds_data();
    void pressEnds();
    void dropGoesToTheBlockBelow();
    void dragEnds_data();
    void dragEnds();

private:
    QMediaBlockChunk *a() const { return m_host->line("a"); }
    QMediaBlockChunk *b() const { return m_host->line("b"); }
    QColor frameOf(const QMediaBlockChunk *block) const;
    QImage picture() const { return m_host->viewport()->grab().toImage(); }

    std::unique_ptr<EffectTimeline> m_host;
    QTLMotionEventFilter *m_filter = nullptr;
    QTLMotionDelegate *m_painter = nullptr;
    QStringList m_clicked;
};

void MotionTest::init()
{
    m_host = std::make_unique<EffectTimeline>();
    m_filter = m_host->view()->motionFilter();
    m_painter = m_filter->motionDelegate();
    m_host->addBlock(MediaVideo, 1, 1, 4, "a");
    m_host->addBlock(MediaVideo, 1, 6, 4, "b");
    m_host->addBlock(MediaText, 2, 1, 4, "text");
    for (const char *name : {"A", "B", "C"})
        addMotion(*m_host, a(), name);
    m_host->stack.clear();
    m_clicked.clear();
    connect(m_filter, &QTLMotionEventFilter::emitPressMotionCtrl, this,
            [this](QMediaBlockChunk *block) { m_clicked << block->getVariant().toString(); });
}

QColor MotionTest::frameOf(const QMediaBlockChunk *block) const
{
    const QRect rect = m_host->rectOf(block);
    return m_host->colorAt({rect.center().x(), rect.top()});
}

void MotionTest::orderIsKept()
{
    EffectTimeline &host = *m_host;
    QCOMPARE(host.oneStep([&] { addMotion(host, a(), "X", 2); }), QString());
    QCOMPARE(motionsOf(a()), QString("A B X C"));
    QCOMPARE(
        host.oneStep([&] { m_filter->removeMotionSynchr(a()->getMotionController()->indexAt(1)); }),
        QString());
    QCOMPARE(motionsOf(a()), QString("A X C"));

    host.select({a()});
    host.view()->copyBlockChunk();
    QCOMPARE(host.oneStep([&] { host.split(3); }), QString());
    host.timeline.playControl()->setCurrentTime(host.us(10), false);
    QCOMPARE(host.oneStep([&] { host.view()->pasteBlockChunk(); }), QString());
    QCOMPARE(host.blocks().size(), size_t(5));
    for (const QMediaBlockChunk *block : host.blocks())
        QCOMPARE(motionsOf(block), QString(block->getBlockName() == "a" ? "A X C" : ""));
    host.select(host.blocks());
    QCOMPARE(host.oneStep([&] { host.deleteSelected(); }), QString());
}

void MotionTest::insertedBlockBringsItsMotions()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *block = host.timeline.copyCreateBlockChunk(a());
    block->setBlockName("new");
    m_filter->motionManager()->copySelectBlockChunkMotion(block, a());
    QCOMPARE(host.oneStep([&] { host.timeline.addBlockChunkToPlayTime(block, false, 0); }),
             QString());
    QCOMPARE(motionsOf(host.line("new")), QString("A B C"));
}

void MotionTest::commandsKeepTheirOwnData()
{
    QStringList calls;
    QTLMotionManager *manager = m_filter->motionManager();
    connect(manager, &QTLMotionManager::emitMotionCopyData, this,
            [](QMotionBlockChunk *, QVariant &data) { data = data.toString() + " copy"; });
    for (const auto signal :
         {&QTLMotionManager::emitRemoveMotion, &QTLMotionManager::emitRemoveMotionFinish}) {
        connect(manager, signal, this, [&] { calls << motionsOf(a()); });
    }
    m_filter->removeMotionSynchr(a()->getMotionController()->indexAt(0));
    QCOMPARE(calls, QStringList({"A B C", "B C"}));
    m_host->stack.undo();
    QCOMPARE(a()->getMotionController()->indexAt(0)->getVariant().toString(), QString("A copy"));
}

void MotionTest::refusalsAreNoSteps()
{
    EffectTimeline &host = *m_host;
    QVERIFY(!m_filter->createFileMotionChunk(host.line("text")));
    QVERIFY(!host.line("text")->motionControllerIfAny());
    QFileMotionBlockChunk *motion = m_filter->createFileMotionChunk(b());
    motion->setBlockName("file");
    QCOMPARE(host.oneStep([&] { m_filter->addFileMotionChunk(motion); }), QString());
    QCOMPARE(motionsOf(b()), QString("file"));
    QCOMPARE(host.noStep([&] {
        QVERIFY(!m_filter->addMotionRefresh(a(), b()->getMotionController()->indexAt(0)));
    }),
             QString());

    b()->getMotionController()->setSupportMotion(TL::SupportNever);
    QCOMPARE(host.noStep([&] {
        QVERIFY(!m_filter->addFileMotionChunk(motion));
        QVERIFY(!m_filter->addMotionRefresh(b(), motion));
        m_filter->removeMotionSynchr(motion);  // it is in no list
        m_filter->removeMotionSynchr(nullptr);
    }),
             QString());
    m_filter->releaseFileMotionChunk(motion);
}

void MotionTest::undoAsksNoPolicy()
{
    EffectTimeline &host = *m_host;
    addMotion(host, b(), "D");
    addMotion(host, b(), "E");
    for (QMediaBlockChunk *block : {a(), b()})
        block->getMotionController()->setSupportMotion(TL::SupportNever);
    host.stack.undo();
    QCOMPARE(motionsOf(b()), QString("D"));
    host.stack.redo();
    QCOMPARE(motionsOf(b()), QString("D E"));
    QTLMotionManager::releaseMediaAllMotion(b());
    QCOMPARE(motionsOf(b()), QString());

    int removed = 0;
    connect(m_filter->motionManager(), &QTLMotionManager::emitRemoveMotion, this,
            [&] { ++removed; });
    host.select({a()});
    QCOMPARE(host.oneStep([&] { host.deleteSelected(); }), QString());
    QCOMPARE(removed, 3 * 3);
}

void MotionTest::buttonPlace_data()
{
    QTest::addColumn<int>("verticalOffset");
    QTest::addColumn<bool>("fromBottom");
    QTest::addColumn<int>("blockWidth");
    QTest::addColumn<QRect>("hit");
    QTest::addColumn<int>("paintedWidth");
    QTest::newRow("centred") << -1 << true << 100 << QRect(15, 20, 20, 20) << 20;
    QTest::newRow("from the top") << 3 << false << 100 << QRect(15, 13, 20, 20) << 20;
    QTest::newRow("from the bottom") << 3 << true << 100 << QRect(15, 27, 20, 20) << 20;
    QTest::newRow("cut") << -1 << false << 15 << QRect(15, 20, 9, 20) << 10;
    QTest::newRow("no room") << -1 << false << 5 << QRect(15, 20, -1, 20) << 0;
}

void MotionTest::buttonPlace()
{
    QFETCH(int, verticalOffset);
    QFETCH(bool, fromBottom);
    QFETCH(int, blockWidth);
    QFETCH(QRect, hit);
    QFETCH(int, paintedWidth);
    m_painter->setmotionDrawAttribute({5, verticalOffset, fromBottom});
    QStyleOptionViewItem option;
    option.rect = QRect(10, 10, blockWidth, 40);
    QCOMPARE(m_painter->motionBtnDrawRect(option.rect), hit);

    QImage image(120, 60, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    m_painter->paint(&painter, option, QTrackOptionItem(), a());
    const QRect painted(hit.topLeft(), QSize(paintedWidth, 20));
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x)
            QCOMPARE(qAlpha(image.pixel(x, y)) > 0, painted.contains(x, y));
    }
}

void MotionTest::buttonShowsTheCount()
{
    EffectTimeline &host = *m_host;
    QFont font;
    font.setPointSize(9);
    m_painter->setFont(font);
    m_painter->setShowMotionCount(false);
    QImage expected = m_painter->createIconImg(40, 40, a());
    QCOMPARE(expected.pixelColor(20, 20).alpha(), 150);
    {
        QPainter painter(&expected);
        font.setPixelSize(2 * QFontInfo(font).pixelSize());
        painter.setFont(font);
        painter.setPen(QColor(100, 255, 100));
        painter.drawText(expected.rect(), Qt::AlignCenter, "f3");
    }
    const QImage bare = picture();
    m_painter->setShowMotionCount(true);
    QCOMPARE(m_painter->createIconImg(40, 40, a()), expected);
    const QImage three = picture();
    QVERIFY(three != bare);
    addMotion(host, a(), "D");
    QVERIFY(picture() != three);

    const QImage without = picture();
    addMotion(host, b(), "built in")->setIsBuiltIn(true);
    QCOMPARE(picture(), without);
    QVERIFY(!m_filter->fineOpearteMediaChunk(buttonOf(host, b())));
    host.screenshot("motion-rest");

    addMotion(host, b(), "E");
    m_painter->setMotionButtonImage(QVXProjectPath::getResourcePath("image/btn_motion.png"));
    host.view()->horizontalResizeSection(3000);
    host.view()->viewHScrollBar()->setValue(115);
    QCOMPARE(m_filter->fineOpearteMediaChunk({2, host.at(0).y()}), a());
    host.screenshot("motion-scrolled");
}

void MotionTest::realMouseClicksTheButton()
{
    EffectTimeline &host = *m_host;
    host.select({b()});
    const QPoint button = buttonOf(host, a());
    const QPoint corner = button - QPoint(7, 7);
    const QColor normal = host.colorAt(corner);
    RealInput::moveTo(host.viewport(), {host.rectOf(a()).left(), button.y()});
    QTRY_COMPARE(host.viewport()->cursor().shape(), Qt::SizeHorCursor);
    RealInput::moveTo(host.viewport(), button);
    QTRY_VERIFY(host.colorAt(corner) != normal);
    QCOMPARE(host.viewport()->cursor().shape(), Qt::ArrowCursor);
    const QColor hovered = host.colorAt(corner);

    RealInput::press();
    QTRY_VERIFY(host.view()->getIsOperating());
    QVERIFY(host.colorAt(corner) != normal && host.colorAt(corner) != hovered);
    host.screenshot("motion-pressed");
    RealInput::release();
    QTRY_COMPARE(m_clicked, QStringList("a"));
    QCOMPARE(host.selected(), std::vector<QMediaBlockChunk *>{a()});
    QCOMPARE(host.colorAt(corner), hovered);
    QVERIFY(!host.view()->getIsOperating());
    host.screenshot("motion-selected");

    RealInput::moveTo(host.viewport(), {host.rectOf(a()).left(), button.y()});
    QTRY_COMPARE(host.colorAt(corner), normal);
    QTRY_COMPARE(host.viewport()->cursor().shape(), Qt::SizeHorCursor);
    QCOMPARE(host.stack.count(), 0);
    RealInput::moveTo(&host.timeline, {-20, -20});
}

void MotionTest::pressEnds_data()
{
    QTest::addColumn<QString>("how");
    for (const char *how :
         {"release elsewhere", "lost release", "dialog", "last motion removed", "delete", "reset",
          "leave while hovered", "delete while hovered", "reset while hovered"})
        QTest::newRow(how) << how;
}

// None of these is a click, and none leaves the button lit or a pointer behind.
void MotionTest::pressEnds()
{
    QFETCH(QString, how);
    EffectTimeline &host = *m_host;
    host.select({a()});
    const QPoint button = buttonOf(host, a());
    const QImage before = picture();
    how.endsWith("hovered") ? host.hover(button) : host.press(button);
    QVERIFY(picture() != before);

    if (how == "release elsewhere") {
        host.move(host.at(7));
        host.release(host.at(7));
        QCOMPARE(a()->getMotionController()->getBtnState(), 0);
    } else if (how == "lost release") {
        host.hover(host.at(5.5));
    } else if (how == "dialog") {
        QDialog dialog(&host.timeline);
        dialog.setModal(true);
        dialog.show();
    } else if (how == "last motion removed") {
        while (QMotionBlockChunk *motion = a()->getMotionController()->indexAt(0))
            m_filter->removeMotionSynchr(motion);
    } else if (how.startsWith("leave")) {
        host.leave();
    } else if (how.startsWith("delete")) {
        host.key(Qt::Key_Delete);
        QVERIFY(!a());
    } else {
        host.timeline.recreateRefresh();
    }
    QVERIFY(!host.view()->getIsOperating());
    QVERIFY(!host.viewport()->testAttribute(Qt::WA_SetCursor));
    host.release(button);
    QCOMPARE(m_clicked, QStringList());
    if (!how.startsWith("reset")) {
        host.stack.setIndex(0);
        QCOMPARE(picture(), before);
    }
    host.hover(button);
}

void MotionTest::dropGoesToTheBlockBelow()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaVideo, 3, 2, 4, "locked");
    host.timeline.setRowTrackLocked(host.timeline.sourceToSortIndex(3), true);
    host.select({a()});
    QVERIFY(host.dragEnter(m_filter, host.at(0)));
    QVERIFY(host.dragMove(host.at(2)));
    QVERIFY(host.dragMove(host.at(6)));
    QCOMPARE(frameOf(a()), kAccepting);
    QCOMPARE(frameOf(b()), kTarget);
    QVERIFY(frameOf(host.line("text")) != kAccepting);
    host.screenshot("motion-drag");
    QCOMPARE(host.oneStep([&] { QVERIFY(host.drop(host.at(6))); }), QString());
    QCOMPARE(motionsOf(b()), QString("dragged"));
    QCOMPARE(host.selected(), std::vector<QMediaBlockChunk *>{b()});
    QVERIFY(frameOf(a()) != kAccepting);

    // Beside the blocks that accept it the drag is welcome, but its drop does nothing.
    for (const QPoint &point : {host.at(5), host.at(2, 2), host.at(3, 3)}) {
        QCOMPARE(m_filter->dragMotionChunk()->getParentMediaChunk(), nullptr);
        host.dragEnter(m_filter, host.at(0));
        host.dragMove(host.at(2));
        QVERIFY(host.dragMove(point));
        QCOMPARE(frameOf(a()), kAccepting);
        QCOMPARE(host.noStep([&] { host.drop(point); }), QString());
    }
    host.dragged.motionType = EffectTimeline::kMotionType + 1;
    QVERIFY(!host.dragAndDrop(m_filter, host.at(2)));
}

void MotionTest::dragEnds_data()
{
    QTest::addColumn<QString>("how");
    for (const char *how : {"leave", "decline", "delete", "reset"})
        QTest::newRow(how) << how;
}

void MotionTest::dragEnds()
{
    QFETCH(QString, how);
    EffectTimeline &host = *m_host;
    host.select({b()});
    const QImage before = picture();
    const QSignalSpy entered(host.view(), &QTrackView::emitDragEnter);
    const QSignalSpy left(host.view(), &QTrackView::emitDragLeave);
    host.dragged.duration = how == "decline" ? 0 : 1;
    const QPoint point = host.at(7);
    host.dragEnter(m_filter, point);
    QCOMPARE(host.dragMove(point), how != "decline");
    QCOMPARE(picture() == before, how == "decline");
    QCOMPARE(entered.count(), 1);

    if (how == "delete") {
        host.deleteSelected();
    } else if (how == "reset") {
        host.timeline.recreateRefresh();
    } else {
        host.dragLeave();
        QCOMPARE(left.count(), 1);
        QCOMPARE(picture(), before);
        // Qt delivers a drop only after an entry; it need not have a move before it.
        host.dragEnter(m_filter, point);
    }
    picture();
    QCOMPARE(host.noStep([&] { host.drop(point); }), QString());
    QVERIFY(!m_painter->isShowAcceptDraw());
    QVERIFY(!host.view()->getIsOperating());
}

static const RegisterTest<MotionTest> s_registered("asan");

#include "MotionTest.moc"
