/*
 * Checks how linear and rotary axes turn a value into a motion and report values they do not
 * allow. A value gives a motion matrix, which is combined with the transform of whatever carries
 * the axis into the child transform that the tests read. Limits and listed values are reported,
 * not enforced: the axis moves anyway. Changes to the centre show only once a value or a transform
 * is set again, so the order of calls matters.
 */
#include <tests/rovan/machine/model/Objects.h>

#include <cadcam/errors/vxcadcamException.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace
{

using namespace tests;
using rovan::vxAxisLimitViolation;

// The tolerance is absolute, as float matrices of a quarter or half turn leave tiny remainders
// where the exact result is 0.
void ExpectNear(const Point& point, const Point& expected)
{
    EXPECT_NEAR(point.x, expected.x, 1e-5);
    EXPECT_NEAR(point.y, expected.y, 1e-5);
    EXPECT_NEAR(point.z, expected.z, 1e-5);
}

TEST(mkdAxis, TurnsAboutItsLine)
{
    // The direction is brought to length 1. The line of rotation runs through x = 10, so the point
    // at x = 20 is 10 away from it and a quarter turn takes it to (10, 10, 0).
    const auto axis = NewRotaryAxis(u"C", {0, 0, 2}, {10, 0, 0});
    EXPECT_EQ(axis->GetDirection(), (Point{0, 0, 1}));
    axis->SetValue(90);
    ExpectNear(Apply(axis->GetChildTransform(), {20, 0, 0}), {10, 10, 0});

    // The carrier's transform is applied after the motion and takes effect at once, without
    // setting the value again.
    axis->SetTransform(Matrix::CreateTranslation({0, 0, 5}));
    ExpectNear(Apply(axis->GetChildTransform(), {20, 0, 0}), {10, 10, 5});

    // A quarter turn about X takes the axis direction from (0, 0, 1) to (0, -1, 0).
    axis->SetTransform(NewRotaryAxis(u"A", {1, 0, 0})->ComputeMotionMatrix(90));
    ExpectNear(axis->GetTransformedDirection(), {0, -1, 0});
}

TEST(mkdAxis, MovesAlongItsDirection)
{
    // The vector has length 5 and is reduced to (0, 0.6, 0.8), so a value of 10 moves by (0, 6, 8)
    // and not by ten times the vector given.
    const auto axis = NewLinearAxis(u"V", {0, 3, 4});
    axis->SetValue(10);
    ExpectNear(axis->GetChildTransform().GetTranslation(), {0, 6, 8});
}

TEST(mkdAxis, RefusesADirectionWithoutLength)
{
    EXPECT_THAT([] { NewLinearAxis(u"X", {0, 0, 0}); }, Raises<vxcadcamException>(cadcam::codes::NullVector));
    // A very short vector still has a direction and is accepted. The refused call after it must
    // leave that direction in place.
    const auto axis = NewLinearAxis(u"X", {0, 0, 0.001f});
    EXPECT_THAT([&] { axis->SetDirection({}); }, Raises<vxcadcamException>(cadcam::codes::NullVector));
    EXPECT_EQ(axis->GetDirection(), (Point{0, 0, 1}));
}

TEST(mkdAxis, TakesAndReportsForbiddenValues)
{
    const auto axis = NewLinearAxis(u"X");
    // Whatever the verdict, the value must have been stored and the axis must have moved there.
    const auto set = [&](double value)
    {
        const auto violation = axis->SetValue(value);
        EXPECT_EQ(axis->GetValue(), value);
        EXPECT_EQ(axis->GetChildTransform().GetTranslation().x, static_cast<float>(value));
        return violation;
    };
    // The limits here are -1000 and 1000. An excess of 0.0000005 is tolerated, one of 0.00001 is
    // not.
    EXPECT_EQ(set(1000.0000005), vxAxisLimitViolation::None);
    EXPECT_EQ(set(1000.00001), vxAxisLimitViolation::AboveMaximum);
    EXPECT_EQ(set(-1000.00001), vxAxisLimitViolation::BelowMinimum);

    axis->SetValueValidator(
        misc::MakeAutoPointer<misc::vxListBasedDiscreteValueValidator<double>>(std::list{1.0, 2000.0}));
    // This value is both missing from the list and below the minimum; the list is reported first.
    // The next one, 2000, is listed, so its violation of the maximum comes through.
    EXPECT_EQ(set(-1000.00001), vxAxisLimitViolation::NotAllowed);
    EXPECT_EQ(set(2000), vxAxisLimitViolation::AboveMaximum);
    EXPECT_EQ(set(1), vxAxisLimitViolation::None);
}

/// Moves come as floats. Half of all limits in inches lie between the float that is meant and its neighbour.
TEST(mkdAxis, AllowsItsOwnLimitsAsFloats)
{
    // In the third case the limit was rounded to six decimals, while the host means the exact
    // quotient. The float of that quotient must pass although it need not be the float nearest to
    // the limit.
    const struct
    {
        double limit;
        double meant; ///< by the host
    } cases[] = {{500.1, 500.1}, {1020 / 25.4, 1020 / 25.4}, {40.157480, 1020 / 25.4}, {123456.789, 123456.789}};
    for (const auto& [limit, meant] : cases)
    {
        const auto axis = NewLinearAxis(u"X");
        axis->SetMinValue(-limit);
        axis->SetMaxValue(limit);
        const auto single = static_cast<float>(meant);
        EXPECT_EQ(axis->CheckValue(single), vxAxisLimitViolation::None) << limit;
        EXPECT_EQ(axis->CheckValue(-single), vxAxisLimitViolation::None) << limit;
        // Near 40 floats are about 0.000004 apart and the added 1e-5 moves by several of them.
        // Near 123456 they are about 0.008 apart and the sum changes nothing, so nextafter makes
        // sure that the value is larger.
        const double beyond = std::nextafter(single + 1e-5F, 1e30F);
        EXPECT_EQ(axis->CheckValue(beyond), vxAxisLimitViolation::AboveMaximum) << limit;
        EXPECT_EQ(axis->CheckValue(-beyond), vxAxisLimitViolation::BelowMinimum) << limit;
    }
}

TEST(mkdAxis, AllowsItsListedValuesAsFloats)
{
    const auto turret = NewRotaryAxis(u"T");
    std::list<double> places;
    // Seven places around a circle, 360 / 7 degrees apart and rounded to six decimals, which
    // floats cannot hold exactly.
    for (int i = 0; i < 7; ++i)
        places.push_back(i * 51.428571);
    turret->SetValueValidator(misc::MakeAutoPointer<misc::vxListBasedDiscreteValueValidator<double>>(places));
    for (const double place : places)
        EXPECT_EQ(turret->CheckValue(static_cast<float>(place)), vxAxisLimitViolation::None) << place;
    // The first value is a float but too far from 51.428571. The second is only 0.0000005 away,
    // less than rounding to float can cost here, and is refused all the same.
    EXPECT_EQ(turret->CheckValue(51.42F), vxAxisLimitViolation::NotAllowed);
    EXPECT_EQ(turret->CheckValue(51.4285715), vxAxisLimitViolation::NotAllowed); // no float, so it wasn't rounded
}

TEST(mkdAxis, AppliesNewDataWithTheNextValueOrPlace)
{
    const auto axis = NewRotaryAxis(u"C");
    axis->SetValue(180);
    axis->SetRotationCenter({10, 0, 0});
    // The child transform still belongs to the old centre, where the origin stays put. Setting the
    // same value again must not be skipped as no change: it brings in the new centre, and half a
    // turn about x = 10 takes the origin to x = 20.
    ExpectNear(Apply(axis->GetChildTransform(), {}), {});
    axis->SetValue(180);
    ExpectNear(Apply(axis->GetChildTransform(), {}), {20, 0, 0});

    // A matrix set directly replaces the motion computed from the value. It survives a new carrier
    // transform, which adds 5 to its z of 3, and is dropped when the next value is set.
    axis->SetCurrentMatrix(Matrix::CreateTranslation({1, 2, 3}));
    ExpectNear(Apply(axis->GetChildTransform(), {}), {1, 2, 3});
    axis->SetTransform(Matrix::CreateTranslation({0, 0, 5})); // what carries it has moved
    ExpectNear(Apply(axis->GetChildTransform(), {}), {1, 2, 8});
    axis->SetValue(180);
    ExpectNear(Apply(axis->GetChildTransform(), {}), {20, 0, 5});
}

TEST(mkdAxis, ConvertsItsUnits)
{
    const auto linear = NewLinearAxis(u"X");
    linear->SetMinValue(-254);
    linear->SetMaxValue(508);
    linear->SetInitialValue(127);
    linear->SetValue(25.4);
    linear->SetValueValidator(
        misc::MakeAutoPointer<misc::vxListBasedDiscreteValueValidator<double>>(std::list{0.0, 50.8}));
    // Limits, initial value and listed values are divided by 25.4, so the listed 50.8 is now met
    // by 2.
    linear->SetUnits(Inch);
    EXPECT_NEAR(linear->GetMinValue(), -10, 1e-9);
    EXPECT_NEAR(linear->GetMaxValue(), 20, 1e-9);
    EXPECT_NEAR(linear->GetInitialValue(), 5, 1e-9);
    EXPECT_EQ(linear->GetValue(), 25.4); // which is up to whoever converts the whole machine
    EXPECT_EQ(linear->CheckValue(2), rovan::vxAxisLimitViolation::None);
    EXPECT_EQ(linear->CheckValue(3), rovan::vxAxisLimitViolation::NotAllowed);

    const auto rotary = NewRotaryAxis(u"C", {0, 0, 1}, {254, 0, 0});
    rotary->SetValue(180);
    rotary->SetUnits(Inch);
    // A rotary axis keeps its limits, which are angles, but its centre moves from 254 mm to 10
    // inches. Half a turn then takes the origin to 20.
    EXPECT_EQ(rotary->GetMaxValue(), 1000);
    rotary->SetTransform({});
    ExpectNear(Apply(rotary->GetChildTransform(), {}), {20, 0, 0});
}

TEST(mkdAxis, CopiesEverythingButItsTree)
{
    rovan::mkdKinematicTree tree(true);
    const auto axis = NewRotaryAxis(u"C", {0, 0, 1}, {10, 0, 0});
    const auto thing = NewTransform(u"thing");
    // The inner call runs first and its result becomes the parent, so the transform named thing
    // follows the axis.
    tree.AddObject(thing, tree.AddObject(axis));
    axis->SetMaxValue(50);
    axis->SetShowSlider(false);
    axis->SetValue(45);

    const auto copy = misc::DynamicPointerCast<rovan::mkdRotationalAxis>(axis->Clone(true));
    EXPECT_EQ(copy->GetName(), u"C");
    EXPECT_EQ(copy->GetValue(), 45);
    EXPECT_EQ(copy->GetMaxValue(), 50);
    EXPECT_FALSE(copy->GetShowSlider());
    EXPECT_EQ(copy->GetChildTransform(), axis->GetChildTransform());

    // Moving the copy must reach neither the original axis nor the object that hangs on it.
    copy->SetValue(0);
    EXPECT_EQ(thing->GetTransform(), axis->GetChildTransform());
    EXPECT_EQ(axis->GetValue(), 45);
}

/// Values from a damaged file or a careless host must not end in a crash.
TEST(mkdAxis, SurvivesValuesThatAreNoNumbers)
{
    const auto axis = NewRotaryAxis(u"C");
    // What these calls return is left open. The point is that no NaN or infinity stays behind in
    // the matrix, so that the next ordinary value works; 1e300 is finite but too large for a
    // float.
    for (const double value :
         {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity(), 1e300})
        axis->SetValue(value);
    axis->SetValue(90);
    ExpectNear(Apply(axis->GetChildTransform(), {1, 0, 0}), {0, 1, 0});
}

} // namespace
