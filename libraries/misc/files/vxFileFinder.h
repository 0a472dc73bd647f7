#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <vector>

namespace misc
{

/// Searches a folder for files and sub-folders. What can't be listed contributes nothing.
///
/// A recursive search also enters linked folders, except those that it is already inside.
class ROVAN_API vxFileFinder
{
public:
    enum SortMode : std::uint32_t
    {
        ByPath = 1, ///< unit by unit, so capitals come first
        BySize = 2,
        ByCreationTime = 3
    };

    /// Searches the current folder.
    vxFileFinder() = default;
    explicit vxFileFinder(const vxstring& folder);
    vxFileFinder(const vxFileFinder&) = default;
    vxFileFinder& operator=(const vxFileFinder&) = default;
    virtual ~vxFileFinder();

    /// Whether the name of a file fits one of the patterns, with regard to case. Finding files asks no such question:
    /// see AddPattern.
    [[nodiscard]] virtual bool IsFileMatching(const vxstring& file) const;

    /// What Find looks for, without regard to case: "*" stands for any characters and "?" for one. A file is found
    /// once for each pattern that it fits. Without patterns all files are found.
    void AddPattern(const vxstring& pattern) { m_patterns.push_back(pattern); }
    [[nodiscard]] const std::vector<vxstring>& GetPatterns() const noexcept { return m_patterns; }

    /// Adds the files that fit, in the given order, and all sub-folders by path. Links count as what they lead to.
    /// @returns whether there are files
    /// @throws vxException "vxFileFinder::SortFiles -> Unknown sort mode"
    bool Find(bool recursive, std::uint32_t sortMode);

    /// Adds the sub-folders, each one before those inside it.
    /// @returns whether there are folders
    bool FindFolders(bool recursive);

    void SortFiles(std::uint32_t sortMode);

    /// Takes over the files of another list, which is empty afterwards. Both must be in the given order.
    /// @throws vxException "vxFileFinder::MergeFiles -> Unknown sort mode"
    void MergeFiles(std::vector<vxstring>& files, std::uint32_t sortMode);

    /// Full paths; those of folders without a backslash at the end.
    [[nodiscard]] std::vector<vxstring>& GetFiles() noexcept { return m_files; }
    [[nodiscard]] const std::vector<vxstring>& GetFiles() const noexcept { return m_files; }
    [[nodiscard]] const std::vector<vxstring>& GetFolders() const noexcept { return m_folders; }

private:
    void AddFilesIn(const vxstring& folder);

    vxstring m_folder;
    std::vector<vxstring> m_patterns;
    std::vector<vxstring> m_files;
    std::vector<vxstring> m_folders;
};

} // namespace misc
