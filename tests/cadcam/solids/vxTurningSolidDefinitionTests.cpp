/*
 * Checks which turning tool holders can be built from a set of parameters, and with which error
 * code the others are refused. MakeUsual fills a parameter set with defaults; the tests for
 * refusals then spoil one value of it and hand the set to the constructor of the holder. Calls
 * that should fail are wrapped in lambdas, so that the matcher runs them itself and can compare
 * the code of the exception. The last test does the same for holders whose outline is a 2D
 * contour.
 */
#include <cadcam/solids/vxTurningSolidDefinition.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/vxContourTurningSolidDefinition.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <functional>
#include <set>

namespace
{

using namespace cadcam;
using namespace cadcam::codes;
using Insert = HolderInsertType;
using Parameters = vxTurningSolidDefinitionParameters;
using Units = measures::vxUnitsFactory::Units;

// The insert, the holder type and the units have to be set before SetDefaults, since the defaults
// depend on them. An unknown insert such as 9 already throws here, before any holder is
// constructed.
Parameters MakeUsual(Insert insertType, std::uint32_t holderType, Units units = Units::Metric)
{
    Parameters parameters{.insertType = insertType, .holderType = holderType, .units = units};
    parameters.SetDefaults();
    return parameters;
}

// The holder types that exist for an insert type, written out by hand so that the test does not
// ask the code it checks. Of the 9 * 12 = 108 pairs which the loops below try, 5 + 3 * 10 + 4 * 3
// + 3 = 50 are accepted; holder types 7 and 11 belong to no insert.
std::set<std::uint32_t> GetHolderTypes(int insertType)
{
    if (insertType == 0)
        return {0, 1, 2, 3, 8};
    if (insertType <= 3)
        return {0, 1, 2, 3, 4, 5, 6, 8, 9, 10};
    // Insert types 4 to 7 share the second set. Both sets are spelled with their type, because a
    // bare braced list can not stand in a conditional expression.
    return insertType == 8 ? std::set<std::uint32_t>{0, 1, 2} : std::set<std::uint32_t>{0, 1, 8};
}

TEST(TurningHolder, CanBeMadeFromTheUsualValuesOfEveryStyle)
{
    for (int insertType = 0; insertType <= 8; ++insertType)
        for (std::uint32_t holderType = 0; holderType <= 11; ++holderType)
            for (const Units units : {Units::Metric, Units::Inch})
            {
                SCOPED_TRACE(testing::Message() << insertType << ", " << holderType << ", units " << units);
                // MakeUsual is called inside the lambda, so that an unknown holder type may be
                // refused by SetDefaults or by the constructor and is caught either way.
                const auto make = [&]
                { return vxTurningSolidDefinition(MakeUsual(Insert(insertType), holderType, units)); };
                // The inch height is a rounded default of its own and no converted 10 mm, which
                // would be 0.3937. That is why it can be compared exactly.
                if (GetHolderTypes(insertType).contains(holderType))
                    EXPECT_EQ(make().GetHolderHeight(), units == Units::Metric ? 10 : 0.39);
                else
                    EXPECT_THAT(make, tests::Raises<vxcadcamException>(UnknownHolderType));
            }
    // 9 is one past the last insert type. No holder is constructed here, so the error has to come
    // from SetDefaults.
    EXPECT_THAT([] { (void)MakeUsual(Insert(9), 0); }, tests::Raises<vxcadcamException>(UnknownHolderInsert));
}

TEST(TurningHolder, HasUsualValues)
{
    // This constructor has a height of its own: 0.393 inches, where parameters filled by
    // SetDefaults lead to 0.39 in the test above.
    const vxTurningSolidDefinition triangle(Units::Inch);
    EXPECT_EQ(triangle.GetHolderHeight(), 0.393);
    EXPECT_EQ(triangle.GetDimensions(),
              (HolderDimensions{.A = 3.94, .B = 1.18, .C = 1.02, .D = 1.18, .E = 0.39, .F = 0.39}));
    EXPECT_EQ(vxTurningSolidDefinition(Units::Inch, Insert::Round).GetDimensions(),
              (HolderDimensions{.A = 3.94, .B = 1.18, .C = 1.18, .D = 0.31, .E = 45}));
    EXPECT_EQ(MakeUsual(Insert::Hexagonal, 8, Units::Inch).dimensions,
              (HolderDimensions{
                  .A = 3.94, .B = 2.76, .C = 1.02, .D = 1.18, .E = 0.79, .F = 0.79, .G = 0.12, .H = 0.12, .I = 20}));
    EXPECT_EQ(MakeUsual(Insert::Groove, 2, Units::Inch).dimensions,
              (HolderDimensions{.A = 3.94, .B = 0.39, .C = 0.79, .D = 0.24}));
}

TEST(TurningHolder, RefusesImpossibleDimensions)
{
    // Comparisons with NaN are false, so a check written as "A <= 0" would let it pass. The row
    // that uses it needs a check of the form "not A > 0".
    const double NotANumber = std::numeric_limits<double>::quiet_NaN();
    const struct
    {
        Insert insertType;
        std::uint32_t holderType;
        // A pointer to a member lets a row name the field that the loop overwrites.
        double HolderDimensions::* dimension;
        double value;
        std::uint32_t errorCode; ///< 0 when it is possible
    } cases[] = {
        {Insert::Triangle, 0, &HolderDimensions::A, 0, HolderLengthNotPositive},
        {Insert::Triangle, 0, &HolderDimensions::A, NotANumber, HolderLengthNotPositive},
        {Insert::Triangle, 0, &HolderDimensions::I, 1, UnusedDimensionNotZero},
        {Insert::Triangle, 0, &HolderDimensions::I, 1e-12, 0},
        {Insert::Triangle, 0, &HolderDimensions::B, 100, HolderANotAboveB},
        {Insert::Triangle, 0, &HolderDimensions::D, 26, HolderDNotAboveC},
        {Insert::Triangle, 0, &HolderDimensions::F, 26, HolderCNotAboveF},
        {Insert::Triangle, 0, &HolderDimensions::E, 30, HolderBNotAboveE},
        {Insert::Triangle, 1, &HolderDimensions::E, 90, 0},
        {Insert::Triangle, 1, &HolderDimensions::E, 90.1, HolderENotAcute},
        {Insert::Triangle, 1, &HolderDimensions::F, 1, UnusedDimensionNotZero},
        {Insert::Triangle, 2, &HolderDimensions::D, 1, UnusedDimensionNotZero},
        {Insert::Triangle, 3, &HolderDimensions::F, 361, HolderFOutOfRange},
        {Insert::Triangle, 8, &HolderDimensions::E, 30, HolderEReachesShank},
        {Insert::Triangle, 8, &HolderDimensions::G, 30, HolderGReachesShank},
        {Insert::Diamond, 0, &HolderDimensions::E, 0, HolderENotAcute},
        {Insert::Diamond, 2, &HolderDimensions::F, -1, HolderFOutOfRange},
        {Insert::Diamond, 9, &HolderDimensions::G, 361, HolderGOutOfRange},
        {Insert::Square, 3, &HolderDimensions::E, 0, HolderLengthNotPositive},
        {Insert::Square, 4, &HolderDimensions::D, 1, UnusedDimensionNotZero},
        {Insert::Square, 5, &HolderDimensions::D, 91, HolderDNotAcute},
        {Insert::Square, 6, &HolderDimensions::F, 1, UnusedDimensionNotZero},
        {Insert::Parallelogram, 8, &HolderDimensions::D, 361, HolderDOutOfRange},
        {Insert::Parallelogram, 8, &HolderDimensions::D, 0, 0},
        {Insert::Parallelogram, 10, &HolderDimensions::G, 1, UnusedDimensionNotZero},
        {Insert::Octagonal, 0, &HolderDimensions::D, 30, HolderCNotAboveD},
        {Insert::Pentagonal, 1, &HolderDimensions::F, 8, HolderFNotBetweenDAndC},
        {Insert::Pentagonal, 1, &HolderDimensions::F, 30, HolderFNotBetweenDAndC},
        {Insert::Round, 8, &HolderDimensions::I, 91, HolderINotAcute},
        {Insert::Hexagonal, 8, &HolderDimensions::E, 30, HolderEReachesShank},
        {Insert::Groove, 0, &HolderDimensions::B, 100, HolderANotAboveB},
        {Insert::Groove, 1, &HolderDimensions::C, 6, HolderCNotAboveD},
        {Insert::Groove, 2, &HolderDimensions::D, 100, HolderANotAboveD},
        {Insert::Groove, 2, &HolderDimensions::B, 200, 0},
        {Insert::Groove, 2, &HolderDimensions::E, 1, UnusedDimensionNotZero},
    };
    for (const auto& c : cases)
    {
        // Gives the index of the row. This works only because c is a reference into the array; a
        // copy would have an unrelated address.
        SCOPED_TRACE(&c - cases);
        Parameters parameters = MakeUsual(c.insertType, c.holderType);
        // Written after the defaults are in place, so that this is the one value that differs from
        // a holder known to be accepted.
        parameters.dimensions.*c.dimension = c.value;
        if (c.errorCode == 0)
            EXPECT_NO_THROW(vxTurningSolidDefinition{parameters});
        else
            EXPECT_THAT([&] { vxTurningSolidDefinition{parameters}; }, tests::Raises<vxcadcamException>(c.errorCode));
    }
}

TEST(TurningHolder, RefusesAnImpossibleShank)
{
    const struct
    {
        std::uint32_t errorCode;
        // Changes the parameters in place. std::function gives the different lambdas one type,
        // which the array needs.
        std::function<void(Parameters&)> spoil;
    } cases[] = {
        {UnknownHand, [](Parameters& parameters) { parameters.hand = HolderHand(2); }},
        {CylindricalShankNotSupported, [](Parameters& parameters) { parameters.shankType = ShankType::Cylindrical; }},
        {UnknownShank, [](Parameters& parameters) { parameters.shankType = ShankType(2); }},
        {HeightNotPositive, [](Parameters& parameters) { parameters.height = 0; }},
    };
    for (const auto& c : cases)
    {
        // Made anew for each case, so that the damage of one does not hide that of the next.
        Parameters parameters = MakeUsual(Insert::Triangle, 0);
        c.spoil(parameters);
        EXPECT_THAT([&] { vxTurningSolidDefinition{parameters}; }, tests::Raises<vxcadcamException>(c.errorCode));
    }
}

TEST(TurningHolder, KeepsItsAnglesInOtherUnits)
{
    vxTurningSolidDefinition holder(MakeUsual(Insert::Diamond, 8));
    // Converts the present lengths instead of loading the inch defaults: a height of 10 mm becomes
    // 0.3937 and not 0.39. The small tolerances below allow for rounding in the last digits.
    holder.SetUnits(Units::Inch);
    const HolderDimensions& inches = holder.GetDimensions();
    EXPECT_NEAR(holder.GetHolderHeight(), 10 / 25.4, 1e-15);
    EXPECT_NEAR(inches.A, 100 / 25.4, 1e-15);
    EXPECT_NEAR(inches.F, 20 / 25.4, 1e-15);
    // D is an angle for this insert and holder type. Divided like a length it would be 1.18, so it
    // has to stay exactly 30.
    EXPECT_EQ(inches.D, 30);
}

TEST(ContourTurningHolder, RefusesOutlinesThatCrossThemselves)
{
    using Outline = vx2dContour<double>;
    using Points = std::vector<vxTPoint2d<double>>;
    // The first line ends at (5, 0) and the second starts at (5, 1). PushBack accepts that, so the
    // gap is only noticed when a holder is made from the outline.
    Outline gap(Points{{0, 0}, {5, 0}});
    gap.PushBack(vx2dLine<double>({5, 1}, {0, 5}));
    const struct
    {
        const char* name;
        Outline outline;
        // An outline may be empty or open, but its lines have to follow on each other and must not
        // cross. The bow tie closes properly, yet its first and third lines meet at (2.5, 2.5).
        bool isRefused;
    } cases[] = {
        {"empty", {}, false},
        {"closed", Outline(Points{{0, 0}, {5, 0}, {5, 5}, {0, 0}}), false},
        {"open", Outline(Points{{0, 0}, {5, 0}, {5, 5}}), false},
        {"with a gap", gap, true},
        {"bow tie", Outline(Points{{0, 0}, {5, 5}, {5, 0}, {0, 5}, {0, 0}}), true},
    };
    for (const auto& c : cases)
    {
        const auto make = [&]
        { vxContourTurningSolidDefinition(c.outline, 10, HolderHand::Right, ShankType::Rectangular, Units::Metric); };
        if (c.isRefused)
            EXPECT_THAT(make, tests::Raises<vxcadcamException>(InvalidTurningContour)) << c.name;
        else
            EXPECT_NO_THROW(make()) << c.name;
    }
}

} // namespace
