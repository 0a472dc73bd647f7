#include <misc/core/vxTokenizer.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxstring;
using misc::vxTokenizer;
using Tokens = std::vector<vxstring>;

struct Case
{
    const char16_t* text;
    Tokens tokens;
};

TEST(vxTokenizer, SplitsAtDelimitersOutsideQuotes)
{
    const Case cases[] = {
        {u"a \"b c\" d", {u"a", u"b c", u"d"}},
        {u"", {}},
        {u" ,, ", {}},
        {u"  a, b,", {u"a", u"b"}},
        {u"ab\"c d\"e", {u"abc de"}},
        {u"a \"\" b", {u"a", u"b"}},
        {u"a \"b c, d", {u"a", u"b c, d"}},
    };
    vxTokenizer tokenizer(u" ,", u"\"", true);
    for (const Case& each : cases)
    {
        tokenizer.Tokenize(each.text);
        EXPECT_EQ(tokenizer.GetTokens(), each.tokens) << vxstring(each.text).ToAscii();
    }
}

TEST(vxTokenizer, GivesOneTokenForEachFieldBetweenSeparators)
{
    const Case cases[] = {
        {u"x<EOC><EOC>y<EOC>", {u"x", u"y"}},
        {u"", {}},
        {u"<EOC>", {}},
        {u"x y", {u"x y"}},
        {u"a\"b<EOC>c\"d<EOC>e", {u"ab<EOC>cd", u"e"}},
        {u"\"b<EOC>c\"<EOC>d", {u"b<EOC>c", u"d"}},
        {u"a<EOC>\"b<EOC>c\"", {u"a", u"b<EOC>c"}},
        {u"\"a<EOC>b\" and \"c<EOC>d\"<EOC>e", {u"a<EOC>b and c<EOC>d", u"e"}},
        {u"a<EOC>\"\"<EOC>c", {u"a", u"", u"c"}},
        {u"x<EOC>mill 1/2\"<EOC>y", {u"x", u"mill 1/2\"", u"y"}},
        {u"say \"hello\"", {u"say \"hello\""}},
        {u"mill<EOC>5\" long, 1\" wide", {u"mill", u"5\" long, 1\" wide"}},
    };
    vxTokenizer tokenizer(u" ", u"\"", true);
    tokenizer.SetSeparator(u"<EOC>");
    for (const Case& each : cases)
    {
        tokenizer.Clear();
        tokenizer.Tokenize(each.text);
        EXPECT_EQ(tokenizer.GetTokens(), each.tokens) << vxstring(each.text).ToAscii();
    }
}

TEST(vxTokenizer, KeepsEmptyFieldsWhereTheirPlaceMatters)
{
    const Case cases[] = {
        {u"x<EOC><EOC>y<EOC>", {u"x", u"", u"y"}},
        {u"<EOC>y<EOC><EOC>", {u"", u"y", u""}},
        {u"x", {u"x"}},
        {u"", {}},
    };
    vxTokenizer tokenizer(u"<EOC>", u"\"", false);
    tokenizer.KeepEmptyFields();
    for (const Case& each : cases)
    {
        tokenizer.Clear();
        tokenizer.Tokenize(each.text);
        EXPECT_EQ(tokenizer.GetTokens(), each.tokens) << vxstring(each.text).ToAscii();
    }
}

TEST(vxTokenizer, SeparatorModeAddsAndDelimiterModeReplaces)
{
    vxTokenizer tokenizer(u";", u"", false);
    tokenizer.Tokenize(u"a;\"b;c\"");
    tokenizer.Tokenize(u"d");
    EXPECT_EQ(tokenizer.GetTokens(), (Tokens{u"a", u"\"b", u"c\"", u"d"}));

    tokenizer.SetDelimiters(u";b");
    tokenizer.Tokenize(u"ebf");
    EXPECT_EQ(tokenizer.GetTokens(), (Tokens{u"e", u"f"}));
}

TEST(vxTokenizer, SplitsOneOfItsOwnTokens)
{
    for (const bool delimiterMode : {true, false})
    {
        vxTokenizer tokenizer(u"|", u"", delimiterMode);
        tokenizer.Tokenize(u"a token that is too long to lie inside its object|b");
        tokenizer.Tokenize(tokenizer.GetToken(0));
        EXPECT_EQ(tokenizer.GetTokens().back(), u"a token that is too long to lie inside its object");
    }
}

} // namespace
