#pragma once

#include <cstddef>
#include <cstdint>

/// One plane of a source and a destination frame, and the rows of it that a band writes.
struct Plane
{
    uint8_t *dst = nullptr;
    const uint8_t *src = nullptr;
    ptrdiff_t dstStep = 0;  // from row to row; negative in a bottom-up frame
    ptrdiff_t srcStep = 0;
    int width = 0;
    int height = 0;
    int pixelBytes = 1;
    int firstRow = 0;
    int endRow = 0;  // behind the band's last row

    uint8_t *dstRow(int y) const { return dst + y * dstStep; }
    const uint8_t *srcRow(int y) const { return src + y * srcStep; }
    size_t rowBytes() const { return size_t(width) * size_t(pixelBytes); }

    /// Whether both frames have this plane, apart from each other and with room for its rows.
    bool isUsable() const;

    /// Only the picture's own bytes: what lies between two rows may be another part of a cropped
    /// frame.
    void copyRow(int y, int sourceY) const;
    void copyRows() const;
    void fillRows(uint8_t value) const;

    /// Gives the 32-bit pixels of a row the source's fourth byte, which no filter computes.
    void restoreFourthBytes(int y) const;
};
