#include <misc/files/filesystem.h>

#include <platform/path.h>
#include <platform/process.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>
#include <ctime>

namespace
{

using namespace misc;
namespace fs = std::filesystem;

class filesystemTest : public testing::Test
{
protected:
    [[nodiscard]] vxstring At(const std::string& name) const
    {
        return platform::FromSystemPath((m_path / name).string());
    }

    const tests::TemporaryFolder m_folder;
    const fs::path m_path = m_folder.Path();
};

TEST_F(filesystemTest, TellsFilesFromFolders)
{
    fs::create_directory(m_path / "folder");
    tests::WriteBytes(m_path / "empty", "");
    tests::WriteBytes(m_path / "large", "");
    fs::resize_file(m_path / "large", 5ull << 30);

    const struct
    {
        const char* name;
        std::int64_t size;
        bool isFolder;
    } cases[] = {{"empty", 0, false}, {"Large", 5ll << 30, false}, {"folder", -1, true}, {"missing", -1, false}};
    for (const auto& each : cases)
    {
        EXPECT_EQ(GetFileSize(At(each.name)), each.size) << each.name;
        EXPECT_EQ(FileExists(At(each.name)), each.size >= 0) << each.name;
        EXPECT_EQ(IsDirectory(At(each.name)), each.isFolder) << each.name;
    }
    EXPECT_FALSE(IsDirectory(u""));
    EXPECT_EQ(GetFileLength(At("large")), 5ull << 30);
    EXPECT_EQ(GetFileLength(At("missing")), 0u);
}

TEST_F(filesystemTest, TriesWhetherFilesCanBeReadAndWritten)
{
    tests::WriteBytes(m_path / "text", "abc");
    tests::WriteBytes(m_path / "utf8",
                      "\xEF\xBB\xBF"
                      "abc");
    fs::create_directory(m_path / "folder");

    const struct
    {
        const char* name;
        bool isReadable;
        bool isWritable;
    } cases[] = {{"text", true, true}, {"utf8", false, true}, {"folder", false, false}, {"missing", false, false}};
    for (const auto& each : cases)
    {
        EXPECT_EQ(IsFileReadable(At(each.name)), each.isReadable) << each.name;
        EXPECT_EQ(IsFileWritable(At(each.name)), each.isWritable) << each.name;
    }
    EXPECT_EQ(tests::ReadBytes(m_path / "text"), "abc");
    EXPECT_FALSE(fs::exists(m_path / "missing"));

    fs::permissions(m_path, fs::perms(0755));
    fs::permissions(m_path / "text", fs::perms(0444));
    EXPECT_EQ(tests::ErrorOfOrdinaryUser([&] { EXPECT_FALSE(IsFileWritable(At("text"))); }), 0);
}

TEST_F(filesystemTest, CopiesAndDeletes)
{
    tests::WriteBytes(m_path / "a", "a");
    EXPECT_TRUE(CopyFile(At("a"), At("b"), true));
    EXPECT_FALSE(CopyFile(At("a"), At("b"), true));
    EXPECT_TRUE(CopyFile(At("a"), At("b"), false));
    EXPECT_FALSE(CopyFile(At("missing"), At("c"), false));
    EXPECT_EQ(tests::ReadBytes(m_path / "b"), "a");

    EXPECT_TRUE(DeleteFile(At("b")));
    EXPECT_FALSE(DeleteFile(At("b")));
    EXPECT_FALSE(DeleteFile(At("")));
}

TEST_F(filesystemTest, TellsTimes)
{
    tests::WriteBytes(m_path / "file", "");
    const std::int64_t now = std::time(nullptr);
    EXPECT_NEAR(static_cast<double>(GetFileModificationTime(At("file"))), static_cast<double>(now), 2);
    EXPECT_NEAR(static_cast<double>(GetFileCreationTime(At("file"))), static_cast<double>(now), 2);
    EXPECT_EQ(GetFileCreationTime(At("missing")), 0);
    EXPECT_THAT([&] { (void)GetFileModificationTime(At("missing")); }, tests::Raises(0, u"No such file or directory"));
}

TEST_F(filesystemTest, CreatesEveryMissingFolder)
{
    fs::create_directory(m_path / "A");
    tests::WriteBytes(m_path / "file", "");
    EXPECT_TRUE(CreateFolders(At("a/B/c/"), false));
    EXPECT_TRUE(fs::is_directory(m_path / "A/B/c"));
    EXPECT_TRUE(CreateFolders(At("A/b/C/D"), true));
    EXPECT_TRUE(fs::is_directory(m_path / "A/B/c/d"));

    fs::create_directory(m_path / "a");
    EXPECT_TRUE(CreateFolders(At("A/New"), true));
    EXPECT_TRUE(fs::is_directory(m_path / "A/new")) << "not in the other folder";

    EXPECT_FALSE(CreateFolders(At("file"), false));
    EXPECT_FALSE(CreateFolders(At("file/below"), false));
    EXPECT_FALSE(CreateFolders(u"Q:\\a", false));

    const fs::path old = fs::current_path();
    fs::current_path(m_path);
    EXPECT_TRUE(CreateFolders(u"relative\\sub", false));
    fs::current_path(old);
    EXPECT_TRUE(fs::is_directory(m_path / "relative/sub"));
}

TEST(filesystem, TellsPathsApart)
{
    const struct
    {
        const char16_t* path;
        bool isAbsolute;
        const char16_t* parent;
    } cases[] = {
        {u"", false, u""},
        {u"file", false, u"file"},
        {u"dir\\file", false, u"dir"},
        {u"C:file", true, u"C:file"},
        {u"\\dir\\", true, u"\\dir"},
        {u"/home/me/file", true, u"/home/me"},
    };
    for (const auto& each : cases)
    {
        EXPECT_EQ(IsAbsolutePath(each.path), each.isAbsolute) << vxstring(each.path).ToAscii();
        EXPECT_EQ(GetParentFolder(each.path), each.parent);
    }
}

TEST_F(filesystemTest, NamesFilesByTimeAndThread)
{
    fs::create_directory(m_path / "Folder");
    const vxstring path = MakeUniqueFileName(At("Folder"), u"Txt", u"Pre");
    const std::string process = std::to_string(platform::GetProcessIdentifier());
    const std::string thread = std::to_string(platform::GetThreadIdentifier());
    EXPECT_THAT(path.ToAscii(), testing::EndsWith('_' + process + '_' + thread + "_0.Txt"));

    using namespace std::chrono;
    const std::string_view start = "\\folder\\Pre";
    const std::string name = path.ToAscii();
    const std::int64_t milliseconds = std::stoll(name.substr(name.find(start) + start.size()));
    const std::time_t now = std::time(nullptr);
    const seconds sinceStart =
        sys_days(1970y / 1 / 1) - sys_days(1400y / 1 / 1) + seconds(timegm(std::localtime(&now)));
    EXPECT_NEAR(static_cast<double>(milliseconds) / 1000, static_cast<double>(sinceStart.count()), 2);
}

TEST_F(filesystemTest, NeverTakesAFileThatIsThere)
{
    std::set<vxstring> paths;
    for (int count = 0; count < 100; ++count)
        paths.insert(CreateUniqueFile(At(""), u".tmp", u"x"));
    EXPECT_EQ(paths.size(), 100u);
    EXPECT_EQ(std::distance(fs::directory_iterator(m_path), {}), 100);

    EXPECT_FALSE(FileExists(CreateUniqueFile(At("missing"), u"", u"")));
}

TEST_F(filesystemTest, NamesFilesInTheFolderThatWasMeant)
{
    fs::create_directory(m_path / "Out");
    fs::create_directory(m_path / "out");
    (void)CreateUniqueFile(At("Out"), u"", u"");
    EXPECT_FALSE(fs::is_empty(m_path / "Out"));
}

TEST_F(filesystemTest, PutsTemporaryFilesIntoTheUsersOwnFolder)
{
    const vxstring folder = GetTempFolder(true);
    const vxstring path = CreateUniqueTempFile(u"tmp");
    EXPECT_EQ(GetFileSize(path), 0);
    EXPECT_EQ(GetParentFolder(path) + u"\\", folder);
    EXPECT_TRUE(DeleteFile(path));
    EXPECT_FALSE(FileExists(MakeUniqueTempFileName()));

    const pid_t withoutFolder = tests::Fork(
        [&]
        {
            setenv("TMPDIR", (m_path / "missing").c_str(), 1);
            for (const auto& call : {+[] { (void)GetTempFolder(true); }, +[] { (void)CreateUniqueTempFile(u""); }})
                EXPECT_THAT(call, tests::Raises(0, u"Cannot get temp folder"));
        });
    EXPECT_EQ(tests::WaitFor(withoutFolder), 0);
}

} // namespace
