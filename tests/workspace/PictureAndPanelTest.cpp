#include "ActiveWindow.h"
#include "PanelWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "WorkspaceWindow.h"

#include "QVXGOGestureWidget.h"
#include "QVXTimeLineWgt.h"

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
            "film.mp4", "-f lavfi -i color=blue:s=640x360:r=5:d=20 -pix_fmt yuv420p")));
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
        QCOMPARE(m_window->selected(), QStringList{"Other"});
    }

private:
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
