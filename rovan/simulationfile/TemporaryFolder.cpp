#include <rovan/simulationfile/TemporaryFolder.h>

#include <misc/core/vxException.h>
#include <misc/files/filesystem.h>

#include <platform/FileLock.h>
#include <platform/file.h>

#include <system_error>

namespace
{

constexpr char16_t Prefix[] = u"simulation";
constexpr char16_t Content[] = u"content"; // below the locked folder: who writes a file may lock the folder of that

/// Nobody may take a folder for abandoned that has been created, but not locked yet.
std::unique_ptr<platform::FileLock> LockAllFolders(const misc::vxstring& path)
{
    return std::make_unique<platform::FileLock>(path);
}

/// @throws std::system_error when somebody else has it
std::unique_ptr<platform::FileLock> LockFolder(const misc::vxstring& path)
{
    return std::make_unique<platform::FileLock>(path + u"\\" + Content, std::chrono::milliseconds(0));
}

void DeleteIfAbandoned(const misc::vxstring& path)
try
{
    auto all = LockAllFolders(path);
    const auto lock = LockFolder(path);
    all.reset();
    if (lock->IsHeld())
        misc::DeleteFolderTree(path);
}
catch (const std::system_error&)
{
    return; // it is in use, or has gone meanwhile
}

} // namespace

TemporaryFolder::TemporaryFolder() : m_path(misc::MakeUniqueFileName(misc::GetTempFolder(false), {}, Prefix))
{
    try
    {
        const auto all = LockAllFolders(m_path);
        platform::CreateFolder(m_path, platform::FolderAccess::Private);
        m_lock = LockFolder(m_path);
        platform::CreateFolder(m_path + u"\\" + Content, platform::FolderAccess::Private);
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

misc::vxstring TemporaryFolder::GetPath() const
{
    return m_path + u"\\" + Content + u"\\";
}

void TemporaryFolder::DeleteAbandoned() noexcept
try
{
    const misc::vxstring folder = misc::GetTempFolder(false);
    for (const platform::FolderEntry& entry : platform::ListFolder(folder))
        if (entry.isFolder && !entry.isLink && entry.name.starts_with(Prefix))
            DeleteIfAbandoned(folder + entry.name);
}
catch (const misc::vxException&)
{
    return;
}
catch (const std::exception&)
{
    return;
}
