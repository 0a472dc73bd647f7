#pragma once

#include <misc/core/vxstring.h>

#include <string>
#include <string_view>
#include <vector>

/// The manifest of a job set-up is a text that people read, and programs, too:
///
///     # What stands behind such a sign is for people only.
///     tool station: Turret_index_1
///       tool adapter: block
///
/// What is indented by two more blanks belongs to the line above.
namespace vxJobSetup
{

struct ManifestEntry
{
    explicit ManifestEntry(std::string entryKey, misc::vxstring entryValue = {},
                           std::vector<ManifestEntry> entriesBelow = {})
        : key(std::move(entryKey)), value(std::move(entryValue)), entries(std::move(entriesBelow))
    {
    }

    std::string key; ///< without a colon
    misc::vxstring value;
    std::vector<ManifestEntry> entries;

    ManifestEntry& Add(std::string entryKey, misc::vxstring entryValue = {})
    {
        return entries.emplace_back(std::move(entryKey), std::move(entryValue));
    }

    /// The first one with this key; null when there is none.
    [[nodiscard]] const ManifestEntry* Find(std::string_view entryKey) const;
    /// Its value, or an empty text.
    [[nodiscard]] misc::vxstring GetValue(std::string_view entryKey) const;
};

/// In UTF-8, with the line ends that every editor knows. Line breaks within values become blanks.
[[nodiscard]] std::string FormatManifest(const std::vector<ManifestEntry>& entries);

/// What people want to know at first sight: each stock and each tool in a line, with the place where it belongs. Goes
/// before the manifest, as a comment.
[[nodiscard]] std::string SummarizeManifest(const std::vector<ManifestEntry>& entries);

/// @throws misc::vxException with the number of a line that isn't as above
[[nodiscard]] std::vector<ManifestEntry> ParseManifest(std::string_view text);

} // namespace vxJobSetup
