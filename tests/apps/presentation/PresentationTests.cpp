/*
 * Drives a presentation with real key presses on a virtual screen. The test saves a simulation as
 * a program, runs that to unpack its parameter file, and shows the presentation from it while a
 * second thread plays the user.
 */
#include <apps/presentation/Presentation.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/ScreenUser.h>
#include <tests/support/TemporaryFolder.h>
#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <X11/keysym.h>
#include <thread>

namespace
{

using namespace tests;

/// @returns the path of its parameters
std::string UnpackPresentation(const std::filesystem::path& folder)
{
    const std::string program = (folder / "program").string();
    Host host("mill3");
    host.Load(sampleJobs[0]);
    host.facade.SaveAsExe(program, false, {});
    EXPECT_EQ(std::system((program + " " + folder.string()).c_str()), 0);
    return (folder / "vxRovanPresentation.bin").string();
}

} // namespace

TEST(Presentation, TakesEachKeyAtAnyTime)
{
    const VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    const TemporaryFolder folder;
    Presentation presentation(UnpackPresentation(folder.Path()));
    std::thread user(
        []
        {
            ScreenUser watcher;
            watcher.WaitForWindow();
            // Each key is tried after each way in, followed by a space: "r " with 't' presses r,
            // space, t, space.
            const std::string ways[] = {"r", "r ", "rnnnn"}; // runs, paused, at the end
            for (const std::string& way : ways)
                for (const char key : {' ', 'r', 't', 's', 'n', 'b'})
                    for (const char next : way + key + ' ')
                        watcher.Press(static_cast<std::uint32_t>(next)); // so X11 calls letters, too
            watcher.Press(XK_KP_Add);
            watcher.Press(XK_KP_Subtract);
            watcher.CloseWindow();
        });
    // An exception that got past join() would destroy a running std::thread, which ends the whole
    // process; hence it is caught here.
    EXPECT_NO_THROW(presentation.Show());
    user.join();
    vxRovanFacade::Destroy();
}
