#include <tests/rovan/toolpath/colouring/TestProgramme.h>
#include <tests/support/Exceptions.h>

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
    return std::hypot(to.x - from.x, to.y - from.y, to.z - from.z);
}

double GetAngle(const Point& a, const Point& b)
{
    const double product = double{a.x} * b.x + double{a.y} * b.y + double{a.z} * b.z;
    const double cosine = product / GetLength({}, a) / GetLength({}, b);
    return std::acos(std::clamp(cosine, -1.0, 1.0)) * 180 / std::numbers::pi;
}

Value GetRate(const Stand& from, const Stand& to, double change)
{
    const double length = GetLength(from.point, to.point);
    return length > 0 ? Value(std::abs(change) / length) : std::nullopt;
}

/// The way to a stand, and the last one before it that leads anywhere.
Value GetTurn(const std::vector<Stand>& stands, std::size_t move)
{
    const auto getWay = [&](std::size_t index) { return stands[index].point - stands[index - 1].point; };
    if (getWay(move) == Point())
        return std::nullopt;
    for (std::size_t before = move - 1; before > 0; --before)
        if (getWay(before) != Point())
            return GetAngle(getWay(before), getWay(move));
    return 0;
}

Value GetWholeLength(const std::vector<Stand>& stands, std::size_t move)
{
    std::size_t first = move;
    while (first > 1 && stands[first - 1].isSubMove)
        --first;
    std::size_t last = move;
    while (last + 1 < stands.size() && stands[last].isSubMove)
        ++last;
    double length = 0;
    for (std::size_t index = first; index <= last; ++index)
        length += GetLength(stands[index - 1].point, stands[index].point);
    return length > 0 ? Value(length) : std::nullopt;
}

/// Moves on a grid of 4 mm, among them stops, and axes that turn both ways.
std::vector<Stand> MakeRandomStands(std::mt19937& random, std::size_t count)
{
    const auto roll = [&](int least, int most) { return std::uniform_int_distribution(least, most)(random); };
    const auto rollPlace = [&] { return static_cast<float>(4 * roll(-5, 5)); };
    const auto rollPoint = [&] { return Point{rollPlace(), rollPlace(), rollPlace()}; };
    std::vector<Stand> stands(count);
    for (std::size_t index = 0; index < count; ++index)
    {
        Stand& stand = stands[index];
        stand.point = index > 0 && roll(1, 5) == 1 ? stands[index - 1].point : rollPoint();
        stand.a = static_cast<float>(roll(-120, 120));
        stand.c = static_cast<float>(roll(0, 359));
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
    operations[1].axes = {u"C", u"X", u"A"};
    operations[4].axes = {u"A", u"C"};
    return TestProgramme(operations, 2);
}

/// The colour of the largest value that isn't above; the ends have colours of their own.
misc::vxColor FindColour(const Scheme& scheme, double value, const misc::vxColor& low,
                         const std::optional<misc::vxColor>& high)
{
    misc::vxColor found = low;
    for (const auto& [text, color] : scheme.GetColorList())
        if (std::stod(text.ToAscii()) <= value + 1e-4)
            found = color;
    return high && found == scheme.GetColorList().back().second ? *high : found;
}

TEST(ColourToolpaths, MeasuredValuesHaveTheColoursOfTheLegend)
{
    using Measure = std::function<Value(const std::vector<Stand>&, std::size_t)>;
    const misc::vxColor red(1, 0, 0);
    const misc::vxColor green(0.204F, 0.929F, 0.443F);
    const misc::vxColor blue(0, 0.071F, 0.698F);
    const struct
    {
        Mode mode;
        misc::vxColor low;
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
                misc::vxColor last = FindColour(scheme, 0, low, high);
                for (std::size_t move = 1; move < stands.size(); ++move)
                {
                    if (const Value value = measure(stands, move))
                        last = FindColour(scheme, *value, low, high);
                    ASSERT_EQ(programme.GetKeeper(index).GetColor(move - 1), last)
                        << "mode " << mode << ", seed " << seed << ", operation " << index << ", move " << move;
                }
            }
        }
}

} // namespace
