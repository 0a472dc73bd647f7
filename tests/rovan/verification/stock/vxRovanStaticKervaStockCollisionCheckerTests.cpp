#include <rovan/machine/model/mkdFixture.h>
#include <rovan/verification/stock/vxRovanStaticKervaStockCollisionChecker.h>

#include <tests/rovan/shell/material/CutBar.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using rovan::mkdFixture;
using rovan::mkdStockGeometry;
using Matrix = StockCollisionChecker::Matrix;
constexpr auto Metric = measures::vxUnitsFactory::Metric;

struct Handle final : rovan::vxStockHandle
{
    void SetStockColor(const misc::vxColor& /*color*/, float /*transparency*/) override {}
};

/// A bar of 100 mm, and a jaw of 10 mm that comes from the side.
struct StockCheckerTests : testing::Test
{
    StockCheckerTests() { checker.AddObject(jaw); }

    static Matrix GetPlace(float x, float z) { return Matrix::CreateTranslation({x, 0, z}); }

    std::string Check()
    {
        std::string found;
        misc::Attempts attempts;
        for (const auto& event : checker.CheckCollision(attempts))
            found += event->GetFirstObjectId().ToAscii() + '*' + event->GetSecondObjectId().ToAscii() + ' ';
        return found + (attempts.GetFailure() ? "failed " : "");
    }

    Handle handle;
    mkdStockGeometry stock{u"bar", tests::MakeBox(-10, 10, -10, 10, 0, 100), {}, Metric};
    mkdFixture jaw{u"jaw", tests::MakeBox(-5, 5, -5, 5, -5, 5), {}, Metric};
    tests::BarVerification cutting;
    vxRovanStaticKervaStockCollisionChecker checker{cutting, stock, true, 0};
};

TEST_F(StockCheckerTests, LooksAtTheStockAsItIsWhereNobodyCutsIt)
{
    checker.ObjectChanged(u"jaw", GetPlace(12, 50));
    EXPECT_FALSE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "jaw*bar ");
    checker.SetTolerance(4, {});
    EXPECT_EQ(Check(), "");
    checker.SetTolerance(1, {});
    checker.EnableCollisionPartner(u"jaw", false);
    EXPECT_EQ(Check(), "");
    checker.EnableCollisionPartner(u"jaw", true);
    EXPECT_EQ(Check(), "jaw*bar ");
    stock.SetMesh(tests::MakeBox(-10, 10, -10, 10, 0, 20));
    EXPECT_EQ(Check(), "");
}

TEST_F(StockCheckerTests, LeavesOutWhatHasBeenCutOff)
{
    using Bar = tests::CutBar;
    Bar& bar = cutting.bars.emplace(u"bar", Bar(2, {{0, 100}})).first->second;
    stock.SetStockHandle(&handle);
    checker.ObjectChanged(u"jaw", GetPlace(30, 50));
    EXPECT_FALSE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "");

    checker.ObjectChanged(u"jaw", GetPlace(30, 50), GetPlace(12, 50));
    EXPECT_TRUE(checker.AwaitsCuts());
    bar.pieces = {{0, 40}, {60, 100}};
    bar.changeCount = 1;
    EXPECT_EQ(Check(), "");

    // Both ends of the way are free, but not what lies between.
    checker.ObjectChanged(u"jaw", GetPlace(0, 50), GetPlace(0, 120));
    EXPECT_TRUE(checker.AwaitsCuts());
    bar.changeCount = 2;
    EXPECT_EQ(Check(), "jaw*bar ");
    EXPECT_EQ(Check(), "");

    // What goes on touching it needs no more cuts, and the next ones are seen once their move is over.
    checker.ObjectChanged(u"jaw", GetPlace(12, 80));
    EXPECT_TRUE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "jaw*bar ");
    EXPECT_FALSE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "jaw*bar ");
    bar.pieces = {{0, 40}};
    bar.changeCount = 3;
    EXPECT_EQ(Check(), "jaw*bar ");
    ++cutting.lastNciNr;
    EXPECT_EQ(Check(), "");

    bar = Bar(2, {{0, 100}});
    stock.SetStockHandle(&handle); // the simulation starts again
    EXPECT_EQ(Check(), "jaw*bar ");
}

TEST_F(StockCheckerTests, FindsWhatHasBeenAdded)
{
    using Bar = tests::CutBar;
    Bar& bar = cutting.bars.emplace(u"bar", Bar(2, {{0, 100}})).first->second;
    stock.SetStockHandle(&handle);
    checker.ObjectChanged(u"jaw", GetPlace(0, 200));
    EXPECT_EQ(Check(), "");
    for (int layer = 1; layer <= 300; ++layer) // each 0.1 high
    {
        bar.pieces = {{0, 100 + static_cast<float>(layer) / 10}};
        bar.additions.push_back({{-10, -10, bar.pieces[0].to - 0.1F}, {10, 10, bar.pieces[0].to}});
        ++bar.changeCount;
        checker.ObjectChanged(u"jaw", GetPlace(0, 200));
        EXPECT_FALSE(checker.AwaitsCuts());
        EXPECT_EQ(Check(), "");
    }
    checker.ObjectChanged(u"jaw", GetPlace(0, 200), GetPlace(0, 133));
    EXPECT_TRUE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "jaw*bar ");

    bar.additions.push_back({{-50, -10, 120}, {50, 10, 130}}); // the tool has passed there, and left nothing
    ++bar.changeCount;
    checker.ObjectChanged(u"jaw", GetPlace(40, 125));
    EXPECT_TRUE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "");
}

/// Else what has been cut off would seem to be hit.
TEST_F(StockCheckerTests, WantsCutsToBeMadeWhenANearMissTurnsIntoACollision)
{
    cutting.bars.emplace(u"bar", tests::CutBar(2, {{0, 100}}));
    stock.SetStockHandle(&handle);
    vxRovanStaticKervaStockCollisionChecker near(cutting, stock, true, 5);
    near.AddObject(jaw);
    misc::Attempts attempts;
    for (const float x : {17.0F, 12.0F})
    {
        near.ObjectChanged(u"jaw", GetPlace(x, 50));
        EXPECT_TRUE(near.AwaitsCuts()) << x;
        EXPECT_EQ(near.CheckCollision(attempts).size(), 1U);
        near.ObjectChanged(u"jaw", GetPlace(x, 51));
        EXPECT_FALSE(near.AwaitsCuts()) << x;
        EXPECT_EQ(near.CheckCollision(attempts).size(), 1U);
    }
}

/// One that can't be checked hides no other, and is checked as soon as it can be.
TEST_F(StockCheckerTests, FindsWhatTouchesBesideWhatCantBeChecked)
{
    const auto broken = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*jaw.GetMesh());
    std::vector<cadcam::vxTPoint3d<float>> points = broken->GetPoints();
    points.front().x = std::numeric_limits<float>::quiet_NaN();
    broken->Replace(std::move(points), std::vector(broken->GetTriangles()), {});
    mkdFixture other(u"other", broken, {}, Metric);
    EXPECT_ANY_THROW(checker.AddObject(other));
    EXPECT_EQ(Check(), "jaw*bar failed ");

    other.SetMesh(jaw.GetMesh());
    checker.AddObject(other);
    EXPECT_EQ(Check(), "jaw*bar other*bar ");
    checker.ObjectChanged(u"other", GetPlace(std::numeric_limits<float>::infinity(), 0));
    EXPECT_EQ(Check(), "jaw*bar failed ");
}

} // namespace
