#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/messages/vxLocaleIntf.h>

namespace interact
{

/// The whole program's way to its texts and message boxes. Resource holds the locale that is in use.
template <class Resource>
class vxLocaleSingletonInterface
{
public:
    /// Never empty.
    [[nodiscard]] static misc::vxAutoPointer<vxLocaleIntf> GetInstance() { return Resource::GetInstance(); }

    /// Uses the locale as it is; Resource::SetInstance also has its message boxes logged.
    static void SetInstance(const misc::vxAutoPointer<vxLocaleIntf>& locale) { Resource::PutInstance(locale); }

    /// @throws misc::vxException when there is no such message
    [[nodiscard]] static misc::vxstring GetMsg(const misc::vxstring& section, unsigned int number)
    {
        return GetInstance()->GetMsg(section, number);
    }

    /// A warning with an OK button.
    static void DisplayWarning(const misc::vxstring& text) { MsgBox(text, Warning); }
    static void GetMsgAndDisplayMsgBox(const misc::vxstring& section, unsigned int number)
    {
        DisplayWarning(GetMsg(section, number));
    }

    /// Types and answers are those of platform/messagebox.h.
    static int MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type)
    {
        return GetInstance()->MsgBox(text, caption, type);
    }
    static int MsgBox(const misc::vxstring& text, unsigned int type) { return MsgBox(text, {}, type); }

private:
    static constexpr unsigned int Warning = 0x30;
};

} // namespace interact
