#include "RegisterTest.h"
#include "TextEffectCaller.h"

#include <QTest>

using Caller = TextEffectCaller;

/// The two managers of the subtitle effects.
class SubtitleEffectManagerTest : public QObject
{
    Q_OBJECT

private slots:
    void listsTheEffects();
    void describesParameters_data();
    void describesParameters();
    void refusesWhatItDoesNotOffer_data();
    void refusesWhatItDoesNotOffer();
    void settersChangeTheSharedTable();

private:
    ISubManager *const m_general = Caller::manager(0);
    ISubManager *const m_fades = Caller::manager(1);
};

void SubtitleEffectManagerTest::listsTheEffects()
{
    QVERIFY(Caller::manager(2) == m_general && Caller::manager(-1) == m_general);
    for (ISubManager *manager : {m_general, m_fades}) {
        QCOMPARE(manager->GetEffectCount(), 53);
        QCOMPARE(manager->GetEffectName(0), "Normal");
        QCOMPARE(manager->GetEffectName(52), "Test");
        QVERIFY(!manager->GetEffectName(53) && !manager->GetEffectName(-1));
        QCOMPARE(manager->GetEffectKind("Curve"), 1);
        QCOMPARE(manager->GetEffectKind("Bounce"), 2);
        for (const char *name : {"brake", "", static_cast<const char *>(nullptr)}) {
            QVERIFY(manager->GetEffectKind(name) == 0 && manager->GetEffectParamCount(name) == 0);
            QVERIFY(!manager->CreateEffect(name, SubtitleEffect::UseEnter));
        }
        manager->DestroyEffect(nullptr);
    }
    QVERIFY(!m_fades->CreateEffect("Blur", SubtitleEffect::UseEnter));
    QVERIFY(!m_fades->CreateEffect("Push", SubtitleEffect::UseEnter));
    QCOMPARE(m_fades->GetEffectParamCount("Push"), 2);
}

void SubtitleEffectManagerTest::describesParameters_data()
{
    QTest::addColumn<int>("type");
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<QString>("described");
    const auto row = [](int type, const char *name, const char *described) {
        QTest::addRow("%s of %d", name, type) << type << QByteArray(name) << described;
    };
    row(0, "Brake", "Enter Duration 0 60 0.7; Exit Duration 0 60 0.7");
    row(0, "Arcuate", "Flare Angle 0 360 180; Radius 0 144 72; Rotate 0 360 74");
    row(0, "Zoom In 2", "");
    row(1, "Brake", "");
    row(1, "Flash", "Offset 0 1 0.4");
}

void SubtitleEffectManagerTest::describesParameters()
{
    QFETCH(int, type);
    QFETCH(QByteArray, name);
    ISubManager *manager = Caller::manager(type);
    const auto describe = [&](const char *param, auto key) {
        return QString("%1 %2 %3 %4")
            .arg(param)
            .arg(manager->GetEffectParamMinValue(name, key))
            .arg(manager->GetEffectParamMaxValue(name, key))
            .arg(manager->GetEffectParamDefaultValue(name, key));
    };
    QStringList found;
    for (int index = 0; index < manager->GetEffectParamCount(name); ++index) {
        const char *param = manager->GetEffectParamName(name, index);
        found << describe(param, index);
        QCOMPARE(describe(param, param), found.last());
    }
    QTEST(found.join("; "), "described");
}

void SubtitleEffectManagerTest::refusesWhatItDoesNotOffer_data()
{
    QTest::addColumn<int>("type");
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<int>("index");
    QTest::addColumn<QByteArray>("param");
    const auto row = [](const char *title, int type, const char *name, int index,
                        const char *param) {
        QTest::newRow(title) << type << QByteArray(name) << index << QByteArray(param);
    };
    row("no effect", 0, nullptr, 0, "Offset");
    row("no effect to fade", 1, nullptr, 0, "Offset");
    row("no parameter", 0, "Flash", -1, nullptr);
    row("no parameter to fade", 1, "Flash", -1, nullptr);
    row("unknown", 0, "Flash", 3, "offset");
    row("beyond the count", 0, "Zoom In 2", 0, "Motion Duration");
    row("hidden", 1, "Flash", 1, "Exit Duration");
    row("no entrance", 1, "Fade All", 0, "End Alpha");
}

void SubtitleEffectManagerTest::refusesWhatItDoesNotOffer()
{
    QFETCH(int, type);
    QFETCH(QByteArray, name);
    QFETCH(int, index);
    QFETCH(QByteArray, param);
    ISubManager *manager = Caller::manager(type);
    const char *effect = name.isNull() ? nullptr : name.constData();
    const auto refuses = [=](auto key) {
        return !manager->SetEffectParamMinValue(effect, key, 1) &&
               !manager->SetEffectParamMaxValue(effect, key, 1) &&
               !manager->SetEffectParamDefaultValue(effect, key, 1) &&
               manager->GetEffectParamMinValue(effect, key) == 0 &&
               manager->GetEffectParamMaxValue(effect, key) == 0 &&
               manager->GetEffectParamDefaultValue(effect, key) == 0;
    };
    QVERIFY(refuses(index));
    QVERIFY(refuses(param.isNull() ? nullptr : param.constData()));
    QVERIFY(!manager->GetEffectParamName(effect, index));
}

void SubtitleEffectManagerTest::settersChangeTheSharedTable()
{
    const Caller::Effect before = Caller::create("Fall");
    QVERIFY(m_general->SetEffectParamDefaultValue("Fall", "Exit Duration", 1.5));
    QCOMPARE(Caller::create("Fall")->GetParam(1), 1.5);
    QCOMPARE(before->GetParam("Exit Duration"), 0.7);

    QVERIFY(m_fades->SetEffectParamMinValue("Float", 0, 0.1));
    QVERIFY(m_fades->SetEffectParamMaxValue("Float", "Offset", 0.9));
    QCOMPARE(m_general->GetEffectParamMinValue("Float", 2), 0.1);
    QCOMPARE(m_general->GetEffectParamMaxValue("Float", 2), 0.9);
    QCOMPARE(m_general->GetEffectParamMinValue("Float", 0), 0.0);
}

static const RegisterTest<SubtitleEffectManagerTest> s_registered("asan");

#include "SubtitleEffectManagerTest.moc"
