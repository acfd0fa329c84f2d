#include "CBufferedStream.h"
#include "CFileStream.h"
#include "CMemoryStream.h"
#include "CWindowStream.h"
#include "RegisterTest.h"
#include "SmallDisk.h"
#include "StreamEditing.h"
#include "TagTools.h"
#include "TestMedia.h"

#include <QRandomGenerator>

using namespace TagTools;

class TagStreamsTest : public QObject
{
    Q_OBJECT

    static QByteArray read(IByteStream &stream, int count)
    {
        QByteArray bytes = zeros(count);
        bytes.truncate(stream.Read(bytes.data(), count));
        return bytes;
    }

    TestMedia m_folder;

private slots:
    void allKindsReadAlike()
    {
        QByteArray content = noise(20000);
        int error = -1;
        CFileStream file(QString(m_folder.write("🎵", content)).toStdWString().c_str(), 0, error);
        QCOMPARE(error, 0);
        CMemoryStream memory(content.data(), content.size());
        BytesStream longer(zeros(100) + content);
        CWindowStream window(&longer, 100);
        BytesStream plain(content);
        CBufferedStream buffered(&plain);
        for (IByteStream *stream : QVector<IByteStream *>{&file, &memory, &window, &buffered}) {
            QRandomGenerator random(1);
            int position = 0;
            for (int step = 0; step < 3000; ++step) {
                if (step % 3 == 0) {
                    position = qBound(0, position + random.bounded(-9000, 5000), content.size());
                    QCOMPARE(stream->Seek(position), position);
                }
                const int count = random.bounded(1 << random.bounded(14));
                QVERIFY(read(*stream, count) == content.mid(position, count));
                position = std::min(position + count, content.size());
                QCOMPARE(stream->GetSize(), content.size());
                QCOMPARE(stream->Tell(), position);
            }
            QCOMPARE(stream->Seek(-1), -1);
        }
    }

    void bufferSparesTheStream()
    {
        BytesStream plain(noise(9000));
        CBufferedStream buffered(&plain);
        read(buffered, 100);
        buffered.Seek(10);
        QCOMPARE(read(buffered, 4000), plain.bytes.mid(10, 4000));
        QCOMPARE(plain.calls, 1);
    }

    void memoryNeverGrows()
    {
        char bytes[] = "abcdef";
        CMemoryStream memory(bytes, 4);
        QCOMPARE(memory.Seek(9), 4);
        QCOMPARE(memory.Write("x", 1), 0);
        QCOMPARE(memory.SetSize(2), 2);
        QCOMPARE(memory.Tell(), 2);
        QCOMPARE(memory.SetSize(9), 4);
        QCOMPARE(memory.Write("XYZ", 3), 2);
        QCOMPARE(ResizeStreamRange(&memory, 0, 1, 2), -1);
        QCOMPARE(bytes, "abXYef");
    }

    void streamsWithoutAnythingBehindThemFail()
    {
        int error = 0;
        CFileStream file(m_folder.path("mode").toStdWString().c_str(), 3, error);
        QCOMPARE(error, -1);
        CMemoryStream memory(nullptr, 4);
        CWindowStream window(nullptr, 0);
        CBufferedStream buffered(nullptr);
        for (IByteStream *stream : QVector<IByteStream *>{&file, &memory, &window, &buffered}) {
            char byte = 0;
            const QVector<int64_t> results = {stream->Read(&byte, 1), stream->Write(&byte, 1),
                                              stream->GetSize(),      stream->SetSize(0),
                                              stream->Tell(),         stream->Seek(0)};
            QCOMPARE(results, QVector<int64_t>(6, -1));
        }
    }

    void resizingKeepsAllAroundTheRange()
    {
        QRandomGenerator random(1);
        int error = 0;
        CFileStream file(m_folder.path("resized").toStdWString().c_str(), 2, error);
        for (int round = 0; round < 200; ++round) {
            const QByteArray old = noise(random.bounded(30000), round);
            QVERIFY(file.SetSize(0) == 0 && file.Write(old.data(), old.size()) == old.size());
            const int offset = random.bounded(old.size() + 1);
            const int most = old.size() - offset;
            const int oldLength = round % 5 ? random.bounded(most + 1) : most;
            const int newLength = round % 2 ? random.bounded(20000) : std::max(oldLength - 3, 0);
            QCOMPARE(ResizeStreamRange(&file, offset, most + 1, newLength), -1);
            QCOMPARE(ResizeStreamRange(&file, offset, -1, newLength), -1);
            QCOMPARE(ResizeStreamRange(&file, offset, oldLength, newLength), 0);
            const QByteArray now = m_folder.read("resized");
            QVERIFY(now.startsWith(old.left(offset + std::min(oldLength, newLength))));
            QVERIFY(now.mid(offset + newLength) == old.mid(offset + oldLength));
        }
    }

    void brokenMoveCutsNothingOff()
    {
        BytesStream stream(noise(30000));
        stream.writesLeft = 1;
        QCOMPARE(ResizeStreamRange(&stream, 0, 100, 0), -1);
        QVERIFY(stream.bytes.mid(9000) == noise(30000).mid(9000));
    }

    void holesAreFilledBeforeBytesMoveIntoThem()
    {
        const QByteArray content = noise(20000);
        int result = 0;
        QByteArray after;
        const bool isRun = SmallDisk::use([&](const QString &folder) {
            QFile sparse(folder + "/sparse");
            sparse.open(QIODevice::ReadWrite | QIODevice::Unbuffered);
            sparse.write(content);
            sparse.seek(100000);
            sparse.write(content);
            int error = 0;
            CFileStream file(sparse.fileName().toStdWString().c_str(), 1, error);
            result = ResizeStreamRange(&file, 0, 100, 0);
            sparse.seek(0);
            after = sparse.readAll();
        });
        if (!isRun)
            QSKIP("Only root can mount a file system.");
        QCOMPARE(result, -1);
        QVERIFY(after == content + zeros(80000) + content);
    }
};

static RegisterTest<TagStreamsTest> registered("asan");

#include "TagStreamsTest.moc"
