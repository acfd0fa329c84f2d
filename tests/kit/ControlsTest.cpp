#include "ActiveWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include "QVXBaseButton.h"
#include "QVXBaseSlider.h"
#include "QVXCheckBox.h"
#include "QVXDateTimeEdit.h"
#include "QVXDoubleSpinBox.h"
#include "QVXLineEdit.h"
#include "QVXProjectPath.h"
#include "QVXRadioButton.h"
#include "QVXSpinBox.h"
#include "QVXTextEdit.h"

#include <QClipboard>
#include <QMimeData>
#include <QPainter>
#include <QScrollBar>
#include <QShortcut>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

#include <functional>

Q_DECLARE_METATYPE(QMouseEvent *)

namespace {

const QColor kNormal(10, 200, 30), kHover(220, 210, 20), kPressed(30, 40, 220),
    kDisabled(120, 110, 100);

QString picture(const QString &name)
{
    return QVXProjectPath::getResourcePath("") + "/image/" + name;
}

QColor colorAt(QWidget &widget, const QPoint &position)
{
    return widget.grab().toImage().pixelColor(position * widget.devicePixelRatio());
}

}  // namespace

/// The basic controls under a real mouse and keyboard.
class ControlsTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        qRegisterMetaType<QMouseEvent *>("QMouseEvent*");
        QImage strip(4 * 60, 48, QImage::Format_RGB32);
        QPainter painter(&strip);
        int cell = 0;
        for (const QColor &color : {kNormal, kHover, kPressed, kDisabled})
            painter.fillRect(60 * cell++, 0, 60, 48, color);
        painter.end();
        m_strip = m_folder.filePath("strip.png");
        QVERIFY(strip.save(m_strip));
    }

    void init()
    {
        // Without a frame it stands where it is put, and the pointer finds it at once.
        m_window = std::make_unique<QWidget>(nullptr, Qt::Window | Qt::FramelessWindowHint);
        m_window->setGeometry(200, 200, 400, 300);
        QVERIFY(showActive(m_window.get()));
        // Qt misses the pointer in a window that opens under it.
        RealInput::moveTo(m_window.get(), {-50, -50});
    }

    void buttonShowsItsState()
    {
        QVXBaseButton button(m_window.get());
        QVERIFY(!button.setButtonImage(m_folder.filePath("missing.png"), true));
        QVERIFY(button.setButtonImage(m_strip, true));
        QCOMPARE(button.size(), QSize(30, 24));
        button.resize(80, 25);
        button.move(20, 20);
        button.show();
        const auto shown = [&button] {
            return colorAt(button, {40, 12});
        };
        QTRY_COMPARE(shown(), kNormal);
        RealInput::moveTo(&button);
        QTRY_COMPARE(shown(), kHover);

        QSignalSpy down(&button, &QVXBaseButton::mouseDown);
        QSignalSpy moved(&button, &QVXBaseButton::mouseMove);
        QSignalSpy clicked(&button, &QVXBaseButton::clicked);
        RealInput::moveTo(&button, {7, 9});
        RealInput::press();
        QTRY_COMPARE(shown(), kPressed);
        RealInput::moveTo(&button, {50, 9});
        QTRY_VERIFY(!moved.isEmpty());
        QCOMPARE(down.at(0).at(1).toInt(), 7);
        QCOMPARE(moved.last().at(1).toInt(), 7);
        RealInput::release();
        QTRY_COMPARE(clicked.size(), 1);

        button.setCheckable(true);
        button.setChecked(true);
        QCOMPARE(shown(), kPressed);
        button.setEnabled(false);
        QCOMPARE(shown(), kDisabled);
    }

    void buttonKeepsItsTextInTheRectangle()
    {
        QVXBaseButton button(m_window.get());
        QVERIFY(button.setButtonImage(m_strip, true));
        button.resize(100, 25);
        button.setTextColor(Qt::black, Qt::black, Qt::black, Qt::black);
        button.setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
        button.setText("MMMMMMMMMMMMMMMMMMMMMMMMM");
        const auto darkColumns = [&button] {
            const QImage image = button.grab().toImage();
            QPair<int, int> columns(-1, -1);
            for (int x = 0; x < image.width(); ++x) {
                for (int y = 0; y < image.height(); ++y) {
                    if (image.pixelColor(x, y).green() < 60) {
                        columns = {columns.first < 0 ? x : columns.first, x};
                        break;
                    }
                }
            }
            return columns;
        };
        button.setTextRect({10, 0, 0, 0});  // to the right edge
        QVERIFY(darkColumns().first >= 10 && darkColumns().first < 14);
        QVERIFY(darkColumns().second > 80);
        button.setTextRect({10, 0, 50, 0});
        QVERIFY(darkColumns().second < 60);
    }

    void fieldsDrawTheStripOnlyByTheirEnabledState_data()
    {
        QTest::addColumn<int>("kind");
        QTest::newRow("line edit") << 0;
        QTest::newRow("spin box") << 1;
        QTest::newRow("double spin box") << 2;
        QTest::newRow("time edit") << 3;
        QTest::newRow("text edit") << 4;
    }
    void fieldsDrawTheStripOnlyByTheirEnabledState()
    {
        QFETCH(int, kind);
        QWidget *field = nullptr;
        const auto make = [&](auto *control) {
            control->setBackgroundImage(m_strip);
            field = control;
        };
        switch (kind) {
        case 0:
            make(new QVXLineEdit(m_window.get()));
            break;
        case 1:
            make(new QVXSpinBox(m_window.get()));
            break;
        case 2:
            make(new QVXDoubleSpinBox(m_window.get()));
            break;
        case 3:
            make(new QVXDateTimeEdit(m_window.get()));
            break;
        default:
            make(new QVXTextEdit(m_window.get()));
            break;
        }
        field->setGeometry(20, 20, 200, 40);
        field->show();
        RealInput::moveTo(field);
        QTRY_VERIFY(field->underMouse());
        for (const QPoint place : {QPoint(1, 1), QPoint(150, 20), QPoint(198, 38)})
            QCOMPARE(colorAt(*field, place), kNormal);
        field->setEnabled(false);
        QCOMPARE(colorAt(*field, {150, 20}), kDisabled);
    }

    void lineEditStaysPlainWithoutItsImage()
    {
        QVXLineEdit edit(m_window.get());
        edit.setBackgroundImage(m_strip);
        QCOMPARE(edit.textMargins(), QMargins(3, 0, 2, 0));
        edit.setTextMargins(5, 0, 0, 0);
        edit.setBackgroundImage(QString());
        QVERIFY(!edit.hasFrame());
        QCOMPARE(edit.textMargins(), QMargins(5, 0, 0, 0));
        QVERIFY(!edit.isCustomDraw());

        // Callers copy the palette and set it back with another colour.
        edit.setBackgroundImage(m_strip);
        QPalette palette = edit.palette();
        palette.setColor(QPalette::Text, Qt::red);
        edit.setPalette(palette);
        edit.resize(100, 20);
        QCOMPARE(edit.palette().color(QPalette::PlaceholderText), QColor(Qt::red));
        QCOMPARE(colorAt(edit, {90, 10}), kNormal);
    }

    /// Listeners take a change only from the control that has the keyboard focus.
    void arrowsGiveTheFocusBeforeTheValue()
    {
        QVXDoubleSpinBox spin(m_window.get());
        QVXDateTimeEdit time(m_window.get());
        QVXLineEdit other(m_window.get());
        time.setDisplayFormat("hh:mm:ss:zzz");
        time.setDateTime(QDateTime::fromMSecsSinceEpoch(0, Qt::UTC));
        int y = 10;
        for (QAbstractSpinBox *box : std::initializer_list<QAbstractSpinBox *>{&spin, &time}) {
            box->setGeometry(10, y, 120, 22);
            y += 40;
            box->show();
        }
        spin.setUpAndDownBtnImage(picture("common/btn_up.png"), picture("common/btn_down.png"),
                                  true);
        time.setUpAndDownBtnImage(picture("common/btn_up.png"), picture("common/btn_down.png"),
                                  true);
        other.move(10, 200);
        other.show();
        other.setFocus();

        QStringList events;
        connect(&spin, &QVXDoubleSpinBox::emitStartEditing, this, [&] { events << "editing"; });
        connect(&spin, qOverload<double>(&QDoubleSpinBox::valueChanged), this,
                [&] { events << (spin.hasFocus() ? "value with focus" : "value"); });
        connect(&time, &QDateTimeEdit::timeChanged, this,
                [&] { events << (time.hasFocus() ? "time with focus" : "time"); });
        RealInput::click(&spin, {110, 5});
        QTRY_COMPARE(events, QStringList({"editing", "value with focus"}));
        QCOMPARE(spin.value(), 1.0);
        RealInput::click(&time, {110, 5});
        QTRY_COMPARE(events.last(), QString("time with focus"));
        QVERIFY(time.time() > QTime(0, 0));

        // The arrow repeats while it is held, and stops at the end of the range.
        spin.setRange(-2, 2);
        RealInput::moveTo(&spin, {110, 17});
        RealInput::press();
        QTRY_COMPARE(spin.value(), -2.0);
        RealInput::release();
        spin.setReadOnly(true);
        const QTime before = time.time();
        RealInput::click(&spin, {110, 5});
        RealInput::click(&time, {110, 5});
        QTRY_VERIFY(time.time() > before);
        QCOMPARE(spin.value(), -2.0);
    }

    void aReadOnlyTimeStays()
    {
        QVXDateTimeEdit field(m_window.get());
        field.setDisplayFormat("hh:mm:ss:zzz");
        field.setTime(QTime(1, 2, 3));
        field.setReadOnly(true);
        QTest::keyClicks(&field, "2:10:15:5");
        QCOMPARE(field.time(), QTime(1, 2, 3));
    }

    void stepsOfATime_data()
    {
        QTest::addColumn<QString>("from");
        QTest::addColumn<QString>("hands");
        QTest::addColumn<QString>("to");
        const auto row = [](const char *name, const char *from, const char *hands, const char *to) {
            QTest::newRow(name) << from << hands << to;
        };
        row("no part chosen", "01:02:03:004", "up up", "01:02:05:004");
        row("no part chosen, wheel", "01:02:03:004", "wheel", "01:02:04:004");
        row("clicked part", "01:02:03:004", "minutes up Up wheel", "01:05:03:004");
        row("part of an earlier visit", "01:02:03:004", "minutes elsewhere down", "01:02:02:004");
        row("part chosen by keys", "01:02:03:004", "up ctrl+Left Up", "01:03:04:004");
        row("typed part", "01:02:03:004", "minutes 5 Up", "01:06:03:004");
        row("tab", "01:02:03:004", "Tab up Up", "03:02:03:004");
        row("over the full minute", "00:00:59:500", "up", "00:01:00:500");
        row("over the full hour", "00:59:59:999", "up", "01:00:00:999");
        row("back over the full hour", "02:00:00:000", "down Down", "01:59:58:000");
        row("minutes over the full hour", "01:00:00:000", "minutes Down", "00:59:00:000");
        row("many", "00:00:55:000", "up Page_Up", "00:01:06:000");
        row("end of the range", "23:59:57:500", "up Page_Up up", "23:59:59:500");
        row("start of the range", "00:00:01:500", "down down Down", "00:00:00:500");
    }
    void stepsOfATime()
    {
        QFETCH(QString, from);
        QFETCH(QString, hands);
        QFETCH(QString, to);
        QVXDateTimeEdit field(m_window.get());
        QVXLineEdit other(m_window.get());
        field.setDisplayFormat("hh:mm:ss:zzz");
        field.setTime(QTime::fromString(from, field.displayFormat()));
        field.setUpAndDownBtnImage(picture("common/btn_up.png"), picture("common/btn_down.png"),
                                   true);
        field.setGeometry(10, 10, 200, 22);
        other.move(10, 100);
        field.show();
        other.show();
        other.setFocus();
        const auto *text = field.findChild<QLineEdit *>();
        const QPoint minutes(text->fontMetrics().horizontalAdvance("00:0") + 2, 10);
        for (const QString &hand : hands.split(' ')) {
            if (hand == "up") {
                RealInput::click(&field, {190, 5});
            } else if (hand == "down") {
                RealInput::click(&field, {190, 17});
            } else if (hand == "minutes") {
                RealInput::click(text, minutes);
            } else if (hand == "elsewhere") {
                RealInput::click(&other);
            } else if (hand == "wheel") {
                RealInput::moveTo(&field);
                RealInput::press(4);
                RealInput::release(4);
            } else {
                RealInput::key(hand);
            }
        }
        RealInput::click(&other);
        RealInput::key("a");  // arrives after the steps
        QTRY_COMPARE(other.text(), QString("a"));
        QCOMPARE(field.text(), to);
    }

    /// A program that hangs can keep its answer back for many seconds.
    void onlyAPastedTimeAsksForTheClipboard()
    {
        struct Copied : QMimeData
        {
            QVariant retrieveData(const QString &type, QVariant::Type as) const override
            {
                ++m_requests;
                return QMimeData::retrieveData(type, as);
            }
            mutable int m_requests = 0;
        };
        auto *copied = new Copied;
        copied->setText("2:10:15,5");
        QApplication::clipboard()->setMimeData(copied);
        QVXDateTimeEdit field(m_window.get());
        field.setDisplayFormat("hh:mm:ss:zzz");
        field.setTime(QTime(1, 2, 3));
        field.show();
        field.setFocus();
        RealInput::keys({"End", "space", "x", "Home", "Right", "Right", "Right", "BackSpace"});
        QInputMethodEvent composed;
        composed.setCommitString(QString::fromUtf8("："));
        QApplication::sendEvent(&field, &composed);
        RealInput::keys({"Up"});  // arrives after them
        QTRY_VERIFY(field.time() != QTime(1, 2, 3));
        QCOMPARE(copied->m_requests, 0);
        RealInput::key("ctrl+v");
        QTRY_COMPARE(field.time(), QTime(2, 10, 15, 500));
        QVERIFY(copied->m_requests > 0);
    }

    void wheelNeedsTheFocusWhenThePolicySaysSo()
    {
        QVXDoubleSpinBox spin(m_window.get());
        QVXLineEdit other(m_window.get());
        spin.setGeometry(10, 10, 100, 22);
        other.move(10, 100);
        spin.show();
        other.show();
        other.setFocus();
        spin.setWheelEnablePolicy(QVXDoubleSpinBox::WheelWithFocus);
        RealInput::moveTo(&spin);
        RealInput::press(4);
        RealInput::release(4);
        RealInput::key("a");  // arrives after the wheel
        QTRY_COMPARE(other.text(), QString("a"));
        QCOMPARE(spin.value(), 0.0);
        spin.setFocus();
        RealInput::press(4);
        RealInput::release(4);
        QTRY_COMPARE(spin.value(), 1.0);
    }

    /// Shortcuts of the menu bar must not take the keys of a field that is being edited.
    void fieldsKeepTheirKeysFromShortcuts()
    {
        QVXLineEdit line(m_window.get());
        QVXSpinBox spin(m_window.get());
        QVXTextEdit text(m_window.get());
        QVXBaseButton button(m_window.get());
        int fired = 0;
        for (const char *keys : {"Return", "Ctrl+Y", "Alt+Return"}) {
            auto *shortcut = new QShortcut(QKeySequence(keys), m_window.get());
            connect(shortcut, &QShortcut::activated, this, [&fired] { ++fired; });
        }
        int y = 0;
        for (QWidget *control : std::initializer_list<QWidget *>{&line, &spin, &text, &button}) {
            control->setGeometry(10, y += 50, 100, 40);
            control->show();
        }
        line.setFocus();
        QSignalSpy accepted(&line, &QLineEdit::returnPressed);
        RealInput::key("a");
        QTRY_COMPARE(line.text(), QString("a"));
        RealInput::key("ctrl+z");
        QTRY_COMPARE(line.text(), QString());
        RealInput::key("ctrl+y");
        QTRY_COMPARE(line.text(), QString("a"));
        RealInput::key("Return");
        QTRY_COMPARE(accepted.size(), 1);

        spin.setFocus();
        QSignalSpy finished(&spin, &QSpinBox::editingFinished);
        RealInput::key("Return");
        QTRY_COMPARE(finished.size(), 1);

        text.setFocus();
        RealInput::key("b");
        QTRY_COMPARE(text.textEdit()->toPlainText(), QString("b"));
        RealInput::key("ctrl+z");
        QTRY_COMPARE(text.textEdit()->toPlainText(), QString());
        RealInput::key("ctrl+y");
        QTRY_COMPARE(text.textEdit()->toPlainText(), QString("b"));
        QCOMPARE(fired, 0);

        RealInput::key("alt+Return");
        QTRY_COMPARE(fired, 1);
        button.setFocus();
        RealInput::key("Return");
        RealInput::key("ctrl+y");
        QTRY_COMPARE(fired, 3);
    }

    void focusMovedByKeysIsSeen()
    {
        QVXLineEdit first(m_window.get());
        QVXBaseButton button(m_window.get());
        button.setButtonImage(m_strip, true);
        QVXCheckBox box(m_window.get());
        box.setCheckImage(picture("common/btn_check.png"), picture("common/btn_uncheck.png"),
                          QString(), false);
        box.setText("Box");
        QVXCheckBox toggle(m_window.get());
        toggle.setCheckImage(picture("Menu/button_on.png"), picture("Menu/button_off.png"),
                             QString(), true);
        int y = 0;
        for (QWidget *control : std::initializer_list<QWidget *>{&first, &button, &box, &toggle}) {
            control->move(10, y += 60);
            control->show();
        }
        const QImage plainBox = box.grab().toImage();
        const QColor ground = colorAt(toggle, {0, 0});
        button.setFocus(Qt::MouseFocusReason);
        QCOMPARE(colorAt(button, {15, 12}), kNormal);
        first.setFocus();
        RealInput::key("Tab");
        QTRY_COMPARE(colorAt(button, {15, 12}), kHover);
        RealInput::key("Tab");
        QTRY_VERIFY(box.grab().toImage() != plainBox);
        QCOMPARE(colorAt(button, {15, 12}), kNormal);
        // Without a text the frame goes round the picture.
        RealInput::key("Tab");
        QTRY_VERIFY(colorAt(toggle, {1, 0}) != ground);
        QVERIFY(colorAt(toggle, {toggle.width() - 2, toggle.height() - 1}) != ground);
    }

    void textEditTakesTheLookOfItsFrame()
    {
        QVXTextEdit text(m_window.get());
        QSignalSpy changed(&text, &QVXTextEdit::textChanged);
        QSignalSpy started(text.baseTextEdit(), &QVXBaseTextEdit::emitStartEditing);
        QSignalSpy finished(text.baseTextEdit(), &QVXBaseTextEdit::editingFinished);
        text.setBackgroundImage(m_strip);
        text.setEditMargins(5, 2, 7, 3);
        text.resize(200, 60);
        text.show();
        QCOMPARE(text.textEdit()->geometry(), QRect(5, 2, 188, 55));
        QFont font;
        font.setPixelSize(17);
        text.setFont(font);
        QPalette palette = text.palette();
        palette.setColor(QPalette::Text, Qt::red);
        text.setPalette(palette);
        QCOMPARE(text.textEdit()->font().pixelSize(), 17);
        QCOMPARE(text.textEdit()->palette().color(QPalette::Text), QColor(Qt::red));
        text.textEdit()->setPlainText("two\nlines");
        QCOMPARE(changed.last().first().toString(), QString("two\nlines"));
        text.setFocus();
        QTRY_COMPARE(started.size(), 1);
        text.clearFocus();
        m_window->setFocus();
        QTRY_COMPARE(finished.size(), 1);
    }

    void checkBoxFitsItsTextUntilItIsSized()
    {
        QVXCheckBox box(m_window.get());
        box.setCheckImage(picture("common/btn_check.png"), picture("common/btn_uncheck.png"),
                          picture("common/btn_partially.png"), false);
        QCOMPARE(box.size(), QSize(14, 14));
        box.setText("Don't show this message again");
        const int textWidth = box.fontMetrics().horizontalAdvance(box.text());
        // Qt has two ways to round the width of a text.
        QVERIFY(qAbs(box.width() - (14 + 5 + textWidth)) <= 1);
        QFont font = box.font();
        font.setPixelSize(20);
        box.setFont(font);
        QVERIFY(box.width() > 14 + 5 + textWidth);
        box.show();
        RealInput::click(&box, {box.width() - 4, box.height() / 2});
        QTRY_VERIFY(box.isChecked());

        box.resize(120, 30);
        box.setText("Another text");
        QCOMPARE(box.size(), QSize(120, 30));
        box.adjustSize();
        QCOMPARE(box.size(), box.sizeHint());
        box.setText("Follows its text again");
        QCOMPARE(box.size(), box.sizeHint());

        // Only picture and text can be clicked.
        QVXRadioButton radio(m_window.get());
        radio.setCheckImage(picture("common/Edit_selections_yes.png"),
                            picture("common/Edit_selections_no.png"), false, false);
        radio.setGeometry(10, 100, 200, 30);
        radio.setText("Radio");
        radio.show();
        QSignalSpy clicked(&radio, &QVXRadioButton::clicked);
        RealInput::click(&radio, {190, 15});
        RealInput::click(&radio, {5, 15});
        QTRY_VERIFY(radio.isChecked());
        QCOMPARE(clicked.size(), 1);
    }

    void sliderTellsPressValueAndRelease()
    {
        QVXBaseSlider slider(m_window.get());
        slider.setGeometry(20, 20, 70, 20);
        slider.setRange(0, 745);
        slider.setOffset(5, 10);
        slider.setBtnImage(picture("Toolbar/slider_fit_btn.png"));
        slider.show();
        QStringList events;
        connect(&slider, &QVXBaseSlider::sendPressEvent, this,
                [&] { events << QString("press at %1").arg(slider.value()); });
        connect(&slider, &QVXBaseSlider::valueChanged, this, [&] { events << "value"; });
        connect(&slider, &QVXBaseSlider::sendProgressValue, this,
                [&](double part) { events << QString("part %1").arg(part); });
        connect(&slider, &QVXBaseSlider::sendReleseEvent, this, [&] { events << "release"; });

        slider.setValue(149);  // a fifth of the bar, which is 55 wide
        QCOMPARE(events, QStringList("value"));
        slider.setValue(149.0000001);
        slider.setValue(149);
        QCOMPARE(events.size(), 1);
        events.clear();

        // The handle alone changes nothing; it stands at x 16.
        RealInput::click(&slider, {18, 10});
        QTRY_COMPARE(events, QStringList({"press at 149", "release"}));
        events.clear();

        RealInput::click(&slider, {38, 10});  // 33 of 55
        QTRY_COMPARE(events, QStringList({"press at 149", "value", "part 0.6", "release"}));
        QCOMPARE(slider.value(), 447.0);

        // A drag keeps the grip on the handle and ends with the range.
        RealInput::moveTo(&slider, {40, 10});
        RealInput::press();
        RealInput::moveTo(&slider, {51, 10});
        QTRY_COMPARE(slider.value(), 596.0);
        RealInput::moveTo(&slider, {200, 10});
        QTRY_COMPARE(slider.value(), 745.0);
        RealInput::release();
        QTRY_COMPARE(events.last(), QString("release"));
        slider.setRange(0, 100);
        QCOMPARE(slider.value(), 100.0);

        // A drag also ends when the slider cannot see it.
        RealInput::moveTo(&slider, {59, 10});
        RealInput::press();
        QTRY_VERIFY(events.last().startsWith("press"));
        slider.setEnabled(false);
        RealInput::release();
        RealInput::moveTo(&slider, {58, 10});
        QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::NoButton);
        slider.setEnabled(true);
        RealInput::moveTo(&slider, {20, 10});
        QTRY_COMPARE(events.last(), QString("release"));
        QCOMPARE(slider.value(), 100.0);
    }

private:
    QTemporaryDir m_folder;
    QString m_strip;
    std::unique_ptr<QWidget> m_window;
};

static const RegisterTest<ControlsTest> s_registered;

#include "ControlsTest.moc"
