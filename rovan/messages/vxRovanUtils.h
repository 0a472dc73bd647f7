#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <utility>

namespace misc
{
struct vxWarningMessage;
}

/// What each part of the application and its host can reach without an object.
class ROVAN_API vxRovanUtils
{
public:
    /// Types and answers are those of platform/messagebox.h.
    static int vxMessageBox(const misc::vxstring& text, unsigned int type);
    /// A warning with an OK button.
    static void vxMessageBox(const misc::vxstring& text);

    // Texts in the user's language. Code 0, and a number that nobody knows, give the default text.

    [[nodiscard]] static misc::vxstring GetTranslatedMessage(std::uint32_t code, const misc::vxstring& section,
                                                             const misc::vxstring& defaultText);
    [[nodiscard]] static misc::vxstring GetTranslatedErrorMessage(std::uint32_t code,
                                                                  const misc::vxstring& defaultText);
    [[nodiscard]] static std::pair<std::uint32_t, misc::vxstring>
    GetTranslatedErrorMessageBit(std::uint32_t code, const misc::vxstring& defaultText);

    /// How a report of the simulation tells of a warning: once for the whole run, and at the move where it came. A text
    /// that there is no need for stays as it is.
    /// @param isEvent whether the report lists it at its move
    static void ConvertToGeneralWarningAndEventWarning(const misc::vxWarningMessage& warning,
                                                       misc::vxstring& generalText, misc::vxstring& eventText,
                                                       bool& isEvent);

    /// The library with the icons of presentations.
    [[nodiscard]] static const misc::vxstring& GetCustomIconsResourceDLLFileName();
    static void SetCustomIconsResourceDLLFileName(const misc::vxstring& name);

    /// Stands before the text of each message box in the log.
    [[nodiscard]] static misc::vxstring GetDefaultMessageBoxLogPrefix();

    /// The X11 window of the host: the oldest that can be seen, 0 when there is none.
    [[nodiscard]] static std::uint32_t GetMainProcessWindow();

    [[nodiscard]] static bool IsAutomationModeEnabled() noexcept;
    [[nodiscard]] static bool CanAddDependences() noexcept { return true; }
};
