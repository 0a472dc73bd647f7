/*
 * Checks reading and changing INI files, first as bytes in memory and then on disk. IniFile finds
 * values and returns changed bytes, ReadIniValue and WriteIniValue work on a path, and
 * IniFileChange gathers several changes until Commit. The disk tests look for stale reads, lost
 * updates and half-written files, with several threads, forked processes, a killed writer and a
 * full disk.
 */
#include <platform/IniFile.h>

#include <platform/path.h>
#include <platform/text.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <fstream>
#include <thread>
#include <vector>

namespace
{

using namespace platform;

// Puts the mark FF FE before the bytes of the text as they lie in memory, so it gives
// little-endian text on little-endian machines only.
std::string Utf16(std::u16string_view text)
{
    return "\xFF\xFE" + std::string(reinterpret_cast<const char*>(text.data()), 2 * text.size());
}

// Swaps the two bytes of each unit, the mark included: FF FE becomes FE FF. The length must be
// even, or the last step reaches past the end.
std::string BigEndian(std::string littleEndian)
{
    for (std::size_t index = 0; index < littleEndian.size(); index += 2)
        std::swap(littleEndian[index], littleEndian[index + 1]);
    return littleEndian;
}

std::u16string PathOf(const std::filesystem::path& file)
{
    return FromSystemPath(file.native());
}

TEST(IniFile, FindsValues)
{
    struct Case
    {
        std::string file;
        std::u16string section, key;
        // Nothing means that the key is not there, unlike the empty value of "k=".
        std::optional<std::u16string> value;
    };
    const std::vector<Case> cases = {
        {"[startup]\r\nReportFile=C:\\a b.txt\r\n", u"STARTUP", u"reportfile", u"C:\\a b.txt"},
        {" [ startup ] ; note\n\tkey\t= two words \t\n", u"startup", u"key", u"two words"},
        {"[\xC4]\nGR\xD6SSE=\x80", u"\u00E4", u"gr\u00F6sse", u"\u20AC"},
        {"[a]\nk=\xE2\x82\xAC", u"a", u"k", u"\u20AC"},
        {"\xEF\xBB\xBF[a]\nk=\xC3\xA4", u"a", u"k", u"\u00E4"},
        {"\xEF\xBB\xBF[a]\nk=\xE4", u"a", u"k", u"\u00E4"},
        {Utf16(u"[a]\r\nk=\u4E2D\r\n"), u"a", u"k", u"\u4E2D"},
        {"[a]\nk= \" x \" ", u"a", u"k", u" x "},
        {"[a]\nk='\"x\"'", u"a", u"k", u"\"x\""},
        {"[a]\nk=\"x", u"a", u"k", u"\"x"},
        {"[a]\nk=\"", u"a", u"k", u"\""},
        {"[a]\nk=1;2=3", u"a", u"k", u"1;2=3"},
        {"[a]\nk=\n", u"a", u"k", u""},
        {"[a]\rk=1\r", u"a", u"k", u"1"},
        // The first counts.
        {"[a]\nk=1\nK=2", u"a", u"k", u"1"},
        {"[a]\n[b]\n[A]\nk=2", u"a", u"k", std::nullopt},
        // No values.
        {"k=1\n[a]\n", u"a", u"k", std::nullopt},
        {"[a]\n;k=1\nk", u"a", u"k", std::nullopt},
        {"[a\nk=1", u"a", u"k", std::nullopt},
        {"", u"a", u"k", std::nullopt},
        {"\xFF\xFE[", u"a", u"k", std::nullopt},
        // Also as others write UTF-16.
        {BigEndian(Utf16(u"[a]\nk=\u4E2D")), u"a", u"k", u"\u4E2D"},
        {Utf16(u"[a]\nk=\u4E2D").substr(2), u"a", u"k", u"\u4E2D"},
        {BigEndian(Utf16(u"[a]\nk=\u4E2D")).substr(2), u"a", u"k", u"\u4E2D"},
    };
    for (const Case& one : cases)
        EXPECT_EQ(IniFile(one.file).Find(one.section, one.key), one.value) << one.file;
}

TEST(IniFile, ChangeKeepsAllElse)
{
    struct Case
    {
        std::string before;
        std::u16string key;
        // Nothing removes the key.
        std::optional<std::u16string> value;
        std::string after;
    };
    // Changing a value keeps the spelling of the key and the blanks around the equals sign, but
    // the old value goes up to the end of its line, with ";x". Added lines take the line end the
    // file uses, or \r\n if it has none. Removing takes each spelling of the key in the first
    // matching section and leaves a later section of the same name alone. In the last case \xFC
    // alone keeps the file from being UTF-8; without it the comment's \xC3\xBC would turn from two
    // letters into one, hence UTF-16.
    const std::vector<Case> cases = {
        {"; M\xFCller\r\n[A]\r\n  Key = old ;x\r\n???\r\n\n",
         u"KEY",
         u"n\u00E4u",
         "; M\xFCller\r\n[A]\r\n  Key = n\xE4u\r\n???\r\n\n"},
        {Utf16(u"; \u4E2D\n[a]\nkey=\"o\"\nrest\xD800"),
         u"key",
         u"\u00E4",
         Utf16(u"; \u4E2D\n[a]\nkey=\u00E4\nrest\xD800")},
        {"\xEF\xBB\xBF[a]\nkey=", u"key", u"\u4E2D", "\xEF\xBB\xBF[a]\nkey=\xE4\xB8\xAD"},
        {BigEndian(Utf16(u"[a]\nkey=")), u"key", u"\u4E2D", BigEndian(Utf16(u"[a]\nkey=\u4E2D"))},
        {Utf16(u"[a]\nkey=").substr(2), u"key", u"\u4E2D", Utf16(u"[a]\nkey=\u4E2D").substr(2)},
        // New keys stand below the last line of their section, new sections at the end.
        {"[a]\nx=1\n\n[b]\nkey=1\n", u"key", u"2", "[a]\nx=1\nkey=2\n\n[b]\nkey=1\n"},
        {"[a]", u"key", u"2", "[a]\r\nkey=2"},
        {"[b]\nkey=1", u"key", u"2", "[b]\nkey=1\n[a]\nkey=2"},
        {Utf16(u""), u"key", u"2", Utf16(u"[a]\r\nkey=2\r\n")},
        // Removing.
        {"[a]\nx=1\nkey=1\nKEY=2\ny=1\n[a]\nkey=3\n", u"key", std::nullopt, "[a]\nx=1\ny=1\n[a]\nkey=3\n"},
        {"[b]\nkey=1", u"key", std::nullopt, "[b]\nkey=1"},
        // What the encoding lacks, or would read otherwise afterwards, makes it a file in UTF-16.
        {"; \xFC\n[a]\nkey=1\n", u"key", u"\u4E2D", Utf16(u"; \u00FC\n[a]\nkey=\u4E2D\n")},
        {"[a]\nkey=1\n", u"key", u"\xD800", Utf16(u"[a]\nkey=\xD800\n")},
        {"; \xC3\xBC\n[a]\nkey=\xFC\n", u"key", u"u", Utf16(u"; \u00C3\u00BC\n[a]\nkey=u\n")},
    };
    for (const Case& one : cases)
        EXPECT_EQ(IniFile(one.before).Change(u"a", one.key, one.value).bytes, one.after) << one.before;
}

TEST(IniFile, RefusesWhatWouldNotReadBack)
{
    struct Case
    {
        std::u16string section, key, value;
    };
    // Written as they are, these would read back as something else: a line end starts a new line,
    // an equals sign ends the key early, a leading semicolon makes a comment, and a bracket makes
    // or ends a section name. "b]\\n[a" would even smuggle in a second section.
    const std::vector<Case> cases = {
        {u"a", u"k", u"1\n[b]"},
        {u"a", u"k", u"1\r"},
        {u"a", u"k", std::u16string(u"1\0", 2)},
        {u"a", u"k=x", u"1"},
        {u"a", u";k", u"1"},
        {u"a", u"[k]", u"1"},
        {u"a", u"k\nx", u"1"},
        {u"a]b", u"k", u"1"},
        {u"a\n", u"k", u"1"},
        {u"b]\n[a", u"k", u"1"},
        {std::u16string(1, 0), u"k", u"1"},
    };
    const IniFile file("[a]\nk=0\n");
    for (const Case& one : cases)
        EXPECT_EQ(tests::ErrorOf([&] { (void)file.Change(one.section, one.key, one.value); }), EINVAL)
            << EncodeUtf8(one.section + u'/' + one.key + u'/' + one.value);
}

TEST(IniFile, ReadsWhatWasJustWritten)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "Settings.ini";
    const std::u16string path = PathOf(file);
    // A missing file is no error but has no values.
    EXPECT_EQ(ReadIniValue(path, u"a", u"k"), std::nullopt);

    WriteIniValue(path, u"a", u"k", u"0");
    EXPECT_EQ(ReadIniValue(path, u"a", u"k"), u"0");
    WriteIniValue(path, u"a", u"k", u"1");
    EXPECT_EQ(ReadIniValue(path, u"a", u"k"), u"1");

    // The same file, the same size, many times within one tick of the file system's clock.
    std::fstream writer(file, std::ios::in | std::ios::out | std::ios::binary);
    // The place of the one digit in the file. Overwriting it there keeps the file and its size, so
    // neither can tell a reader of the change.
    const auto digit = static_cast<std::streamoff>(tests::ReadBytes(file).find('1'));
    for (int time = 0; time < 100; ++time)
    {
        // Goes round the ten digits, so each value differs from the one before: time 37 writes 7
        // after 6.
        const char value = static_cast<char>('0' + time % 10);
        // Without the flush the digit would stay in the stream's buffer and the reader would
        // rightly see the old one.
        writer.seekp(digit).put(value).flush();
        EXPECT_EQ(ReadIniValue(path, u"a", u"k"), std::u16string(1, static_cast<char16_t>(value)));
    }
    std::filesystem::remove(file);
    EXPECT_EQ(ReadIniValue(path, u"a", u"k"), std::nullopt);
}

TEST(IniFile, SeesChangesOfFilesThatLayStill)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "settings.ini";
    const std::u16string otherCase = PathOf(folder.Path() / "SETTINGS.ini");
    const std::u16string missing = PathOf(folder.Path() / "missing.ini");
    tests::WriteBytes(file, "[a]\nk=1");
    // Lets the file grow older than one just written, so that its time no longer hints at a change
    // still to come.
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    // The second round asks again for what the first has found, missing file included, so anything
    // remembered in between is put to use.
    for (int time = 0; time < 2; ++time)
    {
        EXPECT_EQ(ReadIniValue(PathOf(file), u"a", u"k"), u"1");
        // A name in other case finds the file as long as none has exactly that name.
        EXPECT_EQ(ReadIniValue(otherCase, u"a", u"k"), u"1");
        EXPECT_EQ(ReadIniValue(missing, u"a", u"k"), std::nullopt);
    }
    // The file appears in other case than asked for, so an earlier failure to find it must not
    // stick.
    tests::WriteBytes(folder.Path() / "Missing.ini", "[a]\nk=2");
    EXPECT_EQ(ReadIniValue(missing, u"a", u"k"), u"2");
    // Now a file has exactly this name, and it must win over the one found before. The other path
    // must go on reading its own file.
    tests::WriteBytes(folder.Path() / "SETTINGS.ini", "[a]\nk=3");
    EXPECT_EQ(ReadIniValue(otherCase, u"a", u"k"), u"3");
    tests::WriteBytes(file, "[a]\nk=4");
    EXPECT_EQ(ReadIniValue(PathOf(file), u"a", u"k"), u"4");
}

/// Writes numbers to a key of its own and reads each of them back.
void WriteAndRead(const std::u16string& path, const std::u16string& key, int count)
{
    for (int number = 1; number <= count; ++number)
    {
        const std::u16string value = DecodeText(std::to_string(number));
        // Several writers share the section but not the key. A value that does not read back was
        // overwritten by another writer's older copy of the file.
        WriteIniValue(path, u"shared", key, value);
        EXPECT_EQ(ReadIniValue(path, u"shared", key), value);
    }
}

TEST(IniFile, ProcessesAndThreadsLoseNothingOfEachOther)
{
    const tests::TemporaryFolder folder;
    const std::u16string path = PathOf(folder.Path() / "settings.ini");
    constexpr int Count = 250;
    std::vector<pid_t> processes;
    // The processes are forked before the thread starts: a child gets only the thread that forks,
    // and a lock held by another one at that moment would stay locked in it.
    for (const char16_t* key : {u"a", u"b", u"c"})
        processes.push_back(tests::Fork([&] { WriteAndRead(path, key, Count); }));
    std::thread thread([&] { WriteAndRead(path, u"d", Count); });
    WriteAndRead(path, u"e", Count);
    thread.join();
    for (const pid_t process : processes)
        EXPECT_EQ(tests::WaitFor(process), 0);
    // The last number of each writer must have outlived what the other four wrote after it.
    for (const char16_t* key : {u"a", u"b", u"c", u"d", u"e"})
        EXPECT_EQ(ReadIniValue(path, u"shared", key), u"250");
}

// A global, because a function given to atexit takes no arguments; the child gets its copy with
// the fork. It is made before main, so it is still alive when SaveAndLeave runs.
std::u16string lastPath;

void SaveAndLeave()
{
    WriteIniValue(lastPath, u"a", u"k", u"last");
    // Ends the process at once with 0 instead of the 1 given to std::exit. The parent thus learns
    // that the write before it came to its end.
    _exit(0);
}

TEST(IniFile, CanBeWrittenWhenStaticObjectsOfTheHostGo)
{
    const tests::TemporaryFolder folder;
    lastPath = PathOf(folder.Path() / "settings.ini");
    const pid_t process = tests::Fork(
        []
        {
            std::atexit(SaveAndLeave); // what is registered before the first use runs after what that use registers
            WriteIniValue(lastPath, u"a", u"k", u"first");
            std::exit(1);
        });
    EXPECT_EQ(tests::WaitFor(process), 0);
    EXPECT_EQ(ReadIniValue(lastPath, u"a", u"k"), u"last");
}

TEST(IniFile, IsWholeAfterAWriterWasKilled)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "settings.ini";
    // Makes the file large, so that writing it takes time and the kill has a better chance to fall
    // into it.
    const std::string comment = "; " + std::string(100000, 'x') + "\n";
    tests::WriteBytes(file, comment + "[shared]\nk=0\n");
    for (int time = 1; time <= 10; ++time)
    {
        // Far more rounds than fit into the time given, so that the writer is still busy when it
        // is killed.
        const pid_t writer = tests::Fork([&] { WriteAndRead(PathOf(file), u"k", 1000000); });
        // From 3 to 30 milliseconds, so that the kill hits different moments.
        std::this_thread::sleep_for(std::chrono::milliseconds(3 * time));
        kill(writer, SIGKILL);
        // Waits until the writer is really gone, as it could otherwise still change the file while
        // it is read.
        tests::WaitFor(writer);
        const std::string bytes = tests::ReadBytes(file);
        // Which number was reached does not matter. A file cut short would lack the final line end
        // or part of the comment.
        EXPECT_TRUE(bytes.starts_with(comment + "[shared]\nk=") && bytes.ends_with('\n'));
    }
}

TEST(IniFileChange, ComesAtOnce)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "settings.ini";
    tests::WriteBytes(file, "[a]\nk=1\ngone=1\n");
    {
        IniFileChange change(PathOf(file));
        change.Set(u"a", u"k", u"2");
        change.Set(u"a", u"gone", std::nullopt);
        // A refused change must leave those set before it in place, as the committed file shows.
        EXPECT_EQ(tests::ErrorOf([&] { change.Set(u"a", u"no", u"x\ny"); }), EINVAL);
        change.Set(u"b", u"new", u"3");
        // The change shows its own pending values, while the file still has its old bytes until
        // Commit.
        EXPECT_EQ(change.Find(u"b", u"new"), u"3");
        EXPECT_EQ(change.Find(u"a", u"gone"), std::nullopt);
        EXPECT_EQ(tests::ReadBytes(file), "[a]\nk=1\ngone=1\n");
        change.Commit();
    }
    EXPECT_EQ(tests::ReadBytes(file), "[a]\nk=2\n[b]\nnew=3\n");
    {
        // Goes without Commit, so the 4 must not reach the file.
        IniFileChange dropped(PathOf(file));
        dropped.Set(u"a", u"k", u"4");
    }
    EXPECT_EQ(ReadIniValue(PathOf(file), u"a", u"k"), u"2");
}

TEST(IniFile, StaysAsItWasWhenTheDiskIsFull)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "settings.ini";
    tests::WriteBytes(file, "[a]\nk=1\n");
    {
        // The old file has 8 bytes and fits into the limit of 10; the new one would need 17. The
        // limit ends with the block, before the file is looked at.
        const tests::FullDisk full(10);
        EXPECT_EQ(tests::ErrorOf([&] { WriteIniValue(PathOf(file), u"a", u"k", u"1234567890"); }), EFBIG);
    }
    EXPECT_EQ(tests::ReadBytes(file), "[a]\nk=1\n");
    // One entry in the folder means that the failed write left no second file behind.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 1);
}

} // namespace
