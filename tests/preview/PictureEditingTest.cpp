#include "ActiveWindow.h"
#include "PreviewWindow.h"
#include "QGestureEditWindow.h"
#include "QGestureSubject.h"
#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXGOGestureManager.h"
#include "QVXGOGestureWidget.h"
#include "QVXTLUndoManager.h"
#include "QVXVideoShowWidget.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TestMedia.h"

#include <QDialog>
#include <QUndoStack>

#include <cmath>

namespace {

enum Color : quint32 { Red = 0xFFFF0000, Green = 0xFF00FF00 };

/// The pixels that `isWanted` takes, all together.
template <class Wanted>
QRect boundsOf(const QImage &image, Wanted isWanted)
{
    QRect bounds;
    for (int y = 0; y < image.height(); ++y) {
        const auto *line = reinterpret_cast<const QRgb *>(image.constScanLine(y));
        for (int x = 0; x < image.width(); ++x) {
            if (isWanted(line[x]))
                bounds |= QRect(x, y, 1, 1);
        }
    }
    return bounds;
}

}  // namespace

/// Subtitle lines are selected, moved and resized on the picture, with mouse and keys.
class PictureEditingTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        m_window = std::make_unique<PreviewWindow>();
        m_window->timeline->undoManager()->setUndoStack(&m_steps);
        m_subject = std::make_unique<QGestureSubject>();
        m_subject->setPlayManager(&m_window->manager);
        m_subject->setTimeline(m_window->timeline);
        m_subject->setUndoManager(m_window->timeline->undoManager());
        auto *layer = new QGestureEditWindow(m_window->player);
        layer->setGestureSubject(m_subject.get());
        layer->getGestureManager()->setMagnetEable(false);
        m_window->player->setGestureWidget(layer);
        m_picture = layer->findChild<QVXGOGestureWidget *>();
        QVERIFY(showActive(m_window.get()));
        QVERIFY(m_window->open(m_media.make(
            "plain.mp4", "-f lavfi -i color=gray:s=640x360:r=25:d=10 -pix_fmt yuv420p")));
    }

    void init()
    {
        m_red = addLine("First of two", Red);
        m_green = addLine("Second", Green);
        QTRY_VERIFY(textAt(Red).isValid() && textAt(Green).isValid());
        QCOMPARE(m_picture->size(), m_window->view->size());
    }

    void cleanup()
    {
        m_steps.clear();
        m_window->clear();
        QTRY_VERIFY(!textAt(Red).isValid() && !textAt(Green).isValid());
    }

    /// Lines that show together make way for each other, and the frame goes with the text.
    void framesStandAroundTheTexts()
    {
        QVERIFY(!textAt(Red).intersects(textAt(Green)));
        for (const Color color : {Red, Green}) {
            RealInput::click(m_picture, textAt(color).center());
            QTRY_VERIFY(isFrameAround(color));
        }
        QCOMPARE(m_steps.count(), 0);
        // Green was above red.
        const int before = textAt(Green).top();
        m_window->timeline->setRowTrackVisible(
            m_window->timeline->indexOf(static_cast<QTrackItemChunk *>(m_red->getParent())), false);
        QTRY_VERIFY(textAt(Green).top() > before + 10);
        QTRY_VERIFY(isFrameAround(Green));
    }

    void aDragIsOneStep()
    {
        const QRect red = textAt(Red);
        const QRect green = textAt(Green);
        drag(green.center(), {60, -100});
        QTRY_VERIFY(isAt(Green, green.topLeft() + QPoint(60, -100)));
        QVERIFY(isFrameAround(Green));
        QVERIFY(isAt(Red, red.topLeft()));
        QCOMPARE(m_steps.count(), 1);

        m_steps.undo();
        QTRY_VERIFY(isAt(Green, green.topLeft()));
        QTRY_VERIFY(isFrameAround(Green));
        drag(green.center(), {4, -4});  // the hand of a click slips
        QVERIFY(PreviewWindow::lineOf(m_green)->useAlignment);
        QVERIFY(m_steps.canRedo());
        m_steps.redo();
        QTRY_VERIFY(isAt(Green, green.topLeft() + QPoint(60, -100)));
        QTRY_VERIFY(isFrameAround(Green));
        QVERIFY(!PreviewWindow::lineOf(m_green)->useAlignment);
        // The key goes on from the place after the redo.
        drag(textAt(Green).center(), {0, 30});
        QCOMPARE(m_steps.count(), 2);
    }

    void undoWhileAnotherLineIsSelected()
    {
        const QRect red = textAt(Red);
        const QRect green = textAt(Green);
        drag(red.center(), {0, -150});
        // The other one comes down.
        QTRY_VERIFY(textAt(Green).top() > green.top() + 10);
        RealInput::click(m_picture, textAt(Green).center());
        QTRY_VERIFY(isFrameAround(Green));
        const QBaseSubtitleInfo before = *PreviewWindow::lineOf(m_green);
        m_steps.undo();
        QTRY_VERIFY(isAt(Red, red.topLeft()));
        QTRY_VERIFY(isAt(Green, green.topLeft()));
        QTRY_VERIFY(isFrameAround(Green));
        const QBaseSubtitleInfo *after = PreviewWindow::lineOf(m_green);
        QCOMPARE(after->useAlignment, true);
        QCOMPARE(QPointF(after->posX, after->posY), QPointF(before.posX, before.posY));
        QCOMPARE(after->scaleX, before.scaleX);
    }

    void cornersResizeTheText_data()
    {
        QTest::addColumn<QPoint>("corner");  // 0 or 1 along each side
        for (const QPoint &corner : {QPoint(0, 0), QPoint(1, 0), QPoint(0, 1), QPoint(1, 1)})
            QTest::addRow("%d %d", corner.x(), corner.y()) << corner;
    }

    void cornersResizeTheText()
    {
        QFETCH(QPoint, corner);
        const QRect text = textAt(Red);
        drag(text.center(), {0, -120});
        QTRY_VERIFY(isFrameAround(Red));
        const QRect before = frame();
        const auto cornerOf = [](const QRect &rect, const QPoint &which) {
            return QPoint(which.x() ? rect.right() : rect.left(),
                          which.y() ? rect.bottom() : rect.top());
        };
        const QPoint opposite = QPoint(1, 1) - corner;
        drag(cornerOf(before, corner), (corner * 2 - QPoint(1, 1)) * 20);
        QTRY_VERIFY(frame().height() > before.height() + 15);
        QTRY_VERIFY(isFrameAround(Red));
        const QPoint moved = cornerOf(frame(), opposite) - cornerOf(before, opposite);
        QVERIFY(moved.manhattanLength() <= 2);
        const double size = PreviewWindow::lineOf(m_red)->fontSize;
        QVERIFY(size > 25);
        QCOMPARE(size, std::floor(size));

        m_steps.undo();
        QTRY_COMPARE(frame(), before);
        QTRY_VERIFY(isFrameAround(Red));
        QCOMPARE(PreviewWindow::lineOf(m_red)->fontSize, 20.0);
    }

    /// A wide text wraps anew while it grows.
    void wrappedTextKeepsItsFrame()
    {
        PreviewWindow::lineOf(m_red)->text = "A line that is nearly as wide as the whole picture";
        PreviewWindow::lineOf(m_red)->bLayoutChanged = true;
        m_window->timeline->refreshBlockData(m_red);
        QTRY_VERIFY(textAt(Red).width() > 400);
        drag(textAt(Red).center(), {0, -60});
        QTRY_VERIFY(isFrameAround(Red));
        const QRect before = frame();
        drag(before.topLeft(), {-50, -30});
        QTRY_VERIFY(frame().height() > 2 * before.height());
        QTRY_VERIFY(isFrameAround(Red));
        QVERIFY((frame().bottomRight() - before.bottomRight()).manhattanLength() <= 2);
    }

    void arrowKeysMergeOnOneLine()
    {
        RealInput::click(m_picture, textAt(Green).center());
        RealInput::keys({"Up", "Up", "Left"});
        QTRY_COMPARE(m_steps.count(), 1);
        const double x = PreviewWindow::lineOf(m_green)->posX;
        RealInput::key("Right");
        QTRY_VERIFY(qAbs(PreviewWindow::lineOf(m_green)->posX - x - 1.0 / 640) < 1e-9);
        QCOMPARE(m_steps.count(), 1);
        QVERIFY(!m_window->timeline->undoManager()->currtCommand());

        // Not with those of another line, also when that was not selected on the picture.
        m_window->timeline->trackViewView()->deSelectAllBlock();
        m_window->timeline->trackViewView()->selectBlock(m_red, true);
        RealInput::key("Up");
        QTRY_COMPARE(m_steps.count(), 2);
        QVERIFY(!PreviewWindow::lineOf(m_red)->useAlignment);
        m_steps.undo();
        m_steps.undo();
        QVERIFY(PreviewWindow::lineOf(m_red)->useAlignment);
        QVERIFY(PreviewWindow::lineOf(m_green)->useAlignment);
    }

    void keysAfterADeletion()
    {
        RealInput::click(m_picture, textAt(Green).center());
        RealInput::keys({"Delete", "Up", "Up"});
        QTRY_VERIFY(!textAt(Green).isValid());
        QCOMPARE(frame(), QRect());
        QCOMPARE(m_steps.count(), 1);
        QVERIFY(!m_window->timeline->undoManager()->currtCommand());
        m_steps.undo();
        QTRY_VERIFY(textAt(Green).isValid());
    }

    void lockedLinesStay()
    {
        auto *track = static_cast<QTrackItemChunk *>(m_red->getParent());
        const int row = m_window->timeline->indexOf(track);
        const QRect text = textAt(Red);
        RealInput::click(m_picture, text.center());
        QTRY_VERIFY(isFrameAround(Red));
        m_window->timeline->setRowTrackLocked(row, true);
        const int steps = m_steps.count();
        drag(text.center(), {0, -50});
        QVERIFY(frame().isNull() || isFrameAround(Red));
        RealInput::key("Up");

        // Once the other line has moved, the picture shows all that came before.
        const QRect other = textAt(Green);
        RealInput::click(m_picture, other.center());
        RealInput::key("Up");
        QTRY_VERIFY(textAt(Green).top() < other.top());
        QVERIFY(isAt(Red, text.topLeft()));
        QCOMPARE(m_steps.count(), steps + 1);
    }

    /// The release of the mouse goes to the dialog.
    void aDialogEndsTheDrag()
    {
        const QRect text = textAt(Green);
        RealInput::moveTo(m_picture, text.center());
        RealInput::press();
        RealInput::moveTo(m_picture, text.center() - QPoint(0, 50));
        QTRY_VERIFY(isAt(Green, text.topLeft() - QPoint(0, 50)));
        QVERIFY(m_window->timeline->undoManager()->currtCommand());
        {
            QDialog dialog(m_window.get());
            dialog.setModal(true);
            QVERIFY(showActive(&dialog));
            RealInput::release();
        }
        QTRY_VERIFY(m_window->isActiveWindow());
        QVERIFY(!m_window->timeline->undoManager()->currtCommand());
        drag(text.center() - QPoint(0, 50), {0, -50});
        QTRY_VERIFY(isAt(Green, text.topLeft() - QPoint(0, 100)));
        QCOMPARE(m_steps.count(), 2);
    }

    void anEditEndsTheDrag()
    {
        QTrackView *tracks = m_window->timeline->trackViewView();
        const QRect text = textAt(Green);
        const qint64 duration = m_green->getBlockDuration();
        RealInput::moveTo(m_picture, text.center());
        RealInput::press();
        RealInput::moveTo(m_picture, text.center() - QPoint(0, 50));
        QTRY_VERIFY(isAt(Green, text.topLeft() - QPoint(0, 50)));
        const bool undoWasRefused = tracks->getIsOperating();
        m_window->timeline->playControl()->setCurrentTime(duration / 2, false);
        tracks->cutApartSelectChunk();
        const bool isOver = !tracks->getIsOperating();
        RealInput::moveTo(m_picture, text.center() - QPoint(0, 100));
        RealInput::release();
        QVERIFY(undoWasRefused && isOver);
        QCOMPARE(m_steps.count(), 2);
        m_steps.setIndex(0);
        QCOMPARE(m_green->getBlockDuration(), duration);
        QCOMPARE(m_window->timeline->trackManager(false)->getBlockChunkCount(), 2);
        m_window->timeline->playControl()->setCurrentTime(0, false);
        QTRY_VERIFY(isAt(Green, text.topLeft()));

        // A click ends with its release.
        RealInput::moveTo(m_picture, text.center());
        RealInput::press();
        QTRY_VERIFY(tracks->getIsOperating());
        RealInput::release();
        QTRY_VERIFY(!tracks->getIsOperating());
    }

private:
    /// On a track of its own, from the start.
    QMediaBlockChunk *addLine(const QString &text, Color color) const
    {
        QBaseSubtitleInfo line;
        line.text = text;
        line.duration = 3000;
        line.fontColor = color;
        line.outlineWidth = 0;
        QVXTLUndoManager *undo = m_window->timeline->undoManager();
        undo->setUndoEnable(false);
        m_window->timeline->addTrackItemChunk(TrackItemAny);
        QMediaBlockChunk *block = m_window->timeline->creatMediaBlock(3000000, MediaText);
        block->setWatermarkEnable(true);
        block->setVariant(QVariant::fromValue(line));
        QTrackItemChunk *track = m_window->timeline->addTrackItemChunk(TrackItemAny);
        m_window->timeline->addBlockChunkRefresh(track, block, true);
        m_window->timeline->refreshBlockData(block);
        undo->setUndoEnable(true);
        return block;
    }

    // Places in the picture as shown, in pixels.

    QRect textAt(Color color) const
    {
        return boundsOf(m_window->picture(), [color](QRgb pixel) {
            const int red = qRed(pixel);
            const int green = qGreen(pixel);
            return color == Red ? red > 170 && green < 100 : green > 170 && red < 100;
        });
    }

    bool isAt(Color color, const QPoint &place) const
    {
        return (textAt(color).topLeft() - place).manhattanLength() <= 2;
    }

    /// What is painted of the selected box, without the outer half of the handles.
    QRect frame() const
    {
        const QRect painted =
            boundsOf(m_picture->grab().toImage().convertToFormat(QImage::Format_ARGB32),
                     [](QRgb pixel) { return qAlpha(pixel) > 200; });
        return painted.isNull() ? painted : painted.adjusted(5, 5, -5, -5);
    }

    bool isFrameAround(Color color) const
    {
        const QRect text = textAt(color);
        const QRect box = frame();
        return box.adjusted(-1, -1, 1, 1).contains(text) && box.width() - text.width() < 12 &&
               box.height() < 2 * text.height();
    }

    void drag(const QPoint &from, const QPoint &way) const
    {
        RealInput::moveTo(m_picture, from);
        RealInput::press();
        QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::LeftButton);
        for (int step = 1; step <= 4; ++step)
            RealInput::moveTo(m_picture, from + way * step / 4);
        RealInput::release();
        QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::NoButton);
    }

    TestMedia m_media;
    QUndoStack m_steps;
    std::unique_ptr<PreviewWindow> m_window;
    std::unique_ptr<QGestureSubject> m_subject;
    QVXGOGestureWidget *m_picture = nullptr;
    QMediaBlockChunk *m_red = nullptr;  // the lower line
    QMediaBlockChunk *m_green = nullptr;
};

static const RegisterTest<PictureEditingTest> s_registered;

#include "PictureEditingTest.moc"
