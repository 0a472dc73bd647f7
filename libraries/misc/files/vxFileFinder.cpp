/*
 * Collects files and sub-folders by listing folders and comparing names with the patterns. Find
 * first walks the folder tree, then lists each entered folder again for its files, and sorts at
 * the end. Results are appended to m_files and m_folders, so they add up over several calls. Paths
 * are built by plain appending: a folder handed to the helpers is empty, for the current one, or
 * ends in a backslash.
 */
#include <misc/files/vxFileFinder.h>

#include <misc/core/vxException.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>

#include <platform/file.h>
#include <platform/text.h>

#include <algorithm>
#include <system_error>
#include <utility>

namespace misc
{
namespace
{

using Identities = std::vector<platform::FileIdentity>;

constexpr std::size_t None = std::u16string_view::npos;

std::vector<platform::FolderEntry> List(const vxstring& folder)
{
    try
    {
        return platform::ListFolder(folder.empty() ? vxstring(u".") : folder);
    }
    catch (const std::system_error&)
    {
        return {};
    }
}

// Walks both strings once and goes back only to the latest star, which is enough because an
// earlier star could gain nothing by taking more. For "aab" and "*ab" the star first takes
// nothing, "b" fails against the second "a", the star then takes one character and the rest fits.
bool MatchesWildcards(std::u16string_view name, std::u16string_view pattern)
{
    std::size_t inName = 0;
    std::size_t inPattern = 0;
    std::size_t afterStar = None;
    std::size_t starEnd = 0; // where in the name the characters of the last star end
    while (inName < name.size())
    {
        // Past its end the pattern yields a null character, so leftover characters of the name
        // lead back to the star or to failure.
        const char16_t wanted = inPattern < pattern.size() ? pattern[inPattern] : u'\0';
        if (wanted == u'*')
        {
            afterStar = ++inPattern;
            starEnd = inName;
        }
        else if (wanted == u'?' || platform::ToLower(wanted) == platform::ToLower(name[inName]))
        {
            ++inPattern;
            ++inName;
        }
        else if (afterStar != None)
        {
            inPattern = afterStar;
            inName = ++starEnd;
        }
        else
            return false;
    }
    // The name is used up, so only stars, which may stand for nothing, can remain: "a**" fits "a".
    return pattern.find_first_not_of(u'*', inPattern) == None;
}

/// "*.*" and the like also mean names without an extension.
bool IsFound(std::u16string_view name, std::u16string_view pattern)
{
    // "readme" fails "*.*" for want of a dot, but fits the "*" that is left without the last two
    // characters.
    const bool anyExtension = pattern.ends_with(u".*");
    return MatchesWildcards(name, pattern) ||
           (anyExtension && MatchesWildcards(name, pattern.substr(0, pattern.size() - 2)));
}

bool MatchPattern(std::u16string_view text, std::u16string_view pattern)
{
    const std::size_t star = pattern.find(u'*');
    if (star == None)
        return text == pattern;
    // Compares what lies before and after the first star, with regard to case: "a*c" fits "abc".
    return text.starts_with(pattern.substr(0, star)) && text.ends_with(pattern.substr(star + 1));
}

/// The folder and all that it lies in.
Identities GetFoldersAround(vxstring folder)
{
    // Climbs by appending "\.." until the identity repeats at the root. A folder without an
    // identity gives an empty list.
    Identities around;
    for (auto next = platform::GetFileIdentity(folder); next; next = platform::GetFileIdentity(folder))
    {
        if (!around.empty() && *next == around.back())
            break; // only the root is its own parent
        around.push_back(*next);
        folder += u"\\..";
    }
    return around;
}

struct Folders
{
    std::vector<vxstring> found;
    std::vector<vxstring> entered; ///< not those that lead back to where the search already is
};

// Goes depth first, so a folder is added before those inside it. The list around works as a stack
// of the folders on the present path; each level must pop what it pushed, or siblings would be
// taken for loops.
void AddFoldersIn(const vxstring& folder, Identities& around, bool recursive, Folders& folders)
{
    for (const platform::FolderEntry& entry : List(folder))
    {
        if (!entry.isFolder)
            continue;
        const vxstring path = folder + vxstring(entry.name);
        folders.found.push_back(path);
        // Without recursion there is no identity, so the folder is found but not entered. The same
        // goes for a link to a folder on the present path, which would otherwise recurse without
        // end.
        const auto identity = recursive ? platform::GetFileIdentity(path) : std::nullopt;
        if (!identity || std::find(around.begin(), around.end(), *identity) != around.end())
            continue;
        folders.entered.push_back(path);
        around.push_back(*identity);
        AddFoldersIn(path + u"\\", around, recursive, folders);
        around.pop_back();
    }
}

Folders FindFoldersIn(const vxstring& folder, bool recursive)
{
    // The identity needs a real path, hence ".", while AddFoldersIn gets the empty folder so that
    // its results don't start with a dot.
    Identities around = GetFoldersAround(folder.empty() ? vxstring(u".") : folder);
    Folders folders;
    AddFoldersIn(folder, around, recursive, folders);
    return folders;
}

bool IsSortMode(std::uint32_t mode) noexcept
{
    // Relies on the modes being consecutive: 0 and 4 are refused.
    return mode >= vxFileFinder::ByPath && mode <= vxFileFinder::ByCreationTime;
}

// Takes whatever isn't BySize as the creation time, so ByPath must be dealt with before.
std::int64_t GetSortKey(const vxstring& file, std::uint32_t mode)
{
    return mode == vxFileFinder::BySize ? static_cast<std::int64_t>(GetFileLength(file)) : GetFileCreationTime(file);
}

} // namespace

vxFileFinder::vxFileFinder(const vxstring& folder)
{
    vxFileName name;
    name.SetFolder(folder);
    m_folder = name.GetFolder();
}

vxFileFinder::~vxFileFinder() = default;

bool vxFileFinder::IsFileMatching(const vxstring& file) const
{
    // Parsed without lowering the case, as the comparison regards it. "*" alone fits all names,
    // but "*.*" asks for an extension, unlike in Find. With no patterns the answer is false.
    const vxFileName name(file, false);
    const auto matches = [&name](const vxstring& text)
    {
        const vxFileName pattern(text, false);
        if (pattern.GetName() == u"*" && pattern.GetExtension().empty())
            return true;
        const bool anyExtension = pattern.GetExtension() == u"*";
        return MatchPattern(name.GetName(), pattern.GetName()) &&
               (anyExtension ? !name.GetExtension().empty()
                             : MatchPattern(name.GetExtension(), pattern.GetExtension()));
    };
    return std::any_of(m_patterns.begin(), m_patterns.end(), matches);
}

bool vxFileFinder::Find(bool recursive, std::uint32_t sortMode)
{
    // This default stays in the list, so GetPatterns shows it afterwards.
    if (m_patterns.empty())
        m_patterns.emplace_back(u"*");
    const Folders below = FindFoldersIn(m_folder, recursive);

    AddFilesIn(m_folder);
    for (const vxstring& folder : below.entered)
        AddFilesIn(folder + u"\\");
    SortFiles(sortMode);

    // Takes the found folders, not just the entered ones, so links that lead back are listed too.
    m_folders.insert(m_folders.end(), below.found.begin(), below.found.end());
    std::sort(m_folders.begin(), m_folders.end());
    return !m_files.empty();
}

bool vxFileFinder::FindFolders(bool recursive)
{
    const Folders below = FindFoldersIn(m_folder, recursive);
    // Left unsorted, which keeps each folder before its sub-folders.
    m_folders.insert(m_folders.end(), below.found.begin(), below.found.end());
    return !m_folders.empty();
}

void vxFileFinder::SortFiles(std::uint32_t sortMode)
{
    if (!IsSortMode(sortMode))
        throw vxException(0, u"vxFileFinder::SortFiles -> Unknown sort mode");
    if (sortMode == ByPath)
    {
        std::sort(m_files.begin(), m_files.end());
        return;
    }
    // Each key is fetched once, for a comparison that asked the file system would do so many times
    // per file.
    std::vector<std::pair<std::int64_t, vxstring>> keyed;
    keyed.reserve(m_files.size());
    // GetSortKey still sees the path, since the move takes place only inside emplace_back.
    for (vxstring& file : m_files)
        keyed.emplace_back(GetSortKey(file, sortMode), std::move(file));
    // Stable, so files with equal keys keep their order.
    std::stable_sort(
        keyed.begin(), keyed.end(), [](const auto& left, const auto& right) { return left.first < right.first; });
    std::transform(keyed.begin(), keyed.end(), m_files.begin(), [](auto& entry) { return std::move(entry.second); });
}

void vxFileFinder::MergeFiles(std::vector<vxstring>& files, std::uint32_t sortMode)
{
    if (!IsSortMode(sortMode))
        throw vxException(0, u"vxFileFinder::MergeFiles -> Unknown sort mode");
    // Emptied before the insertion, so even passing this finder's own GetFiles() loses and doubles
    // nothing.
    const std::vector<vxstring> taken = std::exchange(files, {});
    m_files.insert(m_files.end(), taken.begin(), taken.end());
    SortFiles(sortMode);
}

void vxFileFinder::AddFilesIn(const vxstring& folder)
{
    // One listing serves all patterns. With "*.txt" and "a*", "a.txt" is added twice.
    const std::vector<platform::FolderEntry> entries = List(folder);
    for (const vxstring& pattern : m_patterns)
        for (const platform::FolderEntry& entry : entries)
            if (!entry.isFolder && IsFound(entry.name, pattern))
                m_files.push_back(folder + vxstring(entry.name));
}

} // namespace misc
