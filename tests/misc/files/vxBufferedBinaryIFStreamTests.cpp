/*
 * Reads files through the buffered stream in pieces of many sizes and compares the result with
 * what was written. The sizes of file, buffer, page and read vary, so a read may end within a
 * page, span several or ask for more than there is. The other tests cut the file during reading,
 * destroy the stream early or pass arguments that are refused.
 */
#include <misc/core/vxmiscException.h>
#include <misc/files/vxBufferedBinaryIFStream.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

using misc::vxBufferedBinaryIFStream;
using misc::vxstring;

namespace
{

class vxBufferedBinaryIFStreamTest : public testing::Test
{
protected:
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "large";
    const vxstring name = file.string();
};

TEST_F(vxBufferedBinaryIFStreamTest, GivesTheWholeFile)
{
    struct Case
    {
        std::size_t fileSize;
        std::uint64_t bufferSize;
        std::uint64_t pageSize;
        std::size_t readSize;
    };
    const Case cases[] = {{0, 8, 4, 3},
                          {10, 8, 4, 1},
                          {10, 10, 4, 7},
                          {12, 4, 4, 100},
                          {3, 1 << 20, 1000, 3},
                          {100'000, 64, 16, 33},
                          {1000, 1, 1, 5},
                          {300'000, 4096, 1024, 5000}};
    for (const Case& each : cases)
    {
        SCOPED_TRACE(testing::Message() << each.fileSize << " bytes in reads of " << each.readSize);
        std::string bytes(each.fileSize, '\0');
        // The value moves on by 3 or 4 at each step (0, 3, 7, 11) and the pattern repeats after
        // 2048 bytes, so a page of up to 1024 that is lost or doubled shows.
        for (std::size_t index = 0; index < bytes.size(); ++index)
            bytes[index] = static_cast<char>(index * 31 >> 3);
        tests::WriteBytes(file, bytes);

        vxBufferedBinaryIFStream stream(name, each.bufferSize, each.pageSize);
        std::string read;
        std::string piece(each.readSize, '\0');
        std::size_t count = each.readSize;
        // A short read marks the end. When the sizes divide evenly, it takes one more read that
        // gives 0: 10 bytes one at a time need 11 calls.
        while (count == each.readSize)
        {
            count = stream.Read(piece.data(), each.readSize);
            read.append(piece, 0, count);
        }
        EXPECT_TRUE(read == bytes);
        EXPECT_EQ(stream.Read(piece.data(), each.readSize), 0U);
    }
}

TEST_F(vxBufferedBinaryIFStreamTest, ReportsAFileThatShrinks)
{
    tests::WriteBytes(file, std::string(1000, 'x'));
    vxBufferedBinaryIFStream stream(name, 20, 10);
    char bytes[1000];
    ASSERT_EQ(stream.Read(bytes, 10), 10U);
    std::filesystem::resize_file(file, 500);
    // Of the 990 bytes asked for, at most 490 are left in the file. The call after it wants a
    // single byte and raises as well: the stream does not recover.
    EXPECT_THAT([&] { stream.Read(bytes, 990); }, tests::Raises<vxmiscException>(misc::codes::UnexpectedEndOfInput));
    EXPECT_THAT([&] { stream.Read(bytes, 1); }, tests::Raises<vxmiscException>(misc::codes::UnexpectedEndOfInput));
}

TEST_F(vxBufferedBinaryIFStreamTest, CanGoBeforeTheEnd)
{
    tests::WriteBytes(file, std::string(100'000, 'x'));
    char byte = 0;
    // The test passes by getting through: half of the streams are destroyed after one byte, the
    // others before any read.
    for (int round = 0; round < 100; ++round)
    {
        vxBufferedBinaryIFStream stream(name, 30, 10);
        if (round % 2 == 0)
            stream.Read(&byte, 1);
    }
}

TEST_F(vxBufferedBinaryIFStreamTest, ChecksItsArguments)
{
    struct Case
    {
        std::uint64_t bufferSize;
        std::uint64_t pageSize;
        const char16_t* message;
    };
    // The file is never written, yet the first three cases name the argument: arguments are
    // checked before the file, and a buffer size of zero before a page size of zero.
    const Case cases[] = {
        {4, 8, u"Error! Buffer page size cannot be larger than the overall buffer size"},
        {0, 0, u"Error! Buffer size cannot be zero"},
        {8, 0, u"Error! Buffer page size cannot be zero"},
        {8, 4, u"Error! File does not exist or is inaccessible"},
    };
    for (const Case& each : cases)
        EXPECT_THAT([&] { vxBufferedBinaryIFStream stream(name, each.bufferSize, each.pageSize); },
                    tests::Raises(0, each.message));
}

} // namespace
