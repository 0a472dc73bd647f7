#include <platform/settings.h>

#include <platform/FileCache.h>
#include <platform/FileLock.h>
#include <platform/FileReplacement.h>
#include <platform/lasting.h>
#include <platform/path.h>
#include <platform/settingstext.h>
#include <platform/systemerror.h>

#include <sys/stat.h>

namespace platform
{
namespace
{

/// Makes what is missing of the folders, closed to other users.
void CreatePrivateFolders(std::u16string_view folder)
{
    if (folder.empty() || GetFileStatus(folder))
        return;
    CreatePrivateFolders(folder.substr(0, folder.rfind(u'\\')));
    try
    {
        CreateFolder(folder, FolderAccess::Private);
    }
    catch (const std::system_error& error)
    {
        if (error.code() != std::errc::file_exists) // another process was faster
            throw;
    }
}

struct SettingsFile
{
    explicit SettingsFile(std::string_view bytes) : root(ParseSettings(bytes)) {}
    SettingsSection root;
};

FileCache<SettingsFile>& GetFiles()
{
    return GetLasting<FileCache<SettingsFile>>();
}

std::shared_ptr<const SettingsSection> GetRoot(const std::shared_ptr<const SettingsFile>& file)
{
    return file ? std::shared_ptr<const SettingsSection>(file, &file->root) : std::make_shared<const SettingsSection>();
}

} // namespace

std::shared_ptr<const SettingsSection> ReadSettings()
{
    return GetRoot(GetFiles().Get(GetSettingsPath()));
}

void ChangeSettings(const std::function<void(SettingsSection& root)>& change)
{
    const std::u16string path = GetSettingsPath();
    CreatePrivateFolders(path.substr(0, path.rfind(u'\\')));
    const FileLock lock(path);
    const std::shared_ptr<const SettingsSection> old = GetRoot(GetFiles().GetLatest(path));
    SettingsSection root = *old;
    change(root);
    if (root == *old)
        return;

    const std::string bytes = FormatSettings(root);
    FileReplacement file(path);
    if (fchmod(file.GetFile().GetDescriptor(), S_IRUSR | S_IWUSR) != 0)
        ThrowLastError("fchmod");
    file.Write(bytes.data(), bytes.size());
    file.Commit(FileReplacement::Durability::Process);
}

std::u16string GetSettingsPath()
{
    return GetConfigurationFolder() + u"rovan\\settings.txt";
}

} // namespace platform
