#include <misc/pack/vxCompressedOutputFileStream.h>

#include <misc/pack/vxCompressedFile.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <cstring>
#include <sstream>
#include <zlib.h>

namespace
{

using pack::vxCompressedOutputFileStream;
using Method = vxCompressedOutputFileStream::Method;

class CompressedOutputFileStream : public testing::Test
{
protected:
    /// What the file holds after "head", with the content written in two pieces behind that.
    std::string Write(Method method)
    {
        std::FILE* const file = std::fopen(m_path.c_str(), "wb+");
        std::fputs("head", file);
        vxCompressedOutputFileStream stream(file, method, true);
        stream.Write("cont", 4);
        stream.Write("ent", 3);
        stream.Close();
        const std::string bytes = tests::ReadBytes(m_path);
        EXPECT_EQ(bytes.substr(0, 4), "head");
        return bytes.substr(4);
    }

    const tests::TemporaryFolder m_folder;
    const std::string m_path = m_folder.Path() / "log";
};

TEST_F(CompressedOutputFileStream, WritesWhatCompressedFilesHold)
{
    tests::WriteBytes(m_path, Write(Method::Bzip2));
    pack::vxCompressedFile file(m_path, pack::vxCompressedFile::Mode::Read);
    char content[7];
    std::uint64_t count = sizeof content;
    EXPECT_FALSE(file.Read(content, count));
    EXPECT_EQ(std::string_view(content, count), "content");
}

TEST_F(CompressedOutputFileStream, WritesAnOrdinaryZlibStreamBehindItsLengths)
{
    const std::string bytes = Write(Method::Zlib);
    ASSERT_EQ(bytes.substr(0, 4), "ZLIB");
    std::uint32_t lengths[2];
    std::memcpy(lengths, bytes.data() + 4, sizeof lengths);
    EXPECT_THAT(lengths, testing::ElementsAre(bytes.size() - 12, 7));
    char content[7];
    uLongf size = sizeof content;
    const auto* const packed = reinterpret_cast<const Bytef*>(bytes.data() + 12);
    EXPECT_EQ(uncompress(reinterpret_cast<Bytef*>(content), &size, packed, bytes.size() - 12), Z_OK);
    EXPECT_EQ(std::string_view(content, size), "content");
}

TEST_F(CompressedOutputFileStream, FinishesOneStreamBeforeTheNext)
{
    std::ostringstream first;
    std::ostringstream second;
    {
        vxCompressedOutputFileStream stream(std::fopen(m_path.c_str(), "wb+"), Method::Zlib, true);
        stream.Open(misc::Borrow<std::ostream>(&first), Method::Zlib);
        EXPECT_EQ(tests::ReadBytes(m_path).substr(0, 4), "ZLIB");
        EXPECT_EQ(first.str(), "");
        stream.Open(misc::Borrow<std::ostream>(&second), Method::Bzip2);
        EXPECT_EQ(first.str().substr(0, 4), "ZLIB");
        EXPECT_THAT([&] { stream.Open(misc::Borrow<std::ostream>(&first), Method{3}); },
                    tests::Raises(0,
                                  u"pack::vxCompressedOutputFileStream::Open Unknown pack method. Please revisit "
                                  u"code."));
    }
    EXPECT_EQ(second.str().substr(8, 4), "BZh9");
}

} // namespace
