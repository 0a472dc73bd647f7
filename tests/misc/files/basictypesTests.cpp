#include <misc/core/codes.h>
#include <misc/files/vxBIBasicTypes.h>
#include <misc/files/vxBOBasicTypes.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <functional>
#include <limits>
#include <sstream>

using namespace std::string_literals;
using misc::BinaryFormat;
using misc::vxBIBasicTypes;
using misc::vxBOBasicTypes;
using misc::vxstring;
using tests::Raises;

namespace
{

constexpr BinaryFormat Old{.narrow = false, .wideStrings = false, .longSizes = false};

std::string Write(const std::function<void(vxBOBasicTypes&)>& write, bool narrow = false)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    vxBOBasicTypes writer(stream, narrow);
    write(writer);
    return bytes.str();
}

void Read(const std::string& bytes, BinaryFormat format, const std::function<void(vxBIBasicTypes&)>& read)
{
    std::istringstream source(bytes);
    misc::vxStdInputStream stream(&source);
    vxBIBasicTypes reader(stream, format);
    read(reader);
}

template <class T>
T Read(const std::string& bytes, BinaryFormat format = {})
{
    T value{};
    Read(bytes, format, [&](vxBIBasicTypes& reader) { reader >> value; });
    return value;
}

enum class Colour : unsigned char
{
    Red = 7
};

TEST(vxBOBasicTypes, WritesTheStatedBytes)
{
    struct Case
    {
        const char* what;
        std::function<void(vxBOBasicTypes&)> write;
        std::string bytes;
        std::string narrow;
    };
    const auto writing = [](auto value) { return [value](vxBOBasicTypes& writer) { writer << value; }; };
    const Case cases[] = {
        {"bool", writing(true), "\1", "\1"},
        {"character", writing('a'), "a", "a"},
        {"short", writing(std::int16_t{-2}), "\xFE\xFF", "\xFE\xFF"},
        {"int", writing(-1), "\xFF\xFF\xFF\xFF", "\xFF\xFF"},
        {"unsigned int", writing(0x12345678u), "\x78\x56\x34\x12", "\x78\x56"},
        {"enumeration", writing(Colour::Red), "\7\0\0\0"s, "\7\0"s},
        {"float", writing(1.0F), "\0\0\x80\x3F"s, "\0\0\x80\x3F"s},
        {"double", writing(1.0), "\0\0\0\0\0\0\xF0\x3F"s, "\0\0\x80\x3F"s},
        {"size", writing(std::size_t{1} << 32), "\0\0\0\0\1\0\0\0"s, "\0\0\0\0\1\0\0\0"s},
        {"empty text", writing(vxstring()), "\0\0\0\0\0\0\0\0"s, "\0\0\0\0\0\0\0\0"s},
        {"text", writing(vxstring(u"a\xD800")), "\2\0\0\0\0\0\0\0a\0\0\xD8"s, "\2\0\0\0\0\0\0\0a\0\0\xD8"s},
    };
    for (const Case& each : cases)
    {
        SCOPED_TRACE(each.what);
        EXPECT_EQ(Write(each.write), each.bytes);
        EXPECT_EQ(Write(each.write, true), each.narrow);
    }
}

TEST(vxBIBasicTypes, ReadsNarrowValues)
{
    constexpr BinaryFormat Narrow{.narrow = true, .wideStrings = true, .longSizes = false};
    EXPECT_EQ(Read<int>("\xFF\xFF", Narrow), -1);
    EXPECT_EQ(Read<unsigned int>("\xFF\xFF", Narrow), 65535U);
    EXPECT_EQ(Read<vxstring>("\1\0a\0"s, Narrow), u"a");

    const auto throughFloat = [&](double value)
    { return Read<double>(Write([=](vxBOBasicTypes& writer) { writer << value; }, true), Narrow); };
    EXPECT_EQ(throughFloat(0.1), 0.1);
    EXPECT_EQ(throughFloat(1.23456789), 1.234568);
    EXPECT_EQ(throughFloat(-1.23456789), -1.234568);
    EXPECT_EQ(throughFloat(std::numeric_limits<double>::infinity()), std::numeric_limits<double>::infinity());
}

TEST(vxBIBasicTypes, ReadsOldSizesAndStrings)
{
    Read("\2\0\0\0\xE4z\1\0\0\0\2\0\0\0\0\0\0\0"s,
         Old,
         [](vxBIBasicTypes& reader)
         {
             vxstring text;
             reader >> text;
             EXPECT_EQ(text, u"\u00E4z");
             EXPECT_EQ(reader.ReadSize(), 1U);
             EXPECT_EQ(reader.ReadInt64(), 2);
         });
    EXPECT_EQ(Read<std::u16string>("\1\0\0\0\xAC\x20"s, Old), u"\u20AC") << "wide in every file";
    EXPECT_TRUE(Read<bool>("\2")) << "any other byte than 0";
}

TEST(vxBIBasicTypes, ReadsEveryUnitBack)
{
    std::u16string units;
    for (char32_t unit = 0; unit <= 0xFFFF; ++unit)
        units += static_cast<char16_t>(unit);
    const vxstring text(units);
    EXPECT_TRUE(Read<vxstring>(Write([&](vxBOBasicTypes& writer) { writer << text; })) == text);
}

TEST(vxBIBasicTypes, ReportsWhereTheBytesEnd)
{
    const std::string bytes = Write([](vxBOBasicTypes& writer) { writer << 1 << vxstring(u"ab") << true << 2.5; });
    const auto readAll = [](vxBIBasicTypes& reader)
    {
        int number = 0;
        vxstring text;
        bool flag = false;
        double real = 0;
        reader >> number >> text >> flag >> real;
    };
    const std::vector<std::size_t> betweenValues = {0, 4, 12, 14, 16, 17};
    for (std::size_t length = 0; length < bytes.size(); ++length)
    {
        const bool isBetween = std::ranges::count(betweenValues, length) != 0;
        EXPECT_THAT([&] { Read(bytes.substr(0, length), {}, readAll); },
                    Raises(isBetween ? misc::codes::UnexpectedEndOfInput : misc::codes::UnexpectedEndOfLog))
            << length;
    }
    EXPECT_NO_THROW(Read(bytes, {}, readAll));
}

TEST(vxBOBasicTypes, WritesIntoAHostsStream)
{
    struct HostStream : misc::vxBinOutputStream
    {
        void Write(const char* buffer, std::size_t& count) override { bytes.append(buffer, count); }
        std::string bytes;
    };
    HostStream stream;
    vxBOBasicTypes(stream) << 1 << true;
    EXPECT_EQ(stream.bytes, "\1\0\0\0\1"s);
}

TEST(vxBIBasicTypes, ReadsFromAHostsStream)
{
    struct HostStream : misc::vxBinInputStream
    {
        void Read(char* buffer, std::size_t& count) override
        {
            count = bytes.copy(buffer, count);
            bytes.erase(0, count);
            if (count == 0)
                count = static_cast<std::size_t>(-1); // what the system says of an error
        }
        std::string bytes = "\1\0\0\0\0\0\0\0a\0\2\0\0\0\0\0\0\0"s;
    };
    HostStream stream;
    vxBIBasicTypes reader(stream, false, true, true);
    vxstring text;
    reader >> text;
    EXPECT_EQ(text, u"a");
    EXPECT_THAT([&] { reader >> text; }, Raises(misc::codes::UnexpectedEndOfLog));
    EXPECT_EQ(text, u"");
    EXPECT_THAT([&] { (void)reader.ReadInt64(); }, Raises(misc::codes::UnexpectedEndOfLog));
}

TEST(vxBIBasicTypes, GivesWhatArrivedOfADamagedText)
{
    for (const std::string& length : {"\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF"s, "\0\0\0\0\x40\0\0\0"s})
    {
        vxstring text;
        const auto read = [&](vxBIBasicTypes& reader) { reader >> text; };
        EXPECT_THAT([&] { Read(length + "a\0b\0"s, {}, read); }, Raises(misc::codes::UnexpectedEndOfInput));
        EXPECT_EQ(text, u"ab");
    }
}

} // namespace
