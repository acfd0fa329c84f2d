#include "QBaseMediaSettings.h"
#include "QBaseSubtitleInfo.h"
#include "RegisterTest.h"
#include "SubTiTleInfoTransform.h"

#include "orv_stream.h"

#include <QTest>
#include <QVariant>

#include <dlfcn.h>

#include <atomic>

namespace {

std::atomic_int s_references{0};

template <class Function>
Function original(const char *name)
{
    return reinterpret_cast<Function>(dlsym(RTLD_NEXT, name));
}

}  // namespace

// The program's own definitions come before those of the library: count, then do the work.
OrvStream *OrvStreamRetain(OrvStream *stream)
{
    ++s_references;
    return original<decltype(&OrvStreamRetain)>("OrvStreamRetain")(stream);
}

void OrvStreamRelease(OrvStream *stream)
{
    --s_references;
    original<decltype(&OrvStreamRelease)>("OrvStreamRelease")(stream);
}

/// The line record and the conversions of its values.
class SubtitleLineTest : public QObject
{
    Q_OBJECT

private slots:
    void boxImageReferences();
    void copiedStyle();
    void fontSize();
    void colours_data();
    void colours();
    void times_data();
    void times();
    void writtenTimes();
    void timeOfDay();
    void fontNames();
};

void SubtitleLineTest::boxImageReferences()
{
    OrvStream *stream = OrvStreamCreateFromMemory("image", 5, 1);
    QVERIFY(stream);
    s_references = 1;
    {
        QBaseSubtitleInfo line;
        line.boxImage.adopt(stream);
        std::vector<QBaseSubtitleInfo> lines;
        for (int i = 0; i < 100; ++i)
            lines.push_back(line);
        QCOMPARE(s_references.load(), 101);
        lines.erase(lines.begin(), lines.begin() + 50);
        QCOMPARE(s_references.load(), 51);

        const QBaseSubtitleInfo &same = line;
        line = same;
        line.copyStyle(line);
        QCOMPARE(line.boxImage.handle(), static_cast<void *>(stream));

        const QVariant variant = QVariant::fromValue(line);
        QBaseMediaSettings settings;
        settings.setSubtitleBaseInfo(line, false);
        settings.baseSubtitleInfo(true)->copyStyle(variant.value<QBaseSubtitleInfo>());
        QCOMPARE(s_references.load(), 54);

        line.boxImage.clear();
        QVERIFY(!line.boxImage.handle());
        QCOMPARE(s_references.load(), 53);
    }
    QCOMPARE(s_references.load(), 0);
}

void SubtitleLineTest::copiedStyle()
{
    QBaseSubtitleInfo styled;
    styled.text = "other";
    styled.startTime = 7;
    styled.trackRow = 3;
    styled.layer = 2;
    styled.beginsAtLeft = true;
    styled.italic = 1;
    styled.useAlignment = false;
    styled.setPosition(0.25, 0.5);
    styled.measuredWidth = 0.1;
    styled.bLayoutChanged = false;
    styled.bBgChanged = false;

    QBaseSubtitleInfo line;
    line.text = "mine";
    line.duration = 40;
    line.trackRow = 1;
    line.copyStyle(styled);
    QCOMPARE(line.text, QString("mine"));
    QVERIFY(!line.beginsAtLeft);
    QCOMPARE(line.startTime, 0);
    QCOMPARE(line.duration, 40);
    QCOMPARE(line.trackRow, 1);
    QCOMPARE(line.layer, 0);
    QCOMPARE(line.italic, 1);
    QCOMPARE(line.posX, 0.25);
    QCOMPARE(line.measuredWidth, 0.1);
    QVERIFY(!line.useAlignment && line.bLayoutChanged && line.bBgChanged);
}

void SubtitleLineTest::fontSize()
{
    QBaseSubtitleInfo line;
    QCOMPARE(line.scaleX, 62.5);
    line.setFontSize(30);
    QCOMPARE(line.scaleX, 93.75);
    QCOMPARE(line.scaleY, 93.75);
    QCOMPARE(line.fontSize, 30.0);
    line.scaleX = 50;
    QCOMPARE(line.getFontSize(), 16.0);
    QCOMPARE(line.fontSize, 16.0);
    line.setFontSize(0);
    QVERIFY(line.scaleY > 0);

    // Size 20 looks the same in scripts of every height.
    QCOMPARE(SubTiTleInfoTransform::assSizeToScale(22.5, 288), 62.5);
    QCOMPARE(SubTiTleInfoTransform::assSizeToScale(45, 576), 62.5);
    QCOMPARE(SubTiTleInfoTransform::scaleToAssSize(62.5, 1080), 84.375);
}

void SubtitleLineTest::colours_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<bool>("readable");
    QTest::addColumn<quint32>("argb");
    QTest::newRow("whole") << "&H80FF8040" << true << 0x7F4080FFu;
    QTest::newRow("without alpha, closed") << "&H0000FF&" << true << 0xFFFF0000u;
    QTest::newRow("lower case, bare") << " h00ff0000 " << true << 0xFF0000FFu;
    QTest::newRow("decimal") << "65535" << true << 0xFFFFFF00u;
    QTest::newRow("negative decimal") << "-2147483640" << true << 0x7F080000u;
    QTest::newRow("too long") << "&H1200FF8040" << true << 0xFF4080FFu;
    QTest::newRow("beyond 32 bits") << "99999999999" << false << 0u;
    QTest::newRow("no number") << "&Hred" << false << 0u;
    QTest::newRow("empty") << "" << false << 0u;
}

void SubtitleLineTest::colours()
{
    QFETCH(QString, text);
    QFETCH(bool, readable);
    QFETCH(quint32, argb);
    bool ok = !readable;
    QCOMPARE(SubTiTleInfoTransform::assColorToArgb(text, &ok), argb);
    QCOMPARE(ok, readable);
    if (readable) {
        const QString written = SubTiTleInfoTransform::argbToAssColor(argb);
        QCOMPARE(written.size(), 10);
        QCOMPARE(SubTiTleInfoTransform::assColorToArgb(written), argb);
    }
    QCOMPARE(static_cast<quint32>(SubTiTleInfoTransform::setAlpha(0x00123456, 200)), 0xC8123456u);
    QCOMPARE(SubTiTleInfoTransform::getAlpha(static_cast<int>(0xC8123456u)), 200);
}

void SubtitleLineTest::times_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<qint64>("milliseconds");  // -1: no time
    QTest::newRow("SRT") << "01:02:03,004" << 3723004LL;
    QTest::newRow("ASS") << "1:02:03.04" << 3723040LL;
    QTest::newRow("no hours") << "02:03.5" << 123500LL;
    QTest::newRow("colon before the fraction") << "00:00:01:250" << 1250LL;
    QTest::newRow("three digits after minutes and seconds") << "02:03:250" << 123250LL;
    QTest::newRow("blanks") << " 00 : 00 : 01 , 9999 " << 1999LL;
    QTest::newRow("long") << "9999:00:00,000" << 35996400000LL;
    QTest::newRow("something behind it") << "00:00:01,000 x" << -1LL;
    QTest::newRow("one number") << "12" << -1LL;
    QTest::newRow("negative") << "-00:00:01,000" << -1LL;
    QTest::newRow("too many digits") << "12345:00:00" << -1LL;
    QTest::newRow("empty") << "" << -1LL;
}

void SubtitleLineTest::times()
{
    QFETCH(QString, text);
    QFETCH(qint64, milliseconds);
    qint64 read = -1;
    QCOMPARE(SubTiTleInfoTransform::parseTime(text, read), milliseconds >= 0);
    QCOMPARE(read, milliseconds);
}

void SubtitleLineTest::writtenTimes()
{
    QCOMPARE(SubTiTleInfoTransform::formatSrtTime(3723004), QString("01:02:03,004"));
    QCOMPARE(SubTiTleInfoTransform::formatAssTime(3723004), QString("1:02:03.00"));
    QCOMPARE(SubTiTleInfoTransform::formatAssTime(59995), QString("0:01:00.00"));
    QCOMPARE(SubTiTleInfoTransform::formatLrcTime(3723004), QString("62:03.00"));
    QCOMPARE(SubTiTleInfoTransform::formatSrtTime(-5), QString("00:00:00,000"));
}

void SubtitleLineTest::timeOfDay()
{
    using Transform = SubTiTleInfoTransform;
    QCOMPARE(Transform::intConvertToTime(3723004999), QTime(1, 2, 3, 4));
    QCOMPARE(Transform::timeConvertToInt(QTime(1, 2, 3, 4)), 3723004000);
    QCOMPARE(Transform::intConvertToTime(-1000000), QTime(0, 0));
    QCOMPARE(Transform::intConvertToTime(90000000000), QTime(23, 59, 59, 999));
}

void SubtitleLineTest::fontNames()
{
    QStringList families = {"Arial", "Arial Unicode MS"};
    QCOMPARE(QBaseSubtitleInfo::findSystemFontName(families, "arial UNICODE ms"), families.at(1));
    QVERIFY(QBaseSubtitleInfo::findSystemFontName(families, "Ari").isEmpty());
    QVERIFY(QBaseSubtitleInfo::findSystemFontName(families, "").isEmpty());
}

static const RegisterTest<SubtitleLineTest> s_registered("asan");

#include "SubtitleLineTest.moc"
