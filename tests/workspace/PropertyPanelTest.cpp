#include "ActiveWindow.h"
#include "AppLook.h"
#include "Gallery.h"
#include "PanelWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "Seeds.h"

#include "BlockTimes.h"
#include "QComboBoxEx.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXBaseButton.h"
#include "QVXBaseSlider.h"
#include "QVXDateTimeEdit.h"
#include "QVXDoubleSpinBox.h"
#include "QVXTextEdit.h"

#include <QAbstractItemView>
#include <QButtonGroup>
#include <QClipboard>
#include <QLineEdit>
#include <QScrollArea>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

#include <functional>
#include <random>

using PanelEdit = std::function<void(PanelWindow &)>;
using LineChange = std::function<void(QBaseSubtitleInfo &)>;
using Seconds = QVector<double>;
Q_DECLARE_METATYPE(PanelEdit)
Q_DECLARE_METATYPE(LineChange)

namespace {

const QString kOthers = " beside 2-6 8-12 12.4-16 40-43 50-54 54.4-58";

/// To type a time as it is shown, from the start of the field.
QStringList keysFor(double seconds)
{
    const QTime time = QTime(0, 0).addMSecs(qRound(seconds * 1000));
    QStringList keys("Home");
    for (const QChar letter : time.toString("hh:mm:ss:zzz"))
        keys += letter == ':' ? QString("colon") : QString(letter);
    return keys;
}

}  // namespace

/// The property panel beside a player, used with mouse and keys.
class PropertyPanelTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { initAppLook(&m_look); }
    void init();
    void cleanup();

    void showsTheLine_data();
    void showsTheLine();
    void textStaysAsItIs();
    void untouchedFieldsChangeNothing();
    void anEditChangesNothingElse_data();
    void anEditChangesNothingElse();
    void typedTextBelongsToItsLine();
    void undoTakesBackWhatIsBeingTyped();
    void timesFollowTheTimeline();
    void typedTimes_data();
    void typedTimes();
    void pastedTimes_data();
    void pastedTimes();
    void digitsOfOtherCountries_data();
    void digitsOfOtherCountries();
    void aFamilyHasSeveralNames();
    void typedTimesBesideOthers_data();
    void typedTimesBesideOthers();
    void correctedTimes_data();
    void correctedTimes();
    void aCorrectionIsAsGoodAsTheFirstTime_data() { addSeeds(4); }
    void aCorrectionIsAsGoodAsTheFirstTime();
    void undoOnThePictureLeavesOtherLinesAlone();
    void deletedLineIsForgotten();
    void goesWhileItHasTheFocus_data();
    void goesWhileItHasTheFocus();
    void buttonsAndBackground();
    void looks();

private:
    QMediaBlockChunk *selectLineAmongOthers();
    static QString timesAround(const QMediaBlockChunk *block);
    QVXDateTimeEdit *focusTime(int index);

    QWidget m_look;
    std::unique_ptr<PanelWindow> m_window;
};

void PropertyPanelTest::init()
{
    m_window = std::make_unique<PanelWindow>();
    QVERIFY(showActive(m_window.get()));
}

void PropertyPanelTest::cleanup()
{
    m_window.reset();
    QLocale::setDefault(QLocale::system());
}

void PropertyPanelTest::showsTheLine_data()
{
    QTest::addColumn<int>("alpha");
    QTest::addColumn<double>("size");
    QTest::addColumn<int>("alignment");
    QTest::addColumn<bool>("useAlignment");
    QTest::addColumn<QString>("shown");
    QTest::newRow("top") << 255 << 19.6 << 8 << true << "100% size 20 checked 8 margin 12";
    QTest::newRow("middle") << 128 << 25.0 << 5 << true << "50% size 25 checked 5 margin off";
    QTest::newRow("free") << 0 << 20.0 << 2 << false << "0% size 20 checked -1 margin off";
    QTest::newRow("unknown") << 200 << 20.0 << 12 << true << "78% size 20 checked -1 margin off";
}

void PropertyPanelTest::showsTheLine()
{
    QFETCH(int, alpha);
    QFETCH(double, size);
    QFETCH(int, alignment);
    QFETCH(bool, useAlignment);
    QFETCH(QString, shown);
    SubtitlePro pro;
    pro.fontAlpha = alpha;
    pro.fontSize = size;
    pro.alignment = alignment;
    pro.bUseAlignment = useAlignment;
    pro.marginV = 0.12;
    m_window->panel->setEnabled(true);
    // Whatever was shown before has no influence.
    m_window->view->InitSubtieleCtrlWgt(SubtitlePro());
    m_window->view->InitSubtieleCtrlWgt(pro);
    const auto *margin = m_window->find<QVXDoubleSpinBox>(PanelWindow::Margin);
    QCOMPARE(m_window->find<QVXBaseSlider>(PanelWindow::Margin)->isEnabled(), margin->isEnabled());
    QCOMPARE(QString("%1 size %2 checked %3 margin %4")
                 .arg(m_window->find<QVXDoubleSpinBox>(PanelWindow::FontAlpha)->text(),
                      m_window->find<QComboBoxEx>(PanelWindow::Size)->currentText())
                 .arg(m_window->view->findChild<QButtonGroup *>()->checkedId())
                 .arg(margin->isEnabled() ? margin->text() : "off"),
             shown);
}

void PropertyPanelTest::textStaysAsItIs()
{
    const QString content = QString::fromUtf8("<i>a</i> & b\u00a0!\n\t&amp; c ");
    QBaseSubtitleInfo old = makeLine(content);
    old.outlineColor = 0x80000000;
    QMediaBlockChunk *block = m_window->addLine(old);
    m_window->select(block);
    QCOMPARE(m_window->text()->textEdit()->document()->blockCount(), 2);
    const QString before = contentOf(PanelWindow::lineOf(block));
    RealInput::click(m_window->text());
    PanelWindow::type("ctrl+a ctrl+x ctrl+v x");
    QTRY_COMPARE(PanelWindow::lineOf(block).text, content + 'x');
    PanelWindow::type("BackSpace Tab");
    QTRY_VERIFY(!m_window->view->hasEditorFoucus());
    QCOMPARE(contentOf(PanelWindow::lineOf(block)), before);
    QCOMPARE(m_window->stack.count(), 0);
}

/// Fields show rounded values. Who only passes through them keeps the line and what can be redone.
void PropertyPanelTest::untouchedFieldsChangeNothing()
{
    QBaseSubtitleInfo old = makeLine("text");
    old.setFontSize(19.4);
    old.outlineWidth = 2.7;
    old.fontColor = 0xC8FFFFFF;
    old.marginV = 0.0833;
    old.fontFamily = "A family that nobody has";
    QMediaBlockChunk *block = m_window->addLine(old);
    block->setBlockStartTime(1234567);
    m_window->select(block);
    QCOMPARE(m_window->find<QComboBoxEx>(PanelWindow::Family)->currentText(),
             QString("Arial Unicode MS"));
    const QString before = contentOf(PanelWindow::lineOf(block));
    RealInput::click(m_window->find<QVXDateTimeEdit>(0), QPoint(20, 11));
    QTRY_VERIFY(m_window->view->hasEditorFoucus());
    for (int field = 0; field < 25; ++field)
        RealInput::key("Tab");
    for (auto *box : {m_window->find<QComboBoxEx>(PanelWindow::Size),
                      m_window->find<QComboBoxEx>(PanelWindow::Outline)})
        m_window->typeInto(box, "BackSpace Tab");  // left without a number
    QTRY_COMPARE(m_window->find<QComboBoxEx>(PanelWindow::Outline)->currentText(), QString("2"));
    QCOMPARE(contentOf(PanelWindow::lineOf(block)), before);
    QCOMPARE(block->getBlockStartTime(), 1234567);
    QCOMPARE(m_window->stack.count(), 0);
}

void PropertyPanelTest::anEditChangesNothingElse_data()
{
    using Line = QBaseSubtitleInfo;
    using Window = PanelWindow;
    QTest::addColumn<PanelEdit>("edit");
    QTest::addColumn<LineChange>("change");
    const auto row = [](const char *name, const PanelEdit &edit, const LineChange &change) {
        QTest::newRow(name) << edit << change;
    };
    row(
        "a letter",
        [](Window &w) {
            RealInput::click(w.text());
            w.type("ctrl+End x Tab");
        },
        [](Line &line) { line.text += 'x'; });
    row(
        "size", [](Window &w) { w.typeInto(w.find<QComboBoxEx>(Window::Size), "1 6 Tab"); },
        [](Line &line) {
            line.setFontSize(16);
            line.scaleY = 25;
        });
    row(
        "no outline", [](Window &w) { w.typeInto(w.find<QComboBoxEx>(Window::Outline), "0 Tab"); },
        [](Line &line) { line.outlineWidth = 0; });
    row(
        "outline colour", [](Window &w) { w.pickColor(1, QColor(16, 224, 32)); },
        [](Line &line) { line.outlineColor = 0x4010E020; });
    row(
        "opacity there and back",
        [](Window &w) {
            w.find<QVXBaseSlider>(Window::FontAlpha)->setValue(40);
            w.dragSlider(Window::FontAlpha, 100);
        },
        [](Line &) {});
}

/// A line from a file has values that the panel shows only rounded, or not at all.
void PropertyPanelTest::anEditChangesNothingElse()
{
    QFETCH(PanelEdit, edit);
    QFETCH(LineChange, change);
    QBaseSubtitleInfo imported = makeLine("text");
    imported.setFontSize(29.75);
    imported.scaleY /= 2;
    imported.outlineWidth = 0.8;
    imported.outlineColor = 0x40000000;
    imported.boxColor = 0xC8102030;
    imported.marginV = 0.0833;
    QMediaBlockChunk *block = m_window->addLine(imported);
    m_window->select(block);
    const QBaseSubtitleInfo &line = PanelWindow::lineOf(block);
    const QString before = contentOf(line);
    change(imported);
    const QString expected = contentOf(PanelWindow::lineOf(m_window->addLine(imported)));

    edit(*m_window);
    QTRY_COMPARE(m_window->stack.count(), 1);
    QCOMPARE(contentOf(line), expected);
    m_window->undo();
    QCOMPARE(contentOf(line), before);
    m_window->redo();
    QCOMPARE(contentOf(line), expected);
}

void PropertyPanelTest::typedTextBelongsToItsLine()
{
    QMediaBlockChunk *first = m_window->addLine(makeLine("first"));
    QMediaBlockChunk *second = m_window->addLine(makeLine("second"));
    const auto texts = [&] {
        return PanelWindow::lineOf(first).text + ' ' + PanelWindow::lineOf(second).text;
    };
    m_window->select(first);
    RealInput::click(m_window->text());
    PanelWindow::type("ctrl+End 1");
    QTRY_COMPARE(texts(), QString("first1 second"));
    m_window->select(second);  // by a shortcut: the focus stays
    QVERIFY(m_window->view->hasEditorFoucus());
    PanelWindow::type("ctrl+End 2");
    QTRY_COMPARE(texts(), QString("first1 second2"));
    m_window->undo();
    QCOMPARE(texts(), QString("first1 second"));
    QCOMPARE(m_window->text()->textEdit()->toPlainText(), QString("second"));
    PanelWindow::type("ctrl+End 3");
    QTRY_COMPARE(texts(), QString("first1 second3"));
    m_window->undo();
    m_window->undo();
    QCOMPARE(texts(), QString("first second"));
    m_window->redo();
    QCOMPARE(texts(), QString("first1 second"));
    // Keys for undo belong to the field; it knows nothing of another line's text.
    // The last key shows that those before it have arrived.
    m_window->select(first);
    PanelWindow::type("ctrl+z ctrl+z ctrl+End 4");
    QTRY_VERIFY(texts().contains('4'));
    QCOMPARE(texts(), QString("first14 second"));
}

void PropertyPanelTest::undoTakesBackWhatIsBeingTyped()
{
    QMediaBlockChunk *block = m_window->addLine(makeLine("text"));
    m_window->select(block);
    const auto state = [block] {
        const QBaseSubtitleInfo &line = PanelWindow::lineOf(block);
        return QString("%1 %2 %3")
            .arg(line.fontSize)
            .arg(line.marginV)
            .arg(block->getBlockDuration());
    };
    auto *end = m_window->find<QVXDateTimeEdit>(1);
    m_window->typeInto(m_window->find<QComboBoxEx>(PanelWindow::Size), "2 5");
    m_window->undo();
    QCOMPARE(state(), QString("20 0.08 3000000"));
    m_window->redo();
    QCOMPARE(state(), QString("25 0.08 3000000"));
    m_window->typeInto(m_window->find<QVXDoubleSpinBox>(PanelWindow::Margin), "3 0");
    m_window->undo();
    QCOMPARE(state(), QString("25 0.08 3000000"));
    RealInput::click(end, QPoint(20, 11));
    QTRY_VERIFY(end->hasFocus());
    end->setSelectedSection(QDateTimeEdit::SecondSection);
    PanelWindow::type("8");  // of 08
    m_window->view->finishEditing();
    QCOMPARE(state(), QString("25 0.08 8000000"));
    m_window->undo();
    QCOMPARE(state(), QString("25 0.08 3000000"));
    QCOMPARE(end->text(), QString("00:00:03:000"));
    m_window->undo();
    QCOMPARE(m_window->stack.index(), 0);
    QCOMPARE(state(), QString("20 0.08 3000000"));
}

void PropertyPanelTest::timesFollowTheTimeline()
{
    QMediaBlockChunk *block = m_window->addLine(makeLine("text", 1000));
    m_window->select(block);
    auto *start = m_window->find<QVXDateTimeEdit>(0);
    auto *end = m_window->find<QVXDateTimeEdit>(1);
    const auto shown = [&] {
        return start->text() + ' ' + end->text();
    };
    const auto times = [block] {
        return QString("%1+%2").arg(block->getBlockStartTime()).arg(block->getBlockDuration());
    };
    for (const qint64 time : {1500400, 2000400}) {  // a drag, as it is reported
        block->setBlockStartTime(time);
        m_window->timeline->trackManager(false)->blockMoveOperated(block, 3);
    }
    QCOMPARE(shown(), QString("00:00:02:000 00:00:05:000"));

    const auto typeSeconds = [](QVXDateTimeEdit *field, const QString &keys) {
        RealInput::click(field, QPoint(20, 11));
        QTRY_VERIFY(field->hasFocus());
        field->setSelectedSection(QDateTimeEdit::SecondSection);
        PanelWindow::type(keys);
    };
    typeSeconds(end, "0 7");
    QTRY_COMPARE(times(), QString("2000400+4999600"));
    QCOMPARE(m_window->stack.count(), 0);
    PanelWindow::type("Return Tab");
    QTRY_COMPARE(m_window->stack.count(), 1);
    QCOMPARE(m_window->stack.text(0), QString("TL Info--Time"));

    typeSeconds(start, "0 4 Tab");
    QTRY_COMPARE(m_window->stack.count(), 2);
    QCOMPARE(times(), QString("4000000+3000000"));

    m_window->undo();
    QCOMPARE(times(), QString("2000400+4999600"));
    m_window->undo();
    QCOMPARE(times(), QString("2000400+3000000"));
    QCOMPARE(shown(), QString("00:00:02:000 00:00:05:000"));

    typeSeconds(end, "0 9");
    typeSeconds(end, "0 5 Tab");  // as it was
    QTRY_VERIFY(!end->hasFocus());
    QCOMPARE(times(), QString("2000400+3000000"));
    QVERIFY(m_window->stack.canRedo());

    // A step of its own without the panel.
    m_window->ctrl.OnStartTimeChange(9000000, true);
    QCOMPARE(times(), QString("9000000+3000000"));
    m_window->undo();
    QCOMPARE(times(), QString("2000400+3000000"));
}

void PropertyPanelTest::typedTimes_data()
{
    constexpr int kHours = 17;  // x between the digits
    constexpr int kMinutes = 37;
    constexpr int kSeconds = 57;
    constexpr int kMilliseconds = 78;
    QTest::addColumn<int>("place");
    QTest::addColumn<QString>("keys");
    QTest::addColumn<QString>("end");  // was 01:00:03.000
    const QString asShown = "0 2 colon 1 0 colon 1 5 colon 5 0 0";
    QTest::newRow("as shown") << kHours << asShown << "02:10:15.500";
    QTest::newRow("at the left edge") << 2 << asShown << "02:10:15.500";
    QTest::newRow("from the start") << kSeconds << "Home " + asShown << "02:10:15.500";
    QTest::newRow("over all of it") << kSeconds << "ctrl+a " + asShown << "02:10:15.500";
    QTest::newRow("digits only") << kHours << "0 0 0 0 1 5 5 0 0"
                                 << "00:00:15.500";
    QTest::newRow("short parts") << kHours << "0 colon 1 colon 7 colon 2 5 0"
                                 << "00:01:07.250";
    QTest::newRow("a part left out") << kHours << "0 0 colon colon 1 5 colon 5 0 0"
                                     << "00:00:15.500";
    QTest::newRow("with a comma") << kHours << "0 0 colon 0 0 colon 1 5 comma 5 0 0"
                                  << "00:00:15.500";
    QTest::newRow("as shown, at the minutes") << kMinutes << asShown << "02:10:15.500";
    QTest::newRow("as shown, at the end") << kMilliseconds << asShown << "02:10:15.500";
    QTest::newRow("as shown, after one part") << kMinutes << "4 5 " + asShown << "02:10:15.500";
    QTest::newRow("short parts, at the minutes") << kMinutes << "0 colon 1 colon 5 comma 2 5 0"
                                                 << "00:01:05.250";
    QTest::newRow("with blanks, at the minutes")
        << kMinutes << "0 0 space 0 1 space 1 7 space 2 5 0"
        << "00:01:17.250";
    QTest::newRow("typed again at once")
        << kMinutes << "0 0 colon 1 0 colon 1 2 colon 0 0 0 " + asShown << "02:10:15.500";
    QTest::newRow("a part left out, at the seconds")
        << kSeconds << "0 0 colon colon 1 5 colon 5 0 0"
        << "00:00:15.500";
    QTest::newRow("corrected, at the minutes")
        << kMinutes << "0 2 colon 1 1 BackSpace 0 colon 1 5 colon 5 0 0"
        << "02:10:15.500";
    QTest::newRow("as shown, after milliseconds")
        << kMilliseconds << "2 5 0 " + asShown << "02:10:15.500";
    QTest::newRow("typed again after tenths")
        << kHours << "0 colon 1 0 colon 1 1 period 5 0 colon 1 0 colon 1 2 period 5"
        << "00:10:12.500";
    QTest::newRow("short hours after milliseconds")
        << kMilliseconds << "1 2 1 colon 1 0 colon 1 5 period 5"
        << "01:10:15.500";
    QTest::newRow("as shown, after a blank") << kMinutes << "space " + asShown << "02:10:15.500";
    QTest::newRow("a blank after some parts") << kMinutes << "1 colon 0 5 period 5 space"
                                              << "01:01:05.500";
    QTest::newRow("blanks after one part") << kSeconds << "4 5 space space space 2"
                                           << "01:00:45.200";
    QTest::newRow("not all parts") << kMinutes << "1 0 colon 1 5 colon 5 0 0 period"
                                   << "01:10:15.500";
    QTest::newRow("back to a part") << kHours << "0 0 colon 1 0 colon ctrl+Left 2 0 colon 3 0"
                                    << "00:20:30.000";
    QTest::newRow("to the seconds, at the seconds") << kSeconds << "0 2 colon 1 0 colon 1 5"
                                                    << "02:10:15.000";
    QTest::newRow("to the seconds, at the end") << kMilliseconds << "0 comma 1 0 comma 9"
                                                << "00:10:09.000";
    QTest::newRow("without hours, at the seconds") << kSeconds << "1 0 colon 1 5 colon 5 0 0"
                                                   << "01:10:15.500";
    QTest::newRow("with a fraction, not to the seconds") << kSeconds << "1 0 colon 1 5 period 5"
                                                         << "01:00:10.155";
    QTest::newRow("a corrected digit") << kSeconds << "1 5 BackSpace 4"
                                       << "01:00:14.000";
    QTest::newRow("a corrected part of one digit") << kMinutes << "8 BackSpace 1 5"
                                                   << "01:15:03.000";
    QTest::newRow("a digit behind an old one corrected")
        << kSeconds << "4 5 ctrl+Left Right BackSpace 6 BackSpace 7"
        << "01:00:47.000";
    QTest::newRow("a digit corrected to a separator") << kSeconds << "1 5 BackSpace comma 5"
                                                      << "01:00:01.500";
    QTest::newRow("the next part emptied") << kSeconds << "1 5 Up BackSpace 1 4"
                                           << "01:00:15.140";
    QTest::newRow("with a fraction") << kSeconds << "5 comma 5"
                                     << "01:00:05.500";
    QTest::newRow("one part") << kSeconds << "4 5"
                              << "01:00:45.000";
    QTest::newRow("one digit") << kSeconds << "Right BackSpace 7"
                               << "01:00:07.000";
    QTest::newRow("behind a part that is done") << kSeconds << "1 1 Left 2"
                                                << "01:00:11.200";
    QTest::newRow("a digit too many") << kSeconds << "End 2 5 0 1"
                                      << "01:00:03.250";
}

void PropertyPanelTest::typedTimes()
{
    QFETCH(int, place);
    QFETCH(QString, keys);
    QMediaBlockChunk *block = m_window->addLine(makeLine("text", 0, 3603000));
    m_window->select(block);
    auto *end = m_window->find<QVXDateTimeEdit>(1);
    RealInput::click(end, QPoint(place, 11));
    QTRY_VERIFY(end->hasFocus());
    PanelWindow::type(keys + " Return");
    QTRY_COMPARE(m_window->stack.count(), 1);
    const QTime time = QTime(0, 0).addMSecs(int(block->getBlockDuration() / 1000));
    QTEST(time.toString("hh:mm:ss.zzz"), "end");
    m_window->undo();
    QCOMPARE(block->getBlockDuration(), qint64(3603e6));
}

void PropertyPanelTest::pastedTimes_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("shown");  // was 01:00:03:000
    QTest::newRow("as shown") << "02:10:15:500"
                              << "02:10:15:500";
    QTest::newRow("from an SRT file") << "02:10:15,500\n"
                                      << "02:10:15:500";
    QTest::newRow("from an ASS file") << "2:10:15.50"
                                      << "02:10:15:500";
    QTest::newRow("no time") << "02:70:15:500"
                             << "01:00:03:000";
    QTest::newRow("two times") << "02:10:15,500 --> 02:10:17,500"
                               << "01:00:03:000";
    QTest::newRow("one part") << "07"
                              << "01:07:03:000";
}

/// Into the minutes.
void PropertyPanelTest::pastedTimes()
{
    QFETCH(QString, text);
    m_window->select(m_window->addLine(makeLine("text", 0, 3603000)));
    auto *end = m_window->find<QVXDateTimeEdit>(1);
    RealInput::click(end, QPoint(37, 11));
    QTRY_VERIFY(end->hasFocus());
    end->setSelectedSection(QDateTimeEdit::MinuteSection);
    QApplication::clipboard()->setText(text);
    const QSignalSpy finished(end, &QDateTimeEdit::editingFinished);
    PanelWindow::type("ctrl+v Return");
    QTRY_COMPARE(finished.count(), 1);
    QTEST(end->text(), "shown");
}

void PropertyPanelTest::digitsOfOtherCountries_data()
{
    QTest::addColumn<QLocale>("country");
    QTest::addColumn<QString>("digits");
    QTest::newRow("Iran") << QLocale("fa_IR") << QString::fromUtf8("۳۶");
    QTest::newRow("Iran, Latin digits") << QLocale("fa_IR") << "36";
    QTest::newRow("Egypt") << QLocale("ar_EG") << QString::fromUtf8("٣٦");
}

void PropertyPanelTest::digitsOfOtherCountries()
{
    QFETCH(QLocale, country);
    QFETCH(QString, digits);
    QLocale::setDefault(country);
    init();
    QMediaBlockChunk *block = m_window->addLine(makeLine("text", 0, 3603000));
    m_window->select(block);
    const QBaseSubtitleInfo &line = PanelWindow::lineOf(block);
    const auto type = [](QWidget *field, const QString &letters) {
        for (const QChar letter : letters)
            QTest::sendKeyEvent(QTest::Click, field, Qt::Key_unknown, letter, Qt::NoModifier);
    };

    auto *size = m_window->find<QComboBoxEx>(PanelWindow::Size);
    m_window->typeInto(size, "BackSpace");
    QTRY_COMPARE(size->currentText(), QString());
    type(size, digits);
    RealInput::key("Return");
    QTRY_COMPARE(line.fontSize, 36.0);
    QCOMPARE(size->currentText(), QString("36"));
    RealInput::key("Down");
    QTRY_COMPARE(line.fontSize, 48.0);

    auto *outline = m_window->find<QComboBoxEx>(PanelWindow::Outline);
    m_window->typeInto(outline, "BackSpace");
    QTRY_COMPARE(outline->currentText(), QString());
    type(outline, digits.left(1));
    RealInput::key("Tab");
    QTRY_COMPARE(line.outlineWidth, 3.0);
    QCOMPARE(outline->currentText(), QString("3"));

    // With a click between the parts, where the field goes on by itself.
    auto *end = m_window->find<QVXDateTimeEdit>(1);
    end->setFocus();
    end->setSelectedSection(QDateTimeEdit::HourSection);
    type(end, "00");
    end->findChild<QLineEdit *>()->setCursorPosition(4);
    type(end, digits);
    RealInput::key("Return");
    QTRY_COMPARE(block->getBlockDuration(), qint64(2163e6));
}

/// The list has the one in the language of the desktop, a line that of its author's.
void PropertyPanelTest::aFamilyHasSeveralNames()
{
    QBaseSubtitleInfo old = makeLine("text");
    old.fontFamily = QString::fromUtf8("文泉驿微米黑");
    QMediaBlockChunk *block = m_window->addLine(old);
    m_window->select(block);
    auto *families = m_window->find<QComboBoxEx>(PanelWindow::Family);
    QCOMPARE(families->currentText(), QString("WenQuanYi Micro Hei"));
    // Chosen again it stays as it is.
    RealInput::click(families);
    QTRY_VERIFY(families->view()->isVisible());
    RealInput::key("Return");
    QTRY_VERIFY(!families->view()->isVisible());
    QCOMPARE(PanelWindow::lineOf(block).fontFamily, old.fontFamily);
    QCOMPARE(m_window->stack.count(), 0);
}

/// From 30 to 33 s in a film of a minute.
QMediaBlockChunk *PropertyPanelTest::selectLineAmongOthers()
{
    QMediaBlockChunk *block = m_window->addLine(makeLine("text", 30000));
    auto *track = static_cast<QTrackItemChunk *>(block->getParent());
    m_window->timeline->setTimelineFixedMode(qint64(60e6));
    for (const Seconds &other :
         {Seconds{2, 6}, {8, 12}, {12.4, 16}, {40, 43}, {50, 54}, {54.4, 58}}) {
        m_window->timeline->addTrackBlockChunk(track, qint64((other[1] - other[0]) * 1e6),
                                               qint64(other[0] * 1e6), MediaText);
    }
    m_window->select(block);
    return block;
}

QString PropertyPanelTest::timesAround(const QMediaBlockChunk *block)
{
    QString line;
    QString others;
    auto *track = static_cast<QTrackItemChunk *>(block->getParent());
    for (const TrackTimeIndex::Entry &entry : track->timeIndex().entries())
        (entry.block == block ? line : others) +=
            QString(" %1-%2").arg(entry.start / 1e6).arg(entry.end / 1e6);
    return line.mid(1) + " beside" + others;
}

/// 0 for the start, 1 for the end.
QVXDateTimeEdit *PropertyPanelTest::focusTime(int index)
{
    auto *field = m_window->find<QVXDateTimeEdit>(index);
    RealInput::click(field, QPoint(12, 11));
    [&] {
        QTRY_VERIFY(field->hasFocus());
    }();
    return field;
}

void PropertyPanelTest::typedTimesBesideOthers_data()
{
    // In seconds. Several are typed one after the other without leaving the field.
    QTest::addColumn<Seconds>("start");
    QTest::addColumn<Seconds>("end");
    QTest::addColumn<QString>("expected");  // was 30-33
    const auto row = [](const char *name, const Seconds &start, const Seconds &end,
                        const char *expected) {
        QTest::newRow(name) << start << end << QString(expected);
    };
    row("cut", {31.5}, {}, "31.5-33");
    row("something is left", {32.999}, {}, "32.999-33");
    row("at its end", {33}, {}, "33-36");
    row("behind its end", {35.6}, {}, "35.6-38.6");
    row("then its end", {35.6}, {37.8}, "35.6-37.8");
    row("cut by the next", {38}, {}, "38-40");
    row("into the end of another", {42.9}, {}, "43-46");
    row("no room behind that", {53}, {}, "47-50");
    row("a moment before the next", {39.95}, {}, "43-46");
    row("cut by the end of the film", {59}, {}, "59-60");
    row("a moment before the end of the film", {59.95}, {}, "47-50");
    row("behind the film", {75}, {}, "47-50");
    row("moved, then cut", {35.6, 31.5}, {}, "31.5-33");
    row("moved and back", {35.6, 30}, {}, "30-33");
    row("end at its start", {}, {30}, "27-30");
    row("end before its start", {}, {27.5}, "24.5-27.5");
    row("end, cut by the line before", {}, {17}, "16-17");
    row("end into the start of another", {}, {8.1}, "6-8");
    row("end a moment behind another", {}, {16.05}, "16-19");
    row("end without room before that", {}, {13}, "16-19");
    row("end at the start of the film", {}, {0}, "16-19");
}

/// Where nothing of the line would be left, it moves as a whole. Each field is one step, whatever
/// it has passed on the way, and no other line is touched.
void PropertyPanelTest::typedTimesBesideOthers()
{
    QFETCH(Seconds, start);
    QFETCH(Seconds, end);
    QFETCH(QString, expected);
    const QMediaBlockChunk *block = selectLineAmongOthers();
    QCOMPARE(timesAround(block), "30-33" + kOthers);

    int steps = 0;
    for (const auto &[index, typed] : {std::pair(0, start), {1, end}}) {
        if (typed.isEmpty())
            continue;
        const auto *field = focusTime(index);
        for (const double seconds : typed)
            RealInput::keys(keysFor(seconds));
        RealInput::key("Tab");
        QTRY_VERIFY(!field->hasFocus());
        steps += expected != "30-33";
    }
    QCOMPARE(timesAround(block), expected + kOthers);
    QCOMPARE(m_window->stack.count(), steps);
    QCOMPARE(m_window->find<QVXDateTimeEdit>(0)->time().msecsSinceStartOfDay(),
             int(block->getBlockStartTime() / 1000));
    while (m_window->stack.canUndo())
        m_window->undo();
    QCOMPARE(timesAround(block), "30-33" + kOthers);
    while (m_window->stack.canRedo())
        m_window->redo();
    QCOMPARE(timesAround(block), expected + kOthers);
}

void PropertyPanelTest::correctedTimes_data()
{
    // Numbers are seconds typed into the field for the start.
    QTest::addColumn<QString>("hands");
    QTest::addColumn<QString>("expected");  // was 30-33
    const auto row = [](const char *name, const char *hands, const char *expected) {
        QTest::newRow(name) << hands << QString(expected);
    };
    row("after Return", "45 Return 35 Return", "35-38");
    row("to where it was", "45 Return 30 Return", "30-33");
    row("after Enter, twice", "45 KP_Enter KP_Enter 59 KP_Enter 31 KP_Enter", "31-33");
    row("Return again where there was no room", "45 Tab shift+Tab 53 Return Return", "47-50");
    row("stepped there and back", "45 Tab shift+Tab 53 Return Up Down", "47-50");
    row("after undo", "45 Return undo 31 Return", "31-33");
    row("after undo and redo", "45 Return undo redo 31 Return", "31-33");
    row("after undo of another correction", "45 Return 59 Return undo 31 Return", "31-33");
    row("after a look at another program", "45 away 31 Return", "31-33");
    row("after the keyboard was elsewhere", "35 Tab shift+Tab 36 Return", "36-38");
    row("its former place is taken", "45 Return neighbour 31 Return", "43-48");
    row("its former place is free again", "45 Return neighbour undo 31 Return", "31-33");
}

void PropertyPanelTest::correctedTimes()
{
    QFETCH(QString, hands);
    QFETCH(QString, expected);
    const QMediaBlockChunk *block = selectLineAmongOthers();
    auto *track = static_cast<QTrackItemChunk *>(block->getParent());
    const auto *field = focusTime(0);
    for (const QString &hand : hands.split(' ')) {
        bool isTime = false;
        const double seconds = hand.toDouble(&isTime);
        if (isTime) {
            RealInput::keys(keysFor(seconds));
            QTRY_COMPARE(field->time(), QTime(0, 0).addMSecs(int(seconds * 1000)));
        } else if (hand == "undo") {
            m_window->undo();
        } else if (hand == "redo") {
            m_window->redo();
        } else if (hand == "neighbour") {
            m_window->timeline->trackViewView()->trimBkChunk(
                track->timeIndex().startingAfter(qint64(35e6)), qint64(30.5e6), true);
        } else if (hand == "away") {
            QWidget other;
            QVERIFY(showActive(&other));
            QVERIFY(showActive(m_window.get()));
        } else {
            RealInput::key(hand);
        }
    }
    RealInput::key("Tab");
    QTRY_VERIFY(!field->hasFocus());
    QCOMPARE(timesAround(block).section(' ', 0, 0), expected);
    QCOMPARE(m_window->find<QVXDateTimeEdit>(1)->time().msecsSinceStartOfDay(),
             int(endOf(*block) / 1000));
    while (m_window->stack.canUndo())
        m_window->undo();
    QCOMPARE(timesAround(block), "30-33" + kOthers);
}

/// Whatever was typed before it, with a Return each.
void PropertyPanelTest::aCorrectionIsAsGoodAsTheFirstTime()
{
    QFETCH(unsigned int, seed);
    std::mt19937 random(seed);
    const QMediaBlockChunk *block = selectLineAmongOthers();
    const auto type = [&](int index, const QStringList &keys) {
        const auto *field = focusTime(index);
        RealInput::keys(keys + QStringList("Tab"));
        QTRY_VERIFY(!field->hasFocus());
    };
    for (const int index : {0, 1, 0, 1}) {
        QStringList keys;
        QStringList last;
        for (int time = 0; time < 3; ++time) {
            last = keysFor(random() % 1220 * 0.05) + QStringList("Return");
            keys += last;
        }
        type(index, keys);
        const QString corrected = timesAround(block);
        QVERIFY2(corrected.endsWith(kOthers), qPrintable(corrected));
        while (m_window->stack.canUndo())
            m_window->undo();
        QCOMPARE(timesAround(block), "30-33" + kOthers);
        type(index, last);
        QCOMPARE(timesAround(block), corrected);
        while (m_window->stack.canUndo())
            m_window->undo();
    }
}

void PropertyPanelTest::undoOnThePictureLeavesOtherLinesAlone()
{
    QMediaBlockChunk *dragged = m_window->addLine(makeLine("dragged"));
    QBaseSubtitleInfo line = makeLine("other");
    line.setFontSize(19.6);
    QMediaBlockChunk *other = m_window->addLine(line);
    m_window->select(dragged);
    const QBaseSubtitleInfo before = PanelWindow::lineOf(dragged);

    PanelWindow::lineOf(dragged).setPosition(0.3, 0.7);
    PanelWindow::lineOf(dragged).scaleX = 93.0;
    PanelWindow::lineOf(dragged).scaleY = 46.5;
    m_window->ctrl.OnGestureOpreatedChange(true);
    QCOMPARE(PanelWindow::lineOf(dragged).useAlignment, false);
    QCOMPARE(PanelWindow::lineOf(dragged).scaleX, 93.75);      // a whole size
    QCOMPARE(PanelWindow::lineOf(dragged).scaleY, 93.75 / 2);  // as stretched as before
    QCOMPARE(m_window->view->findChild<QButtonGroup *>()->checkedId(), -1);

    m_window->select(other);
    const QString otherContent = contentOf(PanelWindow::lineOf(other));
    const auto undoGesture = [&] {
        PanelWindow::lineOf(dragged) = before;
        m_window->ctrl.OnRefreshOpsitionUi(true);
    };
    undoGesture();
    QCOMPARE(contentOf(PanelWindow::lineOf(other)), otherContent);
    QCOMPARE(contentOf(PanelWindow::lineOf(dragged)), contentOf(before));

    // The panel follows when it shows that line.
    m_window->select(dragged);
    PanelWindow::lineOf(dragged).setPosition(0.3, 0.7);
    m_window->ctrl.OnGestureOpreatedChange(false);
    // From the free place to an alignment and back.
    const double x = PanelWindow::lineOf(dragged).posX;
    RealInput::click(m_window->alignment(8));
    QTRY_VERIFY(PanelWindow::lineOf(dragged).useAlignment);
    m_window->undo();
    QCOMPARE(PanelWindow::lineOf(dragged).useAlignment, false);
    QCOMPARE(PanelWindow::lineOf(dragged).posX, x);
    undoGesture();
    QCOMPARE(m_window->view->findChild<QButtonGroup *>()->checkedId(), 2);
    QVERIFY(m_window->find<QVXBaseSlider>(PanelWindow::Margin)->isEnabled());
}

void PropertyPanelTest::deletedLineIsForgotten()
{
    QMediaBlockChunk *block = m_window->addLine(makeLine("text"));
    m_window->select(block);
    RealInput::click(m_window->text());
    PanelWindow::type("ctrl+End 1");
    QTRY_COMPARE(PanelWindow::lineOf(block).text, QString("text1"));
    m_window->timeline->trackViewView()->deleteAllSelectBlock();
    QVERIFY(!m_window->ctrl.getCurBkChunk());
    PanelWindow::type("2 Tab");
    m_window->undo();
    QList<QMediaBlockChunk *> selected;
    m_window->timeline->trackManager(false)->getBlockChunkSelectList(selected, false);
    QCOMPARE(selected.size(), 1);
    QCOMPARE(PanelWindow::lineOf(selected.first()).text, QString("text1"));
    QVERIFY(m_window->ctrl.getCurBkChunk());
    m_window->timeline->recreateRefresh();
    QVERIFY(!m_window->ctrl.getCurBkChunk());
}

void PropertyPanelTest::goesWhileItHasTheFocus_data()
{
    QTest::addColumn<bool>("inText");
    QTest::newRow("text") << true;
    QTest::newRow("button") << false;
}

/// The address sanitizer notices who still listens to the controls.
void PropertyPanelTest::goesWhileItHasTheFocus()
{
    QFETCH(bool, inText);
    QMediaBlockChunk *block = m_window->addLine(makeLine("text"));
    m_window->select(block);
    RealInput::click(m_window->text());
    PanelWindow::type("ctrl+End 1");
    QTRY_COMPARE(PanelWindow::lineOf(block).text, QString("text1"));
    if (!inText) {
        RealInput::click(m_window->button("Reset"));
        QTRY_VERIFY(m_window->button("Reset")->hasFocus());
    }
    delete m_window->panel;
    QVERIFY(!QApplication::focusWidget());
}

void PropertyPanelTest::buttonsAndBackground()
{
    using Ctrl = QSubtitleProEditorCtrl;
    m_window->select(m_window->addLine(makeLine("text")));
    const struct
    {
        const char *button;
        void (Ctrl::*signal)();
    } buttons[] = {{"Apply to All", &Ctrl::emitOnBtnApplyALL},
                   {"Reset", &Ctrl::emitOnBtnReset},
                   {"Previous Subtitle (Ctrl+Left)", &Ctrl::emitOnBtnPreviousChunk},
                   {"Next Subtitle (Ctrl+Right)", &Ctrl::emitOnBtnNextChunk}};
    for (const auto &[name, signal] : buttons) {
        QSignalSpy spy(&m_window->ctrl, signal);
        RealInput::click(m_window->button(name));
        QTRY_COMPARE(spy.count(), 1);
    }

    RealInput::click(m_window->alignment(5));
    QTRY_VERIFY(!m_window->find<QVXBaseSlider>(PanelWindow::Margin)->isEnabled());
    QSignalSpy spy(&m_window->ctrl, &Ctrl::emitOnPlayPause);
    RealInput::click(m_window->find<QVXBaseSlider>(PanelWindow::Margin));
    RealInput::moveTo(m_window->view, QPoint(200, 235));
    RealInput::press(3);
    RealInput::release(3);
    QTest::qWait(100);
    QCOMPARE(spy.count(), 0);
    RealInput::click(m_window->view, QPoint(200, 235));
    QTRY_COMPARE(spy.count(), 1);
}

/// With GALLERY=folder in the environment the pictures are kept, to be looked at.
void PropertyPanelTest::looks()
{
    const QImage disabled = m_window->panel->grab().toImage();
    Gallery::keep("disabled", m_window->panel);
    // As that of the splitter, which concerns none of the controls.
    m_window->setStyleSheet("QSplitter::handle {background: red}");
    QCOMPARE(m_window->panel->grab().toImage(), disabled);
    m_window->select(m_window->addLine(makeLine("")));
    Gallery::keep("empty", m_window->panel);
    QBaseSubtitleInfo line =
        makeLine("The quick brown fox jumps over the lazy dog and runs away\n2");
    line.bold = 1;
    line.fontColor = 0xFFFFE000;
    line.boxColor = 0x8000A000;
    m_window->select(m_window->addLine(line));
    Gallery::keep("filled", m_window->panel);
    for (const int index : {PanelWindow::Family, PanelWindow::Size, PanelWindow::Outline}) {
        auto *box = m_window->find<QComboBoxEx>(index);
        box->showPopup();
        QTRY_VERIFY(box->view()->isVisible());
        Gallery::keep(QString("list%1").arg(index), box->view()->window());
        box->hidePopup();
    }

    const auto separator = [this] {
        const QImage strip = m_window->panel->grab(QRect(100, 386, 1, 1)).toImage();
        return strip.pixelColor(0, 0) == QColor(224, 224, 224);
    };
    QVERIFY(!separator());
    m_window->panel->resize(376, 300);
    QTRY_VERIFY(m_window->panel->grab(QRect(100, 250, 1, 1)).toImage().pixelColor(0, 0) ==
                QColor(224, 224, 224));
    QTRY_VERIFY(m_window->panel->findChild<QScrollArea *>()->verticalScrollBar()->isVisible());
    Gallery::keep("scrolled", m_window->panel);
}

static const RegisterTest<PropertyPanelTest> s_registered("asan slow");

#include "PropertyPanelTest.moc"
