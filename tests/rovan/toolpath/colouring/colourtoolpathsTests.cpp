/*
 * Builds small or random programmes, has them coloured and compares colours, thick segments and
 * legends with plain calculations or fixed numbers. Stands go into a TestProgramme together with
 * settings, schemes and a situation; Colour then fills the keepers and may fit the legend, so both
 * are read after it. Move k ends at stand k and is segment k - 1 in the keeper, which is why
 * indexes differ by one between calculation and result. Random programmes depend on their seed
 * alone, and failures name it.
 */
#include <tests/rovan/toolpath/colouring/TestProgramme.h>
#include <tests/support/Exceptions.h>

#include <misc/core/numbertext.h>

#include <cmath>
#include <functional>
#include <limits>
#include <numbers>
#include <random>

namespace
{

using tests::TestProgramme;
using Operation = TestProgramme::Operation;
using Stand = TestProgramme::Stand;
using Point = TestProgramme::Point;
using Scheme = tpgraphic::vxToolpathColorScheme;
using Mode = Scheme::ToolpathDrawModes;
using Value = std::optional<double>;

// A plain calculation of what the colours stand for, with its own arithmetic: the value of the move that leads from
// stand k - 1 to stand k.

double GetLength(const Point& from, const Point& to)
{
    // With {} as one end this is the length of a vector, as GetAngle uses it.
    return std::hypot(to.x - from.x, to.y - from.y, to.z - from.z);
}

double GetAngle(const Point& a, const Point& b)
{
    // Neither vector may have the length 0, as the cosine would be 0 / 0; GetTurn and the checks
    // of marks sort out stops before they ask. Rounding can bring the cosine of parallel vectors
    // just above 1, where acos has no value, hence the clamp.
    const double product = double{a.x} * b.x + double{a.y} * b.y + double{a.z} * b.z;
    const double cosine = product / GetLength({}, a) / GetLength({}, b);
    return std::acos(std::clamp(cosine, -1.0, 1.0)) * 180 / std::numbers::pi;
}

// The change for each millimetre, without its sign: 10 degrees down over 4 mm give 2.5. A stop has
// no rate, as that would be a division by 0.
Value GetRate(const Stand& from, const Stand& to, double change)
{
    const double length = GetLength(from.point, to.point);
    return length > 0 ? Value(std::abs(change) / length) : std::nullopt;
}

Point GetWay(const std::vector<Stand>& stands, std::size_t move)
{
    return stands[move].point - stands[move - 1].point;
}

/// There is none after a stop.
Value GetTurn(const std::vector<Stand>& stands, std::size_t move)
{
    // A stop has no direction and so no value. The first move and one right after a stop have
    // nothing to turn from and count as straight. Asking for move 1 first also keeps GetWay from
    // reading ahead of the first stand.
    if (GetWay(stands, move) == Point())
        return std::nullopt;
    if (move == 1 || GetWay(stands, move - 1) == Point())
        return 0;
    return GetAngle(GetWay(stands, move - 1), GetWay(stands, move));
}

Value GetWholeLength(const std::vector<Stand>& stands, std::size_t move)
{
    // A set isSubMove ties the move that ends at this stand to the next one. With it on stands 2
    // and 3, moves 2, 3 and 4 belong together, and each of them gets the sum of the three lengths.
    // The limits keep the search between move 1 and the last stand.
    std::size_t first = move;
    while (first > 1 && stands[first - 1].isSubMove)
        --first;
    std::size_t last = move;
    while (last + 1 < stands.size() && stands[last].isSubMove)
        ++last;
    double length = 0;
    for (std::size_t index = first; index <= last; ++index)
        length += GetLength(stands[index - 1].point, stands[index].point);
    // A stop within a longer whole gets the length of the whole; only a whole that consists of
    // stops has no value.
    return length > 0 ? Value(length) : std::nullopt;
}

/// Moves on a grid of 4 mm, among them stops, and axes that turn both ways.
std::vector<Stand> MakeRandomStands(std::mt19937& random, std::size_t count)
{
    const auto roll = [&](int least, int most) { return std::uniform_int_distribution(least, most)(random); };
    // Whole multiples of 4 are exact as floats, so the difference of equal places is exactly
    // Point(), which the checks for stops rely on.
    const auto rollPlace = [&] { return static_cast<float>(4 * roll(-5, 5)); };
    const auto rollPoint = [&] { return Point{rollPlace(), rollPlace(), rollPlace()}; };
    std::vector<Stand> stands(count);
    for (std::size_t index = 0; index < count; ++index)
    {
        Stand& stand = stands[index];
        // About one stand in five repeats the place before it on purpose, which makes its move a
        // stop. The first stand has nothing to repeat.
        stand.point = index > 0 && roll(1, 5) == 1 ? stands[index - 1].point : rollPoint();
        stand.a = static_cast<float>(roll(-120, 120));
        stand.c = static_cast<float>(roll(0, 359));
        // With 30 added, z lies between 10 and 50, so the axis can't be the zero vector when it is
        // divided by its length.
        stand.toolAxis = rollPoint() + Point{0, 0, 30};
        stand.toolAxis = static_cast<float>(1 / GetLength({}, stand.toolAxis)) * stand.toolAxis;
        stand.poleAngle = static_cast<float>(roll(0, 90));
        stand.isSubMove = roll(1, 3) == 1;
    }
    return stands;
}

/// Two tools take turns, and the operations name their axes in different orders.
TestProgramme MakeRandomProgramme(std::uint32_t seed)
{
    std::mt19937 random(seed);
    std::vector<Operation> operations;
    for (std::size_t index = 0; index < 5; ++index)
        operations.push_back({.stands = MakeRandomStands(random, 40), .tool = index % 2, .number = 10});
    // C comes before A here, and the last operation has no linear axis at all. The calculations
    // below still read a for the first rotary axis in every operation, so the place of a name in
    // this list must not matter.
    operations[1].axes = {u"C", u"X", u"A"};
    operations[4].axes = {u"A", u"C"};
    return TestProgramme(operations, 2);
}

/// The colour of the largest value that isn't above; the ends have colours of their own.
misc::vxColor FindColour(const Scheme& scheme, double value, const misc::vxColor& low,
                         const std::optional<misc::vxColor>& high)
{
    // The last entry that isn't above the value wins, so the entries have to ascend and their
    // texts have to be numbers. With entries 2, 6 and 10, a value of 1 gets low, 5 the colour of
    // 2, and 10 the last colour, or high if there is one. The small addition makes up for values
    // rounded in the text.
    misc::vxColor found = low;
    for (const auto& [text, color] : scheme.GetColorList())
        if (std::stod(text.ToAscii()) <= value + 1e-4)
            found = color;
    // Colours are compared here and not places, so the last colour must not occur further up in
    // the list.
    return high && found == scheme.GetColorList().back().second ? *high : found;
}

// Each mode has its own calculation of the value of a move, which is then looked up in the legend
// that Colour leaves in the scheme.
TEST(ColourToolpaths, MeasuredValuesHaveTheColoursOfTheLegend)
{
    using Measure = std::function<Value(const std::vector<Stand>&, std::size_t)>;
    const misc::vxColor red(1, 0, 0);
    const misc::vxColor green(0.204F, 0.929F, 0.443F);
    const misc::vxColor blue(0, 0.071F, 0.698F);
    const struct
    {
        Mode mode;
        // for values below the first entry
        misc::vxColor low;
        // from the last entry on; without it that entry keeps the colour it has in the list
        std::optional<misc::vxColor> high;
        Measure measure;
    } cases[] = {
        {Mode::FirstRotaryAxis, red, blue, [](auto& stands, auto k) { return stands[k].a; }},
        {Mode::SecondRotaryAxis, red, blue, [](auto& stands, auto k) { return stands[k].c; }},
        {Mode::FirstRotaryAxisValueChange,
         misc::vxColor(0, 1, 0),
         std::nullopt,
         [](auto& stands, auto k) { return stands[k].a - stands[k - 1].a; }},
        {Mode::SecondRotaryAxisValueChange,
         misc::vxColor(0, 1, 0),
         std::nullopt,
         [](auto& stands, auto k) { return stands[k].c - stands[k - 1].c; }},
        {Mode::FirstRotaryAxisChange,
         green,
         red,
         [](auto& stands, auto k) { return GetRate(stands[k - 1], stands[k], stands[k].a - stands[k - 1].a); }},
        {Mode::SecondRotaryAxisChange,
         green,
         red,
         [](auto& stands, auto k) { return GetRate(stands[k - 1], stands[k], stands[k].c - stands[k - 1].c); }},
        {Mode::ToolAxisChange,
         green,
         red,
         [](auto& stands, auto k)
         { return GetRate(stands[k - 1], stands[k], GetAngle(stands[k - 1].toolAxis, stands[k].toolAxis)); }},
        {Mode::LiniarAxisOrientationChange, green, red, &GetTurn},
        {Mode::SegmentLength, red, green, &GetWholeLength},
        {Mode::AxisPole, red, std::nullopt, [](auto& stands, auto k) { return stands[k].poleAngle; }},
    };
    for (std::uint32_t seed = 1; seed <= 5; ++seed)
        for (const auto& [mode, low, high, measure] : cases)
        {
            TestProgramme programme = MakeRandomProgramme(seed);
            programme.Colour(mode);
            const Scheme& scheme = programme.GetScheme();
            for (std::size_t index = 0; index < programme.GetOperationCount(); ++index)
            {
                const std::vector<Stand>& stands = programme.GetOperation(index).stands;
                // An operation that starts with a stop has the colour for 0 up to its first move
                // with a value. Nothing carries over from the operation before.
                misc::vxColor last = FindColour(scheme, 0, low, high);
                for (std::size_t move = 1; move < stands.size(); ++move)
                {
                    // A move without a value keeps the colour of the move before it, so last stays
                    // as it is.
                    if (const Value value = measure(stands, move))
                        last = FindColour(scheme, *value, low, high);
                    ASSERT_EQ(programme.GetKeeper(index).GetColor(move - 1), last)
                        << "mode " << mode << ", seed " << seed << ", operation " << index << ", move " << move;
                }
            }
        }
}

/// The places in the scheme that the moves of an operation have, and which of them are thick.
struct Marks
{
    std::vector<std::size_t> colours;
    std::vector<bool> areThick;

    bool operator==(const Marks&) const = default;
};

Marks ReadMarks(const TestProgramme& programme, std::size_t operation)
{
    const TestProgramme::Keeper& keeper = programme.GetKeeper(operation);
    const auto& entries = programme.GetScheme().GetColorList();
    Marks marks;
    for (std::size_t segment = 0; segment + 1 < programme.GetOperation(operation).stands.size(); ++segment)
    {
        // A colour that isn't in the scheme gives the number of entries, one past the last place,
        // and so can't equal an expected place. Of entries with the same colour the first is
        // found.
        const auto entry = std::ranges::find(entries, keeper.GetColor(segment), &Scheme::Entry::second);
        marks.colours.push_back(static_cast<std::size_t>(entry - entries.begin()));
        marks.areThick.push_back(keeper.GetExtraSegment(segment).visible);
    }
    return marks;
}

/// Compares what is marked with a plain calculation, which gives the place in the scheme.
void CheckMarks(Mode mode, std::size_t thickColour,
                const std::function<std::size_t(const std::vector<Stand>&, std::size_t)>& getPlace)
{
    for (std::uint32_t seed = 1; seed <= 5; ++seed)
    {
        TestProgramme programme = MakeRandomProgramme(seed);
        programme.Colour(mode);
        for (std::size_t index = 0; index < programme.GetOperationCount(); ++index)
        {
            const std::vector<Stand>& stands = programme.GetOperation(index).stands;
            Marks expected;
            for (std::size_t move = 1; move < stands.size(); ++move)
            {
                expected.colours.push_back(getPlace(stands, move));
                // The calculation gives the place alone; a move has to be thick exactly if its
                // place is the marked one.
                expected.areThick.push_back(expected.colours.back() == thickColour);
            }
            const Marks marks = ReadMarks(programme, index);
            EXPECT_EQ(marks.colours, expected.colours) << "mode " << mode << ", seed " << seed << ", " << index;
            EXPECT_EQ(marks.areThick, expected.areThick) << "mode " << mode << ", seed " << seed << ", " << index;
        }
    }
}

TEST(ColourToolpaths, MarksWhereTheWayTurnsBack)
{
    CheckMarks(Mode::LiniarAxisReversal,
               1,
               [](const std::vector<Stand>& stands, std::size_t move) -> std::size_t
               {
                   std::size_t before = move - 1; // the last one that leads anywhere
                   // Unlike GetTurn, this looks back across stops: after a way from 0 to 10, a
                   // stop and a way from 10 to 4, the last move is compared with the first, which
                   // gives 180 degrees. If before gets to 0, no earlier move leads anywhere and
                   // there is nothing to turn back from.
                   while (before > 0 && GetWay(stands, before) == Point())
                       --before;
                   const bool hasTurn = before > 0 && GetWay(stands, move) != Point();
                   // 150 itself counts, while a corner of 135 degrees isn't marked.
                   return hasTurn && GetAngle(GetWay(stands, before), GetWay(stands, move)) >= 150 ? 1 : 0;
               });
}

TEST(ColourToolpaths, MarksPlunges)
{
    CheckMarks(Mode::Height,
               0,
               [](const std::vector<Stand>& stands, std::size_t move) -> std::size_t
               {
                   const Point way = GetWay(stands, move);
                   // A stop shares the place of moves across the tool axis.
                   if (way == Point())
                       return 2;
                   // The axis is that of the stand where the move starts. If it is (0, 0, 1), a
                   // way of (0, 0, -4) gives 180 degrees and place 0, one along x gives 90 and
                   // place 2, and one straight up gives 0 and place 4.
                   const double angle = GetAngle(stands[move - 1].toolAxis, way);
                   // Place 2 excludes both of its limits: 93 itself belongs to place 1 and 87
                   // itself to place 3.
                   return angle >= 177 ? 0 : angle >= 93 ? 1 : angle > 87 ? 2 : angle > 3 ? 3 : 4;
               });
}

// Directions take the short way round, so 355 to 5 is a step of +10. A stop keeps the direction:
// for 10, 20, 20, 10, 10, 5 the first stop is positive, the step back to 10 is the reversal and
// the second stop is negative. Steps down to 19.95 and 19.85 have the negative colour without
// being marked, and only the step up to 25 is a reversal. An ignored link takes the new direction
// without a mark, and the move after it isn't marked in its place.
TEST(ColourToolpaths, MarksWhereARotaryAxisTurnsBack)
{
    constexpr auto Link = vxEnrichedPostedMoveN::APPROACH_MOVE;
    const struct
    {
        const char* name;
        std::vector<float> values;
        std::vector<std::size_t> kinds; ///< positive, reversal, negative
        std::size_t link = 0;           ///< the move that is one
        bool ignoresLinks = true;
    } cases[] = {
        {"over 0", {350, 355, 5, 10}, {0, 0, 0}},
        {"backwards over 0", {10, 5, 355, 350}, {2, 2, 2}},
        {"back and forth", {10, 20, 10, 20}, {0, 1, 1}},
        {"back by less than the threshold", {10, 20, 19.95F, 19.85F, 25}, {0, 2, 2, 1}},
        {"to and fro about 0", {0.02F, 359.98F, 0.02F}, {2, 0}},
        {"the first move is none", {10, 5, 10}, {2, 1}},
        {"a stop between", {10, 20, 20, 10, 10, 5}, {0, 0, 1, 2, 2}},
        {"on a link", {10, 20, 10, 5}, {0, 2, 2}, 2},
        {"on a link that counts", {10, 20, 10, 5}, {0, 1, 2}, 2, false},
        {"before a link", {10, 20, 10, 5}, {0, 1, 2}, 3},
    };
    for (const auto& [name, values, kinds, link, ignoresLinks] : cases)
    {
        Operation operation;
        // Only the axis turns while the points stay the same, so a reversal has to show without
        // any length.
        for (const float value : values)
            operation.stands.push_back({.c = value});
        // No move ends at stand 0, so 0 is free to mean that there is no link.
        if (link != 0)
            operation.stands[link].type = Link;
        TestProgramme programme({operation});
        programme.settings.SetIgnoreLinksOnReversal(ignoresLinks);
        programme.Colour(Mode::SecondRotaryAxisReversal);
        const Marks marks = ReadMarks(programme, 0);
        EXPECT_EQ(marks.colours, kinds) << name;
        for (std::size_t segment = 0; segment < kinds.size(); ++segment)
            EXPECT_EQ(marks.areThick[segment], kinds[segment] == 1) << name << ", " << segment;
    }
}

/// A way along x, whose moves end at these places.
Operation MakeLine(const std::vector<float>& places, std::size_t tool = 0, std::uint32_t number = 1)
{
    // The first place is where the way starts, so n places make n - 1 moves, and a repeated place
    // is a stop.
    Operation operation{.stands = {}, .tool = tool, .number = number};
    for (const float place : places)
        operation.stands.push_back({.point = {place, 0, 0}});
    return operation;
}

Scheme MakeScheme(Mode mode, const std::vector<misc::vxstring>& values)
{
    Scheme scheme;
    scheme.SetDrawMode(mode);
    // The first entry already has 0.1, which leaves 0 for black: three values get 0.1, 0.2 and
    // 0.3.
    float red = 0;
    for (misc::vxstring value : values)
        scheme.AddRGB(value, red += 0.1F, 0, 0);
    return scheme;
}

void SetScheme(TestProgramme& programme, const Scheme& scheme)
{
    // The table is copied, changed and put back, so the schemes of other modes stay. The test of
    // feeds and contacts sets two of them one after the other.
    tpgraphic::vxToolpathColorSchemeTable table = programme.settings.GetColorSchemeTable();
    table.SetToolpathColorScheme(scheme);
    programme.settings.SetColorSchemeTable(table);
}

/// Tenths of red, as MakeScheme gives them; 5 is the grey between operations, too.
int GetTenths(const misc::vxColor& color)
{
    // Adding up 0.1F isn't exact, and rounding takes the error away.
    return static_cast<int>(std::lround(color.GetRed() * 10));
}

// Tool 0 goes by the entry 1 and tool 1 by the entry 2; if that entry is missing, the colour is
// black. Without the legacy mode operations count as 1, 2, 3 and so on, so the fourth finds
// nothing among three entries. With it their own numbers 10, 20, 30 and 20 decide, and the two
// with 20 share a colour.
TEST(ColourToolpaths, OperationsHaveOneColour)
{
    const struct
    {
        Mode mode;
        std::vector<misc::vxstring> values;
        bool isLegacy;
        std::vector<int> colours; ///< 0 is black
    } cases[] = {
        {Mode::Toolnumber, {u"2", u"1"}, true, {2, 1, 2, 2}},
        {Mode::Toolnumber, {u"7", u"1"}, true, {2, 0, 2, 2}},
        {Mode::Operationnumber, {u"1", u"2", u"3"}, false, {1, 2, 3, 0}},
        {Mode::Operationnumber, {u"1", u"20", u"30"}, true, {1, 2, 3, 2}},
        {Mode::OperationHighlight, {u"Current", u"Others"}, true, {2, 2, 1, 2}},
        {Mode::RemovedMaterial, {u"1"}, true, {1, 1, 1, 1}},
    };
    for (const auto& [mode, values, isLegacy, colours] : cases)
    {
        TestProgramme programme(
            {MakeLine({0, 1, 2}, 0, 10), MakeLine({0, 1}, 1, 20), MakeLine({0, 1}, 0, 30), MakeLine({0, 1}, 0, 20)}, 2);
        // Counted from 0, so the third operation is the one with the colour of Current.
        programme.situation.currentOperation = 2;
        programme.settings.SetOperationNumberLegacyMode(isLegacy);
        SetScheme(programme, MakeScheme(mode, values));
        programme.Colour(mode);
        for (std::size_t index = 0; index < colours.size(); ++index)
        {
            const TestProgramme::Keeper& keeper = programme.GetKeeper(index);
            EXPECT_EQ(GetTenths(keeper.GetColor(0)), colours[index]) << "mode " << mode << ", " << index;
            // One entry covers all moves of an operation, even the two of the first, and a second
            // one begins with the way to the next operation. The last operation has no next one.
            EXPECT_EQ(keeper.GetColorMapPtr()->size(), index == 3 ? 1U : 2U) << "only the way to the next one differs";
        }
    }
}

TEST(ColourToolpaths, TheSequenceGoesFromTheFirstColourToTheLast)
{
    // The stop and the way between operations don't count.
    TestProgramme programme({MakeLine({0, 10, 10, 30}), MakeLine({500, 510, 520}, 1), MakeLine({0, 10, 30})}, 2);
    // The entries only set the spacing: 2 lies a fifth of the way from 1 to 6, so the second
    // colour stands at 60 / 5 = 12 mm and the third at 60 mm.
    SetScheme(programme, MakeScheme(Mode::Toolpathsequence, {u"1", u"2", u"6"}));
    programme.Colour(Mode::Toolpathsequence);
    const auto getRed = [&](std::size_t operation, std::size_t segment)
    { return programme.GetKeeper(operation).GetColor(segment).GetRed(); };
    // The last move starts 60 mm from the start. The second colour stands a fifth of that away from it.
    const double reds[] = {
        0.1, 0.1 + 0.1 * 10 / 12, 0.2 + 0.1 * 18 / 48, 0.2 + 0.1 * 28 / 48, 0.2 + 0.1 * 38 / 48, 0.3};
    EXPECT_NEAR(getRed(0, 0), reds[0], 1e-3);
    // This move starts after 10 of the 12 mm between the first two colours. The stop before it
    // isn't compared.
    EXPECT_NEAR(getRed(0, 2), reds[1], 1e-3);
    // The first operation is 30 mm long, so this move starts 30 - 12 = 18 mm past the second
    // colour, out of the 48 mm up to the third.
    EXPECT_NEAR(getRed(1, 0), reds[2], 1e-3);
    EXPECT_NEAR(getRed(1, 1), reds[3], 1e-3);
    EXPECT_NEAR(getRed(2, 0), reds[4], 1e-3);
    EXPECT_NEAR(getRed(2, 1), reds[5], 1e-6);
}

std::string WriteValues(const Scheme& scheme)
{
    std::string values;
    // Reading the text as a number and writing it anew makes the comparison independent of how the
    // scheme spells a value. A space follows each value, the last one too.
    for (const Scheme::Entry& entry : scheme.GetColorList())
        values += misc::ToStringTrimmed(misc::FromString<double>(entry.first), 6).ToAscii() + " ";
    return values;
}

// Lengths of 2 and 3 with one tool and 10 with the other give 2, 6 and 10: the ends come from both
// tools, and the other entries are spread evenly. Values of an axis count from the first stand on,
// so 0 belongs to the legend for 0, 20, 5 and 10. If nothing varies, an axis, its changes and the
// pole are left with a single entry, whereas lengths repeat theirs and rates are set 0.01 apart.
TEST(ColourToolpaths, LegendsAreFittedToAllToolsOnce)
{
    const struct
    {
        const char* name;
        Mode mode;
        std::vector<float> first; ///< where the moves of the first tool end, along x and on the second rotary axis
        std::vector<float> second;
        std::vector<misc::vxstring> before;
        // Changes to both sides reach equally far on each, so +90 and -10 give a legend from -90
        // to 90, with -0.001 and 0.001 enclosing 0. Without a negative change only -0.001 is left
        // below 0.
        std::string after;
        // Stops alone give no length to fit to, so the entries stay and the flag is off. A way
        // without corners keeps its entries too, but counts as fitted.
        bool isFitted = true;
    } cases[] = {
        {"the least and the greatest of all", Mode::SegmentLength, {0, 2, 5}, {0, 10}, {u"1", u"2", u"3"}, "2 6 10 "},
        {"a single colour gets grey", Mode::SegmentLength, {0, 2, 5}, {0, 10}, {u"1"}, "2 10 "},
        {"the same length", Mode::SegmentLength, {0, 2, 4}, {0, 2}, {u"1", u"2"}, "2 2 "},
        {"an axis", Mode::SecondRotaryAxis, {0, 20}, {5, 10}, {u"1", u"2", u"3"}, "0 10 20 "},
        {"an axis that stands", Mode::SecondRotaryAxis, {20, 20}, {20}, {u"1", u"2"}, "20 "},
        {"only stops", Mode::SegmentLength, {1, 1}, {2, 2}, {u"1", u"2"}, "1 2 ", false},
        {"changes to both sides",
         Mode::SecondRotaryAxisValueChange,
         {0, 90, 80},
         {0, 1},
         {u"-3", u"-2", u"-1", u"-0.5", u"0.5", u"1", u"2", u"3"},
         "-90 -60 -30 -0.001 0.001 30 60 90 "},
        {"changes from 0 on",
         Mode::SecondRotaryAxisValueChange,
         {0, 90},
         {0},
         {u"1", u"2", u"3", u"4"},
         "-0.001 0.001 45 90 "},
        {"no changes", Mode::SecondRotaryAxisValueChange, {20, 20}, {10}, {u"-1", u"1"}, "0 "},
        {"poles", Mode::AxisPole, {40, 50}, {45, 60}, {u"1", u"2", u"3"}, "40 50 60 "},
        {"always as far from the pole", Mode::AxisPole, {2, 2}, {2}, {u"1", u"2", u"3"}, "2 "},
        {"rates lie apart", Mode::SecondRotaryAxisChange, {0, 20}, {5, 10}, {u"1", u"2", u"3"}, "1 1.01 1.02 "},
        {"an axis that doesn't turn", Mode::FirstRotaryAxisChange, {0, 20}, {5, 10}, {u"1", u"2"}, "0 0.01 "},
        {"a tool that doesn't turn", Mode::ToolAxisChange, {0, 20}, {5, 10}, {u"1", u"2"}, "0 0.01 "},
        {"a way without corners", Mode::LiniarAxisOrientationChange, {0, 20}, {5, 10}, {u"1", u"2"}, "1 2 "},
    };
    for (const auto& [name, mode, first, second, before, after, isFitted] : cases)
    {
        std::vector<Operation> operations = {MakeLine(first), MakeLine(second, 1)};
        // The second axis follows x, so it turns by one degree for each millimetre and its rate is
        // 1 in all moves. The first axis and the tool axis are the same in all stands, which gives
        // rates of 0.
        for (Operation& operation : operations)
            for (Stand& stand : operation.stands)
                stand.c = stand.poleAngle = stand.point.x;
        TestProgramme programme(operations, 2);
        SetScheme(programme, MakeScheme(mode, before));
        programme.Colour(mode);
        EXPECT_EQ(WriteValues(programme.GetScheme()), after) << name;
        EXPECT_EQ(programme.GetScheme().IsRestoreProgramSpecificParamsFlagEnabled(), isFitted) << name;
    }
}

TEST(ColourToolpaths, TheFastestTurnsOfAnAxisDontStretchTheLegend)
{
    Operation operation = MakeLine({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10});
    // The angle is a running sum, so the ten moves of 1 mm turn by 0, 0, 0, 1, 2, 3, 4, 5, 6 and 7
    // degrees.
    float angle = 0;
    for (Stand& stand : operation.stands)
        stand.a = angle += std::max(stand.point.x - 3, 0.0F); // up to 7 degrees a millimetre, after three moves
    const auto fit = [&](int range, int schema)
    {
        using Change = tpgraphic::vxTpIniAxisChange;
        TestProgramme programme({operation});
        Change change;
        change.SetSchema(static_cast<Change::Schema>(schema));
        // With 0 the range stays as a new Change has it.
        if (range != 0)
            change.SetRange(static_cast<Change::Range>(range));
        programme.settings.SetTpIniAxisChange(change, Mode::FirstRotaryAxisChange);
        SetScheme(programme, MakeScheme(Mode::FirstRotaryAxisChange, {u"2", u"7", u"20"}));
        programme.Colour(Mode::FirstRotaryAxisChange);
        return WriteValues(programme.GetScheme());
    };
    // The legend ends at 4 although the fastest move has 7, so the moves with 5, 6 and 7 all lie
    // above its last entry.
    EXPECT_EQ(fit(0, 0), "0 2 4 ");
    EXPECT_EQ(fit(1, 0), "0 3.5 7 ") << "the whole range is asked for";
    // The ends 2 and 20 stay, while the middle entry goes from 7 to (2 + 20) / 2 = 11.
    EXPECT_EQ(fit(0, 1), "2 11 20 ") << "the user's own range";
}

/// What rounding leaves of the way is enough.
TEST(ColourToolpaths, ATurnOnTheSpotIsTheFastest)
{
    // The second move turns by 10 degrees over about 0.0001 mm, a rate of about 100000, and as its
    // ends differ it isn't a stop. The last stand repeats angle and axis, so the third move
    // doesn't turn at all and must not be red.
    Operation operation = MakeLine({0, 10, 10.0001F, 20});
    operation.stands[2].a = operation.stands[3].a = 10;
    operation.stands[2].toolAxis = operation.stands[3].toolAxis = {0, 1, 0};
    for (const Mode mode : {Mode::FirstRotaryAxisChange, Mode::ToolAxisChange})
    {
        TestProgramme programme({operation});
        programme.Colour(mode);
        EXPECT_EQ(programme.GetKeeper(0).GetColor(1), misc::vxColor(1, 0, 0)) << mode;
        EXPECT_NE(programme.GetKeeper(0).GetColor(2), misc::vxColor(1, 0, 0)) << mode;
    }
}

TEST(ColourToolpaths, KeepsAFittedLegendUnlessAskedTo)
{
    TestProgramme programme({MakeLine({0, 2, 5})});
    programme.Colour(Mode::SegmentLength);
    const std::string fitted = WriteValues(programme.GetScheme());
    TestProgramme next({MakeLine({0, 20, 50})});
    // That a legend is fitted is kept in the settings. Lengths of 20 and 30 therefore leave the
    // legend made for 2 and 3 alone until automatic adjustment is on.
    next.settings = programme.settings;
    next.Colour(Mode::SegmentLength);
    EXPECT_EQ(WriteValues(next.GetScheme()), fitted);
    next.settings.EnableAutoAdjust(true);
    next.Colour(Mode::SegmentLength);
    EXPECT_NE(WriteValues(next.GetScheme()), fitted);
}

TEST(ColourToolpaths, FeedsAndContactsHaveTheirColours)
{
    using Feed = TestProgramme::Keeper::FeedType;
    using Contact = TestProgramme::Keeper::ObjectInterferenceType;
    // An entry of the maps below holds from its segment up to the next entry: segments 0 and 1 are
    // rapid and segment 2 has a feed, while segment 0 is free and the others collide.
    TestProgramme programme({MakeLine({0, 1, 2, 3})});
    *programme.GetKeeper(0).GetFeedMapPtr() = {{0, Feed::Rapid}, {2, Feed::Feed}};
    *programme.GetKeeper(0).GetObjectInterferenceMapPtr() = {{0, Contact::Free}, {1, Contact::Collision}};
    // The place in the scheme gives the tenths to expect: the rapid rate is second and has 2, the
    // feed goes by the number in front of it and has 1.
    SetScheme(programme, MakeScheme(Mode::Feed, {u"1", u"Rapid rate"}));
    SetScheme(programme, MakeScheme(Mode::ObjectInterference, {u"2", u"No collision", u"4"}));
    const auto getTenths = [&](std::size_t segment) { return GetTenths(programme.GetKeeper(0).GetColor(segment)); };
    programme.Colour(Mode::Feed);
    EXPECT_EQ(getTenths(1), 2);
    EXPECT_EQ(getTenths(2), 1);
    // Colour also puts the colours of the named entries into the settings, so this can only be
    // read after it.
    EXPECT_EQ(GetTenths(programme.settings.GetRapidRateColor()), 2);
    programme.Colour(Mode::ObjectInterference);
    EXPECT_EQ(getTenths(0), 2);
    EXPECT_EQ(getTenths(1), 1);
    EXPECT_EQ(GetTenths(programme.settings.GetUncheckedObjectInterferenceColor()), 3);
    EXPECT_EQ(programme.settings.GetProximityColor(), tpgraphic::ToolpathSettings().proximityColor) << "not named";
}

TEST(ColourToolpaths, SaysWhatDoesNotSuitAMode)
{
    const struct
    {
        Mode mode;
        // how many of the values below go into the scheme; Height gets 4 and so one too few
        std::size_t colourCount;
        std::uint32_t code;
        const char16_t* message;
    } cases[] = {
        {Mode::SegmentLength, 0, 204, u"Increase the number of colors for toolpath analysis."},
        {Mode::Toolpathsequence, 1, 204, u"Increase the number of colors for toolpath analysis."},
        {Mode::FirstRotaryAxisReversal, 2, 0, u"At least 3 entry colors are needed to build axis reversal toolpath!"},
        {Mode::LiniarAxisReversal, 1, 0, u"At least 2 entry colors are needed to build liniar axis reversal toolpath!"},
        {Mode::Height, 4, 0, u"At least 5 entry colors are needed to build heigth change toolpath!"},
        {Mode::SecondRotaryAxis, 3, 0, u"vxToolpathGenericAxisValue mode - failed to retrieve machine's rotary axis!"},
        {Mode::SecondRotaryAxisValueChange, 3, 121, u"Could not retrieve the specified axis!"},
        {Mode::AxisPole, 3, 121, u"Could not retrieve the specified axis!"},
        {static_cast<Mode>(22), 0, 0, u"Draw mode not defined"},
    };
    for (const auto& [mode, colourCount, code, message] : cases)
    {
        TestProgramme programme({MakeLine({0, 1, 3})});
        // Colours have to be there before the failing call, or it couldn't be seen whether that
        // call leaves them alone.
        programme.Colour(Mode::Operationnumber);
        const auto before = *programme.GetKeeper(0).GetColorMapPtr();
        // Only now does the second rotary axis lose its name. The three cases with a message about
        // an axis depend on this.
        programme.situation.rotaryAxes[1].clear();
        const std::vector<misc::vxstring> values = {u"1", u"2", u"3", u"4"};
        SetScheme(programme,
                  MakeScheme(mode, {values.begin(), values.begin() + static_cast<std::ptrdiff_t>(colourCount)}));
        // The error has to come before the first colour is written, so that the map of the keeper
        // is still the one from the operation numbers.
        EXPECT_THAT([&] { programme.Colour(mode); }, tests::Raises(code, message)) << "mode " << mode;
        EXPECT_EQ(*programme.GetKeeper(0).GetColorMapPtr(), before) << "mode " << mode << " has left its colours";
    }
}

} // namespace
