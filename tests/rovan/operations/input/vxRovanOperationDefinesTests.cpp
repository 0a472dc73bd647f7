/*
 * Checks the small value types that operations are made of: how a spindle takes its speeds, and
 * which differences between spindles, mountings, tool jobs, work coordinate points and tool
 * colours count in a comparison. The spindle tests run through tables: one applies a setter to a
 * spindle with a known speed and looks at mode, revolutions and surface speed together, the other
 * compares pairs in both directions.
 */
#include <rovan/operations/input/vxRovanAxis.h>
#include <rovan/operations/input/vxRovanOperationDefines.h>
#include <rovan/operations/input/vxRovanToolParams.h>

#include <rovan/errors/vxRovanException.h>

#include <tests/support/Exceptions.h>

#include <functional>
#include <limits>

namespace
{

using Defines = vxRovanOperationDefines;
using Spindle = Defines::SpindleInformation;
using SpeedMode = Defines::TurningSpindleSpeedMode;

// Not less than 0 in a comparison, so a plain test for negative values would let it through.
constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();

struct Speed
{
    bool operator==(const Speed&) const = default;

    SpeedMode mode;
    double revolutions;
    double surface;
};

Speed GetSpeed(const Spindle& spindle)
{
    // Both getters give the same value here, whichever way the speed was set, so Speed holds it
    // once.
    EXPECT_EQ(spindle.GetConstantRPM(), spindle.GetMaxRPM());
    return {spindle.GetSpeedMode(), spindle.GetMaxRPM(), spindle.GetConstantSurfaceSpeed()};
}

TEST(SpindleInformation, TakesSpeedsThatAreNotNegative)
{
    constexpr Speed None = {SpeedMode::Undefined, 0, 0};
    // Each case starts from here, with values other than 0, so that what a setter clears can be
    // seen.
    constexpr Speed Before = {SpeedMode::ConstantSurfaceSpeed, 3000, 200};
    // The inner function copies the number, because it runs after this call has returned.
    const auto constant = [](double revolutions)
    { return [=](Spindle& spindle) { spindle.SetConstantRPM(revolutions); }; };
    const auto surface = [](double speed, double revolutions)
    { return [=](Spindle& spindle) { spindle.SetConstantSurfaceSpeed(speed, revolutions); }; };
    // A 0 for either number clears the mode and both speeds, and the other number may then even be
    // negative: (0, -5) and (-5, 0) pass, (-1, 100) does not. A refused surface speed changes
    // nothing; a refused constant keeps the mode and the 3000 revolutions but leaves a surface
    // speed of 0.
    const struct
    {
        const char* name;
        std::function<void(Spindle&)> set;
        bool isRefused;
        Speed then;
    } cases[] = {
        {"constant", constant(500), false, {SpeedMode::ConstantRPM, 500, 0}},
        {"no constant", constant(0), false, None},
        {"negative constant", constant(-1), true, {Before.mode, Before.revolutions, 0}},
        {"no number", constant(NotANumber), true, {Before.mode, Before.revolutions, 0}},
        {"surface", surface(100, 400), false, {SpeedMode::ConstantSurfaceSpeed, 400, 100}},
        {"no surface", surface(0, -5), false, None},
        {"no limit", surface(-5, 0), false, None},
        {"negative surface", surface(-1, 100), true, Before},
        {"negative limit", surface(1, -100), true, Before},
    };
    for (const auto& [name, set, isRefused, then] : cases)
    {
        Spindle spindle;
        spindle.SetConstantSurfaceSpeed(Before.surface, Before.revolutions);
        if (isRefused)
            EXPECT_THAT([&] { set(spindle); }, tests::Raises(188, u"Can't set negative spindle speed.")) << name;
        else
            set(spindle);
        EXPECT_EQ(GetSpeed(spindle), then) << name;
    }
}

TEST(SpindleInformation, IsComparedByWhatTheSpindleDoes)
{
    using enum Defines::TurningSpindleMode;
    using Type = Defines::TurningSpindleType;
    const auto make = [](auto mode, Type type = Type::Undefined, double surface = 0, const char16_t* id = u"S")
    {
        Spindle spindle;
        spindle.SetMode(mode);
        spindle.SetType(type);
        spindle.SetId(id);
        // A surface speed of 0 leaves the speed undefined in spite of the limit of 100, so 0
        // against 50 differs in the speed mode too, and 51 against 50 in the surface speed alone.
        spindle.SetConstantSurfaceSpeed(surface, 100);
        return spindle;
    };
    // Turning counts as clockwise and an undefined type as stock, so these pairs are equal. An
    // undefined mode, however, differs from turning.
    const struct
    {
        const char* name;
        Spindle left;
        Spindle right;
        bool areEqual;
    } cases[] = {
        {"new", Spindle(), Spindle(), true},
        {"clockwise", make(Turning), make(TurningClockwise), true},
        {"counter-clockwise", make(Turning), make(TurningCounterClockwise), false},
        {"not turning", make(Turning), make(Undefined), false},
        {"stock", make(Turning), make(Turning, Type::Stock), true},
        {"tool", make(Turning), make(Turning, Type::Tool), false},
        {"speed mode", make(Turning), make(Turning, Type::Undefined, 50), false},
        {"surface speed", make(Turning, Type::Undefined, 51), make(Turning, Type::Undefined, 50), false},
        {"name", make(Turning), make(Turning, Type::Undefined, 0, u"s"), false},
    };
    for (const auto& [name, left, right, areEqual] : cases)
    {
        EXPECT_EQ(left == right, areEqual) << name;
        // Equality must not depend on which spindle stands on the left.
        EXPECT_EQ(right == left, areEqual) << name;
    }
}

TEST(OperationDefines, LeaveOutOfComparisonsWhatDoesNotCount)
{
    const Defines::Mounting mounting(u"Adapter", u"Vice", true);
    Defines::Mounting sourced = mounting;
    sourced.stockSource = u"Other adapter";
    EXPECT_EQ(mounting, sourced);
    EXPECT_NE(mounting, Defines::Mounting(u"adapter", u"Vice", true));
    EXPECT_NE(mounting, Defines::Mounting(u"Adapter", u"vice", true));
    EXPECT_NE(mounting, Defines::Mounting(u"Adapter", u"Vice", false));

    const Defines::ToolJob job(u"T1", u"Workpiece");
    Defines::ToolJob resolved = job;
    resolved.kinematicBranch = u"Table";
    EXPECT_EQ(job, resolved);
    EXPECT_NE(job, Defines::ToolJob(u"T1", u"Stock"));

    const Defines::WorkCoordinatePoint point(u"Workpiece");
    const Defines::WorkCoordinatePoint copy = point;
    // A copy shares its transforms, so what is added through it shows in the original as well. Two
    // points made separately are unequal even with the same name.
    copy.GetTransforms()->emplace(54, cadcam::vxMatrix<double, 4, 4>());
    EXPECT_EQ(point.GetTransforms()->size(), 1);
    EXPECT_EQ(point, copy);
    EXPECT_NE(Defines::WorkCoordinatePoint(u"W"), Defines::WorkCoordinatePoint(u"W"));
}

TEST(vxRovanToolParams, ComparesColorsAsTheyAreSeen)
{
    vxRovanToolParams black;
    EXPECT_EQ(black.GetHolderColor(), misc::vxColor(0, 0, 0));
    vxRovanToolParams almost;
    // Close enough to 0 to count as black, while 2e-6 is not. The arbor keeps this value, so the
    // later difference comes from the holder.
    almost.SetArborColor({0, 5e-7F, 0});
    EXPECT_EQ(almost, black);
    almost.SetHolderColor({0, 2e-6F, 0});
    EXPECT_NE(almost, black);
}

} // namespace
