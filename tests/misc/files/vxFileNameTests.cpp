/*
 * Checks how a path is taken apart into folder, name and extension, changed part by part and
 * joined again. The folder is kept with its closing backslash and the extension without its dot.
 * Slashes become backslashes in each part that is set, and a flag given at construction decides
 * whether letters are lowered as well.
 */
#include <misc/files/vxFileName.h>

#include <gtest/gtest.h>

namespace
{

using misc::vxFileName;
using misc::vxstring;

void ExpectParts(const vxFileName& file, const char16_t* folder, const char16_t* name, const char16_t* extension)
{
    EXPECT_EQ(file.GetFolder(), folder) << file.GetFullPath().ToAscii();
    EXPECT_EQ(file.GetName(), name) << file.GetFullPath().ToAscii();
    EXPECT_EQ(file.GetExtension(), extension) << file.GetFullPath().ToAscii();
}

TEST(vxFileName, SplitsAPath)
{
    // The last dot behind the last separator starts the extension: archive.tar.gz gives gz, while
    // the dot of my.dir counts for nothing. A lone C: gets a backslash, but an empty path stays
    // empty.
    const struct
    {
        const char16_t* path;
        bool lowerCase;
        const char16_t* folder;
        const char16_t* name;
        const char16_t* extension;
    } cases[] = {
        {u"C:\\dir\\file.txt", false, u"C:\\dir\\", u"file", u"txt"},
        {u"c:/Dir/Sub/FilÉ.TXT", true, u"c:\\dir\\sub\\", u"filé", u"txt"},
        {u"archive.tar.gz", false, u"", u"archive.tar", u"gz"},
        {u"C:\\my.dir\\readme", false, u"C:\\my.dir\\", u"readme", u""},
        {u"my.dir/readme", false, u"my.dir\\", u"readme", u""},
        {u"C:", false, u"C:\\", u"", u""},
        {u"C:\\dir\\", false, u"C:\\dir\\", u"", u""},
        {u"dir/", false, u"dir\\", u"", u""},
        {u"/stock.stl", false, u"\\", u"stock", u"stl"},
        {u"\\", false, u"\\", u"", u""},
        {u"", false, u"", u"", u""},
    };
    for (const auto& each : cases)
        ExpectParts(vxFileName(each.path, each.lowerCase), each.folder, each.name, each.extension);
}

TEST(vxFileName, JoinsItsParts)
{
    const vxFileName file(u"/dir/file.txt", false);
    EXPECT_EQ(file.GetFullPath(), u"\\dir\\file.txt");
    EXPECT_EQ(file.GetFullName(), file.GetFullPath());
    EXPECT_EQ(file.GetFileName(), u"file.txt");
    EXPECT_EQ(vxFileName(u"readme", false).GetFileName(), u"readme");
    EXPECT_EQ(vxFileName().GetFullPath(), u"");
}

TEST(vxFileName, NormalizesEachPartThatIsSet)
{
    vxFileName file(u"a.txt", true);
    // Assigning a text replaces all three parts but not the flag, so the path is lowered and the
    // old txt is gone.
    file = u"C:\\X\\Y";
    ExpectParts(file, u"c:\\x\\", u"y", u"");
    file.SetFolder(u"New/Folder");
    file.SetFileName(u"A.B.C");
    ExpectParts(file, u"new\\folder\\", u"a.b", u"c");
    file.SetFileName(u"ReadMe");
    ExpectParts(file, u"new\\folder\\", u"readme", u"");
    file.SetExtension(u".TXT");
    file.SetName(u"N");
    // A slash appended to the name is turned round but splits nothing: n_1\2 stays the name.
    file.AppendToName(u"_1/2");
    file.AppendToExtension(u"2");
    ExpectParts(file, u"new\\folder\\", u"n_1\\2", u"txt2");
    // One leading dot is taken off, no more.
    file.SetExtension(u"..x");
    EXPECT_EQ(file.GetExtension(), u".x");
}

TEST(vxFileName, PutsFoldersBeforeAndBehind)
{
    vxFileName file(u"C:\\dir\\f", false);
    // A single separator ends up between the folders, whether the added one brings its own in
    // front or not.
    for (const char16_t* folder : {u"\\sub", u"/sub", u"sub\\"})
    {
        file.SetFolder(u"C:\\dir");
        file.AppendFolder(folder);
        EXPECT_EQ(file.GetFolder(), u"C:\\dir\\sub\\");
    }
    file.SetFolder(u"\\sub");
    file.PrependFolder(u"D:/base");
    EXPECT_EQ(file.GetFullPath(), u"D:\\base\\sub\\f");
}

TEST(vxFileName, MakesItsFolderRelative)
{
    // The base is compared as text, case included, but must end where a folder ends, so C:\di is
    // refused. A base without its closing backslash leaves that one in the result, and an empty
    // base succeeds and changes nothing.
    const struct
    {
        const char16_t* base;
        bool isBelow;
        const char16_t* folder;
    } cases[] = {
        {u"C:\\dir\\", true, u"sub\\"},
        {u"C:/dir", true, u"\\sub\\"},
        {u"", true, u"C:\\dir\\sub\\"},
        {u"C:\\di", false, u"C:\\dir\\sub\\"},
        {u"c:\\dir", false, u"C:\\dir\\sub\\"},
    };
    for (const auto& each : cases)
    {
        vxFileName file(u"C:\\dir\\sub\\", false);
        EXPECT_EQ(file.MakeFolderRelative(each.base), each.isBelow);
        EXPECT_EQ(file.GetFolder(), each.folder);
    }
}

TEST(vxFileName, ComparesPartsAndFlag)
{
    EXPECT_EQ(vxFileName(u"a/b.c", false), vxFileName(u"a\\b.c", false));
    EXPECT_NE(vxFileName(u"a\\b.c", false), vxFileName(u"a\\B.c", false));
    EXPECT_NE(vxFileName(u"a\\b.c", false), vxFileName(u"a\\b.c", true));
}

} // namespace
