#include "Gallery.h"
#include "RegisterTest.h"

#include "QProgressIndicator.h"
#include "QVXBaseButton.h"
#include "QVXBaseSlider.h"
#include "QVXCheckBox.h"
#include "QVXDateTimeEdit.h"
#include "QVXDoubleSpinBox.h"
#include "QVXLineEdit.h"
#include "QVXProjectPath.h"
#include "QVXRadioButton.h"
#include "QVXScrollAreaWgt.h"
#include "QVXSpinBox.h"
#include "QVXTextEdit.h"

#include <QGridLayout>
#include <QLabel>
#include <QScrollArea>
#include <QTest>

#include <functional>

namespace {

QString picture(const QString &name)
{
    return QVXProjectPath::getResourcePath("") + "/image/" + name;
}

/// Texts in the colours and the size that the dialogs use.
void dress(QWidget *control, int pixelSize = 13)
{
    QFont font("helvetica neue");
    font.setPixelSize(pixelSize);
    control->setFont(font);
    QPalette palette = control->palette();
    for (const auto role : {QPalette::Text, QPalette::WindowText}) {
        palette.setColor(role, QColor(18, 18, 18));
        palette.setColor(QPalette::Disabled, role, QColor(200, 200, 200));
    }
    control->setPalette(palette);
}

template <class SpinBox>
void dressSpinBox(SpinBox *box)
{
    box->setBackgroundImage(picture("common/context.png"));
    box->setUpAndDownBtnImage(picture("common/btn_up.png"), picture("common/btn_down.png"), true);
}

}  // namespace

/// Every control in every state, in the sizes in which the editor uses it. With GALLERY=folder in
/// the environment the picture is kept, to be looked at.
class ControlGalleryTest : public QObject
{
    Q_OBJECT

private slots:
    void showsEveryControl()
    {
        QWidget window;
        QPalette white;
        white.setColor(QPalette::Window, Qt::white);
        window.setPalette(white);
        auto *grid = new QGridLayout(&window);
        grid->setSpacing(12);
        int row = 0;
        for (const char *state : {"Normal", "Hover", "Pressed or checked", "Disabled"})
            grid->addWidget(new QLabel(state, &window), row, 1 + grid->count());

        // One row: the control four times, each in its state.
        const auto add = [&](const QString &name, const std::function<QWidget *()> &make) {
            grid->addWidget(new QLabel(name, &window), ++row, 0);
            QVector<QWidget *> controls;
            for (int state = 0; state < 4; ++state) {
                QWidget *control = make();
                control->setFixedSize(control->size());
                control->setEnabled(state != 3);
                if (auto *button = qobject_cast<QAbstractButton *>(control)) {
                    button->setChecked(state == 2);
                    button->setDown(state == 2);
                }
                grid->addWidget(control, row, 1 + state, Qt::AlignLeft | Qt::AlignVCenter);
                controls.append(control);
            }
            m_rows.append({name, controls});
        };
        const auto addButton = [&](const QString &name, const QString &strip, const QString &text,
                                   QSize size, const QColor &color) {
            add(name, [=, &window] {
                auto *button = new QVXBaseButton(&window);
                button->setButtonImage(picture(strip), true);
                if (size.isValid())
                    button->resize(size);
                dress(button);
                button->setText(text);
                button->setTextColor(color, color, color,
                                     color == Qt::white ? color : QColor(200, 200, 200));
                return button;
            });
        };
        const QColor ink(18, 18, 18);
        addButton("Button", "common/btn_common.png", "Cancel", {80, 25}, ink);
        addButton("Confirming button", "common/btn_common1.png", "OK", {80, 25}, Qt::white);
        addButton("Export", "Toolbar/btn_export.png", "Export", {}, Qt::white);
        addButton("Subtitle list", "Toolbar/btn_list.png", "Custom Subtitle", {}, ink);
        addButton("Icon", "Toolbar/btn_split.png", "", {}, ink);
        addButton("Icon of 12", "btn_close.png", "", {}, ink);

        add("Check box", [&window] {
            auto *box = new QVXCheckBox(&window);
            dress(box);
            box->setCheckImage(picture("common/btn_check.png"), picture("common/btn_uncheck.png"),
                               picture("common/btn_partially.png"), false);
            box->setText("Case Insensitive");
            return box;
        });
        add("Switch", [&window] {
            auto *box = new QVXCheckBox(&window);
            box->setCheckImage(picture("Menu/button_on.png"), picture("Menu/button_off.png"),
                               QString(), true);
            return box;
        });
        add("Radio button", [&window] {
            auto *button = new QVXRadioButton(&window);
            button->setAutoExclusive(false);
            dress(button);
            button->setCheckImage(picture("common/Edit_selections_yes.png"),
                                  picture("common/Edit_selections_no.png"), false, false);
            button->setText("Minimize to Tray");
            return button;
        });
        add("Line edit", [&window] {
            auto *edit = new QVXLineEdit(&window);
            edit->setBackgroundImage(picture("common/context.png"));
            edit->setTextMargins(10, 0, 10, 0);
            edit->resize(150, 22);
            dress(edit, 12);
            edit->setText("Subtitle fgjpqy");
            return edit;
        });
        add("Spin box", [&window] {
            auto *box = new QVXSpinBox(&window);
            dressSpinBox(box);
            box->resize(80, 22);
            dress(box);
            box->setDrawTextMargins(5, 0, 19, 1);
            box->setRange(0, 99999);
            box->setValue(3000);
            return box;
        });
        add("Percentage", [&window] {
            auto *box = new QVXDoubleSpinBox(&window);
            dressSpinBox(box);
            box->resize(60, 22);
            dress(box);
            box->setTextMargins(5, 0, 0, 0);
            box->setDecimals(0);
            box->setRange(0, 100);
            box->setSuffix("%");
            box->setValue(100);
            return box;
        });
        add("Time", [&window] {
            auto *edit = new QVXDateTimeEdit(&window);
            edit->setDisplayFormat("hh:mm:ss:zzz");
            edit->setDateTime(QDateTime::fromMSecsSinceEpoch(5025678, Qt::UTC));
            dressSpinBox(edit);
            edit->setTextMargins(10, 0, 10, 0);
            dress(edit);
            edit->resize(120, 22);
            return edit;
        });
        add("Text edit", [&window] {
            auto *edit = new QVXTextEdit(&window);
            edit->setBackgroundImage(picture("common/context.png"));
            edit->setEditMargins(5, 2, 5, 2);
            edit->resize(170, 50);
            dress(edit);
            edit->textEdit()->setPlainText("Two lines\nof a subtitle");
            return edit;
        });
        add("Slider", [&window] {
            auto *slider = new QVXBaseSlider(&window);
            slider->setTopImage(picture("common/slider_top.png"));
            slider->setBottomImage(picture("common/slider_bottom.png"));
            slider->setBtnImage(picture("common/slider_btn.png"));
            slider->setOffset(5, 10);
            slider->resize(170, 16);
            slider->setValue(60);
            return slider;
        });
        add("Progress", [&window] {
            auto *bar = new QVXBaseProgress(&window);
            bar->setTopImage(picture("common/slider_top.png"));
            bar->setBottomImage(picture("common/slider_bottom.png"));
            bar->resize(170, 20);
            bar->setValue(30);
            return bar;
        });
        add("Busy", [&window] {
            auto *spinner = new QProgressIndicator(&window);
            spinner->setColor(QColor(0, 105, 191));
            spinner->resize(50, 50);
            spinner->startAnimation();
            return spinner;
        });
        add("Scroll area", [&window] {
            auto *area = new QVXScrollAreaWgt(&window);
            for (int item = 1; item < 6; ++item)
                area->addItemWgt(new QLabel(QString("Item %1").arg(item)));
            area->resize(170, 50);
            return area;
        });

        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        for (const auto &[name, controls] : qAsConst(m_rows))
            controls[1]->setAttribute(Qt::WA_UnderMouse);
        Gallery::keep("controls", &window);

        for (const auto &[name, controls] : qAsConst(m_rows)) {
            const QImage normal = controls[0]->grab().toImage();
            // What can't be used must be seen; the others are never disabled.
            if (name != "Progress" && name != "Busy" && name != "Scroll area")
                QVERIFY2(controls[3]->grab().toImage() != normal, qPrintable(name));
            if (auto *button = qobject_cast<QAbstractButton *>(controls[0]);
                button && button->icon().isNull())
                QVERIFY2(controls[2]->grab().toImage() != normal, qPrintable(name));
            // Texts of the spin boxes fit before the arrows.
            if (qobject_cast<QAbstractSpinBox *>(controls[0])) {
                const auto *edit = controls[0]->findChild<QLineEdit *>();
                const QMargins margins = edit->textMargins();
                const int room = edit->width() - margins.left() - margins.right();
                QVERIFY2(edit->fontMetrics().horizontalAdvance(edit->text()) + 4 <= room,
                         qPrintable(name));
            }
        }
    }

private:
    struct Row
    {
        QString name;
        QVector<QWidget *> controls;
    };
    QVector<Row> m_rows;
};

static const RegisterTest<ControlGalleryTest> s_registered;

#include "ControlGalleryTest.moc"
