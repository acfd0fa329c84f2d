#include "EffectTimeline.h"

#include "QBaseAudioRefreshObject.h"
#include "QBlockTipsWgt.h"
#include "QDragTransitionBridgeChunk.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QMediaDataRefresh.h"
#include "QMediaRefreshObjectCreator.h"
#include "QMotionBlockChunk.h"
#include "QTLAudioDelegate.h"
#include "QTLCutEventFilter.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMotionController.h"
#include "QTLMotionEventFilter.h"
#include "QTLTransitionEventFilter.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackBlockDelegate.h"
#include "QTrackDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "TimelineBatch.h"

#include <QDropEvent>
#include <QTest>
#include <QUrl>

#include <cmath>

namespace {

constexpr int kRowPx = 80;

class Waveform : public QBaseAudioRefreshObject
{
public:
    void prepareAudioData(qint64 start, qint64, int count, qint64 timePerPixel) override
    {
        m_levels.clear();
        for (int i = 0; i < count; ++i)
            m_levels.push_back(
                float(0.55 + 0.35 * std::sin(double(start + i * timePerPixel) / 1e5)));
    }
    void reloadAudioData() override {}
    const float *audioData(int &count) override
    {
        count = int(m_levels.size());
        return m_levels.data();
    }

private:
    std::vector<float> m_levels;
};

class WaveformCreator : public QMediaRefreshObjectCreator
{
public:
    QBaseAudioRefreshObject *createMediaRefreshObject(QMediaBlockChunk *block) override
    {
        return block->getHaveAudioEnable() ? new Waveform : nullptr;
    }
};

/// Empty when both are equal.
QString difference(const QString &when, const QStringList &found, const QStringList &expected)
{
    if (found == expected)
        return {};
    return when + ":\n" + found.join('\n') + "\ninstead of\n" + expected.join('\n');
}

}  // namespace

EffectTimeline::EffectTimeline()
    : m_speedWasEditable(QTLBasePrivateCommonApi::getEditSpeedEnable())
{
    QTLBasePrivateCommonApi::setEitdSpeedEnable(true);
    painters()->audioDelegate()->setAudioDrawEnable(true);
    tracks->mediaDataRefreshObject()->setRefreshObjectCreator(new WaveformCreator, true);
    view()->setBlockMagnetEable(false);
    answerDrags();
    addTrack();
    addTrack();
    for (int row = 1; row <= 3; ++row)
        timeline.resizeRowSection(timeline.sourceToSortIndex(row), kRowPx);
    stack.clear();

    timeline.timeTickView()->setDefaultTickPixel(2 * kPixelsPerSecond);
    timeline.timeTickView()->setDefaultTickTime(2 * kSecond);
    if (!show(1400, 360))
        qFatal("The timeline did not become the active window");
    setPixelsPerSecond(kPixelsPerSecond);
    view()->setFocus();
}

EffectTimeline::~EffectTimeline()
{
    QTLBasePrivateCommonApi::setEitdSpeedEnable(m_speedWasEditable);
}

void EffectTimeline::answerDrags()
{
    const auto describe = [this](QTLMediaChunk *effect) {
        effect->setBlockName(dragged.name.toStdString());
        effect->setVariant(dragged.name);
        effect->setBlockDuration(us(dragged.duration));
    };
    QTLTransitionEventFilter *transitions = view()->transitionFilter();
    QObject::connect(transitions, &QTLTransitionEventFilter::emitDragAddTransition, &timeline,
                     [=] { describe(transitions->dragBridgeChunk()); });
    QTLMotionEventFilter *motions = view()->motionFilter();
    QObject::connect(motions, &QTLMotionEventFilter::emitDragAddMotion, &timeline, [=] {
        describe(motions->dragMotionChunk());
        motions->dragMotionChunk()->setEffectMediaType(dragged.motionType);
        motions->dragMotionChunk()->setStartDrag(dragged.duration > 0);
    });
    QTLHeadTailEventFilter *effects = view()->headTailFilter();
    QObject::connect(effects, &QTLHeadTailEventFilter::emitDragAddHeadTail, &timeline, [=] {
        describe(effects->dragHeadTailChunk());
        effects->dragHeadTailChunk()->setMediaType(dragged.headTailFor);
    });
    QTLKeyframeEventFilter *keyframes = view()->keyframeFilter();
    QObject::connect(keyframes, &QTLKeyframeEventFilter::emitDragAddKeyframe, &timeline, [=] {
        KeyframeValue values(0);
        for (const double offset : qAsConst(dragged.keyframeOffsets)) {
            ++values.value;
            keyframes->addDragKeyframeChunk(us(offset), &values);
        }
    });
    const auto addVideo = [=] {
        QMediaBlockChunk *block = view()->addDragFileBlockChunk(us(dragged.duration), MediaVideo);
        describe(block);
        block->setSourceDoration(us(dragged.duration));
    };
    QObject::connect(view(), &QTrackView::emitDropAddChunk, &timeline, addVideo);
    QObject::connect(view(), &QTrackView::emitDropFiles, &timeline, [=] {
        addVideo();
        timeline.dropFinishRefresh();
    });
}

QWidget *EffectTimeline::viewport() const
{
    return view()->viewport();
}

QTrackBlockDelegate *EffectTimeline::painters() const
{
    return view()->trackDelegate()->trackBlockDelegate();
}

QMediaBlockChunk *EffectTimeline::addBlock(blockMediaType type, int row, double start,
                                           double duration, const QString &name, double trimLeft,
                                           double trimRight)
{
    QMediaBlockChunk *block = timeline.addTrackBlockChunk(track(row), us(duration), us(start), type,
                                                          us(trimLeft), us(trimRight));
    block->setBlockName(name.toStdString());
    block->setVariant(name);
    block->setAudioBgEnable(block->getHaveAudioEnable());
    if (TL::takesMotions(block))
        block->getMotionController()->effectAccepteTypeMgr()->addType(kMotionType);
    viewport()->update();
    return block;
}

QRect EffectTimeline::rectOf(const QMediaBlockChunk *block) const
{
    const int row = timeline.indexOf(static_cast<const QTrackItemChunk *>(block->getParent()));
    const QTLBaseTrackViewEventFilter *any = view()->cutFilter();
    return any->drawMediaRect(any->drawTrackRect(timeline.indexForRow(row)), block);
}

void EffectTimeline::send(QEvent::Type type, const QPoint &point, Qt::MouseButton button,
                          Qt::KeyboardModifiers keys)
{
    m_buttons.setFlag(button, type != QEvent::MouseButtonRelease);
    QMouseEvent event(type, point, viewport()->mapToGlobal(point), button, m_buttons, keys);
    QCoreApplication::sendEvent(viewport(), &event);
}

void EffectTimeline::press(const QPoint &point, Qt::MouseButton button, Qt::KeyboardModifiers keys)
{
    send(QEvent::MouseButtonPress, point, button, keys);
}

void EffectTimeline::move(const QPoint &point, Qt::KeyboardModifiers keys)
{
    send(QEvent::MouseMove, point, Qt::NoButton, keys);
}

void EffectTimeline::release(const QPoint &point, Qt::MouseButton button,
                             Qt::KeyboardModifiers keys)
{
    send(QEvent::MouseButtonRelease, point, button, keys);
}

void EffectTimeline::click(const QPoint &point, Qt::MouseButton button)
{
    press(point, button);
    release(point, button);
}

void EffectTimeline::doubleClick(const QPoint &point)
{
    click(point);
    send(QEvent::MouseButtonDblClick, point, Qt::LeftButton, {});
    release(point);
}

void EffectTimeline::dragMouse(const QPoint &from, const QPoint &to, int moves,
                               Qt::KeyboardModifiers keys)
{
    press(from, Qt::LeftButton, keys);
    for (int step = 1; step <= moves; ++step)
        move(from + (to - from) * (double(step) / moves), keys);
    release(to, Qt::LeftButton, keys);
}

void EffectTimeline::hover(const QPoint &point)
{
    m_buttons = Qt::NoButton;
    move(point);
}

void EffectTimeline::key(Qt::Key key, Qt::KeyboardModifiers keys)
{
    QTest::keyClick(view(), key, keys);
}

bool EffectTimeline::sendDrag(QEvent &&event)
{
    event.ignore();
    QCoreApplication::sendEvent(viewport(), &event);
    return event.isAccepted();
}

bool EffectTimeline::dragEnter(const QString &format, const QPoint &point)
{
    m_mime = std::make_unique<QMimeData>();
    m_mime->setData(format, dragged.name.toUtf8());
    return sendDrag(QDragEnterEvent(point, Qt::CopyAction, m_mime.get(), Qt::LeftButton, {}));
}

bool EffectTimeline::dragEnter(const QTLBaseTrackViewEventFilter *filter, const QPoint &point)
{
    return dragEnter(filter->dragAcceptFormat(), point);
}

bool EffectTimeline::dragMove(const QPoint &point)
{
    return sendDrag(QDragMoveEvent(point, Qt::CopyAction, m_mime.get(), Qt::LeftButton, {}));
}

void EffectTimeline::dragLeave()
{
    sendDrag(QDragLeaveEvent());
}

bool EffectTimeline::drop(const QPoint &point)
{
    return sendDrag(QDropEvent(point, Qt::CopyAction, m_mime.get(), Qt::LeftButton, {}));
}

bool EffectTimeline::dragAndDrop(const QTLBaseTrackViewEventFilter *filter, const QPoint &point)
{
    return dragEnter(filter, point) && moveAndDrop(point);
}

bool EffectTimeline::moveAndDrop(const QPoint &point)
{
    if (dragMove(point))
        return drop(point);
    dragLeave();  // as Qt ends a drag that is released where it is not wanted
    return false;
}

bool EffectTimeline::dropVideo(const QPoint &point, bool asFile)
{
    m_mime = std::make_unique<QMimeData>();
    if (asFile)
        m_mime->setUrls({QUrl::fromLocalFile("/video.mp4")});
    else
        m_mime->setData(view()->dragAcceptFormat(), dragged.name.toUtf8());
    return sendDrag(QDragEnterEvent(point, Qt::CopyAction, m_mime.get(), Qt::LeftButton, {})) &&
           moveAndDrop(point);
}

QString EffectTimeline::oneStep(const std::function<void()> &edit)
{
    const QStringList before = state();
    const int place = stack.index();
    edit();
    const QStringList after = state();
    if (after == before)
        return "nothing changed";
    if (stack.index() != place + 1)
        return QString("%1 steps").arg(stack.index() - place);
    if (view()->getIsOperating() || undo->currtCommand() || undo->isBeginUndoEvents())
        return "the edit is not over";
    for (int round = 0; round < 4; ++round) {
        const bool back = round % 2 == 0;
        {
            const TimelineBatch batch(tracks);
            back ? stack.undo() : stack.redo();
        }
        if (stack.count() != place + 1)
            return "undo or redo recorded something";
        const QString fault =
            difference(back ? "undone" : "redone", state(), back ? before : after);
        if (!fault.isEmpty()) {
            qWarning().noquote() << fault;  // a comparison shows only its beginning
            return fault;
        }
    }
    return {};
}

QString EffectTimeline::noStep(const std::function<void()> &edit)
{
    const QStringList before = state();
    const std::pair place(stack.index(), stack.count());
    edit();
    if (std::pair(stack.index(), stack.count()) != place)
        return "a step was recorded";
    return difference("changed", state(), before);
}

bool EffectTimeline::tipSays(const QString &text) const
{
    QBlockTipsWgt *tip = view()->blockResizeTipsWgt();
    QBlockTipsWgt expected(view());
    expected.setPalette(tip->palette());
    expected.setText(text);
    return tip->isVisible() && tip->grab().toImage() == expected.grab().toImage();
}

void EffectTimeline::leave()
{
    QEvent event(QEvent::Leave);
    QCoreApplication::sendEvent(viewport(), &event);
}

QImage EffectTimeline::screenshot(const QString &name)
{
    const QImage image = timeline.grab().toImage();
    const QString folder = qEnvironmentVariable("SCREENSHOTS");
    if (!folder.isEmpty())
        image.save(folder + '/' + name + ".png");
    return image;
}

QColor EffectTimeline::colorAt(const QPoint &point)
{
    return timeline.grab().toImage().pixelColor(viewport()->mapTo(&timeline, point));
}
