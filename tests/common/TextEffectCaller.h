#pragma once

#include "ISubManager.h"
#include "OutsideCaller.h"

#include <QByteArrayList>
#include <QVector>

#include <array>
#include <cstdio>
#include <memory>

/// Uses the subtitle effects by the rules that a media library must keep.
class TextEffectCaller
{
public:
    struct Destroy
    {
        void operator()(ISubEff *effect) const { manager()->DestroyEffect(effect); }
    };
    using Effect = std::unique_ptr<ISubEff, Destroy>;

    /// Times in milliseconds from the subtitle's start.
    struct Event
    {
        qint64 start = 0;
        qint64 length = 0;
        QByteArray text;
    };

    static ISubManager *manager(int type = 0)
    {
        return OutsideCaller().find<ISubManager *(int)>("GetSubManager")(type);
    }

    static QByteArrayList names()
    {
        QByteArrayList names;
        for (int index = 0; index < manager()->GetEffectCount(); ++index)
            names << manager()->GetEffectName(index);
        return names;
    }

    static Effect create(const char *name, int usingType = SubtitleEffect::UseEnterAndExit)
    {
        return Effect(manager()->CreateEffect(name, SubtitleEffect::EffectUsingType(usingType)));
    }

    /// The colours depend on the outline's size, so that comes first.
    static void setLook(ISubEff &effect, double outlineSize, const std::array<quint32, 4> &colours)
    {
        effect.SetOutlineSize(outlineSize);
        effect.SetColor(colours[0], colours[1], colours[2], colours[3]);
    }

    /// One event for each line of an effect's text. The tag \sts gives one a window of its own,
    /// which ends with the subtitle at the latest.
    static QVector<Event> events(const QByteArray &text, qint64 duration)
    {
        QVector<Event> events;
        for (const QByteArray &line : text.split('\n')) {
            Event event{0, duration, line};
            const int tag = line.indexOf("\\sts(");
            if (tag >= 0) {
                std::sscanf(line.constData() + tag, "\\sts(%lld,%lld)", &event.start,
                            &event.length);
                event.length = qMin(event.length, duration - event.start);
                event.text.remove(tag, line.indexOf(')', tag) + 1 - tag);
            }
            // The effects mean "at once"; libass would stretch the change over the whole event.
            event.text.replace("\\t(0,0,", "\\t(0,1,");
            if (!line.isEmpty() && event.length > 0)
                events << event;
        }
        return events;
    }
};
