#include "QBaseConvertController.h"

#include <algorithm>
#include <limits>

namespace {

/// Closed when the input cannot be read, so that it has no chapters.
ReaderHandle openInput(const QBaseConverterInfo &info)
{
    ReaderHandle reader(OrvReaderCreate(kOrvReserved));
    const QByteArray path = info.inputPath.toUtf8();
    if (info.isAlternativeInput) {
        OrvReaderOpenFileAlt(reader.get(), path.constData());
        OrvReaderSelectProgram(reader.get(), info.selection.programIndex);
    } else {
        OrvReaderOpenFile(reader.get(), path.constData());
    }
    return reader;
}

}  // namespace

bool QBaseConvertController::setChapter(void *params)
{
    if (!params || m_info->hasTracks())
        return false;
    const int wantedSpeed = m_info->audioEffect.speed;
    const quint64 speed = m_info->isCopyJob || wantedSpeed <= 0 ? 100 : quint64(wantedSpeed);
    // The job, too, begins at 0 for a start before it.
    const auto trimStart = quint64(std::max<qint64>(m_info->trim.start, 0));
    const quint64 trimEnd = m_info->trim.duration > 0 ? trimStart + quint64(m_info->trim.duration)
                                                      : std::numeric_limits<quint64>::max();

    const ReaderHandle reader = openInput(*m_info);
    const int count = OrvReaderGetChapterCount(reader.get());
    for (int i = 0; i < count; ++i) {
        const auto ownStart = quint64(OrvReaderGetChapterStart(reader.get(), i));
        const quint64 ownEnd = ownStart + quint64(OrvReaderGetChapterDuration(reader.get(), i));
        const quint64 start = std::max(ownStart, trimStart);
        const quint64 end = std::min(ownEnd, trimEnd);
        if (start >= end)
            continue;
        const char *const ownTitle = OrvReaderGetChapterTitle(reader.get(), i);
        const std::string title = ownTitle ? ownTitle : "Chapter " + std::to_string(i + 1);
        OrvConvAddChapter(static_cast<OrvConvParams *>(params), (start - trimStart) * 100 / speed,
                          (end - start) * 100 / speed, title.c_str());
    }
    return true;
}
