#include "RegisterTest.h"
#include "SmallDisk.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QDomDocument>
#include <QFile>
#include <QFontDatabase>
#include <QImage>
#include <QProcess>
#include <QRegularExpression>
#include <QTest>

#include <algorithm>

namespace {

struct Entry
{
    QString file;
    QSize cell;  // in points
    int cells;
    QString scheme;
};

QString resourceFolder()
{
    return QCoreApplication::applicationDirPath() + "/resources/";
}

QVector<Entry> listedPictures()
{
    QFile list(PROJECT_SOURCE_DIR "/resources/art/pictures.txt");
    QVector<Entry> entries;
    if (!list.open(QIODevice::ReadOnly))
        return entries;
    while (!list.atEnd()) {
        const QString line = QString::fromUtf8(list.readLine()).simplified();
        if (line.isEmpty() || line.startsWith('#'))
            continue;
        const QStringList words = line.split(' ');
        entries.append(
            {words[0], QSize(words[2].toInt(), words[3].toInt()), words[4].toInt(), words[5]});
    }
    return entries;
}

bool isEmpty(const QImage &picture)
{
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            if (qAlpha(picture.pixel(x, y)) > 0)
                return false;
        }
    }
    return true;
}

}  // namespace

class ResourceFilesTest : public QObject
{
    Q_OBJECT

private slots:
    /// A picture that a source names but nobody makes would only leave a control without its look.
    void sourcesNameOnlyMadePictures()
    {
        static const QRegularExpression kLiteral("[\\w/]*\\w\\.png(?=\")");
        QStringList made;
        for (const Entry &picture : listedPictures())
            made.append('/' + picture.file);
        QStringList missing;
        for (const char *folder : {"kit", "preview", "workspace", "app", "timeline"}) {
            QDirIterator files(QString(PROJECT_SOURCE_DIR "/") + folder, {"*.cpp", "*.h"},
                               QDir::Files, QDirIterator::Subdirectories);
            while (files.hasNext()) {
                QFile source(files.next());
                QVERIFY(source.open(QIODevice::ReadOnly));
                auto names = kLiteral.globalMatch(QString::fromUtf8(source.readAll()));
                while (names.hasNext()) {
                    // Often the folder stands in another text.
                    const QString name = names.next().captured();
                    const QString end = name.startsWith('/') ? name : '/' + name;
                    if (std::none_of(made.cbegin(), made.cend(),
                                     [&end](const QString &file) { return file.endsWith(end); }))
                        missing.append(name + " in " + source.fileName());
                }
            }
        }
        QVERIFY2(missing.isEmpty(), qPrintable(missing.join('\n')));
    }

    void picturesHaveTheirSizeAndStates()
    {
        const QVector<Entry> pictures = listedPictures();
        QVERIFY(pictures.size() > 70);
        for (const Entry &picture : pictures) {
            const QByteArray name = picture.file.toUtf8();
            const QImage image(resourceFolder() + picture.file);
            const QSize cell = picture.cell * 2;
            QVERIFY2(image.size() == QSize(cell.width() * picture.cells, cell.height()), name);
            QVector<QImage> cells;
            for (int index = 0; index < picture.cells; ++index) {
                cells.append(image.copy(QRect(QPoint(index * cell.width(), 0), cell)));
                QVERIFY2(isEmpty(cells.last()) == name.endsWith("menu_uncheck.png"), name);
            }
            // A control must show whether it can be used, a toggle whether it is on.
            if (picture.cells > 1 && picture.scheme != "playhead")
                QVERIFY2(cells.first() != cells.last(), name);
            if (picture.scheme == "toggle" || picture.scheme == "grid")
                QVERIFY2(cells[0] != cells[2], name);
        }
    }

    /// An empty picture would count as made in all later builds.
    void fullDiskStopsTheBuild()
    {
        const QString maker =
            QCoreApplication::applicationDirPath() + "/../resources/make-pictures";
        const bool isAllowed = SmallDisk::use([&maker](const QString &folder) {
            QProcess process;
            process.start(maker, {PROJECT_SOURCE_DIR "/resources/art",
                                  "/usr/share/icons/breeze/actions", folder});
            QVERIFY(process.waitForFinished(-1));
            QVERIFY(process.exitCode() != 0);
            const QByteArray complaint = process.readAllStandardError();
            QVERIFY2(complaint.contains("Is the disk full?"), complaint);
            QDirIterator files(folder, QDir::Files, QDirIterator::Subdirectories);
            QVERIFY(files.hasNext());
            while (files.hasNext())
                QVERIFY(!QImage(files.next()).isNull());
        });
        if (!isAllowed)
            QSKIP("no file system of our own");
    }

    void listsAreReadable()
    {
        const auto items = [](const QString &file) {
            QFile source(resourceFolder() + file);
            QDomDocument document;
            const bool read = source.open(QIODevice::ReadOnly) && document.setContent(&source);
            return read && document.documentElement().tagName() == "ROOTITEM"
                       ? document.documentElement().childNodes()
                       : QDomNodeList();
        };
        // The reset of the preferences goes back to the first language.
        QCOMPARE(items("Language/Language.xml").at(0).toElement().attribute("Language_Name"),
                 QString("English"));
        const QDomNodeList shortcuts = items("shortcut/shortcutDefault.xml");
        QStringList keys;
        for (int index = 0; index < shortcuts.size(); ++index)
            keys.append(shortcuts.at(index).toElement().attribute("shortcut"));
        QVERIFY(!keys.isEmpty());
        QCOMPARE(keys.removeDuplicates(), 0);
        QVERIFY(std::all_of(keys.cbegin(), keys.cend(), [](const QString &key) {
            return QRegularExpression("^\\d+\\*\\d+$").match(key).hasMatch();
        }));
    }

    /// All layouts are made for the widths of Liberation Sans; DejaVu Sans has the key signs.
    void fontsOfTheInterfaceAreInstalled()
    {
        const QStringList families = QFontDatabase().families();
        QVERIFY(families.contains("Liberation Sans"));
        QVERIFY(families.contains("DejaVu Sans"));
        const int font = QFontDatabase::addApplicationFont(resourceFolder() + "TDefault.dat");
        QCOMPARE(QFontDatabase::applicationFontFamilies(font).value(0), QString("DejaVu Sans"));
        QVERIFY(QFontDatabase().styles("DejaVu Sans").contains("Bold Oblique"));
        // What it lacks comes from other fonts of the system.
        for (const auto script :
             {QFontDatabase::SimplifiedChinese, QFontDatabase::Japanese, QFontDatabase::Korean})
            QVERIFY(!QFontDatabase().families(script).isEmpty());
    }
};

static const RegisterTest<ResourceFilesTest> s_registered;

#include "ResourceFilesTest.moc"
