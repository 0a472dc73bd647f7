/*
 * Feeds small texts to the parser of text STL files and checks the facets it returns, the place it
 * reports for a wrong character and how it reads numbers. Parse calls ReadFacet until it returns
 * nothing and turns the outcome into one string, so that success and failure fit into the same
 * table. Reported lines count from 0 and columns from 1. A line break that is itself wrong is
 * reported as column 0 of the line after it.
 */
#include <cadcam/stl/vxASTLParser.h>

#include <misc/core/vxException.h>

#include <gtest/gtest.h>

#include <string>

namespace
{

using cadcam::STLFacet;

/// The first vertices of all facets, or the place of the first wrong character, or the number of another error.
std::string Parse(const std::string& text)
{
    // Facets read before an error are dropped from the answer; only the place or the number of the
    // error is returned then.
    std::string result;
    cadcam::vxASTLParser parser(text);
    try
    {
        while (const std::optional<STLFacet> facet = parser.ReadFacet())
            result += "[" + testing::PrintToString(facet->vertices[0]) + "]";
        return result;
    }
    catch (const misc::vxException& error)
    {
        const std::string message = error.GetMessage().ToAscii();
        const std::string start = "\tUnexpected symbol at: ";
        if (!message.starts_with(start))
            return "error " + std::to_string(error.GetErrorCode());
        // The place ends at the first line break: from "\tUnexpected symbol at: 4:15\n Previous
        // line" this leaves "4:15".
        return message.substr(start.size(), message.find('\n') - start.size());
    }
}

// Kept on one line of 68 characters so that columns are easy to work out: in Start + " end\tloop"
// the tab is character 73, hence "1:73" below.
const std::string Start = "facet normal 0 0 1 outer loop vertex 1 2 3 vertex 1 0 0 vertex 0 1 0";
const std::string Facet = Start + " endloop endfacet\n";
const std::string Read = "[(1, 2, 3)]";

TEST(vxASTLParser, TakesWhatTheFormAllowsAndShowsWhatItDoesNot)
{
    // Keywords may be in small letters or capitals but not mixed within a word, so "Facet" fails
    // at its second letter. A text that stops before the word "facet" is complete just ends the
    // reading; after it, the end is error 2148 until "endloop" is there.
    const struct
    {
        std::string text;
        std::string result;
    } cases[] = {
        {"solid x\n" + Facet + Facet + "endsolid x\nsolid\r" + Facet + "end  solid\n\n", Read + Read + Read},
        {"SOLIDx\ncolor 1 0 0 COLOR 0 1 .5facet" + Facet.substr(5) + "ENDsolid", Read},
        {"solid\n" + Facet + "color 1 1 1\n", "2:1"},
        {"solid\n" + Start + " end   LOOP END facet, the first\n" + Facet, Read + Read},
        {"solid\n" + Start + " end\tloop", "1:73"},
        {"solid\n" + Start + " endloop endfacet\t\n", "1:86"},
        {"solid\nfacet normal 0 0 1 outer  loop", "1:26"},
        {"solid\nfacet normal 0 0 outer", "1:18"},
        {"solid\nFacet", "1:2"},
        {"Solid\n", "0:2"},
        {" solid\n", "0:1"},
        {"\nsolid\n", "1:0"},
        {"solid \xC3\xA4\n", "0:7"},
        {"#\n", "1:0"},
        {"# a\r\n#b\n\nsolid\n" + Facet, Read},

        // A solid without facets
        {"solid x\nendsolid x\nsolid\n" + Facet, Read},
        {"solid x\ncolor 1 1 1\nend solid\n", ""},
        {"solid x\nENDSOLID\n", "1:1"},
        {"# a\nsolid x\nendsolid\n", "2:1"},
        {"solid\nendsolid\nsolid\nendsolid\n", "3:1"},

        // The end of the text
        {"", ""},
        {"sol", ""},
        {"solid\nface", ""},
        {"solid\nfacet", "error 2148"},
        {"solid\n" + Start.substr(0, 30), "error 2148"},
        {"solid\n" + Start, "error 2148"},
        {"solid\n" + Start + " endloo", "error 2148"},
        {"solid\n" + Start + " endloop", Read},
        {"solid\n" + Facet + "ends", Read},
        {"solid\n" + Facet + std::string(1, '\0') + "?", Read},
    };
    for (const auto& [text, result] : cases)
        EXPECT_EQ(Parse(text), result) << text;
}

/// Some programs end their lines with a carriage return only.
TEST(vxASTLParser, ShowsTheEndOfAnEndlessLine)
{
    // A lone carriage return starts no new line in the count, so the place is 0:1000007: 6
    // characters, a million blanks and the "h".
    const std::string text = "solid\r" + std::string(1'000'000, ' ') + "here?";
    cadcam::vxASTLParser parser(text);
    try
    {
        (void)parser.ReadFacet();
        // Reached only when ReadFacet did not throw.
        FAIL();
    }
    catch (const misc::vxException& error)
    {
        const std::string message = error.GetMessage().ToAscii();
        // The message must quote just the end of the line, not the million blanks.
        EXPECT_LT(message.size(), 2000U);
        EXPECT_TRUE(message.starts_with("\tUnexpected symbol at: 0:1000007\n")) << message;
        EXPECT_TRUE(message.ends_with(" h\"\n")) << message;
    }
}

TEST(vxASTLParser, ReadsNumbersAsFarAsTheyAreSome)
{
    // Reading stops at the first character that does not fit, so "1.5.5" is 1.5 and "--1" is 0.
    // Values too large for a float become infinite, while 1e-40 survives although it is below the
    // normal range.
    const struct
    {
        std::string text;
        float number;
    } cases[] = {
        {"-1.25e2", -125},
        {"+.5", 0.5F},
        {"5.", 5},
        {"1e", 1},
        {"1.5.5", 1.5F},
        {"--1", 0},
        {"+-1", 0},
        {"++1", 0},
        {"e", 0},
        {"0.1000000015", 0.1F},
        {"1e39", INFINITY},
        {"-1e999", -INFINITY},
        {"1e-999", 0},
        {"1e-40", 1e-40F},
    };
    for (const auto& [text, number] : cases)
    {
        // Start.substr(18) leaves out "facet normal 0 0 1", so the text under test takes the place
        // of the last number of the normal.
        const std::string file = "solid\nfacet normal 0 0 " + text + Start.substr(18) + " endloop";
        const std::optional<STLFacet> facet = cadcam::vxASTLParser(file).ReadFacet();
        // Has to be an ASSERT, because the next line uses the facet.
        ASSERT_TRUE(facet) << text;
        EXPECT_EQ(facet->normal.z, number) << text;
    }
}

} // namespace
