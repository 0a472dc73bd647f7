#pragma once

#include <rovan/machine/scripts/MachineScripts.h>

#include <misc/files/vxFileName.h>

#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace tests
{

/// Called by the `SetUp` of tests in which scripts run.
inline void SkipWithoutPython()
{
    if (!platform::SystemLibrary("libpython2.7.so.1.0"))
        GTEST_SKIP() << "Python 2.7 isn't there: \"scripts/setup --develop\" installs it where that can be had";
}

/// For tests of what scripts do. They are skipped where there is nothing to run them.
class ScriptTest : public testing::Test
{
protected:
    void SetUp() override { SkipWithoutPython(); }

    /// @returns the entry of a machine's file for it
    [[nodiscard]] rovan::vxPreprocessorRecord Write(const std::string& name, const std::string& source,
                                                    rovan::vxPreprocessorRecord::Type type) const
    {
        WriteBytes(folder.Path() / name, source);
        return {misc::vxFileName((folder.Path() / name).string(), false).GetFullPath(), u"script", type};
    }

    TemporaryFolder folder;
};

/// A script whose function has this body.
inline std::string MakeScript(const std::string& axes, const std::string& function, const std::string& body)
{
    return "class Script(object):\n"
           "    VERSION = 1\n"
           "    TYPE = 'move'\n"
           "    AXIS = " +
           axes + "\n    def " + function + ":\n        " + body + "\nscript = Script()\n";
}

} // namespace tests
