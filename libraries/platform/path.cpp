/*
 * Converts between UTF-16 paths with backslashes and the system's paths with slashes.
 * ToExactSystemPath changes the notation alone, and the other conversions to system paths build on
 * it. ToSystemPath also looks on the disk for names that differ in case, while FoldPath and
 * GetRelativePath work on the text without touching the disk.
 */
#include <platform/path.h>

#include <platform/FolderIndex.h>
#include <platform/text.h>

#include <algorithm>
#include <filesystem>
#include <sys/stat.h>
#include <utility>

namespace platform
{
namespace
{

bool Exists(const std::string& path) noexcept
{
    // lstat looks at a link itself, so one whose target is missing still exists.
    struct stat status{};
    return lstat(path.c_str(), &status) == 0;
}

} // namespace

std::string ToExactSystemPath(std::u16string_view path)
{
    // The text ends at the first null character; without one, all of it is taken.
    std::string exact = EncodeUtf8(path.substr(0, path.find(u'\0')));
    std::replace(exact.begin(), exact.end(), '\\', '/');
    return exact;
}

std::string ToSystemPath(std::u16string_view path)
{
    std::string exact = ToExactSystemPath(path);
    if (exact.empty() || Exists(exact))
        return exact;

    std::string found;
    std::string_view rest(exact);
    // Found grows by one name at a time, as the disk spells it. Where the disk has
    // "/data/song.wav", "/data/Song.wav" goes through "/", "/data" and "/data/" to that file.
    while (!rest.empty())
    {
        const std::size_t slash = rest.find('/');
        const std::string_view name = rest.substr(0, slash);
        if (!name.empty())
        {
            std::string next = found + std::string(name);
            if (!Exists(next))
            {
                const std::string other = FindIgnoringCase(found, name);
                // From the first unknown name on, the rest stays as given, so a new file can still
                // be created in the folders found.
                if (other.empty())
                    return found + std::string(rest);
                next = found + other;
            }
            found = std::move(next);
        }
        if (slash == std::string_view::npos)
            break;
        found += '/';
        rest.remove_prefix(slash + 1);
    }
    return found;
}

std::u16string FromSystemPath(std::string_view path)
{
    // Name by name, since the folders of one path may be written in different encodings.
    std::u16string text;
    for (std::size_t slash = path.find('/'); slash != std::string_view::npos; slash = path.find('/'))
    {
        text += DecodeText(path.substr(0, slash)) + u'\\';
        path.remove_prefix(slash + 1);
    }
    return text + DecodeText(path);
}

std::u16string FoldPath(std::u16string_view path)
{
    return FromSystemPath(std::filesystem::path(ToExactSystemPath(path)).lexically_normal().native());
}

std::optional<std::u16string> GetRelativePath(std::u16string_view folder, std::u16string_view target)
{
    const std::filesystem::path start = std::filesystem::path(ToExactSystemPath(folder)).lexically_normal();
    const std::filesystem::path end = std::filesystem::path(ToExactSystemPath(target)).lexically_normal();
    // The tests for empty paths come first, since those have no first name to compare.
    if (start.empty() || end.empty() || *start.begin() != *end.begin())
        return std::nullopt;
    // From "/a/b" to "/a/c/d" this gives "..\c\d".
    return FromSystemPath(end.lexically_relative(start).native());
}

std::string FollowLinks(std::string systemPath)
{
    constexpr int MostLinks = 40; // the system itself follows no more
    std::filesystem::path path(std::move(systemPath));
    for (int count = 0; count < MostLinks; ++count)
    {
        std::error_code isNoLink;
        const std::filesystem::path target = std::filesystem::read_symlink(path, isNoLink);
        if (isNoLink)
            break;
        // A relative target counts from the link's folder; an absolute one replaces the whole
        // path.
        path = path.parent_path() / target;
    }
    return path;
}

std::string FolderOf(const std::string& systemPath)
{
    const std::size_t slash = systemPath.rfind('/');
    // The slash stays, so a name can be appended directly: "/a/b" gives "/a/".
    return slash == std::string::npos ? "./" : systemPath.substr(0, slash + 1);
}

} // namespace platform
