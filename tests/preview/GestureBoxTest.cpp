#include "QGestureEditWindow.h"
#include "QVXGOArithmeticClass.h"
#include "QVXGOGestureManager.h"
#include "QVXGOGestureWidget.h"
#include "RegisterTest.h"

#include <QMouseEvent>
#include <QPainter>
#include <QTest>

#include <cmath>
#include <random>

Q_DECLARE_METATYPE(QVXGOMoveState)

namespace {

constexpr QSize kSize(800, 600);
constexpr quint64 kId = 7;

QVXGOGestureSetting boxAt(const QRectF &pixels, int angle = 0)
{
    QVXGOGestureSetting box;
    box.m_rect = {pixels.x() / kSize.width(), pixels.y() / kSize.height(),
                  pixels.width() / kSize.width(), pixels.height() / kSize.height()};
    box.m_nAngle = angle;
    box.m_id = kId;
    return box;
}

/// A box of a subtitle line.
QVXGOGestureSetting textBoxAt(const QRectF &pixels)
{
    QVXGOGestureSetting box = boxAt(pixels);
    box.m_bSizeCheck = true;
    box.m_bCornerOnly = true;
    box.m_bRotateEnable = false;
    return box;
}

QList<QPointF> pointsOf(const QVXGOGestureSetting &box)
{
    return QVXGOGestureData::getPointListForAngle(&box, kSize, true);
}

/// One selected box with widget and manager, and the last edit of it.
class Board
{
public:
    explicit Board(const QVXGOGestureSetting &setting, bool snaps = false)
        : box(setting)
    {
        using Widget = QVXGOGestureWidget;
        using Manager = QVXGOGestureManager;
        widget.resize(kSize);
        manager.setResolution(kSize);
        manager.setMagnetEable(snaps);
        manager.setPaintDatas({QVXGOGestureData(box, kSize)});
        const auto listen = [this](auto signal, auto slot) {
            QObject::connect(&widget, signal, &manager, slot);
        };
        listen(&Widget::emitGesturePaintEvent, &Manager::GesturePaintEvent);
        listen(&Widget::emitGestureMouseMovePoint, &Manager::GestureMouseMovePoint);
        listen(&Widget::emitGestureMousePressPoint, &Manager::GestureMousePressPoint);
        listen(&Widget::emitGestureMouseRelease, &Manager::GestureMouseRelease);
        listen(&Widget::emitKeyPressEvent, &Manager::GestureKeyPressEvent);
        listen(&Widget::emitKeyReleaseEvent, &Manager::GestureKeyReleaseEvent);
        QObject::connect(&manager, &Manager::emitUpdateGestureData, &widget,
                         [this](const QVXGOGestureSetting &edited) { box = edited; });
        QObject::connect(&manager, &Manager::emitGestureOperateEnd, &widget, [this] { ++edits; });
    }

    void press(const QPointF &place) { mouse(QEvent::MouseButtonPress, place); }
    void moveTo(const QPointF &place, Qt::KeyboardModifiers modifiers = Qt::NoModifier)
    {
        mouse(QEvent::MouseMove, place, modifiers);
    }
    void release() { mouse(QEvent::MouseButtonRelease, {}); }

    QRectF pixels() const { return QVXGOGestureData(box, kSize).getOrignalRectF(kSize); }

    QString description() const
    {
        const QRectF rect = pixels();
        return QString("%1x%2 at %3, %4")
            .arg(rect.width())
            .arg(rect.height())
            .arg(rect.x())
            .arg(rect.y());
    }

    QVXGOGestureWidget widget;
    QVXGOGestureManager manager;
    QVXGOGestureSetting box;
    int edits = 0;

private:
    void mouse(QEvent::Type type, const QPointF &place, Qt::KeyboardModifiers modifiers = {})
    {
        QMouseEvent event(type, place, Qt::LeftButton, Qt::LeftButton, modifiers);
        QApplication::sendEvent(&widget, &event);
    }
};

bool isNear(const QRectF &a, const QRectF &b, double distance = 0.01)
{
    return std::abs(a.x() - b.x()) < distance && std::abs(a.y() - b.y()) < distance &&
           std::abs(a.width() - b.width()) < distance &&
           std::abs(a.height() - b.height()) < distance;
}

}  // namespace

/// Boxes on the picture by themselves: what lies under the mouse, moving, resizing, snapping.
class GestureBoxTest : public QObject
{
    Q_OBJECT

private slots:
    void zoneUnderTheMouse_data()
    {
        QTest::addColumn<QPoint>("mouse");
        QTest::addColumn<int>("angle");
        QTest::addColumn<QVXGOMoveState>("ofBox");
        QTest::addColumn<QVXGOMoveState>("ofText");
        // 100 x 50 around (250, 225)
        QTest::newRow("corner") << QPoint(203, 203) << 0 << MoveLeftTop << MoveLeftTop;
        QTest::newRow("left side of a handle")
            << QPoint(195, 200) << 0 << MoveLeftTop << MoveLeftTop;
        QTest::newRow("right side of a handle") << QPoint(305, 200) << 0 << MoveNone << MoveNone;
        QTest::newRow("edge") << QPoint(250, 247) << 0 << MoveBottom << MoveBody;
        QTest::newRow("beside the edge") << QPoint(197, 225) << 0 << MoveLeft << MoveNone;
        QTest::newRow("rotate handle") << QPoint(265, 225) << 0 << MoveRotate << MoveBody;
        QTest::newRow("body") << QPoint(230, 215) << 0 << MoveBody << MoveBody;
        QTest::newRow("outside") << QPoint(190, 225) << 0 << MoveNone << MoveNone;
        QTest::newRow("quarter turn") << QPoint(250, 274) << 90 << MoveRight << MoveBody;
        QTest::newRow("turned back") << QPoint(250, 274) << -90 << MoveLeft << MoveBody;
        QTest::newRow("many turns") << QPoint(275, 175) << 810 << MoveLeftTop << MoveLeftTop;
    }

    void zoneUnderTheMouse()
    {
        QFETCH(QPoint, mouse);
        QFETCH(int, angle);
        QVXGOGestureSetting box = boxAt({200, 200, 100, 50}, angle);
        const auto zone = [&] {
            return QVXGOGestureData(box, kSize).getMoveStateFromMouseMovePoint(mouse, kSize, false);
        };
        QTEST(zone(), "ofBox");
        box.m_bCornerOnly = true;
        box.m_bRotateEnable = false;
        QTEST(zone(), "ofText");
    }

    void resizing_data()
    {
        QTest::addColumn<QPoint>("handle");
        QTest::addColumn<QPoint>("way");
        QTest::addColumn<QRectF>("result");
        const QPoint leftTop(200, 200);
        QTest::newRow("in proportion") << leftTop << QPoint(10, 5) << QRectF(210, 205, 90, 45);
        QTest::newRow("larger side") << leftTop << QPoint(10, 20) << QRectF(210, 205, 90, 45);
        QTest::newRow("one axis") << leftTop << QPoint(10, 0) << QRectF(200, 200, 100, 50);
        QTest::newRow("outward") << QPoint(300, 250) << QPoint(50, 0) << QRectF(200, 200, 150, 75);
        QTest::newRow("edge") << QPoint(250, 200) << QPoint(9, -10) << QRectF(200, 190, 100, 60);
        QTest::newRow("edge through the other")
            << QPoint(200, 225) << QPoint(130, 0) << QRectF(300, 200, 30, 50);
        QTest::newRow("corner through the other")
            << leftTop << QPoint(150, 75) << QRectF(300, 250, 50, 25);
        QTest::newRow("to nothing")
            << QPoint(200, 225) << QPoint(100, 0) << QRectF(300, 200, 1, 50);
    }

    void resizing()
    {
        QFETCH(QPoint, handle);
        QFETCH(QPoint, way);
        QFETCH(QRectF, result);
        Board board(boxAt({200, 200, 100, 50}));
        board.press(handle);
        board.moveTo(handle + way / 2);  // every step starts from the press
        board.moveTo(handle + way);
        QVERIFY2(isNear(board.pixels(), result), qPrintable(board.description()));
        const bool isThrough = result.left() >= 300 && result.width() > 1;
        QCOMPARE(board.box.m_bMirror, isThrough && handle.y() == 225);
        QCOMPARE(board.box.m_bHalfTurn, isThrough && handle.y() != 225);
    }

    void aDragBeginsAfterFivePixels_data()
    {
        QTest::addColumn<QPointF>("handle");
        for (const QPointF &handle : {QPointF(230, 215), QPointF(200, 200), QPointF(265, 225)})
            QTest::addRow("%g %g", handle.x(), handle.y()) << handle;
    }

    /// On a screen of 200 % the mouse also stops half way.
    void aDragBeginsAfterFivePixels()
    {
        QFETCH(QPointF, handle);
        const QRectF before(200, 200, 100, 50);
        Board board(boxAt(before));
        board.press(handle);
        for (const QPointF &way : {QPointF(1, 0), QPointF(-4.5, 4.5), QPointF(0, -4.5)})
            board.moveTo(handle + way);
        board.release();
        QCOMPARE(board.edits, 0);
        QVERIFY(isNear(board.pixels(), before));

        for (const QPointF &way : {QPointF(0, 5), QPointF(-5, 0)}) {
            board.press(handle);
            board.moveTo(handle + way);
            // From then on every pixel counts, also on the way back.
            board.moveTo(handle + way / 5);
            board.moveTo(handle);
            QVERIFY(isNear(board.pixels(), before));
            board.release();
        }
        QCOMPARE(board.edits, 2);
    }

    void aSlipChangesNothing_data()
    {
        QTest::addColumn<QPoint>("way");
        QTest::addColumn<QPointF>("moved");  // none: the drag does not begin
        QTest::addColumn<Qt::KeyboardModifiers>("keys");
        const Qt::KeyboardModifiers none;
        const Qt::KeyboardModifiers free = Qt::ControlModifier;
        QTest::newRow("along the line") << QPoint(9, 0) << QPointF() << none;
        QTest::newRow("and a little across") << QPoint(-8, 4) << QPointF() << none;
        QTest::newRow("out of its reach") << QPoint(12, 0) << QPointF(12, 0) << none;
        QTest::newRow("across") << QPoint(2, -5) << QPointF(-0.5, -5) << none;
        QTest::newRow("fine") << QPoint(5, 0) << QPointF(5, 0) << free;
        QTest::newRow("fine and across") << QPoint(-1, 5) << QPointF(-1, 5) << free;
    }

    /// Of a text in the middle, which stands at whole pixels and so beside the line that attracts
    /// it.
    void aSlipChangesNothing()
    {
        QFETCH(QPoint, way);
        QFETCH(QPointF, moved);
        QFETCH(Qt::KeyboardModifiers, keys);
        const QRectF before(350, 500, 101, 40);
        Board board(textBoxAt(before), true);
        board.press({370, 510});
        board.moveTo(QPoint(370, 510) + way, keys);
        QVERIFY2(isNear(board.pixels(), before.translated(moved)), qPrintable(board.description()));
        board.release();
        QCOMPARE(board.edits, moved.isNull() ? 0 : 1);
    }

    /// Whatever is dragged how far: the opposite handle stays, with and without snapping, and the
    /// way back restores the box.
    void theOppositeHandleStays()
    {
        std::mt19937 random(1);
        const auto upTo = [&random](int least, int most) {
            return std::uniform_int_distribution<>(least, most)(random);
        };
        for (int round = 0; round < 2000; ++round) {
            const QRectF rect(upTo(100, 400), upTo(100, 300), upTo(40, 300), upTo(40, 250));
            const QVXGOGestureSetting before = boxAt(rect, upTo(-400, 400));
            const int handle = upTo(0, 7);
            const QPointF from = pointsOf(before)[handle];
            const QPointF anchor = pointsOf(before)[(handle + 4) % 8];
            Board board(before, round % 2 == 1);
            board.press(from);
            board.moveTo(from + QPoint(upTo(-200, 200), upTo(-200, 200)));

            double distance = 1000;
            for (const QPointF &point : pointsOf(board.box))
                distance = std::min(distance, QVXGOArithmeticClass::TwoPtDistance(point, anchor));
            const QString drag = QString("%1: handle %2 of %3x%4 turned by %5 ended %6 away")
                                     .arg(round)
                                     .arg(handle)
                                     .arg(rect.width())
                                     .arg(rect.height())
                                     .arg(before.m_nAngle)
                                     .arg(distance);
            QVERIFY2(distance < 1, qPrintable(drag));
            if (handle % 2 == 0) {
                const double ratio = board.pixels().width() / board.pixels().height();
                QVERIFY2(std::abs(ratio / rect.width() * rect.height() - 1) < 0.001,
                         qPrintable(drag));
            }
            board.manager.setMagnetEable(false);
            board.moveTo(from);
            QVERIFY2(isNear(board.pixels(), rect), qPrintable(drag));
        }
    }

    void fontFollowsTheBox()
    {
        Board board(textBoxAt({200, 200, 160, 60}));
        board.press({360, 260});
        board.moveTo({440, 290});
        QVERIFY(isNear(board.pixels(), {200, 200, 240, 90}));
        QVERIFY(std::abs(board.box.m_dScaleX - 150) < 1e-6);
        QVERIFY(std::abs(board.box.m_dScaleY - 150) < 1e-6);
        board.release();
        QCOMPARE(board.edits, 1);
        // A key goes on from there.
        QTest::keyClick(&board.widget, Qt::Key_Left);
        QVERIFY(isNear(board.pixels(), {199, 200, 240, 90}));
        QVERIFY(std::abs(board.box.m_dScaleX - 150) < 1e-6);
        QCOMPARE(board.edits, 2);
    }

    void snapping_data()
    {
        QTest::addColumn<QRectF>("before");
        QTest::addColumn<QPoint>("way");
        QTest::addColumn<QPointF>("place");
        QTest::newRow("9.9 from the edge")
            << QRectF(49.9, 200, 100, 50) << QPoint(-40, 0) << QPointF(0, 200);
        QTest::newRow("10 from the edge")
            << QRectF(50, 200, 100, 50) << QPoint(-40, 0) << QPointF(10, 200);
        QTest::newRow("centre of the picture")
            << QRectF(300, 200, 100, 50) << QPoint(44, 78) << QPointF(350, 275);
        QTest::newRow("nearest line of all")  // 2 from the left edge, 4 from the centre
            << QRectF(100, 200, 788, 50) << QPoint(-98, 0) << QPointF(0, 200);
        QTest::newRow("outside") << QRectF(300, 200, 100, 50) << QPoint(-395, 0)
                                 << QPointF(-100, 200);
    }

    void snapping()
    {
        QFETCH(QRectF, before);
        QFETCH(QPoint, way);
        QFETCH(QPointF, place);
        Board board(textBoxAt(before), true);
        const QPoint from = before.center().toPoint();
        board.press(from);
        board.moveTo(from + way);
        QVERIFY2(isNear(board.pixels(), {place, before.size()}), qPrintable(board.description()));
        // The Control key pauses it until it is released.
        board.moveTo(from + way, Qt::ControlModifier);
        const QRectF free = before.translated(way);
        QVERIFY(isNear(board.pixels(), free));
        board.moveTo(from + way);
        QVERIFY(isNear(board.pixels(), free));
        QTest::keyRelease(&board.widget, Qt::Key_Control, Qt::ControlModifier);
        board.moveTo(from + way);
        QVERIFY(isNear(board.pixels(), {place, before.size()}));
    }

    void otherBoxesAttract()
    {
        Board board(textBoxAt({200, 200, 100, 50}), true);
        QVXGOGestureSetting other = textBoxAt({305, 400, 80, 40});
        other.m_id = 8;
        const QList<QVXGOGestureData> all{{board.box, kSize}, {other, kSize}};
        connect(&board.manager, &QVXGOGestureManager::emitPressSaveAllGestureDatas, this,
                [&] { board.manager.setAllGestureDatas(all); });
        board.press({250, 225});
        board.moveTo({256, 225});
        QVERIFY(isNear(board.pixels(), {205, 200, 100, 50}));
        board.release();
        board.manager.setMagnetOtherGestureDatas(false);
        board.press({255, 225});
        board.moveTo({249, 225});
        QVERIFY(isNear(board.pixels(), {199, 200, 100, 50}));
    }

    void guideLines()
    {
        Board board(textBoxAt({300, 200, 100, 50}), true);
        const auto pixel = [&board](int x, int y) {
            return board.widget.grab().toImage().pixelColor(x, y).name();
        };
        const QString red = "#ff0000";
        const QString yellow = "#ffff00";
        board.press({350, 225});
        QVERIFY(pixel(400, 5) != red);
        board.moveTo({396, 230});
        for (const int y : {5, 100, 595})
            QCOMPARE(pixel(400, y), red);
        board.moveTo({746, 230});
        QCOMPARE(pixel(799, 5), yellow);
        QVERIFY(pixel(400, 5) != red);
        board.manager.setBProhibitOperation(true);
        QVERIFY(pixel(799, 5) != yellow);
        board.manager.setBProhibitOperation(false);
        board.release();
        QVERIFY(pixel(799, 5) != yellow);
    }

    void coveredBoxes()
    {
        Board board(textBoxAt({200, 200, 100, 50}));
        QVXGOGestureSetting above = textBoxAt({220, 205, 200, 60});
        above.m_id = 8;
        const QVXGOGestureData own(board.box, kSize);
        quint64 pressed = 0;
        connect(&board.manager, &QVXGOGestureManager::emitCurrentGestureDataChange, this,
                [&](const QVXGOGestureSetting &setting) { pressed = setting.m_id; });
        const auto pressAt = [&](const QPointF &place) {
            board.manager.setPaintDatas({own});
            board.press(place);
            board.release();
            return pressed;
        };
        board.manager.setGestureDatas({{above, kSize}, own});
        QCOMPARE(pressAt({240, 215}), 8ull);
        QCOMPARE(pressAt({250, 225}), kId);  // the centre handle of the selected one
        QCOMPARE(pressAt({300, 250}), kId);
        QCOMPARE(pressAt({600, 500}), 0ull);
        // A selected line that does not show now keeps its box.
        board.manager.setGestureDatas({{above, kSize}});
        QCOMPARE(pressAt({240, 215}), kId);
    }

    void coversThePicture_data()
    {
        QTest::addColumn<QSize>("video");
        QTest::addColumn<QRect>("place");
        QTest::newRow("wide") << QSize(1920, 1080) << QRect(0, 75, 800, 450);
        QTest::newRow("high") << QSize(1080, 1920) << QRect(231, 0, 337, 600);
        QTest::newRow("equal") << QSize(400, 300) << QRect(0, 0, 800, 600);
    }

    void coversThePicture()
    {
        QFETCH(QSize, video);
        QGestureEditWindow window;
        window.resize(kSize);
        window.setVideoElementSize(video.width(), video.height());
        QTEST(window.findChild<QVXGOGestureWidget *>()->geometry(), "place");
    }
};

static const RegisterTest<GestureBoxTest> s_registered("asan");

#include "GestureBoxTest.moc"
