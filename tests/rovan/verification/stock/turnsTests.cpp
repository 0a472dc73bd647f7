#include "CutStock.h"

#include <tests/rovan/shell/material/boxes.h>

#include <gtest/gtest.h>

#include <numbers>

using namespace tests;

namespace
{

/// The mill stands still, 25 mm beside the axis of the table, and the table turns.
TEST(NoteTurns, HasCutsGoRoundWithTheTable)
{
    constexpr float Deep = 20 - 490; // 10 mm below the top of the stock, from the tool's place
    constexpr double Ring = std::numbers::pi * (30 * 30 - 20 * 20) * 10;
    constexpr double Mill = std::numbers::pi * 5 * 5 * 10;
    const struct
    {
        const char* name;
        std::vector<float> angles;
        double volume;
    } cases[] = {
        {"a little", {10}, Ring / 36 + Mill},
        {"half round", {180}, Ring / 2 + Mill},
        {"there and back", {120, 0}, Ring / 3 + Mill},
        {"twice round in one move", {720}, Ring},
    };
    for (const auto& [name, angles, volume] : cases)
    {
        SCOPED_TRACE(name);
        std::vector<PostedMove> moves = {{{25, 0, Deep + 20, 0, 0}}, {{25, 0, Deep, 0, 0}}};
        for (const float angle : angles)
            moves.push_back({{25, 0, Deep, 0, angle}});
        CutStock stock("trunnion5",
                       {MakeOperation({u"X", u"Y", u"Z", u"A", u"C"}, moves, MakeEndMill(10))},
                       0.5F,
                       WithStock(MakeBox(-40, 40, -40, 40, 0, 40)));
        stock.Run();
        EXPECT_NEAR(stock.GetCutVolume(), volume, 0.01 * volume);
    }
}

/// The table swings under the mill while its spindle runs. So the mill goes round in the plane of the spindle's axis.
TEST(NoteTurns, HasCutsOfTurningStocksGoRoundWithSwingingAxes)
{
    const auto getVolume = [](int moveCount)
    {
        constexpr float height = 20 - 490;
        std::vector<PostedMove> moves = {{{0, 25, height + 40, 0, 0}}, {{0, 25, height, 0, 0}}};
        for (int i = 1; i <= moveCount; ++i)
            moves.push_back({{0, 25, height, -40.0F * static_cast<float>(i) / static_cast<float>(moveCount), 0}});
        CutStock stock("trunnion5",
                       {MakeOperation({u"X", u"Y", u"Z", u"A", u"C"}, moves, MakeEndMill(4))},
                       0.5F,
                       WithStock(MakeBox(-40, 40, -40, 40, 0, 40)));
        stock.verification->SetTurningSpindleMode(1);
        stock.Run();
        return stock.GetCutVolume();
    };
    const double inSteps = getVolume(80);
    EXPECT_GT(inSteps, 1000);
    EXPECT_NEAR(getVolume(1), inSteps, 0.005 * inSteps);
}

} // namespace
