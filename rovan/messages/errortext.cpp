#include <rovan/messages/errortext.h>

#include <misc/core/vxException.h>
#include <misc/messages/BuiltInTexts.h>

#include <exception>

namespace rovan
{
namespace
{

misc::vxstring AskLocale(interact::vxLocaleIntf& locale, std::uint32_t errorCode)
{
    try
    {
        return locale.GetMsg(ErrorMessages, errorCode);
    }
    catch (const misc::vxException&)
    {
        return {};
    }
    catch (const std::exception&)
    {
        return {};
    }
}

} // namespace

misc::vxstring GetErrorText(interact::vxLocaleIntf& locale, std::uint32_t errorCode)
{
    misc::vxstring text = AskLocale(locale, errorCode);
    if (!text.empty())
        return text;
    const misc::vxstring* const builtIn = misc::FindBuiltInText(ErrorMessages, errorCode);
    return builtIn != nullptr ? *builtIn : misc::vxstring();
}

} // namespace rovan
