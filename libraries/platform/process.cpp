#include <platform/process.h>

#include <platform/path.h>
#include <platform/spawn.h>
#include <platform/systemerror.h>
#include <platform/text.h>

#include <cinttypes>
#include <csignal>
#include <cstdio>
#include <dlfcn.h>
#include <filesystem>
#include <link.h>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

/// There only where the host itself works with OpenMP.
extern "C" __attribute__((weak)) int omp_get_thread_num();

namespace platform
{
namespace
{

class SpawnSettings
{
public:
    SpawnSettings(const std::string& workingFolder, int inherited)
    {
        constexpr int FirstAfterStandardStreams = 3;
        const bool inherits = inherited >= 0;
        posix_spawn_file_actions_init(&m_actions);
        if (inherits)
            posix_spawn_file_actions_adddup2(&m_actions, inherited, FirstAfterStandardStreams);
        posix_spawn_file_actions_addclosefrom_np(&m_actions, FirstAfterStandardStreams + (inherits ? 1 : 0));
        if (!workingFolder.empty())
            posix_spawn_file_actions_addchdir_np(&m_actions, workingFolder.c_str());

        // What this thread blocks and this process ignores for its own sake would stay so in the program: it could not
        // be interrupted, nor learn how its own programs end.
        sigset_t none;
        sigemptyset(&none);
        sigset_t usual = none;
        sigaddset(&usual, SIGCHLD);
        sigaddset(&usual, SIGPIPE);
        posix_spawnattr_init(&m_attributes);
        posix_spawnattr_setsigmask(&m_attributes, &none);
        posix_spawnattr_setsigdefault(&m_attributes, &usual);
        posix_spawnattr_setflags(&m_attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);
    }
    SpawnSettings(const SpawnSettings&) = delete;
    SpawnSettings& operator=(const SpawnSettings&) = delete;
    ~SpawnSettings()
    {
        posix_spawn_file_actions_destroy(&m_actions);
        posix_spawnattr_destroy(&m_attributes);
    }

    [[nodiscard]] const posix_spawn_file_actions_t* GetActions() const noexcept { return &m_actions; }
    [[nodiscard]] const posix_spawnattr_t* GetAttributes() const noexcept { return &m_attributes; }

private:
    posix_spawn_file_actions_t m_actions{};
    posix_spawnattr_t m_attributes{};
};

std::string FindProgram(std::u16string_view program)
{
    const bool isBareName = program.find_first_of(u"\\/") == std::u16string_view::npos;
    if (isBareName)
        return EncodeUtf8(program);
    return std::filesystem::absolute(ToSystemPath(program)); // the working folder must not change its meaning
}

} // namespace

int Spawn(std::u16string_view program, const ProgramArguments& arguments, std::u16string_view workingFolder,
          int inherited)
{
    std::string file = FindProgram(program);
    ProgramArguments texts(arguments);
    std::vector<char*> pointers = {file.data()};
    for (std::string& text : texts)
        pointers.push_back(text.data());
    pointers.push_back(nullptr);

    const SpawnSettings settings(ToSystemPath(workingFolder), inherited);
    pid_t process = 0;
    const int error =
        posix_spawnp(&process, file.c_str(), settings.GetActions(), settings.GetAttributes(), pointers.data(), environ);
    if (error != 0)
        ThrowError(error, "start of a program");
    return process;
}

std::optional<int> WaitForEnd(int process)
{
    int status = 0;
    if (Retry([&] { return waitpid(process, &status, 0); }) < 0)
        return std::nullopt;
    constexpr int FirstOfSignals = 128;
    return WIFSIGNALED(status) ? FirstOfSignals + WTERMSIG(status) : WEXITSTATUS(status);
}

void StartProgram(std::u16string_view program, const ProgramArguments& arguments, std::u16string_view workingFolder)
{
    const pid_t process = Spawn(program, arguments, workingFolder);
    // Somebody has to take note of its end, or the system keeps its entry as long as this process lives.
    std::thread([process] { Retry([process] { return waitpid(process, nullptr, 0); }); }).detach();
}

std::optional<int> RunProgram(std::u16string_view program, const ProgramArguments& arguments,
                              std::u16string_view workingFolder)
{
    return WaitForEnd(Spawn(program, arguments, workingFolder));
}

std::u16string GetProgramFolder()
{
    return FromSystemPath(FolderOf(std::filesystem::read_symlink("/proc/self/exe").native()));
}

std::u16string GetLibraryFolder()
{
    Dl_info place{};
    void* library = nullptr;
    const void* const code = reinterpret_cast<const void*>(&GetLibraryFolder);
    if (dladdr1(code, &place, &library, RTLD_DL_LINKMAP) == 0)
        ThrowError(ENOENT, "folder of the library");
    const std::string path = static_cast<const link_map*>(library)->l_name; // the program itself has no name
    return path.empty() ? GetProgramFolder() : FromSystemPath(FolderOf(std::filesystem::absolute(path).native()));
}

std::uint32_t GetProcessIdentifier() noexcept
{
    return static_cast<std::uint32_t>(getpid());
}

std::u16string GetProgramPath()
{
    return FromSystemPath(std::filesystem::read_symlink("/proc/self/exe").native());
}

std::uint64_t GetResidentSize() noexcept
{
    std::FILE* const file = std::fopen("/proc/self/statm", "re");
    if (file == nullptr)
        return 0;
    std::uint64_t pages = 0;
    if (std::fscanf(file, "%*s %" SCNu64, &pages) != 1)
        pages = 0;
    std::fclose(file);
    return pages * static_cast<std::uint64_t>(sysconf(_SC_PAGESIZE));
}

std::uint32_t GetThreadIdentifier() noexcept
{
    return static_cast<std::uint32_t>(gettid());
}

int GetParallelThreadNumber() noexcept
{
    return omp_get_thread_num != nullptr ? omp_get_thread_num() : 0;
}

} // namespace platform
