#pragma once

// What the plug-in exports. It needs no initialisation, and no exception leaves it.

struct AVFrame;
struct FilterGroupParam;
class FilterParams;

#pragma GCC visibility push(default)
extern "C" {

/// The names of the filters, then a null pointer.
extern const char *const g_effects[17];

const char *const *VFGetInfo();

/// The `PixelFormat` that the filter wants for frames that are in `format`; -1 for no filter.
int filter_check_format(const char *name, int format);

/// Filters the rows of one band of `src` into `dst`, another frame of the same format and width.
/// The bands of a frame may run at the same time, in any order, with one block; planar bands start
/// on even rows. Frames that do not suit the filter stay unwritten, and the block of another filter
/// counts as none. Returns 0, or -1 when no filter of that name is implemented or memory runs out.
int filter_video_frame(AVFrame *dst, AVFrame *src, const char *name, FilterParams *params,
                       void *reserved, int firstRow, int rowCount);

/// Makes or updates `*block` for a strength from 0 to 10000; the caller owns one reference. The
/// block of another filter is released. Not while a band uses the block.
void GetParamBuffer(const char *name, int level, FilterParams **block, unsigned int *size);
void ReleaseParamBuffer(FilterParams *block);
FilterParams *ReferenceParamBuffer(FilterParams *block);
FilterParams *CloneParamBuffer(FilterParams *block);

/// Makes or updates the caller's record `*group` for a strength from 0 to 10000. The record of
/// another group is released, except with a null name, which only stores a new empty one.
void GetFilterGroupParam(const char *name, int level, FilterGroupParam **group);
void ReleaseFilterGroupParam(FilterGroupParam *group);
}
#pragma GCC visibility pop
