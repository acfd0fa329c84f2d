#include "EffectTimeline.h"
#include "QKeyframeChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLKeyframeDelegate.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTimeSignInfo.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RegisterTest.h"

#include <QLoggingCategory>
#include <QTest>

namespace {

constexpr auto us = &EffectTimeline::us;

}  // namespace

/// What an application hears of edits of markers, key frames and speed. The block lies from 2 to
/// 8 s, with a marker at 4 s, a key frame at 5 s and a second speed section from 7 s on.
class EffectSignalsTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QLoggingCategory::setFilterRules("default.debug=false"); }
    void edits_data();
    void edits();

private:
    void run(const QString &edit);
    /// On the tag of a marker, or the button of a key frame, at that time.
    QPoint tag(double seconds) const;
    QPoint button(double seconds) const;

    std::unique_ptr<EffectTimeline> m_host;
    QMediaBlockChunk *m_block = nullptr;
};

QPoint EffectSignalsTest::tag(double seconds) const
{
    return {m_host->at(seconds).x(), m_host->rectOf(m_block).top() + 5};
}

QPoint EffectSignalsTest::button(double seconds) const
{
    const QTLKeyframeDelegate *painter = m_host->view()->keyframeFilter()->keyframeDelegate();
    return {m_host->at(seconds).x(),
            painter->keyframeDrawRect(m_host->rectOf(m_block), m_block).center().y()};
}

void EffectSignalsTest::edits_data()
{
    QTest::addColumn<QString>("heard");
    const auto row = [](const char *edit, const char *heard) {
        QTest::newRow(edit) << heard;
    };
    row("add marker", "");
    row("remove marker", "");
    row("drag marker", "play head");
    row("double-click marker", "play head, edit marker");

    row("add key frame", "pause, selection, play head, key frames, added");
    row("remove key frame", "key frames, selection");
    row("change key frame", "key frames");
    row("click key frame", "pause, selection, pressed, play head");
    row("drag key frame", "pause, selection, pressed, play head, key frames, play head");
    row("drop key frame", "pause, added, key frames");

    row("cut section", "speed");
    row("play section", "speed");
    row("drag section", "speed");
    row("restore section", "speed");
    row("whole speed", "pause, speed");
    row("whole duration", "pause, speed");
}

void EffectSignalsTest::run(const QString &edit)
{
    EffectTimeline &host = *m_host;
    QTLMediaSignEventFilter &markers = *host.view()->mediaSignFilter();
    QTLKeyframeEventFilter &keyframes = *host.view()->keyframeFilter();
    QTLSpeedRateEventFilter &sections = *host.view()->speedRateFilter();
    KeyframeValue values(1);
    double speed = 2;
    qint64 duration = us(3);
    if (edit == "add marker")
        markers.addMediaSign(m_block, us(1));
    else if (edit == "remove marker")
        markers.removeMediaSign(m_block, us(2));
    else if (edit == "drag marker")
        host.dragMouse(tag(4), tag(4.5));
    else if (edit == "double-click marker")
        host.doubleClick(tag(4));
    else if (edit == "add key frame")
        keyframes.addKeyframeInfo(m_block, us(1), &values);
    else if (edit == "remove key frame")
        keyframes.removeKeyframeInfo(m_block, us(3));
    else if (edit == "change key frame")
        keyframes.changeKeyframeTime(m_block, us(3), us(2));
    else if (edit == "click key frame")
        host.click(button(5));
    else if (edit == "drag key frame")
        host.dragMouse(button(5), button(5.5));
    else if (edit == "drop key frame")
        host.dragAndDrop(&keyframes, host.at(3));
    else if (edit == "cut section")
        sections.addSpeedToMedia(m_block, us(1), false);
    else if (edit == "play section")
        sections.setMediaSpeedDuration(m_block, 0, us(3));
    else if (edit == "drag section")
        host.dragMouse(tag(7) - QPoint(1, 0), tag(6), 1);
    else if (edit == "restore section")
        sections.deleteMediaSpeed(m_block, us(5.5));
    else if (edit == "whole speed")
        sections.setMediaFileSpeedRate(m_block, speed);
    else if (edit == "whole duration")
        sections.changeMediaSpeed(m_block, duration);
}

void EffectSignalsTest::edits()
{
    m_host = std::make_unique<EffectTimeline>();
    EffectTimeline &host = *m_host;
    m_block = host.addBlock(MediaVideo, 1, 2, 6, "a");
    host.view()->mediaSignFilter()->addMediaSign(m_block, us(2));
    KeyframeValue values(1);
    host.view()->keyframeFilter()->dddKeyframeInfoToChunkRefresh(m_block, us(3), &values, false);
    QList<QTLSpeedRateInfo> sections{{us(5), us(5)}, {us(2), us(1)}};
    m_block->setSourceDoration(us(7));
    QTLSpeedRateEventFilter::initMediaMultiSpeedData(m_block, sections);

    QStringList heard;
    const auto hear = [&](const auto *sender, auto signal, const char *word) {
        connect(sender, signal, &host.timeline, [&heard, word] { heard << word; });
    };
    hear(host.tracks, &QTrackManager::emitTrackOpeateChange, "pause");
    hear(host.tracks, &QTrackManager::emitKeyframeChange, "key frames");
    hear(host.tracks, &QTrackManager::emitSpeedMultiChange, "speed");
    hear(host.timeline.playControl(), &QTLPlayControl::emitPlayTimeEdit, "play head");
    hear(host.view()->mediaSignFilter(), &QTLMediaSignEventFilter::emitEditSign, "edit marker");
    const QTLKeyframeEventFilter *keyframes = host.view()->keyframeFilter();
    hear(keyframes, &QTLKeyframeEventFilter::emitKeyframeSelectChange, "selection");
    hear(keyframes, &QTLKeyframeEventFilter::emitAddedKeyframe, "added");
    hear(keyframes, &QTLKeyframeEventFilter::emitPressKeyframe, "pressed");
    run(QTest::currentDataTag());
    QTEST(heard.join(", "), "heard");
    m_host.reset();
}

static const RegisterTest<EffectSignalsTest> s_registered("asan");

#include "EffectSignalsTest.moc"
