/*
 * Works on a stock that a slot has cut in two: it asks how far a piece can be taken out, has it
 * vanish from the picture, deletes it or hands it to another spindle. Each test gets a fresh
 * stock, cut when the fixture is built. Find turns a place into the number of a piece, the
 * verification's chunk calls act on that number, and the volume tells what is left.
 */
#include "CutStock.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace tests;

namespace
{

using Point = rovan::vxRovanVerification::Point;

constexpr float Top = 108 - 420;

/// A slot all the way down divides the stock into a smaller piece, from y = -40 to -25, and a larger one, from -15 on.
struct DividedStock : testing::Test
{
    DividedStock() { stock.Run(); }

    /// The number of the piece there.
    [[nodiscard]] std::uint32_t Find(float y)
    {
        // Looks at bounding boxes only, which is enough because the slot runs along x and keeps
        // the pieces' ranges of y apart. In the slot itself, say at y = -20, no box matches and
        // the result is ~0U.
        for (std::uint32_t chunk = 0; chunk < verifier.GetNumberOfChunks(); ++chunk)
        {
            const auto box = verifier.GetChunkMesh(chunk)->GetBoundingBox();
            if (box.min.y < y && y < box.max.y)
                return chunk;
        }
        return ~0U;
    }

    [[nodiscard]] double GetVolumeLeft() const { return GetVolume(*stock.verification->GetMesh()); }

    // The slot takes y = -25 to -15 out of a width of 80. That leaves 15 mm and 55 mm, or 72000
    // and 264000 cubic mm.
    static constexpr double Small = 100 * 15 * 48;
    static constexpr double Large = 100 * 55 * 48;

    CutStock stock{
        "mill3",
        {MakeOperation({u"X", u"Y", u"Z"}, {{{-70, -20, Top - 50}}, {{70, -20, Top - 50}}}, MakeEndMill(10))},
        1};
    // Both references lead into stock, so they have to be declared after it.
    rovan::vxRovanVerification& verification = *stock.verification;
    vxRovanVerifier& verifier = *verification.GetVerifier();
};

TEST_F(DividedStock, TellsHowFarAPieceGets)
{
    ASSERT_EQ(verifier.GetNumberOfChunks(), 2U);
    const auto small = static_cast<std::int32_t>(Find(-30));
    // A distance of -1 says that nothing is in the way, and also answers a direction of no length.
    // The slot is 10 mm wide, so the way along (0, 1, 1) is 10 times the square root of 2, about
    // 14.14. (0, 2, 0) still gives 10, as the length of a direction doesn't count.
    const struct
    {
        const char* name;
        Point direction;
        float distance;
        float tolerance;
    } cases[] = {{"away", {0, -1, 0}, -1, 0},
                 {"to the other piece", {0, 2, 0}, 10, 1.1F},
                 {"slanting away", {1, -1, 0}, -1, 0},
                 {"slanting to the other piece", {0, 1, 1}, 10 * std::numbers::sqrt2_v<float>, 1.5F},
                 {"nowhere", {0, 0, 0}, -1, 0}};
    for (const auto& [name, direction, distance, tolerance] : cases)
        for (const bool isPreview : {true, false})
        {
            SCOPED_TRACE(name);
            EXPECT_NEAR(verification.SelectChunk(small, direction, isPreview, false), distance, tolerance);
            // Puts the piece back, so the next pass finds the same volume and the same number.
            verification.ReleaseChunk();
            EXPECT_NEAR(GetVolumeLeft(), Small + Large, 100);
            EXPECT_EQ(Find(-30), static_cast<std::uint32_t>(small));
        }
}

/// Whoever asks how far a piece gets that isn't there hears that it gets nowhere. Only the verifier's own search, along
/// an axis, finds nothing in its way.
TEST_F(DividedStock, KnowsNoWayOfAMissingPiece)
{
    constexpr std::int32_t Missing = 7;
    for (const bool isPreview : {true, false})
    {
        EXPECT_EQ(verification.SelectChunk(Missing, {0, 0, 1}, isPreview, true), 0);
        EXPECT_EQ(verification.SelectChunk(Missing, {0, 1, 1}, isPreview, false), 0);
        EXPECT_EQ(verification.SelectChunk(Missing, {0, 0, 1}, isPreview, false), -1);
    }
    EXPECT_NEAR(GetVolumeLeft(), Small + Large, 100);
}

TEST_F(DividedStock, PutsAPieceBackBeforeItMeasuresAnother)
{
    verification.SelectChunk(static_cast<std::int32_t>(Find(-30)), {0, -1, 0}, false, false);
    const auto large = static_cast<std::int32_t>(Find(0));
    // Had the small piece stayed away, the large one would meet nothing in this direction; the 10
    // mm show that it is back in its place.
    EXPECT_NEAR(verification.SelectChunk(large, {0, -1, 0}, true, false), 10, 1.1);
    EXPECT_NEAR(GetVolumeLeft(), Small + Large, 100);
}

/// Only the picture lacks it, so whoever saves the stock has all of it. The next cut puts it back.
TEST_F(DividedStock, LetsAPieceFallAway)
{
    const std::uint32_t small = Find(-30);
    for (const Point& direction : {Point(0, -1, 0), Point(0, -1, 1)})
    {
        EXPECT_EQ(verification.SelectChunk(static_cast<std::int32_t>(small), direction, false, true), -1);
        EXPECT_FALSE(verifier.GetChunkManager().IsChunkVisible(small));
        EXPECT_NEAR(GetVolumeLeft(), Small + Large, 100);
        // The limit of 1000 keeps the test from hanging if the animation doesn't end.
        int steps = 0;
        while (verification.StepChunkAnimation() && steps < 1000)
            ++steps;
        EXPECT_GT(steps, 10);
        EXPECT_LT(steps, 120);
        stock.CutMove();
        EXPECT_TRUE(verifier.GetChunkManager().IsChunkVisible(small));
    }
}

TEST_F(DividedStock, LosesThePieceThatIsOut)
{
    const std::uint32_t small = Find(-30);
    verification.SelectChunk(static_cast<std::int32_t>(small), {0, -1, 0}, false, false);
    verification.DeleteChunk(small);
    EXPECT_NEAR(GetVolumeLeft(), Large, 100);
}

TEST_F(DividedStock, KeepsThePieceThatIsOutWhenItLosesAnotherOne)
{
    const std::uint32_t large = Find(0);
    verification.SelectChunk(static_cast<std::int32_t>(Find(-30)), {0, -1, 0}, false, false);
    // Deletes the piece that is not selected: the one taken out must survive and count with its
    // full 72000.
    verification.DeleteChunk(large);
    EXPECT_NEAR(GetVolumeLeft(), Small, 100);
}

TEST_F(DividedStock, GoesToAnotherSpindle)
{
    rovan::TargetGroup group = stock.group;
    // The copied group gets a stock of its own with an empty mesh, so the receiver starts inactive
    // and the fixture's group keeps its stock.
    group.stock = misc::MakeAutoPointer<rovan::mkdStockGeometry>(
        u"stock",
        misc::MakeAutoPointer<cadcam::vxTMesh<float>>(measures::vxUnitsFactory::Metric),
        misc::vxstring(),
        measures::vxUnitsFactory::Metric);
    rovan::vxRovanVerification receiver(stock.simulation.shell, group, 1);
    receiver.Initialize(rovan::vxRovanVerification::Start::Anew);
    EXPECT_FALSE(receiver.IsActive());

    rovan::VerifiedStock& from = verification;
    EXPECT_EQ(from.GetState(), 2U);
    // Seen from y = -60, the point lands on the outer face of the small piece, at y = -40, and so
    // names that piece for the transfer.
    const Point end = *from.Project({0, -60, 80});
    EXPECT_NEAR(end.y, -40, 0.1);
    from.CutAndTransfer({&end, 1}, receiver);
    static_cast<rovan::VerifiedStock&>(receiver).Update();
    EXPECT_TRUE(receiver.IsActive());
    EXPECT_NEAR(GetVolume(*receiver.GetMesh()), Small, 100);
    EXPECT_NEAR(GetVolumeLeft(), Large, 100);

    EXPECT_THROW(from.CutAt({&end, 1}, 0), misc::vxException) << "it has gone";
    const Point other = *from.Project({0, 60, 80});
    from.CutAndTransfer({&other, 1}, from);
    EXPECT_NEAR(GetVolumeLeft(), Large, 100) << "the part only changes its holder";
}

} // namespace
