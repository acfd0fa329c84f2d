#include "VxMacosInterface.h"

#include <QString>
#include <QTextCodec>

#include <cstring>
#include <string>

static_assert(sizeof(wchar_t) == 4, "wide characters are expected to hold UTF-32");

const wchar_t *VxMacosInterface::ConvertCharToUtft32(const char *text)
{
    thread_local std::wstring buffer;
    if (!text)
        return nullptr;
    constexpr int kUtf8Mib = 106;
    QTextCodec::ConverterState state(QTextCodec::IgnoreHeader);
    const QString decoded = QTextCodec::codecForMib(kUtf8Mib)->toUnicode(
        text, static_cast<int>(std::strlen(text)), &state);
    // A sequence that the end of the text cuts off is counted as remaining, not as invalid.
    if (state.invalidChars > 0 || state.remainingChars > 0)
        return nullptr;
    buffer = decoded.toStdWString();
    return buffer.c_str();
}
