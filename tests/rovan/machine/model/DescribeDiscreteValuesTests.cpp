/*
 * Checks that a validator built on steps and one built on a list are each turned into a
 * description of their kind and contents.
 */
#include <rovan/machine/model/DescribeDiscreteValues.h>

#include <gtest/gtest.h>

namespace
{

TEST(DescribeDiscreteValues, WritesStepsAndLists)
{
    const auto stepped = rovan::DescribeDiscreteValues(misc::vxSteppingBasedDiscreteValueValidator<double>(0, 10, 2.5));
    EXPECT_EQ(stepped.kind, rovan::DiscreteValues::Kind::Stepped);
    EXPECT_EQ(stepped.step, 2.5);

    const auto list = [](std::list<double> values)
    { return rovan::DescribeDiscreteValues(misc::vxListBasedDiscreteValueValidator<double>(std::move(values))); };
    EXPECT_EQ(list({}).kind, rovan::DiscreteValues::Kind::Listed);
    EXPECT_EQ(list({}).values, u"");
    // Values are written with six significant digits, so 0.1234567 becomes 0.123457, while 100
    // keeps its zeros.
    EXPECT_EQ(list({1, 2.5, 0.1234567}).values, u"1,2.5,0.123457");
    EXPECT_EQ(list({100}).values, u"100");
    EXPECT_EQ(list({0}).values, u"0");
}

} // namespace
