#include <misc/pack/vxCompressedFile.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <bzlib.h>
#include <filesystem>
#include <sstream>

namespace
{

using pack::vxCompressedFile;
using Mode = vxCompressedFile::Mode;

std::string MakeContent(std::size_t size)
{
    std::string content(size, '\0');
    std::uint32_t state = 1;
    for (char& byte : content)
        byte = static_cast<char>((state = state * 1664525 + 1013904223) >> 28);
    return content;
}

std::string Compress(const std::string& content)
{
    std::ostringstream stream;
    vxCompressedFile file(misc::Borrow<std::ostream>(&stream));
    file.Write(content.data(), content.size());
    file.Close();
    return stream.str();
}

std::string ReadAll(vxCompressedFile& file, std::size_t atOnce)
{
    std::string content;
    for (bool isMore = true; isMore;)
    {
        std::string part(atOnce, '\0');
        std::uint64_t count = part.size();
        isMore = file.Read(part.data(), count);
        content.append(part, 0, count);
    }
    return content;
}

class CompressedFile : public testing::Test
{
protected:
    const tests::TemporaryFolder m_folder;
    const misc::vxstring m_path = (m_folder.Path() / "packed").string();
};

TEST_F(CompressedFile, HoldsItsLengthAndAnOrdinaryBzip2Stream)
{
    const std::string content = MakeContent(1'000'000); // more than a block of bzip2's
    {
        vxCompressedFile file(m_path, Mode::Write);
        file.Write(content.data(), 10);
        file.Write(content.data() + 10, content.size() - 10);
        EXPECT_EQ(file.GetLength(), content.size());
    }
    std::string bytes = tests::ReadBytes(m_path.ToAscii());
    EXPECT_EQ(bytes.substr(0, 12), std::string("\x40\x42\x0F\0\0\0\0\0BZh9", 12));
    std::string unpacked(content.size(), '\0');
    auto size = static_cast<unsigned int>(unpacked.size());
    ASSERT_EQ(BZ2_bzBuffToBuffDecompress(
                  unpacked.data(), &size, bytes.data() + 8, static_cast<unsigned int>(bytes.size() - 8), 0, 0),
              BZ_OK);
    EXPECT_TRUE(unpacked == content);
}

TEST_F(CompressedFile, GivesBackWhatWasWritten)
{
    for (const std::size_t size : {0, 1, 16344, 1'000'000})
    {
        const std::string content = MakeContent(size);
        tests::WriteBytes(m_path.ToAscii(), Compress(content));
        for (const std::size_t atOnce : {7'000, 16344, 1'000'000, 1'000'001})
        {
            SCOPED_TRACE(testing::Message() << size << " bytes, " << atOnce << " at once");
            vxCompressedFile file(m_path, Mode::Read);
            EXPECT_EQ(file.GetLength(), size);
            EXPECT_TRUE(ReadAll(file, atOnce) == content);
        }
    }
}

TEST_F(CompressedFile, TellsTheEndWithTheLastBytes)
{
    tests::WriteBytes(m_path.ToAscii(), Compress("12345"));
    vxCompressedFile file(m_path, Mode::Read);
    char buffer[5];
    std::uint64_t count = 3;
    EXPECT_TRUE(file.Read(buffer, count));
    count = 2;
    EXPECT_FALSE(file.Read(buffer, count));
    EXPECT_EQ(count, 2);
    count = 5;
    EXPECT_FALSE(file.Read(buffer, count));
    EXPECT_EQ(count, 0);
}

TEST_F(CompressedFile, LeavesWhatStandsBeforeIt)
{
    std::ostringstream stream;
    stream << "BZIP2";
    vxCompressedFile file(misc::Borrow<std::ostream>(&stream));
    file.Write("content", 7);
    file.Close();
    EXPECT_EQ(stream.str(), "BZIP2" + Compress("content"));
    EXPECT_EQ(stream.tellp(), 5 + 8);
}

TEST_F(CompressedFile, NoticesDamageWhereverItLies)
{
    const std::string content = "Ein Satz, und noch ein Satz, und noch ein Satz.";
    const std::string sound = Compress(content);
    const auto yieldsNothingWrong = [&](const std::string& bytes)
    {
        tests::WriteBytes(m_path.ToAscii(), bytes);
        try
        {
            vxCompressedFile file(m_path, Mode::Read);
            return ReadAll(file, 10) == content; // a larger size of blocks, or bits behind the end, mean nothing
        }
        catch (const misc::vxException&)
        {
            return true;
        }
    };
    for (std::size_t i = 0; i < sound.size(); ++i)
    {
        for (int bit = 0; bit < 8; ++bit)
        {
            std::string damaged = sound;
            damaged[i] = static_cast<char>(damaged[i] ^ (1 << bit));
            EXPECT_TRUE(yieldsNothingWrong(damaged)) << "bit " << bit << " of byte " << i;
        }
        tests::WriteBytes(m_path.ToAscii(), sound.substr(0, i));
        EXPECT_THROW(
            {
                vxCompressedFile file(m_path, Mode::Read);
                ReadAll(file, 10);
            },
            misc::vxException)
            << "cut after " << i;
    }
}

TEST_F(CompressedFile, TellsWhatIsWrong)
{
    const auto path = [this](const char* name) { return misc::vxstring((m_folder.Path() / name).string()); };
    const misc::vxstring missing = path("missing");
    const misc::vxstring tooLong = path(std::string(5000, 'x').c_str());
    const auto prefix = misc::vxstring(u"pack::vxCompressedFile::");
    tests::WriteBytes(path("short").ToAscii(), "1234567");
    tests::WriteBytes(path("other").ToAscii(), "12345678 this is no bzip2 stream");

    EXPECT_THAT([&] { vxCompressedFile(missing, Mode::Read); },
                tests::Raises(0, prefix + u"OpenFile: File open failed.\nFile: '" + missing + u"' doesn't exist\n"));
    EXPECT_THAT([&] { vxCompressedFile(tooLong, Mode::Write); },
                tests::Raises(0,
                              prefix + u"OpenFile: File open failed.\nFile: '" + tooLong +
                                  u"'\nFile path exceeds the maximum path length allowed by OS"));
    EXPECT_THAT([&] { vxCompressedFile(missing, Mode::Closed); },
                tests::Raises(0, prefix + u"Open: Unsupported open mode!"));
    EXPECT_FALSE(std::filesystem::exists(missing.ToAscii()));
    EXPECT_THAT([&] { vxCompressedFile(path("short"), Mode::Read); },
                tests::Raises(0, prefix + u"Open: Couldn't read from the given handle!"));
    EXPECT_THAT([] { vxCompressedFile{misc::vxAutoPointer<std::ostream>()}; },
                tests::Raises(0, u"Accessing VX_NULL pointer"));

    vxCompressedFile other(path("other"), Mode::Read);
    char buffer[5];
    std::uint64_t count = 5;
    EXPECT_THAT([&] { other.Read(buffer, count); }, tests::Raises(0, u"Unknown file format!"));
    EXPECT_THAT([&] { other.Write(buffer, count); }, tests::Raises(0, u"Sequence error!"));
    other.Close();
    EXPECT_THAT([&] { other.Read(buffer, count); }, tests::Raises(0, u"Parameter error!"));
    EXPECT_THAT([&] { other.Open(Mode::Read); }, tests::Raises(0, prefix + u"Open: Input stream not set"));
}

TEST_F(CompressedFile, TellsWhenTheDiskIsFull)
{
    const tests::FullDisk disk(20);
    {
        const vxCompressedFile forgotten(m_path, Mode::Write); // its destructor has nobody to tell
    }
    vxCompressedFile file(m_path, Mode::Write);
    file.Write("content", 7);
    EXPECT_THAT([&] { file.Close(); }, tests::Raises(0, u"pack::vxCompressedFile::Close: Unknown exception"));
    EXPECT_NO_THROW(file.Close());
}

} // namespace
