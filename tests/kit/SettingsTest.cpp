#include "RegisterTest.h"

#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>
#include <QXmlStreamReader>

#include <atomic>
#include <thread>
#include <vector>

/// The settings file and the list of languages.
class SettingsTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_path = QVXProjectPath::getAppDataPath("", "") + "/ProjectDefaultSetting.xml";
        QFile::remove(m_path);
        QFile::remove(m_path + ".bad");
    }

    void valuesComeBack()
    {
        const QString folder = QString::fromUtf8("/a/ü & \"b\" <c>/");
        QCOMPARE(QVXProjectSetting::GetItemValue("OutPut_path", "path_value", "none"),
                 QString("none"));
        QVERIFY(QFile::exists(m_path));

        QVXProjectSetting::SetItemValue("OutPut_path", "path_value", folder);
        QVXProjectSetting::SetItemValue("CLOSE_ITEM", "IsCloseDlg", "N");
        QVXProjectSetting::SetItemValue("CLOSE_ITEM", "other", "1");
        QCOMPARE(QVXProjectSetting::GetItemValue("OutPut_path", "path_value", "none"), folder);
        QCOMPARE(QVXProjectSetting::GetItemValue("CLOSE_ITEM", "IsCloseDlg", "Y"), QString("N"));
        QCOMPARE(QVXProjectSetting::GetItemValue("CLOSE_ITEM", "missing", "Y"), QString("Y"));

        // Another parser sees one element for each group.
        QFile file(m_path);
        QVERIFY(file.open(QIODevice::ReadOnly));
        QXmlStreamReader xml(&file);
        QStringList found;
        while (!xml.atEnd()) {
            if (xml.readNext() != QXmlStreamReader::StartElement)
                continue;
            found += xml.name().toString();
            if (found.last() == "OutPut_path")
                QCOMPARE(xml.attributes().value("path_value").toString(), folder);
        }
        QVERIFY(!xml.hasError());
        QCOMPARE(found, (QStringList{"ROOTITEM", "OutPut_path", "CLOSE_ITEM"}));

        // A value that is stored already costs no save: the file keeps what somebody has added.
        file.close();
        QVERIFY(file.open(QIODevice::Append));
        file.write("\n\n");
        file.close();
        QVXProjectSetting::SetItemValue("CLOSE_ITEM", "other", "1");
        QVERIFY(file.open(QIODevice::ReadOnly));
        QVERIFY(file.readAll().endsWith("\n\n"));
        file.close();

        QVXProjectSetting::SetItemValue("OutPut_path", "path_value", "");
        QCOMPARE(QVXProjectSetting::GetItemValue("OutPut_path", "path_value", "none"),
                 QString("none"));
    }

    void damagedFileIsKept()
    {
        const QByteArray damaged = "<ROOTITEM><CLOSE_ITEM IsCloseDlg=\"N\"/><Open";
        writeFile(m_path, damaged);
        QCOMPARE(QVXProjectSetting::GetItemValue("CLOSE_ITEM", "IsCloseDlg", "Y"), QString("Y"));
        QCOMPARE(readFile(m_path), damaged);

        QVXProjectSetting::SetItemValue("CLOSE_ITEM", "IsCloseDlg", "N");
        QCOMPARE(QVXProjectSetting::GetItemValue("CLOSE_ITEM", "IsCloseDlg", "Y"), QString("N"));
        QCOMPARE(readFile(m_path + ".bad"), damaged);
    }

    void readersNeverMissAValueWhileAnotherThreadWrites()
    {
        QVXProjectSetting::SetItemValue("SUBTITLE_ITEM", "newBlockLength", "0");
        std::atomic<bool> stop{false};
        std::atomic<int> missed{0};
        std::vector<std::thread> readers;
        for (int i = 0; i < 2; ++i) {
            readers.emplace_back([&] {
                while (!stop) {
                    if (QVXProjectSetting::GetItemValue("SUBTITLE_ITEM", "newBlockLength",
                                                        "none") == "none")
                        ++missed;
                }
            });
        }
        for (int i = 0; i < 200; ++i)
            QVXProjectSetting::SetItemValue("SUBTITLE_ITEM", "newBlockLength", QString::number(i));
        stop = true;
        for (std::thread &reader : readers)
            reader.join();
        QCOMPARE(missed.load(), 0);
    }

    void languagesAreFoundByName()
    {
        const QTemporaryDir folder;
        const QString list = folder.filePath("Language.xml");
        QCOMPARE(QVXProjectSetting::GetLanguage(list), QStringList());
        writeFile(list, "<Languages>"
                        "<Item Language_Name=\"English\" Language_File=\"\" Language_Type=\"en\"/>"
                        "<Item Language_Name=\"German\" Language_File=\"de.qm\" "
                        "Language_Type=\"de\"/></Languages>");
        QCOMPARE(QVXProjectSetting::GetLanguage(list), (QStringList{"English", "German"}));
        QCOMPARE(QVXProjectSetting::GetLanguageFile(list, "German"),
                 qMakePair(QString("de.qm"), QString("de")));
        QCOMPARE(QVXProjectSetting::GetLanguageFile(list, "german"),
                 qMakePair(QString(), QString()));

        QVXProjectSetting::setLanguageType("Spanish");
        QCOMPARE(QVXProjectSetting::languageType(), 5);
        QVXProjectSetting::setLanguageType("Klingon");
        QCOMPARE(QVXProjectSetting::languageType(), 0);
    }

private:
    static void writeFile(const QString &path, const QByteArray &bytes)
    {
        QFile file(path);
        QVERIFY(file.open(QIODevice::WriteOnly));
        QCOMPARE(file.write(bytes), qint64(bytes.size()));
    }
    static QByteArray readFile(const QString &path)
    {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    QString m_path;
};

static const RegisterTest<SettingsTest> s_registered("tsan");

#include "SettingsTest.moc"
