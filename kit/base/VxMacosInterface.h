#pragma once

/// Text conversion for interfaces with 32-bit wide characters.
class VxMacosInterface
{
public:
    /// The UTF-8 text as zero-terminated UTF-32, valid until the next call on the same thread and
    /// never freed by the caller; null for null or invalid UTF-8. Any thread.
    static const wchar_t *ConvertCharToUtft32(const char *text);
};
