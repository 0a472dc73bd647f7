/*
 * Checks how a command line is split into plain arguments and options with values, and how it is
 * put together again. In the rebuilt text and in the program's arguments, the plain ones precede
 * the options, whatever their order was.
 */
#include <misc/input/vxCommandLine.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxCommandLine;
using misc::vxstring;
using testing::ElementsAre;

TEST(vxCommandLine, SplitsTextsAndBuildsThem)
{
    struct Case
    {
        vxstring text;
        vxstring rebuilt;
        std::vector<std::string> arguments;
    };
    // An option splits at its first =, or without one at its first space: -g=h=i has the value
    // h=i, and the quoted -d e f has e f. When -a is given twice, both places show the last value,
    // 2.
    const std::vector<Case> cases = {
        {u"", u"", {}},
        {u"a \"b c\" -x=1", u"a \"b c\" -x 1", {"a", "b c", "-x", "1"}},
        {u"-mode=fast in.txt \"-title=My file\"",
         u"in.txt -mode fast -title \"My file\"",
         {"in.txt", "-mode", "fast", "-title", "My file"}},
        {u"-verbose", u"-verbose ", {"-verbose"}},
        {u"-a=1 -a=2", u"-a 2 -a 2", {"-a", "2", "-a", "2"}},
        {u"-", u"- ", {"-"}},
        {u"\"-a b=c\" \"-d e f\" -g=h=i", u"-a b c -d \"e f\" -g h=i", {"-a b", "c", "-d", "e f", "-g", "h=i"}},
    };
    for (const Case& one : cases)
    {
        const vxCommandLine line(one.text);
        EXPECT_EQ(line.ToString(), one.rebuilt);
        EXPECT_EQ(line.GetProgramArguments(), one.arguments);
    }
}

TEST(vxCommandLine, GivesProgramsWhatTheyWereMeantToGet)
{
    vxCommandLine line;
    // Put in directly, this stays an argument in spite of its dash.
    line.GetArguments().push_back(u"-no option");
    line.SetOption(u"saveas", u"\u00E4\" -delete=\"all");
    EXPECT_THAT(line.GetProgramArguments(), ElementsAre("-no option", "-saveas", "\u00E4\" -delete=\"all"));
}

TEST(vxCommandLine, TellsItsOptions)
{
    const vxCommandLine line(u"-b=2 x -a -b=3");
    // The names keep their order and b is listed twice, though GetOption gives just its last
    // value.
    EXPECT_THAT(std::vector<vxstring>(line.OptionNamesBegin(), line.OptionNamesEnd()), ElementsAre(u"b", u"a", u"b"));
    EXPECT_THAT(std::vector<vxstring>(line.ArgumentsBegin(), line.ArgumentsEnd()), ElementsAre(u"x"));
    EXPECT_EQ(line.GetOption(u"b"), u"3");
    EXPECT_TRUE(line.HasOption(u"a"));
    EXPECT_FALSE(line.HasOption(u"x"));
    EXPECT_THAT([&] { (void)line.GetOption(u"x"); }, tests::Raises(0, u"Option not present!"));
}

} // namespace
