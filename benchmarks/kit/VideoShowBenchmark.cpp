// Shows five seconds of 1080p60 in the video view and, for comparison, as pictures that Qt paints
// into an ordinary widget. Prints how many frames came through and what they cost.
#include "QVXVideoShowWidget.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QPaintEvent>
#include <QPainter>

#include <chrono>
#include <cstdio>
#include <ctime>
#include <functional>
#include <thread>

namespace {

constexpr int kWidth = 1920;
constexpr int kHeight = 1080;
constexpr int kFrames = 300;
constexpr auto kFrameTime = std::chrono::microseconds(16667);

int s_dropped = 0;

void countMessages(QtMsgType, const QMessageLogContext &, const QString &message)
{
    if (message.endsWith("too slow..."))
        ++s_dropped;
}

class PaintedView : public QWidget
{
public:
    QImage frame;
    int painted = 0;

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter(this).drawImage(rect(), frame);
        ++painted;
    }
};

double processorSeconds()
{
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return time.tv_sec + time.tv_nsec / 1e9;
}

/// Hands out all frames at their time from a thread of its own; prints the costs.
void measure(const char *name, const std::function<void(int)> &showFrame,
             const std::function<int()> &shownFrames)
{
    const double before = processorSeconds();
    double handOver = 0;
    QElapsedTimer total;
    total.start();
    std::thread player([&] {
        auto next = std::chrono::steady_clock::now();
        for (int frame = 0; frame < kFrames; ++frame) {
            QElapsedTimer timer;
            timer.start();
            showFrame(frame);
            handOver += timer.nsecsElapsed() / 1e6;
            next += kFrameTime;
            std::this_thread::sleep_until(next);
        }
        QMetaObject::invokeMethod(qApp, &QApplication::quit, Qt::QueuedConnection);
    });
    QApplication::exec();
    player.join();
    std::printf("%-14s %3d of %d frames in %.2f s, %.2f ms each in the player's thread, "
                "%.1f ms of processor time each\n",
                name, shownFrames(), kFrames, total.elapsed() / 1e3, handOver / kFrames,
                (processorSeconds() - before) * 1e3 / kFrames);
}

}  // namespace

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    {
        QVXVideoShowWidget view;
        view.resize(960, 540);
        view.show();
        int shown = 0;
        QObject::connect(&view, &QOpenGLWidget::frameSwapped, &view, [&shown] { ++shown; });
        std::vector<unsigned char> luma(kWidth * kHeight), chroma(luma.size() / 4, 128);
        unsigned char *planes[] = {luma.data(), chroma.data(), chroma.data()};
        int strides[] = {kWidth, kWidth / 2, kWidth / 2};
        qInstallMessageHandler(countMessages);
        measure(
            "video view",
            [&](int frame) {
                luma[0] = static_cast<unsigned char>(frame);
                view.showYUVImage(planes, kWidth, kHeight, strides);
            },
            [&] { return shown; });
        qInstallMessageHandler(nullptr);
        std::printf("%-14s %3d frames dropped\n", "", s_dropped);
    }
    {
        PaintedView view;
        view.resize(960, 540);
        view.show();
        QImage picture(kWidth, kHeight, QImage::Format_RGB32);
        picture.fill(Qt::gray);
        measure(
            "painted by Qt",
            [&](int) {
                const QImage copy = picture.copy();
                QMetaObject::invokeMethod(
                    &view,
                    [&view, copy] {
                        view.frame = copy;
                        view.update();
                    },
                    Qt::QueuedConnection);
            },
            [&] { return view.painted; });
    }
    return 0;
}
