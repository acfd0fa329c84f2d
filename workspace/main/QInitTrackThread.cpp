#include "QInitTrackThread.h"

#include <QCoreApplication>
#include <QEvent>

QInitTrackThread::QInitTrackThread(QObject *parent)
    : QThread(parent)
{
}

QInitTrackThread::~QInitTrackThread()
{
    stopInitTrack();
}

void QInitTrackThread::InitTrackChunk(std::vector<QBaseSubtitleInfo> &lines)
{
    stopInitTrack();
    if (lines.empty())
        return;
    m_lines = lines;
    start();
}

void QInitTrackThread::stopInitTrack()
{
    m_stop = true;
    // It may be waiting for this thread to take a line.
    constexpr unsigned long kBetweenTries = 5;  // milliseconds
    while (!wait(kBetweenTries))
        QCoreApplication::sendPostedEvents(nullptr, QEvent::MetaCall);
    m_stop = false;
}

void QInitTrackThread::startInitTrack()
{
    for (QBaseSubtitleInfo &line : m_lines) {
        if (m_stop)
            return;
        emit emitAddSubtileInfoItem(&line);
    }
    emit emitAddSubtileFinish();
}
