#pragma once

#include <misc/core/vxException.h>

namespace vxVideo
{

/// A film can't be written as asked for. Of a named codec's file it has the code 0x80044071 when nothing compresses
/// that way, and 0x8004406F when the file can't be written; else 0.
class ROVAN_API vxVideoException : public misc::vxRaisable<vxVideoException>
{
public:
    using vxRaisable::vxRaisable;
    /// Keeps code, message and history.
    explicit vxVideoException(const misc::vxException& other) : vxRaisable(other.GetErrorCode(), other.GetMessage())
    {
        AddToHistory(other.GetHistory());
    }
};

} // namespace vxVideo
