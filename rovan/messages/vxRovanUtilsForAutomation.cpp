/*
 * Keeps the settings for unattended runs in one object for the whole process, which the static
 * getters and setters read and change. Only the path of the ini file takes more work, as it has a
 * default that is worked out on request.
 */
#include <rovan/messages/vxRovanUtilsForAutomation.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>
#include <misc/messages/debugwarning.h>

#include <platform/lasting.h>
#include <platform/process.h>

#include <atomic>

namespace
{

// The switches and numbers are atomic, so one thread may set them while others read. Each stands
// alone: setting two of them is not one step.
struct Settings
{
    std::atomic<bool> isEnabled = false;
    std::atomic<bool> logsMore = false;
    std::atomic<int> testIdentifier = 0;
    std::atomic<unsigned int> minutesForTests = 60;
    misc::vxstring iniFile;
};

Settings& GetSettings() noexcept
{
    return platform::GetLasting<Settings>();
}

misc::vxstring GetFileBesideProgram()
{
    misc::vxFileName file(platform::GetProgramPath(), false);
    // Replaces only the last part of the program's path: /opt/host/simulator gives
    // /opt/host/rovan.ini.
    file.SetFileName(u"rovan.ini");
    return file.GetFullPath();
}

} // namespace

bool vxRovanUtilsForAutomation::IsAutomationEnabled() noexcept
{
    return GetSettings().isEnabled;
}

void vxRovanUtilsForAutomation::SetAutomationEnabled(bool isEnabled) noexcept
{
    GetSettings().isEnabled = isEnabled;
}

bool vxRovanUtilsForAutomation::IsAutomationExtraLoggingEnabled() noexcept
{
    return GetSettings().logsMore;
}

void vxRovanUtilsForAutomation::SetAutomationExtraLoggingEnabled(bool isEnabled) noexcept
{
    GetSettings().logsMore = isEnabled;
}

int vxRovanUtilsForAutomation::GetTestID() noexcept
{
    return GetSettings().testIdentifier;
}

void vxRovanUtilsForAutomation::SetTestID(int identifier) noexcept
{
    GetSettings().testIdentifier = identifier;
}

unsigned int vxRovanUtilsForAutomation::GetTestsTimeout() noexcept
{
    return GetSettings().minutesForTests;
}

void vxRovanUtilsForAutomation::SetTestsTimeout(unsigned int minutes) noexcept
{
    GetSettings().minutesForTests = minutes;
}

misc::vxstring vxRovanUtilsForAutomation::GetIniFileNameForAutomation()
{
    const misc::vxstring& given = GetSettings().iniFile;
    // Empty means that no name is set, so setting an empty path brings the default back.
    misc::vxstring path = given.empty() ? GetFileBesideProgram() : given;
    // A missing file gives a debug warning but no error. The path is returned all the same, and
    // the caller must be ready for a file that isn't there.
    if (!misc::FileExists(path))
        misc::WriteDebugWarning(u"vxRovanUtils::GetIniFileName", u"Cannot find this ini file: " + path);
    return path;
}

void vxRovanUtilsForAutomation::SetIniFileNameForAutomation(const misc::vxstring& path)
{
    // The path is stored unchecked; whether the file exists is looked up at each request.
    GetSettings().iniFile = path;
}
