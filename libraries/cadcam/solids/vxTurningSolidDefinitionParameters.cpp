/*
 * Fills, checks and scales the dimensions of turning holders by a table of styles. FindStyle turns
 * the insert type into a group of inserts and picks the row for that group and the holder type;
 * SetDefaults, Validate and ScaleHolder all start with it, so an unknown pair throws in each of
 * them. A row holds the usual dimensions, the letters that stand for lengths, and rules. Validate
 * applies the rules of the group and then those of the row, and the first broken one decides the
 * error code.
 */
#include <cadcam/solids/vxTurningSolidDefinitionParameters.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/scaleholder.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <string_view>
#include <vector>

namespace cadcam
{

namespace
{

using namespace cadcam::codes;

// The values index the array in GetCommonRules, so the order here and the order there must agree.
enum class Inserts
{
    Triangle,
    Quadrilateral,
    Polygon,
    Groove
};

// A condition on the dimensions whose letters it lists. Most kinds test each letter by itself, but
// Decreasing reads them as a chain: "CFD" asks for C above F and F above D.
struct Rule
{
    enum Kind
    {
        Positive,      ///< each
        Unused,        ///< each
        AcuteOrRight,  ///< above 0, up to 90 degrees
        Angle,         ///< from 0 to 360 degrees
        Decreasing,    ///< each above the next one
        InFrontOfShank ///< less than the head sticks out: A - B
    };

    Kind kind;
    std::string_view dimensions;
    // The initializer reads kind, which is declared earlier and so already set. Its two codes fit
    // Positive and Unused alone; a rule of another kind has to name its own code, or it would
    // report UnusedDimensionNotZero.
    std::uint32_t errorCode = kind == Positive ? HolderLengthNotPositive : UnusedDimensionNotZero;
};
using Rules = std::vector<Rule>;

// A row of the table, which several holder types may share, as 3 and 9 do for quadrilateral
// inserts. The letters in lengths decide what is converted to inches and scaled; a length left out
// there would keep its number when the units change.
struct HolderStyle
{
    Inserts inserts;
    std::vector<std::uint32_t> holderTypes;
    HolderDimensions usual;   ///< in millimetres and degrees
    std::string_view lengths; ///< all others are angles
    Rules rules;              ///< in the order in which they are checked, after those for all holders of such inserts
};

// A number outside the enumeration, which a cast can produce, matches no case and reaches the
// throw after the switch.
Inserts GetInserts(HolderInsertType insertType)
{
    switch (insertType)
    {
    case HolderInsertType::Triangle:
        return Inserts::Triangle;
    case HolderInsertType::Diamond:
    case HolderInsertType::Parallelogram:
    case HolderInsertType::Square:
        return Inserts::Quadrilateral;
    case HolderInsertType::Octagonal:
    case HolderInsertType::Pentagonal:
    case HolderInsertType::Round:
    case HolderInsertType::Hexagonal:
        return Inserts::Polygon;
    case HolderInsertType::Groove:
        return Inserts::Groove;
    }
    throw vxcadcamException(UnknownHolderInsert);
}

const Rules& GetCommonRules(Inserts inserts)
{
    using enum Rule::Kind;
    // One list for each value of Inserts, in the order Triangle, Quadrilateral, Polygon, Groove.
    static const Rules rules[] = {{{Positive, "ABC"}, {Unused, "HI"}, {Decreasing, "AB", HolderANotAboveB}},
                                  {{Positive, "ABC"}, {Decreasing, "AB", HolderANotAboveB}},
                                  {{Positive, "ABCD"}, {Decreasing, "AB", HolderANotAboveB}},
                                  {{Positive, "ABCD"}, {Unused, "FGHI"}}};
    return rules[static_cast<std::size_t>(inserts)];
}

const std::vector<HolderStyle>& GetStyles()
{
    using enum Rule::Kind;
    using enum Inserts;
    // The order of the rules matters: a D of -1 breaks the first and the last, and is reported as
    // HolderLengthNotPositive, not as HolderDNotAboveC.
    static const Rules turnedHead = {{Positive, "D"},
                                     {AcuteOrRight, "E", HolderENotAcute},
                                     {Angle, "F", HolderFOutOfRange},
                                     {Unused, "GHI"},
                                     {Decreasing, "DC", HolderDNotAboveC}};
    static const Rules steppedHead = {{Positive, "DEF"},
                                      {Angle, "G", HolderGOutOfRange},
                                      {Unused, "HI"},
                                      {Decreasing, "DC", HolderDNotAboveC},
                                      {Decreasing, "CF", HolderCNotAboveF},
                                      {Decreasing, "BE", HolderBNotAboveE}};
    // The rows copy the two shared lists above, which therefore have to be initialized first.
    // Dimensions that a row doesn't name are 0, as its Unused rules demand. A pair of group and
    // holder type should occur once, since the search stops at the first match.
    static const std::vector<HolderStyle> styles = {
        {Triangle,
         {0},
         {.A = 100, .B = 30, .C = 26, .D = 30, .E = 10, .F = 10},
         "ABCDEF",
         {{Positive, "DEF"},
          {Unused, "G"},
          {Decreasing, "DC", HolderDNotAboveC},
          {Decreasing, "CF", HolderCNotAboveF},
          {Decreasing, "BE", HolderBNotAboveE}}},
        {Triangle,
         {1},
         {.A = 100, .B = 30, .C = 26, .D = 30, .E = 60},
         "ABCD",
         {{Positive, "D"}, {AcuteOrRight, "E", HolderENotAcute}, {Unused, "FG"}, {Decreasing, "DC", HolderDNotAboveC}}},
        {Triangle, {2}, {.A = 100, .B = 30, .C = 26}, "ABC", {{Unused, "DEFG"}}},
        {Triangle,
         {3},
         {.A = 100, .B = 30, .C = 26, .D = 30, .E = 60, .F = 30},
         "ABCD",
         {{Positive, "D"},
          {AcuteOrRight, "E", HolderENotAcute},
          {Angle, "F", HolderFOutOfRange},
          {Unused, "G"},
          {Decreasing, "DC", HolderDNotAboveC}}},
        {Triangle,
         {8},
         {.A = 100, .B = 70, .C = 26, .D = 30, .E = 10, .F = 10, .G = 10},
         "ABCDEFG",
         {{Positive, "DEFG"},
          {Decreasing, "DC", HolderDNotAboveC},
          {Decreasing, "CF", HolderCNotAboveF},
          {Decreasing, "BE", HolderBNotAboveE},
          {InFrontOfShank, "E", HolderEReachesShank},
          {InFrontOfShank, "G", HolderGReachesShank}}},

        {Quadrilateral, {0}, {.A = 100, .B = 30, .C = 26, .D = 30, .E = 55, .F = 35}, "ABCD", turnedHead},
        {Quadrilateral, {1}, {.A = 100, .B = 30, .C = 26, .D = 30, .E = 20, .F = 20, .G = 35}, "ABCDEF", steppedHead},
        {Quadrilateral, {2}, {.A = 100, .B = 30, .C = 26, .D = 30, .E = 60, .F = 30}, "ABCD", turnedHead},
        {Quadrilateral,
         {3, 9},
         {.A = 100, .B = 30, .C = 26, .D = 30, .E = 20, .F = 20, .G = 30},
         "ABCDEF",
         steppedHead},
        {Quadrilateral, {4}, {.A = 100, .B = 30, .C = 30}, "ABC", {{Unused, "DEFGHI"}}},
        {Quadrilateral,
         {5},
         {.A = 100, .B = 30, .C = 30, .D = 60},
         "ABC",
         {{AcuteOrRight, "D", HolderDNotAcute}, {Unused, "EFGHI"}}},
        {Quadrilateral,
         {6},
         {.A = 100, .B = 30, .C = 26, .D = 30, .E = 50},
         "ABCD",
         {{Positive, "D"},
          {AcuteOrRight, "E", HolderENotAcute},
          {Unused, "FGHI"},
          {Decreasing, "DC", HolderDNotAboveC}}},
        {Quadrilateral,
         {8},
         {.A = 100, .B = 30, .C = 26, .D = 30, .E = 20, .F = 20},
         "ABCEF",
         {{Positive, "FE"},
          {Angle, "D", HolderDOutOfRange},
          {Unused, "GHI"},
          {Decreasing, "CF", HolderCNotAboveF},
          {Decreasing, "BE", HolderBNotAboveE}}},
        {Quadrilateral,
         {10},
         {.A = 100, .B = 30, .C = 26, .D = 30, .E = 20, .F = 20},
         "ABCDEF",
         {{Positive, "DEF"},
          {Unused, "GHI"},
          {Decreasing, "DC", HolderDNotAboveC},
          {Decreasing, "CF", HolderCNotAboveF},
          {Decreasing, "BE", HolderBNotAboveE}}},

        {Polygon,
         {0},
         {.A = 100, .B = 30, .C = 30, .D = 8, .E = 45},
         "ABCD",
         {{AcuteOrRight, "E", HolderENotAcute}, {Unused, "FGHI"}, {Decreasing, "CD", HolderCNotAboveD}}},
        {Polygon,
         {1},
         {.A = 100, .B = 30, .C = 30, .D = 8, .E = 45, .F = 26},
         "ABCDF",
         {{AcuteOrRight, "E", HolderENotAcute},
          {Positive, "F"},
          {Unused, "GHI"},
          {Decreasing, "CD", HolderCNotAboveD},
          {Decreasing, "CFD", HolderFNotBetweenDAndC}}},
        {Polygon,
         {8},
         {.A = 100, .B = 70, .C = 26, .D = 30, .E = 20, .F = 20, .G = 3, .H = 3, .I = 20},
         "ABCDEFGH",
         {{Positive, "EFGH"},
          {AcuteOrRight, "I", HolderINotAcute},
          {Decreasing, "DC", HolderDNotAboveC},
          {Decreasing, "CF", HolderCNotAboveF},
          {InFrontOfShank, "E", HolderEReachesShank}}},

        {Groove,
         {0, 1},
         {.A = 100, .B = 30, .C = 26, .D = 6, .E = 45},
         "ABCD",
         {{AcuteOrRight, "E", HolderENotAcute},
          {Decreasing, "AB", HolderANotAboveB},
          {Decreasing, "CD", HolderCNotAboveD}}},
        {Groove,
         {2},
         {.A = 100, .B = 10, .C = 20, .D = 6},
         "ABCD",
         {{Unused, "E"}, {Decreasing, "AD", HolderANotAboveD}}},
    };
    return styles;
}

// The insert is resolved first, so an unknown insert is reported even if the holder type is
// unknown, too. Whether a type is known depends on the group: 9 exists for quadrilateral inserts
// but not for triangular ones. The reference stays valid, since the table is static.
const HolderStyle& FindStyle(HolderInsertType insertType, std::uint32_t holderType)
{
    const Inserts inserts = GetInserts(insertType);
    for (const HolderStyle& style : GetStyles())
        if (style.inserts == inserts && std::ranges::count(style.holderTypes, holderType) != 0)
            return style;
    throw vxcadcamException(UnknownHolderType);
}

template <class Dimensions>
auto& Get(Dimensions& dimensions, char name)
{
    using D = HolderDimensions;
    constexpr double D::* members[] = {&D::A, &D::B, &D::C, &D::D, &D::E, &D::F, &D::G, &D::H, &D::I};
    return dimensions.*members[name - 'A'];
}

// Tests the letters in turn until one fails. A NaN among them breaks a rule of any kind, since its
// comparisons are all false.
bool IsKept(const Rule& rule, const HolderDimensions& dimensions)
{
    const auto isKeptBy = [&](std::size_t index)
    {
        const double value = Get(dimensions, rule.dimensions[index]);
        switch (rule.kind)
        {
        case Rule::Positive:
            return value > Rounding;
        case Rule::Unused:
            return std::abs(value) <= Rounding;
        case Rule::AcuteOrRight:
            // 0 is refused while 90 is allowed, with Rounding as leeway above it.
            return value > Rounding && value <= 90 + Rounding;
        case Rule::Angle:
            return value >= -Rounding && value <= 360 + Rounding;
        case Rule::Decreasing:
            // The first letter has none before it, and index - 1 would wrap around. For "CFD" with
            // C = 30, F = 26 and D = 8 both steps hold; with F = 30 the step from C to F fails,
            // because equal values don't count as decreasing.
            return index == 0 || Get(dimensions, rule.dimensions[index - 1]) > value + Rounding;
        case Rule::InFrontOfShank:
            // With A = 100 and B = 70 the head sticks out by 30, so an E of 10 passes and an E of
            // 30 doesn't.
            return value < dimensions.A - dimensions.B - Rounding;
        }
        return false;
    };
    for (std::size_t i = 0; i < rule.dimensions.size(); ++i)
        if (!isKeptBy(i))
            return false;
    return true;
}

void Check(const Rules& rules, const HolderDimensions& dimensions)
{
    for (const Rule& rule : rules)
        if (!IsKept(rule, dimensions))
            throw vxcadcamException(rule.errorCode);
}

/// In hundredths, as catalogues give it.
double RoundToInch(double millimetres)
{
    // With 25.4 mm to the inch, 10 mm makes 39.37 hundredths, rounded to 39, and so 0.39 inches.
    return std::round(100 * millimetres / measures::GetInchToMetricFactor()) / 100;
}

} // namespace

void vxTurningSolidDefinitionParameters::SetDefaults()
{
    // Insert type, holder type and units must be set before the call, since they choose the
    // values. The lookup comes ahead of the first assignment, so nothing has changed when it
    // throws.
    const HolderStyle& style = FindStyle(insertType, holderType);
    const bool isMetric = units == measures::vxUnitsFactory::Metric;
    shankType = ShankType::Rectangular;
    hand = HolderHand::Right;
    height = isMetric ? 10 : RoundToInch(10);
    dimensions = style.usual;
    // For triangular inserts and holder type 1, the lengths 100, 30, 26 and 30 become 3.94, 1.18,
    // 1.02 and 1.18 inches, while the angle E stays 60.
    if (!isMetric)
        for (const char name : style.lengths)
            Get(dimensions, name) = RoundToInch(Get(dimensions, name));
}

void vxTurningSolidDefinitionParameters::Validate() const
{
    const HolderStyle& style = FindStyle(insertType, holderType);
    // The group's rules come first: with a triangular insert, a B of 0 is reported before the
    // row's own rules look at D.
    Check(GetCommonRules(style.inserts), dimensions);
    Check(style.rules, dimensions);
}

// Scales a copy and leaves the angles as they are: for triangular inserts and holder type 1, a
// factor of 2 turns A from 100 into 200 while E stays 60. Unlike SetDefaults it doesn't round, so
// the proportions of the lengths are kept.
HolderDimensions ScaleHolder(const HolderDimensions& dimensions, HolderInsertType insertType, std::uint32_t holderType,
                             double factor)
{
    HolderDimensions scaled = dimensions;
    for (const char name : FindStyle(insertType, holderType).lengths)
        Get(scaled, name) *= factor;
    return scaled;
}

} // namespace cadcam
