/*
 * Checks what a syntax checker prints when its automaton falls into the error state. Report builds
 * a Checker, feeds it a text and returns the captured output, which names the position, the lines
 * around it and the step "state -> symbol -> state". A file of names can replace the numbers in
 * that step, as far as its content is complete. Derived classes can override the report
 * altogether.
 */
#include <misc/automata/vxSyntaxChecker.h>

#include <tests/support/AutomatonDescription.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <sstream>

using namespace std::string_literals;

namespace
{

/// Lines of "a", of which no two follow each other directly. State 2 is the error.
const std::string Description =
    tests::AutomatonDescription{.stateCount = 3,
                                .errorState = 2,
                                .transitions = {{0, "a", 0}, {0, "\r", 0}, {0, "\n", 1}, {1, "a", 0}, {2, "a", 0}}}
        .ToSparse();

class Checker : public misc::vxSyntaxChecker
{
public:
    explicit Checker(const misc::vxstring& namesFile = {}) : Checker(std::istringstream(Description), namesFile) {}

    void Read(std::string_view text)
    {
        // A plain char may be negative; the cast makes "\xFF" arrive as 255.
        for (const char symbol : text)
            ProcessSymbol(static_cast<unsigned char>(symbol));
    }

private:
    Checker(std::istringstream description, const misc::vxstring& namesFile) : vxSyntaxChecker(description, namesFile)
    {
    }
};

/// What a checker writes that reads the text.
std::string Report(std::string_view text, const misc::vxstring& namesFile = {})
{
    Checker checker(namesFile);
    // Capturing starts after the checker is built, so that the result holds only what reading
    // prints.
    testing::internal::CaptureStdout();
    checker.Read(text);
    return testing::internal::GetCapturedStdout();
}

TEST(vxSyntaxChecker, ReportsWhereAnUnexpectedByteStands)
{
    const auto report =
        [](const std::string& place, const std::string& previous, const std::string& current, const std::string& step)
    {
        return "\tUnexpected symbol at: " + place + "\n Previous line: '" + previous + "'\n Current line: \"" +
               current + "\"\n" + step + "\n";
    };
    // Lines count from 0, and the column is the number of bytes in the line so far, the reported
    // one included. A "\n" has already begun the next line when it is reported, so "a\r\n\n" gives
    // 2:0, while "\r" stays part of its line. In "xyaz" the "a" leads out of the error state
    // without a report, so the "z" starts from state 0 again.
    const std::pair<const char*, std::string> cases[] = {
        {"", ""},
        {"a\naa\r\na", ""},
        {"x", report("0:1", "", "x", "0 -> 120 -> 2")},
        {"a\naaa\xFF", report("1:4", "a", "aaa\xFF", "0 -> 255 -> 2")},
        {"a\r\n\n", report("2:0", "", "", "1 -> 10 -> 2")},
        {"aa\r\na\r\n\r", report("2:1", "a\r", "\r", "1 -> 13 -> 2")},
        {"xyaz",
         report("0:1", "", "x", "0 -> 120 -> 2") + report("0:2", "", "xy", "2 -> 121 -> 2") +
             report("0:4", "", "xyaz", "0 -> 122 -> 2")},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Report(text), expected);
}

TEST(vxSyntaxChecker, TakesTheNamesThatTheFileHas)
{
    std::string symbolNames;
    for (int symbol = 0; symbol < 256; ++symbol)
        symbolNames += "byte " + std::to_string(symbol) + '\0';
    // The file holds 256 zero-terminated symbol names, a four-byte count with its lowest byte
    // first, and the zero-terminated state names. What is cut off falls back to numbers: "err"
    // lacks its zero, so state 2 stays "2", and a count of two bytes costs all state names but no
    // symbol names.
    const std::pair<std::string, const char*> cases[] = {
        {symbolNames + "\3\0\0\0start\0line\0error\0"s, "start -> byte 120 -> error\n"},
        {symbolNames + "\xFF\xFF\xFF\xFFstart\0line\0err"s, "start -> byte 120 -> 2\n"},
        {symbolNames + "\3\0"s, "0 -> byte 120 -> 2\n"},
        {"a\0b"s, "0 -> 120 -> 2\n"},
        {"", "0 -> 120 -> 2\n"},
    };
    const tests::TemporaryFolder folder;
    const std::string file = folder.Path() / "names";
    for (const auto& [bytes, line] : cases)
    {
        tests::WriteBytes(file, bytes);
        EXPECT_THAT(Report("x", file), testing::EndsWith("\"x\"\n"s + line));
    }
    EXPECT_THAT(Report("x", folder.Path().string()), testing::EndsWith("\"x\"\n0 -> 120 -> 2\n")) << "a folder";
}

TEST(vxSyntaxChecker, LeavesTheReportToDerivedReaders)
{
    struct Reader : Checker
    {
        // Line, column and current line already include the symbol when this is called: the "b" is
        // column 3 of "aab".
        void ReportSyntaxError(std::uint16_t, unsigned char symbol, std::uint16_t) override
        {
            throw std::to_string(GetLine()) + ":" + std::to_string(GetColumn()) + " " + static_cast<char>(symbol) +
                " after " + GetPreviousLine() + " in " + GetCurrentLine();
        }
    };
    EXPECT_THAT([] { Reader().Read("aa\na\naab"); }, testing::Throws<std::string>("2:3 b after a in aab"));
}

} // namespace
