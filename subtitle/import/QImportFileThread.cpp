#include "QImportFileThread.h"

#include "AnalySubtitleInfo.h"
#include "EmbeddedSubtitles.h"
#include "QSubtitleListManager.h"
#include "SiblingSubtitles.h"

#include "orv_media.h"
#include "orv_player.h"

#include <QScopeGuard>

namespace {

void addList(QSubtitleListManager &lists, SubtitleFileData data, const QString &name)
{
    AnalySubtitleInfo::sortSrtItemList(data.lines);
    if (data.hasScript)
        lists.AddSubtitleList(std::move(data.lines), -1, data.script, name);
    else
        lists.AddSubtitleList(std::move(data.lines), -1, name);
}

}  // namespace

QImportFileThread::QImportFileThread(QObject *parent)
    : ReaderThread(parent)
{
}

QImportFileThread::~QImportFileThread()
{
    OnStopImportFile();
}

void QImportFileThread::startImportFile(QString path, void *player)
{
    OnStopImportFile();
    m_path = std::move(path);
    m_player = player;
    m_lists = QSubtitleListManager::getSubtitleListManagerObject(nullptr);
    m_format = QMediaFormatInfo();
    m_lacksSubtitles = false;
    startPass();
}

void QImportFileThread::interrupt()
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    if (m_busyReader)
        OrvReaderAbort(static_cast<OrvReader *>(m_busyReader));
    if (m_busyPlayer)
        OrvPlayerAbort(static_cast<OrvPlayer *>(m_busyPlayer));
}

bool QImportFileThread::read()
{
    OrvReader *const reader = OrvReaderCreate(-1);
    const auto setBusy = [this](OrvReader *busy) {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_busyReader = busy;
    };
    setBusy(reader);
    const auto release = qScopeGuard([&] {
        setBusy(nullptr);
        OrvReaderDestroy(reader);
    });
    // A stop that came before the reader was known has set the flag and nothing else.
    if (isStopped() || !probe(reader) || !openPlayer())
        return false;
    m_lists->ClearItems();
    addSiblingFiles();
    addEmbeddedStreams(reader);
    return true;
}

bool QImportFileThread::probe(void *reader)
{
    OrvReader *const medium = static_cast<OrvReader *>(reader);
    if (!OrvReaderOpenFile(medium, m_path.toUtf8().constData()))
        return false;
    const auto set = [](int &value, int found) {
        if (found > 0)
            value = found;
    };
    set(m_format.width, OrvReaderGetWidth(medium));
    set(m_format.height, OrvReaderGetHeight(medium));
    set(m_format.sampleRate, OrvReaderGetSampleRate(medium));
    set(m_format.channels, OrvReaderGetChannels(medium));
    OrvReaderGetFrameRate(medium, &m_format.frameRateNum, &m_format.frameRateDen);
    return true;
}

bool QImportFileThread::openPlayer()
{
    OrvPlayer *const player = static_cast<OrvPlayer *>(m_player);
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_busyPlayer = player;
    }
    const bool isOpen =
        !isStopped() && OrvPlayerOpenFile(player, m_path.toUtf8().constData(), 0, 0, 0, 0);
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_busyPlayer = nullptr;
    }
    return isOpen;
}

void QImportFileThread::addSiblingFiles() const
{
    const auto stopped = [this] {
        return isStopped();
    };
    for (const SiblingSubtitles::File &file : SiblingSubtitles::find(m_path)) {
        if (isStopped())
            return;
        SubtitleFileData data;
        const auto result =
            SubtitleFileReader::readFile(file.path, file.type, data, stopped, m_format.height);
        if (result == SubtitleFileReader::ReadOk && !data.lines.empty())
            addList(*m_lists, std::move(data), file.name);
        else if (result != SubtitleFileReader::ReadStopped)
            qWarning("No subtitles could be read from %s", qUtf8Printable(file.path));
    }
}

void QImportFileThread::addEmbeddedStreams(void *reader)
{
    EmbeddedSubtitles streams(reader, m_format.height);
    while (!isStopped() && streams.readNext()) {
    }
    if (isStopped())
        return;
    m_lacksSubtitles = streams.isBrokenOff();
    for (EmbeddedSubtitles::List &list : streams.takeLists()) {
        const QString name = list.name.isEmpty() ? tr("Subtitle %1").arg(list.number) : list.name;
        addList(*m_lists, std::move(list.data), name);
    }
}
