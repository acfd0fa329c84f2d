#include "BlockTimes.h"
#include "EffectTimeline.h"
#include "QKeyframeChunk.h"
#include "QTLAudioDelegate.h"
#include "QTLKeyframeController.h"
#include "QTLKeyframeDelegate.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLPlayControl.h"
#include "QTrackBlockDelegate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QDrag>
#include <QDropEvent>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

namespace {

constexpr auto us = &EffectTimeline::us;
const QColor kBlue(0, 127, 227);
const QColor kGreen(0, 255, 0);

using Times = QList<qint64>;

Times timesOf(const QMediaBlockChunk *block)
{
    Times times;
    if (const QTLKeyframeController *keyframes = block->keyframeControllerIfAny()) {
        for (const QKeyframeChunk *keyframe : keyframes->sortedKeyframes(true))
            times << keyframe->getKeyframeTime();
    }
    return times;
}

}  // namespace

/// Block "a" lies from 2 to 8 s and begins at 1 s of its media, where its key frames are at 2 and
/// 4 s: at 3 and 5 s of the timeline.
class KeyframeTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void addKeepsDistance_data();
    void addKeepsDistance();
    void addSelectsAndAnnounces();
    void addAtPlayHead();
    void deleteKeyTakesOneOfEachBlock();
    void undoKeepsNeighbourAndType();
    void selectionFollowsBlocksAndPlayHead();
    void hiddenKeyframesAreNotHit();
    void dragStaysInItsSection_data();
    void dragStaysInItsSection();
    void dragWithoutRoomStays();
    void dragIsInterrupted_data();
    void dragIsInterrupted();
    void deletedByWhoHearsOfThePress();
    void dropReplacesAndIsUndone();
    void dropBetweenTwoReplacesBoth();
    void dragLeavesNothingBehind_data();
    void dragLeavesNothingBehind();
    void realMouseDrags();
    void realMouseDrops();
    void bandAndLinksAreDrawn();
    void lateKeyframeIsInItsPlace();

private:
    QTLKeyframeEventFilter *filter() const { return m_host->view()->keyframeFilter(); }
    QMediaBlockChunk *a() const { return m_host->line("a"); }
    QTLPlayControl *playHead() const { return m_host->timeline.playControl(); }
    QKeyframeChunk *put(QMediaBlockChunk *block, qint64 time, int value) const;
    QRect band(QMediaBlockChunk *block) const;
    /// On the button of a key frame of row 1 at that time of the timeline.
    QPoint button(double seconds) const { return {m_host->at(seconds).x(), m_buttonY}; }

    std::unique_ptr<EffectTimeline> m_host;
    int m_buttonY = 0;
};

/// Not recorded.
QKeyframeChunk *KeyframeTest::put(QMediaBlockChunk *block, qint64 time, int value) const
{
    KeyframeValue values(value);
    return filter()->dddKeyframeInfoToChunkRefresh(block, time, &values, false);
}

QRect KeyframeTest::band(QMediaBlockChunk *block) const
{
    return filter()->keyframeDelegate()->keyframeDrawRect(m_host->rectOf(block), block);
}

void KeyframeTest::init()
{
    m_host = std::make_unique<EffectTimeline>();
    m_buttonY = band(m_host->addBlock(MediaVideo, 1, 2, 6, "a", 1, 1)).center().y();
    m_host->addBlock(MediaPhoto, 2, 4, 10, "photo");
    m_host->addBlock(MediaText, 3, 0, 3, "text");
    put(a(), us(2), 20);
    put(a(), us(4), 40);
}

void KeyframeTest::cleanup()
{
    m_host.reset();
}

void KeyframeTest::addKeepsDistance_data()
{
    QTest::addColumn<int>("time");
    QTest::addColumn<bool>("accepted");
    QTest::newRow("more than 1 ms before") << 3998999 << true;
    QTest::newRow("1 ms before") << 3999000 << false;
    QTest::newRow("less than 1 ms behind") << 4000999 << false;
    QTest::newRow("1 ms behind") << 4001000 << true;
}

void KeyframeTest::addKeepsDistance()
{
    QFETCH(int, time);
    QFETCH(bool, accepted);
    KeyframeValue values(1);
    const auto add = [&] {
        QCOMPARE(filter()->addKeyframeInfo(a(), time, &values) != nullptr, accepted);
    };
    QCOMPARE(accepted ? m_host->oneStep(add) : m_host->noStep(add), QString());
    QVERIFY(filter()->addKeyframeInfoToChunk(a(), time, nullptr, true));
    QCOMPARE(timesOf(a()).size(), accepted ? 3 : 2);
    QVERIFY(timesOf(a()).contains(time));
}

void KeyframeTest::addSelectsAndAnnounces()
{
    QStringList heard;
    connect(m_host->tracks, &QTrackManager::emitKeyframeChange, this, [&] { heard << "change"; });
    connect(filter(), &QTLKeyframeEventFilter::emitAddedKeyframe, this, [&] { heard << "added"; });
    connect(playHead(), &QTLPlayControl::emitPlayTimeEdit, this, [&] { heard << "seek"; });
    const QKeyframeChunk *first = filter()->addKeyframeInfo(a(), us(3), nullptr);
    QCOMPARE(heard, QStringList({"seek", "change", "added"}));
    QCOMPARE(playHead()->playTime(), us(4));
    QKeyframeChunk *second = filter()->addKeyframeInfo(a(), us(5), nullptr);
    QVERIFY(!isSelected(*first) && isSelected(*second));

    QMediaBlockChunk *text = m_host->line("text");
    const auto refused = [&] {
        QVERIFY(!filter()->addKeyframeInfo(text, us(1), nullptr));
        QVERIFY(!filter()->addKeyframeInfo(nullptr, us(1), nullptr));
        QVERIFY(!filter()->removeKeyframeInfo(a(), us(1)));
        QVERIFY(!filter()->removeKeyframeChunk(m_host->line("photo"), second));
        QVERIFY(!filter()->changeKeyframeTime(text, 0, 1));
        QVERIFY(filter()->changeKeyframeTime(a(), 0, 1));
    };
    QCOMPARE(m_host->noStep(refused), QString());
    QVERIFY(!text->keyframeControllerIfAny());
    disconnect(m_host->tracks, nullptr, this, nullptr);
    disconnect(playHead(), nullptr, this, nullptr);
}

void KeyframeTest::addAtPlayHead()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *next = host.addBlock(MediaVideo, 1, 9, 2, "next");
    host.select({a(), next});
    filter()->addKeyframeSelected(nullptr);
    QCOMPARE(timesOf(a()), Times({us(1), us(2), us(4)}));
    QCOMPARE(timesOf(next), Times());
    QCOMPARE(playHead()->playTime(), us(2));
    filter()->addKeyframeSelected(nullptr);  // "a" has one there now
    QCOMPARE(timesOf(next), Times({0}));

    host.select(host.blocks());
    playHead()->setCurrentTime(us(7));
    filter()->addKeyframeSelected(nullptr);
    QCOMPARE(timesOf(a()).last(), us(6));
    QCOMPARE(timesOf(host.line("photo")), Times({us(3)}));
    QCOMPARE(playHead()->playTime(), us(7));
    QCOMPARE(host.stack.count(), 4);
}

void KeyframeTest::deleteKeyTakesOneOfEachBlock()
{
    EffectTimeline &host = *m_host;
    host.select({a()});
    put(host.line("photo"), us(1), 1)->SetCheck(kCheckSelected);
    a()->getKeyframeController()->keyframeNotes()->setCheckAllItem(true);
    host.key(Qt::Key_Delete);
    QCOMPARE(timesOf(a()), Times({us(4)}));
    QCOMPARE(timesOf(host.line("photo")), Times());
    // The widget around the tracks knows the same keys.
    QCOMPARE(host.oneStep([&] { QTest::keyClick(&host.timeline, Qt::Key_Delete); }), QString());
    QCOMPARE(timesOf(a()), Times());
    host.key(Qt::Key_Delete);
    QVERIFY(!a());
}

void KeyframeTest::undoKeepsNeighbourAndType()
{
    put(a(), 3999000, 39)->setEffectMediaType(5);
    QCOMPARE(m_host->oneStep([&] { filter()->removeKeyframeInfo(a(), 3999000); }), QString());
    QCOMPARE(m_host->selected(), std::vector({a()}));

    put(a(), 3998500, 1);
    m_host->stack.undo();
    QCOMPARE(timesOf(a()), Times({us(2), 3999000, us(4)}));
}

void KeyframeTest::selectionFollowsBlocksAndPlayHead()
{
    EffectTimeline &host = *m_host;
    const QKeyframeChunk *keyframe = a()->getKeyframeController()->indexAt(1);
    const std::function<void()> deselections[] = {
        [&] { playHead()->setCurrentTime(us(6)); },
        [&] { host.view()->deSelectAllBlock(); },
        [&] { host.view()->selectBlock(a(), false); },
        [&] { host.view()->selectBlock(host.line("text"), true); },
        [&] { host.click(button(6.5)); },
    };
    for (const auto &deselect : deselections) {
        host.select({host.line("photo")});
        QCOMPARE(host.noStep([&] { host.click(button(5)); }), QString());
        QVERIFY(isSelected(*keyframe));
        QCOMPARE(host.selected(), std::vector({a()}));
        QCOMPARE(playHead()->playTime(), us(5));
        const QSignalSpy changes(filter(), &QTLKeyframeEventFilter::emitKeyframeSelectChange);
        deselect();
        QVERIFY(!isSelected(*keyframe));
        QCOMPARE(changes.count(), 1);
    }

    int doubleClicks = 0;
    connect(host.view(), &QTrackView::emitDoubleClickMediaChunk, this, [&] { ++doubleClicks; });
    host.doubleClick(button(5));
    host.doubleClick(button(6.5));
    QCOMPARE(doubleClicks, 1);
}

void KeyframeTest::hiddenKeyframesAreNotHit()
{
    EffectTimeline &host = *m_host;
    put(a(), us(4.05), 41);
    put(a(), us(2.05), 21);
    const auto hit = [&](const QPoint &point) {
        QMediaBlockChunk *block = nullptr;
        const QKeyframeChunk *keyframe = filter()->findOpearteKeyframeChunk(point, &block);
        return keyframe && block == a() ? keyframe->getKeyframeTime() : -1;
    };
    QCOMPARE(hit(button(2.92)), -1);
    QCOMPARE(hit(button(2.93)), us(2));
    QCOMPARE(hit({300, band(a()).top() - 1}), -1);
    // Where two overlap, the one nearer to the middle of the block.
    QCOMPARE(hit(button(3.02)), us(2.05));
    QCOMPARE(hit(button(5.02)), us(4));

    host.select({a()});
    host.view()->cutApartSelectChunkForTime(us(4));
    QMediaBlockChunk *block = nullptr;
    QVERIFY(filter()->findOpearteKeyframeChunk(button(3), &block));
    QCOMPARE(block->getBlockStartTime(), us(2));
}

void KeyframeTest::dragStaysInItsSection_data()
{
    QTest::addColumn<double>("from");
    QTest::addColumn<double>("to");
    QTest::addColumn<Times>("times");
    QTest::newRow("free") << 3.0 << 4.5 << Times{us(3.5), us(4)};
    QTest::newRow("before the next") << 3.0 << 7.0 << Times{3999000, us(4)};
    QTest::newRow("behind the previous") << 5.0 << 1.0 << Times{us(2), 2001000};
    QTest::newRow("start of the block") << 3.0 << 0.5 << Times{us(1), us(4)};
    QTest::newRow("end of the block") << 5.0 << 11.0 << Times{us(2), us(7)};
}

void KeyframeTest::dragStaysInItsSection()
{
    QFETCH(double, from);
    QFETCH(double, to);
    QFETCH(Times, times);
    QCOMPARE(m_host->oneStep([&] { m_host->dragMouse(button(from), button(to), 20); }), QString());
    QCOMPARE(timesOf(a()), times);
    QCOMPARE(playHead()->playTime(), us(1) + times[from > 4]);
}

// In a very short block the outer key frame is hit first, here one that lies just before it.
void KeyframeTest::dragWithoutRoomStays()
{
    QMediaBlockChunk *block = m_host->addBlock(MediaVideo, 1, 10, 0.08, "short", 1);
    put(block, us(0.99), 1);
    put(block, us(1), 2);
    QCOMPARE(m_host->noStep([&] { m_host->dragMouse(button(10.05), button(11)); }), QString());
    QVERIFY(isSelected(*block->getKeyframeController()->indexAt(0)));
}

void KeyframeTest::dragIsInterrupted_data()
{
    QTest::addColumn<QString>("by");
    QTest::addColumn<int>("steps");
    QTest::newRow("lost release") << "hover" << 1;
    QTest::newRow("dialog") << "dialog" << 1;
    QTest::newRow("deselected") << "deselect" << 1;
    QTest::newRow("Delete key") << "key" << 2;
    QTest::newRow("another one added") << "add" << 2;
    QTest::newRow("block deleted") << "block" << 2;
    QTest::newRow("another block goes unannounced") << "other" << 0;
    QTest::newRow("reset") << "reset" << 0;
}

void KeyframeTest::dragIsInterrupted()
{
    QFETCH(QString, by);
    QFETCH(int, steps);
    EffectTimeline &host = *m_host;
    const QStringList before = host.state();
    host.press(button(3));
    host.move(button(4));
    QVERIFY(host.view()->getIsOperating());
    QEvent blocked(QEvent::WindowBlocked);
    const QMap<QString, std::function<void()>> interruptions{
        {"hover",
         [&] {
             host.hover(button(4));
         }},
        {"dialog",
         [&] {
             QCoreApplication::sendEvent(host.view(), &blocked);
         }},
        {"deselect",
         [&] {
             filter()->resetKeyframeCheckState(true);
         }},
        {"key",
         [&] {
             host.key(Qt::Key_Delete);
         }},
        {"add",
         [&] {
             filter()->addKeyframeInfo(a(), us(2), nullptr);
         }},
        {"block",
         [&] {
             host.deleteSelected();
         }},
        {"other",
         [&] {
             emit host.tracks->emitDeletedBlock(host.line("text"), true);
         }},
        {"reset",
         [&] {
             host.timeline.recreateRefresh();
         }},
    };
    interruptions[by]();
    QVERIFY(!host.view()->getIsOperating());
    const auto goOn = [&] {
        host.move(button(4.5));
        host.release(button(4.5));
        playHead()->setCurrentTime(us(1));
    };
    QCOMPARE(host.noStep(goOn), QString());
    QCOMPARE(host.stack.count(), steps);
    host.stack.setIndex(0);
    if (by != "reset")
        QCOMPARE(host.state(), before);
}

void KeyframeTest::deletedByWhoHearsOfThePress()
{
    connect(filter(), &QTLKeyframeEventFilter::emitPressKeyframe, filter(),
            &QTLKeyframeEventFilter::removeKeyframeChunk);
    QCOMPARE(m_host->oneStep([&] { m_host->dragMouse(button(3), button(4)); }), QString());
    QCOMPARE(timesOf(a()), Times({us(4)}));
}

void KeyframeTest::dropReplacesAndIsUndone()
{
    EffectTimeline &host = *m_host;
    put(a(), 2001000, 21);
    host.dragged.keyframeOffsets = {0, 1, 1.999, 20, 30, -20};
    int added = 0;
    connect(filter(), &QTLKeyframeEventFilter::emitAddedKeyframe, this,
            [&](QMediaBlockChunk *block, QKeyframeChunk *keyframe) {
                added += keyframe->getParentMediaChunk() == block;
            });
    const auto drop = [&] {
        QVERIFY(host.dragAndDrop(filter(), host.at(3)));
        QCOMPARE(added, 6);
    };
    QCOMPARE(host.oneStep(drop), QString());
    QCOMPARE(timesOf(a()), Times({us(1), us(2), 2001000, us(3), 3999000, us(7)}));
}

void KeyframeTest::dropBetweenTwoReplacesBoth()
{
    put(a(), 2001200, 21);
    m_host->dragged.keyframeOffsets = {0.0005};
    const auto drop = [&] {
        QVERIFY(m_host->dragAndDrop(filter(), m_host->at(3)));
    };
    QCOMPARE(m_host->oneStep(drop), QString());
    QCOMPARE(timesOf(a()), Times({2000500, us(4)}));
}

void KeyframeTest::dragLeavesNothingBehind_data()
{
    QTest::addColumn<QString>("end");
    for (const char *end : {"leave", "drop on text", "drop on nothing", "block deleted", "reset"})
        QTest::newRow(end) << end;
}

void KeyframeTest::dragLeavesNothingBehind()
{
    QFETCH(QString, end);
    EffectTimeline &host = *m_host;
    QVERIFY(host.dragEnter(filter(), host.at(1)));
    QVERIFY(host.dragMove(host.at(6)));
    QCOMPARE(host.colorAt(host.at(6)), kGreen);
    if (end == "block deleted") {
        host.select({a()});
        host.deleteSelected();
        host.stack.undo();
    } else if (end == "reset") {
        host.timeline.recreateRefresh();
        host.addBlock(MediaVideo, 1, 2, 6, "a");
    }
    const auto finish = [&] {
        if (end.startsWith("drop"))
            QVERIFY(!host.dragMove(host.at(1, end == "drop on text" ? 3 : 1)));
        end == "leave" ? host.dragLeave() : void(host.drop(host.at(6)));
    };
    QCOMPARE(host.noStep(finish), QString());
    QVERIFY(!filter()->getDragAcceptMediaChunk());
    QVERIFY(!filter()->keyframeDelegate()->isShowAcceptDraw());
    QVERIFY(!a()->getKeyframeController()->getDragKeyframe());

    // Other drags pass, and the next one brings only its own key frame.
    const QMimeData other;
    QDragMoveEvent move(host.at(6), Qt::CopyAction, &other, Qt::LeftButton, {});
    QVERIFY(!filter()->eventFilter(host.viewport(), &move));
    const int count = timesOf(a()).size();
    host.dragged.keyframeOffsets = {0.5};
    QVERIFY(host.dragAndDrop(filter(), host.at(7)));
    QCOMPARE(timesOf(a()).size(), count + 1);
}

void KeyframeTest::realMouseDrags()
{
    EffectTimeline &host = *m_host;
    host.view()->viewHScrollBar()->setValue(100);
    QCOMPARE(button(3).x(), 200);
    const auto drag = [&] {
        RealInput::moveTo(host.viewport(), button(5));
        RealInput::press();
        QTRY_COMPARE(playHead()->playTime(), us(5));
        RealInput::moveTo(host.viewport(), button(6.5));
        QTRY_COMPARE(timesOf(a()).last(), us(5.5));
        host.screenshot("keyframe-dragged");
        RealInput::release();
        QTRY_COMPARE(playHead()->playTime(), us(6.5));
    };
    QCOMPARE(host.oneStep(drag), QString());
    RealInput::click(host.viewport(), button(3));
    QTRY_COMPARE(playHead()->playTime(), us(3));
    RealInput::key("Delete");
    QTRY_COMPARE(timesOf(a()), Times({us(5.5)}));
}

void KeyframeTest::realMouseDrops()
{
    EffectTimeline &host = *m_host;
    RealInput::moveTo(host.viewport(), host.at(1));
    RealInput::press();
    QTRY_VERIFY(QGuiApplication::mouseButtons() == Qt::LeftButton);
    auto *drag = new QDrag(&host.timeline);
    drag->setMimeData(new QMimeData);
    drag->mimeData()->setData(filter()->dragAcceptFormat(), "");
    QTimer hand;  // the drag has an event loop of its own
    int wiggle = 0;
    connect(&hand, &QTimer::timeout, this, [&] {
        if (filter()->getDragAcceptMediaChunk()) {
            hand.stop();
            host.screenshot("keyframe-dropping");
            RealInput::release();
        } else {
            RealInput::moveTo(host.viewport(), host.at(6) + QPoint(0, ++wiggle % 2));
        }
    });
    hand.start(20);
    QCOMPARE(host.oneStep([&] { drag->exec(Qt::CopyAction); }), QString());
    QCOMPARE(timesOf(a()), Times({us(2), us(4), us(5)}));
}

void KeyframeTest::bandAndLinksAreDrawn()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *photo = host.line("photo");
    QCOMPARE(band(a()).height(), 19);
    QCOMPARE(band(a()).bottom(),
             host.painters()->audioDelegate()->audioDrawRect(host.rectOf(a()), a()).top());
    QCOMPARE(band(photo).bottom(), host.rectOf(photo).bottom() - 1);
    QVERIFY(band(host.line("text")).isNull());
    QMediaBlockChunk *sound = host.addBlock(MediaAudio, 3, 4, 3, "sound");
    sound->getKeyframeController()->setSupportKeyframe(TL::SupportAlways);
    put(sound, us(1), 1);
    QVERIFY(host.rectOf(sound).contains(band(sound)));

    int value = 0;
    for (const double seconds : {0.0, 1.0, 1.2, 1.3, 4.0})
        put(photo, us(seconds), ++value);
    put(a(), us(0.5), 5);
    put(a(), us(6), 40);
    const auto greenBetween = [&](double from, double to, int below = 0) {
        const QImage image = host.viewport()->grab().toImage();
        int count = 0;
        for (int x = button(from).x(); x < button(to).x(); ++x)
            count += image.pixelColor(x, m_buttonY + below) == kGreen;
        return count;
    };
    host.screenshot("keyframes");
    QCOMPARE(host.colorAt(button(3)), kBlue);
    QVERIFY(host.colorAt(button(1.5)) != kBlue);
    QCOMPARE(greenBetween(1, 2), 0);
    const int dots = greenBetween(3.5, 4.5);
    QVERIFY(dots > 20 && dots < 80);
    QVERIFY(greenBetween(4.8, 4.93, 2) > 0);  // the head of the arrow
    QCOMPARE(greenBetween(5, 7), 0);          // equal values

    filter()->keyframeDelegate()->setLineMode(QTLKeyframeDelegate::LinkWedge);
    QCOMPARE(greenBetween(4, 4.5), 50);
    const QColor rim = host.colorAt(button(5.07));
    host.click(button(5));
    host.screenshot("keyframes-wedges-selected");
    QVERIFY(host.colorAt(button(5.07)).green() > rim.green() + 50);
}

void KeyframeTest::lateKeyframeIsInItsPlace()
{
    EffectTimeline &host = *m_host;
    constexpr double kLate = 40 * 60;
    QMediaBlockChunk *film = host.addBlock(MediaVideo, 1, 10, 3000, "film");
    put(film, 0, 1);
    put(film, us(kLate - 10), 2);
    host.view()->resizeMaxWidth();
    host.view()->viewHScrollBar()->setValue(int(kLate - 3) * EffectTimeline::kPixelsPerSecond);
    QCOMPARE(button(kLate).x(), 300);
    QCOMPARE(host.colorAt(button(kLate)), kBlue);
    host.dragEnter(filter(), host.at(kLate + 2));
    host.screenshot("keyframes-scrolled");
    QCOMPARE(host.colorAt(host.at(kLate + 2)), kGreen);
    host.drop(host.at(kLate + 2));
    QCOMPARE(timesOf(film).last(), us(kLate - 8));
}

static const RegisterTest<KeyframeTest> s_registered("asan");

#include "KeyframeTest.moc"
