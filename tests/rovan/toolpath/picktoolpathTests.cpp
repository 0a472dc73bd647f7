/*
 * Checks how a picked line is traced back to a point of the toolpath, and which lines there are to
 * pick. FindPickedPoint gets both ends of a line and returns the place of the first end within the
 * range shown. GetPickedLines gives the lines of a range, divided where links are hidden. Both
 * work on graphics that MakeGraphic builds from plain lists of points.
 */
#include <rovan/toolpath/picktoolpath.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace
{

using Graphic = rovan::vxToolPathGraphic<float>;
using Point = Graphic::OpKeeper::Point;
using Points = std::vector<Point>;
using tpgraphic::FindPickedPoint;
using tpgraphic::ToolpathPlace;
using tpgraphic::ToolpathRange;

Graphic MakeGraphic(const std::vector<Points>& operations)
{
    Graphic graphic(measures::vxUnitsFactory::Metric);
    for (const Points& points : operations)
    {
        Graphic::OpKeeper keeper;
        keeper.SetPoints(misc::MakeAutoPointer<Points>(points));
        graphic.AddOperation(keeper);
    }
    return graphic;
}

TEST(FindPickedPoint, TellsPointsApartByTheirNeighbours)
{
    // A square that is gone round twice, the second time the other way, with an empty operation between.
    const Point a{0, 0, 0};
    const Point b{10, 0, 0};
    const Point c{10, 10, 0};
    const Point d{0, 10, 0};
    const Graphic graphic = MakeGraphic({{a, b, c, d, a}, {}, {a, d, d, c}});
    // A range ends before its second place: {3, 0} lies behind the last of the three operations,
    // and {0, 1} to {0, 4} shows b, c and d.
    const ToolpathRange all{{0, 0}, {3, 0}};
    // Moves each coordinate by the same amount. 0.0005 is still found and 0.002 isn't, so the
    // tolerance lies between them.
    const auto shift = [](const Point& point, float way) { return point + Point{way, -way, way}; };
    struct Pick
    {
        const char* name;
        Point start;
        Point end;
        ToolpathRange range;
        std::optional<ToolpathPlace> found;
    };
    // Where several places fit, the first one counts: a has d beside it at {0, 4} and again at {2,
    // 0}. After the halt, {2, 2} is found rather than {2, 1}, because only the second d has c
    // beside it.
    const Pick cases[] = {
        {"a line", b, c, all, {{0, 1}}},
        {"the same from its other end", c, b, all, {{0, 2}}},
        {"a closing line", a, d, all, {{0, 4}}},
        {"a point that is passed twice", d, d, all, {{0, 3}}},
        {"rounded", shift(b, 0.0005F), shift(c, -0.0005F), all, {{0, 1}}},
        {"elsewhere", shift(b, 0.002F), c, all, {}},
        {"no line", a, c, {{0, 1}, {0, 4}}, {}},
        {"only the first point of what is shown", b, a, {{0, 1}, {0, 4}}, {{0, 1}}},
        {"only the last one", d, a, {{0, 1}, {0, 4}}, {{0, 3}}},
        {"not shown", a, b, {{0, 1}, {0, 4}}, {}},
        {"after a halt", d, c, {{2, 0}, {3, 0}}, {{2, 2}}},
        {"nothing shown", a, b, {{0, 1}, {0, 1}}, {}},
    };
    for (const Pick& pick : cases)
        EXPECT_EQ(FindPickedPoint(graphic, pick.range, {pick.start, pick.end}), pick.found) << pick.name;
}

/// Shorter lines than the tolerance don't lead astray, as in programmes in inches.
TEST(FindPickedPoint, FindsEachPointOfFineToolpaths)
{
    std::mt19937 random(1);
    // Steps this short leave neighbours within the tolerance of each other, so taking the first
    // point that is near enough would give wrong indices.
    std::uniform_real_distribution<float> step(-0.0008F, 0.0008F);
    Points points(1);
    while (points.size() < 2000)
        points.push_back(points.back() + Point{step(random), step(random), step(random)});
    const Graphic graphic = MakeGraphic({points});
    for (std::size_t i = 1; i < points.size(); ++i)
        EXPECT_EQ(FindPickedPoint(graphic, {{0, 0}, {1, 0}}, {points[i], points[i - 1]}), (ToolpathPlace{0, i}));
}

TEST(GetPickedLines, HasWhatIsDrawn)
{
    using enum Graphic::OpKeeper::MoveType;
    Graphic graphic = MakeGraphic({{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {4, 0, 0}}, {{5, 0, 0}, {6, 0, 0}}});
    // A type holds from its point up to the next entry, so the link is the way from point 2 to 3.
    // Without links, "012" and "34" remain.
    const auto types = misc::MakeAutoPointer<std::map<std::size_t, Graphic::OpKeeper::MoveType>>();
    *types = {{0, CONTOUR_MOVE}, {2, CONNECTION_CLEAREANCE_ARREA_MOVE}, {3, CONTOUR_MOVE}};
    graphic.GetOperationByIndex(0).AddMoveTypeMap(types);
    const auto write = [&](const ToolpathRange& range, bool showsLinks)
    {
        tpgraphic::vxToolpathGraphicIniParams settings;
        settings.SetLinkEnabled(showsLinks);
        std::string text;
        for (const auto& line : GetPickedLines(graphic, range, settings))
        {
            for (const Point& point : line->GetPoints())
                text += std::to_string(std::lround(point.x));
            text += " ";
        }
        return text;
    };
    EXPECT_EQ(write({{0, 0}, {2, 0}}, true), "01234 56 ");
    EXPECT_EQ(write({{0, 0}, {2, 0}}, false), "012 34 56 ");
    // Point 5 is the only one of the second operation in this range, and a single point makes no
    // line.
    EXPECT_EQ(write({{0, 1}, {1, 1}}, true), "1234 ");
}

} // namespace
