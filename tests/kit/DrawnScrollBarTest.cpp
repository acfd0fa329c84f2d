#include "ActiveWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include "QVXScrollBar.h"
#include "QVXScrollBarStyle.h"

#include <QTest>

/// The drawn scroll bar in the application's look.
class DrawnScrollBarTest : public QObject
{
    Q_OBJECT

private slots:
    void thickness()
    {
        QCOMPARE(QVXScrollBar(Qt::Vertical).width(), 10);
        QCOMPARE(QVXScrollBar(Qt::Horizontal).height(), 10);
        QCOMPARE(QVXScrollBar().sizeHint().width(), 11);
        QVXScrollBar turned(Qt::Vertical);
        turned.setOrientation(Qt::Horizontal);
        turned.resize(200, 50);
        QCOMPARE(turned.size(), QSize(200, 10));
    }

    void mouseMovesTheHandle_data()
    {
        QTest::addColumn<Qt::Orientation>("orientation");
        QTest::newRow("vertical") << Qt::Vertical;
        QTest::newRow("horizontal") << Qt::Horizontal;
    }
    void mouseMovesTheHandle()
    {
        QFETCH(Qt::Orientation, orientation);
        QVXScrollBar bar(orientation);
        useProjectLook(&bar);
        const auto at = [&](int along) {
            return orientation == Qt::Vertical ? QPoint(5, along) : QPoint(along, 5);
        };
        bar.resize(200, 200);
        bar.setRange(0, 300);
        bar.setPageStep(100);  // the handle takes a quarter
        show(&bar);
        QCOMPARE(color(bar, at(25)), kHandle);
        QCOMPARE(color(bar, at(55)), QColor(Qt::white));
        QCOMPARE(color(bar, at(199)), QColor(Qt::white));

        RealInput::moveTo(&bar, at(10));
        RealInput::press();
        RealInput::moveTo(&bar, at(60));
        QTRY_COMPARE(bar.value(), 100);
        RealInput::moveTo(&bar, at(199));
        QTRY_COMPARE(bar.value(), 300);
        RealInput::release();
        QCOMPARE(color(bar, at(175)), kHandle);
        RealInput::click(&bar, at(20));  // beside the handle: one page
        QTRY_COMPARE(bar.value(), 200);
    }

    void emptyRangeShowsNoHandle()
    {
        QVXScrollBar bar(Qt::Vertical);
        useProjectLook(&bar);
        bar.resize(10, 100);
        bar.setRange(0, 0);
        show(&bar);
        const QImage image = bar.grab().toImage();
        for (int y = 0; y < image.height(); ++y)
            QCOMPARE(image.pixelColor(5, y), QColor(Qt::white));
    }

    // Away from the mouse only the handle shows, and an inset that leaves nothing of it is ignored.
    void thinLook_data()
    {
        QTest::addColumn<int>("inset");
        QTest::addColumn<int>("width");
        QTest::newRow("whole") << 0 << 10;
        QTest::newRow("narrowed") << 2 << 6;
        QTest::newRow("too much") << 6 << 10;
    }
    void thinLook()
    {
        QFETCH(int, inset);
        QVXScrollBar bar(Qt::Vertical);
        QVXScrollBarStyleAttribute attribute;
        attribute.handleInset = inset;
        attribute.handleColor = kHandle;
        bar.setStyleAttribute(attribute);
        bar.resize(10, 100);
        bar.setRange(0, 10);
        show(&bar);
        const QImage image = bar.grab().toImage();
        int width = 0;
        for (int x = 0; x < 10; ++x)
            width += image.pixelColor(x, 20) == kHandle;
        QTEST(width, "width");
        QCOMPARE(image.pixelColor(5, 95), attribute.grooveColor);
    }

    void arrowImages()
    {
        const QVXScrollBarStyle style(nullptr);
        const QPoint bases[] = {{13, 10}, {6, 10}, {10, 6}, {10, 13}};  // where each is widest
        const QPoint tips[] = {{1, 10}, {18, 10}, {10, 18}, {10, 1}};   // beyond its point
        for (int i = 0; i < 4; ++i) {
            const QImage image =
                style.createImage({20, 20}, QVXScrollBarStyle::arrowDirection(i), Qt::red, i == 0);
            QCOMPARE(image.pixelColor(bases[i]), QColor(Qt::red));
            QCOMPARE(image.pixelColor(tips[i]).alpha(), 0);
            QCOMPARE(image.pixelColor(0, 19).alpha() > 0, i == 0);  // the frame
        }
    }

private:
    static void useProjectLook(QVXScrollBar *bar)
    {
        QVXScrollBarStyleAttribute attribute;
        attribute.grooveColor = attribute.expandedGrooveColor = attribute.lineButtonColor =
            Qt::white;
        attribute.handleColor = attribute.handlePressedColor = attribute.handleHoverColor = kHandle;
        attribute.alwaysExpanded = true;
        attribute.handleInset = 2;
        bar->setStyleAttribute(attribute);
    }
    static void show(QWidget *widget)
    {
        RealInput::moveTo(widget, {900, 900});
        QVERIFY(showActive(widget));
    }
    static QColor color(QWidget &widget, const QPoint &position)
    {
        return widget.grab().toImage().pixelColor(position);
    }

    inline static const QColor kHandle{204, 204, 204};
};

static const RegisterTest<DrawnScrollBarTest> s_registered;
#include "DrawnScrollBarTest.moc"
