#include "MediaWalk.h"
#include "QBlockTipsWgt.h"
#include "QEffectController.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioController.h"
#include "QTLAudioDelegate.h"
#include "QTLAudioEventFilter.h"
#include "QTLKeyframeController.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "Seeds.h"
#include "UndoBracket.h"

#include <QLoggingCategory>
#include <QScrollBar>
#include <QTest>

namespace {

constexpr auto us = EffectTimeline::us;

/// In milliseconds.
QList<qint64> fadesOf(QMediaBlockChunk *block)
{
    const QTLAudioController *audio = block->getAudioController();
    return {qRound64(audio->getFadeInTime(false) / 1e3),
            qRound64(audio->getFadeOutTime(false) / 1e3)};
}

void setFades(QMediaBlockChunk *block, double fadeIn, double fadeOut)
{
    block->getAudioController()->setFadeInTime(us(fadeIn));
    block->getAudioController()->setFadeOutTime(us(fadeOut));
}

}  // namespace

/// Volume, fades, mute and detaching, by call and by mouse.
class AudioEditTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void hitZones();
    void hoverShowsHandles();
    void volumeIsDragged();
    void fadeIsDragged_data();
    void fadeIsDragged();
    void dragIsInterrupted_data();
    void dragIsInterrupted();
    void realDrags();
    void settersAnnounceAndRecord();
    void fadesFollowTrims();
    void heldEdgeKeepsFades();
    void lockedTrackIsSkipped();
    void commandsFindTheirBlock();
    void detach_data();
    void detach();
    void walk_data();
    void walk();

private:
    QTLAudioEventFilter &filter() const { return *m_host->view()->audioFilter(); }
    QTLAudioController &audio() const { return *m_block->getAudioController(); }
    QPoint line() const { return MediaWalk::volumeLine(*m_host, m_block); }
    QPoint handle(bool fadeIn) const { return MediaWalk::fadeHandle(*m_host, m_block, fadeIn); }
    /// "volume", "in", "out" or nothing.
    QString hitAt(const QPoint &point) const;

    std::unique_ptr<EffectTimeline> m_host;
    QMediaBlockChunk *m_block = nullptr;  // audio from 1 to 6 s
};

void AudioEditTest::init()
{
    QLoggingCategory::setFilterRules("default.debug=false");
    m_host = std::make_unique<EffectTimeline>();
    m_block = m_host->addBlock(MediaAudio, 1, 1, 5, "audio");
}

void AudioEditTest::cleanup()
{
    RealInput::release();
    RealInput::moveTo(&m_host->timeline, {-20, -20});
    m_host.reset();
}

QString AudioEditTest::hitAt(const QPoint &point) const
{
    QMediaBlockChunk *volume = nullptr;
    QMediaBlockChunk *fade = nullptr;
    bool fadeIn = false;
    QRect rect;
    if (!filter().fineOpearteChunk(point, &volume, &fade, fadeIn, rect))
        return {};
    return volume ? "volume" : fadeIn ? "in" : "out";
}

void AudioEditTest::hitZones()
{
    EffectTimeline &host = *m_host;
    // Whether painted yet or not, the area is the drawn one but for its last line.
    QMediaBlockChunk unpainted;
    unpainted.setMediaType(MediaAudio);
    unpainted.setTimes(m_block->getCurrtTimeInfo());
    const QRect area =
        filter().getAudioRect(filter().drawRect(host.view()->indexAt(host.at(2))), &unpainted);
    QCOMPARE(area, host.rectOf(m_block).adjusted(0, 0, 0, -1));

    audio().setAudioVolume(1);
    const int lineTop = area.top() + 15;
    for (int y = -3; y <= 6; ++y)
        QCOMPARE(hitAt({300, lineTop + y}), y >= -1 && y <= 4 ? "volume" : "");
    setFades(m_block, 1, 2);
    for (int x = -7; x <= 7; ++x) {
        QCOMPARE(hitAt({200 + x, area.top() + 1}), qAbs(x) <= 5 ? "in" : "");
        QCOMPARE(hitAt({400 + x, area.top() + 11}), qAbs(x) <= 5 ? "out" : "");
    }
    QCOMPARE(hitAt({200, area.top()}) + hitAt({200, area.top() + 12}), "");
    setFades(m_block, 3, 2);
    QCOMPARE(hitAt({399, area.top() + 5}) + hitAt({400, area.top() + 5}), "inout");

    host.track(1)->setTrackLocked(true);
    QCOMPARE(hitAt(line()), "");
    host.track(1)->setTrackLocked(false);
    filter().audioDelegate()->setAudioDrawEnable(false);
    host.dragMouse(line(), line() + QPoint(100, 10));
    QCOMPARE(m_block->getBlockStartTime(), us(2));
    QCOMPARE(audio().getAudioVolume(false), 1.0);
}

void AudioEditTest::hoverShowsHandles()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *video = host.addBlock(MediaVideo, 2, 1, 18, "video");
    const QTLAudioController &other = *video->getAudioController();
    setFades(m_block, 1, 2);
    setFades(video, 3, 1);
    host.screenshot("audio-rest");
    host.hover(line());
    host.screenshot("audio-hover");
    QCOMPARE(host.colorAt(handle(true)), QColor(205, 205, 205));
    QVERIFY(audio().getActiveVolume());
    QCOMPARE(host.viewport()->cursor().shape(), Qt::OpenHandCursor);

    host.view()->viewHScrollBar()->setValue(150);
    host.hover(MediaWalk::volumeLine(host, video));
    host.screenshot("audio-scrolled");
    QVERIFY(!audio().getActiveVolume() && !audio().getFadeShow());
    QVERIFY(other.getActiveVolume() && other.getFadeShow());
    host.hover(MediaWalk::fadeHandle(host, video, true));
    QVERIFY(!other.getActiveVolume() && other.getFadeShow());
    QCOMPARE(host.viewport()->cursor().shape(), Qt::ArrowCursor);
    host.hover(host.at(2, 3));
    QVERIFY(!other.getFadeShow());
    host.hover(MediaWalk::volumeLine(host, video));
    QVERIFY(other.getActiveVolume() && other.getFadeShow());
    host.leave();
    QVERIFY(!other.getActiveVolume() && !other.getFadeShow());
}

void AudioEditTest::volumeIsDragged()
{
    EffectTimeline &host = *m_host;
    const auto dragBy = [&](int way) {
        host.dragMouse(line(), line() + QPoint(40, way));
    };
    QCOMPARE(host.noStep([&] { host.click(line()); }), QString());
    QCOMPARE(host.oneStep([&] { dragBy(-15); }), QString());
    QCOMPARE(audio().getAudioVolume(false), 0.75);
    QCOMPARE(host.stack.undoText(), "change volume mouse release");
    QVERIFY(audio().getActiveVolume());
    QCOMPARE(host.oneStep([&] { dragBy(-100); }), QString());
    QCOMPARE(audio().getAudioVolume(false), 1.0);
    QVERIFY(!audio().getActiveVolume());
    QCOMPARE(host.noStep([&] { dragBy(-100); }), QString());
    QCOMPARE(host.oneStep([&] { dragBy(200); }), QString());
    QCOMPARE(audio().getAudioVolume(false), 0.0);

    m_block->setAudioBgEnable(false);
    QCOMPARE(host.noStep([&] { dragBy(-20); }), QString());
    m_block->setAudioBgEnable(true);

    // A line that fills its area has no way to go.
    const QPoint point = line();
    QTLAudioDrawAttribute thick;
    thick.volumeLineWidth = 62;
    filter().audioDelegate()->setAudioDrawAttribute(thick);
    QCOMPARE(hitAt(point), "volume");
    QCOMPARE(host.noStep([&] { host.dragMouse(point, point - QPoint(0, 9)); }), QString());
}

void AudioEditTest::fadeIsDragged_data()
{
    QTest::addColumn<bool>("fadeIn");
    QTest::addColumn<double>("other");
    QTest::addColumn<int>("way");
    QTest::addColumn<qint64>("length");  // from 1004 ms, in milliseconds
    QTest::newRow("in") << true << 2.0 << 50 << 1500LL;
    QTest::newRow("in to nothing") << true << 2.0 << -150 << 0LL;
    QTest::newRow("in meets out") << true << 2.0 << 300 << 3000LL;
    QTest::newRow("in onto a rounded out") << true << 2.004 << 200 << 2996LL;
    QTest::newRow("click on in") << true << 2.0 << 0 << 1004LL;
    QTest::newRow("out") << false << 2.0 << -50 << 1500LL;
    QTest::newRow("click on out") << false << 2.0 << 0 << 1004LL;
    QTest::newRow("out to nothing") << false << 2.0 << 150 << 0LL;
    QTest::newRow("out meets in") << false << 2.0 << -300 << 3000LL;
    QTest::newRow("in with an out longer than the block") << true << 9.0 << 10 << 0LL;
    QTest::newRow("out with an in longer than the block") << false << 9.0 << -10 << 0LL;
}

void AudioEditTest::fadeIsDragged()
{
    QFETCH(bool, fadeIn);
    QFETCH(double, other);
    QFETCH(int, way);
    QFETCH(qint64, length);
    EffectTimeline &host = *m_host;
    setFades(m_block, fadeIn ? 1.004 : other, fadeIn ? other : 1.004);
    QList<qint64> expected = fadesOf(m_block);
    expected[fadeIn ? 0 : 1] = length;
    const QPoint from = handle(fadeIn);
    const auto drag = [&] {
        host.dragMouse(from, from + QPoint(way, 30), 10);
    };
    QCOMPARE(way ? host.oneStep(drag) : host.noStep(drag), QString());
    QCOMPARE(fadesOf(m_block), expected);
}

void AudioEditTest::dragIsInterrupted_data()
{
    QTest::addColumn<bool>("volume");
    QTest::addColumn<QString>("event");
    QTest::addColumn<int>("steps");
    for (const bool volume : {true, false}) {
        for (const auto &[event, steps] : {std::pair("lost release", 1),
                                           {"mute", 2},
                                           {"delete", 2},
                                           {"unannounced delete", 0},
                                           {"reset", 0}})
            QTest::addRow("%s, %s", volume ? "volume" : "fade", event) << volume << event << steps;
    }
}

void AudioEditTest::dragIsInterrupted()
{
    QFETCH(bool, volume);
    QFETCH(QString, event);
    QFETCH(int, steps);
    EffectTimeline &host = *m_host;
    const QStringList before = host.state();
    const QPoint from = volume ? line() : handle(true);
    host.select({m_block});
    host.hover(from);
    host.press(from);
    host.move(from + QPoint(50, 10));
    QVERIFY(host.view()->getIsOperating());
    if (event == "lost release") {
        host.hover(from);
    } else if (event == "mute") {
        filter().changeAudioMute(m_block, true, true, true);
    } else if (event == "delete") {
        host.key(Qt::Key_Delete);
    } else if (event == "reset") {
        host.timeline.recreateRefresh();
    } else {
        host.timeline.removeBlockChunkRefresh(host.track(1), m_block, true);
        delete m_block;
    }
    QVERIFY(!host.view()->getIsOperating());
    QVERIFY(host.view()->blockResizeTipsWgt()->isHidden());
    const QString fault = host.noStep([&] {
        host.move(from + QPoint(80, 20));
        host.release(from);
        host.hover(from + QPoint(900, 0));
    });
    QCOMPARE(fault, QString());
    QCOMPARE(host.stack.count(), steps);
    host.stack.setIndex(0);
    QCOMPARE(host.state() == before, steps > 0);
}

void AudioEditTest::realDrags()
{
    EffectTimeline &host = *m_host;
    const QWidget *tip = host.view()->blockResizeTipsWgt();
    const auto drag = [&](const QPoint &from, const QPoint &way, const QString &picture,
                          const QString &text) {
        const QStringList before = host.state();
        const int steps = host.stack.count();
        RealInput::moveTo(host.viewport(), from);
        RealInput::press();
        RealInput::moveTo(host.viewport(), from + way);
        QTRY_VERIFY(host.state() != before);
        QVERIFY2(host.tipSays(text), qPrintable(text));
        QVERIFY(qAbs(tip->x() - (from + way).x() - 5) <= 2);
        host.screenshot(picture);
        RealInput::release();
        QTRY_COMPARE(host.stack.count(), steps + 1);
        QVERIFY(tip->isHidden());
    };
    drag(line(), {0, -15}, "audio-volume", "Volume: 150%");
    drag(handle(true), {120, 0}, "audio-fade-in", "Fade In: 00:00:01.200");
    drag(handle(false), {-200, 0}, "audio-fade-out", "Fade Out: 00:00:02.000");
    QCOMPARE(audio().getAudioVolume(false), 0.75);
    QCOMPARE(fadesOf(m_block), (QList<qint64>{1200, 2000}));
    QCOMPARE(host.viewport()->cursor().shape(), Qt::ArrowCursor);
}

void AudioEditTest::settersAnnounceAndRecord()
{
    EffectTimeline &host = *m_host;
    QString heard;
    const QObject listener;
    using Filter = QTLAudioEventFilter;
    for (const auto &[signal, letter] : {std::pair(&Filter::emitVolumeEdited, 'v'),
                                         {&Filter::emitFadeInEdited, 'i'},
                                         {&Filter::emitFadeOutEdited, 'o'},
                                         {&Filter::emitAudioMuteEdited, 'm'},
                                         {&Filter::emitAudioEnableChange, 'e'}})
        connect(&filter(), signal, &listener, [&heard, letter = letter] { heard += letter; });
    const auto setAll = [&] {
        filter().setMediaVolume(m_block, 0.8, true);
        filter().setMediaFadeInTime(m_block, us(1), true);
        filter().setMediaFadeOutTime(m_block, us(2), true);
        filter().changeMediaMute(m_block, true, true);
    };
    m_block->setAudioBgEnable(false);
    QCOMPARE(host.noStep(setAll), QString());
    m_block->setAudioBgEnable(true);
    setAll();
    setAll();
    filter().changeAudioVolume(m_block, 0.2, true);
    filter().changeAudioFadeInTime(m_block, us(0.5), true);
    filter().changeAudioFadeOutTime(m_block, us(0.7), true);
    QCOMPARE(std::exchange(heard, {}), "viom");
    QCOMPARE(audio().getAudioVolume(false), 0.2);
    QCOMPARE(fadesOf(m_block), (QList<qint64>{500, 700}));
    QCOMPARE(host.stack.count(), 0);

    QCOMPARE(host.noStep([&] { filter().changeAudioMute(m_block, true, true, true); }), QString());
    QCOMPARE(host.oneStep([&] { filter().changeAudioMute(m_block, false, true, true); }),
             QString());
    QCOMPARE(host.oneStep([&] { filter().changeMediaAudioEnable(m_block, false, true); }),
             QString());
    QCOMPARE(heard, "mmmmmeeeee");  // the edit, and twice undo and redo
    QCOMPARE(host.noStep(setAll), QString());
}

void AudioEditTest::fadesFollowTrims()
{
    EffectTimeline &host = *m_host;
    for (const bool fadeOutWins : {true, false}) {
        setFades(m_block, 4, 3);
        filter().correctMediaFadeTime(m_block, fadeOutWins);
        QCOMPARE(fadesOf(m_block),
                 (fadeOutWins ? QList<qint64>{2000, 3000} : QList<qint64>{4000, 1000}));
    }
    const QPoint end(host.rectOf(m_block).right(), host.rectOf(m_block).top() + 25);
    setFades(m_block, 4, 3);
    QCOMPARE(host.noStep([&] { host.click(end); }), QString());
    setFades(m_block, 2, 2);
    QCOMPARE(host.oneStep([&] { host.dragMouse(end, end - QPoint(200, 0)); }), QString());
    QCOMPARE(fadesOf(m_block), (QList<qint64>{2000, 1000}));
    QCOMPARE(host.oneStep([&] { host.view()->trimBkChunk(m_block, us(3.5), true); }), QString());
    QCOMPARE(fadesOf(m_block), (QList<qint64>{0, 500}));

    host.stack.setIndex(0);
    host.select({m_block});
    host.timeline.playControl()->setCurrentTime(us(2), false);
    QCOMPARE(host.oneStep([&] { host.view()->cutApartSelectChunk(); }), QString());
    QCOMPARE(fadesOf(m_block), (QList<qint64>{1000, 0}));
    QCOMPARE(fadesOf(host.selected().front()), (QList<qint64>{2000, 2000}));

    filter().audioDelegate()->setAudioDrawEnable(false);
    setFades(m_block, 4, 3);
    QCOMPARE(host.noStep([&] { filter().correctMediaFadeTime(m_block, true); }), QString());
}

/// At a higher speed the fades can be longer than their block.
void AudioEditTest::heldEdgeKeepsFades()
{
    EffectTimeline &host = *m_host;
    setFades(m_block, 2, 2);
    double speed = 4;
    QCOMPARE(host.view()->speedRateFilter()->setMediaFileSpeedRate(m_block, speed), us(1.25));
    const QPoint end(host.rectOf(m_block).right(), host.rectOf(m_block).top() + 25);
    QCOMPARE(host.noStep([&] { host.dragMouse(end, end + QPoint(100, 0)); }), QString());
    QCOMPARE(host.oneStep([&] { host.dragMouse(end, end - QPoint(25, 0)); }), QString());
    QCOMPARE(fadesOf(m_block), (QList<qint64>{1000, 0}));
}

void AudioEditTest::lockedTrackIsSkipped()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *locked = host.addBlock(MediaAudio, 2, 1, 5, "locked");
    QMediaBlockChunk *top = host.addBlock(MediaAudio, 3, 1, 5, "top");
    for (QMediaBlockChunk *block : host.blocks())
        setFades(block, 9, 0);
    host.select(host.blocks());
    host.track(2)->setTrackLocked(true);
    filter().correctSelectMediaFade(false);
    QCOMPARE((QList{fadesOf(top)[0], fadesOf(locked)[0], fadesOf(m_block)[0]}),
             (QList<qint64>{5000, 9000, 5000}));
}

/// A block that undo puts back is the last child of its track.
void AudioEditTest::commandsFindTheirBlock()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaAudio, 1, 1, 5, "twin");
    const QStringList before = host.state();
    {
        const UndoBracket bracket(host.undo, "sound");
        filter().setMediaFadeInTime(m_block, us(1), true);
        filter().changeAudioMute(m_block, true, true, false);
    }
    host.select({m_block});
    host.deleteSelected();
    host.stack.setIndex(0);
    QCOMPARE(host.state(), before);
}

void AudioEditTest::detach_data()
{
    QTest::addColumn<int>("row");
    QTest::addColumn<double>("startAbove");
    QTest::addColumn<int>("newTracks");
    QTest::newRow("room above") << 2 << 6.0 << 0;
    QTest::newRow("no room above") << 2 << 5.9 << 1;
    QTest::newRow("top track") << 3 << 9.0 << 1;
}

void AudioEditTest::detach()
{
    QFETCH(int, row);
    QFETCH(double, startAbove);
    QFETCH(int, newTracks);
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *video = host.addBlock(MediaVideo, row, 2, 4, "video", 1, 2);
    host.addBlock(MediaText, 3, startAbove, 1, "above");
    setFades(video, 1, 0.5);
    video->getEffectController()->addHeadTailHead(us(1));
    video->getKeyframeController()->setSupportKeyframe(TL::SupportAlways);
    connect(host.tracks, &QTrackManager::emitBlockChunkCopyAudioData, &host.timeline,
            [](QMediaBlockChunk *, QVariant &payload) { payload = "sound"; });
    const int tracks = host.tracks->getTrackCount();

    QCOMPARE(host.oneStep([&] { filter().detachVideoMediaAudio(video); }), QString());
    host.screenshot("audio-detached");
    QCOMPARE(host.tracks->getTrackCount(), tracks + newTracks);
    QMediaBlockChunk *sound = host.selected().back();
    QCOMPARE(host.selected(), (std::vector{video, sound}));
    QCOMPARE(sound->getVariant(), "sound");
    QVERIFY(sound->getParent() == host.track(row + 1));
    QVERIFY(!video->getHaveAudioEnable() && !sound->getHaveVideoEnable());
    QCOMPARE(sound->getCurrtTimeInfo(), video->getCurrtTimeInfo());
    QCOMPARE(fadesOf(sound), fadesOf(video));
    QVERIFY(!TL::takesKeyframes(sound));

    const std::unique_ptr<QMediaBlockChunk> loose(host.timeline.copyCreateBlockChunk(video));
    QVERIFY(!filter().detachVideoMediaAudio(loose.get()));
    // None of these has a picture and a sound.
    for (QMediaBlockChunk *block : {video, sound, host.line("above")}) {
        block->setAudioBgEnable(true);
        QCOMPARE(host.noStep([&] { QVERIFY(!filter().detachVideoMediaAudio(block)); }), QString());
    }
}

void AudioEditTest::walk_data()
{
    addSeeds(8);
}

void AudioEditTest::walk()
{
    QFETCH(unsigned int, seed);
    // Speed edits leave fades that are longer than their blocks.
    const auto edit = [](EffectTimeline &host, std::mt19937 &random) {
        const int kind = MediaWalk::below(random, 8);
        (kind == 0  ? MediaWalk::useSplitButton
         : kind < 3 ? MediaWalk::editSpeed
                    : MediaWalk::editSound)(host, random);
    };
    m_block->setBlockStartTime(us(8));
    QCOMPARE(MediaWalk::run(*m_host, seed, edit), QString());
}

static const RegisterTest<AudioEditTest> s_registered("asan");

#include "AudioEditTest.moc"
