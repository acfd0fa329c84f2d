#include "QBasePlayWidget.h"

#include "PlayerHandle.h"
#include "WholeFile.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QImage>
#include <QSaveFile>

namespace {

/// The larger side of the coded picture stays, the other one follows the shape of the displayed
/// one, rounded up to an even number.
QSize snapshotSize(OrvPlayer *player)
{
    const quint64 width = quint64(OrvPlayerGetVideoWidth(player));
    const quint64 height = quint64(OrvPlayerGetVideoHeight(player));
    const quint64 displayWidth = quint64(OrvPlayerGetDisplayWidth(player));
    const quint64 displayHeight = quint64(OrvPlayerGetDisplayHeight(player));
    if (displayWidth == 0 || displayHeight == 0)
        return {0, 0};
    const auto even = [](quint64 length) {
        return int((length + 1) & ~quint64(1));
    };
    if (height * displayWidth > width * displayHeight)
        return {even(height * displayWidth / displayHeight), int(height)};
    return {int(width), even(width * displayHeight / displayWidth)};
}

}  // namespace

void QBasePlayWidget::setScreenShotsInfo(const QString &folder, const QString &name,
                                         const QString &suffix)
{
    m_snapshotFolder = folder;
    m_snapshotName = name;
    m_snapshotSuffix = suffix;
}

void QBasePlayWidget::OnSnapshot()
{
    if (m_snapshotFolder.isEmpty())
        return;
    const QString suffix = m_snapshotSuffix.isEmpty() ? QStringLiteral("PNG") : m_snapshotSuffix;
    const QString name = m_snapshotName.isEmpty() ? QStringLiteral("Snapshot") : m_snapshotName;
    const QString stamp =
        QDateTime::currentDateTime().toString(QStringLiteral("yyyyMMddhhmmsszzz"));

    QString path = m_snapshotFolder + QLatin1Char('/') + name + QLatin1Char('_') + stamp +
                   QLatin1Char('.') + suffix.toLower();
    path.replace(QLatin1Char('\\'), QLatin1Char('/'));
    path.replace(QLatin1String("//"), QLatin1String("/"));
    QDir().mkpath(QFileInfo(path).path());
    if (screenShots(path))
        emit emitScreenShotsPath(path);
}

bool QBasePlayWidget::screenShots(const QString &path)
{
    const QSize size = snapshotSize(asPlayer(m_player));
    OrvBitmap *bitmap = OrvPlayerTakeSnapshot(asPlayer(m_player), uint32_t(size.width()),
                                              uint32_t(size.height()), 0);
    if (!bitmap)
        return false;
    QImage image;
    image.loadFromData(reinterpret_cast<const uchar *>(bitmap), int(OrvSnapshotGetSize(bitmap)));
    OrvPlayerFreeSnapshot(bitmap);
    if (image.isNull() || QFileInfo::exists(path))
        return false;

    const QString suffix = m_snapshotSuffix.isEmpty() ? QFileInfo(path).suffix() : m_snapshotSuffix;
    QSaveFile file(path);
    return file.open(QIODevice::WriteOnly) &&
           image.save(&file, suffix.toUpper().toLatin1().constData(), 100) && commitWhole(file);
}
