#include "QGestureSubject.h"
#include "QInitCtrlStyle.h"
#include "QInitProject.h"
#include "QMainWidget.h"
#include "QMediaBlockChunk.h"
#include "QSubtitleListManager.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QUiAnyUtiliy.h"
#include "QVXBaseTextEdit.h"
#include "QVXGOGestureWidget.h"
#include "QVXTimeLineWgt.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QMouseEvent>
#include <QProcess>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTextStream>
#include <QTime>

#include <cstdio>
#include <functional>

namespace {

constexpr int kFilmMs = 2 * 3600 * 1000;

void writeSubtitles(const QString &path, int lines)
{
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly))
        qFatal("cannot write the subtitles");
    const auto time = [](int ms) {
        return QTime::fromMSecsSinceStartOfDay(ms).toString("hh:mm:ss,zzz");
    };
    QTextStream out(&file);
    const int step = kFilmMs / lines;
    for (int i = 0; i < lines; ++i) {
        out << i + 1 << '\n' << time(i * step) << " --> " << time(i * step + step * 8 / 10) << '\n';
        out << "Subtitle number " << i + 1 << " of this film\n";
        if (i % 2 == 1)
            out << "with a second row\n";
        out << '\n';
    }
}

/// Mean time of an action until everything that it brings about is on the screen.
void measure(const char *name, int repeats, const std::function<void(int)> &action)
{
    QElapsedTimer timer;
    double sum = 0;
    double worst = 0;
    for (int i = 0; i < repeats; ++i) {
        QApplication::processEvents();
        timer.start();
        action(i);
        QApplication::processEvents();
        const double ms = double(timer.nsecsElapsed()) / 1e6;
        sum += ms;
        worst = std::max(worst, ms);
    }
    std::printf("  %-28s %8.1f ms   worst %8.1f ms\n", name, sum / repeats, worst);
    std::fflush(stdout);
}

void mouse(QWidget *widget, QEvent::Type type, const QPoint &place)
{
    const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const auto buttons = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, place, widget->mapToGlobal(place), button, buttons, Qt::NoModifier);
    QApplication::sendEvent(widget, &event);
}

void run(const QString &film, int lines)
{
    writeSubtitles(film.chopped(4) + ".srt", lines);
    QMainWidget workspace;
    workspace.resize(1400, 800);
    workspace.show();
    std::printf("%d lines\n", lines);
    measure("open", 1, [&](int) { workspace.OnAddMedaiFile(film); });

    auto *timeline = workspace.findChild<QVXTimeLineWgt *>();
    QTrackView *view = timeline->trackViewView();
    QWidget *rows = view->viewport();
    measure("next line", 20, [&](int) { workspace.OnActionNextSubtitle(); });
    auto *text = workspace.findChild<QVXBaseTextEdit *>();
    measure("type a letter", 20, [&](int) { text->insertPlainText("x"); });
    measure("scroll", 20, [&](int i) { timeline->horizontalScrollBar()->setValue(i * 300); });

    workspace.OnActionNextSubtitle();
    QList<QMediaBlockChunk *> selected;
    timeline->trackManager(false)->getBlockChunkSelectList(selected, false);
    const qint64 middle = selected[0]->getBlockStartTime() + selected[0]->getBlockDuration() / 2;
    const QPoint start(timeline->TimelineInfo()->timeConvertVisiblePos(middle) -
                           timeline->horizontalScrollBar()->value(),
                       view->rowViewportPosition(1) + view->rowHeight(1) / 2);
    mouse(rows, QEvent::MouseButtonPress, start);
    measure("drag a line", 40,
            [&](int i) { mouse(rows, QEvent::MouseMove, start + QPoint(i, 0)); });
    mouse(rows, QEvent::MouseButtonRelease, start + QPoint(40, 0));
    measure("undo", 1, [&](int) { workspace.OnBtnUndo(); });

    auto *picture = workspace.findChild<QVXGOGestureWidget *>();
    const auto place = [picture](double x, double y) {
        return QPoint(int(picture->width() * x), int(picture->height() * y));
    };
    const auto drag = [&](const char *name, const QPoint &from) {
        mouse(picture, QEvent::MouseButtonPress, from);
        measure(name, 40,
                [&](int i) { mouse(picture, QEvent::MouseMove, from - QPoint(i, 3 * i)); });
        mouse(picture, QEvent::MouseButtonRelease, from);
    };
    drag("drag on the picture", place(0.5, 0.88));
    GestureItem box;
    QGestureSubject::getGestureInfo(box, selected[0]);
    drag("resize on the picture", place(box.rect.left(), box.rect.top()));
    measure("zoom out", 8, [&](int) { workspace.OnBtnSubScale(); });
    measure("select all", 1, [&](int) { workspace.OnActSelectAllBkChunk(); });
    measure("hover over all boxes", 20,
            [&](int i) { mouse(picture, QEvent::MouseMove, place(0.01 * i, 0.88)); });
    measure("delete all", 1, [&](int) { workspace.QnActDeleteBkChunk(); });
    measure("undo", 1, [&](int) { workspace.OnBtnUndo(); });
    measure("redo", 1, [&](int) { workspace.OnbtnRedo(); });
    measure("undo", 1, [&](int) { workspace.OnBtnUndo(); });
    measure("one style for the track", 1, [&](int) {
        workspace.OnActionDeSelectAll();
        workspace.OnActionNextSubtitle();
        workspace.OnSutitleApplyToTrack();
    });
    measure("undo", 1, [&](int) { workspace.OnBtnUndo(); });
    measure("redo", 1, [&](int) { workspace.OnbtnRedo(); });
    measure("wrap a tool tip of 3,000", 1, [&](int) {
        QInitCtrlStyle::ProcessingText(workspace.fontMetrics(), QString("many words").repeated(300),
                                       350);
    });
    measure("find nothing", 1, [&](int) { workspace.OnSubTitleSearch("nowhere", true, true); });
    measure("write back", 1, [&](int) { workspace.OnSaveTmpSubtitleList(); });
    measure("load the list again", 1, [&](int) { workspace.OnSubtitleListOperat(true); });
}

}  // namespace

/// What the user waits for with the subtitles of a film of two hours. The film may be given.
int main(int argc, char **argv)
{
    QUiAnyUtiliy::QDpiScaleInit();
    const QApplication application(argc, argv);
    QWidget look;
    QInitProject::InitProject(&look);
    QInitCtrlStyle::InitProjectStyle();

    const QTemporaryDir folder;
    const QString film = folder.filePath("film.mp4");
    if (argc > 1) {
        QFile::link(QString::fromLocal8Bit(argv[1]), film);
    } else {
        QProcess::execute("ffmpeg", {"-v", "error", "-f", "lavfi", "-i",
                                     QString("color=gray:s=640x360:r=2:d=%1").arg(kFilmMs / 1000),
                                     "-preset", "ultrafast", "-pix_fmt", "yuv420p", film});
    }
    run(film, 1500);
    run(film, 10000);
}
