#include "MediaAddress.h"

#include <sys/stat.h>

namespace {

bool findFile(const MediaAddress &address, struct stat &status)
{
    return (address.stream ? fstat(address.stream->file(), &status)
                           : stat(address.path.c_str(), &status)) == 0;
}

}  // namespace

bool MediaAddress::open(MediaInput &input) const
{
    return stream ? input.openStream(stream.get()) : input.openFile(path.c_str());
}

StreamReference MediaAddress::bytes() const
{
    if (stream)
        return stream;
    OrvStream *opened = OrvStreamOpenFile(path.c_str(), 0);
    StreamReference reference(opened);
    OrvStreamRelease(opened);
    return reference;
}

bool MediaAddress::isSameFile(const MediaAddress &other) const
{
    struct stat one;
    struct stat two;
    return findFile(*this, one) && findFile(other, two) && one.st_dev == two.st_dev &&
           one.st_ino == two.st_ino;
}
