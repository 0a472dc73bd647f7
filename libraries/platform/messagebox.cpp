#include <platform/messagebox.h>

#include <platform/text.h>

#include <cstdio>

namespace platform
{

int GetRefusingAnswer(std::uint32_t type) noexcept
{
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
    default:
        return AnswerCancel;
    }
}

int ShowMessageBox(std::u16string_view text, std::u16string_view caption, std::uint32_t type)
{
    std::fprintf(stderr, "%s: %s\n", EncodeUtf8(caption).c_str(), EncodeUtf8(text).c_str());
    return GetRefusingAnswer(type);
}

} // namespace platform
