#pragma once

#include <misc/core/vxstring.h>

/// How the system speaks to people.
namespace interact
{

/// Gives the texts of messages in the user's language and shows message boxes.
class ROVAN_API vxLocaleIntf
{
public:
    /// @throws misc::vxException when there is no such message
    virtual misc::vxstring GetMsg(const misc::vxstring& section, unsigned int number) = 0;

    /// Types and answers are those of platform/messagebox.h.
    virtual int MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type) = 0;
    virtual ~vxLocaleIntf() = default;
};

} // namespace interact
