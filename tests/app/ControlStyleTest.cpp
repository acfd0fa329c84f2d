#include "AppLook.h"
#include "RegisterTest.h"

#include "QProjectConfig.h"
#include "QSubrOutlineDialog.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "QVXColorButtonEx.h"
#include "QVXComboBox.h"
#include "QVXDoubleSpinBox.h"
#include "QVXInitStyleManager.h"
#include "QVXLineEdit.h"
#include "QVXMenu.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"
#include "QVXRadioButton.h"
#include "QVXSDComboBox.h"
#include "QVXScrollBar.h"
#include "QVXSpinBox.h"

#include <QAbstractItemView>
#include <QGroupBox>
#include <QLabel>
#include <QRandomGenerator>
#include <QTest>
#include <QTextDocument>

#include <functional>

using Style = std::function<void(void *)>;
using MakeWidget = std::function<QWidget *()>;
using Colors = QSet<QRgb>;
Q_DECLARE_METATYPE(Style)
Q_DECLARE_METATYPE(MakeWidget)

namespace {

using S = QInitCtrlStyle;

template <class Widget>
QWidget *make()
{
    return new Widget;
}

Colors colorsOf(const QImage &image)
{
    Colors colors;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (qAlpha(image.pixel(x, y)) == 255)
                colors << image.pixel(x, y);
        }
    }
    return colors;
}

class OutlineDialog : public QSubrOutlineDialog
{
public:
    void InitCtrl() override {}
};

}  // namespace

/// The functions that dress the controls, and the product's own set-up.
class ControlStyleTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { initAppLook(&m_window); }

    void controlsGetPictureAndSize_data()
    {
        QTest::addColumn<Style>("style");
        QTest::addColumn<MakeWidget>("makeWidget");
        QTest::addColumn<QSize>("size");     // invalid: whatever it is
        QTest::addColumn<Colors>("colors");  // one of them comes with the style
        const auto row = [](const char *name, const MakeWidget &makeWidget, const QSize &size,
                            const Colors &colors, const Style &style) {
            QTest::newRow(name) << style << makeWidget << size << colors;
        };
        const auto picture = [](const QString &name) {
            return colorsOf(QImage(QVXProjectPath::getResourcePath() + "/image/" + name + ".png"));
        };
        const MakeWidget button = make<QVXBaseButton>;
        const MakeWidget label = [] {
            return new QLabel("\u2588");
        };
        const Colors common = picture("common/btn_common");
        const Colors field = picture("common/context");
        const Colors list = picture("common/cmb_common");
        const Colors frame = {qRgb(176, 210, 237)};
        row("common button", button, {80, 25}, common, S::InitVxCommonButton);
        row("button", button, {75, 24}, common, [](void *w) { S::InitVXButton(w, 75, 24); });
        row("confirming button", button, {75, 24}, picture("common/btn_common1"),
            [](void *w) { S::InitVXButton1(w, 75, 24); });
        row("tab", button, {80, 24}, picture("common/btn_tab"), S::InitTabBtn);
        row("line edit", make<QVXLineEdit>, {150, 20}, field, [](void *w) { S::InitLineEdit(w); });
        row("spin box", make<QVXSpinBox>, {90, 22}, field,
            [](void *w) { S::InitSpinBox(w, 90, 22); });
        row("double spin box", make<QVXDoubleSpinBox>, {60, 22}, field, S::InitDVXSpinBox);
        row("check box", make<QVXCheckBox>, {100, 30}, picture("common/btn_uncheck"),
            S::InitCheckBox);
        row("radio button", make<QVXRadioButton>, {100, 30}, picture("common/Edit_selections_no"),
            S::InitRadio);
        row("combo box", make<QVXSDComboBox>, {96, 22}, list, [](void *w) {
            S::InitSDVXCombox(qobject_cast<QVXSDComboBox *>(static_cast<QWidget *>(w)), 96, 22);
        });
        row("combo box 1", make<QVXComboBox>, {80, 22}, list,
            [](void *w) { S::InitVXCombox1(w, 80, 22); });
        row("combo box 2", make<QVXComboBox>, {80, 24}, list,
            [](void *w) { S::InitVXCombox2(w, 80, 24); });
        row("group", make<QGroupBox>, {}, frame, S::InitGroup);
        row("menu", make<QVXMenu>, {}, frame, S::InitVxMenu);
        row("scroll bar", make<QVXScrollBar>, {}, {qRgb(204, 204, 204)},
            [](void *w) { S::InitVxScrollBar(w, 2); });
        row("label", label, {}, {qRgb(18, 18, 18)}, [](void *w) { S::InitLabel(w, 13); });
        row("white label", label, {}, {qRgb(255, 255, 255)}, [](void *w) { S::InitLabel1(w, 13); });
        const MakeWidget dialog = make<QVXDialog>;
        row("background 1", dialog, {140, 140}, picture("common/bg_1"), S::InitBg1);
        row("background 2", dialog, {140, 140}, picture("common/bg_2"), S::InitBg2);
        row("background 3", dialog, {140, 140}, picture("PlayerImage/play_dlg"), S::InitBg3);
        row("background 4", dialog, {140, 140}, picture("common/bg_3"), S::InitBg4);
    }
    void controlsGetPictureAndSize()
    {
        QFETCH(Style, style);
        QFETCH(MakeWidget, makeWidget);
        QFETCH(QSize, size);
        QFETCH(Colors, colors);
        style(nullptr);
        QWidget other;  // a mistaken call must not write into foreign memory
        const QSize before = other.size();
        style(&other);
        QCOMPARE(other.size(), before);

        const std::unique_ptr<QWidget> widget(makeWidget());
        widget->resize(100, 30);
        colors -= colorsOf(widget->grab().toImage());
        style(widget.get());
        if (size.isValid())
            QCOMPARE(widget->size(), size);
        QVERIFY(colors.intersects(colorsOf(widget->grab().toImage())));
        if (!qobject_cast<QVXDialog *>(widget.get()))
            return;
        QVERIFY(widget->windowFlags() & Qt::FramelessWindowHint);
        // Round corners are cut off: they would be black on a desktop without a compositor.
        widget->resize(300, 200);
        for (const QPoint &corner : {QPoint(0, 0), QPoint(299, 199)})
            QVERIFY(!widget->mask().contains(corner));
        QVERIFY(widget->mask().contains(QPoint(10, 0)));
    }

    void listsOfOneWindowHaveTheSameFrame()
    {
        QWidget window;
        std::vector<QComboBox *> boxes;
        for (int copy = 0; copy < 2; ++copy) {
            auto *simple = new QVXSDComboBox(&window);
            S::InitSDVXCombox(simple, 50, 22);
            simple->setEditable(copy == 1);
            simple->addItems({"10", "12"});
            auto *widgets = new QVXComboBox(&window);
            S::InitVXCombox1(widgets, 80, 22);
            widgets->addItems({"SRT", "ASS"});
            boxes.insert(boxes.end(), {simple, widgets});
        }
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        for (QComboBox *box : boxes) {
            box->showPopup();
            const QImage popup = box->view()->window()->grab().toImage();
            const QPoint last(popup.width() - 1, popup.height() - 1);
            for (const QPoint &edge : {QPoint(0, 5), last})
                QCOMPARE(popup.pixelColor(edge), QColor(176, 210, 237));
            box->hidePopup();
        }
    }

    void registeredStyles()
    {
        const QVXInitStyleManager *styles = QVXInitStyleManager::getInstance();
        QVXBaseButton button;
        styles->InitStyle(&button, VX_UI::VXButton, "", "");
        QCOMPARE(button.size(), QSize(80, 25));
        QVXLineEdit edit;
        styles->InitStyle(&edit, VX_UI::VXLineEdit, "Common", "");
        QCOMPARE(edit.size(), QSize(150, 20));
        QCOMPARE(styles->projectPalette().highlight, QColor(0, 105, 191));
    }

    void disabledTextsAreGrey()
    {
        QVXLineEdit edit;
        S::InitLineEdit(&edit);
        for (const auto role : {QPalette::Text, QPalette::WindowText})
            QCOMPARE(edit.palette().color(QPalette::Disabled, role), QColor(200, 200, 200));
        QCOMPARE(edit.palette().color(QPalette::Text), QColor(18, 18, 18));
    }

    void textsThatAreTooWide()
    {
        const QString text = "Subtitle Format";
        QLabel label;
        S::InitFont(&label, 13);
        const int width = label.fontMetrics().horizontalAdvance(text);
        const struct
        {
            int room;
            QString shown;
            QString toolTip;
        } cases[] = {
            {width + 1, text, ""},
            {width, text, text},
            {width - 1, label.fontMetrics().elidedText(text, Qt::ElideMiddle, width - 1), text},
        };
        for (const auto &expected : cases) {
            S::InitLabelSize(&label, expected.room, text, Qt::ElideMiddle);
            QCOMPARE(label.text(), expected.shown);
            QCOMPARE(label.toolTip(), expected.toolTip);
            QCOMPARE(label.size(), label.sizeHint());
            QCOMPARE(S::InitStringLen(text, expected.room, Qt::ElideMiddle, 13), expected.shown);
        }
        QVXBaseButton button;
        S::InitBtnTextSize(&button, 40, text, Qt::ElideRight);
        QCOMPARE(button.toolTip(), text);
        S::InitBtnSize(&button, 10, 20);
        QCOMPARE(button.width(), button.fontMetrics().horizontalAdvance(button.text()) + 20);
    }

    /// Names of lists and files hold what controls take for marks.
    void textsStandAsTheyAre()
    {
        const QString name = "Tom & <b>Jerry</b>";
        QVXBaseButton button;
        S::InitBtnTextSize(&button, 1000, name, Qt::ElideMiddle);
        const QFontMetrics metrics = button.fontMetrics();
        QCOMPARE(metrics.size(Qt::TextShowMnemonic, button.text()), metrics.size(0, name));
        QVERIFY(button.shortcut().isEmpty());
        QLabel label;
        S::InitLabelSize(&label, 1000, name, Qt::ElideMiddle);
        QCOMPARE(label.width(), label.fontMetrics().horizontalAdvance(name));

        S::InitBtnTextSize(&button, 10, name, Qt::ElideMiddle);
        QTextDocument shown;
        shown.setHtml(button.toolTip());
        QVERIFY(Qt::mightBeRichText(button.toolTip()));
        QCOMPARE(shown.toPlainText(), name);
    }

    void wrappedTextsKeepEveryCharacter()
    {
        const QFontMetrics metrics{QFont()};
        QRandomGenerator random(7);
        const QVector<uint> letters{'i', 'W', 'm', ' ', 0x6F22, 0x1F600};
        for (int round = 0; round < 300; ++round) {
            QVector<uint> codes;
            for (int length = random.bounded(60); length >= 0; --length)
                codes.append(letters[random.bounded(letters.size())]);
            const QString text = QString::fromUcs4(codes.constData(), codes.size());
            const int width = random.bounded(200);
            const QString wrapped = S::ProcessingText(metrics, text, width);
            QCOMPARE(QString(wrapped).remove('\n'), text);
            const QStringList lines = wrapped.split('\n');
            QCOMPARE(lines.size() == 1,
                     metrics.horizontalAdvance(text) <= width || codes.size() == 1);
            for (const QString &line : lines) {
                QVERIFY(!line.isEmpty());
                QVERIFY(!line.at(0).isLowSurrogate());
                QVERIFY(metrics.horizontalAdvance(line) <= width || line.toUcs4().size() == 1);
            }
        }
    }

    void lastFolderIsRemembered()
    {
        const QString documents = QVXProjectPath::getDocumentPath("", "");
        QCOMPARE(QInitProject::getGlobalPath(), documents);
        QInitProject::setGlobalPath("/media/films");
        QCOMPARE(QInitProject::getGlobalPath(), QString("/media/films"));
        QCOMPARE(QVXProjectSetting::GetItemValue("Open_path", "Open_path_value", ""),
                 QString("/media/films"));
        QInitProject::setGlobalPath("");
        QCOMPARE(QVXProjectSetting::GetItemValue("Open_path", "Open_path_value", ""), documents);
    }

    void swatchShowsItsColour()
    {
        QVXColorButtonEx button;
        button.setButtonImage(QVXProjectPath::getResourcePath("image/common/context.png"), true);
        button.resize(22, 22);
        const QImage empty = button.grab().toImage();
        button.setColor(int(0x80FF0000));
        const QImage half = button.grab().toImage();
        QCOMPARE(half.pixelColor(1, 1), empty.pixelColor(1, 1));
        QVERIFY(half.pixelColor(2, 2) != empty.pixelColor(2, 2));
        QVERIFY(half.pixelColor(19, 19) != empty.pixelColor(19, 19));
        QCOMPARE(half.pixelColor(20, 20), empty.pixelColor(20, 20));
        const QColor middle = half.pixelColor(10, 10);  // over white
        QVERIFY(middle.red() == 255 && qAbs(middle.green() - 127) < 3);
        button.setColor(0);
        QCOMPARE(button.grab().toImage(), empty);
    }

    void outlineDialogIgnoresReturn()
    {
        OutlineDialog dialog;
        QPushButton button("OK", &dialog);
        button.setDefault(true);
        connect(&button, &QPushButton::clicked, &dialog, &QDialog::accept);
        dialog.show();
        QTest::keyClick(&dialog, Qt::Key_Return);
        QTest::keyClick(&dialog, Qt::Key_Enter);
        QVERIFY(dialog.isVisible());
        QTest::keyClick(&dialog, Qt::Key_Escape);
        QVERIFY(!dialog.isVisible());
    }

private:
    QWidget m_window;
};

static const RegisterTest<ControlStyleTest> s_registered;

#include "ControlStyleTest.moc"
