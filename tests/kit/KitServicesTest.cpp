#include "RegisterTest.h"

#include "QProjectConfig.h"
#include "QUiAnyUtiliy.h"
#include "QVXInitStyleManager.h"
#include "QVXProjectPath.h"
#include "QVeAnyUtiliy.h"
#include "VxMacosInterface.h"

#include <QDir>
#include <QFile>
#include <QFontInfo>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTest>
#include <QWidget>

#include <string>

#include <unistd.h>

/// Paths, project configuration, style registry and text conversion.
class KitServicesTest : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { QProjectConfig::releaseProjectConfig(); }

    void pathsAreNormalisedInOnePass_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QString>("expected");
        QTest::newRow("backslashes") << "C:\\a\\b"
                                     << "C:/a/b";
        QTest::newRow("mixed") << "C:\\\\a\\b///c"
                               << "C:/a/b//c";
        QTest::newRow("clean") << "/a/b"
                               << "/a/b";
        QTest::newRow("empty") << ""
                               << "";
    }
    void pathsAreNormalisedInOnePass()
    {
        QFETCH(QString, path);
        QVXProjectPath::formatPath(path);
        QTEST(path, "expected");
    }

    void foldersFollowTheProductName()
    {
        const QString data = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
        QCOMPARE(QVXProjectPath::getAppDataPath("", ""), data);

        QProjectConfig::getProjectConfig()->setProjectName("Some Editor");
        const QString documents =
            QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
        const QStringList folders{
            QVXProjectPath::getAppDataPath("", ""), QVXProjectPath::getAppDataPath("Other", "2"),
            QVXProjectPath::getDocumentPath("", ""), QVXProjectPath::getTempSavePath("", "3")};
        QCOMPARE(folders,
                 (QStringList{data + "/Some Editor", data + "/Other 2", documents + "/Some Editor",
                              QDir::tempPath() + "/Some Editor 3-" + QString::number(geteuid())}));
        for (const QString &folder : folders)
            QVERIFY2(QDir(folder).exists(), qPrintable(folder));
        QCOMPARE(QVXProjectPath::getLogFilePath("x", "y"), data + "/Some Editor");

        QProjectConfig::releaseProjectConfig();
        QCOMPARE(QVXProjectPath::getAppDataPath("", ""), data);
    }

    /// The temporary folder is for all users, and others may have taken the name there.
    void temporaryFilesAreTheUsersOwn()
    {
        const QString folder = QVXProjectPath::getTempSavePath("Own", "");
        const QFile::Permissions others = QFile::ReadGroup | QFile::WriteGroup | QFile::ExeGroup |
                                          QFile::ReadOther | QFile::WriteOther | QFile::ExeOther;
        QVERIFY(!(QFile::permissions(folder) & others));
        const QTemporaryDir elsewhere;
        QVERIFY(QDir().rmdir(folder));
        QVERIFY(QFile::link(elsewhere.path(), folder));
        const QString cache =
            QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation);
        QCOMPARE(QVXProjectPath::getTempSavePath("Own", ""), cache + "/Own");
        QVERIFY(QDir(cache + "/Own").exists());
        QVERIFY(QFile::remove(folder));
    }

    void resourcesLieBesideTheProgram()
    {
        const QString folder = QCoreApplication::applicationDirPath() + "/resources";
        QCOMPARE(QVXProjectPath::getResourcePath(""), folder);
        QCOMPARE(QVXProjectPath::getResourcePath("/image//a.png"), folder + "/image/a.png");
    }

    void uniqueFilePathCountsUp()
    {
        const QTemporaryDir folder;
        const QString path = folder.filePath("a.b");
        for (const char *name : {"a.b.srt", "a.b (1).srt", "a.b (2).srt"}) {
            const QString free = QUiAnyUtiliy::uniqueFilePath(path, "srt");
            QCOMPARE(free, folder.filePath(name));
            QVERIFY(QFile(free).open(QIODevice::WriteOnly));
        }
    }

    void equalDoubleExcludesItsBounds()
    {
        QVERIFY(QVeAnyUtiliy::equalDouble(1.0, 1.0000009));
        QVERIFY(QVeAnyUtiliy::equalDouble(1.0000009, 1.0));
        QVERIFY(!QVeAnyUtiliy::equalDouble(0.000001, 0.0));
        QVERIFY(!QVeAnyUtiliy::equalDouble(0.0, 0.000001));
    }

    void textBecomesUtf32_data()
    {
        QTest::addColumn<QByteArray>("text");
        QTest::addColumn<bool>("valid");
        QTest::addColumn<QString>("expected");
        const QString all = QString::fromUtf8("aé漢😀");
        QTest::newRow("one to four bytes") << all.toUtf8() << true << all;
        QTest::newRow("empty") << QByteArray("") << true << QString();
        QTest::newRow("cut short") << QByteArray("a\xC3") << false << QString();
        QTest::newRow("wrong byte") << QByteArray("a\xFF z") << false << QString();
        QTest::newRow("byte-order mark") << QByteArray("\xEF\xBB\xBF"
                                                       "a")
                                         << true << QString(QChar(0xFEFF)) + "a";
    }
    void textBecomesUtf32()
    {
        QFETCH(QByteArray, text);
        QFETCH(bool, valid);
        QFETCH(QString, expected);
        const wchar_t *converted = VxMacosInterface::ConvertCharToUtft32(text.constData());
        QCOMPARE(converted != nullptr, valid);
        if (valid)
            QVERIFY(std::wstring(converted) == expected.toStdWString());
        QVERIFY(!VxMacosInterface::ConvertCharToUtft32(nullptr));
    }

    void styleFunctionsAreFoundByTypeAndTag()
    {
        static QObject *dressed;
        static int by;
        dressed = nullptr;
        QVXInitStyleManager *styles = QVXInitStyleManager::getInstance();
        const auto first = [](void *p) {
            dressed = static_cast<QWidget *>(p);
            by = 1;
        };
        const auto second = [](void *) {
            by = 2;
        };
        QWidget widget;
        styles->setControlStyleFun(VX_UI::VXButton, first, "");
        styles->setControlStyleFun(VX_UI::VXButton, second, "special");
        styles->InitStyle(&widget, VX_UI::VXLineEdit, "", "");
        styles->InitStyle(&widget, VX_UI::VXButton, "unknown", "");
        styles->InitStyle(nullptr, VX_UI::VXButton, "", "");
        QVERIFY(!dressed);
        styles->InitStyle(&widget, VX_UI::VXButton, "Common", "");
        QCOMPARE(dressed, &widget);
        QCOMPARE(by, 1);
        styles->InitStyle(&widget, VX_UI::VXButton, "special", "");
        QCOMPARE(by, 2);
    }

    void fixedLayoutsGetTheirFont()
    {
        QFont font;
        font.setFamily("helvetica neue");
        QCOMPARE(QFontInfo(font).family(), QString("Liberation Sans"));
    }
};

static const RegisterTest<KitServicesTest> s_registered;

#include "KitServicesTest.moc"
