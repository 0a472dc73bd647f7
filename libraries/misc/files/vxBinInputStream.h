#pragma once

#include <misc/files/vxBinStream.h>

#include <cstddef>

namespace misc
{

/// Where bytes come from. Hosts implement it, too, to keep their files elsewhere than on the disk.
class ROVAN_API vxBinInputStream : public vxBinStream
{
public:
    /// Reads up to that many bytes.
    /// @param count becomes the number of bytes that there were
    virtual void Read(char* buffer, std::size_t& count) = 0;
    void Read(unsigned char* buffer, std::size_t& count) { Read(reinterpret_cast<char*>(buffer), count); }
};

} // namespace misc
