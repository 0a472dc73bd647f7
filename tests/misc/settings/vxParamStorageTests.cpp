/*
 * Checks how vxWinRegParamStorage writes, reads, lists and deletes parameters, and the exact texts
 * of its exceptions. The fixture gives each test a settings folder of its own, so no test sees
 * what another has stored. Some tests go past the storage and use the platform functions or the
 * file itself, either to check the stored form or to bring about a state that the storage should
 * report. MessageOf joins the kind and text of an exception, so that one comparison covers both.
 */
#include <misc/settings/vxWinRegParamStorage.h>

#include <misc/core/numbertext.h>

#include <platform/path.h>
#include <platform/settings.h>

#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <stdlib.h>

namespace
{

using misc::vxParamStorage;
using misc::vxParamStorageException;
using misc::vxstring;
using misc::vxWinRegParamStorage;

class vxParamStorageTest : public testing::Test
{
public:
    // The variable must be set before a test makes its first storage. The destructor clears it
    // while the folder still exists.
    vxParamStorageTest() { setenv("XDG_CONFIG_HOME", folder.Path().c_str(), 1); }
    ~vxParamStorageTest() override { unsetenv("XDG_CONFIG_HOME"); }

private:
    const tests::TemporaryFolder folder;
};

/// The message of the exception, behind the number of its kind.
template <class Body>
vxstring MessageOf(Body body)
{
    try
    {
        body();
        return u"nothing was raised";
    }
    catch (const vxParamStorageException& exception)
    {
        // The kinds that appear below are 0 for opening, 1 for reading, 2 for writing and 3 for
        // deleting. Exceptions of other types pass through and fail the test.
        return misc::ToString(static_cast<int>(exception.GetKind())) + u" " + exception.GetMessage();
    }
}

std::vector<vxstring> NamesOf(const std::vector<vxParamStorage::Entry>& entries)
{
    std::vector<vxstring> names;
    // Appending the second part makes a comparison fail if it holds any text, so the lists check
    // that as well.
    for (const auto& [name, empty] : entries)
        names.push_back(name + empty);
    return names;
}

TEST_F(vxParamStorageTest, KeepsEveryType)
{
    vxWinRegParamStorage storage(u"VX", u"Test", u"Types");
    storage.WriteBool(u"bool", true);
    storage.WriteFloat(u"float", 0.1f);
    storage.WriteDouble(u"double", 0.1);
    // The lone surrogate is not valid UTF-16, yet it must come back unchanged, as must the line
    // break and the quote.
    storage.WriteString(u"string", u"\u4E2D\xD800\n\"");
    storage.WriteInt(u"int", -2);
    storage.WriteUInt(u"uint", 4294967295);
    // Too large for 32 bits, so a value cut to that size would be noticed.
    storage.WriteInt64(u"int64", -3000000000);
    storage.WriteUInt64(u"uint64", 18446744073709551615u);
    storage.WriteLong(u"long", -5);
    storage.WriteULong(u"ulong", 4294967294);
    storage.WriteShort(u"short", -6);
    storage.WriteUShort(u"ushort", 65535);
    storage.WriteChar(u"char", 'x');
    storage.WriteUChar(u"uchar", 255);

    // Section and parameter names match regardless of case, and a second storage sees what the
    // first one wrote while that is still open.
    const vxWinRegParamStorage other(u"vx", u"test", u"types");
    EXPECT_EQ(other.ReadBool(u"BOOL"), true);
    EXPECT_EQ(other.ReadFloat(u"float"), 0.1f);
    EXPECT_EQ(other.ReadDouble(u"double"), 0.1);
    EXPECT_EQ(other.ReadString(u"string"), u"\u4E2D\xD800\n\"");
    EXPECT_EQ(other.ReadInt(u"int"), -2);
    EXPECT_EQ(other.ReadUInt(u"uint"), 4294967295);
    EXPECT_EQ(other.ReadInt64(u"int64"), -3000000000);
    EXPECT_EQ(other.ReadUInt64(u"uint64"), 18446744073709551615u);
    EXPECT_EQ(other.ReadLong(u"long"), -5);
    EXPECT_EQ(other.ReadULong(u"ulong"), 4294967294);
    EXPECT_EQ(other.ReadShort(u"short"), -6);
    EXPECT_EQ(other.ReadUShort(u"ushort"), 65535);
    EXPECT_EQ(other.ReadChar(u"char"), 'x');
    EXPECT_EQ(other.ReadUChar(u"uchar"), 255);

    // As the bytes that others read, too.
    const auto stored = platform::ReadSettings();
    const auto* const value = stored->FindSection(u"Software\\VX\\Test\\Types")->FindValue(u"float");
    // 0.1f has the bits 0x3DCCCCCD, stored with the lowest byte first.
    EXPECT_TRUE(*value == platform::SettingsValue(std::vector<std::uint8_t>{0xCD, 0xCC, 0xCC, 0x3D}));
}

TEST_F(vxParamStorageTest, NeedsTheTypeThatWasWritten)
{
    vxWinRegParamStorage storage(u"VX", u"Test", u"Types");
    storage.WriteShort(u"Near", 1);
    const vxstring read = u"1 Couldn't read parameter value: (";
    const vxstring mismatch = u"Parameter type/length mismatch:Near [Success].)";
    // Near holds the two bytes of a short. They fit into an int but do not fill it, which is a
    // mismatch; for the single byte of a char they are too many, which gives a different error.
    EXPECT_EQ(MessageOf([&] { storage.ReadInt(u"Near"); }), read + mismatch);
    EXPECT_EQ(MessageOf([&] { storage.ReadChar(u"Near"); }),
              read + u"Couldn't read registry value:Near [Value too large for defined data type].)");
    EXPECT_EQ(MessageOf([&] { storage.ReadFloat(u"Far"); }),
              read + u"Couldn't read registry value:Far [No such file or directory].)");
    // A string read reports Near as not found, although a short of that name exists.
    EXPECT_EQ(MessageOf([&] { storage.ReadString(u"Near"); }),
              read + u"Couldn't read string parameter:Near [No such file or directory].)");
    // With a default, the same failures give the default and raise nothing.
    EXPECT_EQ(storage.ReadInt(u"Near", 7), 7);
    EXPECT_EQ(storage.ReadString(u"Near", u"default"), u"default");

    // Puts plain text in the place of the short without using WriteString, so that ReadBinary
    // meets a value of the wrong type.
    const auto writeText = [](auto& root) { root.OpenSection(u"Software\\VX\\Test\\Types").SetValue(u"Near", u"1"); };
    platform::ChangeSettings(writeText);
    std::unique_ptr<std::uint8_t[]> data;
    EXPECT_EQ(MessageOf([&] { storage.ReadBinary(u"Near", data); }), read + mismatch);

    // A byte other than 0 and 1 still counts as true.
    storage.WriteUChar(u"flag", 2);
    EXPECT_TRUE(storage.ReadBool(u"flag"));
}

TEST_F(vxParamStorageTest, ChecksTheLengthOfStrings)
{
    vxWinRegParamStorage storage(u"VX", u"Test", u"Strings");
    const auto read = [&](const std::u16string& text)
    {
        storage.WriteString(u"s", text);
        return storage.ReadString(u"s");
    };
    EXPECT_EQ(read(u""), u"");
    // The text ends at its first null character: three characters go in and only "a" comes out.
    EXPECT_EQ(read(std::u16string(u"a\0b", 3)), u"a");
    // WriteString keeps the length in a parameter of its own, which is listed like the others.
    // Repeated writes replace both entries instead of adding more.
    EXPECT_EQ(NamesOf(storage.GetParameters()), (std::vector<vxstring>{u"swrps_string_length", u"s"}));

    // None of these is the length of the stored "a". The largest would wrap to 0 if one were added
    // to it in 32 bits.
    for (const unsigned int length : {2u, 4u, 4294967295u})
    {
        storage.WriteUInt(u"swrps_string_length", length);
        EXPECT_EQ(storage.ReadString(u"s", u"default"), u"default");
    }
    // Without its length the text cannot be read, although "s" itself is still there.
    storage.DeleteParameter(u"swrps_string_length");
    EXPECT_EQ(storage.ReadString(u"s", u"default"), u"default");
}

TEST_F(vxParamStorageTest, KeepsBytes)
{
    vxWinRegParamStorage storage(u"VX", u"Test", u"Binary");
    // The zero byte shows that the given size decides, not a terminator.
    storage.WriteBinary(u"b", "\0\xFFz", 3);
    std::unique_ptr<std::uint8_t[]> data;
    ASSERT_EQ(storage.ReadBinary(u"b", data), 3u);
    EXPECT_EQ(std::string(data.get(), data.get() + 3), std::string("\0\xFFz", 3));
    // Null is accepted together with size 0. The empty value still exists and reads as 0 bytes,
    // whereas the missing "c" raises an exception.
    storage.WriteBinary(u"b", nullptr, 0);
    EXPECT_EQ(storage.ReadBinary(u"b", data), 0u);
    EXPECT_EQ(MessageOf([&] { storage.ReadBinary(u"c", data); }),
              u"1 Couldn't read parameter value: (Couldn't read binary parameter:c [No such file or directory].)");
}

TEST_F(vxParamStorageTest, ListsAndDeletesSections)
{
    vxWinRegParamStorage storage(u"VX", u"Test", u"z");
    EXPECT_TRUE(storage.GetSections().empty());
    // Choosing a section also creates it, so "a" and "a\b" exist without any parameter.
    storage.SetSectionName(u"a");
    storage.SetSectionName(u"a\\b");
    // An empty name selects VX\Test itself. Its direct sections are listed as they were made, "z"
    // before "a", and "b" is left out because it lies below "a".
    storage.SetSectionName(u"");
    EXPECT_EQ(NamesOf(storage.GetSections()), (std::vector<vxstring>{u"z", u"a"}));
    storage.DeleteSection(u"Z");
    EXPECT_EQ(NamesOf(storage.GetSections()), (std::vector<vxstring>{u"a"}));

    const vxstring text = u"3 Couldn't delete parameter/section from the parameter storage: (";
    // "a" still contains "b", and a section with others inside is not deleted.
    EXPECT_EQ(MessageOf([&] { storage.DeleteSection(u"a"); }), text + u"Directory not empty)");
    EXPECT_EQ(MessageOf([&] { storage.DeleteSection(u"z"); }), text + u"No such file or directory)");
    EXPECT_EQ(MessageOf([&] { storage.DeleteParameter(u"z"); }), text + u"No such file or directory)");
}

TEST_F(vxParamStorageTest, TellsWhatIsWrongWithTheSettings)
{
    // Made while the settings are still readable, so that the checks below also cover a storage
    // that was opened before the damage.
    vxWinRegParamStorage storage(u"VX", u"Test", u"a");
    const std::string file = platform::ToSystemPath(platform::GetSettingsPath());
    tests::WriteBytes(file, "damaged");
    const vxstring open = u"0 Couldn't open parameter storage: (Couldn't open registry for the key: "
                          u"HKEY_CURRENT_USER\\Software\\VX\\Test\\a [Line 1 of " +
                          vxstring(file) + u" is damaged].)";
    EXPECT_EQ(MessageOf([] { vxWinRegParamStorage(u"VX", u"Test", u"a"); }), open);
    // A write to damaged settings reports the failed opening, kind 0, and not kind 2.
    EXPECT_EQ(MessageOf([&] { storage.WriteInt(u"x", 1); }), open);
    EXPECT_EQ(storage.ReadInt(u"x", 7), 7);
    EXPECT_EQ(storage.ReadString(u"x", u"default"), u"default");
    EXPECT_TRUE(storage.GetSections().empty());
    // The failed write must not replace the file, or its contents would be lost.
    EXPECT_EQ(tests::ReadBytes(file), "damaged");
}

TEST_F(vxParamStorageTest, ReadsDefaultsWhereNothingCanBeStored)
{
    // No folder can be made below /proc. Opening and reading still work as if there were no
    // settings, and only the write reports the failure.
    setenv("XDG_CONFIG_HOME", "/proc/no such folder", 1);
    vxWinRegParamStorage storage(u"VX", u"Test", u"a");
    EXPECT_EQ(storage.ReadInt(u"x", 7), 7);
    EXPECT_TRUE(storage.GetParameters().empty());
    EXPECT_EQ(MessageOf([&] { storage.WriteInt(u"x", 1); }),
              u"2 Couldn't write parameter value: (Couldn't write registry value:x [No such file or directory].)");
}

TEST(vxParamStorageException, KnowsFourKinds)
{
    const vxParamStorageException unknown(static_cast<vxParamStorageException::Kind>(7), u"detail");
    EXPECT_EQ(unknown.GetMessage(), u"Unhandled parameter storage exception: (detail)");
    // The copy has to throw itself with the same kind and detail as the temporary it was made
    // from.
    EXPECT_EQ(MessageOf([] { vxParamStorageException(vxParamStorageException::Write, u"x").GetCopy()->Throw(); }),
              u"2 Couldn't write parameter value: (x)");
}

} // namespace
