/*
 * Checks which part of a toolpath is shown for a given place of the tool, once over all operations
 * and once for the current one alone. The cases run on one small graphic whose middle operation
 * has no points. A range includes its beginning and leaves out its end, and an end behind the last
 * point of an operation is written as the start of the next.
 */
#include <rovan/toolpath/drawing/displayedrange.h>

#include <gtest/gtest.h>

namespace tpgraphic
{

// GoogleTest finds this by the namespace of the argument, so it has to stand in tpgraphic and not
// in the unnamed namespace.
void PrintTo(const ToolpathRange& range, std::ostream* stream)
{
    *stream << range.begin.operation << ":" << range.begin.point << " to " << range.end.operation << ":"
            << range.end.point;
}

} // namespace tpgraphic

namespace
{

using namespace tpgraphic;
using Graphic = rovan::vxToolPathGraphic<float>;
using Settings = vxToolpathGraphicIniParams;
using ComplMode = Settings::ComplMode;

/// Operations of 10, 0 and 5 points.
misc::vxAutoPointer<Graphic> MakeGraphic()
{
    auto graphic = misc::MakeAutoPointer<Graphic>(measures::vxMeasurable::Units::Metric);
    for (const std::size_t count : {10U, 0U, 5U})
    {
        Graphic::OpKeeper operation;
        // The points all lie in one place; the ranges depend on how many there are.
        operation.GetPointsPtr()->resize(count);
        graphic->AddOperation(operation);
    }
    return graphic;
}

/// 4 points are shown before the tool, and 3 after it.
Settings MakeSettings(ComplMode mode)
{
    Settings settings;
    settings.SetSegmentsBeforeTool(4);
    settings.SetSegmentsAfterTool(3);
    settings.SetComplRenderingMode(mode);
    return settings;
}

struct Case
{
    // Has blanks, which GoogleTest doesn't accept in test names. So the suite numbers its cases,
    // and this text appears as the printed parameter.
    const char* name;
    ComplMode mode;
    ToolpathPlace current;
    ToolpathRange all;
    ToolpathRange single; ///< of the current operation alone
};

std::ostream& operator<<(std::ostream& stream, const Case& shown)
{
    return stream << shown.name;
}

class DisplayedRange : public testing::TestWithParam<Case>
{
};

TEST_P(DisplayedRange, LiesAroundTheTool)
{
    const auto graphic = MakeGraphic();
    Settings settings = MakeSettings(GetParam().mode);
    EXPECT_EQ(GetDisplayedRange(graphic, {.settings = settings, .current = GetParam().current}), GetParam().all);
    // Changes nothing but the mode, so a difference between the two ranges comes from that alone.
    settings.SetRenderingMode(Settings::Mode::SingleOperation);
    EXPECT_EQ(GetDisplayedRange(graphic, {.settings = settings, .current = GetParam().current}), GetParam().single);
}

constexpr ToolpathPlace Start{0, 0};
// One behind the last operation, which has index 2.
constexpr ToolpathPlace End{3, 0};

// A window at 0:5 begins 4 points earlier, at 0:1, and includes 0:6 to 0:8, so it ends at 0:9. At
// 0:8 it skips the empty operation: after 0:9 come 2:0 and 2:1, and the end is 2:2. In the empty
// operation the point number has no effect: 1:8 counts from the place where operation 2 begins.
INSTANTIATE_TEST_SUITE_P(
    Modes, DisplayedRange,
    testing::Values(
        Case{"all", ComplMode::Plain, {0, 7}, {Start, End}, {Start, {1, 0}}},
        Case{"follow", ComplMode::Follow, {0, 7}, {Start, {0, 8}}, {Start, {0, 8}}},
        Case{"follow to the end of an operation", ComplMode::Follow, {0, 9}, {Start, {1, 0}}, {Start, {1, 0}}},
        Case{"follow where another tool works", ComplMode::Follow, {1, 0}, {Start, {2, 0}}, {{1, 0}, {2, 0}}},
        Case{"follow to the end", ComplMode::Follow, {2, 4}, {Start, End}, {{2, 0}, End}},
        Case{"trace", ComplMode::Trace, {2, 1}, {{2, 1}, End}, {{2, 1}, End}},
        Case{"trace from the start", ComplMode::Trace, Start, {Start, End}, {Start, {1, 0}}},
        Case{"window", ComplMode::Segment, {0, 5}, {{0, 1}, {0, 9}}, {{0, 1}, {0, 9}}},
        Case{"window at the start", ComplMode::Segment, {0, 2}, {Start, {0, 6}}, {Start, {0, 6}}},
        Case{"window across operations", ComplMode::Segment, {0, 8}, {{0, 4}, {2, 2}}, {{0, 4}, {1, 0}}},
        Case{"window where another tool works", ComplMode::Segment, {1, 8}, {{0, 6}, {2, 4}}, {{1, 0}, {2, 0}}},
        Case{"window near the end", ComplMode::Segment, {2, 3}, {{0, 9}, End}, {{2, 0}, End}},
        Case{"window at the end, without the last point",
             ComplMode::Segment,
             {2, 4},
             {{2, 0}, {2, 4}},
             {{2, 0}, {2, 4}}},
        Case{"window behind the end", ComplMode::Segment, {7, 1}, {{2, 0}, {2, 4}}, {{7, 0}, {7, 0}}}),
    [](const auto& info) { return "Case" + std::to_string(info.index); });

/// Operations of 10, 7 and 5 moves, of which another tool makes those in the middle.
TEST(DisplayedRange, CountsTheMovesOfAllTools)
{
    const auto graphic = MakeGraphic();
    const Settings settings = MakeSettings(ComplMode::Segment);
    // Replaces the numbers of points in the graphic, so the middle operation now has 7 places.
    // From 1:1, four back are 1:0, 0:9, 0:8 and 0:7, and three on lead to 1:4, which makes the end
    // 1:5.
    constexpr std::size_t moveCounts[] = {10, 7, 5};
    for (const auto& [move, range] :
         {std::pair<std::size_t, ToolpathRange>{1, {{0, 7}, {1, 5}}}, {4, {{1, 0}, {2, 1}}}, {6, {{1, 2}, {2, 3}}}})
        EXPECT_EQ(GetDisplayedRange(graphic, {.settings = settings, .current = {1, move}, .pointCounts = moveCounts}),
                  range);
}

TEST(DisplayedRange, IsEmptyWithoutPoints)
{
    const auto graphic = misc::MakeAutoPointer<Graphic>(measures::vxMeasurable::Units::Metric);
    for (const ComplMode mode : {ComplMode::Plain, ComplMode::Follow, ComplMode::Trace, ComplMode::Segment})
    {
        Settings settings;
        settings.SetComplRenderingMode(mode);
        const ToolpathRange range = GetDisplayedRange(graphic, {.settings = settings, .current = {0, 3}});
        // Which place is returned doesn't matter, as long as nothing lies between beginning and
        // end.
        EXPECT_EQ(range.begin, range.end);
    }
}

} // namespace
