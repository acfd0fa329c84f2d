#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineBatch.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>

#include <algorithm>
#include <cstdio>
#include <memory>
#include <vector>

namespace {

constexpr qint64 kSecond = 1000000;
constexpr int kFrames = 200;
constexpr double kPixelsPerSecond = 40.0;
constexpr int kLineSeconds = 4;  // one line in that time, of half the length

/// Times of frames, each with everything that is painted for it.
class Frames
{
public:
    template <class Step>
    void add(Step step)
    {
        QElapsedTimer timer;
        timer.start();
        step();
        QCoreApplication::processEvents();
        m_ms.push_back(double(timer.nsecsElapsed()) / 1e6);
    }

    template <class Step>
    void addAll(Step step)
    {
        for (int i = 0; i < kFrames; ++i)
            add([&] { step(i); });
    }

    void print(const char *name)
    {
        std::sort(m_ms.begin(), m_ms.end());
        std::printf("  %-20s %8.2f %8.2f\n", name, m_ms[m_ms.size() * 95 / 100], m_ms.back());
        std::fflush(stdout);
    }

private:
    std::vector<double> m_ms;
};

void settle(int ms)
{
    QElapsedTimer timer;
    timer.start();
    while (timer.elapsed() < ms)
        QCoreApplication::processEvents();
}

/// The same picture on every machine: what a frame of the timeline may cost at least.
Frames reference()
{
    QImage image(1600, 400, QImage::Format_RGB32);
    Frames frames;
    frames.addAll([&image](int) {
        image.fill(Qt::black);
        QPainter painter(&image);
        painter.setPen(Qt::white);
        for (int i = 0; i < 100; ++i) {
            const QRect place(i % 20 * 80, i / 20 * 80, 76, 76);
            painter.fillRect(place, QColor(42, 49, 55));
            painter.drawText(place, Qt::AlignCenter, QStringLiteral("Line %1").arg(i));
        }
    });
    return frames;
}

class Bench
{
public:
    explicit Bench(int lines);

    Frames dragOne();
    Frames dragAll();
    Frames trim();
    Frames trimAll();
    Frames zoom();
    Frames scroll();
    Frames play();

private:
    QTrackView *view() const { return m_timeline.trackViewView(); }
    void showPart(double part);
    QPoint lineAt(double part) const;
    void mouse(QEvent::Type type, const QPoint &place);
    Frames dragFrom(const QPoint &start);

    QVXTimeLineWgt m_timeline;
    qint64 m_length;
    QTrackItemChunk *m_track;
};

Bench::Bench(int lines)
    : m_timeline(0)
    , m_length(qint64(lines) * kLineSeconds * kSecond)
{
    m_timeline.trackViewView()->setBlockMagnetEable(false);  // as in the editor
    m_timeline.resize(1600, 400);
    m_timeline.show();
    QTrackManager *tracks = m_timeline.trackManager(false);
    m_track = static_cast<QTrackItemChunk *>(tracks->trackChunks()->getChildren(1));
    {
        const TimelineBatch batch(tracks);
        for (int i = 0; i < lines; ++i) {
            QMediaBlockChunk *block = m_timeline.addTrackBlockChunk(
                m_track, kLineSeconds * kSecond / 2, i * kLineSeconds * kSecond, MediaText);
            block->SetTitle("A line of this film, number " + std::to_string(i));
        }
    }
    m_timeline.setTimelineFixedMode(m_length);
    settle(300);
}

/// Some lines, in the size in which one works on them. `part` of the timeline lies before them.
void Bench::showPart(double part)
{
    QTimeTickView *ruler = m_timeline.timeTickView();
    ruler->setScaleRatio(ruler->getScaleRatio() * kPixelsPerSecond / ruler->getScaleSecondPixel());
    QScrollBar *bar = m_timeline.horizontalScrollBar();
    bar->setValue(int(bar->maximum() * part));
    QCoreApplication::processEvents();
}

/// A point of a line in the middle of the view; `part` of its length from its start.
QPoint Bench::lineAt(double part) const
{
    const QTimelinePrivate *scale = m_timeline.TimelineInfo();
    const int scrolled = m_timeline.horizontalScrollBar()->value();
    const qint64 time = scale->PosConvertTime(scrolled + view()->viewport()->width() / 2);
    const auto *block = m_track->timeIndex().startingAfter(time);
    const QRect row = view()->visualRect(view()->model()->index(m_timeline.indexOf(m_track), 0));
    const int x = block->getVisibleStartX(scale, false) - scrolled;
    return {x + int(part * block->getVisibleLength(scale, false)), row.center().y()};
}

void Bench::mouse(QEvent::Type type, const QPoint &place)
{
    const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const Qt::MouseButtons held =
        type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, place, view()->viewport()->mapToGlobal(place), button, held, {});
    QCoreApplication::sendEvent(view()->viewport(), &event);
}

Frames Bench::dragFrom(const QPoint &start)
{
    // The view scrolls while the cursor is outside. A real movement during the drag would end it.
    QCursor::setPos(view()->viewport()->mapToGlobal(start));
    settle(50);
    Frames frames;
    frames.add([&] { mouse(QEvent::MouseButtonPress, start); });
    frames.addAll([&](int i) {
        // To both sides, by up to 300 pixels.
        const int distance = 3 * (i % 100);
        mouse(QEvent::MouseMove, start + QPoint(i < 100 ? distance : -distance, 0));
    });
    frames.add([&] { mouse(QEvent::MouseButtonRelease, start); });
    return frames;
}

Frames Bench::dragOne()
{
    showPart(0.5);
    view()->deSelectAllBlock();
    return dragFrom(lineAt(0.5));
}

Frames Bench::dragAll()
{
    view()->selectAllBlock();
    // Without a fixed length there is room to the right.
    m_timeline.setTimelineFixedMode(2 * m_length);
    showPart(0.25);
    const Frames frames = dragFrom(lineAt(0.5));
    m_timeline.setTimelineFixedMode(m_length);
    view()->deSelectAllBlock();
    return frames;
}

Frames Bench::trim()
{
    showPart(0.5);
    view()->deSelectAllBlock();
    return dragFrom(lineAt(1.0) - QPoint(1, 0));
}

/// With the whole timeline in view, where lines are too short to be taken anywhere but at an edge.
Frames Bench::trimAll()
{
    view()->selectAllBlock();
    m_timeline.timeTickView()->setScaleRatio(1.0);
    const Frames frames = dragFrom(lineAt(0.0));
    view()->deSelectAllBlock();
    return frames;
}

Frames Bench::zoom()
{
    // From the whole timeline to a line that fills the view, and back.
    Frames frames;
    frames.addAll([this](int i) {
        m_timeline.timeTickView()->silderValueChange(0, 100, 0, i < 100 ? i : 200 - i);
    });
    return frames;
}

Frames Bench::scroll()
{
    showPart(0.5);
    QScrollBar *bar = m_timeline.horizontalScrollBar();
    Frames frames;
    frames.addAll([bar](int) { bar->setValue(bar->value() + 25); });
    return frames;
}

Frames Bench::play()
{
    showPart(0.5);
    QTLPlayControl *head = m_timeline.playControl();
    head->setCurrentTime(m_length / 2, true);
    Frames frames;
    frames.addAll([head](int) { head->setCurrentTime(head->playTime() + kSecond / 25, true); });
    return frames;
}

}  // namespace

/// Handling and painting a frame while the user works on many lines on one track. 16 ms are the
/// aim.
int main(int argc, char **argv)
{
    const QApplication application(argc, argv);
    struct Scene
    {
        const char *name;
        Frames (Bench::*run)();
    };
    const std::vector<Scene> scenes = {
        {"drag one line", &Bench::dragOne},
        {"drag all lines", &Bench::dragAll},
        {"trim one line", &Bench::trim},
        {"trim all lines", &Bench::trimAll},
        {"zoom", &Bench::zoom},
        {"scroll", &Bench::scroll},
        {"play", &Bench::play},
    };
    std::printf("Frames in ms: 95th percentile, longest\n");
    reference().print("reference painting");
    for (const int lines : {1000, 10000, 50000}) {
        Bench bench(lines);
        std::printf("%d lines\n", lines);
        for (const Scene &scene : scenes)
            (bench.*scene.run)().print(scene.name);
    }
}
