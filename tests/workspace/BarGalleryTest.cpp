#include "ActiveWindow.h"
#include "AppLook.h"
#include "Gallery.h"
#include "ListRegistry.h"
#include "RealInput.h"
#include "RecordingWorkspace.h"
#include "RegisterTest.h"

#include "QExportProgressDlg.h"
#include "QFileToolBarWgt.h"
#include "QImportFileMainWgt.h"
#include "QMenuBarManager.h"
#include "QProgressDlg.h"
#include "QSubtitleListDlg.h"
#include "QSubtitleListManager.h"
#include "QTLToolBarWgt.h"
#include "QTailToolbarWgt.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"

#include <QLabel>
#include <QMenu>
#include <QMenuBar>
#include <QScreen>
#include <QTest>

namespace {

/// Width that the text of a control needs; 0 for controls without one.
int neededWidth(const QWidget &control)
{
    if (const auto *label = qobject_cast<const QLabel *>(&control))
        return label->sizeHint().width();
    if (const auto *button = qobject_cast<const QVXBaseButton *>(&control))
        return button->fontMetrics().horizontalAdvance(button->text());
    return 0;
}

/// That controls show their whole text, inside of the bar and beside each other.
void checkControls(const QWidget &bar)
{
    const auto controls = bar.findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly);
    for (const QWidget *control : controls) {
        if (!control->isVisible() || control->isWindow())
            continue;
        const QByteArray name = QByteArray(bar.metaObject()->className()) + ": " +
                                control->property("text").toByteArray() +
                                control->toolTip().toUtf8();
        QVERIFY2(bar.rect().contains(control->geometry()), name);
        QVERIFY2(neededWidth(*control) <= control->width(), name);
        for (const QWidget *other : controls) {
            const QRect common = other->geometry() & control->geometry();
            // The folder button shares its left border with the path field.
            QVERIFY2(other == control || !other->isVisible() || other->isWindow() ||
                         common.width() <= 1,
                     name);
        }
    }
}

}  // namespace

/// The bars as the main window shows them. With GALLERY=folder in the environment the pictures are
/// kept, to be looked at.
class BarGalleryTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        initAppLook(&m_window);
        m_window.setBackgroundImage(QVXProjectPath::getResourcePath("image/background.png"), false);
        m_workspace = new RecordingWorkspace(&m_window);
        m_workspace->setBackgrounColor(QColor(240, 243, 250));
        m_menus = new QMenuBarManager(&m_window);
        m_files = new QFileToolBarWgt(m_workspace);
        m_import = new QImportFileMainWgt(m_workspace);
        m_timeline = new QTLToolBarWgt(m_workspace);
        m_tail = new QTailToolbarWgt(m_workspace);
        m_window.move(100, 100);
        QVERIFY(showActive(&m_window));
    }

    void barsFit_data()
    {
        QTest::addColumn<int>("width");
        QTest::addColumn<bool>("hasVideo");
        QTest::newRow("start") << 1041 << false;
        QTest::newRow("video") << 1041 << true;
        QTest::newRow("narrowest") << 1000 << true;
        QTest::newRow("wide") << 1600 << true;
    }
    void barsFit()
    {
        QFETCH(int, width);
        QFETCH(bool, hasVideo);
        registry()->ClearItems();
        if (hasVideo) {
            registry()->AddSubtitleList({}, -1, "Holiday 2021 in the mountains.en");
            registry()->setCurItem(0);
        }
        m_menus->OnHaveMediaShow(hasVideo);
        m_files->OnHaveMediaShow(hasVideo);
        m_timeline->setVisible(hasVideo);
        layOut(width);
        for (const QWidget *bar :
             std::initializer_list<QWidget *>{m_menus, m_files, m_import, m_timeline, m_tail}) {
            if (bar->isVisible())
                checkControls(*bar);
        }
        QVERIFY(m_menus->height() <= 22);
        Gallery::keep(QTest::currentDataTag(), m_window.frameGeometry());
    }

    void menusOpen()
    {
        layOut(1041);
        m_menus->OnHaveMediaShow(true);
        m_menus->setSplit(false);
        auto *bar = m_menus->findChild<QMenuBar *>();
        for (QAction *entry : bar->actions()) {
            RealInput::click(bar, bar->actionGeometry(entry).center());
            QTRY_VERIFY(entry->menu()->isVisible());
            if (entry->text() == "View") {
                QAction *zoom = entry->menu()->actions().at(2);
                const QPoint place = entry->menu()->actionGeometry(zoom).center();
                const auto opensBelowTheMouse = [&] {
                    RealInput::moveTo(entry->menu(), place);
                    RealInput::moveTo(entry->menu(), place + QPoint(5, 0));  // a jump is not enough
                    return zoom->menu()->isVisible();
                };
                QTRY_VERIFY(opensBelowTheMouse());
            }
            Gallery::keep("menu " + entry->text(), QRect(100, 100, 700, 420));
            for (int level = 0; level < 2 && QApplication::activePopupWidget(); ++level)
                RealInput::key("Escape");
            QTRY_VERIFY(!QApplication::activePopupWidget());
        }
    }

    void listDialog_data()
    {
        QTest::addColumn<int>("lists");
        QTest::newRow("no list") << 0;
        QTest::newRow("three lists") << 3;
        QTest::newRow("many lists") << 12;
    }
    void listDialog()
    {
        QFETCH(int, lists);
        const QStringList names{"Custom Subtitle", "Holiday in the mountains, all of it, English",
                                "German"};
        registry()->ClearItems();
        for (int i = 0; i < lists; ++i)
            registry()->AddSubtitleList({}, -1, names.at(i % 3));
        registry()->setCurItem(lists - 2);
        layOut(1041);
        RealInput::click(m_tail->childAt(150, 25));
        QTRY_VERIFY(m_tail->findChild<QSubtitleListDlg *>());
        auto *dialog = m_tail->findChild<QSubtitleListDlg *>();
        QTRY_VERIFY(dialog->isActiveWindow());
        checkControls(*dialog);
        RealInput::moveTo(dialog, {120, 110});
        QTest::qWait(100);
        Gallery::keep(QString("list dialog, ") + QTest::currentDataTag(),
                      dialog->frameGeometry().adjusted(-40, -40, 60, 60));
        dialog->close();
    }

    void dialogs()
    {
        QExportProgressDlg progress(m_workspace);
        progress.OnProgressChange(46);
        keepDialog(progress, "export progress");
        QProgressDlg opening(m_workspace);
        opening.setFileName("Holiday in the mountains, all of it, English, second part.mkv");
        keepDialog(opening, "opening");
    }

private:
    void layOut(int width)
    {
        m_window.resize(width, 736);
        m_menus->move(200, (22 - m_menus->height()) / 2 + 1);
        m_workspace->setGeometry(1, 23, width - 2, 736 - 24);
        const QRect area = m_workspace->rect();
        m_files->setGeometry(0, 0, 270, 49);
        m_tail->setGeometry(0, area.height() - 52, area.width(), 50);
        m_import->setGeometry(0, 48, area.width(), area.height() - 100);
        m_timeline->setGeometry(0, 440, area.width(), 37);
        // Until the screen has followed, a click would miss what has moved.
        QTRY_COMPARE(m_window.screen()->grabWindow(m_window.winId()).size(), m_window.size());
    }

    void keepDialog(QDialog &dialog, const QString &name)
    {
        m_workspace->CenterDlg(dialog);
        dialog.show();
        QVERIFY(QTest::qWaitForWindowExposed(&dialog));
        checkControls(dialog);
        Gallery::keepWindow(name, dialog);
    }

    QVXWidget m_window{nullptr, DrawMainWindow};
    RecordingWorkspace *m_workspace = nullptr;
    QMenuBarManager *m_menus = nullptr;
    QFileToolBarWgt *m_files = nullptr;
    QImportFileMainWgt *m_import = nullptr;
    QTLToolBarWgt *m_timeline = nullptr;
    QTailToolbarWgt *m_tail = nullptr;
};

static const RegisterTest<BarGalleryTest> s_registered;

#include "BarGalleryTest.moc"
