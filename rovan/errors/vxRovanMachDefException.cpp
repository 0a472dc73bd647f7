/*
 * Takes the texts of errors from the locale of the thread that builds them, so SetMachDefLocale
 * has to be called there beforehand.
 */
#include <rovan/errors/vxRovanMachDefException.h>

#include <rovan/errors/machdeflocale.h>
#include <rovan/messages/errortext.h>

namespace rovan
{
namespace
{

misc::vxstring GetText(std::uint32_t errorCode)
{
    return GetErrorText(*GetMachDefLocale(), errorCode);
}

misc::vxstring Join(const vxRovanMachDefException::MessageParts& parts)
{
    misc::vxstring message;
    for (const auto& [code, text] : parts)
        message += code != 0 ? GetText(code) : text;
    return message;
}

} // namespace

// Without parts the code is 0 and the message empty. It is also 0 when the first part is literal,
// even if later ones have codes.
vxRovanMachDefException::vxRovanMachDefException(const MessageParts& parts, const misc::vxException* previous)
    : vxRaisable(parts.empty() ? 0 : parts.front().first, Join(parts), previous)
{
}

// Code 0 isn't looked up here: with the detail "X" the message is "Unknown error." and the
// brackets go to the history.
vxRovanMachDefException::vxRovanMachDefException(std::uint32_t errorCode, const misc::vxstring& detail)
    : vxRaisable(errorCode, errorCode != 0 ? GetText(errorCode) : u"Unknown error.")
{
    if (!detail.empty())
        AddToHistory({{0, u" ("}, {0, detail}, {0, u")"}});
}

vxRovanMachDefException::vxRovanMachDefException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxRaisable(errorCode, GetText(errorCode), previous)
{
}

} // namespace rovan
