// Describes a timeline without changing it: no controller is made.
#include "EffectTimeline.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QKeyframeChunk.h"
#include "QMediaBlockChunk.h"
#include "QMotionBlockChunk.h"
#include "QTLAudioController.h"
#include "QTLCombinerController.h"
#include "QTLKeyframeController.h"
#include "QTLMediaSignController.h"
#include "QTLMotionController.h"
#include "QTLSpeedRateController.h"
#include "QTLTransitionController.h"
#include "QTLTransitionManager.h"
#include "QTimeSignInfo.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"
#include "TreeRange.h"

#include <QDebug>

#include <algorithm>

namespace {

template <class... Values>
QString words(const Values &...values)
{
    QString text;
    (QDebug(&text).noquote() << ... << values);
    return text.trimmed();
}

QString nameOf(const QTLMediaChunk &chunk)
{
    return QString("\"%1\" (%2)")
        .arg(QString::fromStdString(chunk.getBlockName()), chunk.getVariant().toString());
}

QString placeOf(const QTLMediaChunk *block)
{
    return block ? words(nameOf(*block), "at", block->getBlockStartTime()) : "no block";
}

QStringList soundOf(const QMediaBlockChunk &block)
{
    const QTLAudioController untouched(nullptr);
    const QTLAudioController &audio =
        block.audioControllerIfAny() ? *block.audioControllerIfAny() : untouched;
    const auto describe = [](const QTLAudioController &sound) {
        return words("volume", sound.getAudioVolume(false), "fades", sound.getFadeInTime(false),
                     sound.getFadeOutTime(false), "muted", sound.getAudioMute());
    };
    return describe(audio) == describe(untouched) ? QStringList() : QStringList(describe(audio));
}

QStringList speedOf(const QMediaBlockChunk &block)
{
    QStringList lines;
    QTLSpeedRateController *speed = block.speedRateControllerIfAny();
    if (!speed || !speed->isInitSpeedRate() || !speed->getSpeedIsChange())
        return lines;
    for (const QTLSpeedRateInfo &section : speed->getMultiSpeedRate())
        lines << words("section", section.sourceDuration, "plays", section.playDuration);
    return lines;
}

QStringList motionsOf(const QMediaBlockChunk &block)
{
    QStringList lines;
    const QTLMotionController *motions = block.motionControllerIfAny();
    for (int i = 0; motions && i < motions->count(); ++i) {
        const QMotionBlockChunk &motion = *motions->indexAt(i);
        lines << words("motion", nameOf(motion), motion.getMotionStartTime(), "+",
                       motion.getMotionDurtion(), "type", motion.getEffectMediaType(), "built in",
                       motion.getIsBuiltIn(), "on", placeOf(motion.getParentMediaChunk()));
    }
    return lines;
}

QStringList markersAndKeyframesOf(const QMediaBlockChunk &block)
{
    QStringList lines;
    if (QTLMediaSignController *markers = block.signControllerIfAny()) {
        for (const QTimeSignInfo *marker : *markers->signList())
            lines << words("marker", marker->time, marker->title, "/", marker->note);
    }
    const QTLKeyframeController *keyframes = block.keyframeControllerIfAny();
    for (int i = 0; keyframes && i < keyframes->count(); ++i) {
        const QKeyframeChunk &keyframe = *keyframes->indexAt(i);
        const auto *values = dynamic_cast<KeyframeValue *>(keyframe.getMediaDataController());
        lines << words("key frame", keyframe.getKeyframeTime(), "type",
                       keyframe.getEffectMediaType(), "value", values ? values->value : -1);
    }
    lines.sort();
    return lines;
}

QStringList endsOf(const QMediaBlockChunk &block)
{
    QStringList lines;
    const QEffectController *effects = block.effectControllerIfAny();
    const QTLTransitionController *transitions = block.transitionControllerIfAny();
    for (const bool head : {true, false}) {
        const char *side = head ? "head" : "tail";
        if (const QEffectHeadTailChunk *effect = effects ? effects->getHeadTail(head) : nullptr)
            lines << words(side, "effect", nameOf(*effect), effect->getEffectDuration(), "types",
                           int(effect->getMediaType()), effect->getEffectMediaType());
        if (const auto *transition = transitions ? transitions->getTransition(head) : nullptr) {
            const QTransitionBridgeChunk *bridge = transition->getBridgeObject();
            lines << words(side, "transition", transition->getTransitionDuration(), "partner",
                           transition->getBridgeDuration(), "of",
                           bridge ? nameOf(*bridge) : "no bridge");
        }
    }
    return lines;
}

QStringList describeTracks(const QTrackItemChunk &root);

QStringList describeBlock(const QMediaBlockChunk &block)
{
    const VXTLMediaTimeInfo times = block.getCurrtTimeInfo();
    QStringList lines = soundOf(block) + speedOf(block) + motionsOf(block) +
                        markersAndKeyframesOf(block) + endsOf(block);
    const QTLCombinerController *combiner = block.combinerControllerIfAny();
    if (combiner && combiner->trackItemChunksIfAny())
        lines += describeTracks(*combiner->trackItemChunksIfAny());
    for (QString &line : lines)
        line.prepend("    ");
    lines.prepend("  " + words(nameOf(block), times.start, "+", times.duration, "trims",
                               times.trimLeft, times.trimRight, "appended", times.rightAppend,
                               "source", block.getSourceDuration(), "type",
                               int(block.getMediaType()), "sound", block.getHaveAudioEnable(),
                               block.getAudioBgEnable()));
    return lines;
}

QStringList describeTracks(const QTrackItemChunk &root)
{
    QStringList lines;
    for (const QTrackItemChunk *track : tracksOf(root)) {
        lines << words("track", QString::fromStdString(track->getTrackName()), "visible",
                       track->trackIsVisible(), "locked", track->trackIsLocked());
        std::vector<std::pair<qint64, QStringList>> blocks;
        for (const QMediaBlockChunk *block : blocksOf(*track))
            blocks.emplace_back(block->getBlockStartTime(), describeBlock(*block));
        std::sort(blocks.begin(), blocks.end());
        for (const auto &block : blocks)
            lines += block.second;
    }
    return lines;
}

}  // namespace

QStringList EffectTimeline::state() const
{
    QStringList bridges;
    for (IBaseChunk *item : *view()->transitionManager()->BridgeChunks()->getChildrenList()) {
        const auto &bridge = static_cast<QTransitionBridgeChunk &>(*item);
        const auto side = [&bridge](bool left) {
            const QTransitionBlockChunk *transition = bridge.getTransitionNote(left, false);
            return transition ? placeOf(transition->getParentMediaChunk()) : "nothing";
        };
        bridges << words("bridge", nameOf(bridge), "from", side(true), "to", side(false));
    }
    bridges.sort();
    return describeTracks(*tracks->trackChunks()) + bridges;
}
