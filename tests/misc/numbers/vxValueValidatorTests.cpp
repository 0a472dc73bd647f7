#include <misc/numbers/vxValueValidator.h>

#include <gtest/gtest.h>

#include <cmath>

namespace
{

struct StepCase
{
    double minimum;
    double maximum;
    double step;
    std::vector<double> allowed;
    std::vector<double> refused;
};

TEST(vxValueValidator, AllowsStepsFromTheMinimum)
{
    const StepCase cases[] = {
        {0, 10, 2.5, {0, 2.5, 7.5, 10, 7.500001, 10.0000000000001}, {7.6, 10.1, -0.1}},
        {-5, 5, 2, {-5, -3, 1, 5}, {0}},
        {-5, 5, -2, {-5, -3, 1, 5}, {0}},
        {0, 10, 0, {}, {0, 5}},
    };
    for (const auto& [minimum, maximum, step, allowed, refused] : cases)
    {
        const misc::vxSteppingBasedDiscreteValueValidator<double> validator(minimum, maximum, step);
        for (const double value : allowed)
            EXPECT_TRUE(validator.IsValid(value)) << value << " in steps of " << step;
        for (const double value : refused)
            EXPECT_FALSE(validator.IsValid(value)) << value << " in steps of " << step;
    }
}

TEST(vxValueValidator, AllowsListedValues)
{
    const misc::vxListBasedDiscreteValueValidator<double> validator({1, 2.5, 4});
    EXPECT_TRUE(validator.IsValid(2.5));
    EXPECT_TRUE(validator.IsValid(2.5 + 1e-13));
    EXPECT_FALSE(validator.IsValid(2.5 + 1e-11));
    EXPECT_TRUE(misc::vxListBasedDiscreteValueValidator<double>().IsValid(7));
}

struct FloatCase
{
    const char* name;
    misc::vxAutoPointer<misc::vxValueValidator<double>> validator;
    double allowed;
    double refused;
};

/// A machine of which 1020 mm are 40.157480314960630 inches, and whose turret has seven places.
TEST(vxValueValidator, AllowsWhatRoundingLeavesOfAValue)
{
    using misc::MakeAutoPointer;
    using List = misc::vxListBasedDiscreteValueValidator<double>;
    using Steps = misc::vxSteppingBasedDiscreteValueValidator<double>;
    constexpr double Limit = 1020 / 25.4;
    const FloatCase cases[] = {
        {"listed", MakeAutoPointer<List>(std::list{0.0, 51.428571, 102.857143}), 51.428571, 51.4286},
        {"any", MakeAutoPointer<List>(std::list<double>()), 7.1, std::nan("")},
        {"first step", MakeAutoPointer<Steps>(-Limit, Limit, 1.0), -Limit, -Limit - 0.001},
        {"last step", MakeAutoPointer<Steps>(-Limit, Limit, Limit / 10), Limit, Limit + 0.001},
        {"step far out", MakeAutoPointer<Steps>(0.0, 100000.0, 0.1), 77777.7, 77777.75},
        {"no step", MakeAutoPointer<Steps>(0.0, 10.0, 0.0), std::nan(""), 5},
    };
    for (const auto& [name, validator, allowed, refused] : cases)
    {
        EXPECT_TRUE(std::isnan(allowed) || validator->AllowsFloat(static_cast<float>(allowed))) << name;
        EXPECT_TRUE(std::isnan(refused) || !validator->AllowsFloat(static_cast<float>(refused))) << name;
    }
}

} // namespace
