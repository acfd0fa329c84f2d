#include "QVXMediaInvertedConverter.h"

#include "LibraryJob.h"
#include "MediaHandles.h"
#include "QUiCommonInterface.h"
#include "QVXMediaInterface.h"
#include "QVXProjectPath.h"

#include <QCryptographicHash>
#include <QDir>

namespace {

constexpr int kLongestSide = 1280;
constexpr int kH264Quality = 60;
constexpr int kMjpegQuality = 90;
constexpr qint64 kPollUs = 10000;

QSize reduced(QSize size)
{
    const int longer = std::max(size.width(), size.height());
    if (longer <= kLongestSide)
        return size;
    const auto scaled = [longer](int side) {
        const auto length = int(qint64(side) * kLongestSide / longer);
        return std::max(length + length % 2, 2);  // 0 would ask for the input's own size
    };
    return {scaled(size.width()), scaled(size.height())};
}

/// H.264 takes even sides only.
void writeEncoding(OrvConvParams *params, QSize size)
{
    const bool isEven = size.width() % 2 == 0 && size.height() % 2 == 0;
    OrvConvSetVideoSize(params, size.width(), size.height());
    OrvConvSetVideoCodec(params, isEven ? OrvCodecH264 : OrvCodecMjpeg);
    OrvConvSetVideoQuality(params, isEven ? kH264Quality : kMjpegQuality);
}

}  // namespace

QString QVXMediaInvertedConverter::getTempFileName(const QString &name)
{
    return QString::fromLatin1(
        QCryptographicHash::hash(name.toUtf8() + "Inverted", QCryptographicHash::Md5).toHex());
}

QString QVXMediaInvertedConverter::getTempFileFullPath(const QString &name)
{
    QString folder = QVXProjectPath::getTempSavePath({}, {}) + QLatin1String("/Reverse");
    QVXProjectPath::formatPath(folder);
    QDir().mkpath(folder);
    return folder + QLatin1Char('/') + getTempFileName(name);
}

bool QVXMediaInvertedConverter::startInvertConverter(QString inPath, QString outPut, int videoW,
                                                     int videoH)
{
    if (!makeRoom())
        return false;
    m_hasSucceeded = false;
    m_inputPath = std::move(inPath);
    m_outputPath = std::move(outPut);
    m_size = {videoW, videoH};
    QVXProjectPath::formatPath(m_inputPath);
    QVXProjectPath::formatPath(m_outputPath);
    startTask();
    return true;
}

void QVXMediaInvertedConverter::work()
{
    const std::unique_ptr<LibraryJob> job = LibraryJob::newConversion(false);
    if (!job || !open(*job) || isStopAsked() || !job->start())
        return;
    watch(*job);
    job->close();
    if (job->status() != LibraryJob::Status::Complete)
        return;
    if (isStopAsked())
        QFile::remove(QFileInfo(m_outputPath).canonicalFilePath());  // it was written behind links
    else
        m_hasSucceeded = true;
}

bool QVXMediaInvertedConverter::open(LibraryJob &job) const
{
    const ParamsHandle params(OrvConvCreateParams());
    if (!m_size.isEmpty())
        writeEncoding(params.get(), reduced(m_size));
    const auto input = StreamHandle::adopt(QVXMediaInterface::createDecryptStream(m_inputPath, 0));
    return params && input &&
           OrvConvOpenStreamToFile(job.conversion(), input.get(), m_outputPath.toUtf8().constData(),
                                   "framedump", params.get());
}

void QVXMediaInvertedConverter::watch(const LibraryJob &job)
{
    while (job.status() == LibraryJob::Status::Working && !isStopAsked()) {
        const auto [total, done] = job.progress();
        if (total != 0)
            reportProgress(int(std::min<quint64>(done * 100 / total, 100)));
        QUiCommonInterface::Sleep(kPollUs);
    }
}
