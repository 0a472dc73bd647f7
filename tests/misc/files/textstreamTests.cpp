/*
 * Checks the text streams against the exact bytes on disk. WriteBytes and ReadBytes go round the
 * streams, so reading and writing can each be tested alone, and some tests send text through both.
 * The fixture gives a test its own folder and one path in it; Write and ReadAll each open that
 * path afresh, so nothing but the file passes between them. Other tests hold a stream open while
 * the file or the disk changes under it.
 */
#include <misc/core/vxmiscException.h>
#include <misc/files/vxIFStream.h>
#include <misc/files/vxOFStream.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

using namespace std::string_literals;
using misc::vxIFStream;
using misc::vxOFStream;
using misc::vxstring;
using tests::Raises;

namespace
{

class TextFile : public testing::Test
{
protected:
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "text";
    const vxstring name = file.string();

    void Write(const vxstring& text, std::ios_base::openmode mode, int encoding) const
    {
        vxOFStream stream(name, mode, encoding);
        stream << text;
        // Text may wait in the stream until it is closed, so a failed write can show as late as
        // here.
        stream.close();
        EXPECT_TRUE(stream.good());
    }

    std::u16string ReadAll(std::ios_base::openmode mode = std::ios_base::in) const
    {
        vxIFStream stream(name, mode);
        std::u16string text;
        // An empty result ends the loop, a zero character does not.
        while (const auto character = stream.get())
            text += *character;
        EXPECT_TRUE(stream.eof());
        return text;
    }
};

class vxIFStreamTest : public TextFile
{
};
class vxOFStreamTest : public TextFile
{
};

TEST_F(vxIFStreamTest, ReadsWhatFilesHold)
{
    struct Case
    {
        const char* what;
        std::string bytes;
        std::u16string text;
    };
    // In one-byte text a carriage return goes only before a line feed. In UTF-16 it goes whatever
    // follows, though of two in a row one stays: \r A \r \r \n \r becomes A \r \n. The suffix s
    // keeps zeros inside a literal, and "b" stands apart because \x1Ab would be read as one
    // escape.
    const Case cases[] = {
        {"an empty file", "", u""},
        {"line ends", "a\r\nb\nc\r\n", u"a\nb\nc\n"},
        {"a lone carriage return stays", "a\rb\r\r\nc\r", u"a\rb\r\nc\r"},
        {"Ctrl-Z ends the text", "a\r\x1A"s + "b", u"a\r"},
        {"one byte is one character", "\x80\xE4\0\xFF"s, u"\x80\xE4\0\xFF"s},
        {"half a mark is text", "\xFF", u"\xFF"},
        {"half the mark of UTF-8 is text", "\xEF\xBB", u"\xEF\xBB"},
        {"a mark behind a zero is text", "\0\xFF\xFE"s, u"\0\xFF\xFE"s},
        {"UTF-16 of no character", "\xFF\xFE", u""},
        {"UTF-16 line ends",
         "\xFF\xFE"
         "a\0\r\0\n\0b\0\n\0"s,
         u"a\nb\n"},
        {"UTF-16 drops a carriage return", "\xFF\xFE\r\0A\0\r\0\r\0\n\0\r\0"s, u"A\r\n"},
        {"UTF-16 has no end but the file's", "\xFF\xFE\x1A\0\0\0b\0c"s, u"\x1A\0b"s},
    };
    for (const Case& each : cases)
    {
        SCOPED_TRACE(each.what);
        tests::WriteBytes(file, each.bytes);
        EXPECT_EQ(ReadAll(), each.text);
    }
}

// Lines of five bytes shift against a block of, say, 4096: the fourth block ends after 16384
// bytes, which is 4 more than a multiple of 5 and so right behind a carriage return.
TEST_F(vxIFStreamTest, MeetsLineEndsAcrossBlocks)
{
    // A block of the reader may end between the two, whatever its size is.
    std::string bytes;
    std::u16string text;
    for (int line = 0; line < 100'000; ++line)
    {
        bytes += "xyz\r\n";
        text += u"xyz\n";
    }
    tests::WriteBytes(file, bytes);
    EXPECT_TRUE(ReadAll() == text);
    EXPECT_EQ(ReadAll(std::ios_base::in | std::ios_base::binary).size(), bytes.size());

    Write(text, std::ios_base::out, misc::Utf16Encoding);
    EXPECT_TRUE(ReadAll() == text);
}

TEST_F(vxOFStreamTest, WritesWhatFilesShouldHold)
{
    Write(u"\u00E4\n", std::ios_base::out, misc::AsciiEncoding);
    EXPECT_EQ(tests::ReadBytes(file), "\xE4\r\n");
    Write(u"\u00E4", std::ios_base::out | std::ios_base::app, misc::AsciiEncoding);
    EXPECT_EQ(tests::ReadBytes(file), "\xE4\r\n\xE4");
    Write(u"\u20AC\n", std::ios_base::out | std::ios_base::trunc, misc::Utf16Encoding);
    EXPECT_EQ(tests::ReadBytes(file), "\xFF\xFE\xAC\x20\r\0\n\0"s);
    // The mark belongs at the start of a file: appending adds none here, but does below, where the
    // file is gone.
    Write(u"a", std::ios_base::app, misc::Utf16Encoding);
    EXPECT_EQ(tests::ReadBytes(file), "\xFF\xFE\xAC\x20\r\0\n\0a\0"s);
    // The binary flag outweighs the encoding: one byte a character, no mark, no added carriage
    // return, and 26 is let through.
    Write(u"\n\x1A\u00FF", std::ios_base::out | std::ios_base::binary, misc::Utf16Encoding);
    EXPECT_EQ(tests::ReadBytes(file), "\n\x1A\xFF");

    std::filesystem::remove(file);
    Write(u"a", std::ios_base::app, misc::Utf16Encoding);
    EXPECT_EQ(tests::ReadBytes(file),
              "\xFF\xFE"
              "a\0"s);
}

TEST_F(vxOFStreamTest, KeepsEveryUnitInUtf16)
{
    std::u16string text;
    // A char16_t counter would wrap from 0xFFFF to 0 and never leave the loop. The two units left
    // out cannot make the round trip: reading drops a carriage return, and writing fails at 26.
    for (char32_t unit = 0; unit <= 0xFFFF; ++unit)
        if (unit != u'\r' && unit != 26)
            text += static_cast<char16_t>(unit);
    Write(text, std::ios_base::out, misc::Utf16Encoding);
    EXPECT_TRUE(ReadAll() == text);
}

TEST_F(vxOFStreamTest, FailsAtCharactersThatCannotBeWritten)
{
    const std::tuple<int, vxstring> cases[] = {{misc::AsciiEncoding, u"ab\u0100c"}, {misc::Utf16Encoding, u"ab\x1A"}};
    for (const auto& [encoding, text] : cases)
    {
        vxOFStream stream(name, std::ios_base::out, encoding);
        stream << text << u"d";
        EXPECT_TRUE(stream.fail());
        stream.close();
        // What came before the refused character is in the file, but neither the c after it nor
        // the d sent to the failed stream.
        EXPECT_EQ(ReadAll(), u"ab");
    }
}

TEST_F(vxIFStreamTest, GivesLines)
{
    tests::WriteBytes(file, "1234\r\n\r\n1234");
    vxIFStream stream(name, std::ios_base::in);
    vxstring line;
    EXPECT_TRUE(stream.GetLine(line, 4));
    EXPECT_EQ(line, u"1234");
    EXPECT_TRUE(stream.GetLine(line));
    EXPECT_EQ(line, u"");
    EXPECT_TRUE(stream.GetLine(line));
    EXPECT_EQ(line, u"1234");
    // The last line has no line end, so taking it reaches the end and still succeeds; the next
    // call fails.
    EXPECT_TRUE(stream.eof());
    EXPECT_FALSE(stream.GetLine(line));
    EXPECT_TRUE(stream.fail());

    // Units that have the byte of a line feed in them are none.
    Write(u"\u0A0A\u0A00\n\u000B", std::ios_base::out, misc::Utf16Encoding);
    vxIFStream wide(name, std::ios_base::in);
    EXPECT_TRUE(wide.GetLine(line));
    EXPECT_EQ(line, u"\u0A0A\u0A00");

    tests::WriteBytes(file, "1234");
    vxIFStream narrow(name, std::ios_base::in);
    EXPECT_FALSE(narrow.GetLine(line, 3));
    EXPECT_EQ(line, u"123");
    EXPECT_TRUE(narrow.fail());
}

TEST_F(vxIFStreamTest, TellsWhyAFileCannotBeRead)
{
    const auto open = [](const vxstring& path) { return [path] { vxIFStream stream(path, std::ios_base::in); }; };
    const vxstring folderName = folder.Path().string();
    EXPECT_THAT(open(name), Raises(0, u"File: " + name + u" couldn't be opened.No such file or directory"));
    EXPECT_THAT(open(folderName), Raises(0, u"File: " + folderName + u" couldn't be opened.Is a directory"));
    tests::WriteBytes(file, "\xEF\xBB\xBFtext");
    EXPECT_THAT(open(name), Raises(misc::codes::Utf8NotSupported, u"UTF-8 encoding is not supported"));

    // With the binary flag a missing file does not throw; the stream is left failed and closed.
    vxIFStream stream(name + u"x", std::ios_base::in | std::ios_base::binary);
    EXPECT_TRUE(stream.fail());
    EXPECT_FALSE(stream.is_open());
    EXPECT_THAT([&] { stream.open(name, std::ios_base::in); }, Raises(misc::codes::Utf8NotSupported));
    EXPECT_TRUE(stream.fail());
    tests::WriteBytes(file, "text");
    stream.open(name, std::ios_base::in);
    EXPECT_EQ(stream.get(), u't');
}

TEST_F(vxIFStreamTest, TakesAFileThatGrowsButNotOneThatIsCutOff)
{
    const std::string block(1 << 20, 'x');
    tests::WriteBytes(file, block);
    // The file is written once, so the second round starts from the 1,048,581 bytes that the first
    // left and cuts them to 1,048,571.
    for (const auto& [size, isWhole] : {std::pair(block.size() + 5, true), std::pair(block.size() - 5, false)})
    {
        vxIFStream stream(name, std::ios_base::in);
        // One character is taken before the size changes, which is why a whole line is size - 1
        // long below.
        ASSERT_EQ(stream.get(), u'x');
        std::filesystem::resize_file(file, size);
        vxstring line;
        EXPECT_EQ(stream.GetLine(line), isWhole) << "half a line is none";
        EXPECT_EQ(stream.eof(), isWhole);
        EXPECT_EQ(line.size() == size - 1, isWhole);
    }
}

TEST_F(vxOFStreamTest, ShowsWhenNothingCanBeWritten)
{
    vxOFStream inFolder(folder.Path().string(), std::ios_base::out);
    EXPECT_TRUE(inFolder.fail());

    // Writes to /dev/full fail for lack of space, but these few characters stay in the stream's
    // buffer until close, so the stream is still good before that.
    vxOFStream full(u"/dev/full", std::ios_base::out);
    full << u"lost";
    EXPECT_TRUE(full.good());
    full.close();
    EXPECT_TRUE(full.fail());

    vxOFStream stream(name, std::ios_base::out);
    {
        const tests::FullDisk disk(2);
        stream << u"lost";
        EXPECT_TRUE(stream.flush().fail());
    }
    // The failure stays: writing once there is room does not hide that text was lost.
    stream << u"more";
    stream.close();
    EXPECT_TRUE(stream.fail()) << "though the disk has room again";
}

} // namespace
