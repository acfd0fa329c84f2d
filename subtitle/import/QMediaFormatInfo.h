#pragma once

#include <QColor>

/// What the probe of a video tells about its picture and sound. Each value that a file does not
/// tell keeps its default.
class QMediaFormatInfo
{
public:
    QColor bgColor = QColor(0, 0, 0);
    quint32 videoTag = 0x4D524656;  // "VFRM", the first letter in the lowest byte
    int width = 1280;               // as displayed: after rotation and pixel aspect
    int height = 720;
    int videoFormat = 0;            // an OrvPixelFormat
    quint32 audioTag = 0x4D524641;  // "AFRM"
    int sampleRate = 44100;
    int channels = 2;
    int sampleFormat = 2;
    int openFlag = 1;  // the two flags go to the media library as they are
    int trackFlag = 1;
    int frameRateNum = 25;
    int frameRateDen = 1;

    // For a player that shows a plain picture and plays silence: its two tracks (`OrvTrack *`) get
    // this format and are filled with one picture and one sample that stand from the frame at
    // `time` until `end`; with `align`, until the frame behind it. Any thread; null is ignored.
    static void InitVideoTrack(void *track, const QMediaFormatInfo &format, qint64 value);
    static void InitAudioTrack(void *track, const QMediaFormatInfo &format, qint64 value);
    static void seekVideoTrack(void *track, const QMediaFormatInfo &format, qint64 time, qint64 end,
                               bool align);
    static void seekAudioTrack(void *track, const QMediaFormatInfo &format, qint64 time, qint64 end,
                               bool align);
};
