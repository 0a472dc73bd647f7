#include <platform/FileState.h>

#include <sys/stat.h>
#include <unistd.h>

namespace platform
{
namespace
{

/// The user's own group is himself on most systems, and his files are made so that it may write to them.
bool IsOnlyOurs(const struct stat& status)
{
    const bool canOthersWrite =
        (status.st_mode & S_IWOTH) != 0 || ((status.st_mode & S_IWGRP) != 0 && status.st_gid != getegid());
    return (status.st_uid == geteuid() || status.st_uid == 0) && !canOthersWrite;
}

} // namespace

FileState::FileState(const struct stat& status)
    : device(status.st_dev),
      node(status.st_ino),
      size(static_cast<std::uint64_t>(status.st_size)),
      changeTime(std::chrono::seconds(status.st_ctim.tv_sec) + std::chrono::nanoseconds(status.st_ctim.tv_nsec)),
      isOnlyOurs(IsOnlyOurs(status))
{
}

std::optional<FileState> FileState::Get(const std::string& systemPath)
{
    struct stat status{};
    return stat(systemPath.c_str(), &status) == 0 ? std::optional<FileState>(status) : std::nullopt;
}

bool FileState::IsSettled(std::chrono::nanoseconds now) const
{
    using namespace std::chrono_literals;
    // The clock of a file system ticks every hundredth of a second, or else only at whole ones, at worst every other.
    const bool isCoarse = changeTime % 1s == 0ns;
    return now - changeTime > (isCoarse ? 3s : 100ms);
}

} // namespace platform
