#include <misc/numbers/vxValueValidator.h>

#include <gtest/gtest.h>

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
        const misc::vxSteppingBasedDiscreteValueValidator validator(minimum, maximum, step);
        for (const double value : allowed)
            EXPECT_TRUE(validator.IsValid(value)) << value << " in steps of " << step;
        for (const double value : refused)
            EXPECT_FALSE(validator.IsValid(value)) << value << " in steps of " << step;
    }
}

TEST(vxValueValidator, AllowsListedValues)
{
    const misc::vxListBasedDiscreteValueValidator validator({1, 2.5, 4});
    EXPECT_TRUE(validator.IsValid(2.5));
    EXPECT_TRUE(validator.IsValid(2.5 + 1e-13));
    EXPECT_FALSE(validator.IsValid(2.5 + 1e-11));
    EXPECT_TRUE(misc::vxListBasedDiscreteValueValidator({}).IsValid(7));
}

} // namespace
