#include <platform/FileCache.h>

#include <platform/file.h>
#include <platform/path.h>
#include <platform/systemerror.h>

#include <algorithm>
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
        m_states[1] = FileState::Get(FolderOf(m_exactPath));
        m_foundPath = ToSystemPath(path);
        m_states[0] = Read(m_foundPath);
    }
    const bool isAnythingThere = m_states[0] || m_states[1];
    m_isSettled = isAnythingThere && std::ranges::all_of(m_states,
                                                         [now](const std::optional<FileState>& state)
                                                         { return !state || state->IsSettled(now); });
}

bool FileSnapshot::IsSurelyCurrent() const
{
    return m_isSettled && GetStates() == m_states;
}

std::optional<FileState> FileSnapshot::Read(const std::string& systemPath)
{
    File file(OpenRegularFile(systemPath));
    if (file.GetDescriptor() < 0)
    {
        const int error = errno;
        const bool isHidden = error == EACCES && !FileState::Get(systemPath);
        if (error == ENOENT || error == ENOTDIR || isHidden)
            return std::nullopt;
        ThrowError(error, "read");
    }
    struct stat status{};
    if (fstat(file.GetDescriptor(), &status) != 0)
        ThrowLastError("read");
    const FileState state(status);
    m_bytes = ReadRest(file, state.size);
    return state;
}

FileSnapshot::States FileSnapshot::GetStates() const
{
    if (const auto exact = FileState::Get(m_exactPath))
        return {exact, std::nullopt};
    // Without the exact name, a new entry of the folder can be what the path leads to from now on.
    return {FileState::Get(m_foundPath), FileState::Get(FolderOf(m_exactPath))};
}

} // namespace platform
