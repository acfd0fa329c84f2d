#include "ActiveWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "WindowDrag.h"

#include "QDialogColseAnimation.h"
#include "QVXDialog.h"
#include "QVXMainWindow.h"
#include "QVXWidget.h"

#include <QElapsedTimer>
#include <QPainter>
#include <QPushButton>
#include <QScreen>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QWindow>

namespace {

class Dialog : public QVXDialog
{
public:
    using QVXDialog::QVXDialog;
    void resetControlLocation() override { ++placed; }
    int placed = 0;
};

/// Covered by a child to its edges, as the editor's window is.
template <class Base>
class Covered : public Base
{
public:
    Covered()
    {
        Base::setWindowFlags(Base::windowFlags() | Qt::FramelessWindowHint);
        Base::resize(400, 300);
        Base::move(500, 400);
        child.move(0, 30);
    }
    void resetControlLocation() override { child.resize(Base::width(), Base::height() - 30); }
    QPushButton child{this};
};

}  // namespace

/// Frameless windows: size, painting, moving and resizing by the mouse, closing.
class DrawnWindowTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QImage picture(280, 280, QImage::Format_ARGB32);
        picture.fill(Qt::blue);
        QPainter painter(&picture);
        painter.fillRect(4, 4, 272, 272, Qt::white);
        painter.end();
        m_background = m_folder.filePath("background.png");
        QVERIFY(picture.save(m_background));
    }
    void init() { RealInput::moveTo(&m_screen, {5, 5}); }

    void backgroundGivesTheSizeAtOnce()
    {
        Dialog dialog;
        dialog.resize(300, 200);
        dialog.setBackgroundImage(m_folder.filePath("missing.png"), true);
        QCOMPARE(dialog.size(), QSize(300, 200));
        dialog.setBackgroundImage(m_background, true);
        QCOMPARE(dialog.size(), QSize(140, 140));
        QCOMPARE(dialog.minimumSize(), QSize(140, 140));
        dialog.setFixedSize(455, 163);
        dialog.show();
        QVERIFY(QTest::qWaitForWindowExposed(&dialog));
        QCOMPARE(dialog.size(), QSize(455, 163));
        const int placed = dialog.placed;
        QVERIFY(placed > 0);
        dialog.setFixedSize(460, 170);
        QTRY_VERIFY(dialog.placed > placed);
    }

    void frameAndTitleAreDrawn()
    {
        QVXDialog dialog;
        dialog.setBackgroundImage(m_background, true);
        dialog.resize(300, 200);
        dialog.setAlignment(Qt::AlignCenter);
        dialog.setTitleRect({0, 1, 0, 0});
        const QImage plain = dialog.grab().toImage();
        for (const QPoint &edge : {QPoint(0, 0), QPoint(299, 100), QPoint(150, 199)})
            QCOMPARE(plain.pixelColor(edge), QColor(Qt::blue));
        QCOMPARE(plain.pixelColor(150, 100), QColor(Qt::white));

        dialog.setDlgTitle("Title");
        const QImage titled = dialog.grab().toImage();
        QRect drawn;
        for (int y = 0; y < 200; ++y) {
            for (int x = 0; x < 300; ++x) {
                if (titled.pixel(x, y) != plain.pixel(x, y))
                    drawn |= QRect(x, y, 1, 1);
            }
        }
        QVERIFY(drawn.width() > 15);
        QVERIFY(drawn.top() >= 1 && drawn.bottom() <= 20);
        QVERIFY(qAbs(drawn.center().x() - 150) <= 2);

        QVXWidget child;
        child.resize(20, 20);
        child.setTransparentW(2, 0, 0, 0);
        child.setBackgrounColor(Qt::red);
        const QImage filled = child.grab().toImage();
        QVERIFY(filled.pixelColor(1, 5) != QColor(Qt::red));
        QCOMPARE(filled.pixelColor(2, 5), QColor(Qt::red));
    }

    void dialogsAreCentredInsideTheScreen()
    {
        QVXMainWindow window;
        window.setWindowFlags(Qt::FramelessWindowHint);
        window.setGeometry(10, 500, 200, 200);
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        const QPoint start = window.screen()->availableGeometry().topLeft();
        QVXDialog dialog;
        dialog.resize(400, 100);
        window.CenterDlg(dialog);
        QCOMPARE(dialog.pos(), QPoint(start.x() + 50, 500 + 50));
        dialog.show();
        QVERIFY(QTest::qWaitForWindowExposed(&dialog));
        QCOMPARE(dialog.windowHandle()->transientParent(), window.windowHandle());
    }

    void edgesResizeThroughTheChildren_data()
    {
        QTest::addColumn<int>("policy");
        QTest::addColumn<QPoint>("from");
        QTest::addColumn<QRect>("expected");
        const QRect before(500, 400, 400, 300);
        QTest::newRow("right") << 3 << QPoint(398, 150) << before.adjusted(0, 0, 60, 0);
        QTest::newRow("left") << 3 << QPoint(1, 150) << before.adjusted(60, 0, 0, 0);
        QTest::newRow("corner") << 3 << QPoint(398, 292) << before.adjusted(0, 0, 60, 40);
        QTest::newRow("horizontal only") << 1 << QPoint(398, 298) << before.adjusted(0, 0, 60, 0);
        QTest::newRow("not allowed") << 0 << QPoint(398, 150) << before;
    }
    void edgesResizeThroughTheChildren()
    {
        QFETCH(int, policy);
        QFETCH(QPoint, from);
        QFETCH(QRect, expected);
        Covered<QVXMainWindow> window;
        window.setStretchPolicy(policy);
        QVERIFY(showActive(&window));
        QTRY_COMPARE(window.geometry(), QRect(500, 400, 400, 300));
        WindowDrag::run(window, from, {60, 40}, expected);
        clickReaches(window, window.child);
        QTRY_COMPARE(window.geometry(), expected);
    }

    void edgesShowTheResizeCursor()
    {
        Covered<QVXMainWindow> window;
        window.setStretchPolicy(3);
        window.child.setCursor(Qt::IBeamCursor);
        QVERIFY(showActive(&window));
        const auto shape = [&] {
            return window.windowHandle()->cursor().shape();
        };
        RealInput::moveTo(&window, {398, 150});
        QTRY_COMPARE(shape(), Qt::SizeHorCursor);
        RealInput::moveTo(&window, {2, 2});
        QTRY_COMPARE(shape(), Qt::SizeFDiagCursor);
        RealInput::moveTo(&window, {200, 150});
        QTRY_COMPARE(shape(), Qt::IBeamCursor);
    }

    void titleBandMovesTheWindow()
    {
        Covered<QVXDialog> dialog;
        QVERIFY(showActive(&dialog));
        const QRect moved = dialog.geometry().translated(60, 40);
        WindowDrag::run(dialog, {200, 10}, {60, 40}, moved);
        clickReaches(dialog, dialog.child);
        QTRY_COMPARE(dialog.geometry(), moved);

        dialog.setMoveTopHeight(0);
        WindowDrag::run(dialog, {200, 10}, {60, 40}, moved);
        clickReaches(dialog, dialog.child);
        QTRY_COMPARE(dialog.geometry(), moved);
    }

    void maximisedAndBack()
    {
        Covered<QVXMainWindow> window;
        QVERIFY(showActive(&window));
        window.OnBtnMax();
        QTRY_COMPARE(window.size(), window.screen()->availableGeometry().size());
        QVERIFY(window.isMaxSize());
        window.OnBtnMax();
        QTRY_COMPARE(window.geometry(), QRect(500, 400, 400, 300));
        QVERIFY(!window.isMaxSize());
    }

    void windowFadesOnceAndCloses()
    {
        QVXDialog dialog;
        dialog.show();
        QVERIFY(QTest::qWaitForWindowExposed(&dialog));
        QSignalSpy closed(&dialog, &QDialog::rejected);
        QElapsedTimer clock;
        clock.start();
        QDialogColseAnimation::ColseTransparentAnimation(dialog);
        // Once more in the middle.
        const auto again = connect(dialog.windowHandle(), &QWindow::opacityChanged, &dialog, [&] {
            if (dialog.windowOpacity() < 0.9)
                QDialogColseAnimation::ColseTransparentAnimation(dialog);
        });
        QVERIFY(closed.wait(30000));
        disconnect(again);
        QVERIFY(clock.elapsed() >= 350);
        QVERIFY(!closed.wait(500));
        QCOMPARE(dialog.windowOpacity(), 1.0);
    }

private:
    /// After a drag the children get the mouse again.
    static void clickReaches(QWidget &window, QPushButton &button)
    {
        QSignalSpy clicked(&button, &QPushButton::clicked);
        RealInput::moveTo(&window, {100, 100});
        QTRY_VERIFY(button.underMouse());
        RealInput::press();
        RealInput::release();
        QTRY_COMPARE(clicked.count(), 1);
    }

    const QWidget m_screen;  // never shown: its positions are those of the screen
    const QTemporaryDir m_folder;
    QString m_background;
};

static const RegisterTest<DrawnWindowTest> s_registered;

#include "DrawnWindowTest.moc"
