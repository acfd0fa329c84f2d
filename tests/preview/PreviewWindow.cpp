#include "PreviewWindow.h"

#include "QBaseVideoWindow.h"
#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QVXBaseSlider.h"
#include "QVXVideoShowWidget.h"
#include "SubtitleBlock.h"
#include "TestMedia.h"
#include "TreeRange.h"

#include <QLabel>

namespace {

constexpr int kTimelineHeight = 200;

}  // namespace

PreviewWindow::PreviewWindow(QWidget *parent)
    : PlayerAndTimeline(parent)
    , area(new QPlayAreaWgt(this))
    , slider(control->findChild<QVXBaseSlider *>())
    , time(control->findChild<QLabel *>())
    , view(player->findChild<QVXVideoShowWidget *>())
{
    area->setPlayWidget(player, control);
    connect(control, &QMediaPlayControlWgt::emitPlaySpeed, player, &QTLPlayWidget::OnSpeedChange);
    connect(control, &QMediaPlayControlWgt::emitFullOrRestore, this,
            &PreviewWindow::toggleFullScreen);
    resize(1041, 736);
}

PreviewWindow::~PreviewWindow()
{
    clear();
}

void PreviewWindow::clear()
{
    manager.refreshPlayObject(false);
    timeline->recreateRefresh();
}

void PreviewWindow::resizeEvent(QResizeEvent *)
{
    if (!m_isFullScreen)
        area->setGeometry(0, 0, width(), height() - kTimelineHeight);
    timeline->setGeometry(0, height() - kTimelineHeight, width(), kTimelineHeight);
}

bool PreviewWindow::open(const QString &file)
{
    clear();
    manager.recreateRefresh();
    control->resetUi();
    return PlayerAndTimeline::open(file);
}

QTrackItemChunk *PreviewWindow::firstTrack() const
{
    for (QTrackItemChunk *track : tracksOf(*timeline->trackManager(false)->trackChunks())) {
        if (!track->getIsReverseTrack())
            return track;
    }
    return nullptr;
}

QMediaBlockChunk *PreviewWindow::firstBlock() const
{
    return static_cast<QMediaBlockChunk *>(firstTrack()->getChildren(0));
}

QMediaBlockChunk *PreviewWindow::addLine(const QBaseSubtitleInfo &line)
{
    return addLineTo(firstTrack(), line);
}

QBaseSubtitleInfo *PreviewWindow::lineOf(const QMediaBlockChunk *block)
{
    return subtitleLine(block);
}

void PreviewWindow::toggleFullScreen()
{
    m_isFullScreen = !m_isFullScreen;
    if (m_isFullScreen) {
        area->saveLocation();
        area->playFullScreen();
    } else {
        area->playExitFullScreen();
    }
    control->showFullScreen(m_isFullScreen);
    player->VideoPreviewWgt()->resetOpenGl();
}

QString PreviewWindow::countedVideo(const TestMedia &media, int seconds)
{
    const QString bars = "geq=lum='16+219*mod(floor(N/pow(2,floor(X/8))),2)':cb=128:cr=128";
    return media.make(QString("counted-%1.mp4").arg(seconds),
                      QString("-f lavfi -i color=s=64x36:r=25:d=%1,%2,scale=640:360:flags=neighbor "
                              "-f lavfi -i sine=d=%1 -pix_fmt yuv420p -g 25 -c:a aac")
                          .arg(seconds)
                          .arg(bars));
}

int PreviewWindow::shownNumber() const
{
    const QImage image = picture();
    int number = 0;
    for (int bit = 0; bit < 8; ++bit) {
        const int light = image.pixelColor(image.width() * (2 * bit + 1) / 16, 20).lightness();
        if (light > 64 && light < 192)
            return -1;
        number |= (light > 128) << bit;
    }
    return number;
}
