#include "RegisterTest.h"
#include "orv_stream.h"

#include <QTemporaryDir>
#include <QTest>

#include <random>

namespace {

QByteArray readFrom(OrvStream *stream, int64_t offset, int length)
{
    QByteArray bytes(length, '\0');
    if (!OrvStreamSeek(stream, offset))
        return {};
    bytes.truncate(int(OrvStreamRead(stream, bytes.data(), length)));
    return bytes;
}

}  // namespace

class Streams : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void refusesWhatCannotBeRead();
    void keepsPositionsAndReferences();
    void readsFromAnyPlace_data();
    void readsFromAnyPlace();
    void keyHidesTheBytes();

private:
    QByteArray path(const char *name) const { return m_folder.filePath(name).toUtf8(); }

    QTemporaryDir m_folder;
    QByteArray m_content;
};

void Streams::initTestCase()
{
    std::minstd_rand random(1);
    for (int i = 0; i < 40000; ++i)
        m_content += char(random());
}

void Streams::refusesWhatCannotBeRead()
{
    char byte = 0;
    QVERIFY(!OrvStreamOpenFile(path("missing"), 0));
    QVERIFY(!OrvStreamOpenFile(m_folder.path().toUtf8(), 0));
    QVERIFY(!OrvStreamOpenFile(nullptr, 0));
    QVERIFY(!OrvStreamCreateFromMemory(nullptr, 4, 1));
    QVERIFY(!OrvStreamCreateFromMemory(&byte, 0, 1));
    QVERIFY(!OrvStreamCreateSubStream(nullptr, 0, 0));
    QVERIFY(!OrvStreamRetain(nullptr));
    OrvStreamRelease(nullptr);
    QCOMPARE(OrvStreamRead(nullptr, &byte, 1), 0);

    OrvStream *stream = OrvStreamCreateFromMemory("abc", 3, 1);
    QCOMPARE(OrvStreamSeek(stream, -1), 0);
    QCOMPARE(OrvStreamSeek(stream, INT64_MAX), 1);
    QCOMPARE(OrvStreamRead(stream, &byte, 1), 0);
    QCOMPARE(OrvStreamWrite(stream, &byte, 1), 0);
    OrvStreamRelease(stream);
}

void Streams::keepsPositionsAndReferences()
{
    OrvStream *stream = OrvStreamCreateFromMemory(m_content.constData(), m_content.size(), 1);
    QCOMPARE(OrvStreamGetSize(stream), m_content.size());
    OrvStream *part = OrvStreamCreateSubStream(stream, 1000, 50);
    OrvStream *rest = OrvStreamCreateSubStream(part, 10, 0);
    QCOMPARE(OrvStreamRetain(part), part);
    OrvStreamRelease(part);
    OrvStreamRelease(part);
    OrvStreamRelease(stream);  // still held by its parts

    QCOMPARE(OrvStreamGetSize(rest), 40);
    char bytes[30];
    QCOMPARE(OrvStreamRead(rest, bytes, 30), 30);
    QCOMPARE(QByteArray(bytes, 30), m_content.mid(1010, 30));
    QCOMPARE(OrvStreamRead(rest, bytes, 30), 10);
    QCOMPARE(QByteArray(bytes, 10), m_content.mid(1040, 10));
    QCOMPARE(OrvStreamRead(rest, bytes, 30), 0);
    OrvStreamRelease(rest);
}

void Streams::readsFromAnyPlace_data()
{
    QTest::addColumn<uint>("fileKey");
    QTest::addColumn<uint>("partKey");
    QTest::newRow("plain") << 0u << 0u;
    QTest::newRow("key on the part") << 0u << 0x12345678u;
    QTest::newRow("key on the file") << 1u << 0u;
    QTest::newRow("both") << 0xFFFFFFFFu << 7u;
}

void Streams::readsFromAnyPlace()
{
    QFETCH(uint, fileKey);
    QFETCH(uint, partKey);
    // As an enciphered file is made: a plain header, the rest through a part of its own.
    const auto openPart = [&](int mode) {
        OrvStream *file = OrvStreamOpenFile(path("file"), mode);
        OrvStreamSetKey(file, fileKey);
        OrvStream *part = OrvStreamCreateSubStream(file, 24, 0);
        OrvStreamSetKey(part, partKey);
        OrvStreamRelease(file);
        return part;
    };
    OrvStream *part = openPart(1);
    int64_t written = 0;
    for (const int length : {1, 7, 20000, m_content.size() - 20008})
        written += OrvStreamWrite(part, m_content.constData() + written, length);
    QCOMPARE(written, m_content.size());
    OrvStreamRelease(part);

    part = openPart(0);
    QCOMPARE(OrvStreamGetSize(part), m_content.size());
    std::minstd_rand random(2);
    for (int i = 0; i < 200; ++i) {
        const int offset = int(random() % uint(m_content.size()));
        const int length = int(random() % 100);
        QCOMPARE(readFrom(part, offset, length), m_content.mid(offset, length));
    }
    OrvStreamRelease(part);
}

void Streams::keyHidesTheBytes()
{
    const QByteArray zeros(4096, '\0');
    OrvStream *stream = OrvStreamOpenFile(path("hidden"), 1);
    OrvStreamSetKey(stream, 42);
    QCOMPARE(OrvStreamWrite(stream, zeros.constData(), zeros.size()), zeros.size());
    OrvStreamSetKey(stream, 0);
    const QByteArray hidden = readFrom(stream, 0, zeros.size());
    OrvStreamSetKey(stream, 43);
    const QByteArray wrong = readFrom(stream, 0, zeros.size());
    OrvStreamSetKey(stream, 42);
    QCOMPARE(readFrom(stream, 0, zeros.size()), zeros);
    OrvStreamRelease(stream);

    // No value stands out, and no part repeats.
    for (const QByteArray &bytes : {hidden, wrong}) {
        QVERIFY(bytes.count('\0') < 64);
        QCOMPARE(bytes.indexOf(bytes.left(8), 1), -1);
    }
}

static const RegisterTest<Streams> s_registered("asan");

#include "Streams.moc"
