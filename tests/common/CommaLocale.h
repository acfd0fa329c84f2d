#pragma once

#include <QProcess>
#include <QTemporaryDir>

#include <clocale>

/// While it lives, the C library writes and reads numbers with a decimal comma, as it does for many
/// users once Qt has set their locale.
class CommaLocale
{
public:
    CommaLocale()
    {
        // Most systems for tests have no such locale, but the means to make one.
        QProcess::execute("localedef",
                          {"-i", "de_DE", "-f", "ISO-8859-1", m_folder.filePath(kName)});
        qputenv("LOCPATH", m_folder.path().toUtf8());
        setlocale(LC_NUMERIC, kName);
        // The C library leaks its copy of this path at every later change of the locale.
        qunsetenv("LOCPATH");
    }

    ~CommaLocale() { setlocale(LC_NUMERIC, m_before); }

    bool isActive() const { return *localeconv()->decimal_point == ','; }

private:
    static constexpr const char *kName = "de_DE";

    const QByteArray m_before = setlocale(LC_NUMERIC, nullptr);
    QTemporaryDir m_folder;
};
