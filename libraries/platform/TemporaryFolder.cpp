#include <platform/TemporaryFolder.h>

#include <platform/file.h>
#include <platform/process.h>
#include <platform/text.h>

#include <system_error>

namespace platform
{
namespace
{

constexpr std::u16string_view Content = u"\\content"; // below the locked folder: who writes a file may lock its folder

/// Nobody may take a folder for abandoned that has been created, but not locked yet.
std::unique_ptr<FileLock> LockAllFolders(const std::u16string& path)
{
    return std::make_unique<FileLock>(path);
}

/// @throws std::system_error when somebody else has it
std::unique_ptr<FileLock> LockFolder(const std::u16string& path)
{
    return std::make_unique<FileLock>(path + std::u16string(Content), std::chrono::milliseconds(0));
}

/// While nobody else creates one.
std::u16string FindFreeName(const std::u16string& beginning)
{
    for (int number = 0;; ++number)
    {
        std::u16string path = beginning + DecodeText(std::to_string(number));
        if (!GetFileStatus(path))
            return path;
    }
}

void DeleteIfAbandoned(const std::u16string& path)
try
{
    auto all = LockAllFolders(path);
    const auto lock = LockFolder(path);
    all.reset();
    if (lock->IsHeld())
        DeleteFolderTree(path);
}
catch (const std::system_error&)
{
    return; // it is in use, or has gone meanwhile
}

} // namespace

TemporaryFolder::TemporaryFolder(std::u16string_view kind, TemporaryContent content)
{
    const std::u16string beginning =
        GetTemporaryFolder(content) + std::u16string(kind) + DecodeText(std::to_string(GetProcessIdentifier())) + u'-';
    const auto all = LockAllFolders(beginning);
    const std::u16string path = FindFreeName(beginning);
    CreateFolder(path, FolderAccess::Private);
    m_path = path;
    m_lock = LockFolder(m_path);
    CreateFolder(m_path + std::u16string(Content), FolderAccess::Private);
}

TemporaryFolder::~TemporaryFolder()
{
    try
    {
        DeleteFolderTree(m_path);
    }
    catch (const std::system_error&)
    {
        return; // the next DeleteAbandoned tries again
    }
}

std::u16string TemporaryFolder::GetPath() const
{
    std::u16string path = m_path;
    path += Content;
    return path += u'\\';
}

void TemporaryFolder::DeleteAbandoned(std::u16string_view kind, TemporaryContent content) noexcept
try
{
    const std::u16string folder = GetTemporaryFolder(content);
    for (const FolderEntry& entry : ListFolder(folder))
        if (entry.isFolder && !entry.isLink && entry.name.starts_with(kind))
            DeleteIfAbandoned(folder + entry.name);
}
catch (const std::exception&)
{
    return;
}

} // namespace platform
