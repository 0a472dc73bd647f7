/*
 * Finds out whether an ini file could be saved and reports it when not. A file that is there is
 * judged by its own access, and for a missing one the nearest existing folder above has to take a
 * trial file.
 */
#include <rovan/settings/verifierinifile.h>

#include <rovan/messages/vxRovanResource.h>

#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>
#include <misc/messages/vxLocaleSilentMsgBox.h>

namespace
{

/// The folder, or the nearest above it that is there; empty when none is.
misc::vxstring FindExistingFolder(misc::vxstring folder)
{
    while (!misc::IsDirectory(folder + u"\\"))
    {
        misc::vxstring parent = misc::GetParentFolder(folder);
        // A folder that is its own parent ends the climb, which would otherwise go on forever.
        if (parent == folder)
            return {};
        folder = std::move(parent);
    }
    return folder + u"\\";
}

bool TakesNewFiles(const misc::vxstring& folder)
{
    // The trial file goes at once, and its deletion decides the answer.
    const misc::vxstring file = misc::CreateUniqueFile(folder, {}, u"ini");
    return misc::DeleteFile(file);
}

bool IsWritable(const misc::vxstring& path)
{
    if (misc::FileExists(path))
        return misc::IsFileReadable(path) && misc::IsFileWritable(path);
    const misc::vxstring folder = FindExistingFolder(misc::GetParentFolder(path));
    return !folder.empty() && TakesNewFiles(folder);
}

} // namespace

void ReportUnwritableVerifierIniFile(const misc::vxstring& path)
{
    const misc::vxAutoPointer<interact::vxLocaleIntf> locale = rovan::Messages::GetInstance();
    const bool collectsMessages = dynamic_cast<const interact::vxLocaleSilentMsgBox*>(locale.Get()) != nullptr;
    // The cheap tests come first, so other hosts get no trial file.
    if (collectsMessages && !path.empty() && !IsWritable(path))
        rovan::Messages::GetMsgAndDisplayMsgBox(u"ErrorMessages", codes::CantWriteVerifierIniFile);
}
