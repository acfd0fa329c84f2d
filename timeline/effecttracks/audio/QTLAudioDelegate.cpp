#include "QTLAudioDelegate.h"

#include "QBaseAudioRefreshObject.h"
#include "QBaseImageDraw.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioController.h"
#include "QTLSpeedRateDelegate.h"
#include "QTimelinePrivate.h"
#include "QVXStyleButton.h"

#include <QFile>
#include <QPainter>
#include <QScrollBar>
#include <QStyleOptionViewItem>

#include <algorithm>

namespace {

constexpr int kHandleWidth = 10;
constexpr int kHandleHalf = 4;  // of the drawn one
constexpr int kHandleSide = 7;  // height of its straight sides
constexpr double kFullLevel = 1.0005;

/// Null for a block without sound.
QTLAudioController *audioOf(QMediaBlockChunk *block)
{
    return block && block->getHaveAudioEnable() ? block->getAudioController() : nullptr;
}

int scrollValue(const QTimelinePrivate &scale)
{
    const QScrollBar *scrollBar = scale.getViewHScorllBar();
    return scrollBar ? scrollBar->value() : 0;
}

/// How loud the sound is at each pixel of a block, between 0 and 1.
class FadedVolume
{
public:
    FadedVolume(const QTLAudioController &audio, const QTimelinePrivate &scale, qint64 duration)
        : m_volume(audio.getAudioVolume(false))
        , m_fadeIn(scale.timeConvertVisiblePos(audio.getFadeInTime(false)))
        , m_fadeOutStart(scale.timeConvertVisiblePos(duration - audio.getFadeOutTime(false)))
        , m_fadeOut(scale.timeConvertVisiblePos(audio.getFadeOutTime(false)))
    {
    }

    double at(int x) const
    {
        if (x < m_fadeIn)
            return m_volume * x / m_fadeIn;
        if (x <= m_fadeOutStart)
            return m_volume;
        // A fade-out of less than a pixel ends where it begins.
        return m_fadeOut > 0 ? m_volume * std::max(0, m_fadeOutStart + m_fadeOut - x) / m_fadeOut
                             : 0.0;
    }

private:
    double m_volume;
    int m_fadeIn;
    int m_fadeOutStart;
    int m_fadeOut;
};

QPainterPath triangle(const QPoint &a, const QPoint &b, const QPoint &c)
{
    QPainterPath path(a);
    path.lineTo(b);
    path.lineTo(c);
    path.closeSubpath();
    return path;
}

}  // namespace

QTLAudioDelegate::QTLAudioDelegate(QObject *parent)
    : QObject(parent)
    , QTLBasePrivateCommonApi(QStringLiteral("QTLAudioDelegate"))
{
    QPalette colors;
    colors.setColor(QPalette::Active, QPalette::Window, QColor(100, 100, 100, 0));
    colors.setColor(QPalette::Active, QPalette::Link, QColor(84, 104, 110));
    colors.setColor(QPalette::Inactive, QPalette::LinkVisited, QColor(33, 124, 89));
    colors.setColor(QPalette::Active, QPalette::LinkVisited, QColor(40, 164, 118));
    colors.setColor(QPalette::Active, QPalette::Mid, QColor(72, 128, 120, 100));
    colors.setColor(QPalette::Active, QPalette::Button, QColor(205, 205, 205));
    colors.setColor(QPalette::Active, QPalette::Shadow, QColor(0, 0, 0, 0));
    setPalette(colors);
}

QTLAudioDelegate::~QTLAudioDelegate() = default;

void QTLAudioDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                             const QTrackOptionItem &, QMediaBlockChunk *block)
{
    paintRect(painter, option.rect, block);
}

void QTLAudioDelegate::paintRect(QPainter *painter, const QRect &blockRect, QMediaBlockChunk *block)
{
    if (!m_drawEnable || !audioOf(block))
        return;
    const QRect area = audioDrawRect(blockRect, block);
    drawAudioVolumeArae(painter, audioVolumeRect(area), block);
    drawAudioFadeArae(painter, area, block);
}

void QTLAudioDelegate::setFadeButtonImage(const QString &path)
{
    if (!QFile::exists(path))
        return;
    if (!m_fadeButton)
        m_fadeButton = std::make_unique<QVXStyleButton>();
    m_fadeButton->setButtonImage(path, path);
}

int QTLAudioDelegate::fadeBtnWidth() const
{
    return m_fadeButton ? m_fadeButton->width() : kHandleWidth;
}

int QTLAudioDelegate::fadeBtnHeight() const
{
    return m_fadeButton ? m_fadeButton->height() : m_attribute.fadeHandleHeight;
}

QRect QTLAudioDelegate::audioDrawRect(const QRect &blockRect, QMediaBlockChunk *block) const
{
    QRect area = blockRect;
    if (!block)
        return area;
    if (block->getHaveVideoEnable())
        area.setTop(blockRect.bottom() + 1 - int(m_attribute.heightRatio * blockRect.height()));
    if (m_speed && m_speed->showSpeedDraw(block))
        area.setTop(std::max(area.top(), blockRect.top() + m_speed->drawRectBottom()));
    return area;
}

QRect QTLAudioDelegate::audioVolumeRect(const QRect &audioRect) const
{
    const int margin = std::min(int(m_attribute.volumeMarginRatio * audioRect.height()),
                                m_attribute.volumeMarginLimit);
    return audioRect.adjusted(0, margin, 0, 0);
}

void QTLAudioDelegate::drawAudioVolumeArae(QPainter *painter, const QRect &area,
                                           QMediaBlockChunk *block)
{
    const QTLAudioController *audio = audioOf(block);
    if (!audio)
        return;
    const int span = area.bottom() - area.top() - m_attribute.volumeLineWidth;
    const int top = area.top() + int(span - audio->getAudioVolume(false) * span);
    painter->fillRect(
        QRect(area.left(), top, area.width(), m_attribute.volumeLineWidth),
        palette().color(audio->getActiveVolume() ? QPalette::Active : QPalette::Inactive,
                        QPalette::LinkVisited));
}

void QTLAudioDelegate::drawAudioFadeArae(QPainter *painter, const QRect &area,
                                         QMediaBlockChunk *block)
{
    const QTLAudioController *audio = audioOf(block);
    const QTimelinePrivate *scale = TimelineInfo();
    if (!audio || !scale)
        return;
    const qint64 start = block->getPlayStartTime();
    const qint64 end = start + block->getPlayDuration();
    const int scrolled = scrollValue(*scale);
    const QPoint fadeIn(scale->timeConvertVisiblePos(start + audio->getFadeInTime(false)) -
                            scrolled,
                        area.top() + 1);
    const QPoint fadeOut(scale->timeConvertVisiblePos(end - audio->getFadeOutTime(false)) -
                             scrolled,
                         area.top() + 1);

    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setClipRect(area, Qt::IntersectClip);
    if (!audio->getAudioMute()) {
        const bool fill = m_attribute.fadeFill;
        const QPoint inCorner = fill ? QPoint(fadeIn.x(), area.bottom()) : area.topLeft();
        const QPoint outCorner = fill ? QPoint(fadeOut.x(), area.bottom()) : area.topRight();
        const QColor color = palette().color(QPalette::Active, QPalette::Mid);
        painter->fillPath(triangle(area.bottomLeft(), fadeIn, inCorner), color);
        painter->fillPath(triangle(area.bottomRight(), fadeOut, outCorner), color);
        if (fill && fadeIn.x() < fadeOut.x())
            painter->fillRect(QRect(fadeIn, QSize(std::min(fadeOut.x() - fadeIn.x(), area.width()),
                                                  area.height())),
                              color);
    }
    if (audio->getFadeShow()) {
        drawFadeHandle(*painter, fadeIn, block, true);
        drawFadeHandle(*painter, fadeOut, block, false);
    }
    painter->restore();
}

void QTLAudioDelegate::drawFadeHandle(QPainter &painter, const QPoint &point,
                                      QMediaBlockChunk *block, bool fadeIn) const
{
    if (m_fadeButton) {
        const QSize size = m_fadeButton->size();
        const QRect place(QPoint(point.x() - size.width() / 2, point.y()), size);
        QBaseImageDraw::drawImage(painter, place, QRect(QPoint(0, 0), size),
                                  createIconImg(block, fadeIn));
        return;
    }
    painter.setPen(palette().color(QPalette::Active, QPalette::Shadow));
    painter.setBrush(palette().color(QPalette::Active, QPalette::Button));
    painter.drawPath(btnPath(point));
}

QPainterPath QTLAudioDelegate::btnPath(const QPoint &point) const
{
    const int left = point.x() - kHandleHalf;
    const int right = point.x() + kHandleHalf;
    QPainterPath path(QPoint(left, point.y()));
    path.lineTo(right, point.y());
    path.lineTo(right, point.y() + kHandleSide);
    path.lineTo(point.x(), point.y() + m_attribute.fadeHandleHeight);
    path.lineTo(left, point.y() + kHandleSide);
    path.closeSubpath();
    return path;
}

QImage QTLAudioDelegate::createIconImg(QMediaBlockChunk *, bool) const
{
    if (!m_fadeButton)
        return {};
    QImage image(m_fadeButton->size() * 2, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    m_fadeButton->paintInCell(&painter, image.rect(), false, true, QPoint(-1, -1));
    return image;
}

bool QTLAudioDelegate::drawAudioData(QPainter *painter, const QRect &blockRect,
                                     QMediaBlockChunk *block)
{
    const QTLAudioController *audio = m_drawEnable ? audioOf(block) : nullptr;
    QBaseAudioRefreshObject *levels = audio ? audio->getMediaRefreshObject() : nullptr;
    const QTimelinePrivate *scale = TimelineInfo();
    if (!levels || !scale)
        return false;

    // Only the pixels in the view are asked for.
    const QScrollBar *scrollBar = scale->getViewHScorllBar();
    const int viewWidth = scrollBar ? scrollBar->pageStep() : blockRect.right() + 1;
    const int skipped = std::max(0, -blockRect.left());
    const int cut = std::max(0, blockRect.right() - viewWidth);
    QRect area = blockRect.adjusted(skipped, 0, -cut, 0);
    if (area.width() <= 0)
        return true;
    if (block->getHaveVideoEnable())
        area.setTop(blockRect.bottom() + 1 - int(m_attribute.heightRatio * blockRect.height()));

    const int wanted = area.width() - 1;
    levels->prepareAudioData(block->getPlayTrimStartTime() + scale->PosConvertTime(skipped),
                             cut == 0 ? block->getPlayDuration() : scale->PosConvertTime(wanted),
                             wanted, scale->PosConvertTime(1));
    if (block->getHaveVideoEnable())
        painter->fillRect(area, palette().color(QPalette::Active, QPalette::Window));

    const FadedVolume volume(*audio, *scale, block->getPlayDuration());
    int count = 0;
    const float *values = levels->audioData(count);
    QPainterPath path(area.bottomLeft());
    for (int i = 0; i < count; ++i) {
        // The normal volume is one half: there a level is drawn at its own height.
        double level = 2.0 * values[i] * volume.at(skipped + i);
        if (level > kFullLevel)
            level = 1.0;
        path.lineTo(area.left() + i, area.bottom() + 1 - int(area.height() * level));
    }
    path.lineTo(area.left() + count, area.bottom() + 1);
    path.closeSubpath();

    const QColor color = palette().color(QPalette::Active, QPalette::Link);
    painter->save();
    painter->setPen(color);
    painter->setBrush(color);
    painter->drawPath(path);
    painter->restore();
    return true;
}
