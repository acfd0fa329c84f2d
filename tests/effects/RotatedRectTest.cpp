#include "CWatermarkMotioner.h"
#include "QRotatedRectF.h"
#include "RegisterTest.h"

#include <QPolygonF>
#include <QRandomGenerator>
#include <QTest>

namespace {

QPolygonF polygonOf(const QRotatedRectF &rect)
{
    return QVector<QPointF>(rect.GetVertex(), rect.GetVertex() + 4);
}

template <class Points>
double areaOf(const Points &points)
{
    double twice = 0;
    for (int i = 0, count = int(points.size()); i < count; ++i) {
        const QPointF &a = points[i];
        const QPointF &b = points[(i + 1) % count];
        twice += a.x() * b.y() - b.x() * a.y();
    }
    return std::abs(twice) / 2;
}

}  // namespace

/// Turned rectangles, their overlap and the boxes around them.
class RotatedRectTest : public QObject
{
    Q_OBJECT

private slots:
    void turnsItsCorners();
    void overlapsLikeQtsPolygons();
    void overlapsItselfWholly();
    void overlapsAlongSharedEdges();
    void motionerHandsOutTheOverlapOfAnExit();
    void findsTheBoxAroundATurnedRectangle();
};

void RotatedRectTest::turnsItsCorners()
{
    QRotatedRectF rect(QRectF(0, 0, 10, 10), 90);
    const QPolygonF turned({{10.5, 0.5}, {10.5, 10.5}, {0.5, 10.5}, {0.5, 0.5}});
    for (int i = 0; i < 4; ++i)
        QVERIFY((rect.GetVertex()[i] - turned[i]).manhattanLength() < 1e-8);
    for (const int angle : {0, 180, 360, 720, -90, -30}) {
        rect.SetAngle(angle);
        QCOMPARE(polygonOf(rect), QPolygonF({{0, 0}, {10, 0}, {10, 10}, {0, 10}}));
    }
}

void RotatedRectTest::overlapsLikeQtsPolygons()
{
    QRandomGenerator random(5);
    const auto anyRect = [&random] {
        const QPointF corner(random.bounded(400.0), random.bounded(400.0));
        const double width = random.bounded(400.0);
        const double height = random.bounded(400.0);
        return QRotatedRectF(corner.x(), corner.y(), width, height, random.bounded(360));
    };
    for (int round = 0; round < 10'000; ++round) {
        const QRotatedRectF a = anyRect();
        const QRotatedRectF b = anyRect();
        const double expected = areaOf(polygonOf(a).intersected(polygonOf(b)));
        QVERIFY2(std::abs(areaOf(a.Intersection(b)) - expected) < 2, QByteArray::number(round));
    }
}

// The usual case: the next watermark stands where this one does.
void RotatedRectTest::overlapsItselfWholly()
{
    const QRotatedRectF square(0, 0, 10, 10, 0);
    QCOMPARE(square.Intersection(square).size(), std::size_t(8));
    for (int angle = 0; angle < 360; ++angle) {
        const QRotatedRectF rect(192.3, 108.7, 640.1, 360.9, angle);
        QVERIFY2(std::abs(areaOf(rect.Intersection(rect)) - 640.1 * 360.9) < 2,
                 QByteArray::number(angle));
    }
}

// Two lines of text, tilted alike about one centre: as high as each other, but not as long.
void RotatedRectTest::overlapsAlongSharedEdges()
{
    for (int angle = 0; angle < 360; ++angle) {
        const QRotatedRectF longer(100, 300, 900, 80, angle);
        const QRotatedRectF shorter(350, 300, 400, 80, angle);
        for (const auto &corners : {longer.Intersection(shorter), shorter.Intersection(longer)})
            QVERIFY2(std::abs(areaOf(corners) - 400 * 80) < 2, QByteArray::number(angle));
    }
}

void RotatedRectTest::motionerHandsOutTheOverlapOfAnExit()
{
    CWatermarkMotioner motioner(g_WMMotionerInfo[0].name);
    WM_MN::WMMotionerParam param;
    param.nextParam = &param.source;
    param.result.maskWidth = 101;
    param.result.maskHeight = 10;
    param.result.width = param.result.height = 0.5;
    param.source.left = param.source.top = 0.25;
    param.source.width = param.source.height = 1;
    motioner.ChangeWatermarkParam(param);

    int count = -1;
    double *xs = nullptr, *ys = nullptr;
    MaskBox box{-1, -1, -1, -1};
    motioner.GetIntersection(count, &xs, &ys, box.left, box.right, box.top, box.bottom);
    QVERIFY(count == 0 && !xs && !ys && box.left == -1 && box.bottom == -1);

    WM_MN::WMMotionVariable exit;
    exit.isEnter = 0;
    motioner.SetMotionVariable(exit);
    motioner.GetIntersection(count, &xs, &ys, box.left, box.right, box.top, box.bottom);
    const std::unique_ptr<double[]> ownedXs(xs), ownedYs(ys);
    QCOMPARE(std::vector(xs, xs + count), std::vector({25.25, 25.25, 50.5, 50.5}));
    QCOMPARE(std::vector(ys, ys + count), std::vector({5.0, 2.5, 2.5, 5.0}));
    QVERIFY(box.left == 25 && box.right == 50 && box.top == 2 && box.bottom == 5);
}

void RotatedRectTest::findsTheBoxAroundATurnedRectangle()
{
    const auto boxAt = [](int angle) {
        int x, y, w, h;
        CWatermarkMotioner::GetRotatedOutRect(0, 0, 11, 5, angle, x, y, w, h);
        return QRect(x, y, w, h);
    };
    QCOMPARE(boxAt(0), QRect(0, 0, 11, 5));
    QCOMPARE(boxAt(90), QRect(2, -2, 5, 10));

    QPoint point;
    CWatermarkMotioner::Rotate(&point.rx(), &point.ry(), 30, 20, 20, 20, M_PI / 3);
    QCOMPARE(point, QPoint(25, 29));
}

static const RegisterTest<RotatedRectTest> s_registered("asan");

#include "RotatedRectTest.moc"
