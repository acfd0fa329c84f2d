#include "EditedTimeline.h"
#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackBlockDelegate.h"
#include "QTrackDelegate.h"
#include "QTrackItemChunk.h"
#include "QTrackOptionItem.h"
#include "QTrackView.h"
#include "RegisterTest.h"
#include "RoundFrame.h"

#include <QPainter>
#include <QScrollBar>
#include <QStyleOptionViewItem>
#include <QTest>

#include <algorithm>
#include <cstdlib>
#include <random>

namespace {

constexpr int kWidth = 600;
constexpr int kHeight = 60;

/// Paints everything and keeps nothing: each frame is made for its block.
class PlainBlockPainter : public QTrackBlockDelegate
{
public:
    using QTrackBlockDelegate::QTrackBlockDelegate;

    bool isOpaque(QMediaBlockChunk *) const override { return false; }

protected:
    void drawFrame(QPainter *painter, const QRect &rect, const QTrackOptionItem &item,
                   QMediaBlockChunk *block) override
    {
        const int width = block->GetCheck() == 2 ? item.frameSelectWidth : item.frameWidth;
        painter->drawImage(rect,
                           QTrackOptionItem::createImage(
                               QRect(QPoint(0, 0), rect.size()),
                               RoundFrame::radiusFor(item.frameRoundWidth, rect.width()), width,
                               blockFrameColor(block), item.rowColor, Qt::transparent, false));
    }
};

/// One row, at double density.
QImage paintRow(EditedTimeline &edited, int sourceRow)
{
    QTrackDelegate painter(nullptr);
    painter.setTimelineWgt(&edited.timeline);
    edited.timeline.TimelineInfo()->getViewHScorllBar()->setPageStep(kWidth);
    QImage image(2 * kWidth, 2 * kHeight, QImage::Format_RGB32);
    image.setDevicePixelRatio(2);
    QStyleOptionViewItem option;
    option.rect = QRect(0, 0, kWidth, kHeight);
    QPainter imagePainter(&image);
    painter.paint(&imagePainter, option,
                  edited.timeline.indexForRow(edited.timeline.indexOf(edited.track(sourceRow))));
    return image;
}

QColor mixed(const QColor &below, const QColor &above)
{
    const auto mix = [&](int a, int b) {
        return qRound(a + (b - a) * above.alphaF());
    };
    return {mix(below.red(), above.red()), mix(below.green(), above.green()),
            mix(below.blue(), above.blue())};
}

bool isNear(const QColor &a, const QColor &b)
{
    return qAbs(a.red() - b.red()) <= 1 && qAbs(a.green() - b.green()) <= 1 &&
           qAbs(a.blue() - b.blue()) <= 1;
}

/// Of any colour of a pixel.
int largestDifference(const QImage &a, const QImage &b)
{
    int difference = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int i = 0; i < a.bytesPerLine(); ++i)
            difference =
                std::max(difference, std::abs(a.constScanLine(y)[i] - b.constScanLine(y)[i]));
    }
    return difference;
}

}  // namespace

class RowPaintingTest : public QObject
{
    Q_OBJECT

private slots:
    void colors();
    void shadesOfHiddenAndLockedTracks();
    void titlesTakeOneLine();
    void draggedBlocksLeaveAShade();
    void partsEqualTheWhole_data();
    void partsEqualTheWhole();
    void narrowFrames_data();
    void narrowFrames();
};

void RowPaintingTest::colors()
{
    EditedTimeline edited;
    edited.addTrack();
    edited.timeline.TimelineInfo()->setSecondPixelLen(50);
    edited.addLine(1, 1, 2, QString());
    QMediaBlockChunk *selected = edited.addLine(1, 4, 2, QString());
    edited.select({selected});
    const QImage image = paintRow(edited, 1);

    const QColor row = edited.track(1)->GetID() % 2 == 0 ? QColor(38, 36, 41) : QColor(44, 41, 48);
    const QColor nextRow = row == QColor(38, 36, 41) ? QColor(44, 41, 48) : QColor(38, 36, 41);
    QCOMPARE(image.pixelColor(2 * 20, 60), row);
    QCOMPARE(paintRow(edited, 2).pixelColor(2 * 20, 60), nextRow);
    QCOMPARE(image.pixelColor(2 * 20, 2 * kHeight - 1), QColor(31, 36, 42));
    QCOMPARE(image.pixelColor(2 * 100, 60), QColor(42, 49, 55));
    QCOMPARE(image.pixelColor(2 * 50, 60), QColor(53, 60, 65));
    QCOMPARE(image.pixelColor(2 * 250, 60), QColor(42, 49, 55));
    QCOMPARE(image.pixelColor(2 * 200, 60), QColor(255, 200, 46));
    QCOMPARE(image.pixelColor(2 * 300 - 1, 60), QColor(255, 200, 46));
    QCOMPARE(image.pixelColor(2 * 250, 0), QColor(255, 200, 46));
    QCOMPARE(image.pixelColor(2 * 250, 2 * kHeight - 3), QColor(255, 200, 46));
    QCOMPARE(image.pixelColor(2 * 200, 0), row);  // outside of the rounding
}

void RowPaintingTest::shadesOfHiddenAndLockedTracks()
{
    EditedTimeline edited;
    edited.timeline.TimelineInfo()->setSecondPixelLen(50);
    edited.addLine(1, 1, 2, QString());
    edited.track(1)->setTrackVisible(false);
    const QColor hidden = mixed(QColor(42, 49, 55), QColor(0, 0, 0, 120));
    QVERIFY(isNear(paintRow(edited, 1).pixelColor(200, 60), hidden));

    // A hatch lies on the shade of locked tracks.
    edited.track(1)->setTrackVisible(true);
    edited.track(1)->setTrackLocked(true);
    const QColor locked = mixed(QColor(42, 49, 55), QColor(255, 255, 255, 20));
    const QColor hatch = mixed(locked, QColor(255, 255, 255, 10));
    const QImage image = paintRow(edited, 1);
    int shaded = 0;
    int hatched = 0;
    for (int x = 150; x < 250; ++x) {
        const QColor color = image.pixelColor(x, 60);
        shaded += isNear(color, locked);
        hatched += isNear(color, hatch);
    }
    QCOMPARE(shaded + hatched, 100);
    QVERIFY(shaded > hatched && hatched > 5);
}

void RowPaintingTest::titlesTakeOneLine()
{
    EditedTimeline edited;
    edited.timeline.TimelineInfo()->setSecondPixelLen(50);
    QMediaBlockChunk *block = edited.addLine(1, 1, 6, "One\nTwo\r\nThree");
    const QImage broken = paintRow(edited, 1);
    block->setBlockName("One Two Three");
    QCOMPARE(paintRow(edited, 1), broken);
    block->setBlockName("");
    QVERIFY(paintRow(edited, 1) != broken);
}

void RowPaintingTest::draggedBlocksLeaveAShade()
{
    EditedTimeline edited;
    edited.timeline.TimelineInfo()->setSecondPixelLen(50);
    QMediaBlockChunk *block = edited.addLine(1, 1, 2, QString());
    QMediaBlockChunk *copy = edited.addLine(1, 2, 2, QString());
    copy->setRealBodyChunk(block);
    block->setFakeBodyChunk(copy);
    const QImage image = paintRow(edited, 1);
    copy->setRealBodyChunk(nullptr);
    block->setFakeBodyChunk(nullptr);

    const QColor shaded = mixed(QColor(42, 49, 55), QColor(0, 0, 0, 100));
    QVERIFY(isNear(image.pixelColor(2 * 75, 60), shaded));
    // The copy lies above the block it comes from.
    QVERIFY(isNear(image.pixelColor(2 * 125, 60), mixed(shaded, QColor(0, 0, 255, 10))));
    QCOMPARE(image.pixelColor(2 * 100, 60), QColor(53, 60, 65));
}

void RowPaintingTest::partsEqualTheWhole_data()
{
    QTest::addColumn<double>("secondPixels");
    QTest::newRow("all lines in the view") << 0.9;
    QTest::newRow("some lines") << 12.0;
    QTest::newRow("one line is wider than the view") << 2000.0;
}

void RowPaintingTest::partsEqualTheWhole()
{
    QFETCH(double, secondPixels);
    EditedTimeline edited;
    edited.addTrack();
    edited.addTrack();
    std::mt19937 random(7);
    const auto upTo = [&random](int limit) {
        return int(random() % unsigned(limit));
    };
    std::vector<QMediaBlockChunk *> some;
    for (int i = 0; i < 600; ++i) {
        const int row = 1 + i % 3;
        QMediaBlockChunk *block =
            edited.addLine(row, 2 * (i / 3) + 0.1 * upTo(5), 0.1 + 0.1 * upTo(20),
                           QString("Line %1\nof many").arg(i));
        if (upTo(4) == 0)
            some.push_back(block);
    }
    edited.select(some);
    edited.track(3)->setTrackVisible(false);
    edited.timeline.resize(700, 300);
    edited.timeline.show();
    QVERIFY(QTest::qWaitForWindowExposed(&edited.timeline));
    edited.timeline.TimelineInfo()->setSecondPixelLen(secondPixels);
    QTrackView *view = edited.timeline.trackViewView();
    view->timeScaleChange();
    view->viewHScrollBar()->setValue(100);

    QWidget *rows = view->viewport();
    const auto paint = [rows](QImage &image, const QRegion &region) {
        QPainter painter(&image);
        rows->render(&painter, region.boundingRect().topLeft(), region, {});
    };
    QImage parts(rows->size(), QImage::Format_RGB32);
    parts.fill(Qt::magenta);
    paint(parts, rows->rect());
    // Strips as wide as a line of the overlay, then any two rectangles at once.
    for (int x = 0; x < rows->width(); x += 3)
        paint(parts, QRect(x, 0, 3, rows->height()));
    for (int i = 0; i < 50; ++i) {
        const QRect a(upTo(rows->width()), upTo(rows->height()), 1 + upTo(50), 1 + upTo(50));
        const QRect b(upTo(rows->width()), upTo(rows->height()), 1 + upTo(50), 1 + upTo(50));
        paint(parts, (QRegion(a) + b) & rows->rect());
    }

    QImage whole(rows->size(), QImage::Format_RGB32);
    paint(whole, rows->rect());
    QCOMPARE(parts, whole);

    view->trackDelegate()->setTrackBlockDelegate(new PlainBlockPainter(nullptr));
    QImage plain(rows->size(), QImage::Format_RGB32);
    paint(plain, rows->rect());
    // Curves are rounded a little differently in a larger picture.
    QVERIFY(largestDifference(whole, plain) <= 2);
}

void RowPaintingTest::narrowFrames_data()
{
    QTest::addColumn<int>("radius");
    QTest::addColumn<int>("width");
    QTest::addColumn<int>("result");
    QTest::newRow("wide enough") << 4 << 10 << 4;
    QTest::newRow("narrow") << 4 << 5 << 3;
    QTest::newRow("narrow, small radius") << 1 << 5 << 3;
    QTest::newRow("narrower than the radius") << 6 << 4 << 3;
    QTest::newRow("not rounded") << 0 << 4 << 0;
}

void RowPaintingTest::narrowFrames()
{
    QFETCH(int, radius);
    QFETCH(int, width);
    QTEST(RoundFrame::radiusFor(radius, width), "result");
}

static const RegisterTest<RowPaintingTest> s_registered;

#include "RowPaintingTest.moc"
