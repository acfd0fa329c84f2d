#include "AssScreen.h"
#include "RegisterTest.h"

#include <QTest>

using Caller = TextEffectCaller;

/// The subtitle effects as libass draws them.
class SubtitleEffectPlayTest : public QObject
{
    Q_OBJECT

private slots:
    void everyEffectShowsItsLineAndAnimatedOnesMove();
    void entrancesEndWhereThePlainLineStandsAndExitsLeaveNothing();
    void aLineWithoutEntranceIsThereAtOnce();
    void clocksShowTheirSecond();
    void tagsInTheTextAreDrawnAsCharacters();

private:
    static constexpr int kDuration = 4000;

    /// A line in the middle of the picture, whose motion window is never set.
    Caller::Effect play(const char *name, const char *text = "Hello you")
    {
        Caller::Effect effect = Caller::create(name);
        effect->SetCanvasWH(AssScreen::kWidth, AssScreen::kHeight);
        effect->SetFontSize(AssScreen::kFontSize);
        effect->SetPosition(0.5, 0.5);
        effect->SetTextRectWH(130.0 / AssScreen::kWidth, 32.0 / AssScreen::kHeight);
        effect->SetDuration(kDuration);
        m_screen.load(effect->ProcessString(text), kDuration);
        return effect;
    }

    /// Of ASS text that no effect has written.
    QImage pictureOf(const QByteArray &text)
    {
        m_screen.load(text, kDuration);
        return m_screen.at(0);
    }

    AssScreen m_screen;
};

void SubtitleEffectPlayTest::everyEffectShowsItsLineAndAnimatedOnesMove()
{
    for (const QByteArray &name : Caller::names()) {
        play(name);
        const QImage shown = m_screen.at(kDuration / 2);
        QVERIFY2(AssScreen::ink(shown).height() >= 15, name);
        const bool moves = m_screen.at(150) != m_screen.at(2100);
        QVERIFY2(moves == (Caller::manager()->GetEffectKind(name) == 2), name);
    }
}

void SubtitleEffectPlayTest::entrancesEndWhereThePlainLineStandsAndExitsLeaveNothing()
{
    int played = 0;
    for (const QByteArray &name : Caller::names()) {
        if (!Caller::Effect(Caller::manager(1)->CreateEffect(name, SubtitleEffect::UseEnter)))
            continue;
        ++played;
        const Caller::Effect effect = play(name);
        // One more millisecond shows the state at the motion's end.
        m_screen.load(effect->ProcessString("Hello you"), kDuration + 1);
        for (const int time : {0, kDuration}) {
            // What lies flat leaves a line; "Brake" has grown wider than the box that it moves out.
            const QRect rest = AssScreen::ink(m_screen.at(time));
            const int allowed = name == "Brake" ? 20 : 4;
            QVERIFY2(qMin(rest.width(), rest.height()) <= allowed, name + QByteArray::number(time));
        }

        for (const int column : {9, 10, 11}) {
            effect->SetAlignment(column);
            m_screen.load(effect->ProcessString("Hello you"), kDuration);
            const QImage resting = m_screen.at(kDuration / 2);
            const QByteArray place = "{\\a" + QByteArray::number(column) + "\\pos(192,144)}";
            QVERIFY2(resting == pictureOf(place + "Hello you"), name + place);
        }
    }
    QCOMPARE(played, 21);
}

void SubtitleEffectPlayTest::aLineWithoutEntranceIsThereAtOnce()
{
    for (const char *name : {"Push", "Fade Singly"}) {
        const Caller::Effect effect = play(name);
        const QImage resting = m_screen.at(kDuration / 2);
        effect->SetUsingType(SubtitleEffect::UseExit);
        effect->SetIsCombined(true);
        effect->SetTransitionDuration(0, 700);
        m_screen.load(effect->ProcessString("Hello you"), kDuration);
        QVERIFY2(m_screen.at(10) == resting, name);
    }
}

void SubtitleEffectPlayTest::clocksShowTheirSecond()
{
    const QImage expected[] = {pictureOf(R"({\pos(192,144)}00:02)"),
                               pictureOf(R"({\pos(192,144)}3)")};
    play("Timing 2");
    QCOMPARE(m_screen.at(2500), expected[0]);
    play("Count Down 1");
    QCOMPARE(m_screen.at(1000), expected[1]);
}

void SubtitleEffectPlayTest::tagsInTheTextAreDrawnAsCharacters()
{
    // A word joiner, which has no width, keeps the backslash from its letter.
    const QImage escaped = pictureOf("\\{\\p1\\}a\\\u2060Nb");
    QVERIFY(AssScreen::ink(escaped).width() > 120);
    play("Normal", R"({\p1}a\Nb)");
    QCOMPARE(m_screen.at(0), escaped);
}

static const RegisterTest<SubtitleEffectPlayTest> s_registered;

#include "SubtitleEffectPlayTest.moc"
