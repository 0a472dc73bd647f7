/*
 * Takes OpenCustomStream through three states of one library file: absent, which gives null and
 * logs nothing; not a library, which gives null and one log line; and a real library without the
 * wanted function, which raises an exception.
 */
#include <rovan/errors/vxRovanException.h>
#include <rovan/host/customstream.h>
#include <rovan/machine/v2xml/vxIMachineStream.h>

#include <misc/messages/codes.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <cmath>
#include <dlfcn.h>
#include <fstream>

TEST(OpenCustomStream, TakesOnlyALibraryThatGivesAStream)
{
    tests::ApplicationLog log;
    const tests::TemporaryFolder folder;
    const misc::vxstring name(folder.Path().string() + "/");
    const std::filesystem::path library = folder.Path() / "vxCustomStreamService.so";
    EXPECT_EQ(OpenCustomStream(u"mill.xml", name), nullptr);
    EXPECT_TRUE(log.TakeLines().empty());

    std::ofstream(library) << "no library";
    EXPECT_EQ(OpenCustomStream(u"mill.xml", name), nullptr);
    EXPECT_EQ(log.TakeLines().size(), 1U); // the user is told

    Dl_info other; // a library without the function
    // dladdr returns 0 on failure and otherwise gives the path of the shared object that holds the
    // function, so the copy is sure to be a genuine library. The cast picks the double overload.
    ASSERT_NE(dladdr(reinterpret_cast<void*>(static_cast<double (*)(double)>(&std::cbrt)), &other), 0);
    std::filesystem::copy_file(other.dli_fname, library, std::filesystem::copy_options::overwrite_existing);
    try
    {
        static_cast<void>(OpenCustomStream(u"mill.xml", name));
        FAIL();
    }
    catch (const exceptions::vxRovanException& error)
    {
        EXPECT_EQ(error.GetErrorCode(), codes::IncompatibleStreamService);
    }
}
