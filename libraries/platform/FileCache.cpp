#include <platform/FileCache.h>

#include <platform/path.h>

#include <algorithm>
#include <sys/stat.h>

namespace platform
{

FileVersion::FileVersion(std::u16string_view path)
    : m_exactPath(ToExactSystemPath(path)), m_foundPath(ToSystemPath(path))
{
    // The time comes first: a change that the states below don't show yet is then younger than it.
    const std::chrono::nanoseconds now = std::chrono::system_clock::now().time_since_epoch();
    m_states = GetStates();
    const bool isAnythingThere = m_states[0] || m_states[1];
    m_isSettled = isAnythingThere && std::ranges::all_of(m_states, [now](const std::optional<State>& state)
                                                         { return !state || IsSettled(*state, now); });
}

bool FileVersion::IsSurelyCurrent() const
{
    return m_isSettled && GetStates() == m_states;
}

std::optional<FileVersion::State> FileVersion::GetState(const std::string& systemPath)
{
    struct stat status{};
    if (stat(systemPath.c_str(), &status) != 0)
        return std::nullopt;
    const std::chrono::seconds seconds(status.st_ctim.tv_sec);
    return State{status.st_dev, status.st_ino, static_cast<std::uint64_t>(status.st_size),
                 seconds + std::chrono::nanoseconds(status.st_ctim.tv_nsec)};
}

bool FileVersion::IsSettled(const State& state, std::chrono::nanoseconds now)
{
    using namespace std::chrono_literals;
    // The clock of a file system ticks every hundredth of a second, or else only at whole ones, at worst every other.
    const bool isCoarse = state.changeTime % 1s == 0ns;
    return now - state.changeTime > (isCoarse ? 3s : 100ms);
}

FileVersion::States FileVersion::GetStates() const
{
    if (const auto exact = GetState(m_exactPath))
        return {exact, std::nullopt};
    // Without the exact name, a new entry of the folder can be what the path leads to from now on.
    return {GetState(m_foundPath), GetState(FolderOf(m_exactPath))};
}

} // namespace platform
