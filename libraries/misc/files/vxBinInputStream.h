#pragma once

#include <misc/files/vxBinStream.h>

#include <cstddef>

namespace misc
{

class ROVAN_API vxBinInputStream : public vxBinStream
{
public:
    /// Reads up to that many bytes and returns how many there were.
    virtual std::size_t Read(void* buffer, std::size_t count) = 0;
};

} // namespace misc
