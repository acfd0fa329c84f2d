#include "ActiveWindow.h"
#include "AppLook.h"
#include "ListRegistry.h"
#include "RealInput.h"
#include "RecordingWorkspace.h"
#include "RegisterTest.h"

#include "ProductInfo.h"
#include "QFileToolBarWgt.h"
#include "QImportFileMainWgt.h"
#include "QSubtitleListManager.h"
#include "QTLToolBarWgt.h"
#include "QTailToolbarWgt.h"
#include "QVXBaseButton.h"
#include "QVXBaseSlider.h"
#include "QVXLineEdit.h"
#include "QVXProjectSetting.h"

#include <QDir>
#include <QDropEvent>
#include <QMimeData>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QUrl>

namespace {

/// Tool tips, else texts, of the enabled controls, in their order from the left.
QString enabledControls(const QWidget &bar)
{
    QMap<int, QString> texts;
    for (const QVXBaseButton *button : bar.findChildren<QVXBaseButton *>()) {
        if (button->isEnabled())
            texts[button->x()] = button->toolTip().isEmpty() ? button->text() : button->toolTip();
    }
    for (const QVXBaseSlider *slider : bar.findChildren<QVXBaseSlider *>()) {
        if (slider->isEnabled())
            texts[slider->x()] = "slider";
    }
    return QStringList(texts.values()).join(", ");
}

template <class Bar>
std::unique_ptr<Bar> shown(std::unique_ptr<Bar> bar, const QSize &size)
{
    bar->resize(size);
    bar->show();
    return bar;
}

}  // namespace

/// What the toolbars report and when their controls can be used.
class ToolbarTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        initAppLook(&m_workspace);
        m_workspace.resize(1200, 100);
        QVERIFY(showActive(&m_workspace));
    }

    void init()
    {
        registry()->ClearItems();
        QSubtitleListManager::IsKeepAllSubtitle = false;
    }

    void fileToolbar()
    {
        const auto bar = shown(std::make_unique<QFileToolBarWgt>(), {270, 49});
        QCOMPARE(enabledControls(*bar), QString("Import media file"));
        bar->OnHaveMediaShow(true);
        QCOMPARE(enabledControls(*bar),
                 QString("Import media file, Import subtitle file, New subtitle, "
                         "Text to Subtitles"));
        bar->OnHaveMediaShow(false);
        QCOMPARE(enabledControls(*bar), QString("Import media file"));
    }

    void timelineToolbarStates()
    {
        const auto bar = shown(std::make_unique<QTLToolBarWgt>(), {800, 37});
        const QString enabled =
            "Delete, Create New Subtitle, Split, Zoom To Fit, Zoom Out, slider, "
            "Zoom In";
        QCOMPARE(enabledControls(*bar), enabled);
        bar->setUndoEnable(true);
        bar->setRedoEnable(true);
        QCOMPARE(enabledControls(*bar), "Undo, Redo, " + enabled);
        bar->setOpareteEnabled(false);
        QCOMPARE(enabledControls(*bar), QString("Create New Subtitle"));
        bar->setOpareteEnabled(true);
        QCOMPARE(enabledControls(*bar), enabled);
    }

    void timelineToolbarReports()
    {
        const auto bar = shown(std::make_unique<QTLToolBarWgt>(), {800, 37});
        bar->setUndoEnable(true);
        bar->setRedoEnable(true);
        QStringList reports;
        const auto note = [&](void (QTLToolBarWgt::*signal)(), const char *text) {
            connect(bar.get(), signal, this, [&reports, text] { reports << text; });
        };
        note(&QTLToolBarWgt::emitOnBtnFitTL, "Zoom To Fit");
        note(&QTLToolBarWgt::emitOnBtnAddScale, "Zoom In");
        note(&QTLToolBarWgt::emitOnBtnSubScale, "Zoom Out");
        note(&QTLToolBarWgt::emitOnBtnCutAPart, "Split");
        note(&QTLToolBarWgt::emitOnBtnNewBlock, "Create New Subtitle");
        note(&QTLToolBarWgt::emitOnBtnDeleteBlock, "Delete");
        note(&QTLToolBarWgt::emitOnBtnUndo, "Undo");
        note(&QTLToolBarWgt::emitOnBtnRedo, "Redo");
        const QList<QVXBaseButton *> buttons = bar->findChildren<QVXBaseButton *>();
        QCOMPARE(buttons.size(), 8);
        for (QVXBaseButton *button : buttons) {
            reports.clear();
            QTest::mouseClick(button, Qt::LeftButton);
            QCOMPARE(reports, QStringList(button->toolTip()));
        }

        QSignalSpy scale(bar.get(), &QTLToolBarWgt::emitSliderChangeScale);
        const auto value = [&] {
            return scale.isEmpty() ? -1 : scale.last()[0].toDouble();
        };
        QVXBaseSlider *slider = bar->SliderScale();
        QVERIFY(QTest::qWaitForWindowActive(bar.get()));
        RealInput::moveTo(slider, {5, 10});
        RealInput::press();
        RealInput::moveTo(slider, {35, 10});
        QTRY_VERIFY(value() > 300 && value() < 500);
        RealInput::moveTo(slider, {69, 10});
        QTRY_COMPARE(value(), 745.0);
        RealInput::moveTo(slider, {0, 10});
        QTRY_COMPARE(value(), 0.0);
        RealInput::release();
        slider->setValue(100);
        QCOMPARE(value(), 100.0);
    }

    void droppedFiles()
    {
        const auto panel = shown(std::make_unique<QImportFileMainWgt>(), {600, 400});
        QSignalSpy dropped(panel.get(), &QImportFileMainWgt::emitDragMediaFile);
        const auto drop = [&](const QMimeData &data) {
            QDragEnterEvent enter({5, 5}, Qt::CopyAction, &data, Qt::LeftButton, {});
            enter.ignore();
            QApplication::sendEvent(panel.get(), &enter);
            QDropEvent event({5, 5}, Qt::CopyAction, &data, Qt::LeftButton, {});
            QApplication::sendEvent(panel.get(), &event);
            return enter.isAccepted();
        };
        QMimeData files;
        files.setUrls({QUrl::fromLocalFile("/films/b #1 50%.mp4"), QUrl::fromLocalFile("/a.srt"),
                       QUrl("https://example.org/c.mp4")});
        QVERIFY(drop(files));
        QCOMPARE(panel->getFileList(), QStringList({"/films/b #1 50%.mp4", "/a.srt", ""}));
        QMimeData text;
        text.setText("a text");
        QVERIFY(!drop(text));
        QCOMPARE(dropped.size(), 1);
        files.setUrls({QUrl::fromLocalFile("/d.mkv")});
        QVERIFY(drop(files));
        QCOMPARE(panel->getFileList(), QStringList("/d.mkv"));
        QCOMPARE(dropped.size(), 2);
    }

    void outputFolder()
    {
        const QString standard =
            QDir::homePath() + "/Documents/" + ProductInfo::name() + "/Export/";
        QVERIFY(!QDir(standard).exists());
        const auto bar = shown(std::make_unique<QTailToolbarWgt>(&m_workspace), {1000, 50});
        const auto *field = bar->findChild<QVXLineEdit *>();
        QCOMPARE(field->text(), standard);
        QVERIFY(QDir(standard).exists());
        QCOMPARE(QVXProjectSetting::GetItemValue("OutPut_path", "path_value", ""), standard);
        QCOMPARE(field->width(), 217);
        bar->resize(1200, 50);
        QCOMPARE(field->width(), 240);

        const QTemporaryDir folder;
        bar->SetOutPath(folder.path() + "//new\\one");
        QCOMPARE(field->text(), folder.path() + "/new/one");
        QVERIFY(QDir(field->text()).exists());
        QInitProject::setOutputPath(folder.path());
        bar->InitPath();
        QCOMPARE(field->text(), folder.path());
    }

    void exportButton_data()
    {
        QTest::addColumn<int>("lists");
        QTest::addColumn<int>("current");
        QTest::addColumn<bool>("keepAll");
        QTest::addColumn<bool>("canExport");
        QTest::newRow("current list") << 2 << 1 << false << true;
        QTest::newRow("none current") << 2 << -1 << false << false;
        QTest::newRow("all lists") << 2 << -1 << true << true;
        QTest::newRow("no list") << 0 << -1 << true << false;
    }
    void exportButton()
    {
        QFETCH(int, lists);
        QFETCH(int, current);
        QFETCH(bool, keepAll);
        QFETCH(bool, canExport);
        const auto bar = shown(std::make_unique<QTailToolbarWgt>(&m_workspace), {1000, 50});
        auto *list = static_cast<QVXBaseButton *>(bar->childAt(150, 25));
        auto *exports = static_cast<QVXBaseButton *>(bar->childAt(900, 25));
        QVERIFY(!exports->isEnabled());
        QSignalSpy reported(bar.get(), &QTailToolbarWgt::emitCanExportFile);
        for (int i = 0; i < lists; ++i)
            registry()->AddSubtitleList({}, -1, "A list with a name that is too long");
        registry()->setCurItem(current);
        registry()->setKeepAllSubtitleList(keepAll);
        QCOMPARE(exports->isEnabled(), canExport);
        QCOMPARE(reported.last()[0].toBool(), canExport);
        QCOMPARE(list->toolTip(), current < 0 ? "" : "A list with a name that is too long_1");
        QCOMPARE(list->text() == "No subtitle", current < 0);
        m_workspace.takeCalls();
        QTest::mouseClick(exports, Qt::LeftButton);
        QCOMPARE(m_workspace.takeCalls(), canExport ? QStringList("export") : QStringList());
    }

private:
    RecordingWorkspace m_workspace;
};

static const RegisterTest<ToolbarTest> s_registered;

#include "ToolbarTest.moc"
