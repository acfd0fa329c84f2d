#include "RegisterTest.h"
#include "TestDevice.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <cmath>
#include <optional>

using Clock = std::chrono::steady_clock;

namespace {

/// A sound server with a socket of its own, which the system ends should the test program die.
class Server
{
public:
    Server(const QString &folder, const QStringList &modules)
        : socket(folder + "/native")
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("PULSE_RUNTIME_PATH", folder);
        environment.insert("PULSE_STATE_PATH", folder);
        m_process.setProcessEnvironment(environment);
        QStringList arguments{"-n", "--daemonize=no", "--exit-idle-time=-1", "--use-pid-file=no",
                              "--load=module-native-protocol-unix"};
        for (const QString &module : modules)
            arguments << "--load=" + module;
        m_process.start("setpriv", QStringList{"--pdeathsig=TERM", "pulseaudio"} + arguments);
    }
    ~Server()
    {
        m_process.terminate();
        m_process.waitForFinished();
    }

    bool isReady() const { return QFile::exists(socket); }

    const QString socket;

private:
    QProcess m_process;
};

}  // namespace

/// Plays on the system's sound server. A busy one loses sound, so only times are looked at.
class SoundServers : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void beepsWithTheFlash_data();
    void beepsWithTheFlash();

private:
    static bool getsInStep(const TestPlayer &player, const Server &speaker);
    static bool isWithFlash(Clock::time_point beep, const TestPlayer &player);

    TestMedia m_media;
};

void SoundServers::initTestCase()
{
    if (QStandardPaths::findExecutable("pulseaudio").isEmpty())
        QSKIP("pulseaudio is not installed.");
    TestDevice::useTheSystems();
}

/// Four beeps in a row are heard when their flashes are seen. A busy server may need some more.
bool SoundServers::getsInStep(const TestPlayer &player, const Server &speaker)
{
    constexpr int kRate = 8000;
    constexpr int kLoud = 3000;
    QProcess recorder;
    recorder.start("parec",
                   {"--server=unix:" + speaker.socket, "--device=out.monitor", "--latency-msec=5",
                    "--format=s16le", "--channels=1", QString("--rate=%1").arg(kRate)});
    Clock::time_point beep;
    int together = 0;
    int silent = 0;  // samples in a row
    while (together < 4 && silent < 10 * kRate && recorder.waitForReadyRead()) {
        const Clock::time_point now = Clock::now();
        const QByteArray bytes = recorder.readAll();
        const auto samples = reinterpret_cast<const qint16 *>(bytes.constData());
        const int count = bytes.size() / int(sizeof(qint16));
        for (int i = 0; i < count; ++i) {
            const bool begins = std::abs(samples[i]) > kLoud && silent > kRate / 2;
            silent = std::abs(samples[i]) > kLoud ? 0 : silent + 1;
            if (!begins)
                continue;
            // By now the flash of the one before has been seen, too.
            if (beep != Clock::time_point())
                together = isWithFlash(beep, player) ? together + 1 : 0;
            beep = now - std::chrono::microseconds(qint64(count - i) * 1000000 / kRate);
        }
    }
    recorder.kill();
    recorder.waitForFinished();
    return together == 4;
}

bool SoundServers::isWithFlash(Clock::time_point beep, const TestPlayer &player)
{
    bool bright = true;
    double nearest = 1000;
    for (const ShownPicture &picture : player.shown()) {
        const bool before = std::exchange(bright, uchar(picture.bytes[0]) > 128);
        const double late = std::chrono::duration<double, std::milli>(beep - picture.when).count();
        if (bright && !before && std::abs(late) < std::abs(nearest))
            nearest = late;
    }
    return std::abs(nearest) < 60;
}

void SoundServers::beepsWithTheFlash_data()
{
    QTest::addColumn<bool>("slow");
    QTest::newRow("at once") << false;
    QTest::newRow("200 ms later") << true;
}

void SoundServers::beepsWithTheFlash()
{
    QFETCH(bool, slow);
    const QByteArray path = m_media.make(
        "flash.mkv", "-f lavfi -i color=black:s=64x64:r=50:d=60,drawbox=c=white:t=fill:"
                     "enable='lt(mod(t,1),0.1)' -f lavfi -i "
                     "aevalsrc='0.5*lt(mod(t,1),0.1)*sin(6283*t)':s=48000:d=60 "
                     "-pix_fmt yuv420p -c:a flac");
    const Server speaker(m_media.path("speaker"), {"module-null-sink sink_name=out norewinds=1"});
    QTRY_VERIFY(speaker.isReady());
    std::optional<Server> slowWay;
    if (slow) {
        slowWay.emplace(m_media.path("way"),
                        QStringList{"module-tunnel-sink server=unix:" + speaker.socket});
        QTRY_VERIFY(slowWay->isReady());
    }
    qputenv("PULSE_SERVER", ("unix:" + (slow ? *slowWay : speaker).socket).toUtf8());

    TestPlayer player;
    QVERIFY(player.open(path));
    OrvPlayerPlay(player);
    QVERIFY(getsInStep(player, speaker));
}

static const RegisterTest<SoundServers> s_registered("tsan");

#include "SoundServers.moc"
