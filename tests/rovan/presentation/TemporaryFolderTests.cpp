/*
 * Checks that a temporary folder goes away with its object, and that a folder left by a killed
 * process is removed by DeleteAbandoned while those still in use or made by others stay. The
 * second test moves the system's temporary folder to one of its own and compares listings of it.
 */
#include <rovan/presentation/TemporaryFolder.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxStdOutputStream.h>

#include <platform/file.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/TemporaryFolder.h>

#include <csignal>
#include <vector>

namespace
{

misc::vxstring WriteFileInto(const TemporaryFolder& folder)
{
    const misc::vxstring file = folder.GetPath() + u"machine.xml";
    misc::vxStdOutputStream stream(file);
    stream.Write("a", 1);
    stream.Close();
    return file;
}

std::vector<misc::vxstring> ListTemporaryFiles()
{
    std::vector<misc::vxstring> names;
    for (const platform::FolderEntry& entry : platform::ListFolder(misc::GetTempFolder(false)))
        names.emplace_back(entry.name);
    return names;
}

TEST(TemporaryFolder, GoesWithItsObject)
{
    misc::vxstring file;
    {
        const TemporaryFolder folder;
        file = WriteFileInto(folder);
        EXPECT_TRUE(misc::FileExists(file));
    }
    EXPECT_FALSE(misc::FileExists(file));
    // One level further up, since the folder around it has to go, too.
    EXPECT_FALSE(misc::IsDirectory(misc::GetParentFolder(misc::GetParentFolder(file))));
}

TEST(TemporaryFolder, IsDeletedWhenItsProcessWasKilled)
{
    const tests::TemporaryFolder system; // for this test alone
    // Set before the first folder is made, so that listing and deleting stay within this test.
    setenv("TMPDIR", system.Path().c_str(), 1);
    const TemporaryFolder living;
    const misc::vxstring file = WriteFileInto(living);
    const misc::vxstring foreign = misc::GetTempFolder(false) + u"other";
    ASSERT_TRUE(misc::CreateFolders(foreign, false));
    const std::vector<misc::vxstring> before = ListTemporaryFiles();

    // SIGKILL ends the child without running destructors, so its folder stays behind.
    const pid_t killed = tests::Fork(
        []
        {
            const TemporaryFolder folder;
            WriteFileInto(folder);
            raise(SIGKILL);
        });
    EXPECT_EQ(tests::WaitFor(killed), -1);
    EXPECT_EQ(ListTemporaryFiles().size(), before.size() + 1);

    TemporaryFolder::DeleteAbandoned();
    // The living folder and the foreign one are both in this list.
    EXPECT_EQ(ListTemporaryFiles(), before);
    EXPECT_TRUE(misc::FileExists(file));
    unsetenv("TMPDIR");
}

} // namespace
