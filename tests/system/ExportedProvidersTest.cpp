#include "RegisterTest.h"

#include <QCoreApplication>
#include <QProcess>
#include <QTest>

/// Nothing in the editor calls the effect providers, so only this shows that the linker kept them.
class ExportedProvidersTest : public QObject
{
    Q_OBJECT

private slots:
    void theProgramExportsThem()
    {
        QProcess nm;
        nm.start("nm", {"--dynamic", "--defined-only",
                        QCoreApplication::applicationDirPath() + "/quorvale-subtitle-editor"});
        QVERIFY(nm.waitForFinished(-1));
        const QByteArray symbols = nm.readAllStandardOutput();
        for (const QByteArray name : {"GetSubManager", "GetVectorgraphManager",
                                      "GetTextBackgoundManager", "GetWKMotionerManager"})
            QVERIFY2(symbols.contains(" T " + name + '\n'), name);
    }
};

static const RegisterTest<ExportedProvidersTest> s_registered;

#include "ExportedProvidersTest.moc"
