/*
 * Checks how a measurable object changes its units. SetUnits works out a factor, hands it to the
 * virtual Scale and takes over the new units only afterwards, so an exception from Scale leaves
 * the old units in force. Length stands in for a real object and counts the calls.
 */
#include <misc/core/vxMeasurable.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <stdexcept>

namespace
{

using Units = measures::vxUnitsFactory::Units;
using measures::vxUnitsFactory;
constexpr auto Unknown = static_cast<Units>(3);

struct Length : measures::vxMeasurable
{
    explicit Length(Units units) : vxMeasurable(units) {}

    void Scale(Units newUnits, const double& factor) override
    {
        // Throws before anything is changed, as a Scale that fails halfway would leave numbers and
        // units apart.
        if (value < 0)
            throw std::domain_error("negative");
        EXPECT_NE(GetUnits(), newUnits) << "the old units hold while the numbers change";
        value *= factor;
        ++scalings;
    }

    double value = 1;
    int scalings = 0;
};

TEST(vxMeasurable, ConvertsOrKeepsTheNumbers)
{
    Length length(vxUnitsFactory::Metric);
    // Equal units do not reach Scale at all.
    length.SetUnits(vxUnitsFactory::Metric);
    EXPECT_EQ(length.scalings, 0);
    length.SetUnits(vxUnitsFactory::Inch);
    EXPECT_EQ(length.value, 0.03937007874015748);
    length.SetUnits(vxUnitsFactory::Metric);
    EXPECT_EQ(length.value, 0.9999999999999999) << "the factors are no exact inverses";
    // With true the number keeps its value and only the units change. Scale is still called, which
    // makes this the third call, so the factor it gets must be 1.
    length.SetUnits(vxUnitsFactory::Inch, true);
    EXPECT_EQ(length.value, 0.9999999999999999);
    EXPECT_EQ(length.scalings, 3);
    EXPECT_EQ(length.GetUnits(), vxUnitsFactory::Inch);
}

TEST(vxMeasurable, KeepsItsUnitsWhenItFails)
{
    Length length(vxUnitsFactory::Metric);
    EXPECT_THAT([&] { length.SetUnits(Unknown); }, tests::Raises<vxmeasuresException>(misc::codes::UnknownUnits));
    length.value = -1;
    EXPECT_THROW(length.SetUnits(vxUnitsFactory::Inch), std::domain_error);
    EXPECT_EQ(length.GetUnits(), vxUnitsFactory::Metric);
    EXPECT_THAT([] { Length{Unknown}; }, tests::Raises<vxmeasuresException>(misc::codes::UnknownUnits));
}

TEST(GetScaleFactor, KnowsOnlyTheTwoSystems)
{
    // Equal units give 1 even if they are unknown; only a pair of different units needs a known
    // factor.
    EXPECT_EQ(measures::GetScaleFactor(Unknown, Unknown), 1);
    EXPECT_THAT([] { (void)measures::GetScaleFactor(vxUnitsFactory::Metric, Unknown); },
                tests::Raises<vxmeasuresException>(misc::codes::UndefinedScaleFactor));
}
} // namespace
