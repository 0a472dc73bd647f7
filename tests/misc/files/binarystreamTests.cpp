#include <misc/core/vxmiscException.h>
#include <misc/files/filestreams.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <sstream>

using misc::vxstring;

namespace
{

class BinaryFile : public testing::Test
{
protected:
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "bytes";
    const vxstring name = file.string();
    const vxstring missing = (folder.Path() / "missing" / "bytes").string();
};
class vxStdInputStreamTest : public BinaryFile
{
};
class vxStdOutputStreamTest : public BinaryFile
{
};
class vxReplacingOutputStreamTest : public BinaryFile
{
};
class filestreamsTest : public BinaryFile
{
};

TEST_F(vxStdInputStreamTest, ReportsFilesThatCannotBeOpened)
{
    for (const vxstring& path : {missing, vxstring(folder.Path().string())})
    {
        EXPECT_THAT([&] { misc::vxStdInputStream stream(path); },
                    tests::Raises<vxmiscException>(misc::codes::CantLoadFile));

        char byte = 0;
        std::size_t count = 1;
        misc::vxStdInputStream silent(path, std::ios_base::in);
        EXPECT_THAT([&] { silent.Read(&byte, count); },
                    tests::Raises<vxmiscException>(misc::codes::UnexpectedEndOfInput));
        EXPECT_EQ(count, 0U);
    }
}

TEST_F(vxStdInputStreamTest, GivesAllBytesInPiecesOfAnySize)
{
    std::string bytes(300'000, '\0');
    for (std::size_t index = 0; index < bytes.size(); ++index)
        bytes[index] = static_cast<char>(index * index >> 7);
    tests::WriteBytes(file, bytes);

    for (const std::size_t size : {1UL, 7UL, 65'536UL, 100'000UL, 400'000UL})
    {
        misc::vxStdInputStream stream(name);
        EXPECT_EQ(stream.GetLength(), bytes.size());
        std::string read;
        std::string piece(size, '\0');
        std::size_t count = size;
        while (read.size() < bytes.size())
        {
            stream.Read(piece.data(), count);
            read.append(piece, 0, count);
        }
        EXPECT_TRUE(read == bytes) << size;
        EXPECT_THAT([&] { stream.Read(piece.data(), count); },
                    tests::Raises<vxmiscException>(misc::codes::UnexpectedEndOfInput));
    }
}

TEST_F(vxStdOutputStreamTest, WritesIntoFilesAndStreams)
{
    {
        misc::vxStdOutputStream stream(name);
        stream.Write("a\n\xFF", 3);
        EXPECT_EQ(stream.GetLength(), 3U);
    }
    EXPECT_EQ(tests::ReadBytes(file), "a\n\xFF");

    misc::vxOFStream target(name, std::ios_base::binary);
    {
        misc::vxStdOutputStream stream(&target);
        stream.Write("\r\n", 2);
    }
    target.write("b", 1);
    target.close();
    EXPECT_TRUE(target.good());
    EXPECT_EQ(tests::ReadBytes(file), "\r\nb");

    std::ostringstream text("old", std::ios_base::ate);
    misc::vxStdOutputStream stream(&text);
    EXPECT_EQ(stream.GetLength(), 3U);
    stream.Write("new", 3);
    EXPECT_EQ(text.str(), "oldnew");
}

TEST_F(vxStdOutputStreamTest, ReportsWhatCannotBeWritten)
{
    misc::vxStdOutputStream unopened(missing);
    EXPECT_THAT([&] { unopened.Write("a", 1); }, tests::Raises<vxmiscException>(misc::codes::CantWrite));
    EXPECT_THAT([&] { unopened.Close(); }, tests::Raises<vxmiscException>(misc::codes::CantWrite));

    misc::vxStdOutputStream stream(name);
    const tests::FullDisk disk(2);
    stream.Write("abc", 3);
    EXPECT_THAT([&] { stream.Flush(); }, tests::Raises<vxmiscException>(misc::codes::CantWrite));
    EXPECT_THAT([&] { stream.Close(); }, tests::Raises<vxmiscException>(misc::codes::CantWrite)) << "nor later";

    misc::vxStdOutputStream none(static_cast<misc::vxOFStream*>(nullptr));
    EXPECT_THAT([&] { none.Write("a", 1); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST_F(vxReplacingOutputStreamTest, ReplacesOnlyWithTheWhole)
{
    tests::WriteBytes(file, "old");
    {
        misc::vxReplacingOutputStream stream(name);
        stream.Write("new", 3);
        stream.Flush();
    }
    EXPECT_EQ(tests::ReadBytes(file), "old") << "nobody has committed";
    {
        misc::vxReplacingOutputStream stream(name);
        stream.Write("new", 3);
        stream.Commit();
        EXPECT_THAT([&] { stream.Write("?", 1); }, tests::Raises<vxmiscException>(misc::codes::CantWrite));
    }
    EXPECT_EQ(tests::ReadBytes(file), "new");

    misc::ReplaceTextFile(name, u"\u00E4\n", misc::AsciiEncoding);
    EXPECT_EQ(tests::ReadBytes(file), "\xE4\r\n");
    EXPECT_THAT([&] { misc::ReplaceTextFile(name, u"a\u20AC", misc::AsciiEncoding); },
                tests::Raises<vxmiscException>(misc::codes::CantWrite));
    EXPECT_EQ(tests::ReadBytes(file), "\xE4\r\n");
}

TEST_F(vxReplacingOutputStreamTest, KeepsTheOldFileOnAFullDisk)
{
    tests::WriteBytes(file, "old");
    {
        misc::vxReplacingOutputStream stream(name);
        const std::string block(100'000, 'x');
        {
            const tests::FullDisk disk(70'000);
            EXPECT_THAT([&] { stream.Write(block.data(), block.size()); },
                        testing::Throws<vxmiscException>(testing::AllOf(
                            testing::Property(&vxmiscException::GetErrorCode, 2149U),
                            testing::Property(&vxmiscException::GetHistory,
                                              testing::ElementsAre(testing::Pair(0, name), testing::_)))));
        }
        EXPECT_THAT([&] { stream.Commit(); }, tests::Raises<vxmiscException>(misc::codes::CantWrite))
            << "though the disk has room again";
    }
    EXPECT_EQ(tests::ReadBytes(file), "old");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 1);

    for (const vxstring& path : {missing, vxstring(folder.Path().string())})
        EXPECT_THAT([&] { misc::vxReplacingOutputStream stream(path); },
                    tests::Raises<vxmiscException>(misc::codes::CantWrite));
}

TEST_F(filestreamsTest, OpenFilesButNoFolders)
{
    const vxstring folderName = folder.Path().string();
    for (const vxstring& path : {folderName, vxstring(u"\\dev\\zero")}) // which never ends
    {
        EXPECT_EQ(misc::OpenFile(path, "rb"), nullptr);
        EXPECT_FALSE(misc::MakeInputFileStream(path, std::ios_base::in)->good());
        EXPECT_EQ(misc::GetFileSize(path), -1);
    }
    EXPECT_FALSE(misc::MakeOutputFileStream(folderName, std::ios_base::out)->good());

    struct Commas : std::numpunct<char>
    {
        [[nodiscard]] char do_decimal_point() const override { return ','; }
    };
    const std::locale before = std::locale::global(std::locale(std::locale::classic(), new Commas));
    *misc::MakeOutputFileStream(name, std::ios_base::out) << 1.5;
    std::locale::global(before);
    EXPECT_EQ(tests::ReadBytes(file), "1.5") << "whatever locale the host has set";

    std::FILE* const opened = misc::OpenFile(name, "rb");
    ASSERT_NE(opened, nullptr);
    EXPECT_EQ(std::getc(opened), '1');
    std::fclose(opened);
    EXPECT_EQ(misc::MakeInputFileStream(name, std::ios_base::ate)->tellg(), 3);
}

} // namespace
