#pragma once

#include <platform/FileState.h>

#include <string>
#include <string_view>
#include <unordered_map>

namespace platform
{

/// The names in a folder, to be found whatever their case.
class FolderIndex
{
public:
    /// @param folder a system path; one that can't be read counts as empty
    explicit FolderIndex(std::string folder);

    /// The name as the folder has it; of several, the first in byte order. Empty when there is none.
    [[nodiscard]] std::string Find(std::string_view name) const;

    /// Whether the folder surely still holds the same names.
    [[nodiscard]] bool IsCurrent() const;

private:
    std::string m_folder;
    std::optional<FileState> m_state;                        ///< nothing for one that can't be relied on
    std::unordered_map<std::u16string, std::string> m_names; ///< by their small letters
};

/// The same as FolderIndex::Find. It reads a folder again only when that has changed, so that thousands of searches in
/// a folder of thousands take no time. Any thread may ask.
[[nodiscard]] std::string FindIgnoringCase(const std::string& folder, std::string_view name);

} // namespace platform
