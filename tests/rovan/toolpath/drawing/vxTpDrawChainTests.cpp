#include <rovan/toolpath/data/movekinds.h>

#include <tests/rovan/toolpath/drawing/DrawnToolpath.h>
#include <tests/rovan/view/GlState.h>

#include <gtest/gtest.h>

#include <random>

namespace
{

using namespace tpgraphic;
using tests::Toolpath;
using tests::ToolpathSheet;
using Keeper = Toolpath::OpKeeper;
using Settings = vxToolpathGraphicIniParams;
using Interference = Keeper::ObjectInterferenceType;

constexpr std::uint32_t Black = 0;
constexpr std::uint32_t Red = 0xFF0000;
constexpr std::uint32_t Green = 0x00FF00;
constexpr std::uint32_t Yellow = 0xFFFF00;

std::uint32_t ToNumber(const misc::vxColor& color)
{
    const auto toByte = [](float part) { return static_cast<std::uint32_t>(std::lround(part * 255)); };
    return toByte(color.GetRed()) << 16 | toByte(color.GetGreen()) << 8 | toByte(color.GetBlue());
}

/// All in white.
Keeper MakeOperation(std::size_t index, std::size_t pointCount)
{
    Keeper operation;
    for (std::size_t point = 0; point < pointCount; ++point)
        operation.GetPointsPtr()->push_back(ToolpathSheet::GetPlace(index, point));
    operation.SetColor(0, {1, 1, 1});
    return operation;
}

misc::vxAutoPointer<Toolpath> MakeToolpath(const std::vector<Keeper>& operations)
{
    const auto toolpath = misc::MakeAutoPointer<Toolpath>(measures::vxMeasurable::Units::Metric);
    for (const Keeper& operation : operations)
        toolpath->AddOperation(operation);
    return toolpath;
}

/// Lines alone, thick enough to be seen in the middle.
Settings MakeSettings()
{
    Settings settings;
    settings.SetNormalSegmentWidth(3);
    settings.SetCurrentMoveEnabled(false);
    return settings;
}

class RandomToolpaths
{
public:
    static constexpr int Columns = 12;
    static constexpr int Rows = 5;

    misc::vxAutoPointer<Toolpath> Make()
    {
        std::vector<Keeper> operations;
        for (std::size_t index = 0; index < Rows; ++index)
        {
            const std::size_t count = Pick(4) == 0 ? Pick(3) : Pick(Columns) + 1;
            Keeper operation = MakeOperation(index, count);
            for (std::size_t point = 0; point < count; ++point)
            {
                if (Pick(3) == 0)
                    operation.GetColorMapPtr()->insert_or_assign(
                        point, Keeper::vxColor{{0.2F * static_cast<float>(Pick(6)), 0.4F, 1}});
                if (Pick(3) == 0)
                    operation.GetMoveMapPtr()->insert_or_assign(point, static_cast<Keeper::MoveType>(Pick(14)));
            }
            operations.push_back(operation);
        }
        return MakeToolpath(operations);
    }

    Settings MakeSettings()
    {
        Settings settings = ::MakeSettings();
        settings.SetLeadEnabled(Pick(2) == 0);
        settings.SetLinkEnabled(Pick(2) == 0);
        settings.SetRenderingMode(static_cast<Settings::Mode>(Pick(2) + 1));
        settings.SetComplRenderingMode(static_cast<Settings::ComplMode>(Pick(4) + 1));
        settings.SetSegmentsBeforeTool(static_cast<std::uint32_t>(Pick(9)));
        settings.SetSegmentsAfterTool(static_cast<std::uint32_t>(Pick(9)));
        settings.CompatibilityRenderMode(Pick(4) == 0);
        return settings;
    }

    std::size_t Pick(std::size_t count) { return std::uniform_int_distribution<std::size_t>(0, count - 1)(m_random); }

private:
    std::mt19937 m_random{40};
};

/// Each line by itself, from what the toolpath says of the point where it begins.
std::uint32_t GetExpectedColor(const Toolpath& toolpath, const Settings& settings, const ToolpathRange& range,
                               const ToolpathPlace& place)
{
    const Keeper& operation = toolpath.GetOperationByIndex(place.operation);
    const ToolpathPlace next{place.operation, place.point + 1};
    if (place < range.begin || !(next < range.end) || next.point >= operation.GetPointsPtr()->size())
        return Black;
    const rovan::MoveKind kind = rovan::GetMoveKind(operation.GetMoveType(place.point));
    if ((kind == rovan::MoveKind::Lead && !settings.IsLeadEnabled()) ||
        (kind == rovan::MoveKind::Link && !settings.IsLinkEnabled()))
        return Black;
    return ToNumber(operation.GetColor(place.point));
}

TEST(DrawChain, GivesEachLineTheColorOfItsBeginning)
{
    ToolpathSheet sheet(RandomToolpaths::Columns, RandomToolpaths::Rows);
    RandomToolpaths random;
    vxTpDrawChain chain;
    for (int round = 0; round < 300; ++round)
    {
        if (round % 3 == 0)
            chain.SetGraphic(random.Make());
        const Toolpath& toolpath = *chain.GetGraphic();
        const Settings settings = random.MakeSettings();
        const std::size_t operation = random.Pick(RandomToolpaths::Rows);
        const std::size_t count = toolpath.GetOperationByIndex(operation).GetPointsPtr()->size();
        const DrawnSituation situation{.settings = settings,
                                       .current = {operation, count > 0 ? random.Pick(count) : 0}};
        sheet.Draw(chain, situation);
        const ToolpathRange range = chain.GetDisplayedRange(situation);
        for (std::size_t row = 0; row < RandomToolpaths::Rows; ++row)
            for (std::size_t column = 0; column + 1 < RandomToolpaths::Columns; ++column)
                ASSERT_EQ(sheet.GetLineColor(row, column), GetExpectedColor(toolpath, settings, range, {row, column}))
                    << "round " << round << ", operation " << row << ", line " << column;
    }
}

TEST(DrawChain, FollowsChanges)
{
    ToolpathSheet sheet(6, 2);
    Keeper operation = MakeOperation(0, 6);
    operation.GetObjectInterferenceMapPtr()->insert({{0, Interference::Free}, {5, Interference::Free}});
    const auto toolpath = MakeToolpath({operation, MakeOperation(1, 6)});
    vxTpDrawChain chain;
    chain.SetGraphic(toolpath);
    Settings settings = MakeSettings();
    const DrawnSituation situation{.settings = settings};
    sheet.Draw(chain, situation);
    EXPECT_EQ(sheet.GetLineColor(0, 2), 0xFFFFFFU);

    settings.SetDrawMode(vxToolpathColorScheme::ObjectInterference);
    sheet.Draw(chain, situation);
    EXPECT_EQ(sheet.GetLineColor(0, 2), Green);
    Keeper& drawn = toolpath->GetOperationByIndex(0);
    drawn.SetObjectInterferenceType(2, Interference::Collision);
    drawn.SetObjectInterferenceType(3, Interference::Proximity);
    chain.UpdateColors({{0, 2}, {0, 4}});
    sheet.Draw(chain, situation);
    EXPECT_EQ(sheet.GetLineColor(0, 1), Green);
    EXPECT_EQ(sheet.GetLineColor(0, 2), Red);
    EXPECT_EQ(sheet.GetLineColor(0, 3), Yellow);
    EXPECT_EQ(sheet.GetLineColor(0, 4), Green);
    settings.SetCollisionColor({0, 0, 1});
    sheet.Draw(chain, situation);
    EXPECT_EQ(sheet.GetLineColor(0, 2), 0x0000FFU);
}

} // namespace
