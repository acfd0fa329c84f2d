#pragma once

#include "GroupEffect.h"
#include "ImageFilter.h"
#include "OutsideCaller.h"
#include "TestFrame.h"

/// The plug-in as a media library sees it, and the rules that such a caller keeps.
class FilterCaller
{
    const OutsideCaller m_library{kFileName};

public:
    static constexpr char kFileName[] = "libvelafx.so";

    using Block = std::unique_ptr<FilterParams, decltype(&ReleaseParamBuffer)>;
    using Group = std::unique_ptr<FilterGroupParam, decltype(&ReleaseFilterGroupParam)>;

    template <class Symbol>
    Symbol *find(const char *name) const
    {
        return m_library.find<Symbol>(name);
    }

    decltype(&VFGetInfo) const info = find<decltype(VFGetInfo)>("VFGetInfo");
    decltype(&filter_check_format) const checkFormat =
        find<decltype(filter_check_format)>("filter_check_format");
    decltype(&filter_video_frame) const videoFrame =
        find<decltype(filter_video_frame)>("filter_video_frame");
    decltype(&GetParamBuffer) const getParams = find<decltype(GetParamBuffer)>("GetParamBuffer");
    decltype(&ReleaseParamBuffer) const release =
        find<decltype(ReleaseParamBuffer)>("ReleaseParamBuffer");
    decltype(&ReferenceParamBuffer) const reference =
        find<decltype(ReferenceParamBuffer)>("ReferenceParamBuffer");
    decltype(&CloneParamBuffer) const clone = find<decltype(CloneParamBuffer)>("CloneParamBuffer");
    decltype(&GetFilterGroupParam) const getGroup =
        find<decltype(GetFilterGroupParam)>("GetFilterGroupParam");
    decltype(&ReleaseFilterGroupParam) const releaseGroup =
        find<decltype(ReleaseFilterGroupParam)>("ReleaseFilterGroupParam");

    /// The listed filters that make a picture.
    QByteArrayList filters() const;

    Block block(const char *filter, int level) const;

    /// A block whose first `fields` have these values.
    Block blockWith(const char *filter, const QList<double> &fields) const;

    Group group(const char *name, int level) const;

    /// Filters one band; the whole picture by default.
    int run(const TestFrame &dst, const TestFrame &src, const char *filter, FilterParams *block,
            int firstRow = 0, int rowCount = INT_MAX) const
    {
        return videoFrame(dst.get(), src.get(), filter, block, nullptr, firstRow, rowCount);
    }

    /// The picture after the filter of this name, or else the group, in the format that its last
    /// filter asked for.
    TestFrame applied(const char *name, int level, const TestFrame &picture) const;

private:
    TestFrame filtered(const char *filter, FilterParams *block, const TestFrame &picture) const;
};

/// What lies at this byte of a block or a record. Callers know the layout, not the class.
template <class Value>
Value &atByte(void *record, int offset)
{
    return *reinterpret_cast<Value *>(static_cast<char *>(record) + offset);
}

/// The block's doubles, in their order.
inline double *fieldsOf(FilterParams *block)
{
    return &atByte<double>(block, 24);
}

inline int referencesOf(FilterParams *block)
{
    return atByte<int32_t>(block, 8);
}

inline QByteArray filterOf(FilterParams *block)
{
    return atByte<const char *>(block, 16);
}

/// The doubles of a block of `size` bytes, as text.
QByteArray fieldsText(FilterParams *block, unsigned size);
