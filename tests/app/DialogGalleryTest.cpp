#include "ActiveWindow.h"
#include "AppLook.h"
#include "Gallery.h"
#include "RegisterTest.h"

#include "AskMessageDlg.h"
#include "QCloseDlg.h"
#include "QExportFileDlg.h"
#include "QImportMediaFailDlg.h"
#include "QProIndicatorDlg.h"
#include "QSearchSubtitleDlg.h"
#include "QTextToSubtitles.h"
#include "QVXAboutDlg.h"
#include "QVXTextEdit.h"
#include "ToolTipDlg.h"

#include <QAbstractButton>
#include <QLabel>
#include <QLineEdit>
#include <QScreen>
#include <QTest>

#include <functional>
#include <memory>

using MakeDialog = std::function<std::unique_ptr<QDialog>()>;
Q_DECLARE_METATYPE(MakeDialog)

namespace {

template <class Dialog, class... Arguments>
std::unique_ptr<QDialog> make(const std::function<void(Dialog &)> &fill, Arguments... arguments)
{
    auto dialog = std::make_unique<Dialog>(arguments...);
    if (fill)
        fill(*dialog);
    return dialog;
}

/// Width that the text of a control needs; 0 for controls without one.
int neededWidth(const QWidget &control)
{
    if (const auto *label = qobject_cast<const QLabel *>(&control))
        return label->sizeHint().width();
    const auto *button = qobject_cast<const QAbstractButton *>(&control);
    if (!button || button->text().isEmpty())
        return 0;
    return button->inherits("QPushButton")
               ? button->fontMetrics().horizontalAdvance(button->text()) + 8
               : button->sizeHint().width();
}

}  // namespace

/// Every dialog as the user sees it. With GALLERY=folder in the environment the pictures are kept,
/// to be looked at.
class DialogGalleryTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        initAppLook(&m_window);
        QPalette ground;
        ground.setColor(QPalette::Window, QColor(240, 243, 250));
        m_window.setPalette(ground);
        m_window.setGeometry(200, 20, 800, 680);
        QVERIFY(showActive(&m_window));
    }

    void showsAllOfItsTexts_data()
    {
        QTest::addColumn<MakeDialog>("makeDialog");
        QTest::addColumn<QSize>("size");
        const auto row = [](const char *name, const QSize &size, const MakeDialog &makeDialog) {
            QTest::newRow(name) << makeDialog << size;
        };
        QWidget *parent = &m_window;
        row("about", {402, 242}, [parent] { return make<QVXAboutDlg>(nullptr, parent); });
        row("export", {437, 179}, [parent] {
            return make<QExportFileDlg>([](auto &dialog) { dialog.setFileName("Holiday 2021"); },
                                        parent);
        });
        row("find", {437, 180}, [] { return make<QSearchSubtitleDlg>(nullptr, nullptr); });
        row("find with a text", {437, 180}, [] {
            return make<QSearchSubtitleDlg>(
                [](auto &dialog) { dialog.template findChild<QLineEdit *>()->setText("Hello"); },
                nullptr);
        });
        row("close", {322, 172}, [parent] {
            return make<QCloseDlg>([](auto &dialog) { dialog.setSelectCloseRadio(true); }, parent);
        });
        row("confirm", {455, 163}, [parent] {
            return make<AskMessageDlg>(
                [](auto &dialog) {
                    dialog.setMessageIcon(QVXMessageBox::HelpIcon);
                    dialog.setMessage("Are you sure to delete the subtitle?");
                },
                parent);
        });
        row("message", {}, [parent] {
            return make<QVXMessageBox>(
                [](auto &dialog) {
                    dialog.setMessageIcon(QVXMessageBox::WarningIcon);
                    dialog.setMessage("The red text has exceeded the subtitle length of the\n"
                                      "video. please delete it and create subtitle again.");
                    dialog.addButton("Yes", 1, true);
                    dialog.addButton("No", 2, false);
                },
                parent);
        });
        row("text", {430, 530}, [] { return make<QTextToSubtitles>(nullptr, 9000, nullptr); });
        row("text beyond the video", {430, 530}, [] {
            return make<QTextToSubtitles>(
                [](auto &dialog) {
                    QString text;
                    for (int line = 1; line < 60; ++line)
                        text += QString("Line %1 of a text that became a little long, so that "
                                        "it needs the lower scroll bar\n")
                                    .arg(line);
                    dialog.template findChild<QVXTextEdit *>()->textEdit()->setPlainText(text);
                },
                9000, nullptr);
        });
        row("loading", {167, 134}, [parent] { return make<QProIndicatorDlg>(nullptr, parent); });
        row("failed file", {417, 262}, [parent] {
            return make<QImportMediaFailDlg>(
                [](auto &dialog) { dialog.setFailedPath("/home/user/Videos/Holiday 2021.mkv"); },
                parent);
        });
        row("tip", {}, [parent] {
            return make<ToolTipDlg>(
                [](auto &dialog) { dialog.setText("SRT subtitles don't\nretain text styles."); },
                parent);
        });
    }
    void showsAllOfItsTexts()
    {
        QFETCH(MakeDialog, makeDialog);
        QFETCH(QSize, size);
        const std::unique_ptr<QDialog> dialog = makeDialog();
        if (size.isValid())
            QCOMPARE(dialog->size(), size);
        m_window.move(200, 20);
        dialog->move(m_window.geometry().center() - dialog->rect().center());
        dialog->show();
        QVERIFY(QTest::qWaitForWindowExposed(dialog.get()));
        Gallery::keepWindow(QTest::currentDataTag(), *dialog);

        const auto controls =
            dialog->findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly);
        for (const QWidget *control : controls) {
            if (!control->isVisible() || control->isWindow())
                continue;
            const QByteArray name = QByteArray(control->metaObject()->className()) + " " +
                                    control->property("text").toByteArray();
            QVERIFY2(dialog->rect().contains(control->geometry()), name);
            QVERIFY2(neededWidth(*control) <= control->width(), name);
            for (const QWidget *other : controls) {
                if (other != control && other->isVisible() && !other->isWindow())
                    QVERIFY2(!other->geometry().intersects(control->geometry()), name);
            }
        }
    }

private:
    QWidget m_window;
};

static const RegisterTest<DialogGalleryTest> s_registered;

#include "DialogGalleryTest.moc"
