#pragma once

#include <rovan/errors/vxRovanMachDefException.h>

namespace rovan
{

/// The content of a machine definition makes no sense.
class ROVAN_API vxRovanMachDefSemanticException final
    : public misc::vxRaisable<vxRovanMachDefSemanticException, vxRovanMachDefException>
{
public:
    /// An element of the file is wrong (70). The history begins with its name and id, then code and message say why.
    vxRovanMachDefSemanticException(const misc::vxstring& nodeName, const misc::vxstring& id, std::uint32_t errorCode,
                                    const misc::vxstring& message, const misc::vxException* inner = nullptr);

    /// The same where the inner exception alone says why.
    vxRovanMachDefSemanticException(const misc::vxstring& nodeName, const misc::vxstring& id,
                                    const misc::vxException* inner);

    /// An error by its number; the text, such as the name that is unknown, comes first in the history.
    vxRovanMachDefSemanticException(std::uint32_t errorCode, const misc::vxstring& text,
                                    const misc::vxException* inner = nullptr);
};

} // namespace rovan
