/*
 * Checks the binary form of CLIF commands in both directions: a command goes through the
 * serializer into a string, and Read takes one back and keeps whatever bytes follow it. Exact byte
 * strings pin the layout, the comparator settles whether the command came back unchanged, and
 * short, old, unknown or damaged input shows how the reader fails. The last test saves to a real
 * file and expects a failed save to leave its former content.
 */
#include <rovan/clif/vxCLIFCommandComparator.h>
#include <rovan/clif/vxCLIFCommandsBinaryDeserializer.h>
#include <rovan/clif/vxCLIFCommandsBinarySerializer.h>

#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <tests/support/CLIFCommands.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <sstream>

namespace
{

using namespace std::string_literals;
using misc::vxstring;
using Command = misc::vxAutoPointer<vxCLIFCommand>;
using Direction = vxCLIFChuckJawsClampDirectionCommand;
using RTCP = vxCLIFRTCPCommand;

constexpr std::uint32_t CurrentVersion = 2003;

std::string Write(const vxCLIFCommand& command)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    vxCLIFCommandsBinarySerializer(stream).Write(command);
    // What the stream may still hold has to reach bytes before they are copied out.
    stream.Flush();
    return bytes.str();
}

struct Read
{
    // An error of the deserializer leaves the constructor, which the tests of bad input count on;
    // only the read of the remaining bytes is guarded. The size of the whole input is room enough
    // for these, and count comes back as the number really read.
    Read(const std::string& bytes, std::uint32_t version = CurrentVersion, misc::BinaryFormat format = {})
    {
        std::istringstream source(bytes);
        misc::vxStdInputStream stream(&source);
        command = vxCLIFCommandsBinaryDeserializer(stream, version, format).Read();
        rest.resize(bytes.size());
        std::size_t count = rest.size();
        try
        {
            stream.Read(rest.data(), count);
        }
        catch (const misc::vxException&)
        {
            count = 0; // nothing is left
        }
        rest.resize(count);
    }

    Command command;
    std::string rest;
};

TEST(BinaryCLIFCommands, AreWrittenByteByByte)
{
    const struct
    {
        Command command;
        std::string bytes;
    } cases[] = {
        {misc::MakeAutoPointer<RTCP>(RTCP::Mode::Invalid, true), "\x11\0\0\0\2\0\0\0\1"s},
        {misc::MakeAutoPointer<vxCLIFCloneCommand>(u"A", u"B"),
         "\x12\0\0\0"
         "\1\0\0\0\0\0\0\0A\0"
         "\1\0\0\0\0\0\0\0B\0"s},
        {misc::MakeAutoPointer<Direction>(u"\u20AC", Direction::ClampDirection::Inwards),
         "\x13\0\0\0"
         "\1\0\0\0\0\0\0\0\xAC\x20"
         "\1\0\0\0"s},
        {misc::MakeAutoPointer<vxCLIFCloneCommand>(u"", u""), "\x12\0\0\0"s + std::string(16, '\0')},
    };
    for (const auto& [command, bytes] : cases)
    {
        EXPECT_EQ(Write(*command), bytes);
        const Read read(bytes + "next");
        EXPECT_TRUE(vxCLIFCommandComparator::Compare(read.command, command));
        EXPECT_EQ(read.rest, "next");

        // Wherever the file ends, the error is that of the reader.
        for (std::size_t length = 0; length < bytes.size(); ++length)
            EXPECT_THAT([&] { Read{bytes.substr(0, length)}; },
                        testing::Throws<misc::vxException>(
                            testing::Property(&misc::vxException::GetErrorCode, testing::AnyOf(2018, 10012))))
                << length;
    }
}

TEST(BinaryCLIFCommands, AreReadFromOldFiles)
{
    // For version 774 the command ends after the mode: the flag comes back false and its byte
    // stays unread. At 775 the same byte is read as true.
    const Read old("\x11\0\0\0\1\0\0\0\1"s, 774);
    EXPECT_TRUE(vxCLIFCommandComparator::Compare(*old.command, RTCP(RTCP::Mode::On, false)));
    EXPECT_EQ(old.rest, "\1");
    const Read next("\x11\0\0\0\1\0\0\0\1"s, 775);
    EXPECT_TRUE(vxCLIFCommandComparator::Compare(*next.command, RTCP(RTCP::Mode::On, true)));

    // Sizes take four bytes here and characters one: 2 and AB, then 1 and C.
    const Read narrow("\x12\0\0\0\2\0\0\0AB\1\0\0\0C"s, 775, {.wideStrings = false, .longSizes = false});
    EXPECT_TRUE(vxCLIFCommandComparator::Compare(*narrow.command, vxCLIFCloneCommand(u"AB", u"C")));
}

TEST(BinaryCLIFCommands, RefuseWhatIsNoneOfThem)
{
    const auto raisesUnsupported = tests::Raises(0, u"Unsupported vxCLIFCommand found in the binary file");
    // 0x10 and 0x14 are the direct neighbours of the tags that can be read, 0x11 to 0x13.
    for (const char tag : {'\0', '\5', '\x10', '\x14', '\xFF'})
        EXPECT_THAT([&] { Read{tag + "\0\0\0more"s}; }, raisesUnsupported) << int{tag};

    // A damaged length claims no memory for a text that never comes.
    EXPECT_THAT([] { Read{"\x12\0\0\0"s + std::string(8, '\xFF') + "A\0"s}; }, tests::Raises(10012));
}

TEST(BinaryCLIFCommands, LeaveTheOldFileWhenOneCannotBeSaved)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "simulation.bin";
    for (const auto& [name, command] : tests::MakeOneOfEachKind())
    {
        if (command->GetKind() >= vxCLIFCommandKind::RTCP)
            continue;
        tests::WriteBytes(file, "old");
        const auto save = [&]
        {
            misc::vxReplacingOutputStream stream(vxstring(file.string()));
            vxCLIFCommandsBinarySerializer serializer(stream);
            // This command can be written, so the stream has already taken output when the next
            // one throws and Commit is skipped.
            serializer.Write(RTCP(RTCP::Mode::On, true));
            serializer.Write(*command);
            stream.Commit();
        };
        EXPECT_THAT(save,
                    tests::Raises(0,
                                  vxstring(u"Binary write of following command is not yet implemented: ") +
                                      vxstring(name) + u" class"));
        EXPECT_EQ(tests::ReadBytes(file), "old") << name;
    }
}

} // namespace
