#include "Plane.h"

#include "FEAgorithmset.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

bool Plane::isUsable() const
{
    const ptrdiff_t shorterStep = std::min(std::abs(dstStep), std::abs(srcStep));
    return dst && src && dst != src && size_t(shorterStep) >= rowBytes();
}

void Plane::copyRow(int y, int sourceY) const
{
    std::memcpy(dstRow(y), srcRow(sourceY), rowBytes());
}

void Plane::copyRows() const
{
    for (int y = firstRow; y < endRow; ++y)
        copyRow(y, y);
}

void Plane::fillRows(uint8_t value) const
{
    for (int y = firstRow; y < endRow; ++y)
        std::memset(dstRow(y), value, rowBytes());
}

void Plane::restoreFourthBytes(int y) const
{
    if (pixelBytes == 4)
        FEAgorithmSet::CopyAlphaData(dstRow(y) + 3, srcRow(y) + 3, width, 1, 0, 0, 4);
}
