#pragma once

#include <misc/core/vxException.h>
#include <misc/files/inifile.h>

namespace misc
{

/// Runs what makes a value of a setting's text. The message of what it raises then also says which setting it is: its
/// user has to find it.
template <class Read>
decltype(auto) NameSettingOnFailure(const vxstring& section, const vxstring& key, const vxstring& fileName,
                                    const Read& read)
{
    try
    {
        return read();
    }
    catch (vxException& error)
    {
        error.SetMessage(error.GetMessage() + u": " + key + u" in [" + section + u"] of " + GetIniFilePath(fileName));
        throw;
    }
}

} // namespace misc
