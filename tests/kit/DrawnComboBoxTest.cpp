#include "ActiveWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include "QComboBoxItemDelegate.h"
#include "QVXBaseButton.h"
#include "QVXComboBox.h"
#include "QVXComboBoxItem.h"
#include "QVXProjectPath.h"
#include "QVXSDComboBox.h"

#include <QAbstractItemView>
#include <QLineEdit>
#include <QListWidget>
#include <QSignalSpy>
#include <QTest>
#include <QWheelEvent>

#include <memory>

namespace {

const QColor kSelected(0, 105, 191);

QString image(const char *name)
{
    return QVXProjectPath::getResourcePath("") + "/image/common/" + name;
}

/// What both boxes get from the application's look.
template <class Box>
void useProjectLook(Box *box)
{
    box->setBackgroundImage(image("cmb_common.png"));
    box->setButtonImage(image("btn_arrow.png"), true);
    box->resize(120, 22);
    box->setBtnMargins(102, -1, 0, 0);
    box->setDrawTextMargins(8, 0, 20, 1);
    box->setBtnMode(true);
    box->setItemHeight(22);
    box->setItemBorder(1, QColor(176, 210, 237));
    box->setItemBgColor(Qt::white);
    box->setItemSelectedColor(kSelected);
    box->setItemTextMargins(8, 0, 8, 0);
}

}  // namespace

/// Both drawn combo boxes, as the application dresses them, under a real mouse.
class DrawnComboBoxTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QApplication::setDoubleClickInterval(100); }
    void init()
    {
        m_simple = std::make_unique<QVXSDComboBox>();
        useProjectLook(m_simple.get());
        m_simple->addItems({"One", "Two", "Three"});
        m_widgets = std::make_unique<QVXComboBox>();
        useProjectLook(m_widgets.get());
        m_widgets->addItems({"One", "Two", "Three"});
    }
    void cleanup()
    {
        m_simple.reset();
        m_widgets.reset();
    }

    void clicks_data()
    {
        QTest::addColumn<bool>("simple");
        QTest::addColumn<bool>("editable");
        QTest::addColumn<QPoint>("place");
        for (bool simple : {true, false}) {
            const QByteArray name = simple ? "simple" : "with widgets";
            QTest::newRow(name + ", text") << simple << false << QPoint(30, 11);
            QTest::newRow(name + ", button") << simple << false << QPoint(110, 11);
            QTest::newRow(name + ", editable, button") << simple << true << QPoint(104, 11);
        }
    }
    void clicks()
    {
        QFETCH(bool, simple);
        QFETCH(bool, editable);
        QFETCH(QPoint, place);
        DrawnComboBox *box = this->box(simple);
        if (editable)
            box->setEditable(true);
        show(box);
        QCOMPARE(box->currentText(), QString("One"));

        RealInput::click(box, place);
        QTRY_VERIFY(box->view()->isVisible());
        const QRect popup = box->view()->window()->geometry();
        QVERIFY(popup.top() >= box->mapToGlobal(QPoint(0, 20)).y());
        const QPoint row = box->view()->visualRect(box->model()->index(1, 0)).center();
        QCOMPARE(box->view()->visualRect(box->model()->index(1, 0)).height(), 22);
        QCOMPARE(box->view()->window()->grab().toImage().pixelColor(0, 5), QColor(176, 210, 237));
        RealInput::moveTo(box->view()->viewport(), row);
        QTRY_COMPARE(box->view()->viewport()->grab().toImage().pixelColor(2, row.y()), kSelected);
        // A release soon after the press that opened the popup belongs to that press.
        QTest::qWait(QApplication::doubleClickInterval() + 50);
        RealInput::click(box->view()->viewport(), row);
        QTRY_COMPARE(box->currentText(), QString("Two"));
        QTRY_VERIFY(!box->view()->isVisible());
        QCOMPARE(box->drawText(), QString("Two"));
        QCOMPARE(box->toolTip(), QString("Two"));

        // A click on the open box closes it and does not open it again.
        RealInput::click(box, place);
        QTRY_VERIFY(box->view()->isVisible());
        RealInput::click(box, place);
        QTRY_VERIFY(!box->view()->isVisible());
        QTest::qWait(300);
        QVERIFY(!box->view()->isVisible());
        QCOMPARE(QApplication::focusWidget(), box);
        RealInput::moveTo(box, {400, 400});
        QTRY_COMPARE(box->grab().toImage().pixelColor(50, 2), QColor(Qt::white));
    }

    void keysMarkTheRowThatTheyChoose_data()
    {
        QTest::addColumn<bool>("simple");
        QTest::newRow("simple") << true;
        QTest::newRow("with widgets") << false;
    }
    void keysMarkTheRowThatTheyChoose()
    {
        QFETCH(bool, simple);
        DrawnComboBox *box = this->box(simple);
        show(box);
        // The mouse only rests where the last row will be.
        RealInput::moveTo(box, {30, 80});
        RealInput::key("space");
        QTRY_VERIFY(box->view()->isVisible());
        const auto marked = [box] {
            const QImage rows = box->view()->viewport()->grab().toImage();
            QString text;
            for (int row = 0; row < 3; ++row)
                text += rows.pixelColor(2, 11 + 22 * row) == kSelected ? 'x' : '-';
            return text;
        };
        QTRY_COMPARE(marked(), QString("x--"));
        RealInput::key("Down");
        QTRY_COMPARE(marked(), QString("-x-"));
        RealInput::moveTo(box, {32, 82});
        QTRY_COMPARE(marked(), QString("--x"));
        RealInput::key("Up");
        QTRY_COMPARE(marked(), QString("-x-"));
        RealInput::key("Return");
        QTRY_VERIFY(!box->view()->isVisible());
        QCOMPARE(box->currentText(), QString("Two"));
    }

    void typingLeavesAClosedBoxAlone()
    {
        show(m_widgets.get());
        m_widgets->setFocus();
        QTest::keyClicks(m_widgets.get(), "xyz");
        QTest::keyClick(m_widgets.get(), Qt::Key_Return);
        QCOMPARE(m_widgets->currentText(), QString("One"));
        QCOMPARE(m_widgets->count(), 3);
        QTest::keyClick(m_widgets.get(), Qt::Key_Down);
        QCOMPARE(m_widgets->drawText(), QString("Two"));
    }

    void editableBoxKeepsItsLineEdit()
    {
        m_simple->setEditable(true);
        m_simple->InitMacStyle();
        m_simple->setTextColor(Qt::red, Qt::red, Qt::red, Qt::green);
        show(m_simple.get());
        QVERIFY(m_simple->lineEdit() && m_simple->lineEdit()->isVisible());
        QTRY_COMPARE(m_simple->lineEdit()->geometry(), QRect(8, 0, 92, 21));
        const auto hasColor = [&](QColor color) {
            const QImage text = m_simple->grab().toImage();
            for (int y = 3; y < 19; ++y) {
                for (int x = 8; x < 60; ++x) {
                    if (text.pixelColor(x, y) == color)
                        return true;
                }
            }
            return false;
        };
        QVERIFY(hasColor(Qt::red));
        m_simple->lineEdit()->selectAll();
        QTest::keyClicks(m_simple->lineEdit(), "25");
        QCOMPARE(m_simple->currentText(), QString("25"));
        m_simple->setEnabled(false);
        QTRY_VERIFY(hasColor(Qt::green));
        QVERIFY(!hasColor(Qt::red));
        m_simple->setCurrentIndex(2);
        QTRY_COMPARE(m_simple->lineEdit()->geometry(), QRect(8, 0, 92, 21));
    }

    void buttonStaysWhereItWasPlaced()
    {
        const auto *button = m_simple->findChild<QVXBaseButton *>();
        show(m_simple.get());
        QCOMPARE(button->pos(), QPoint(102, 2));
        m_simple->resize(160, 40);
        QCOMPARE(button->pos(), QPoint(102, 2));
        m_simple->setBtnMargins(-1, -1, 4, 0);
        m_simple->setButtonKeepSize(false);
        QCOMPARE(button->geometry(), QRect(138, 11, 18, 29));
    }

    void wheelGoesOneEntryForEachStep_data()
    {
        QTest::addColumn<QVector<QPoint>>("angles");  // of the events
        QTest::addColumn<int>("entry");               // from the fifth of ten
        const auto row = [](const char *name, const QVector<QPoint> &angles, int entry) {
            QTest::newRow(name) << angles << entry;
        };
        row("notches", {{0, -120}, {0, -120}, {0, 120}}, 5);
        row("light touch", {{0, -60}, {3, -59}}, 4);
        row("swipe down", QVector<QPoint>(40, {4, -9}), 7);
        row("swipe up", QVector<QPoint>(40, {-4, 9}), 1);
        row("sideways", QVector<QPoint>(40, {-9, 4}), 4);
        row("there and back", QVector<QPoint>(20, {0, -9}) + QVector<QPoint>(20, {0, 9}), 4);
        row("notch after a touch", {{0, 110}, {0, -120}}, 5);
    }
    void wheelGoesOneEntryForEachStep()
    {
        QFETCH(QVector<QPoint>, angles);
        m_simple->addItems({"4", "5", "6", "7", "8", "9", "10"});
        m_simple->setCurrentIndex(4);
        for (const QPoint &angle : angles)
            QVERIFY(turnWheel(angle));  // what is no step does not scroll the parent either
        QTEST(m_simple->currentIndex(), "entry");
    }

    void wheelNeedsTheFocus()
    {
        QWidget window;
        QLineEdit other(&window);
        m_simple->setParent(&window);
        m_simple->move(0, 40);
        m_simple->setWheelEnablePolicy(QVXBaseRectImageDraw::WheelWithFocus);
        show(&window);
        other.setFocus();
        QVERIFY(!turnWheel({0, -120}));
        QCOMPARE(m_simple->currentIndex(), 0);
        m_simple->setFocus();
        QVERIFY(turnWheel({0, -120}));
        QCOMPARE(m_simple->currentIndex(), 1);
        m_simple->setParent(nullptr);
    }

    void rulesAreCut_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("found");
        QTest::addColumn<QString>("left");
        QTest::newRow("whole rule, once") << "a{x:1}b{x:2}a{x:3}" << true << "b{x:2}a{x:3}";
        QTest::newRow("no such rule") << "b{x:2}" << false << "b{x:2}";
        QTest::newRow("no end") << "}a{x:1" << true << "}1";
    }
    void rulesAreCut()
    {
        QFETCH(QString, text);
        QTEST(QVXComboBox::cutStyleString(text, "a{x:", "}"), "found");
        QTEST(text, "left");
    }

    void borderRuleIsReplaced()
    {
        for (QComboBox *box :
             {static_cast<QComboBox *>(m_simple.get()), static_cast<QComboBox *>(m_widgets.get())})
            QCOMPARE(box->styleSheet().count("border: 1px solid #b0d2ed"), 1);
        m_simple->setItemBorder(2, Qt::red);
        m_widgets->setItemBorder(2, Qt::red);
        for (QComboBox *box : {static_cast<QComboBox *>(m_simple.get()),
                               static_cast<QComboBox *>(m_widgets.get())}) {
            QCOMPARE(box->styleSheet().count("border: "), 1);
            QVERIFY(box->styleSheet().contains("border: 2px solid #ff0000}"));
        }
    }

    void spacingAndSeparators()
    {
        m_widgets->setItemSpacing(4, Qt::red);
        m_widgets->setSeparatorColor(Qt::green);
        m_widgets->setItemSeparator(1, true);
        show(m_widgets.get());
        m_widgets->showPopup();
        QList<int> heights;
        for (int row = 0; row < 3; ++row)
            heights << m_widgets->view()->visualRect(m_widgets->model()->index(row, 0)).height();
        QCOMPARE(heights, QList<int>({24, 27, 24}));
        const QImage image = m_widgets->view()->viewport()->grab().toImage();
        const int y[] = {21, 22, 23, 24, 25, 26, 47, 48, 49, 50, 51, 52, 53};
        const char *expected = "srrrrwwrrgrrw";
        for (int i = 0; i < 13; ++i) {
            const QColor color = expected[i] == 'r'   ? Qt::red
                                 : expected[i] == 'g' ? Qt::green
                                 : expected[i] == 's' ? kSelected
                                                      : Qt::white;
            QCOMPARE(image.pixelColor(3, y[i]), color);
        }
    }

    // With a hover colour, the selected one marks the current row.
    void hoverAndCurrentRow()
    {
        m_widgets->setItemHoverColor(Qt::yellow);
        m_widgets->setCurrentIndex(2);
        m_widgets->setPopupOffestPoint({-3, 0});
        show(m_widgets.get());
        m_widgets->showPopup();
        QCOMPARE(m_widgets->view()->window()->pos(), m_widgets->mapToGlobal(QPoint(-3, 22)));
        QVERIFY(QTest::qWaitForWindowExposed(m_widgets->view()->window()));
        RealInput::moveTo(m_widgets->view()->viewport(), {20, 30});
        const auto color = [&](int y) {
            return m_widgets->view()->viewport()->grab().toImage().pixelColor(2, y);
        };
        QTRY_COMPARE(color(30), QColor(Qt::yellow));
        QCOMPARE(color(10), QColor(Qt::white));
        QCOMPARE(color(55), kSelected);
    }

    void itemsOfTheListWithWidgets()
    {
        m_widgets->insertItem(1, "Between", 42);
        QCOMPARE(m_widgets->itemData(1).toInt(), 42);
        QCOMPARE(m_widgets->findText("Two"), 2);
        m_widgets->setItemText(0, "First");
        QCOMPARE(m_widgets->drawText(), QString("First"));
        m_widgets->removeItem(0);
        QCOMPARE(m_widgets->drawText(), QString("Between"));
        m_widgets->clear();
        m_widgets->addItem("Alone");
        QCOMPARE(m_widgets->drawText(), QString("Alone"));

        QVXComboBox plain;
        plain.addItems({"a", "b"});
        plain.removeItem(0);
        QCOMPARE(plain.currentText(), QString("b"));
        plain.addSeparator();
        QVERIFY(!plain.getItemWidgt(0));
    }

    void simpleRows()
    {
        QComboBoxItemDelegate *delegate = m_simple->comboBoxItemDelegate();
        QCOMPARE(QComboBoxItemDelegate().sizeHint({}, m_simple->model()->index(0, 0)),
                 QSize(100, 25));
        m_simple->setItemHeight(-5);
        QCOMPARE(delegate->sizeHint({}, m_simple->model()->index(0, 0)), QSize(100, 22));
        m_simple->setItemWidth(240);
        QPixmap icon(40, 40);
        icon.fill(Qt::magenta);
        m_simple->setItemIcon(1, icon);
        delegate->setShowItemSelectColor(true);
        delegate->setItemHoverColor(Qt::yellow);
        show(m_simple.get());
        m_simple->showPopup();
        QCOMPARE(m_simple->view()->window()->width(), 240);
        QVERIFY(QTest::qWaitForWindowExposed(m_simple->view()->window()));
        RealInput::moveTo(m_simple->view()->viewport(), {200, 55});
        const auto color = [&](int x, int y) {
            return m_simple->view()->viewport()->grab().toImage().pixelColor(x, y);
        };
        QTRY_COMPARE(color(100, 60), QColor(Qt::yellow));
        QCOMPARE(color(100, 3), kSelected);
        QCOMPARE(color(100, 25), QColor(Qt::white));
        QCOMPARE(color(5, 33), QColor(Qt::magenta));
        QCOMPARE(color(24, 33), QColor(Qt::magenta));
        QCOMPARE(color(4, 33), QColor(Qt::white));
    }

private:
    DrawnComboBox *box(bool simple) const
    {
        return simple ? static_cast<DrawnComboBox *>(m_simple.get()) : m_widgets.get();
    }

    /// Over the simple box. False when the event is left to its parents.
    bool turnWheel(QPoint angle) const
    {
        QWheelEvent event({5, 5}, m_simple->mapToGlobal({5, 5}), {}, angle, Qt::NoButton,
                          Qt::NoModifier, Qt::NoScrollPhase, false);
        QApplication::sendEvent(m_simple.get(), &event);
        return event.isAccepted();
    }

    static void show(QWidget *widget)
    {
        widget->move(200, 200);
        RealInput::moveTo(widget, {700, 700});
        QVERIFY(showActive(widget));
    }

    std::unique_ptr<QVXSDComboBox> m_simple;
    std::unique_ptr<QVXComboBox> m_widgets;
};

static const RegisterTest<DrawnComboBoxTest> s_registered;
#include "DrawnComboBoxTest.moc"
