#include "ChangedVariables.h"

ChangedVariables::~ChangedVariables()
{
    // The first value of a variable that was changed twice comes last.
    for (auto old = m_old.rbegin(); old != m_old.rend(); ++old) {
        if (old->second.isNull())
            qunsetenv(old->first);
        else
            qputenv(old->first, old->second);
    }
}

void ChangedVariables::set(const char *name, const QByteArray &value)
{
    keep(name);
    qputenv(name, value);
}

void ChangedVariables::unset(const char *name)
{
    keep(name);
    qunsetenv(name);
}

void ChangedVariables::keep(const char *name)
{
    m_old.emplace_back(name, qgetenv(name));
}
