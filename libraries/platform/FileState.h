#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>

struct stat;

namespace platform
{

/// What shows each later change of a file, or of the names in a folder, whoever makes it.
struct FileState
{
    explicit FileState(const struct stat& status);

    /// Nothing when the path leads nowhere.
    [[nodiscard]] static std::optional<FileState> Get(const std::string& systemPath);

    /// False while it is so young that another change could leave no trace.
    /// @param now the time before the state was taken
    [[nodiscard]] bool IsSettled(std::chrono::nanoseconds now) const;

    bool operator==(const FileState&) const = default;

    std::uint64_t device;
    std::uint64_t node;
    std::uint64_t size;
    std::chrono::nanoseconds changeTime; ///< of any kind of change; nobody can set it back
    bool isOnlyOurs; ///< it is this user's or the administrator's, and only they and the user's group may write to it
};

} // namespace platform
