#include "ConvertSamples.h"
#include "RegisterTest.h"
#include "VXAVCodecAnalysisApi.h"

/// From the names that a user would choose to a file that ffprobe names alike.
class ConvertFormatsTest : public QObject
{
    Q_OBJECT

    /// "-": no such stream; "": the container's usual codec.
    QBaseConverterInfo job(const QString &kind, const QString &video, const QString &audio) const
    {
        const auto codec = [](const QString &code) {
            return code == "-" ? -1
                               : int(VXAVCodecAnalysisApi::codecIDOfFourcc(code.toStdString()));
        };
        QBaseConverterInfo info = m_samples.job("out");
        info.formatName = QString::fromStdString(
            VXAVCodecAnalysisApi::formatOfFourCC(kind.toStdString(), video.toStdString()));
        info.video.codecId = codec(video);
        info.audio.codecId = codec(audio);
        info.trim.duration = 1000000;
        return info;
    }

    ConvertSamples m_samples;

private slots:
    void written_data()
    {
        QTest::addColumn<QStringList>("names");
        QTest::addColumn<QString>("codecs");
        QTest::addColumn<QString>("format");
        const auto row = [](const char *names, const char *codecs, const char *format) {
            QTest::newRow(names) << QString(names).split('/') << codecs << format;
        };
        row("m4v/H264/AAC", "h264 avc1 aac mp4a", "mov,mp4");
        row("mp4/H265/AC3", "hevc ac3", "mov,mp4");
        row("mov/MJPG/in24", "mjpeg pcm_s24be", "mov,mp4");
        row("mov/MP4V/pcmb", "mpeg4 pcm_s16be", "mov,mp4");
        row("3gp//", "h264 aac", "mov,mp4");
        row("mkv/VP9/flac", "vp9 flac", "matroska");
        row("WebM/VP8/VBIS", "vp8 vorbis", "matroska");
        row("ogv/OGV/OGG", "theora vorbis", "ogg");
        row("DivX/DIVX/MP3", "mpeg4 DX50 mp3", "avi");
        row("avi/Xvid/PCM", "mpeg4 XVID pcm_s16le", "avi");
        row("avi/mp43/APE", "msmpeg4v3 pcm_s16le", "avi");
        row("wmv/WMV1/wma1", "wmv1 wmav1", "asf");
        row("wmv/WMV2/wma2", "wmv2 wmav2", "asf");
        row("flv/flv1/fmp3", "flv1 adpcm_swf", "flv");
        row("mpg/mp1v/MP2A", "mpeg1video mp2", "mpeg");
        row("mpg/mp2v/AC3", "mpeg2video ac3", "mpeg");
        row("ts/HMP2/AAC", "mpeg2video aac", "mpegts");
        row("mkv/mpg1/-", "mpeg1video", "matroska");
        row("mp3/-/MP3", "mp3", "mp3");
        row("aac/-/AAC", "aac", "aac");
        row("alac/-/alac", "alac", "mov,mp4");
        row("caf/-/caf", "adpcm_ima_qt", "caf");
        row("wav//", "pcm_s16le", "wav");
    }

    void written()
    {
        QFETCH(QStringList, names);
        QFETCH(QString, codecs);
        QFETCH(QString, format);
        QCOMPARE(m_samples.convert(job(names[0], names[1], names[2])), m_samples.kDone);
        const QString found = m_samples.probe(
            "out", "stream=codec_name,codec_tag_string,width,height,sample_rate,channels"
                   ":format=format_name,duration");
        const bool hasVideo = names[1] != "-" && names[0] != "wav";
        const bool hasAudio = names[2] != "-";
        for (const QString &codec : codecs.split(' '))
            QVERIFY2(found.split(' ').contains(codec), qPrintable(found));
        QVERIFY2(found.contains(" 320 180 ") == hasVideo, qPrintable(found));
        QVERIFY2(found.contains(" 44100 2 ") == hasAudio, qPrintable(found));
        QVERIFY2(found.section(' ', -2, -2).startsWith(format), qPrintable(found));
        QVERIFY2(qAbs(found.section(' ', -1).toDouble() - 1) < 0.15, qPrintable(found));
        const double tone = hasAudio ? amplitude(m_samples.sound("out"), 440, 0.2, 0.8) : 0.088;
        QVERIFY2(qAbs(tone - 0.088) < 0.01, qPrintable(QString::number(tone)));
    }

    void codecsWithSizesOfTheirOwnTakeThose()
    {
        QBaseConverterInfo info = job("3gp", "H263", "AAC");
        info.video.width = 176;
        info.video.height = 144;
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        QCOMPARE(m_samples.probe("out", "stream=codec_name,width", "v"), "h263 176");
        info = job("avi", "DV50", "-");
        info.video.width = 720;
        info.video.height = 576;
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        QCOMPARE(m_samples.probe("out", "stream=codec_name,width", "v"), "dvvideo 720");
    }

    void refused_data()
    {
        QTest::addColumn<QStringList>("names");
        for (const char *names :
             {"ape/-/APE", "wmv/vc-1/wma2", "wmv/WMV3/wma2", "wma/-/wma3", "3gp/H264/AMRN",
              "3gp/H263/AAC", "avi/DV60/PCM", "mp4/H264/PCM", "WebM/H264/VBIS", "mp4/-/-",
              "wav/-/AAC", "wav/-/VBIS", "avi/Xvid/VBIS", "caf/-/flac", "wma/-/flac",
              "flv/flv1/pcmb", "tee/H264/AAC", "image2/MJPG/-"})
            QTest::newRow(names) << QString(names).split('/');
    }

    void refused()
    {
        QFETCH(QStringList, names);
        QCOMPARE(m_samples.convert(job(names[0], names[1], names[2])), m_samples.kRefused);
        QCOMPARE(m_samples.filesBeside(m_samples.film()), QStringList{"film.mkv"});
    }
};

static RegisterTest<ConvertFormatsTest> registered;

#include "ConvertFormatsTest.moc"
