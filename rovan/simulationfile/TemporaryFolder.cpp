#include <rovan/simulationfile/TemporaryFolder.h>

#include <misc/core/vxException.h>
#include <misc/files/filesystem.h>

#include <platform/file.h>

#include <system_error>

TemporaryFolder::TemporaryFolder() : m_path(misc::MakeUniqueTempFileName() + u"\\")
{
    try
    {
        platform::CreateFolder(m_path, platform::FolderAccess::Private);
    }
    catch (const std::system_error& error)
    {
        throw misc::vxException(0, misc::vxstring(error.what()));
    }
}

TemporaryFolder::~TemporaryFolder()
{
    misc::DeleteFolderTree(m_path);
}
