#include "QTimeSignInfo.h"

#include "QTimelinePrivate.h"

#include <QFontMetrics>
#include <QPainter>
#include <QPolygon>

namespace {

constexpr int kTipTitlePx = 300;
constexpr int kTipNoteLines = 4;

}  // namespace

QTimeSignInfo QTimeSignInfo::unselected() const
{
    QTimeSignInfo copy = *this;
    copy.selected = false;
    return copy;
}

bool QTimeSignInfo::operator==(const QTimeSignInfo &other) const
{
    return time == other.time && title == other.title && note == other.note;
}

QString QTimeSignInfo::tipText(const QFont &font) const
{
    QString text = QTimelinePrivate::timeConvertSting(time);
    if (!title.isEmpty())
        text.prepend(QFontMetrics(font).elidedText(title, Qt::ElideRight, kTipTitlePx) +
                     QLatin1Char('\n'));
    if (!note.isEmpty())
        text += QLatin1Char('\n') +
                QTimelinePrivate::cutStringLine(QTimelinePrivate::splitStringline(note, font),
                                                kTipNoteLines);
    return text;
}

QImage QTimeSignInfo::signBtnImage()
{
    constexpr int kStates = 4;
    constexpr int kWidth = 24;
    constexpr int kHeight = 28;
    const QPolygon tag(QVector<QPoint>{{1, 1}, {22, 1}, {22, 14}, {12, 26}, {1, 14}});

    QImage image(kStates * kWidth, kHeight, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(QColor(0, 127, 227));
    painter.translate(1, 1);
    for (int state = 0; state < kStates; ++state) {
        const QColor outline = state == 0 ? QColor(255, 0, 0, 1) : QColor(23, 239, 238);
        painter.setPen(QPen(outline, 2, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
        painter.drawPolygon(tag);
        painter.translate(kWidth, 0);
    }
    return image;
}
