/*
 * Looks for a text in two places: first in the locale, then among the built-in texts.
 */
#include <rovan/messages/errortext.h>

#include <misc/messages/BuiltInTexts.h>

namespace rovan
{
namespace
{

misc::vxstring AskLocale(interact::vxLocaleIntf& locale, const misc::vxstring& section, std::uint32_t number)
{
    try
    {
        return locale.GetMsg(section, number);
    }
    catch (...)
    {
        // An exception of whatever type becomes an empty text, which FindText treats like a
        // missing one and goes on to the built-in texts.
        return {};
    }
}

} // namespace

misc::vxstring FindText(interact::vxLocaleIntf& locale, const misc::vxstring& section, std::uint32_t number)
{
    misc::vxstring text = AskLocale(locale, section, number);
    if (!text.empty())
        return text;
    const misc::vxstring* const builtIn = misc::FindBuiltInText(section, number);
    // The built-in text is copied; a null pointer becomes an empty result.
    return builtIn != nullptr ? *builtIn : misc::vxstring();
}

misc::vxstring GetErrorText(interact::vxLocaleIntf& locale, std::uint32_t errorCode)
{
    return FindText(locale, ErrorMessages, errorCode);
}

} // namespace rovan
