/*
 * Checks where a machine stream looks for the files that a definition names, and which files it
 * opens as binary STL.
 */
#include <tests/rovan/machine/v2xml/MachineFolder.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using misc::vxstring;

TEST(vxIMachineStream, LooksForTheFilesOfAMachine)
{
    const MachineFolder folder;
    folder.WriteTriangle("machine/here.stl", 1);
    folder.WriteTriangle("elsewhere/here.stl", 1);
    folder.WriteTriangle("elsewhere/there.stl", 1);
    vxIMachineStream stream(folder.GetPath("machine/lathe.mdf"));
    EXPECT_EQ(stream.OpenDefinitionFile()->GetFileName(), folder.GetPath("machine/lathe.xml"));
    EXPECT_FALSE(stream.DefinitionFileExists());

    // The folder of the machine goes first: the full path elsewhere/here.stl becomes
    // machine/here.stl because a file of that name lies there, while elsewhere/there.stl keeps its
    // path. A name found nowhere, such as D:\none.stl, still turns into a path beside the machine.
    const std::pair<vxstring, vxstring> cases[] = {
        {u"here.stl", folder.GetPath("machine/here.stl")},
        {u"parts\\here.stl", folder.GetPath("machine/here.stl")},
        {u"..\\elsewhere\\there.stl", folder.GetPath("machine/../elsewhere/there.stl")},
        {folder.GetPath("elsewhere/here.stl"), folder.GetPath("machine/here.stl")},
        {folder.GetPath("elsewhere/there.stl"), folder.GetPath("elsewhere/there.stl")},
        {u"D:\\none.stl", folder.GetPath("machine/none.stl")},
    };
    for (const auto& [name, path] : cases)
    {
        misc::vxFileName file(name, false);
        stream.ResolveFileName(file);
        EXPECT_EQ(file.GetFullPath(), path) << name.ToAscii();
    }
}

TEST(vxIMachineStream, OpensBinarySTLOnly)
{
    const MachineFolder folder;
    folder.WriteTriangle("binary.stl", 1);
    WriteBytes(folder.GetSystemPath("text.stl"), "solid a\nendsolid\n");
    // Four bytes behind the last triangle must not make the stream take the file for text.
    WriteBytes(folder.GetSystemPath("long.stl"), ReadBytes(folder.GetSystemPath("binary.stl")) + "more");
    vxIMachineStream stream(folder.GetPath());
    EXPECT_TRUE(stream.OpenBinarySTL(folder.GetPath("binary.stl")));
    EXPECT_TRUE(stream.OpenBinarySTL(u"binary")); // beside the machine
    EXPECT_FALSE(stream.OpenBinarySTL(folder.GetPath("text.stl")));
    EXPECT_TRUE(stream.OpenBinarySTL(folder.GetPath("long.stl")));
}

} // namespace
