#pragma once

#include <platform/export.h>

#include <cstdint>

/// What streams of bytes have in common.
class ROVAN_API vxBinStream
{
public:
    virtual ~vxBinStream() = default;

    /// The std::streambuf below the stream; null where there is none.
    [[nodiscard]] virtual void* GetStreamBuffer() { return nullptr; }

    /// The length is in bytes; 0 where the stream can't tell.
    [[nodiscard]] virtual std::uint64_t GetLength() { return 0; }
};
