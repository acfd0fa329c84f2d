#include "EditedTimeline.h"
#include "QBaseTrackHeaderControl.h"
#include "QChunkControl.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"
#include "QVXStyleButton.h"
#include "RegisterTest.h"

#include <QLineEdit>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

namespace {

constexpr int kRowHeight = 60;
constexpr int kHeaderWidth = 100;
constexpr int kRows = 4;  // below the placeholder

/// A timeline with four tracks that offer the buttons "hide" and "lock", side by side.
class HeaderOnTimeline : public EditedTimeline
{
public:
    HeaderOnTimeline()
        : header(*timeline.trackViewView()->trackHeaderView())
    {
        for (int row = 1; row < kRows; ++row)
            addTrack();
        header.setBtnLayout(false);
        timeline.setHeaderWidth(kHeaderWidth);
        timeline.resize(400, 360);
        timeline.show();
    }

    QVXStyleButton *button(int type) const
    {
        return header.styleButton(QTrackHeaderView::standardBtnType(type));
    }
    int top(int row) const { return header.sectionViewportPosition(row); }
    /// The middle of the button beside the right edge, which is "lock", or of the one before.
    QPoint buttonPlace(int row, int fromRight = 0) const
    {
        return {kHeaderWidth - 5 - 10 - fromRight * 30, top(row) + kRowHeight / 2};
    }
    void press(const QPoint &place) { mouse(&QTest::mousePress, place); }
    void release(const QPoint &place) { mouse(&QTest::mouseRelease, place); }
    void move(const QPoint &place, Qt::MouseButtons buttons = Qt::NoButton)
    {
        QMouseEvent event(QEvent::MouseMove, place, header.viewport()->mapToGlobal(place),
                          Qt::NoButton, buttons, Qt::NoModifier);
        QApplication::sendEvent(header.viewport(), &event);
    }

    QTrackHeaderView &header;

private:
    using Action = void (*)(QWidget *, Qt::MouseButton, Qt::KeyboardModifiers, QPoint, int);
    void mouse(Action action, const QPoint &place)
    {
        action(header.viewport(), Qt::LeftButton, Qt::NoModifier, place, -1);
    }
};

}  // namespace

class TrackHeaderTest : public QObject
{
    Q_OBJECT

private slots:
    void clicksGoToTheButtonOfTheRow();
    void clicksOnSectionsAreTold();
    void upperEdgeResizes();
    void rowsFollow();
    void rowsAreDraggedBetweenOrdinaryRows();
    void heldRowsStayThemselves();
    void namesAreEdited();
    void hookIsCounted();
};

void TrackHeaderTest::clicksGoToTheButtonOfTheRow()
{
    HeaderOnTimeline t;
    QCOMPARE(t.button(4), nullptr);
    QSignalSpy hide(t.button(QTrackHeaderView::HideButton), &QVXStyleButton::emitClickIndex);
    QSignalSpy lock(t.button(QTrackHeaderView::LockButton), &QVXStyleButton::emitClickIndex);
    QSignalSpy section(&t.header, &QTrackHeaderView::emitTrackClicked);

    t.press(t.buttonPlace(2));
    QCOMPARE(t.header.getMousePoint(), t.buttonPlace(2));
    QCOMPARE(t.header.getMouseState(), int(QVXStyleButton::Pressed));
    t.release(t.buttonPlace(2));
    QCOMPARE(t.header.getMouseState(), int(QVXStyleButton::Hover));
    QCOMPARE(lock.count(), 1);
    QCOMPARE(lock.first().first().toModelIndex().row(), 2);
    QTrackItemChunk *track = t.timeline.trackItemChunkAt(2);
    QVERIFY(track->trackIsLocked());
    // The second of two quick clicks comes as a double click.
    QTest::mouseDClick(t.header.viewport(), Qt::LeftButton, Qt::NoModifier, t.buttonPlace(2));
    t.release(t.buttonPlace(2));
    QVERIFY(!track->trackIsLocked());
    t.press(t.buttonPlace(3, 1));
    t.release(t.buttonPlace(3, 1));
    QCOMPARE(hide.count(), 1);
    QCOMPARE(section.count(), 0);

    // Press and release must meet the same button of the same row.
    const QPoint besides(20, t.top(2) + 30);
    for (const auto &[from, to] :
         {std::pair(t.buttonPlace(2), besides), std::pair(besides, t.buttonPlace(2)),
          std::pair(t.buttonPlace(2), t.buttonPlace(3)),
          std::pair(t.buttonPlace(2), t.buttonPlace(2, 1))}) {
        t.press(from);
        t.move(to, Qt::LeftButton);
        t.release(to);
    }
    track->getChunkControl()->getControlAttribute(t.button(QTrackHeaderView::LockButton))->enabled =
        false;
    t.press(t.buttonPlace(2));
    t.release(t.buttonPlace(2));
    QCOMPARE(lock.count(), 1);
    QCOMPARE(hide.count(), 1);
}

void TrackHeaderTest::clicksOnSectionsAreTold()
{
    HeaderOnTimeline t;
    QSignalSpy clicked(&t.header, &QTrackHeaderView::emitTrackClicked);
    const QPoint place(20, t.top(3) + 40);
    t.press(place);
    t.release(place);
    QCOMPARE(clicked.count(), 1);
    QCOMPARE(clicked.first().first().toInt(), 3);
    t.press(place);
    t.move(place + QPoint(3, 0), Qt::LeftButton);
    t.release(place);
    QCOMPARE(clicked.count(), 1);
}

void TrackHeaderTest::upperEdgeResizes()
{
    HeaderOnTimeline t;
    t.header.setMinAndMaxHeight(31, 93);
    const int bottom = t.top(3) + kRowHeight;
    const QPoint edge(20, t.top(3) + 2);
    t.press(edge);
    t.move(edge - QPoint(0, 20), Qt::LeftButton);
    QCOMPARE(t.header.sectionSize(3), 80);
    QCOMPARE(t.top(3) + 80, bottom);
    t.move(edge - QPoint(0, 200), Qt::LeftButton);
    QCOMPARE(t.header.sectionSize(3), 93);
    t.move(edge + QPoint(0, 200), Qt::LeftButton);
    QCOMPARE(t.header.sectionSize(3), 31);
    // The release ends it, wherever it is.
    t.release(t.buttonPlace(1));
    t.move(edge - QPoint(0, 20));
    QCOMPARE(t.header.sectionSize(3), 31);

    // Soon after a click, too.
    const QPoint newEdge(20, t.top(3) + 2);
    QMouseEvent second(QEvent::MouseButtonDblClick, newEdge, Qt::LeftButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(t.header.viewport(), &second);
    t.move(newEdge - QPoint(0, 20), Qt::LeftButton);
    QCOMPARE(t.header.sectionSize(3), 51);
}

void TrackHeaderTest::rowsFollow()
{
    HeaderOnTimeline t;
    const auto compareRows = [&t] {
        const QTrackView *view = t.timeline.trackViewView();
        for (int row = 0; row < t.header.count(); ++row) {
            QCOMPARE(view->rowHeight(row), t.header.sectionSize(row));
            QCOMPARE(view->rowViewportPosition(row), t.top(row));
        }
    };
    compareRows();
    t.header.setMinAndMaxHeight(31, 93);
    t.header.setDefaultSectionSize(31);
    compareRows();
    t.header.resizeSection(2, 50);
    for (int i = 0; i < 10; ++i)
        t.addTrack();
    compareRows();
    t.timeline.verticalScrollBar()->setValue(70);
    compareRows();
}

void TrackHeaderTest::rowsAreDraggedBetweenOrdinaryRows()
{
    HeaderOnTimeline t;
    t.header.setTrackChangeRowOperate(true);
    QSignalSpy moved(&t.header, &QTrackHeaderView::emitTrackMovoTo);
    const auto drag = [&](int row, int y) {
        const QPoint from(20, t.top(row) + 30);
        t.press(from);
        t.move(QPoint(20, y), Qt::LeftButton);
        t.release(QPoint(20, y));
        const QList<QVariant> rows = moved.isEmpty() ? QList<QVariant>() : moved.takeFirst();
        return rows.isEmpty() ? QPoint() : QPoint(rows.at(0).toInt(), rows.at(1).toInt());
    };
    QCOMPARE(drag(3, t.top(1) + 10), QPoint(3, 1));
    QCOMPARE(drag(3, -50), QPoint(3, 1));  // never on the placeholder
    QCOMPARE(drag(2, 1000), QPoint(2, 4));
    QCOMPARE(drag(0, t.top(3)), QPoint());
}

/// Others may remove tracks while one is held.
void TrackHeaderTest::heldRowsStayThemselves()
{
    HeaderOnTimeline t;
    t.header.setTrackChangeRowOperate(true);
    t.addTrack();
    const auto idsOfRows = [&t] {
        QList<const QTrackItemChunk *> tracks;
        for (int row = 1; row < t.header.count(); ++row)
            tracks << t.timeline.trackItemChunkAt(row);
        return tracks;
    };
    QList<const QTrackItemChunk *> tracks = idsOfRows();
    const QPoint place(20, t.top(4) + 30);
    t.press(place);
    t.move(QPoint(20, t.top(3) + 30), Qt::LeftButton);
    t.timeline.removeTrackItemChunk(1);
    t.release(QPoint(20, t.top(1) + 30));
    tracks.removeFirst();
    tracks.move(2, 0);
    QCOMPARE(idsOfRows(), tracks);

    t.press(QPoint(20, t.top(3) + 2));  // its upper edge
    t.timeline.removeTrackItemChunk(2);
    t.move(QPoint(20, t.top(2) - 18), Qt::LeftButton);
    QCOMPARE(t.header.sectionSize(2), kRowHeight + 20);
    QCOMPARE(t.header.sectionSize(3), kRowHeight);
    t.release(QPoint(20, t.top(2)));

    const QPoint lock = t.buttonPlace(2);
    t.press(lock);
    t.timeline.removeTrackItemChunk(2);
    t.release(t.buttonPlace(2));
    QVERIFY(!t.timeline.trackItemChunkAt(2)->trackIsLocked());
}

void TrackHeaderTest::namesAreEdited()
{
    HeaderOnTimeline t;
    t.timeline.trackItemChunkAt(2)->setTrackName("Dialogue");
    QSignalSpy changed(&t.header, &QTrackHeaderView::emitChangeTrackName);
    QCOMPARE(t.header.trackName(2), QStringLiteral("Dialogue"));
    QCOMPARE(t.header.trackName(0), QString());

    t.header.editTrackName(0);
    QCOMPARE(t.header.findChild<QLineEdit *>(), nullptr);
    const QPoint name = t.header.logicalTextRect(2).topLeft() + QPoint(10, 5);
    QTest::mouseDClick(t.header.viewport(), Qt::LeftButton, Qt::NoModifier, name);
    auto *editor = t.header.findChild<QLineEdit *>();
    QVERIFY(editor);
    QCOMPARE(editor->text(), QStringLiteral("Dialogue"));
    QVERIFY(t.header.logicalTextRect(2).adjusted(0, -2, 0, 2).contains(editor->geometry()));
    editor->setText(QStringLiteral("Songs"));
    QTest::keyClick(editor, Qt::Key_Return);
    QCOMPARE(changed.count(), 1);
    QCOMPARE(changed.first().at(0).toModelIndex().row(), 2);
    QCOMPARE(changed.first().at(1).toString(), QStringLiteral("Songs"));
}

void TrackHeaderTest::hookIsCounted()
{
    static int alive = 0;
    struct Hook : QBaseTrackHeaderControl
    {
        Hook() { ++alive; }
        ~Hook() override { --alive; }
        bool trackBgColor(QTrackItemChunk *, QColor &color) override
        {
            color = Qt::green;
            return true;
        }
    };
    {
        HeaderOnTimeline t;
        for (int i = 0; i < 2; ++i) {
            auto *hook = new Hook;
            t.header.setTrackHeaderControl(hook);
            QCOMPARE(hook->release(), 1);
        }
        QCOMPARE(alive, 1);
        const QImage image = t.header.grab().toImage();
        QCOMPARE(image.pixelColor(60, t.top(2) + 3), QColor(Qt::green));
    }
    QCOMPARE(alive, 0);
}

static const RegisterTest<TrackHeaderTest> s_registered;

#include "TrackHeaderTest.moc"
