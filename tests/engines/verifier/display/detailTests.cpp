/*
 * Draws a pitted block into an off-screen target, reads the depth buffer back as heights and
 * compares these with the calculated shape of the pits. The fixture keeps a list of the pits it
 * has cut, from which MeasureError derives the heights that are expected. The tests refine the
 * picture and check that its error shrinks, that the stock itself, its file and what is picked on
 * it stay the same, and that chunks which were removed or cut elsewhere are respected.
 */
#include <engines/verifier/vxRovanVerifier.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

#include <tests/support/Files.h>
#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <optional>

namespace
{

using Point = cadcam::vxTPoint3d<float>;

constexpr auto Metric = measures::vxMeasurable::Units::Metric;
constexpr float Top = 10;
constexpr float Radius = 1.5F; ///< of the ball mill
constexpr float Cell = 1;

cadcam::MillBody MakeBody(double diameter)
{
    return {.diameter = diameter,
            .fluteLength = 20,
            .shoulderLength = 30,
            .holder = cadcam::vxHolderDefinition(8, 10, Metric),
            .arbor = cadcam::vxArborDefinition(Metric),
            .units = Metric};
}

/// Looks from above at 10 x 10 of a block of 20 x 20 x 10, with 40 pixels for a millimetre. A small ball mill has left
/// pits there, hardly larger than the cells.
class PittedStock : public testing::Test
{
protected:
    static constexpr int Size = 400;

    PittedStock()
    {
        m_target.Resize({Size, Size});
        m_targetScope.emplace(m_target);
        glViewport(0, 0, Size, Size);
        glMatrixMode(GL_PROJECTION);
        // With these planes, z = 20 gets the depth 0 and z = -20 the depth 1, on which DrawHeights
        // relies.
        glOrtho(5, 15, 5, 15, -20, 20);
        glMatrixMode(GL_MODELVIEW);
        glEnable(GL_DEPTH_TEST);

        verifier->SetPrecision(Cell);
        verifier->SetStockModel(tests::Block({20, 20, Top}), 0.01F);
        verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxSpherMill>(MakeBody(2 * Radius)), 1},
                            {misc::MakeAutoPointer<cadcam::vxEndMill>(MakeBody(2)), 2}});
        verifier->SetCheckedParts({.edge = false});
        // Makes 6 by 7 pits. The sine spreads their tips between 9.2 and 9.8, so they are 0.2 to
        // 0.8 deep.
        for (float x = 4; x < 17; x += 2.3F)
            for (float y = 4; y < 17; y += 2.1F)
                CutPit({x, y, Top - 0.5F - 0.3F * std::sin(x + 2 * y)});
        verifier->ExecuteCuts();
    }

    /// @param tip of the ball
    void CutPit(const Point& tip)
    {
        // Comes straight down from 5 above the block. The pit is noted at once, but callers have
        // to run ExecuteCuts before they measure.
        verifier->Cut({tip.x, tip.y, Top + 5}, {tip.x, tip.y, tip.z});
        m_pits.push_back(tip);
    }

    void Refine(int level)
    {
        // Reaches 1 beyond the picture on all four sides, and in height from below the pits to
        // above the block.
        const VerifierUtil::RefineRegion area = {{{4, 4, 5}, {16, 16, 11}}, level, 0};
        verifier->RefineAreas(std::span(&area, 1));
    }

    /// Heights at all pixels of a new frame.
    [[nodiscard]] std::vector<float> DrawHeights()
    {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        verifier->Draw();
        std::vector<float> heights(std::size_t{Size} * Size);
        glReadPixels(0, 0, Size, Size, GL_DEPTH_COMPONENT, GL_FLOAT, heights.data());
        // Turns depths back into z: 0.25 is the top of the block at 10, and 1, where nothing was
        // drawn, becomes -20.
        for (float& height : heights)
            height = 20 - 40 * height;
        return heights;
    }

    /// How far the picture runs from balls that have been pushed into a plane, on average.
    [[nodiscard]] double MeasureError()
    {
        const std::vector<float> heights = DrawHeights();
        double sum = 0;
        for (int row = 0; row < Size; ++row)
            for (int column = 0; column < Size; ++column)
            {
                // Takes the middle of the pixel: column 0 lies at 5.0125.
                const double x = 5 + (column + 0.5) * 10 / Size;
                const double y = 5 + (row + 0.5) * 10 / Size;
                double height = Top;
                // The centre of the ball lies one radius above its tip. Where pits overlap, the
                // deepest one counts.
                for (const Point& pit : m_pits)
                    if (const double away = std::hypot(x - pit.x, y - pit.y); away < Radius)
                        height = std::min(height, pit.z + Radius - std::sqrt(Radius * Radius - away * away));
                // Comes to 0.05.
                constexpr double nearer = 2 * 10.0 / Size; // stocks are drawn two pixels nearer to the viewer
                sum += std::abs(heights[static_cast<std::size_t>(row * Size + column)] - height - nearer);
            }
        return sum / Size / Size;
    }

private:
    // Members are created in this order and destroyed in the reverse one, so the context is
    // current before the verifier is created and until it is gone.
    platform::GlContext m_context = platform::GlContext::Create();
    platform::GlContextScope m_contextScope{m_context};
    platform::GlTarget m_target;
    std::optional<platform::GlTargetScope> m_targetScope;
    std::vector<Point> m_pits;

protected:
    const std::unique_ptr<vxRovanVerifier> verifier{CreateVerifier()};
};

TEST_F(PittedStock, IsDrawnMoreExactlyWhereThatIsWanted)
{
    const double coarse = MeasureError();
    Refine(2);
    const double halved = MeasureError();
    EXPECT_LT(halved, coarse / 3);
    Refine(8);
    EXPECT_LT(MeasureError(), halved / 3);

    CutPit({10.2F, 9.7F, 7});
    verifier->ExecuteCuts();
    // The cut area falls back to the coarse picture, so the error is about that of the beginning
    // until somebody asks for the refinement again.
    EXPECT_NEAR(MeasureError(), coarse, coarse / 3) << "the new pit can be seen at once";
    Refine(8);
    EXPECT_LT(MeasureError(), halved / 3);
    // An empty list takes the refinement back.
    verifier->RefineAreas({});
    EXPECT_NEAR(MeasureError(), coarse, coarse / 3);
}

TEST_F(PittedStock, DoesntChangeBecauseSomebodyLooks)
{
    const tests::TemporaryFolder folder;
    const auto save = [&](const char* name)
    {
        const std::filesystem::path file = folder.Path() / name;
        verifier->SaveWorkpieceFile(misc::vxstring(file.u16string()));
        return tests::ReadBytes(file);
    };
    const std::string before = save("before.wp");
    // Picks once before the refinement and once after it; both must give exactly the same place,
    // however fine the picture is.
    const auto picked = verifier->PickStockPoint({10, 10, 20}, {10, 10, -20});
    Refine(4);
    static_cast<void>(DrawHeights());
    EXPECT_TRUE(save("after.wp") == before);
    ASSERT_TRUE(picked);
    EXPECT_EQ(verifier->PickStockPoint({10, 10, 20}, {10, 10, -20})->place, picked->place);
}

/// Who shows the stock asks for the same areas with each picture.
TEST_F(PittedStock, IsRefinedAgainWhenChunksNoLongerMatter)
{
    Refine(4);
    const double refined = MeasureError();
    verifier->SetDrawMode(vxRovanVerifier::DrawMode::Chunks);
    Refine(4);
    // Asking for the areas has no effect in this mode: the picture is as coarse as without them.
    EXPECT_GT(MeasureError(), 3 * refined);
    verifier->SetDrawMode(vxRovanVerifier::DrawMode::Operation);
    Refine(4);
    // The error is an average over all pixels, so even a small difference in the picture would
    // show here.
    EXPECT_EQ(MeasureError(), refined);
}

TEST_F(PittedStock, IsRefinedWithoutThePartsThatAreGone)
{
    // Draws a new frame for each call. The place (14, 10) is read at column 360 and row 200.
    const auto getHeight = [&](float x, float y)
    { return DrawHeights()[static_cast<std::size_t>((y - 5) * 40) * Size + static_cast<std::size_t>((x - 5) * 40)]; };
    verifier->SetCurrentTool(1);
    // The last pass runs 1 below the block, so the gap from x = 11 to 13 splits it in two.
    for (const float depth : {6.0F, 2.0F, -1.0F})
        verifier->Cut({12, -2, depth}, {12, 22, depth});
    verifier->ExecuteCuts();
    ASSERT_EQ(verifier->GetNumberOfChunks(), 2U);
    // The list of pits doesn't know the gap, which therefore counts as error, before and after the
    // refinement alike. The number is good for comparisons only.
    const double error = MeasureError();

    const std::unique_ptr<vxRovanVerifier> other(CreateVerifier());
    verifier->MoveChunksTo({1}, other.get());
    verifier->TakeChunksBack(other.get());
    Refine(4);
    EXPECT_LT(MeasureError(), error) << "it is what it was";

    verifier->RemoveChunk(1);
    Refine(4);
    // Where the removed chunk was, the cleared background reads as -20.
    EXPECT_LT(getHeight(14, 10), 0);
    EXPECT_GT(getHeight(8, 10), 5);

    // This time the chunk is cut while it is away, unlike on its first trip, so the request to
    // refine must leave the picture as it is.
    verifier->MoveChunksTo({0}, other.get());
    other->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(MakeBody(2)), 2}});
    other->Cut({8, 10, 15}, {8, 10, 8});
    other->ExecuteCuts();
    verifier->TakeChunksBack(other.get());
    const std::vector<float> before = DrawHeights();
    Refine(4);
    EXPECT_TRUE(DrawHeights() == before) << "moves that were made elsewhere can't be repeated here";
}

}
