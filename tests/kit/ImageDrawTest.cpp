#include "RegisterTest.h"

#include "QBaseImageDraw.h"

#include <QPainter>
#include <QTest>

/// Pictures at double density, as they arrive on the screen.
class ImageDrawTest : public QObject
{
    Q_OBJECT

private slots:
    void nineGridKeepsFrameAndCorners_data()
    {
        QTest::addColumn<QSize>("size");
        QTest::newRow("wider than the picture") << QSize(80, 25);
        QTest::newRow("lower than the picture") << QSize(51, 22);
        QTest::newRow("much larger") << QSize(400, 300);
    }
    void nineGridKeepsFrameAndCorners()
    {
        QFETCH(QSize, size);
        const QImage picture = framedPicture(60, 48);
        QImage screen = blankScreen(size);
        QPainter painter(&screen);
        painter.setPen(Qt::green);
        QBaseImageDraw::drawBtnImageBg(painter, QRect(QPoint(), size), picture, true);
        QVERIFY(!painter.testRenderHint(QPainter::SmoothPixmapTransform));
        QCOMPARE(painter.pen().color(), QColor(Qt::green));
        painter.end();
        screen.setDevicePixelRatio(1);

        const int w = screen.width();
        const int h = screen.height();
        const QRgb frame = qRgb(255, 0, 0);
        const QRgb body = qRgb(255, 255, 255);
        for (int x = 0; x < w; ++x) {
            for (int y : {0, 1, h - 2, h - 1})
                QCOMPARE(screen.pixel(x, y), frame);
        }
        for (int x = 2; x < w - 2; ++x) {
            for (int y : {2, h - 3}) {
                const bool mark = (x < 6 && y < 6);
                QCOMPARE(screen.pixel(x, y), mark ? qRgb(0, 0, 255) : body);
            }
        }
        for (int y = 0; y < h; ++y) {
            for (int x : {0, 1, w - 2, w - 1})
                QCOMPARE(screen.pixel(x, y), frame);
        }
        const int corner = 2 * (std::min(24, size.height()) / 3);
        QCOMPARE(screen.copy(0, 0, corner, corner), picture.copy(0, 0, corner, corner));
    }

    void gridCornersMayBeLargerThanTheRectangle()
    {
        QImage screen = blankScreen({10, 10});
        QPainter painter(&screen);
        const rectSize corner{58, 58};
        QBaseImageDraw::drawGridImage(painter, {0, 0, 10, 10}, framedPicture(280, 280), corner,
                                      corner, corner, corner);
        painter.end();
        QCOMPARE(screen.pixel(0, 0), qRgb(255, 0, 0));
        QCOMPARE(screen.pixel(19, 19), qRgb(255, 0, 0));
        QCOMPARE(screen.pixel(10, 10), qRgb(255, 255, 255));
    }

    void sourceIsGivenInLogicalPixels()
    {
        QImage strip(16, 4, QImage::Format_ARGB32);
        const QRgb colours[] = {qRgb(255, 0, 0), qRgb(0, 255, 0), qRgb(0, 0, 255), qRgb(9, 9, 9)};
        for (int x = 0; x < strip.width(); ++x) {
            for (int y = 0; y < strip.height(); ++y)
                strip.setPixel(x, y, colours[x / 4]);
        }
        for (int cell = 0; cell < 4; ++cell) {
            QImage screen(2, 2, QImage::Format_ARGB32);
            QPainter painter(&screen);
            QBaseImageDraw::drawImage(painter, {0, 0, 1, 2}, {2 * cell, 0, 2, 2}, strip);
            QBaseImageDraw::drawPixmap(painter, {1, 0, 1, 2}, {2 * cell, 0, 2, 2},
                                       QPixmap::fromImage(strip));
            painter.end();
            QCOMPARE(screen.pixel(0, 0), colours[cell]);
            QCOMPARE(screen.pixel(1, 1), colours[cell]);
            const QImage cut = QBaseImageDraw::cellImage(strip, cell);
            QCOMPARE(cut.size(), QSize(4, 4));
            QCOMPARE(cut.pixel(0, 0), colours[cell]);
            QCOMPARE(cut.pixel(3, 3), colours[cell]);
        }
    }

    void roundedPathLimitsItsRadius()
    {
        const QRectF rect(10, 20, 30, 15.5);
        const QPainterPath path = QBaseImageDraw::GetRoundedRectanglePath(rect, 100);
        QCOMPARE(path.boundingRect(), rect);
        // Half the whole part of the smaller side: the straight part of the top begins at 17.
        QCOMPARE(QPointF(path.elementAt(0)), QPointF(17, 20));
        QVERIFY(!path.contains(QPointF(10.5, 20.5)));
        QVERIFY(QBaseImageDraw::GetRoundedRectanglePath(rect, 0).contains(QPointF(10.1, 20.1)));
    }

private:
    /// White with a red frame of two pixels and a blue mark inside the left top corner.
    static QImage framedPicture(int width, int height)
    {
        QImage picture(width, height, QImage::Format_ARGB32);
        picture.fill(Qt::red);
        QPainter painter(&picture);
        painter.fillRect(2, 2, width - 4, height - 4, Qt::white);
        painter.fillRect(2, 2, 4, 4, Qt::blue);
        return picture;
    }
    static QImage blankScreen(const QSize &size)
    {
        QImage screen(size * 2, QImage::Format_ARGB32);
        screen.setDevicePixelRatio(2);
        screen.fill(Qt::black);
        return screen;
    }
};

static const RegisterTest<ImageDrawTest> s_registered;

#include "ImageDrawTest.moc"
