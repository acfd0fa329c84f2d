#include "RegisterTest.h"

#include "QMainProgramInfo.h"
#include "QProjectConfig.h"
#include "QProjectSetting.h"
#include "QVXEmployer.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

class ProgramInfoTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QProjectConfig::getProjectConfig()->setProjectName("Test"); }

    void infoAsText()
    {
        const QString text = "[Program_Short_Name:];[Project_Def_Name:];[Program_Languge:English];"
                             "[Is_Show_Logs:0];[Is_Reset_Outpath:0];[Is_Reset_warning:0]";
        QCOMPARE(QMainProgramInfo().toStrMessage(), text);
        QCOMPARE(QMainProgramInfo::getInfoByQString(text).toStrMessage(), text);

        const QMainProgramInfo info = QMainProgramInfo::getInfoByQString(
            "[ Is_Show_Logs : 1 ];[is_reset_outpath:1];[Is_Reset_warning:yes];[Program_Languge;];"
            "]Project_Def_Name:x[;[Program_Short_Name:a:b]c]");
        QVERIFY(info.showLogs);
        QVERIFY(!info.resetOutputPath && !info.resetWarnings);
        QCOMPARE(info.language, QString("English"));
        QCOMPARE(info.defaultProjectName, QString());
        QCOMPARE(info.shortName, QString("a:b"));
    }

    void siblingProgram()
    {
        const QTemporaryDir place;
        const QString folder =
            QDir(QVXProjectPath::getApplicationDirPath()).relativeFilePath(place.path());
        QCOMPARE(QVXEmployer::InitEmployer("Viewer", folder), QString());
        const QString programs = place.filePath("Viewer.app/Contents/MacOS");
        QVERIFY(QDir().mkpath(programs));
        QVERIFY(QFile(programs + "/Viewer").open(QIODevice::WriteOnly));
        QVERIFY(QVXEmployer::InitEmployer("Viewer", folder).startsWith("quorvale-Viewer-"));

        QVXEmployer::InitLogInfo({}, {});
        QCOMPARE(QVXProjectSetting::getLogFilePath(),
                 QVXProjectPath::getAppDataPath({}, {}) + "/SubtitleEditor_Log.txt");
    }

    void foldersOfTheProgram()
    {
        const QString documents = QVXProjectPath::getDocumentPath({}, {});
        QCOMPARE(QProjectSetting::getRecordPath(), documents + "/Recorded");
        QVERIFY(QDir(documents + "/Recorded").exists());
        QCOMPARE(QProjectSetting::getAutoSavePath(), documents + "/Backup");
        QCOMPARE(QProjectSetting::getDefaultSavePath(), documents + "/Projects");
        QCOMPARE(QProjectSetting::getTempPath(), QVXProjectPath::getTempSavePath({}, {}));

        // What is stored and what is in use don't touch each other.
        QProjectSetting::saveRecordPathToXml("/tmp/other");
        QCOMPARE(QProjectSetting::getRecordPath(), documents + "/Recorded");
        QCOMPARE(QProjectSetting::readRecordPathForXml(), QString("/tmp/other"));
        QProjectSetting::setRecordPath(documents + "/New");
        QCOMPARE(QProjectSetting::getRecordPath(), documents + "/New");
        QCOMPARE(QProjectSetting::readRecordPathForXml(), QString("/tmp/other"));
    }

    void automaticSaving()
    {
        QVERIFY(QProjectSetting::getAudoSaveEnable(true));
        QProjectSetting::setAutoSaveEnable(false, true);
        QVERIFY(!QProjectSetting::getAudoSaveEnable(true));
        QProjectSetting::setAutoSaveTime(0, true);
        QCOMPARE(QProjectSetting::getAutoSaveTime(true), 1);
        QProjectSetting::setAutoSaveTime(9, false);
        QCOMPARE(QProjectSetting::getAutoSaveTime(false), 9);
        QCOMPARE(QProjectSetting::getAutoSaveTime(true), 1);
    }
};

static const RegisterTest<ProgramInfoTest> s_registered;

#include "ProgramInfoTest.moc"
