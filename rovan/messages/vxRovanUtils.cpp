/*
 * Static entry points that pass texts and message boxes on to the locale in use, and split
 * simulation warnings into the parts of a report. The translations fall back on a default text
 * instead of failing, while the fixed texts of warnings come straight from Messages.
 */
#include <rovan/messages/vxRovanUtils.h>

#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanMessageBoxLogger.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/messages/warningkinds.h>

#include <misc/messages/vxWarningMessage.h>

#include <platform/ScreenWindow.h>
#include <platform/lasting.h>

using rovan::Messages;

namespace
{

struct CustomIcons
{
    misc::vxstring library;
};

misc::vxstring GetWarning(unsigned int number)
{
    // Unlike GetTranslatedMessage, this has no default text: a number without a message throws.
    return Messages::GetMsg(u"vxRovan", number);
}

} // namespace

int vxRovanUtils::vxMessageBox(const misc::vxstring& text, unsigned int type)
{
    return Messages::MsgBox(text, u"Simulator", type);
}

void vxRovanUtils::vxMessageBox(const misc::vxstring& text)
{
    Messages::DisplayWarning(text);
}

misc::vxstring vxRovanUtils::GetTranslatedMessage(std::uint32_t code, const misc::vxstring& section,
                                                  const misc::vxstring& defaultText)
{
    // Code 0 returns before the locale is asked, so a text stored under number 0 is never used.
    if (code == 0)
        return defaultText;
    // The temporary pointer lives until the end of this statement, so the locale stays alive
    // during the search even if another one is put in its place.
    const misc::vxstring text = rovan::FindText(*Messages::GetInstance(), section, code);
    return text.empty() ? defaultText : text;
}

misc::vxstring vxRovanUtils::GetTranslatedErrorMessage(std::uint32_t code, const misc::vxstring& defaultText)
{
    return GetTranslatedMessage(code, rovan::ErrorMessages, defaultText);
}

std::pair<std::uint32_t, misc::vxstring> vxRovanUtils::GetTranslatedErrorMessageBit(std::uint32_t code,
                                                                                    const misc::vxstring& defaultText)
{
    return {code, GetTranslatedErrorMessage(code, defaultText)};
}

void vxRovanUtils::ConvertToGeneralWarningAndEventWarning(const misc::vxWarningMessage& warning,
                                                          misc::vxstring& generalText, misc::vxstring& eventText,
                                                          bool& isEvent)
{
    // The flag is set in every case, but the two texts only where a case needs them. A caller that
    // reuses its strings must clear them first.
    isEvent = false;
    switch (warning.kind)
    {
    case rovan::PlainWarning:
        return;
    case rovan::UnreportedWarning:
        // The event text is filled although isEvent stays false, so the flag and not the text
        // tells whether to list the warning.
        eventText = warning.message;
        return;
    case rovan::ToolPointControlWarning:
        generalText = GetWarning(194);
        // The cases that break go on to the end, where the message becomes the event text. A
        // LargeTurnWarning thus gives text 200 for the run, its own message for the move, and
        // isEvent true.
        break;
    case rovan::LargeTurnWarning:
        generalText = GetWarning(200);
        break;
    case rovan::TailStockWarning:
        // There is no general text for this kind; it appears only at its move.
        break;
    case rovan::VerificationWarning:
        generalText = GetWarning(272);
        return;
    default:
        // Other kinds, such as LoadWarning, have no fixed text, so their own message stands for
        // the whole run.
        generalText = warning.message;
        return;
    }
    eventText = warning.message;
    isEvent = true;
}

const misc::vxstring& vxRovanUtils::GetCustomIconsResourceDLLFileName()
{
    // This refers to the shared string itself, so a later call of the setter changes what the
    // caller sees.
    return platform::GetLasting<CustomIcons>().library;
}

void vxRovanUtils::SetCustomIconsResourceDLLFileName(const misc::vxstring& name)
{
    platform::GetLasting<CustomIcons>().library = name;
}

misc::vxstring vxRovanUtils::GetDefaultMessageBoxLogPrefix()
{
    return rovan::vxRovanMessageBoxLogger::LogPrefix;
}

std::uint32_t vxRovanUtils::GetMainProcessWindow()
{
    const auto screen = platform::ScreenWindow::Open();
    return screen ? screen->FindMainWindow().window : 0;
}

bool vxRovanUtils::IsAutomationModeEnabled() noexcept
{
    return vxRovanUtilsForAutomation::IsAutomationEnabled();
}
