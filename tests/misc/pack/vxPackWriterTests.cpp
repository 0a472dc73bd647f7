#include <misc/pack/vxPackWriter.h>

#include <misc/pack/PackageReader.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <zlib.h>

namespace
{

using namespace pack;
using Contents = std::vector<std::pair<std::u16string, std::string>>;

template <class Add>
std::string MakePackage(Add add)
{
    std::ostringstream stream;
    vxPackWriter writer(misc::Borrow<std::ostream>(&stream));
    add(writer);
    writer.Close();
    return stream.str();
}

std::string MakeSmallPackage()
{
    return MakePackage(
        [](vxPackWriter& writer)
        {
            writer.AddData(u"\u00DCber.txt", "one one one", 11);
            writer.AddData(u"empty", nullptr, 0);
            writer.AddData(u"empty", "another", 7);
        });
}

Contents ReadPackage(const std::string& bytes)
{
    std::istringstream stream(bytes);
    PackageReader reader(stream);
    Contents contents;
    for (const PackageEntry& entry : reader.GetEntries())
    {
        std::string& content = contents.emplace_back(entry.name, "").second;
        reader.Extract(entry, [&content](std::string_view part) { content += part; });
    }
    return contents;
}

TEST(vxPackWriter, WritesAnEmptyPackageOf20Bytes)
{
    EXPECT_EQ(MakePackage([](vxPackWriter&) {}), std::string("PAKH\0\0\0\0\x0C\0\0\0PAKF\x14\0\0\0", 20));
}

TEST(vxPackWriter, WritesOrdinaryZlibStreamsWithBothChecksums)
{
    const std::string bytes = MakePackage([](vxPackWriter& writer) { writer.AddData(u"a", "content", 7); });
    const std::size_t packedSize = bytes.size() - 12 - 22 - 2 - 8;
    const auto* const packed = reinterpret_cast<const Bytef*>(bytes.data() + 12);
    char content[7];
    uLongf size = sizeof content;
    EXPECT_EQ(uncompress(reinterpret_cast<Bytef*>(content), &size, packed, packedSize), Z_OK);
    EXPECT_EQ(std::string_view(content, size), "content");

    std::uint32_t record[5];
    std::memcpy(record, bytes.data() + 12 + packedSize, sizeof record);
    const auto* const plain = reinterpret_cast<const Bytef*>("content");
    EXPECT_THAT(record, testing::ElementsAre(12, crc32_z(0, packed, packedSize), packedSize, crc32_z(0, plain, 7), 7));
    EXPECT_EQ(bytes.substr(12 + packedSize + 20, 4), std::string("\1\0a\0", 4));
}

TEST(vxPackWriter, KeepsTheFirstOfTwoEntriesWithOneName)
{
    EXPECT_EQ(ReadPackage(MakeSmallPackage()), (Contents{{u"\u00DCber.txt", "one one one"}, {u"empty", ""}}));
}

TEST(vxPackWriter, AddsWholeFiles)
{
    const tests::TemporaryFolder folder;
    const std::string path = folder.Path() / "large";
    std::string content(3'000'000, 'x');
    content[2'500'000] = 'y';
    tests::WriteBytes(path, content);
    const std::string bytes = MakePackage([&](vxPackWriter& writer) { writer.AddFile(u"large", path); });
    EXPECT_TRUE(ReadPackage(bytes) == (Contents{{u"large", content}}));
}

TEST(vxPackWriter, PacksBehindWhatTheStreamHolds)
{
    std::ostringstream stream;
    stream << "program";
    vxPackWriter writer(misc::Borrow<std::ostream>(&stream));
    writer.AddData(u"a", "content", 7);
    writer.Close();
    stream << "end";
    writer.Close();
    const std::string bytes = stream.str();
    ASSERT_TRUE(bytes.starts_with("programPAKH") && bytes.ends_with("end"));
    EXPECT_EQ(ReadPackage(bytes.substr(0, bytes.size() - 3)), (Contents{{u"a", "content"}}));
}

TEST(vxPackWriter, RefusesWhatCantBeReadOrStored)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring missing = (folder.Path() / "missing").string();
    const std::string tooLarge = folder.Path() / "too large";
    tests::WriteBytes(tooLarge, "");
    std::filesystem::resize_file(tooLarge, std::uintmax_t{1} << 32); // takes no room on the disk
    const auto prefix = misc::vxstring(u"pack::vxPackWriter::");
    const std::string bytes = MakePackage(
        [&](vxPackWriter& writer)
        {
            EXPECT_THAT([&] { writer.AddFile(u"a", missing); },
                        tests::Raises(0, prefix + u"AddFile: Failed to open file"));
            EXPECT_THAT([&] { writer.AddFile(u"a", tooLarge); },
                        tests::Raises(0, prefix + u"AddFile: Failed to get file size"));
            EXPECT_THAT([&] { writer.AddData(std::u16string(65536, u'a'), "", 0); },
                        tests::Raises(0, prefix + u"Write: Failed to write to file"));
            writer.AddData(u"a", "content", 7);
        });
    EXPECT_EQ(ReadPackage(bytes), (Contents{{u"a", "content"}})) << "what failed leaves no trace";
}

TEST(vxPackWriter, TellsWhenTheDiskIsFull)
{
    const tests::TemporaryFolder folder;
    const auto open = [&] { return misc::MakeAutoPointer<std::ofstream>(folder.Path() / "package"); };
    const tests::FullDisk disk(15);
    {
        const vxPackWriter forgotten(open()); // its destructor has nobody to tell
    }
    vxPackWriter writer(open());
    const misc::vxstring text = u"pack::vxPackWriter::Write: Failed to write to file:\n File too large";
    EXPECT_THAT([&] { writer.Close(); },
                testing::Throws<misc::vxException>(testing::Property(&misc::vxException::GetMessageWithHistory, text)));
}

TEST(PackageReader, NoticesDamageWhereverItLies)
{
    const std::string sound = MakeSmallPackage();
    const std::size_t namesEnd = sound.size() - 8;
    const std::size_t namesStart = namesEnd - 2 * std::size(u"\u00DCber.txtempty") + 2;
    for (std::size_t i = 0; i < sound.size(); ++i)
    {
        EXPECT_THROW((void)ReadPackage(sound.substr(i + 1)), std::runtime_error) << "without its first " << i + 1;
        EXPECT_THROW((void)ReadPackage(sound.substr(0, i)), std::runtime_error) << "cut after " << i;
        if (i >= namesStart && i < namesEnd)
            continue; // they have no checksum
        for (int bit = 0; bit < 8; ++bit)
        {
            std::string damaged = sound;
            damaged[i] = static_cast<char>(damaged[i] ^ (1 << bit));
            EXPECT_THROW((void)ReadPackage(damaged), std::runtime_error) << "bit " << bit << " of byte " << i;
        }
    }
}

} // namespace
