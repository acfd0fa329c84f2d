#include "EditorOnScreen.h"
#include "RegisterTest.h"
#include "TestMedia.h"

#include <QDir>
#include <QDirIterator>

namespace {

QStringList filesBelow(const QDir &folder)
{
    QStringList files;
    for (QDirIterator it(folder.path(), QDir::Files, QDirIterator::Subdirectories); it.hasNext();)
        files << folder.relativeFilePath(it.next());
    files.sort();
    return files;
}

}  // namespace

/// What is delivered: one folder that works wherever it is put.
class InstalledProgramTest : public QObject
{
    Q_OBJECT

private slots:
    void aMovedCopyShowsAFilm()
    {
        const QString built = QCoreApplication::applicationDirPath();
        const QString installed = m_media.path("installed");
        const QString moved = m_media.path("moved elsewhere");
        QProcess cmake;
        cmake.start("cmake", {"--install", QFileInfo(built).path(), "--prefix", installed});
        QVERIFY(cmake.waitForFinished(-1));
        QVERIFY2(cmake.exitCode() == 0, cmake.readAllStandardError());
        QVERIFY(QDir().rename(installed, moved));

        QCOMPARE(
            QDir(moved)
                .entryList(QDir::AllEntries | QDir::NoDotAndDotDot, QDir::Name | QDir::IgnoreCase)
                .join(' ')
                .toLower(),
            "liborvane.so libvelafx.so quorvale-subtitle-editor resources");
        QCOMPARE(filesBelow(moved + "/resources"), filesBelow(built + "/resources"));

        const QByteArray film =
            m_media.make("film.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=3 -pix_fmt yuv420p");
        EditorOnScreen editor;
        QVERIFY(editor.start(film, moved));
        QTRY_VERIFY(editor.colorAt(EditorOnScreen::kPicture).saturation() > 200);

        // The build is still there, and must not be what makes the copy work.
        QFile memory(QString("/proc/%1/maps").arg(editor.processId()));
        QVERIFY(memory.open(QIODevice::ReadOnly));
        const QString mappedFiles = memory.readAll();
        QVERIFY(mappedFiles.contains(moved + "/liborvane.so", Qt::CaseInsensitive));
        QVERIFY(!mappedFiles.contains(built));
        QCOMPARE(editor.close(), 0);
    }

private:
    TestMedia m_media;
};

static const RegisterTest<InstalledProgramTest> s_registered;

#include "InstalledProgramTest.moc"
