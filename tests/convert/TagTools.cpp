#include "TagTools.h"

#include <QCryptographicHash>
#include <QRandomGenerator>
#include <QtEndian>

namespace TagTools {

Editor open(const QString &path)
{
    Editor editor(CreateAudioTagEditor(), ReleaseAudioTagEditor);
    editor->Open(path.toStdWString().c_str());
    return editor;
}

Editor attach(IByteStream &stream)
{
    Editor editor(CreateAudioTagEditor(), ReleaseAudioTagEditor);
    editor->Attach(&stream);
    return editor;
}

int add(IAudioTagEditor &editor, int id, const QByteArray &value, int source)
{
    if (id == kTagPicture)
        return editor.AddField({source, id, kTagBinary, value.size(), value.data()});
    const QVector<uint> text = QString::fromUtf8(value).toUcs4();
    return editor.AddField({source, id, kTagText, text.size() * 4, text.data()});
}

int retag(IAudioTagEditor &editor, const Values &values, int source)
{
    editor.ClearAllFields();
    for (auto value = values.begin(); value != values.end(); ++value)
        add(editor, value.key(), value.value(), source);
    return editor.Save();
}

QByteArray retagged(const QByteArray &file, const Values &values, int source)
{
    BytesStream stream(file);
    if (retag(*attach(stream), values, source) == 0)
        return stream.bytes;
    return stream.bytes == file ? "failed" : "harmed";
}

QByteArray valueOf(const AudioTagField &field)
{
    if (field.encoding == kTagBinary)
        return {static_cast<const char *>(field.data), field.length};
    return QString::fromUcs4(static_cast<const uint *>(field.data), field.length / 4).toUtf8();
}

Values listed(IAudioTagEditor &editor)
{
    Values values;
    for (int i = 0; i < editor.GetFieldCount(); ++i) {
        const AudioTagField field = editor.GetField(i);
        QByteArray &value = values[field.id];
        value += (value.isEmpty() ? "" : "|") + valueOf(field);
    }
    return values;
}

Values listed(const QByteArray &file)
{
    BytesStream stream(file);
    return listed(*attach(stream));
}

QString shown(const Values &values)
{
    QStringList parts;
    for (auto value = values.begin(); value != values.end(); ++value) {
        QByteArray text = value.value();
        if (text.size() > 80 || text.contains('\0')) {
            const QByteArray hash = QCryptographicHash::hash(text, QCryptographicHash::Md5);
            text = '(' + QByteArray::number(text.size()) + " bytes, " + hash.left(4).toHex() + ')';
        }
        parts << QString::number(value.key()) + '=' + text;
    }
    return parts.join("; ");
}

QByteArray le(quint64 value, int width)
{
    QByteArray bytes = zeros(8);
    qToLittleEndian(value, bytes.data());
    return bytes.left(width);
}

QByteArray be(quint64 value, int width)
{
    QByteArray bytes = zeros(8);
    qToBigEndian(value, bytes.data());
    return bytes.right(width);
}

quint32 leAt(const QByteArray &bytes, int offset)
{
    return qFromLittleEndian<quint32>(bytes.mid(offset, 4).leftJustified(4, '\0').constData());
}

QByteArray zeros(int count)
{
    return QByteArray(count, '\0');
}

QByteArray utf16(const QString &text)
{
    QByteArray bytes;
    for (QChar unit : text)
        bytes += le(unit.unicode(), 2);
    return bytes;
}

QByteArray noise(int size, quint32 seed)
{
    QRandomGenerator random(seed);
    QByteArray bytes = zeros(size);
    std::generate(bytes.begin(), bytes.end(), [&random] { return char(random.generate()); });
    return bytes;
}

QByteArray jpegOfSize(int size)
{
    return "\xFF\xD8" + noise(size - 2);
}

QByteArray mpegFrames()
{
    return (be(0xFFFB9000) + zeros(413)).repeated(3);
}

QByteArray monkeysAudio()
{
    const QByteArray descriptor =
        "MAC " + le(3990) + le(52) + le(24) + le(4) + le(0) + le(4096) + le(0) + le(0) + zeros(16);
    const QByteArray header =
        le(2000) + le(294912) + le(44100) + le(1) + le(16, 2) + le(2, 2) + le(44100);
    return descriptor + header + le(80) + zeros(4096);
}

QByteArray withOggChecksums(QByteArray file)
{
    for (int at = 0; (at = file.indexOf("OggS", at)) >= 0 && at + 27 <= file.size(); at += 4) {
        const int segments = quint8(file[at + 26]);
        int size = 27 + segments;
        for (char value : file.mid(at + 27, segments))
            size += quint8(value);
        file.replace(at + 22, 4, zeros(4));
        quint32 sum = 0;
        for (char byte : file.mid(at, size)) {
            sum ^= quint32(quint8(byte)) << 24;
            for (int bit = 0; bit < 8; ++bit)
                sum = sum << 1 ^ (sum >> 31 ? 0x04C11DB7 : 0);
        }
        file.replace(at + 22, 4, le(sum));
    }
    return file;
}

}  // namespace TagTools
