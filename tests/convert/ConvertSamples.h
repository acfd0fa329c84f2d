#pragma once

#include "QVXConverter.h"
#include "TestMedia.h"

#include <QImage>

/// A change to the description of a conversion, as the rows of tables hold it.
using Change = std::function<void(QBaseConverterInfo &)>;
Q_DECLARE_METATYPE(Change)

/// Takes down the signals of a converter at once, on whichever thread they are sent.
class ConvertLog : public QObject
{
public:
    explicit ConvertLog(QVXConverter &converter);
    ~ConvertLog() override { m_converter.stopConvert(); }

    /// "0 1 2 5 4"
    QString states() const;

    /// Whether the progress of one run has never fallen, and was full before the last state.
    bool hasRisenToTheEnd() const;

private:
    QVXConverter &m_converter;  // outlives the log
    mutable std::mutex m_mutex;
    QStringList m_states;
    QVector<uint> m_progress;
    uint m_progressAtLastState = 0;
};

/// Small media to convert, and the programs that judge what has become of them.
class ConvertSamples : public TestMedia
{
public:
    static constexpr const char *kDone = "0 1 2 5 4";
    static constexpr const char *kRefused = "0 1 6";

    /// Two seconds of moving pictures, 320 x 180 at 25 a second, and of a tone of 440 Hz, one
    /// channel at 48000 Hz; both without loss.
    QString film() const;

    /// From `film` to a file of this name, which does not exist yet.
    QBaseConverterInfo job(const QString &output) const;

    /// Runs the job to its end and gives its states, or what was wrong with its progress.
    static QString convert(QBaseConverterInfo info);

    /// What ffprobe says of these entries, separated by blanks.
    QString probe(const QString &file, const QString &entries, const QString &streams = {}) const;
    double seconds(const QString &file) const;

    /// The picture at this time, after these filters.
    QImage picture(const QString &file, double second, const QString &filters = "null") const;

    /// The sound as one channel at 48000 Hz.
    QVector<float> sound(const QString &file) const;

    /// A sum of the decoded pictures and sound.
    QByteArray contentSum(const QString &file) const;

    /// Those of its folder, hidden ones too.
    static QStringList filesBeside(const QString &file);
};

/// The mean difference of a colour in the worst square of 10 pixels, 0 to 255; 999 for other sizes.
double worstDifference(const QImage &one, const QImage &other);

/// The amplitude of this frequency between two times of a `ConvertSamples::sound`.
double amplitude(const QVector<float> &sound, double hertz, double from, double to);

/// A track of 16-bit sound, one channel at 48000 Hz, and tenths of a second of a tone of 1000 Hz.
TrackHandle newSoundTrack();
void pushTone(const TrackHandle &track, int tenth);
void pushEnd(const TrackHandle &track);

/// Holds the sender's thread in its last steps after a signal: for long enough that a caller who
/// does not wait for it will mostly be found out.
void lingerAfter(std::atomic<bool> &hasCome);
