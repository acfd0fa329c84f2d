#include "QMediaGeometryInterface.h"
#include "RegisterTest.h"
#include "VXAVCodecAnalysisApi.h"

#include <QPointF>
#include <QTest>

using Codecs = VXAVCodecAnalysisApi;
using Geometry = QMediaGeometryInterface;

/// The codes that lead to a file are tried by converting to them.
class MediaTablesTest : public QObject
{
    Q_OBJECT

    /// What a function writes to its last two arguments.
    template <class Result = double, class Function, class... Arguments>
    static QPointF pointOf(Function function, Arguments... arguments)
    {
        Result x = 77;
        Result y = 77;
        function(arguments..., x, y);
        return QPointF(x, y);
    }

private slots:
    void codes()
    {
        QCOMPARE(Codecs::codecIDOfFourcc("h264"), 0u);
        QCOMPARE(Codecs::codecIDOfFourcc("H264"), 28u);
        QCOMPARE(Codecs::codecIDOfFourcc("DV60"), 25u);
        const std::pair<uint, uint> tracks[] = {{0x6d703476, 13},      {0x61616320, 0x15002},
                                                {0x61632d33, 0x15003}, {0x616c6177, 0x10007},
                                                {0x61766331, 28},      {0x64726d69, 28},
                                                {0x65632d33, 0x15029}, {0x74783367, 0x17005},
                                                {0x756c6177, 0x10006}, {0x63363038, 0x63363038}};
        for (const auto &[code, id] : tracks)
            QCOMPARE(Codecs::M4vCodecIDOfFourcc(code), id);
    }

    void formats()
    {
        QCOMPARE(Codecs::formatOfFourCC("mpg", "mp1v"), "mpeg");
        QCOMPARE(Codecs::formatOfFourCC("mpg", "mpg1"), "vob");
        QCOMPARE(Codecs::formatOfFourCC("MKV", ""), "MKV");
        const std::pair<uint, const char *> sounds[] = {
            {0x15001, "mp3 mp3"}, {0x15002, "mp4 m4a"}, {0x1502a, "asf asf"}, {28, "mp3 mp3"}};
        for (const auto &[id, expected] : sounds) {
            std::string extension;
            const std::string format = Codecs::formatOfCodecID(id, extension);
            QCOMPARE(format + ' ' + extension, expected);
        }
        const char *const mp4 = "mov,mp4,m4a,3gp,3g2,mj2";
        const char *const matroska = "matroska,webm";
        const char *const brands[][3] = {
            {mp4, "qt  ", "mov"},       {mp4, "qt", "mp4"},    {mp4, "f4v ", "f4v"},
            {mp4, "3gp4", "3gp"},       {mp4, "3g2a", "3g2"},  {mp4, "", "mp4"},
            {matroska, "webm", "webm"}, {matroska, "", "mp4"}, {matroska, "matroska", "matroska"},
            {"avi", "qt  ", "avi"}};
        for (const auto &[name, brand, expected] : brands)
            QCOMPARE(Codecs::formatForFormatName(name, brand), expected);
    }

    void frameRates()
    {
        const std::pair<double, QPointF> rates[] = {
            {23.976, {24000, 1001}}, {23.99, {24, 1}}, {23.5, {23, 1}}, {29.97, {30000, 1001}},
            {59.94, {60000, 1001}},  {25, {25, 1}},    {-5, {0, 1}},    {1e30, {4294967295, 1}},
            {qQNaN(), {0, 1}}};
        for (const auto &[rate, fraction] : rates)
            QCOMPARE(pointOf<uint>(Codecs::GetVideoFrameRate, rate), fraction);
    }

    void places()
    {
        QCOMPARE(pointOf(Geometry::convertToSource, 0, 0, 0.2, 0.1, 4, 3), QPointF(0.4, 0.45));
        QCOMPARE(pointOf(Geometry::convertToRelative, 0.5, 0.45, 0.2, 0.1, 4, 3), QPointF(0.1, 0));
        QCOMPARE(pointOf(Geometry::convertToSource, 1, 1, 0.2, 0.1, 0, 3), QPointF());
        QCOMPARE(pointOf(Geometry::convertToRelative, 1, 1, 0.2, 0.1, 4, 0), QPointF());
        QCOMPARE(pointOf(Geometry::leftTopToCenter, 1, 2, 4, 8), QPointF(3, 6));
        QCOMPARE(pointOf(Geometry::centerToLeftTop, 3, 6, 4, 8), QPointF(1, 2));

        const auto pixels = Geometry::getResolutionSourcePos;
        QCOMPARE(pointOf<int>(pixels, 0.5, 0.25, 0, 1920, 1080), QPointF(960, 270));
        QCOMPARE(pointOf<int>(pixels, -0.49, 1e30, 2, 10, 10), QPointF(-9, INT_MAX));
        QCOMPARE(pointOf<int>(pixels, 0.5, 0.5, 1, 10, 0), QPointF());
        const auto fractions = Geometry::getResolutionRelativePos;
        QCOMPARE(pointOf(fractions, 960, 270, 0, 1920, 1080), QPointF(0.5, 0.25));
        QCOMPARE(pointOf(fractions, 960, 270, 2, 1920, 1080), QPointF(0.25, 0.125));
        QCOMPARE(pointOf(fractions, 960, 270, 2, 0, 1080), QPointF());
    }

    void scales()
    {
        QCOMPARE(Geometry::getMediaScale(400, 300, 1920, 1080, 1, 1), 30000.0 / 1080);
        QCOMPARE(Geometry::getMediaScale(800, 200, 1920, 1080, 1, 1), 80000.0 / 1920);
        QCOMPARE(Geometry::getMediaScale(800, 200, 1920, 1080, 0.5, 2), 40000.0 / 1080);
        QCOMPARE(Geometry::getMediaScale(1e-7, 200, 1920, 1080, 1, 1), 0.0);
        QCOMPARE(Geometry::getMediaScale(800, 200, 1920, 0, 1, 1), 0.0);
        const auto changed = Geometry::changeMediaScale;
        QCOMPARE(pointOf(changed, 0.2, 0.3, 50, 100, 1920, 1080), QPointF(0.4, 0.6));
        QCOMPARE(pointOf(changed, 0.2, 0.3, 0, 2, 1920, 1080), QPointF(0.4, 0.6));
        QCOMPARE(pointOf(changed, 0, 0.3, 50, 100, 1920, 1080), QPointF(0, 0.3));
        QCOMPARE(pointOf(changed, 0.2, 0.3, 50, 100, 0, 1080), QPointF(0.2, 0.3));
    }
};

static RegisterTest<MediaTablesTest> registered;

#include "MediaTablesTest.moc"
