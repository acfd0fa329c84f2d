#include "QImportFileThread.h"

#include "AnalySubtitleInfo.h"
#include "EmbeddedSubtitles.h"
#include "QSubtitleListManager.h"
#include "SiblingSubtitles.h"

#include "orv_media.h"
#include "orv_player.h"

#include <exception>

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
    : QThread(parent)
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
    m_stop = false;
    // Not in `run`: a caller who looks at once would see the last result.
    m_state = StateRunning;
    start();
}

void QImportFileThread::OnStopImportFile()
{
    m_stop = true;
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        if (m_busyReader)
            OrvReaderAbort(static_cast<OrvReader *>(m_busyReader));
        if (m_busyPlayer)
            OrvPlayerAbort(static_cast<OrvPlayer *>(m_busyPlayer));
    }
    wait();
}

void QImportFileThread::run()
{
    OrvReader *reader = OrvReaderCreate(-1);
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_busyReader = reader;
    }
    State state = StateFailed;
    try {
        state = importFile(reader);
    } catch (const std::exception &error) {  // out of memory
        qWarning("A video could not be imported: %s", error.what());
    }
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_busyReader = nullptr;
    }
    OrvReaderDestroy(reader);
    m_state = m_stop ? StateStopped : state;
    emit emitExited();
}

QImportFileThread::State QImportFileThread::importFile(void *reader)
{
    // A stop that came before the reader was known has set the flag and nothing else.
    if (m_stop || !probe(reader) || !openPlayer())
        return StateFailed;
    m_lists->ClearItems();
    addSiblingFiles();
    addEmbeddedStreams(reader);
    return StateDone;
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
        !m_stop && OrvPlayerOpenFile(player, m_path.toUtf8().constData(), 0, 0, 0, 0);
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_busyPlayer = nullptr;
    }
    return isOpen;
}

void QImportFileThread::addSiblingFiles() const
{
    const auto stopped = [this] {
        return m_stop.load();
    };
    for (const SiblingSubtitles::File &file : SiblingSubtitles::find(m_path)) {
        if (m_stop)
            return;
        SubtitleFileData data;
        const auto result = SubtitleFileReader::readFile(file.path, file.type, data, stopped);
        if (result == SubtitleFileReader::ReadOk && !data.lines.empty())
            addList(*m_lists, std::move(data), file.name);
        else if (result != SubtitleFileReader::ReadStopped)
            qWarning("No subtitles could be read from %s", qUtf8Printable(file.path));
    }
}

void QImportFileThread::addEmbeddedStreams(void *reader) const
{
    EmbeddedSubtitles streams(reader);
    while (!m_stop && streams.readNext()) {
    }
    if (m_stop)
        return;
    for (EmbeddedSubtitles::List &list : streams.takeLists()) {
        const QString name = list.name.isEmpty() ? tr("Subtitle %1").arg(list.number) : list.name;
        addList(*m_lists, std::move(list.data), name);
    }
}
