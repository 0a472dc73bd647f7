/*
 * Checks how posted moves are compared with the travel of a machine and how an excess is reported.
 * CheckAllLimits gathers the excesses of a path in a record, move by move, and
 * ThrowMachineLimitsError turns that record into the message of an exception. The rotary checks
 * are also tried alone, with and without whole turns.
 */
#include <post/machines/vx4axMachDef.h>
#include <post/machines/vx5axMachDef.h>
#include <post/moves/limits.h>
#include <post/moves/vxPosted5axMove.h>
#include <post/vxPostException.h>

#include <tests/support/Exceptions.h>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

vx5axMachDef MakeMachine(double minimum, double maximum, measures::vxMeasurable::Units units)
{
    const RotaryAxis c = {.direction = {0, 0, 1}, .minimum = minimum, .maximum = maximum};
    const RotaryAxis b = {.direction = {0, 1, 0}, .minimum = -110, .maximum = 110};
    return vx5axMachDef(vx5axMachDef::TableHead,
                        {c, b},
                        {.units = units, .linearAxes = {.minimum = {0, 0, 0}, .maximum = {500, 500, 500}}});
}

vxPosted5axMove MakeMove(const Point& point, double c = 0, double b = 0)
{
    return vxPosted5axMove({.point = point}, {c, b});
}

TEST(limitsTest, KnowWholeTurns)
{
    // The first flag is for the angle as it stands, the second for the angle with whole turns
    // added or removed. -100 + 360 = 260 lies within 0 to 270, but -80 + 360 = 280 doesn't. With
    // 350 to 10 the range runs through zero, so 355 is outside as a number but inside as a
    // direction.
    const struct
    {
        const char* name;
        double minimum;
        double maximum;
        double angle;
        bool isOutside;
        bool staysOutside;
    } cases[] = {
        {"inside", 0, 360, 10, false, false},
        {"a turn too far", 0, 360, 370, true, false},
        {"a turn back", 0, 270, -100, true, false},
        {"in the gap", 0, 270, -80, true, true},
        {"past zero", 350, 10, 355, true, false},
        {"locked, elsewhere", 30, 30, 31, true, true},
        {"locked, a turn too far", 30, 30, 390, true, false},
        {"at the tolerance", 0, 90, 90.5, false, false},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.name);
        const vx5axMachDef machine = MakeMachine(each.minimum, each.maximum, measures::vxUnitsFactory::Metric);
        const vxPosted5axMove move = MakeMove({}, each.angle);
        EXPECT_EQ(ExceedsRotaryLimits(move, machine, 0.5), each.isOutside);
        EXPECT_EQ(ExceedsRotaryLimitsModulo(move, machine, 0.5), each.staysOutside);
    }
}

TEST(limitsTest, TellHowFarAPathIsOutside)
{
    const vx5axMachDef machine = MakeMachine(0, 360, measures::vxUnitsFactory::Metric);
    vxAxisLimitsRecord record;
    // The record keeps the extreme of the path, -7, though -6 comes after it.
    for (const double x : {-5, -7, -6})
        EXPECT_TRUE(CheckAllLimits(MakeMove({x, 0, 512.3}, 10, 111), machine, 0.001, record));
    // Values of 500 and 110 lie on their limits, which is still inside, and leave the record as it
    // was.
    EXPECT_FALSE(CheckAllLimits(MakeMove({500, 0, 0}, 0, 110), machine, 0.001, record));

    vxAxisLimitsRecord expected;
    // Indices 0 to 2 are the linear axes, 3 and 4 the rotary ones.
    expected.axes[0].lowestBelowMinimum = -7;
    expected.axes[2].highestAboveMaximum = 512.3;
    expected.axes[4].highestAboveMaximum = 111;
    EXPECT_EQ(record, expected);
    EXPECT_THAT([&] { ThrowMachineLimitsError(record, machine); },
                tests::Raises(codes::LimitsExceeded,
                              u"The machine limits are reached and exceeded for:\n"
                              u"\n\tFirst Tr. Axis(X) = -7.00 (min.0.00)"
                              u"\n\tThird Tr. Axis(Z) = 512.30 (max.500.00)"
                              u"\n\tSecond Rot. Axis = 111.00 (max.110.00)"));
    // The record has an excess for a fifth axis, which a four-axis machine doesn't have.
    EXPECT_THAT([&] { ThrowMachineLimitsError(record, vx4axMachDef()); },
                tests::Raises<vxPostException>(codes::MissingLimitedAxis));
}

TEST(limitsTest, AreGivenWithFourDecimalsInInches)
{
    vxAxisLimitsRecord record;
    record.axes[3].highestAboveMaximum = 400;
    // Inches bring four decimals instead of two, and angles get them as well.
    EXPECT_THAT([&] { ThrowMachineLimitsError(record, MakeMachine(0, 360, measures::vxUnitsFactory::Inch)); },
                tests::Raises(codes::LimitsExceeded,
                              u"The machine limits are reached and exceeded for:\n"
                              u"\n\tFirst Rot. Axis = 400.0000 (max.360.0000)"));
}

} // namespace
