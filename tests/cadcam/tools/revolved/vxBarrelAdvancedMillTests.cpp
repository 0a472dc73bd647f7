/*
 * Checks that a barrel-shaped mill can be described in interchangeable ways, survives unit
 * conversion and rebuilding, and rejects impossible geometry with exact error codes. The tests
 * start from one metric description, change a few of its fields and construct a mill from the
 * result. Its flank is a circular arc whose centre is placed by a radial distance from the axis
 * and an axial distance from the tip. The numbers depend on each other through that circle, so
 * changing one constant means recomputing the others.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/tools/revolved/vxBarrelAdvancedMill.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <random>

namespace
{

using namespace cadcam;
using namespace cadcam::codes;
using Units = measures::vxUnitsFactory::Units;
using Mill = vxBarrelAdvancedMill;
using Codes = std::vector<std::uint32_t>;

constexpr double Tolerance = 1e-9; // in millimetres

// These two constants give the same arc. With radius 12 and centre at x = -2, the arc at the tip
// has x = sqrt(144 - 8.2532²) - 2 = 6.7112, which doubles to 13.4224.
constexpr double AxialDistance = 8.253205655191037;
constexpr double ReferenceDiameter = 13.422353045799834;

const Mill::FluteHeightDefinition UpperDiameter(BarrelFluteHeight::UpperDiameter, 10, Units::Metric);
const Mill::AxialPositionDefinition Height(BarrelAxialPosition::AxialDistance, AxialDistance, Units::Metric);
const Mill::RadialPositionDefinition Distance(BarrelRadialPosition::RadialDistance, -2, Units::Metric);

// Returns a fresh copy, so a test can change fields without affecting others. The shoulder is left
// unset. The widest diameter is 2 * (12 - 2) = 20, and the arc narrows to diameter 10 at height
// 8.2532 + sqrt(144 - 7²) = 18, within the shoulder length of 30.
Mill::Values GetValues()
{
    return {.fluteHeight = UpperDiameter,
            .axialPosition = Height,
            .radialPosition = Distance,
            .profileRadius = 12,
            .corner = {1, CornerRadiusType::Given},
            .shoulderLength = 30,
            .holder = vxHolderDefinition(50, 30, Units::Metric),
            .arbor = vxArborDefinition(14, 10, Units::Metric),
            .units = Units::Metric};
}

TEST(vxBarrelAdvancedMill, IsTheSameHoweverItIsDescribed)
{
    const Mill::FluteHeightDefinition fluteLength(BarrelFluteHeight::FluteLength, 18, Units::Metric);
    const Mill::AxialPositionDefinition reference(
        BarrelAxialPosition::ReferenceDiameter, ReferenceDiameter, Units::Metric);
    const Mill::RadialPositionDefinition diameter(BarrelRadialPosition::MaximumDiameter, 20, Units::Metric);
    Mill::Values values = GetValues();
    // Walks through all eight combinations of the two ways to give each dimension. The
    // alternatives agree only for profile radius 12, since each is derived from the other through
    // the arc.
    for (const auto& fluteHeight : {UpperDiameter, fluteLength})
        for (const auto& axialPosition : {Height, reference})
            for (const auto& radialPosition : {Distance, diameter})
            {
                values.fluteHeight = fluteHeight;
                values.axialPosition = axialPosition;
                values.radialPosition = radialPosition;
                const Mill mill(values);
                EXPECT_NEAR(mill.GetDiameter(), 20, Tolerance);
                EXPECT_NEAR(mill.GetCuttingPartLength(), 18, Tolerance);
                EXPECT_NEAR(mill.GetUpperDiameter(), 10, Tolerance);
                EXPECT_NEAR(mill.GetReferenceDiameter(), ReferenceDiameter, Tolerance);
                EXPECT_NEAR(mill.GetAxialDistance(), AxialDistance, Tolerance);
                EXPECT_NEAR(mill.GetRadialDistance(), -2, Tolerance);
                // No shoulder was passed in, so none may be reported as custom, whichever
                // description was used.
                EXPECT_FALSE(mill.HasCustomShoulder());
            }
}

TEST(vxBarrelAdvancedMill, IsAcceptedAgainWhenConvertedSavedAndLoaded)
{
    // The engine is default-seeded, so its raw sequence repeats from run to run and a failing
    // radius can be reproduced.
    std::mt19937 engine;
    for (int i = 0; i < 200; ++i)
    {
        const double radius = std::uniform_real_distribution(20.0, 1500.0)(engine);
        Mill::Values values = GetValues();
        values.profileRadius = radius;
        // Moving the centre by the same amount as the radius keeps the widest diameter at 2 *
        // (radius + 10 - radius) = 20, which the upper diameters below rely on.
        values.radialPosition = {BarrelRadialPosition::RadialDistance, 10 - radius, Units::Metric};
        // Every other mill is widest where the flutes end.
        values.fluteHeight = {BarrelFluteHeight::UpperDiameter, i % 2 == 0 ? 20.0 : 19.5, Units::Metric};
        // Flat arcs need more length: at radius 1500 and upper diameter 19.5 the flutes end near
        // 8.25 + 27.39 = 35.64, beyond the default 30.
        values.shoulderLength = 100;
        Mill mill(values);
        mill.SetUnits(Units::Inch);

        // Rebuilds the description purely from getters, after the conversion, so the numbers and
        // the units passed along are both in inches. The shoulder is handed over as well, unlike
        // in the starting values.
        values = {.fluteHeight = mill.GetFluteHeightDefinition(),
                  .axialPosition = mill.GetAxialPositionDefinition(),
                  .radialPosition = mill.GetRadialPositionDefinition(),
                  .profileRadius = mill.GetProfileRadius(),
                  .corner = {mill.GetCornerRadius(), mill.GetCornerRadiusType()},
                  .shoulderLength = mill.GetShaftLength(),
                  .holder = mill.GetHolder(),
                  .arbor = mill.GetArbor(),
                  .units = mill.GetUnits(),
                  .shoulder = mill.GetShoulderDefinition()};
        // The comparison is exact on purpose: rounding in the conversion must neither get the
        // rebuilt mill refused, notably when the flutes end right at the widest point, nor shift
        // its cutting length.
        EXPECT_EQ(Mill(values).GetCuttingPartLength(), mill.GetCuttingPartLength()) << radius;
    }
}

TEST(vxBarrelAdvancedMill, ConvertsWhatItIsDescribedBy)
{
    const Mill mill(GetValues());
    // Converting a copy keeps the metric mill available for the derived reference diameter
    // compared below.
    Mill converted = mill;
    converted.SetUnits(Units::Inch);
    EXPECT_DOUBLE_EQ(converted.GetFluteHeightDefinition().GetValue(), 10 / 25.4);
    EXPECT_DOUBLE_EQ(converted.GetAxialPositionDefinition().GetValue(), AxialDistance / 25.4);
    EXPECT_DOUBLE_EQ(converted.GetRadialPositionDefinition().GetValue(), -2 / 25.4);
    EXPECT_EQ(converted.GetRadialPositionDefinition().GetUnits(), Units::Inch);
    EXPECT_DOUBLE_EQ(converted.GetProfileRadius(), 12 / 25.4);
    EXPECT_DOUBLE_EQ(converted.GetCornerRadius(), 1 / 25.4);
    EXPECT_DOUBLE_EQ(converted.GetAxialDistance(), AxialDistance / 25.4);
    EXPECT_DOUBLE_EQ(converted.GetRadialDistance(), -2 / 25.4);
    EXPECT_DOUBLE_EQ(converted.GetReferenceDiameter(), mill.GetReferenceDiameter() / 25.4);
    EXPECT_DOUBLE_EQ(converted.GetUpperDiameter(), 10 / 25.4);
}

TEST(vxBarrelAdvancedMill, ComparesItsCornerAndItsDescription)
{
    const Mill mill(GetValues());
    EXPECT_TRUE(*mill.Copy() == mill);
    Mill::Values otherCorner = GetValues();
    otherCorner.corner.radius = 1.1;
    EXPECT_FALSE(Mill(otherCorner) == mill);
    Mill::Values otherDescription = GetValues();
    // Diameter 20 describes the same shape as radial distance -2, yet the mills must differ,
    // because equality includes how the dimension was given.
    otherDescription.radialPosition = {BarrelRadialPosition::MaximumDiameter, 20, Units::Metric};
    EXPECT_FALSE(Mill(otherDescription) == mill);
}

TEST(vxBarrelAdvancedMill, TakesTheLargestCornerAsABall)
{
    Mill::Values values = GetValues();
    values.corner.type = CornerRadiusType::Full;
    const Mill mill(values);
    // For a full corner the radius is read back from the mill, not taken from the input. A fillet
    // centred on the axis, at x = 0, is what makes the tip a ball.
    const BarrelArc barrel = {12, {mill.GetRadialDistance(), mill.GetAxialDistance()}};
    EXPECT_NEAR(ComputeBarrelFillet(barrel, mill.GetCornerRadius()).centre.x, 0, Tolerance);
}

TEST(vxBarrelAdvancedMill, RefusesWhatDoesntFit)
{
    const auto withFluteHeight = [](BarrelFluteHeight type, double value)
    {
        Mill::Values values = GetValues();
        values.fluteHeight = {type, value, Units::Metric};
        return values;
    };
    const auto withAxialPosition = [](BarrelAxialPosition type, double value)
    {
        Mill::Values values = GetValues();
        values.axialPosition = {type, value, Units::Metric};
        return values;
    };
    const auto withRadialDistance = [](double value)
    {
        Mill::Values values = GetValues();
        values.radialPosition = {BarrelRadialPosition::RadialDistance, value, Units::Metric};
        return values;
    };
    const auto withCorner = [](double radius, CornerRadiusType type)
    {
        Mill::Values values = GetValues();
        values.corner = {radius, type};
        return values;
    };
    struct Case
    {
        const char* name;
        // Building the values is deferred because a definition's constructor can itself raise, as
        // the last check shows; the call must therefore happen inside the error-collecting lambda.
        std::function<Mill::Values()> getValues;
        // Compared as a whole, so order and count matter: some refusals carry a single code,
        // others CantMakeBarrelMill followed by the cause.
        Codes errorCodes;
    };
    // Several limits are approached closely. The arc tops out at 8.2532 + 12 = 20.2532, so flute
    // length 21 misses it, while 20.2 meets it at x = 1.129 - 2, past the axis. A ball touching
    // the tip plane and the arc has radius 9.5928, just under the refused 9.6. A corner of 1 meets
    // the arc at height 0.34, above flutes of 0.1.
    const Case cases[] = {
        {"centre beyond the arc", [&] { return withRadialDistance(-12); }, {ProfileWithinRadialDistance}},
        {"arc above the tip",
         [&] { return withAxialPosition(BarrelAxialPosition::AxialDistance, 12.1); },
         {ProfileWithinAxialDistance}},
        {"reference diameter",
         [&] { return withAxialPosition(BarrelAxialPosition::ReferenceDiameter, 21); },
         {ProfileWithinReferenceRadius}},
        {"upper diameter",
         [&] { return withFluteHeight(BarrelFluteHeight::UpperDiameter, 21); },
         {ProfileWithinUpperRadius}},
        {"flute length", [&] { return withFluteHeight(BarrelFluteHeight::FluteLength, 21); }, {ProfileWithinFlutes}},
        {"corner",
         [&] { return withCorner(9.6, CornerRadiusType::Given); },
         {CantMakeBarrelMill, CornerReachesFullBarrelRadius}},
        {"corner below 0",
         [&] { return withCorner(-1, CornerRadiusType::Given); },
         {CantMakeBarrelMill, CantFilletBarrelAdvancedMill}},
        {"corner type", [&] { return withCorner(1, CornerRadiusType{3}); }, {CantMakeBarrelMill, UnknownCornerType}},
        {"corner above the flutes",
         [&] { return withFluteHeight(BarrelFluteHeight::FluteLength, 0.1); },
         {CantMakeBarrelMill, CornerOutsideBarrel}},
        {"widest at the tip",
         [&] { return withAxialPosition(BarrelAxialPosition::ReferenceDiameter, 20); },
         {CantMakeBarrelMill, MaximumNotAboveReference}},
        {"arc ends beyond the axis",
         [&]
         {
             Mill::Values values = withFluteHeight(BarrelFluteHeight::FluteLength, 20.2);
             values.shoulder = vxShoulderDefinitionExtender(10, 25, Units::Metric);
             return values;
         },
         {CantMakeBarrelMill, InvalidUpperDiameter}},
        {"arc ends at the axis",
         [&] { return withAxialPosition(BarrelAxialPosition::ReferenceDiameter, 1e-11); },
         {CantMakeBarrelMill, CornerReachesFullBarrelRadius}},
        {"arc ends at the very tip",
         []
         {
             // A 3-4-5 triangle puts the arc exactly on the axis at the tip: sqrt(5² - 4²) - 3 =
             // 0, so the reference diameter is 0.
             Mill::Values values = GetValues();
             values.profileRadius = 5;
             values.radialPosition = {BarrelRadialPosition::RadialDistance, -3, Units::Metric};
             values.axialPosition = {BarrelAxialPosition::AxialDistance, 4, Units::Metric};
             values.fluteHeight = {BarrelFluteHeight::UpperDiameter, 2, Units::Metric};
             values.corner = {};
             return values;
         },
         {CantMakeBarrelMill, NegativeReferenceDiameter}},
        {"type of the flute height", [&] { return withFluteHeight(BarrelFluteHeight{2}, 10); }, {UnknownFluteHeight}},
        {"flute height of 0",
         [&] { return withFluteHeight(BarrelFluteHeight::FluteLength, 0); },
         {FluteHeightNotPositive}},
        {"type of the axial position",
         [&] { return withAxialPosition(BarrelAxialPosition{2}, 10); },
         {UnknownAxialPosition}},
        {"axial position of 0",
         [&] { return withAxialPosition(BarrelAxialPosition::AxialDistance, 0); },
         {NegativeAxialPosition}}};
    for (const Case& tested : cases)
        EXPECT_EQ(tests::GetErrorCodes([&] { Mill{tested.getValues()}; }), tested.errorCodes) << tested.name;
    // Checked apart from the table because the definition alone must refuse the unknown type,
    // before any mill is constructed.
    EXPECT_THAT([] { Mill::RadialPositionDefinition(BarrelRadialPosition{2}, 1, Units::Metric); },
                tests::Raises(UnknownRadialPosition));
}

} // namespace
