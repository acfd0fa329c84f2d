#pragma once

#include <clocale>

/// While it lives, this thread reads and writes numbers with a point. Filters and encoders parse
/// their options, even their own defaults, by the locale, which is the user's in a program.
class PlainLocale
{
public:
    PlainLocale() = default;
    ~PlainLocale()
    {
        uselocale(m_before);
        if (m_plain)
            freelocale(m_plain);
    }
    PlainLocale(const PlainLocale &) = delete;
    PlainLocale &operator=(const PlainLocale &) = delete;

private:
    const locale_t m_plain = newlocale(LC_ALL_MASK, "C", nullptr);
    const locale_t m_before = uselocale(m_plain);
};
