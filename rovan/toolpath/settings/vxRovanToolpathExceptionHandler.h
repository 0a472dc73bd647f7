#pragma once

#include <rovan/errors/vxRovanException.h>

namespace tpgraphic
{

/// What goes wrong with the picture of a toolpath and its colours.
class ROVAN_API vxRovanToolpathExceptionHandler final
    : public misc::vxRaisable<vxRovanToolpathExceptionHandler, exceptions::vxRovanException>
{
public:
    /// The text of that number in the section replaces the message, where there is one.
    vxRovanToolpathExceptionHandler(std::uint32_t errorCode, const misc::vxstring& message,
                                    const misc::vxstring& section = u"ErrorMessages");
};

} // namespace tpgraphic
