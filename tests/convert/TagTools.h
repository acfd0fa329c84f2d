#pragma once

#include "BytesStream.h"
#include "IAudioTagEditor.h"

#include <QMap>
#include <QStringList>

#include <memory>

/// What the tests of the audio tags share.
namespace TagTools {

/// By field id: texts in UTF-8, the picture as it is.
using Values = QMap<int, QByteArray>;
using Editor = std::unique_ptr<IAudioTagEditor, decltype(&ReleaseAudioTagEditor)>;

/// Closed when the file is refused.
Editor open(const QString &path);
Editor attach(IByteStream &stream);

int add(IAudioTagEditor &editor, int id, const QByteArray &value, int source = kTagSourceAny);
/// Clears all tags, adds the values and saves; returns what `Save` does.
int retag(IAudioTagEditor &editor, const Values &values, int source = kTagSourceAny);
/// The file after that; "failed" when the save has, and "harmed" when it has changed it even so.
QByteArray retagged(const QByteArray &file, const Values &values, int source = kTagSourceAny);

QByteArray valueOf(const AudioTagField &field);
/// Several values of one id are joined by "|".
Values listed(IAudioTagEditor &editor);
Values listed(const QByteArray &file);
/// For comparisons that can be read: "0=Title; 9=(70000 bytes, 1a2b3c4d)".
QString shown(const Values &values);

QByteArray le(quint64 value, int width = 4);
QByteArray be(quint64 value, int width = 4);
quint32 leAt(const QByteArray &bytes, int offset);
QByteArray zeros(int count);
QByteArray utf16(const QString &text);
/// The same for the same seed.
QByteArray noise(int size, quint32 seed = 1);
/// Bytes that pass as a JPEG picture.
QByteArray jpegOfSize(int size);

/// Three silent frames of MP3.
QByteArray mpegFrames();
QByteArray monkeysAudio();

/// Gives every Ogg page that lies inside the file its right checksum.
QByteArray withOggChecksums(QByteArray file);

}  // namespace TagTools
