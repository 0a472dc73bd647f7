/*
 * Compares the conversions between numbers and text with the C library and pins down their edge
 * cases. ManyNumbers supplies the values; CompareWithTheCLibrary writes each with both sides and
 * then reads the text back with both sides. This runs once in the locale it finds and once in a
 * German one, since the conversions must use a point whatever the host uses. The other tests cover
 * special precisions, trimming, overflow and text that holds no number.
 */
#include <misc/core/numbertext.h>

#include <misc/core/vxmiscException.h>

#include <tests/support/Exceptions.h>
#include <tests/support/GermanHost.h>

#include <gmock/gmock.h>

#include <bit>
#include <clocale>
#include <cmath>
#include <cstdio>
#include <limits>
#include <random>
#include <stdexcept>

namespace
{

using misc::vxstring;

constexpr double Infinity = std::numeric_limits<double>::infinity();

/// Every magnitude that a double has, and the values at the edges.
std::vector<double> ManyNumbers()
{
    std::vector<double> numbers = {0.0,
                                   -0.0,
                                   0.5,
                                   2.5,
                                   1e15 + 0.5,
                                   0.1,
                                   9.9999995,
                                   1e22,
                                   1e-7,
                                   5e-324,
                                   2.2e-308,
                                   1.7e308,
                                   Infinity,
                                   -Infinity,
                                   1e23,
                                   0.00005,
                                   123.455,
                                   1e100,
                                   -4.35};
    // The fixed seed gives the same numbers in each run, so a failure can be repeated.
    std::mt19937_64 random(1);
    std::uniform_real_distribution<double> ordinary(-1e6, 1e6);
    while (numbers.size() < 20'000)
    {
        numbers.push_back(ordinary(random));
        // Random bits spread over all exponents, which the even distribution above does not. NaN
        // is left out because it equals nothing, not even itself, and would fail the comparison
        // after reading.
        if (const auto any = std::bit_cast<double>(random()); !std::isnan(any))
            numbers.push_back(any);
    }
    return numbers;
}

/// The C library uses the host's decimal point.
std::string Replace(std::string text, std::string_view from, std::string_view to)
{
    // Replaces the first match only, which is enough for one decimal point; "inf" has none and
    // comes back unchanged.
    const std::size_t at = text.find(from);
    return at == std::string::npos ? text : text.replace(at, from.size(), to);
}

void CompareWithTheCLibrary()
{
    const std::string point = std::localeconv()->decimal_point;
    std::mt19937 random(2);
    // Precision 0 is left out because ToString takes it as six decimals, unlike printf.
    std::uniform_int_distribution<unsigned short> precisions(1, 20);
    char buffer[1024];
    for (const double number : ManyNumbers())
    {
        const unsigned short precision = precisions(random);
        std::snprintf(buffer, sizeof buffer, "%.*f", precision, number);
        ASSERT_EQ(misc::ToString(number, precision).ToAscii(), Replace(buffer, point, "."));
        std::snprintf(buffer, sizeof buffer, "%.*e", precision, number);
        const std::string text = Replace(buffer, point, ".");
        ASSERT_EQ(misc::ToScientificString(number, precision).ToAscii(), text);

        double expected = 0;
        float expectedFloat = 0;
        // The buffer still has the host's decimal point, which sscanf expects, while FromString
        // gets the text with a point.
        std::sscanf(buffer, "%lf", &expected);
        // Read as a float directly, since going through a double could round twice and give a
        // different last bit.
        std::sscanf(buffer, "%f", &expectedFloat);
        ASSERT_EQ(misc::FromString<double>(text), expected) << text;
        ASSERT_EQ(misc::FromString<float>(text), expectedFloat) << text;
    }
}

TEST(numbertext, AgreesWithTheCLibrary)
{
    CompareWithTheCLibrary();
}

TEST(numbertext, KeepsItsPointInAGermanHost)
{
    const tests::GermanHost host;
    if (!host.IsGerman())
        GTEST_SKIP() << "no German locale here, and no localedef to make one";
    ASSERT_STREQ(std::localeconv()->decimal_point, ",");
    CompareWithTheCLibrary();
    // Here the named locale does count: it groups the thousands with points and puts a comma
    // before the decimals.
    EXPECT_EQ(misc::ToStringInLocale(1234.5, host.LocaleName, 1, std::ios::fixed, std::ios::floatfield), u"1.234,5");
}

TEST(numbertext, WritesWholeNumbers)
{
    EXPECT_EQ(misc::ToString(std::numeric_limits<std::int32_t>::min()), u"-2147483648");
    EXPECT_EQ(misc::ToString(std::numeric_limits<std::int64_t>::min()), u"-9223372036854775808");
    EXPECT_EQ(misc::ToString(std::numeric_limits<std::uint64_t>::max()), u"18446744073709551615");
}

TEST(numbertext, WritesDecimals)
{
    // Precision 0 stands for six decimals, not for none.
    EXPECT_EQ(misc::ToString(1.5, 0), u"1.500000");
    // The float nearest to 0.1 is about 0.10000000149, which ten decimals make visible.
    EXPECT_EQ(misc::ToString(0.1f, 10), u"0.1000000015");
    // One digit, the point and 1021 decimals make 1023 characters; one decimal more no longer fits
    // and raises.
    EXPECT_EQ(misc::ToString(1.0, 1021).size(), 1023u);
    EXPECT_THAT([] { (void)misc::ToString(1.0, 1022); }, tests::Raises<vxmiscException>(misc::codes::CantMakeText));

    // The point goes with the last zero after it: "2.000" becomes "2". Zeros before the point
    // stay, as in "100".
    EXPECT_EQ(misc::ToStringTrimmed(2.0, 3), u"2");
    EXPECT_EQ(misc::ToStringTrimmed(0.25, 4), u"0.25");
    EXPECT_EQ(misc::ToStringTrimmed(100.0, 3), u"100");
    EXPECT_EQ(misc::ToStringTrimmed(2.0, 0), u"2.000000");

    EXPECT_EQ(misc::ToStringSafe(3.14f, 4, true), u"3.14");
    EXPECT_EQ(misc::ToStringSafe(3.14f, 4, false), u"3.1400");
    // Where ToString would raise for too many decimals, the safe form returns a zero, as "0" if
    // trimming was asked for and "0.0" otherwise.
    EXPECT_EQ(misc::ToStringSafe(3.14f, 2000, false), u"0.0");
    EXPECT_EQ(misc::ToStringSafe(3.14f, 2000, true), u"0");

    // With nothing but zeros there is no character at which stripping could stop.
    vxstring zeros = u"000";
    EXPECT_THROW(misc::StripTrailingZeros(zeros), std::out_of_range);
    EXPECT_THROW((void)misc::ToStringInLocale(1, u"no such locale", 1, {}, {}), std::runtime_error);
}

TEST(numbertext, ReadsWholeNumbers)
{
    EXPECT_EQ(misc::FromString<std::int32_t>(u"  42"), 42);
    // Reading ends at the first character that cannot belong to the number, so a second number or
    // a unit behind it does no harm.
    EXPECT_EQ(misc::FromString<std::int32_t>(u"42 17"), 42);
    EXPECT_EQ(misc::FromString<std::int32_t>(u"\t+42mm"), 42);
    EXPECT_EQ(misc::FromString<std::int32_t>(u"-2147483648"), std::numeric_limits<std::int32_t>::min());
    // A value that fits into 32 bits is taken as its bit pattern: 4294967295 is 2^32 - 1 and
    // becomes -1, and "-1" read as unsigned becomes 4294967295.
    EXPECT_EQ(misc::FromString<std::int32_t>(u"4294967295"), -1);
    EXPECT_EQ(misc::FromString<std::uint32_t>(u"-1"), 4294967295u);
    EXPECT_EQ(misc::FromString<std::uint64_t>(u"18446744073709551615"), std::numeric_limits<std::uint64_t>::max());
}

TEST(numbertext, ReadsDecimals)
{
    // Values beyond the range of a double become infinity or zero and raise nothing. What counts
    // is the whole number, not the exponent alone: 0.00001e310 is 1e305 and fits. An "e" without
    // digits is left unread, so "1e" is 1, and the hexadecimal 0x1.8p1 is 1.5 * 2 = 3.
    const struct
    {
        std::u16string_view text;
        double value;
    } cases[] = {
        {u"1e3", 1000},
        {u" +.5", 0.5},
        {u"5.", 5},
        {u"1,5", 1},
        {u"1e", 1},
        {u"-inf", -Infinity},
        {u"INFINITY mm", Infinity},
        {u"1e400", Infinity},
        {u"-1e-400", 0},
        {u"0.00001e310", 1e305},
        {u"0x1.8p1", 3},
        {u"0x1p-5000", 0},
        {u"0x1p5000", Infinity},
        {u"1e99999999999", Infinity},
        {u"1e-9223372036854775807", 0},
    };
    for (const auto& [text, value] : cases)
        EXPECT_EQ(misc::FromString<double>(text), value) << vxstring(text).ToAscii();
}

TEST(numbertext, KeepsTheValueWhenThereIsNoNumber)
{
    // "Infeed" begins like "inf" but is no infinity, and a digit from another script is no digit
    // here. Both variables must keep their 7 when reading raises.
    for (const char16_t* text : {u"", u"  ", u"abc", u"-", u"--1", u"+-1", u"nan", u"Infeed", u"٣"})
    {
        std::int32_t whole = 7;
        double decimal = 7;
        EXPECT_THAT([&] { misc::FromString(text, whole); },
                    tests::Raises<vxmiscException>(misc::codes::NoNumberInText));
        EXPECT_THAT([&] { misc::FromString(text, decimal); },
                    tests::Raises<vxmiscException>(misc::codes::NoNumberInText));
        EXPECT_TRUE(whole == 7 && decimal == 7);
    }
    // Needs more than 32 bits, so it raises instead of wrapping as 4294967295 does.
    EXPECT_THAT([] { (void)misc::FromString<std::int32_t>(u"99999999999"); },
                tests::Raises<vxmiscException>(misc::codes::NoNumberInText));
}

TEST(numbertext, FindsThePrecisionThatTellsNumbersApart)
{
    // The result is not the smallest number of decimals that would do: 1.5 and 2.5 already differ
    // with one, yet 2 is expected.
    EXPECT_EQ(misc::GetDistinguishingPrecision(1.5, 2.5), 2);
    EXPECT_EQ(misc::GetDistinguishingPrecision(1.25, 1.5), 3);
    EXPECT_EQ(misc::GetDistinguishingPrecision(1.125, -1.1875), 4);
    EXPECT_EQ(misc::GetDistinguishingPrecision(1.25, 1.26), 5);
    EXPECT_EQ(misc::GetDistinguishingPrecision(1234567.5, 1234567.25), 3);
    EXPECT_GT(misc::GetDistinguishingPrecision(1, 1), 15) << "equal numbers must come to an end, too";
}
} // namespace
