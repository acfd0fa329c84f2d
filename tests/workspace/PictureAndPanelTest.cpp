#include "ActiveWindow.h"
#include "NamedButton.h"
#include "PanelWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "WorkspaceWindow.h"

#include "QMediaPlayControlWgt.h"
#include "QSubtitleProEditorView.h"
#include "QTLPlayWidget.h"
#include "QVXBaseTextEdit.h"
#include "QVXGOGestureWidget.h"
#include "QVXSDComboBox.h"
#include "QVXTextEdit.h"
#include "QVXTimeLineWgt.h"

#include <QElapsedTimer>

/// Lines edited on the picture, beside everything else that shows them.
class PictureAndPanelTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_window = std::make_unique<WorkspaceWindow>();
        QVERIFY(showActive(m_window.get()));
        m_media.write("film.srt", "1\n00:00:01,000 --> 00:00:03,000\nDragged\n\n"
                                  "2\n00:00:04,000 --> 00:00:06,000\nOther\n\n");
        QVERIFY(m_window->open(m_media.make(
            "film.mp4", "-f lavfi -i color=blue:s=640x360:r=5:d=60 -pix_fmt yuv420p")));
        m_picture = m_window->workspace->findChild<QVXGOGestureWidget *>();
        select("Dragged");
    }

    void cleanup() { m_window.reset(); }

    void aNewLineAfterKeysOnThePicture()
    {
        RealInput::click(m_picture, placeOf("Dragged"));
        RealInput::keys({"Up", "Delete", "Up", "Return"});
        QTRY_COMPARE(m_window->lines(), (QStringList{"0: 1000+3000 ", "0: 4000+2000 Other"}));
    }

    void undoGivesBackTheWholeLine()
    {
        QBaseSubtitleInfo &dragged = WorkspaceWindow::lineOf(m_window->block("Dragged"));
        dragged.outlineWidth = 2.5;
        dragged.outlineColor = 0x80FF0000;
        m_window->timeline->refreshBlockData(m_window->block("Dragged"));
        const QString before = contentOf(dragged);
        const QString other = contentOf(WorkspaceWindow::lineOf(m_window->block("Other")));

        const QPoint place = placeOf("Dragged");
        drag(place, {0, -60});
        QTRY_VERIFY(!dragged.useAlignment);
        QCOMPARE(dragged.outlineWidth, 2.5);
        select("Other");
        RealInput::key("ctrl+z");
        QTRY_COMPARE(contentOf(dragged), before);
        QCOMPARE(contentOf(WorkspaceWindow::lineOf(m_window->block("Other"))), other);
        QCOMPARE(m_window->selected(), QStringList{"Dragged"});
    }

    void typedTextKeepsItsPlace_data()
    {
        QTest::addColumn<QPointF>("place");  // 0 to 1 along the way that the text can go
        QTest::newRow("grows both ways") << QPointF(0.45, 0.3);
        QTest::newRow("at the right edge") << QPointF(1, 0.3);
        QTest::newRow("at the bottom left") << QPointF(0, 1);
    }

    /// Also where it was longer for a while, or undo and redo take it there.
    void typedTextKeepsItsPlace()
    {
        QFETCH(QPointF, place);
        const QMediaBlockChunk *block = m_window->block("Dragged");
        const QBaseSubtitleInfo &line = WorkspaceWindow::lineOf(block);
        const QPointF way(place.x() * (1 - line.measuredWidth) - line.posX,
                          place.y() * (1 - line.measuredHeight) - line.posY);
        drag(placeOf("Dragged"),
             {qRound(way.x() * m_picture->width()), qRound(way.y() * m_picture->height())});
        QTRY_VERIFY(!line.useAlignment);
        const QBaseSubtitleInfo before = line;

        RealInput::click(m_window->workspace->findChild<QVXTextEdit *>());
        RealInput::keys({"End", "a", "b", "c", "d", "e", "f", "Return", "g", "h"});
        RealInput::keys({"Up", "End", "BackSpace", "BackSpace", "BackSpace"});
        QTRY_COMPARE(line.text, "Draggedabc\ngh");
        const double width = line.measuredWidth;
        const double height = line.measuredHeight;
        QVERIFY(width > before.measuredWidth && height > 1.5 * before.measuredHeight);
        const double x = before.posX + (before.measuredWidth - width) / 2;
        QCOMPARE(line.posX, std::clamp(x, 0.0, 1 - width));
        QCOMPARE(line.posY, before.posY - (place.y() < 1 ? 0 : height - before.measuredHeight));

        const QString after = contentOf(line);
        m_window->workspace->OnBtnUndo();
        QCOMPARE(contentOf(line), contentOf(before));
        // To the last digit, or the frame would be another one.
        QVERIFY(line.posX == before.posX && line.measuredWidth == before.measuredWidth);
        m_window->workspace->OnbtnRedo();
        QCOMPARE(contentOf(line), after);

        // Nor does a text leave the picture that takes the place of one deleted before.
        const auto *field = m_window->workspace->findChild<QVXTextEdit *>();
        RealInput::click(field);
        RealInput::keys({"ctrl+a", "BackSpace"});
        QTRY_COMPARE(line.text, QString());
        select("Other");
        RealInput::click(m_window->rows, m_window->placeOf(block));
        RealInput::click(field);
        RealInput::keys({"W", "W", "W", "W", "W", "W", "W", "W", "Return", "W"});
        QTRY_COMPARE(line.text, "WWWWWWWW\nW");
        const QRectF box(line.posX, line.posY, line.measuredWidth, line.measuredHeight);
        QVERIFY(QRectF(0, 0, 1, 1).adjusted(-1e-6, -1e-6, 1e-6, 1e-6).contains(box));
    }

    void playingStopsForWhoeverEdits()
    {
        auto *panel = m_window->workspace->findChild<QSubtitleProEditorView *>();
        const auto *text = panel->findChild<QVXBaseTextEdit *>();
        RealInput::doubleClick(m_window->rows, m_window->placeOf(m_window->block("Other")));
        QTRY_COMPARE(text->textCursor().selectedText(), QString("Other"));
        QVERIFY(text->hasFocus());
        QVERIFY(showsBoxes());

        auto *player = m_window->workspace->findChild<QTLPlayWidget *>();
        const auto *control = m_window->workspace->findChild<QMediaPlayControlWgt *>();
        const auto *play = buttonNamed(*control, "Play");
        control->findChild<QVXSDComboBox *>()->setCurrentText("0.5x");
        QElapsedTimer clock;
        clock.start();
        RealInput::click(play);
        QTRY_VERIFY(m_window->playTime() >= 5000);
        // A busy machine can only make it slower.
        QVERIFY2(clock.elapsed() > 1700, qPrintable(QString::number(clock.elapsed())));
        QVERIFY(player->isPlaying());
        QVERIFY(!showsBoxes());

        drag(placeOf("Other"), {0, -60});
        QTRY_VERIFY(!player->isPlaying());
        QVERIFY(play->isVisible());
        QVERIFY(showsBoxes());

        RealInput::click(play);
        QTRY_VERIFY(player->isPlaying());
        RealInput::click(panel, {200, 235});  // between the controls
        QTRY_VERIFY(!player->isPlaying());
    }

private:
    bool showsBoxes() const
    {
        const QImage layer = m_picture->grab().toImage();
        QImage empty(layer.size(), layer.format());
        empty.fill(Qt::transparent);
        return layer != empty;
    }

    void select(const QString &text) const
    {
        RealInput::click(m_window->rows, m_window->placeOf(m_window->block(text)));
        QTRY_COMPARE(m_window->selected(), QStringList{text});
    }

    /// The middle of the text on the picture.
    QPoint placeOf(const QString &text) const
    {
        const QBaseSubtitleInfo &line = WorkspaceWindow::lineOf(m_window->block(text));
        return {int((line.posX + line.measuredWidth / 2) * m_picture->width()),
                int((line.posY + line.measuredHeight / 2) * m_picture->height())};
    }

    void drag(const QPoint &from, const QPoint &way) const
    {
        RealInput::moveTo(m_picture, from);
        RealInput::press();
        RealInput::moveTo(m_picture, from + way / 2);
        RealInput::moveTo(m_picture, from + way);
        RealInput::release();
    }

    TestMedia m_media;
    std::unique_ptr<WorkspaceWindow> m_window;
    QVXGOGestureWidget *m_picture = nullptr;
};

static const RegisterTest<PictureAndPanelTest> s_registered;

#include "PictureAndPanelTest.moc"
