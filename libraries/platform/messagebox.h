#pragma once

#include <platform/export.h>

#include <cstdint>
#include <string_view>

/// Questions to whoever sits in front of the screen.
///
/// Types and answers have the values that stored settings and hosts use: the lowest four bits of the type choose the
/// buttons, bits 8 to 11 are the index of the one that Enter presses, and the answer is the number of the pressed one.
namespace platform
{

enum MessageBoxAnswer : int
{
    AnswerOk = 1,
    AnswerCancel = 2,
    AnswerAbort = 3,
    AnswerRetry = 4,
    AnswerIgnore = 5,
    AnswerYes = 6,
    AnswerNo = 7,
    AnswerTryAgain = 10,
    AnswerContinue = 11
};

enum MessageBoxType : std::uint32_t
{
    ButtonsOk = 0,
    ButtonsOkCancel = 1,
    ButtonsAbortRetryIgnore = 2,
    ButtonsYesNoCancel = 3,
    ButtonsYesNo = 4,
    ButtonsRetryCancel = 5,
    ButtonsCancelTryContinue = 6,
    ButtonMask = 0xF,
    ButtonHelp = 0x4000,
    WithoutFocus = 0x8000
};

/// The flag for the Help button counts only without the other one.
[[nodiscard]] constexpr bool HasHelpButton(std::uint32_t type) noexcept
{
    return (type & (ButtonHelp | WithoutFocus)) == ButtonHelp;
}

/// What is answered for somebody who isn't there: the button that refuses, or OK where there is no other.
[[nodiscard]] ROVAN_API int GetRefusingAnswer(std::uint32_t type) noexcept;

/// Shows the box on the X11 screen of DISPLAY and waits for a button. To close it is to refuse. Meanwhile the calling
/// thread handles what others send to its windows; what is posted to it, and its timers, wait.
/// Where there is no screen, or it goes away, the text goes to the error output and the answer is the refusing one.
int ShowMessageBox(std::u16string_view text, std::u16string_view caption, std::uint32_t type);

} // namespace platform
