/*
 * Checks streams laid over C files, and functions that give C++ streams the manner of stdio. The
 * fixture opens one file for reading and writing, and a test hands it to the stream under test;
 * what goes through the FILE and through the stream then meets in the same place.
 */
#include <misc/files/filestreams.h>
#include <misc/files/stdiostreams.h>
#include <misc/files/vxStdCOStream.h>

#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <sstream>

namespace
{

class vxStdCOStreamTest : public testing::Test
{
protected:
    const tests::TemporaryFolder folder;
    const std::filesystem::path path = folder.Path() / "file";
    std::FILE* file = misc::OpenFile(path.string(), "w+b");
};

TEST_F(vxStdCOStreamTest, SharesTheFile)
{
    {
        misc::vxStdCOStream stream(file, false);
        stream << "abc" << 42;
        EXPECT_TRUE(stream.good());
        EXPECT_EQ(stream.tellp(), 5);
        // Steps back onto the 2 of abc42 and overwrites it, which leaves abc4!. The single put
        // after it fails and makes the stream bad.
        stream.seekp(-1, std::ios_base::end).write("!", 1);
        EXPECT_TRUE(stream.good());
        EXPECT_TRUE(stream.put('x').bad());
    }
    EXPECT_EQ(std::fputs("?", file), 1) << "still open";
    misc::vxStdCOStream(file, true).flush();
    EXPECT_EQ(tests::ReadBytes(path), "abc4!?");
}

TEST_F(vxStdCOStreamTest, ReadsFromTheFile)
{
    std::fputs("abc", file);
    // C asks for a reposition between writing to a file and reading from it.
    std::fseek(file, 0, SEEK_SET);
    misc::vxStdCIStream::MemoryBuffer buffer(file, true);
    std::istream stream(&buffer);
    EXPECT_EQ(stream.peek(), 'a');
    EXPECT_EQ(std::ftell(file), 0);
    EXPECT_EQ(stream.get(), 'a');
    EXPECT_EQ(stream.putback('x').get(), 'x');
    char rest[5] = {};
    EXPECT_EQ(stream.read(rest, 4).gcount(), 2);
    EXPECT_STREQ(rest, "bc");
    EXPECT_EQ(buffer.sgetc(), EOF);
    EXPECT_EQ(buffer.pubseekoff(0, static_cast<std::ios_base::seekdir>(7)), -1);
}

TEST(stdiostreams, ActLikeTheFunctionsForFiles)
{
    std::stringstream stream;
    EXPECT_EQ(misc::StreamWrite("abcd", 2, 2, stream), 2U);
    EXPECT_EQ(misc::StreamSeek(stream, 1, 0), 0);
    // An unknown origin counts as success and moves nothing: the position stays 1.
    EXPECT_EQ(misc::StreamSeek(stream, 0, 7), 0);
    EXPECT_EQ(misc::StreamTell(stream), 1);
    EXPECT_EQ(misc::StreamSeek(stream, -9, 1), 1);
    EXPECT_EQ(misc::StreamError(stream), 0) << "failed, not bad";
    // The failed seek would otherwise block the calls below.
    stream.clear();

    // Seeking moved the write position alone, so reading still starts at the a.
    EXPECT_EQ(misc::StreamGetChar(stream), 'a');
    EXPECT_EQ(misc::StreamUngetChar('a', stream), 'a');
    char bytes[9] = {};
    // Whole elements are counted, as fread does: four bytes make one element of three, though the
    // fourth byte is stored too.
    EXPECT_EQ(misc::StreamRead(bytes, 3, 2, stream), 1U);
    EXPECT_STREQ(bytes, "abcd");
    EXPECT_EQ(misc::StreamGetChar(stream), EOF);
    EXPECT_EQ(misc::StreamUngetChar('x', stream), EOF);

    std::ofstream closed;
    EXPECT_EQ(misc::StreamWrite("a", 1, 1, closed), 0U);
    EXPECT_EQ(misc::StreamFlush(closed), EOF);
    EXPECT_EQ(misc::StreamError(closed), 1);
}

} // namespace
