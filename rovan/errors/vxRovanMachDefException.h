#pragma once

#include <misc/core/vxException.h>

namespace rovan
{

/// An error of a machine definition. Its text comes from the calling thread's locale (machdeflocale.h).
class ROVAN_API vxRovanMachDefException : public misc::vxRaisable<vxRovanMachDefException>
{
public:
    /// Each part is its own text, or, when it has a code, the text of that number.
    using MessageParts = std::vector<HistoryEntry>;

    /// The message is all parts in a row, the code that of the first part.
    explicit vxRovanMachDefException(const MessageParts& parts, const misc::vxException* previous = nullptr);

    /// The detail, unless it is empty, stands in brackets at the front of the history, in three entries.
    vxRovanMachDefException(std::uint32_t errorCode, const misc::vxstring& detail);

    explicit vxRovanMachDefException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);
};

} // namespace rovan
