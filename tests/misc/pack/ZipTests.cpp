#include <misc/pack/ZipReader.h>
#include <misc/pack/ZipWriter.h>

#include <misc/files/vxStdOutputStream.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>

#include <gmock/gmock.h>

#include <sstream>

namespace
{

using namespace pack;

std::string MakeArchive()
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    ZipWriter writer(stream);
    writer.Add(u"empty", {});
    writer.Add(u"shapes/\u00DCber.txt", "one one one one one one");
    writer.Finish();
    return bytes.str();
}

TEST(Zip, ComesBack)
{
    const std::string archive = MakeArchive();
    const ZipReader reader(archive);
    EXPECT_EQ(reader.Read(u"empty"), "");
    EXPECT_EQ(reader.Read(u"shapes/\u00DCber.txt"), "one one one one one one");
    EXPECT_FALSE(reader.Has(u"other"));
    EXPECT_THAT([&] { static_cast<void>(reader.Read(u"other")); }, tests::Raises(0));
}

TEST(Zip, OfOtherProgramsIsRead)
{
    const std::string archive = tests::ReadBytes(tests::DataFile("misc/pack/data/repacked.zip"));
    const ZipReader reader(archive);
    EXPECT_EQ(reader.Read(u"stored.txt"), "as it is");
    EXPECT_EQ(reader.Read(u"folder/\u00DCber.txt").size(), 4000U);
}

/// Either an error, or the same as before: the time of a file, for example, means nothing here.
TEST(Zip, NeverReadsWrongBytesFromADamagedArchive)
{
    const std::string archive = MakeArchive();
    for (std::size_t place = 0; place < archive.size(); ++place)
    {
        std::string damaged = archive;
        damaged[place] = static_cast<char>(damaged[place] ^ 0x55);
        try
        {
            const ZipReader reader(damaged);
            if (reader.Has(u"shapes/\u00DCber.txt"))
            {
                EXPECT_EQ(reader.Read(u"shapes/\u00DCber.txt"), "one one one one one one") << place;
            }
        }
        catch (const misc::vxException&)
        {
            continue;
        }
    }
    EXPECT_THAT([&] { ZipReader(std::string_view(archive).substr(0, archive.size() - 1)); }, tests::Raises(0));
    EXPECT_THAT([] { ZipReader(""); }, tests::Raises(0));
}

} // namespace
