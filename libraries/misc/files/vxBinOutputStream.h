#pragma once

#include <misc/files/vxBinStream.h>

#include <cstddef>

namespace misc
{

/// Where bytes go. Hosts implement it, too, to keep their files elsewhere than on the disk.
class ROVAN_API vxBinOutputStream : public vxBinStream
{
public:
    /// Writes all the bytes or throws. The count stays as it is.
    virtual void Write(const char* buffer, std::size_t& count) = 0;
    void Write(const void* bytes, std::size_t count) { Write(static_cast<const char*>(bytes), count); }

    /// Hands on what a buffer still holds, so that a failure shows here and not after the last chance to tell.
    virtual void Flush() {}
};

} // namespace misc
