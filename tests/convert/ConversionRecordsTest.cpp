#include "QBaseConvertController.h"
#include "RegisterTest.h"

#include <QTest>

using namespace VX_MEDIA_COM;

/// Who holds what. A hold too few or too many is the address sanitizer's to find.
class ConversionRecordsTest : public QObject
{
    Q_OBJECT

    static int countOf(CountedObject *object)
    {
        object->addRef();
        return object->release();
    }

private slots:
    void copiesHaveHoldsOfTheirOwn()
    {
        auto original = std::make_unique<QImageWatermarkSettings>(kImageWatermark);
        original->imageStream = StreamHandle::adopt(OrvStreamCreateFromMemory("abc", 3, 1));
        original->imagePlayer = PlayerHandle::adopt(OrvPlayerCreate(3));
        original->opacity = 7;
        QImageWatermarkSettings copy = *original;
        QVERIFY(copy.imagePlayer && copy.imagePlayer.get() != original->imagePlayer.get());
        *original = copy;
        original.reset();
        copy = *&copy;
        QCOMPARE(OrvStreamGetSize(copy.imageStream.get()), 3);
        QCOMPARE(OrvPlayerHasVideo(copy.imagePlayer.get()), 0);
        copy.reset();
        QVERIFY(!copy.imageStream && !copy.imagePlayer && copy.opacity == 255);
    }

    void equalizerMayBeGivenItsOwnBands()
    {
        const double values[] = {100, 200, 3, 4};
        QAudioBackgroundSettings sound(kAudioBackground);
        sound.setEqInfo(2, values, values + 2);
        sound.setEqInfo(1, sound.eqGains() + 1, sound.eqFrequencies());
        const QAudioBackgroundSettings copy = sound;
        sound.resetEq();
        QCOMPARE(sound.eqCount(), 0u);
        QVERIFY(copy.eqCount() == 1 && *copy.eqFrequencies() == 4 && *copy.eqGains() == 100);
    }

    void managersLiveAsLongAsAnInfoHoldsThem()
    {
        auto *const texts = new QTextSubMediaManager;
        QBaseConverterInfo info;
        info.setTextWatarmarkManager(texts);
        QCOMPARE(texts->release(), 1);
        info.setTextWatarmarkManager(texts);
        {
            QBaseConverterInfo copy = info;
            QCOMPARE(countOf(copy.textWatarmarkManager()), 2);
            copy = QBaseConverterInfo();
            QCOMPARE(countOf(texts), 1);
        }
        QCOMPARE(texts->addMedia()->type, 2);
        texts->addSubMedia(nullptr);
        texts->addSubMedia(new QImageWatermarkSettings(kImageWatermark));
        QCOMPARE(texts->mediaCount(), 2);
        QVERIFY(texts->textWatermark(0) && texts->findMedia(1) && !texts->textWatermark(1));
        QVERIFY(!texts->findMedia(-1) && !texts->findMedia(2));
        QBaseConvertController controller;
        controller.setConverterInfo(&info);
        QVERIFY(controller.setWatarmarkerConfig(ParamsHandle(OrvConvCreateParams()).get()));
        texts->releaseSetting();
        QCOMPARE(texts->mediaCount(), 0);
    }

    void controllerNeverOwnsTheCallersInfo()
    {
        QBaseConverterInfo info;
        auto *const controller = new QBaseConvertController;
        controller->setConverterInfo(controller->converterInfo());
        controller->converterInfo()->formatName = "still its own";
        controller->setConverterInfo(&info);
        controller->setConverterInfo(nullptr);
        QCOMPARE(controller->converterInfo(), &info);
        QVERIFY(!controller->setOutputParamConfig(nullptr) && !controller->setChapter(nullptr) &&
                !controller->setWatarmarkerConfig(nullptr) && !controller->setAudioTag());
        const ParamsHandle params(OrvConvCreateParams());
        QVERIFY(controller->setChapter(params.get()));
        info.tracks[1] = TrackHandle::adopt(OrvTrackCreate(OrvTrackAudio));
        QVERIFY(!controller->setChapter(params.get()));
        QCOMPARE(controller->release(), 0);
    }

    void utf8HasAtMostThreeBytesToACharacter()
    {
        for (const char *text : {"", "a", "ä€z"})
            QVERIFY2(QBaseConvertController::IsUTF8(text), text);
        for (const char *text : {"🎵", "\x80", "\xC3", "\xC3z", "\xE2\x82", "ä\xA4"})
            QVERIFY2(!QBaseConvertController::IsUTF8(text), text);
    }
};

static RegisterTest<ConversionRecordsTest> registered("asan");

#include "ConversionRecordsTest.moc"
