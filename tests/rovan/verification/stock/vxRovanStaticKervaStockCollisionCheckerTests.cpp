/*
 * Checks a stock against fixtures while it is being cut. The tests place the jaw or the bar,
 * change what is left of the bar, and read what Check reports as text. One place given to
 * ObjectChanged means standing there; two mean a way between them, on which a touch counts even if
 * both ends are free. Without a handle the stock's own mesh is looked at; the tests set the handle
 * once cutting has a bar of that name. AwaitsCuts tells whether cuts still to come matter to the
 * result.
 */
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

// Does nothing itself; what counts is that the stock has a handle.
struct Handle final : rovan::vxStockHandle
{
    void SetStockColor(const misc::vxColor& /*color*/, float /*transparency*/) override {}
};

/// A bar of 100 mm, and a jaw of 10 mm that comes from the side.
struct StockCheckerTests : testing::Test
{
    StockCheckerTests() { checker.AddObject(jaw); }

    static Matrix GetPlace(float x, float z) { return Matrix::CreateTranslation({x, 0, z}); }

    // Lists the pairs in the order of their events, each with a space after it, and "failed " at
    // the end if an attempt has failed.
    std::string Check()
    {
        std::string found;
        misc::Attempts attempts;
        for (const auto& event : checker.CheckCollision(attempts))
        {
            found += event->GetFirstObjectId().ToAscii() + '*' + event->GetSecondObjectId().ToAscii() + ' ';
            const auto& collision = dynamic_cast<const vxRovCollisionEvent&>(*event);
            EXPECT_EQ(std::pair(collision.GetLeftMargin(), collision.GetRightMargin()), std::pair(0.0, 0.0));
        }
        return found + (attempts.GetFailure() ? "failed " : "");
    }

    Handle handle;
    mkdStockGeometry stock{u"bar", tests::MakeBox(-10, 10, -10, 10, 0, 100), {}, Metric};
    mkdFixture jaw{u"jaw", tests::MakeBox(-5, 5, -5, 5, -5, 5), {}, Metric};
    tests::BarVerification cutting;
    // Built from cutting and stock, so it has to be declared after them.
    vxRovanStaticKervaStockCollisionChecker checker{cutting, stock, true, 0};
};

TEST_F(StockCheckerTests, LooksAtTheStockAsItIsWhereNobodyCutsIt)
{
    // The jaw reaches from x = 7 to 17 and so 3 mm into the bar, which ends at 10: a tolerance of
    // 4 lets that pass, one of 1 doesn't.
    checker.ObjectChanged(u"jaw", GetPlace(12, 50));
    EXPECT_FALSE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "jaw*bar ");
    checker.SetTolerance(4);
    EXPECT_EQ(Check(), "");
    checker.SetTolerance(1);
    checker.EnableCollisionPartner(u"jaw", false);
    EXPECT_EQ(Check(), "");
    checker.EnableCollisionPartner(u"jaw", true);
    EXPECT_EQ(Check(), "jaw*bar ");
    // The bar now ends at z = 20, below the jaw's 45 to 55, and the checker has to notice the new
    // mesh by itself.
    stock.SetMesh(tests::MakeBox(-10, 10, -10, 10, 0, 20));
    EXPECT_EQ(Check(), "");
}

TEST_F(StockCheckerTests, LeavesOutWhatHasBeenCutOff)
{
    using Bar = tests::CutBar;
    Bar& bar = cutting.bars.emplace(u"bar", Bar(2, {{0, 100}})).first->second;
    stock.SetStockHandle(&handle);
    // The jaw is 15 mm away even from the whole bar, so there is no cut to wait for.
    checker.ObjectChanged(u"jaw", GetPlace(30, 50));
    EXPECT_FALSE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "");

    checker.ObjectChanged(u"jaw", GetPlace(30, 50), GetPlace(12, 50));
    EXPECT_TRUE(checker.AwaitsCuts());
    // The gap from 40 to 60 has room for the jaw's 45 to 55. The count of changes goes up together
    // with the pieces.
    bar.pieces = {{0, 40}, {60, 100}};
    bar.changeCount = 1;
    EXPECT_EQ(Check(), "");

    // Both ends of the way are free, but not what lies between.
    checker.ObjectChanged(u"jaw", GetPlace(0, 50), GetPlace(0, 120));
    EXPECT_TRUE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "jaw*bar ");
    // The way has been reported once; the jaw now rests at its end, from z = 115 on, above the
    // bar.
    EXPECT_EQ(Check(), "");

    // What goes on touching it may be free after any further cut.
    checker.ObjectChanged(u"jaw", GetPlace(12, 80));
    for (int check = 0; check < 2; ++check)
    {
        EXPECT_TRUE(checker.AwaitsCuts());
        EXPECT_EQ(Check(), "jaw*bar ");
    }
    EXPECT_TRUE(checker.AwaitsCuts());
    bar.pieces = {{0, 40}};
    bar.changeCount = 2;
    EXPECT_EQ(Check(), "");

    // The bar is whole again, and the jaw still stands at z = 80, where the last cut had freed it.
    // Setting the handle anew, though it is the same one, marks the new start.
    bar = Bar(2, {{0, 100}});
    stock.SetStockHandle(&handle); // the simulation starts again
    EXPECT_EQ(Check(), "jaw*bar ");
}

/// The stock may move, too, and a cut one is looked at on the same way as an uncut one.
TEST_F(StockCheckerTests, FollowsTheWayOfBoth)
{
    cutting.bars.emplace(u"bar", tests::CutBar(2, {{0, 100}}));
    stock.SetStockHandle(&handle);
    for (const std::uint32_t changeCount : {0, 1})
    {
        cutting.bars.at(u"bar").changeCount = changeCount;
        for (const bool isBarAside : {false, true})
        {
            SCOPED_TRACE(testing::Message() << "cuts " << changeCount << ", bar aside " << isBarAside);
            // Aside, the bar begins at x = 30, while the jaw's way ends at 25. At 0 the way leads
            // right through the bar.
            const float x = isBarAside ? 40 : 0;
            checker.ObjectChanged(u"bar", GetPlace(x, 0));
            checker.ObjectChanged(u"jaw", GetPlace(-20, 50));
            EXPECT_EQ(Check(), "");
            checker.ObjectChanged(u"jaw", GetPlace(-20, 50), GetPlace(20, 50));
            // Puts the bar's rise after the jaw's way, so the jaw passes while the bar still
            // stands at its first place.
            checker.BeginNextPiece();
            checker.ObjectChanged(u"bar", GetPlace(x, 0), GetPlace(x, 200)); // which leaves the jaw where it is
            EXPECT_EQ(Check(), isBarAside ? "" : "jaw*bar ");
        }
    }
}

TEST_F(StockCheckerTests, TellsNearMissesOfWhatIsLeft)
{
    tests::CutBar& bar = cutting.bars.emplace(u"bar", tests::CutBar(2, {{0, 40}})).first->second;
    bar.changeCount = 1;
    stock.SetStockHandle(&handle);
    vxRovanStaticKervaStockCollisionChecker near(cutting, stock, false, 4);
    near.AddObject(jaw);
    near.SetTolerance(0.5);
    // The bar ends at z = 40, and the jaw's lower side is 5 below z. At 50 the gap of 5 exceeds
    // the margin of 4; at 48 it is 3. At 44.8 the jaw is 0.2 deep, within the tolerance of 0.5,
    // and so still near; at 44.2 it is 0.8 deep and collides.
    for (const auto& [z, found] :
         {std::pair(50.0F, "nothing"), {48.0F, "near"}, {44.8F, "near"}, {44.2F, "collision"}, {30.0F, "collision"}})
    {
        near.ObjectChanged(u"jaw", GetPlace(0, z));
        misc::Attempts attempts;
        const auto events = near.CheckCollision(attempts);
        const bool isNear = !events.empty() && dynamic_cast<const vxRovProximityEvent*>(events[0].Get()) != nullptr;
        EXPECT_EQ(events.empty() ? "nothing" : isNear ? "near" : "collision", std::string(found)) << z;
    }
}

TEST_F(StockCheckerTests, FindsWhatHasBeenAdded)
{
    using Bar = tests::CutBar;
    Bar& bar = cutting.bars.emplace(u"bar", Bar(2, {{0, 100}})).first->second;
    stock.SetStockHandle(&handle);
    bar.additions = {{-10, -10, 100}, {10, 10, 130}};
    checker.ObjectChanged(u"jaw", GetPlace(0, 200));
    EXPECT_FALSE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), "");
    // At its end the jaw reaches down to z = 128, 2 mm into what will be added up to 130, so the
    // result depends on cuts although the present bar ends at 100.
    checker.ObjectChanged(u"jaw", GetPlace(0, 200), GetPlace(0, 133));
    EXPECT_TRUE(checker.AwaitsCuts());
    EXPECT_EQ(Check(), ""); // it isn't there yet
    EXPECT_TRUE(checker.AwaitsCuts());
    bar.pieces = {{0, 130}};
    bar.changeCount = 1;
    EXPECT_EQ(Check(), "jaw*bar ");
}

/// One that can't be checked hides no other, and is checked as soon as it can be.
TEST_F(StockCheckerTests, FindsWhatTouchesBesideWhatCantBeChecked)
{
    const auto broken = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*jaw.GetMesh());
    std::vector<cadcam::vxTPoint3d<float>> points = broken->GetPoints();
    points.front().x = std::numeric_limits<float>::quiet_NaN();
    broken->Replace(std::move(points), std::vector(broken->GetTriangles()), {});
    mkdFixture other(u"other", broken, {}, Metric);
    // The checker keeps the object although adding it throws: the next check reports a failure,
    // and beside it the jaw, which at its first place reaches into the bar.
    EXPECT_ANY_THROW(checker.AddObject(other));
    EXPECT_EQ(Check(), "jaw*bar failed ");

    // With a sound mesh the object is added once more, and from then on it is found like the jaw.
    other.SetMesh(jaw.GetMesh());
    checker.AddObject(other);
    EXPECT_EQ(Check(), "jaw*bar other*bar ");
    checker.ObjectChanged(u"other", GetPlace(std::numeric_limits<float>::infinity(), 0));
    EXPECT_EQ(Check(), "jaw*bar failed ");
}

} // namespace
