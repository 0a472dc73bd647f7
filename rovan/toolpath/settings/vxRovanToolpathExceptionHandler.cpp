/*
 * Builds the error for toolpath drawing and settles its text: the message of that number from the
 * resources, else the one passed in, else a general sentence.
 */
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <rovan/messages/vxRovanResource.h>

namespace tpgraphic
{
namespace
{

misc::vxstring GetText(std::uint32_t number, const misc::vxstring& otherwise, const misc::vxstring& section)
{
    // Number 0 stands for an error without a text of its own, so nothing is looked up.
    if (number == 0)
        return otherwise;
    try
    {
        return rovan::Messages::GetMsg(section, number);
    }
    catch (...) // whatever is wrong with the texts must not hide the error itself
    {
        return otherwise;
    }
}

} // namespace

vxRovanToolpathExceptionHandler::vxRovanToolpathExceptionHandler(std::uint32_t errorCode, const misc::vxstring& message,
                                                                 const misc::vxstring& section)
    : vxRaisable(errorCode, message)
{
    SetMessage(GetText(errorCode, message, section));
    // Reached when the chosen text, from either source, is empty.
    if (GetMessage().empty())
        SetMessage(u"Unknown exception during graphic toolpath calculations!");
}

} // namespace tpgraphic
