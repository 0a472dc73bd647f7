/*
 * Asks on the screen and, where no answer comes from there, prints the question and refuses.
 * AskUser turns an exception into the same empty result, so ShowMessageBox has one fallback for
 * both.
 */
#include <platform/messagebox.h>

#include <platform/screenmessagebox.h>
#include <platform/text.h>

#include <cstdio>
#include <exception>

namespace platform
{
namespace
{

std::optional<int> AskUser(std::u16string_view text, std::u16string_view caption, std::uint32_t type) noexcept
{
    try
    {
        return AskOnScreen(text, caption, type);
    }
    catch (const std::exception&) // no thread is left, which may be just what the box was to tell
    {
        return std::nullopt;
    }
}

} // namespace

int GetRefusingAnswer(std::uint32_t type) noexcept
{
    // Goes before the buttons: OK with Help gives AnswerNo, not AnswerOk.
    if (HasHelpButton(type))
        return AnswerNo;
    switch (type & ButtonMask)
    {
    case ButtonsOk:
        return AnswerOk;
    case ButtonsAbortRetryIgnore:
        return AnswerAbort;
    case ButtonsYesNo:
        return AnswerNo;
    // The remaining sets have a Cancel button; unknown values end here too.
    default:
        return AnswerCancel;
    }
}

int ShowMessageBox(std::u16string_view text, std::u16string_view caption, std::uint32_t type)
{
    if (const auto answer = AskUser(text, caption, type))
        return *answer;
    const char* const separator = caption.empty() ? "" : ": ";
    std::fprintf(stderr, "%s%s%s\n", EncodeUtf8(caption).c_str(), separator, EncodeUtf8(text).c_str());
    return GetRefusingAnswer(type);
}

} // namespace platform
