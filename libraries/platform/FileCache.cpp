#include <platform/FileCache.h>

#include <platform/file.h>
#include <platform/path.h>
#include <platform/systemerror.h>

#include <algorithm>
#include <fcntl.h>
#include <sys/stat.h>

namespace platform
{

FileSnapshot::FileSnapshot(std::u16string_view path) : m_exactPath(ToExactSystemPath(path))
{
    // The time comes first: a change that the states below don't show yet is then younger than it.
    const std::chrono::nanoseconds now = std::chrono::system_clock::now().time_since_epoch();
    m_states[0] = Read(m_exactPath);
    if (!m_states[0])
    {
        m_states[1] = GetState(FolderOf(m_exactPath));
        m_foundPath = ToSystemPath(path);
        m_states[0] = Read(m_foundPath);
    }
    const bool isAnythingThere = m_states[0] || m_states[1];
    m_isSettled = isAnythingThere && std::ranges::all_of(m_states,
                                                         [now](const std::optional<State>& state)
                                                         { return !state || IsSettled(*state, now); });
}

bool FileSnapshot::IsSurelyCurrent() const
{
    return m_isSettled && GetStates() == m_states;
}

std::optional<FileSnapshot::State> FileSnapshot::Read(const std::string& systemPath)
{
    File file(Retry([&systemPath] { return open(systemPath.c_str(), O_RDONLY | O_CLOEXEC); }));
    if (file.GetDescriptor() < 0)
    {
        const int error = errno;
        const bool isHidden = error == EACCES && !GetState(systemPath);
        if (error == ENOENT || error == ENOTDIR || isHidden)
            return std::nullopt;
        ThrowError(error, "read");
    }
    struct stat status{};
    if (fstat(file.GetDescriptor(), &status) != 0)
        ThrowLastError("read");
    const State state = MakeState(status);
    m_bytes = ReadRest(file, state.size);
    return state;
}

std::optional<FileSnapshot::State> FileSnapshot::GetState(const std::string& systemPath)
{
    struct stat status{};
    return stat(systemPath.c_str(), &status) == 0 ? std::optional(MakeState(status)) : std::nullopt;
}

FileSnapshot::State FileSnapshot::MakeState(const struct stat& status)
{
    const std::chrono::seconds seconds(status.st_ctim.tv_sec);
    return {status.st_dev,
            status.st_ino,
            static_cast<std::uint64_t>(status.st_size),
            seconds + std::chrono::nanoseconds(status.st_ctim.tv_nsec)};
}

bool FileSnapshot::IsSettled(const State& state, std::chrono::nanoseconds now)
{
    using namespace std::chrono_literals;
    // The clock of a file system ticks every hundredth of a second, or else only at whole ones, at worst every other.
    const bool isCoarse = state.changeTime % 1s == 0ns;
    return now - state.changeTime > (isCoarse ? 3s : 100ms);
}

FileSnapshot::States FileSnapshot::GetStates() const
{
    if (const auto exact = GetState(m_exactPath))
        return {exact, std::nullopt};
    // Without the exact name, a new entry of the folder can be what the path leads to from now on.
    return {GetState(m_foundPath), GetState(FolderOf(m_exactPath))};
}

} // namespace platform
