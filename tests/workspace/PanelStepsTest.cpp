#include "ActiveWindow.h"
#include "AppLook.h"
#include "PanelWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TestMedia.h"

#include "QComboBoxEx.h"
#include "QVXBaseButton.h"
#include "QVXDoubleSpinBox.h"
#include "QVXTextEdit.h"

#include <QAbstractItemView>
#include <QTest>

#include <functional>

using Action = std::function<void(PanelWindow &)>;
Q_DECLARE_METATYPE(Action)

/// Every kind of edit in the property panel, with the line and the picture that it leaves, and
/// those that undo and redo bring back.
class PanelStepsTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void cleanup();
    void everyActionIsOneStep_data();
    void everyActionIsOneStep();

private:
    QWidget m_look;
    TestMedia m_media;
    std::unique_ptr<PanelWindow> m_window;
    QMediaBlockChunk *m_block = nullptr;
    QString m_oldContent;
    QImage m_oldPicture;
};

void PanelStepsTest::initTestCase()
{
    initAppLook(&m_look);
    // Letters that arrive late on a busy machine still belong to the name being typed.
    QApplication::setKeyboardInputInterval(30000);
    m_window = std::make_unique<PanelWindow>();
    QVERIFY(showActive(m_window.get()));
    QVERIFY(m_window->open(m_media.make(
        "grey.mp4", "-f lavfi -i color=gray:s=640x360:r=25:d=5 -pix_fmt yuv420p -g 25")));
    QTRY_VERIFY(m_window->picture().pixelColor(320, 20).red() > 100);
    const QImage emptyPicture = m_window->steadyPicture();

    QBaseSubtitleInfo line = makeLine("A line\nof two");
    line.boxColor = 0x80004000;
    m_block = m_window->addLine(line);
    m_window->select(m_block);
    m_oldContent = contentOf(PanelWindow::lineOf(m_block));
    QTRY_VERIFY(m_window->picture() != emptyPicture);
    m_oldPicture = m_window->steadyPicture();
}

/// The next action begins with the same line.
void PanelStepsTest::cleanup()
{
    while (m_window->stack.canUndo())
        m_window->undo();
    m_window->stack.clear();
    QTRY_COMPARE(m_window->picture(), m_oldPicture);
}

void PanelStepsTest::everyActionIsOneStep_data()
{
    QTest::addColumn<QString>("step");
    QTest::addColumn<QString>("expected");
    QTest::addColumn<Action>("action");
    using Window = PanelWindow;
    const auto row = [](const char *name, const char *step, const char *expected,
                        const Action &action) {
        QTest::newRow(name) << QString("Subtitle Info--") + step << QString(expected) << action;
    };
    row("bold", "Btn", "b1", [](Window &w) { RealInput::click(w.button("Bold")); });
    row("italic", "Btn", "i1", [](Window &w) { RealInput::click(w.button("Italic")); });
    row("underline", "Btn", "u1", [](Window &w) { RealInput::click(w.button("Underline")); });
    row("text colour", "Color", "text ff10e020",
        [](Window &w) { w.pickColor(0, QColor(16, 224, 32)); });
    row("outline colour", "Color", "outline ff10e020",
        [](Window &w) { w.pickColor(1, QColor(16, 224, 32)); });
    row("background colour", "Color", "box 8010e020",
        [](Window &w) { w.pickColor(2, QColor(16, 224, 32)); });
    row("no background", "Slider", "box 00004000",
        [](Window &w) { w.dragSlider(Window::BgAlpha, 0); });
    row("family", "Cmb", "Liberation Serif", [](Window &w) {
        RealInput::click(w.find<QComboBoxEx>(Window::Family));
        w.type("L i b e r a t i o n space S e r Return");
    });
    row("size from the list", "Cmb", "size 48", [](Window &w) {
        auto *box = w.find<QComboBoxEx>(Window::Size);
        RealInput::click(box, QPoint(box->width() - 8, 11));
        QTRY_VERIFY(box->view()->isVisible());
        // A release soon after the press that opened the list belongs to that press.
        QTest::qWait(QApplication::doubleClickInterval() + 50);
        const QModelIndex item = box->model()->index(box->findText("48"), 0);
        RealInput::click(box->view()->viewport(), {10, box->view()->visualRect(item).center().y()});
    });
    row("typed size that the list has", "Cmb", "size 36",
        [](Window &w) { w.typeInto(w.find<QComboBoxEx>(Window::Size), "3 6 Tab"); });
    row("typed size", "cmb_edit", "size 25",
        [](Window &w) { w.typeInto(w.find<QComboBoxEx>(Window::Size), "2 5 Return Tab"); });
    row("outline width", "Cmb", "width 7",
        [](Window &w) { w.typeInto(w.find<QComboBoxEx>(Window::Outline), "7 Return"); });
    row("alignment", "Position", "at 8", [](Window &w) { RealInput::click(w.alignment(8)); });
    row("opacity slider", "Slider", "text 66ffffff outline 66000000",
        [](Window &w) { w.dragSlider(Window::FontAlpha, 40); });
    row("opacity field", "SpinBox", "text 66ffffff outline 66000000", [](Window &w) {
        w.typeInto(w.find<QVXDoubleSpinBox>(Window::FontAlpha), "4 0 Return Tab");
    });
    row("opacity arrow", "SpinBox", "text fcffffff", [](Window &w) {
        auto *spin = w.find<QVXDoubleSpinBox>(Window::FontAlpha);
        RealInput::click(spin, QPoint(spin->width() - 8, 16));
        w.type("Tab");
    });
    row("margin slider", "Slider", "margin 0.50",
        [](Window &w) { w.dragSlider(Window::Margin, 50); });
    row("margin field", "SpinBox", "margin 0.30",
        [](Window &w) { w.typeInto(w.find<QVXDoubleSpinBox>(Window::Margin), "3 0 Tab"); });
    row("text", "Text", "Hi", [](Window &w) {
        RealInput::click(w.text());
        w.type("ctrl+a H i Tab");
    });
}

void PanelStepsTest::everyActionIsOneStep()
{
    QFETCH(QString, step);
    QFETCH(QString, expected);
    QFETCH(Action, action);
    const QBaseSubtitleInfo &line = PanelWindow::lineOf(m_block);

    action(*m_window);
    QTRY_COMPARE(m_window->stack.count(), 1);
    QCOMPARE(m_window->stack.text(0), step);
    const QString content = contentOf(line);
    const QString readable = QString("%1 b%2 i%3 u%4 text %5 outline %6 size %7 width %8 at %9 ")
                                 .arg(line.text)
                                 .arg(line.bold)
                                 .arg(line.italic)
                                 .arg(line.underline)
                                 .arg(line.fontColor, 0, 16)
                                 .arg(line.outlineColor, 8, 16, QChar('0'))
                                 .arg(line.fontSize)
                                 .arg(line.outlineWidth)
                                 .arg(line.alignment) +
                             QString("margin %1 box %2 ")
                                 .arg(line.marginV, 0, 'f', 2)
                                 .arg(line.boxColor, 8, 16, QChar('0')) +
                             line.fontFamily;
    QVERIFY2(readable.contains(expected), qPrintable(readable));
    QTRY_VERIFY(m_window->picture() != m_oldPicture);
    const QImage picture = m_window->steadyPicture();

    m_window->undo();
    QCOMPARE(contentOf(line), m_oldContent);
    QTRY_COMPARE(m_window->picture(), m_oldPicture);
    m_window->redo();
    QCOMPARE(contentOf(line), content);
    QTRY_COMPARE(m_window->picture(), picture);
    QCOMPARE(m_window->stack.count(), 1);
}

static const RegisterTest<PanelStepsTest> s_registered("slow");

#include "PanelStepsTest.moc"
