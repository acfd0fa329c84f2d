#pragma once

#include <QByteArray>

#include <utility>
#include <vector>

/// Changes environment variables for as long as it lives: afterwards all have their old values
/// back, and those that were unset are unset again.
class ChangedVariables
{
public:
    ChangedVariables() = default;
    ~ChangedVariables();
    Q_DISABLE_COPY(ChangedVariables)

    void set(const char *name, const QByteArray &value);
    void unset(const char *name);

private:
    void keep(const char *name);

    std::vector<std::pair<const char *, QByteArray>> m_old;  // a null value was unset
};
