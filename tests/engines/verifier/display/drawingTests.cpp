/*
 * Draws a block with two slots into an off-screen target and judges the result by its pixels. The
 * fixture sets up the context, the view, the tools and the slots; the tests then change modes,
 * cuts, chunks or sections and draw again, for the most part through Look, which names the colour
 * at one place. Several tests compare whole pictures instead, to show that renewing them step by
 * step gives the same as drawing them in one go. Others check edges, picking and the state in
 * which OpenGL is left.
 */
#include <engines/verifier/vxRovanVerifier.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace
{

using Point = cadcam::vxTPoint3d<float>;
using DrawMode = vxRovanVerifier::DrawMode;
using SelectionMode = vxRovanVerifier::SelectionMode;

constexpr auto Metric = measures::vxMeasurable::Units::Metric;

// Short on purpose of the tests below: above the 4 of its flutes and 1 of shank, the holder begins
// 5 above the tip.
misc::vxAutoPointer<cadcam::vxTool> MakeMill()
{
    return misc::MakeAutoPointer<cadcam::vxEndMill>(
        cadcam::MillBody{.diameter = 4,
                         .fluteLength = 4,
                         .shoulderLength = 5,
                         .holder = cadcam::vxHolderDefinition(8, 10, Metric),
                         .arbor = cadcam::vxArborDefinition(Metric),
                         .units = Metric});
}

/// Looks at a block of 40 x 30 x 10 from above, with two pixels for a millimetre. One slot, 2 deep, runs along y = 10;
/// another one, along y = 20, has been cut by another tool in another operation.
class DrawnStock : public testing::Test
{
protected:
    DrawnStock()
    {
        m_target.Resize({2 * Width, 2 * Height});
        m_targetScope.emplace(m_target);
        glViewport(0, 0, 2 * Width, 2 * Height);
        glMatrixMode(GL_PROJECTION);
        // One unit is a millimetre and z points to the viewer. The picture is larger than the
        // block, so there is background to the right of x = 40 and above y = 30.
        glOrtho(0, Width, 0, Height, -100, 100);
        glMatrixMode(GL_MODELVIEW);
        for (const GLenum setting : {GL_DEPTH_TEST, GL_LIGHTING, GL_LIGHT0})
            glEnable(setting);

        verifier->SetPrecision(0.5F);
        verifier->SetStockModel(tests::Block({40, 30, 10}), 0.01F);
        verifier->SetStockColor(0.6F, 0.6F, 0.6F, 0);
        // Cuts choose a tool by its index, 0 or 1, while picking reports the numbers 7 and 9. The
        // colours below follow the same order: green for the first tool, blue for the second.
        verifier->SetTools({{MakeMill(), 7}, {MakeMill(), 9}});
        verifier->AddToolColor(0, 1, 0, 1);
        verifier->AddToolColor(0, 0, 1, 1);
        verifier->SetOperation(0);
        Cut({0, 10, 8}, {40, 10, 8}, 1);
        verifier->SetCurrentTool(1);
        verifier->SetOperation(1);
        Cut({0, 20, 8}, {40, 20, 8}, 2);
        verifier->ExecuteCuts();
    }

    // The tag has to be set before the move it belongs to; picking returns it as the move. The cut
    // takes effect with the next ExecuteCuts.
    void Cut(const Point& from, const Point& to, double tag)
    {
        verifier->SetCutTag(tag);
        verifier->Cut({from.x, from.y, from.z}, {to.x, to.y, to.z});
    }

    /// Along x = 20.
    void CutThrough()
    {
        // The passes take 3.5, 3.5 and 4 off the height, no more than the flutes are long. The
        // last one ends 1 below the block and so divides it.
        for (const float depth : {6.5F, 3.0F, -1.0F})
            Cut({20, -3, depth}, {20, 33, depth}, 3);
        verifier->ExecuteCuts();
    }

    /// What is seen there in a new frame: "red", "green", "blue", "grey", or "" where there is nothing.
    [[nodiscard]] std::string Look(float x, float y)
    {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        verifier->Draw();
        std::array<std::uint8_t, 3> color{};
        // Two pixels make a millimetre, so (20, 10) is read at pixel (40, 20).
        glReadPixels(static_cast<GLint>(2 * x), static_cast<GLint>(2 * y), 1, 1, GL_RGB, GL_UNSIGNED_BYTE, &color);
        const int brightest = std::ranges::max(color);
        // The background is black. Anything this dark counts as nothing.
        if (brightest < 20)
            return {};
        // Lighting changes the brightness but hardly the proportions, so these decide: (120, 70,
        // 65) is grey since 2 * 65 > 120, while (150, 40, 40) is red.
        if (2 * std::ranges::min(color) > brightest)
            return "grey";
        constexpr const char* names[] = {"red", "green", "blue"};
        return names[std::ranges::max_element(color) - color.begin()];
    }

    static constexpr int Width = 50;
    static constexpr int Height = 40;

private:
    platform::GlContext m_context = platform::GlContext::Create();
    platform::GlContextScope m_contextScope{m_context};
    platform::GlTarget m_target;
    std::optional<platform::GlTargetScope> m_targetScope;

protected:
    // Declared last, so that it is destroyed first, while the context is still current.
    const std::unique_ptr<vxRovanVerifier> verifier{CreateVerifier()};
};

TEST_F(DrawnStock, TellsByItsColoursWhatTheModeAsksFor)
{
    // The target is 9 high. The top of the stock, at 10, is therefore 1 too high, and the slots,
    // at 8, are 1 too deep; both exceed the thresholds of 0.5 set below.
    verifier->SetTargetModel(tests::Block({40, 30, 9}), true);
    verifier->GetColorScheme(DrawMode::Deviation)->SetColorRange(1);
    verifier->SetGougeThreshold(-0.5F, -1);
    verifier->SetExcessThreshold(0.5F, -1);
    struct Case
    {
        std::uint32_t mode;
        const char* firstSlot;
        const char* secondSlot;
        const char* top;
    };
    // The last case is a number that isn't any of the modes above it, and is expected to look like
    // plain stock.
    for (const auto& [mode, firstSlot, secondSlot, top] : {Case{DrawMode::Solid, "grey", "grey", "grey"},
                                                           Case{DrawMode::Tool, "green", "blue", "grey"},
                                                           Case{DrawMode::Deviation, "red", "red", "blue"},
                                                           Case{DrawMode::GougeAndExcess, "red", "red", "blue"},
                                                           Case{DrawMode::PathLength, "blue", "blue", "grey"},
                                                           Case{DrawMode::Height, "green", "green", "grey"},
                                                           Case{DrawMode::Orientation, "green", "green", "grey"},
                                                           Case{99, "grey", "grey", "grey"}})
    {
        verifier->SetDrawMode(mode);
        EXPECT_EQ(Look(20, 10), firstSlot) << mode;
        EXPECT_EQ(Look(20, 20), secondSlot) << mode;
        EXPECT_EQ(Look(20, 15), top) << mode;
    }
    EXPECT_EQ(Look(45, 15), "");

    verifier->SetDrawMode(DrawMode::GougeAndExcess);
    EXPECT_EQ(Look(20, 10), "red");
    // The slot is 1 too deep, which no longer reaches the threshold of 2.
    verifier->SetGougeThreshold(-2, -1);
    EXPECT_EQ(Look(20, 10), "grey") << "it isn't that deep";
}

TEST_F(DrawnStock, FollowsTheCuttingAndShowsContacts)
{
    verifier->SetDrawMode(DrawMode::Tool);
    // Besides checking the colour, this draws the stock before the cut, so that the next picture
    // has to renew something.
    EXPECT_EQ(Look(20, 28), "grey");
    Cut({10, 28, 9}, {30, 28, 9}, 3);
    verifier->ExecuteCuts();
    EXPECT_EQ(Look(20, 28), "blue");

    Cut({10, 5, 4}, {30, 5, 4}, 4); // the holder enters the stock by 1
    // The tip runs at 4 and the holder begins 5 above it, at 9, while the block ends at 10.
    ASSERT_EQ(verifier->ExecuteCuts().size(), 1U);
    // This place is 3.25 away from the path, beyond the mill's radius of 2, so only the holder has
    // been there.
    EXPECT_EQ(Look(20, 1.75F), "red");
    verifier->SetCollisionColoring(false, false, false);
    EXPECT_EQ(Look(20, 1.75F), "grey");
}

/// A window may have several views.
TEST_F(DrawnStock, IsNoRougherInARunBecauseItIsAlsoShownFromFarAway)
{
    // Scales the view about the middle of the block. The given y belongs to the stock: at a size
    // of 2.5, y = 17.2 is looked up at 15 + 2.5 * 2.2 = 20.5 in the picture.
    const auto look = [&](float size, float y)
    {
        glPushMatrix();
        glTranslatef(20, 15, 0);
        glScalef(size, size, size);
        glTranslatef(-20, -15, 0);
        const std::string color = Look(20, 15 + size * (y - 15));
        glPopMatrix();
        return color;
    };
    constexpr float near = 2.5F;
    constexpr float far = 0.01F;
    verifier->SetDrawMode(DrawMode::Tool);
    // Both views are drawn before the run starts, so that each of them already has its picture of
    // the stock when the cuts arrive.
    look(near, 15);
    look(far, 15);
    for (int i = 0; i < 200; ++i)
        Cut({10 + 0.1F * float(i), 28, 9}, {10.1F + 0.1F * float(i), 28, 9}, 3 + i);
    verifier->ExecuteCuts();
    verifier->SetHurried(true);
    // The distant view comes first after the cuts; the near one must not inherit its coarseness.
    look(far, 15);
    // The slots reach from 8 to 12 and from 18 to 22. Four of the places lie 0.8 inside or outside
    // a wall, where a rough picture would show the wrong colour.
    const std::pair<float, const char*> places[] = {
        {11.2F, "green"}, {12.8F, "grey"}, {15, "grey"}, {17.2F, "grey"}, {18.8F, "blue"}};
    for (const auto& [y, color] : places)
        EXPECT_EQ(look(near, y), color) << y;
}

/// A pocket with a wavy ground lies behind an uncut wall. Many of its triangles are thin.
TEST_F(DrawnStock, HidesWhatLiesBehindAWall)
{
    verifier->SetDrawMode(DrawMode::Tool);
    verifier->SetPrecision(0.2F);
    verifier->SetStockModel(tests::Block({40, 30, 10}), 0.01F);
    // The path stays within 5 to 35 in x and 5 to 25 in y. With the mill's radius of 2 this leaves
    // an uncut wall of 3 on each side.
    Point from = {5, 5, 9};
    for (int i = 1; i < 4000; ++i)
    {
        const auto time = static_cast<float>(i);
        const float y = 5 + 20 * time / 4000;
        const Point to = {20 + 15 * std::sin(0.1F * time), y, 5 + std::sin(y) * std::cos(0.07F * time)};
        Cut(std::exchange(from, to), to, i);
    }
    verifier->ExecuteCuts();
    std::size_t wrong = 0;
    for (int turn = -60; turn <= 60; turn += 3)
    {
        // The last call acts first: the block is centred, turned about its own axis, tipped until
        // z points upwards, stretched and moved into the picture. Its height of 10 then fills the
        // rows from y = 10 to 40, and one looks at it exactly from the side.
        glLoadIdentity();
        glTranslated(25, 10, 0);
        glScaled(1, 3, 1); // the wall fills most of the picture
        glRotated(-90, 1, 0, 0);
        glRotated(turn, 0, 0, 1);
        glTranslated(-20, -15, 0);
        static_cast<void>(Look(0, 0));
        // Three bytes for each of 100 x 80 pixels. A row has 300 bytes, a multiple of four, so
        // OpenGL's default alignment adds no padding.
        std::vector<std::uint8_t> pixels(std::size_t{4} * Width * Height * 3);
        glReadPixels(0, 0, 2 * Width, 2 * Height, GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
        // Uncut stock is grey and the background black, both with three equal channels. Any other
        // pixel belongs to the pocket, which the wall should hide.
        for (std::size_t i = 0; i < pixels.size(); i += 3)
            wrong += pixels[i] != pixels[i + 1] || pixels[i] != pixels[i + 2] ? 1 : 0;
    }
    EXPECT_EQ(wrong, 0U);
}

/// Each picture only renews what has been cut since the one before.
TEST_F(DrawnStock, LooksTheSameInARunHoweverManyPicturesItHad)
{
    constexpr int moveCount = 2000; // of which the last picture shows all
    const auto run = [&](int movesForPicture)
    {
        verifier->SetPrecision(0.2F);
        verifier->SetStockModel(tests::Block({40, 30, 10}), 0.01F);
        // Draws the uncut block first, so that the cuts meet a picture that exists already.
        static_cast<void>(Look(0, 0));
        Point from = {20, 15, 10};
        for (int i = 1; i <= moveCount; ++i)
        {
            const auto time = static_cast<float>(i);
            // The path runs up to 2 beyond the block on all sides and sinks from 10 to 8.
            const Point to = {20 + 22 * std::sin(0.013F * time), 15 + 17 * std::sin(0.0171F * time), 10 - time / 1000};
            Cut(std::exchange(from, to), to, i);
            // The number of moves must be a multiple of this interval; otherwise the last picture
            // would lack the final moves.
            if (i % movesForPicture != 0)
                continue;
            verifier->ExecuteCuts();
            static_cast<void>(Look(0, 0));
        }
        std::vector<std::uint8_t> pixels(std::size_t{4} * Width * Height * 3);
        glReadPixels(0, 0, 2 * Width, 2 * Height, GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    };
    verifier->SetHurried(true);
    // Compares 20 pictures, one after each 100 moves, with a single one after all 2000.
    EXPECT_TRUE(run(moveCount / 20) == run(moveCount));
}

/// Colours may change where nothing is cut any more: of a move's first parts with its length, and of a half that isn't
/// the first chunk any more.
TEST_F(DrawnStock, PaintsWhatGetsAnotherColourByLaterCuts)
{
    const auto look = [&]
    {
        static_cast<void>(Look(0, 0));
        std::vector<std::uint8_t> pixels(std::size_t{4} * Width * Height * 3);
        glReadPixels(0, 0, 2 * Width, 2 * Height, GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    };
    verifier->SetPrecision(0.2F); // so that the parts are far from each other
    verifier->GetColorScheme(DrawMode::PathLength)->SetColorRange(40);
    // At a height of 7 the cut leaves a slot; at -1 it goes through the block, which falls into
    // two chunks with the fourth part.
    for (const auto& [mode, height] : {std::pair(DrawMode::PathLength, 7.0F), std::pair(DrawMode::Chunks, -1.0F)})
    {
        verifier->SetStockModel(tests::Block({40, 30, 10}), 0.01F);
        verifier->SetDrawMode(mode);
        auto before = look();
        for (int part = 0; part < 4; ++part)
        {
            const auto x = static_cast<float>(10 * part);
            // The tags are 2.25, 2.5, 2.75 and 3, so the four cuts are quarters of the same move.
            Cut({x, 15, height}, {x + 10, 15, height}, 2 + (part + 1) / 4.0);
            verifier->ExecuteCuts();
            const auto goingOn = look();
            // Changing the mode there and back gives a picture to hold against the one that was
            // renewed cut by cut.
            verifier->SetDrawMode(DrawMode::Solid);
            static_cast<void>(look());
            verifier->SetDrawMode(mode);
            EXPECT_TRUE(goingOn == look()) << mode << ", " << part;
            // Each part has to change something, or the comparison above would also hold for a
            // picture that is never renewed. The exchange keeps this picture for the next part.
            EXPECT_FALSE(goingOn == std::exchange(before, goingOn)) << mode << ", " << part;
        }
    }
}

/// Who watches a move sees pieces of it, which are taken back once it is whole.
TEST_F(DrawnStock, GivesMovesTheSameColoursWhetherSomebodyHasWatchedThemOrNot)
{
    // From 0 to 1 the tool goes from x = 5 to 35, rises by 0.5 and leans over by 0.05 radians.
    const auto getPose = [](float part)
    { return vxRigidFrame{5 + 30 * part, 15, 6 + 0.5F * part, std::cos(0.05F * part), std::sin(0.05F * part)}; };
    verifier->GetColorScheme(DrawMode::PathLength)->SetColorRange(100);
    for (const std::uint32_t mode : {DrawMode::PathLength, DrawMode::Height, DrawMode::Orientation})
    {
        verifier->SetDrawMode(mode);
        const auto look = [&](bool isWatched)
        {
            verifier->SetStockModel(tests::Block({40, 30, 10}), 0.01F);
            verifier->SetCutTag(3);
            // Four pieces; quarters are exact as floats, so the loop ends at 1 without rounding.
            for (float done = 0; isWatched && done < 1; done += 0.25F)
            {
                // Must come before the first piece, so that EndPieces knows what to take back.
                if (done == 0)
                    verifier->BeginPieces();
                verifier->Cut(getPose(done), getPose(done + 0.25F));
                verifier->ExecuteCuts();
                static_cast<void>(Look(0, 0));
            }
            // Tells whether pieces had been begun. After it the whole move is cut in either case,
            // so that both stocks have the same history to show.
            EXPECT_EQ(verifier->EndPieces(false), isWatched);
            verifier->Cut(getPose(0), getPose(1));
            verifier->ExecuteCuts();
            static_cast<void>(Look(0, 0));
            std::array<std::uint8_t, 3> color{};
            glReadPixels(2 * 20, 2 * 15, 1, 1, GL_RGB, GL_UNSIGNED_BYTE, &color);
            return color;
        };
        EXPECT_EQ(look(true), look(false)) << mode;
    }
}

/// What the holder would cut comes after what the edge has cut, on the same way.
TEST_F(DrawnStock, CountsTheLengthOfAMoveOnceWhereSeveralPartsOfItsToolCut)
{
    verifier->SetDrawMode(DrawMode::PathLength);
    verifier->GetColorScheme(DrawMode::PathLength)->SetColorRange(100);
    const auto look = [&](bool doAllCut)
    {
        verifier->SetStockModel(tests::Block({40, 30, 10}), 0.01F);
        verifier->SetCutParts({.nonCuttingEdge = doAllCut, .holder = doAllCut});
        // With the tip at 7 the flutes reach up to 11, above the block. The parts above them
        // therefore touch nothing, and letting them cut mustn't change the colour.
        Cut({5, 15, 7}, {35, 15, 7}, 3);
        verifier->ExecuteCuts();
        static_cast<void>(Look(0, 0));
        std::array<std::uint8_t, 3> color{};
        glReadPixels(2 * 20, 2 * 15, 1, 1, GL_RGB, GL_UNSIGNED_BYTE, &color);
        return color;
    };
    EXPECT_EQ(look(true), look(false));
}

TEST_F(DrawnStock, HidesChunksAndWhatLiesBeyondSections)
{
    CutThrough();
    ASSERT_EQ(verifier->GetNumberOfChunks(), 2U);
    for (const std::uint32_t chunk : {0, 1})
        verifier->GetChunkManager().SetChunkVisible(chunk, false);
    EXPECT_EQ(Look(10, 15), "");
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR}) << "nothing to draw";
    verifier->GetChunkManager().SetChunkVisible(0, true);
    EXPECT_NE(Look(10, 15), "");
    EXPECT_EQ(Look(30, 15), "");
    verifier->GetChunkManager().SetChunkVisible(1, true);
    EXPECT_NE(Look(30, 15), "");

    // Keeps what lies against the direction of the normal: -x <= -25 leaves the part from x = 25
    // on.
    verifier->SetSectionPlane(1, {{-1, 0, 0}, -25, true});
    EXPECT_EQ(Look(10, 15), "");
    EXPECT_NE(Look(30, 15), "");
    verifier->SetDrawMode(DrawMode::Tool);
    verifier->SetCollisionColoring(false, false, false);
    EXPECT_EQ(Look(30, 10), "green");
    verifier->SetSectionPlane(0, {{0, 0, 2}, 5, true});
    EXPECT_EQ(Look(30, 10), "grey") << "the section lies below the slot, and is closed";
}

/// Both sides of both slots, without a gap.
TEST_F(DrawnStock, ShowsEdges)
{
    const auto countLinesAcross = [&](int column)
    {
        // Reads 56 pixels upwards from y = 1 to 29, which leaves out the outer edges of the block
        // at 0 and 30.
        std::vector<std::uint32_t> pixels(std::size_t{2} * 28);
        glReadPixels(column, 2, 1, 2 * 28, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        int count = 0;
        bool wasBlack = false;
        for (const std::uint32_t pixel : pixels)
        {
            // Alpha is the last of the four bytes and thus the highest on little-endian
            // processors, where the shift drops it.
            const bool isBlack = pixel << 8 == 0; // whatever its alpha
            // Counts where black begins, so a line may be several pixels thick and still counts
            // once.
            count += isBlack && !wasBlack ? 1 : 0;
            wasBlack = isBlack;
        }
        return count;
    };
    const auto expectLines = [&](int count, const char* when)
    {
        static_cast<void>(Look(0, 0));
        // Covers x = 1 to 39, without the block's own edges at the sides. A gap in a line would
        // lower the count in its column.
        for (int column = 2; column < 2 * 39; ++column)
            EXPECT_EQ(countLinesAcross(column), count) << when << ", " << column;
    };
    verifier->SetDrawMode(DrawMode::Solid);
    expectLines(0, "at first");
    verifier->ShowEdges(true);
    expectLines(4, "with edges");
    // The region holds the middle of the first slot only. Its lines cross from coarse to fine at x
    // = 10 and back at x = 20, where they must neither break nor double.
    verifier->RefineAreas(std::array{VerifierUtil::RefineRegion{{{10, 5, 0}, {20, 15, 10}}, 4, 0}});
    expectLines(4, "finer in the middle");
    verifier->ShowEdges(false);
    expectLines(0, "without edges");
}

/// What a scene would notice.
std::map<std::string, double> ReadState()
{
    // A map with names lets a failed comparison print which setting has changed.
    std::map<std::string, double> state;
    const auto add = [&](const char* name, GLenum setting)
    {
        // Large enough for a matrix. Settings with fewer values leave the rest at 0, which
        // compares equal.
        std::array<GLdouble, 16> values{};
        glGetDoublev(setting, values.data());
        for (std::size_t i = 0; i < values.size(); ++i)
            state[name + std::to_string(i)] = values[i];
    };
    add("model view", GL_MODELVIEW_MATRIX);
    add("projection", GL_PROJECTION_MATRIX);
    add("colour", GL_CURRENT_COLOR);
    add("normal", GL_CURRENT_NORMAL);
    add("front", GL_FRONT_FACE);
    add("face", GL_CULL_FACE_MODE);
    add("matrix mode", GL_MATRIX_MODE);
    add("array buffer", GL_ARRAY_BUFFER_BINDING);
    add("indices", GL_ELEMENT_ARRAY_BUFFER_BINDING);
    add("vertex arrays", GL_VERTEX_ARRAY_BINDING);
    add("attributes", GL_ATTRIB_STACK_DEPTH);
    for (const GLenum setting : {GL_CULL_FACE,
                                 GL_COLOR_MATERIAL,
                                 GL_NORMALIZE,
                                 GL_VERTEX_ARRAY,
                                 GL_NORMAL_ARRAY,
                                 GL_COLOR_ARRAY,
                                 GL_CLIP_PLANE0,
                                 GL_CLIP_PLANE1,
                                 GL_CLIP_PLANE2})
        state["switch " + std::to_string(setting)] = glIsEnabled(setting);
    return state;
}

TEST_F(DrawnStock, LeavesOpenGLAsItWas)
{
    // Differs from OpenGL's initial white, so that a mere reset to the defaults would be noticed.
    glColor3d(0.25, 0.5, 0.75);
    const auto before = ReadState();
    verifier->ShowEdges(true);
    verifier->Draw();
    EXPECT_EQ(ReadState(), before);
    verifier->SetSectionPlane(0, {{1, 0, 0}, 20, true});
    verifier->SetSectionPlane(1, {{0, 1, 0}, 20, true});
    verifier->Draw();
    EXPECT_EQ(ReadState(), before);
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});

    GLint planeCount = 0;
    glGetIntegerv(GL_MAX_CLIP_PLANES, &planeCount);
    // Takes all clip planes, so that none is left for the two sections. Drawing has to fail, and
    // even then must restore what it has changed.
    for (GLint plane = 0; plane < planeCount; ++plane)
        glEnable(GL_CLIP_PLANE0 + static_cast<GLenum>(plane));
    // Read again, since the switches of the planes are part of the state.
    const auto withoutPlanes = ReadState();
    EXPECT_THROW(verifier->Draw(), misc::vxException);
    EXPECT_EQ(ReadState(), withoutPlanes);
}

TEST_F(DrawnStock, IsPicked)
{
    // Looks straight down through the whole block.
    const auto pick = [&](float x, float y) { return verifier->PickStockPoint({x, y, 90}, {x, y, -90}); };
    const auto inSlot = pick(20.1F, 10.1F);
    ASSERT_TRUE(inSlot);
    EXPECT_LT(GetLength(inSlot->place - Point(20.1F, 10.1F, 8)), 0.01F);
    EXPECT_LT(GetLength(inSlot->normal - Point(0, 0, 1)), 0.01F);
    EXPECT_EQ(inSlot->move, 1);
    EXPECT_EQ(inSlot->toolNumber, 7U);
    ASSERT_TRUE(pick(20.1F, 15.1F));
    EXPECT_EQ(pick(20.1F, 15.1F)->move, PickedPoint::NeverCut);
    EXPECT_FALSE(pick(45, 15));

    verifier->SetSectionPlane(0, {{0, 0, 1}, 5, true});
    ASSERT_TRUE(pick(20.1F, 10.1F));
    // The section is closed, so the line meets its face at 5 instead of the slot's ground at 8.
    EXPECT_NEAR(pick(20.1F, 10.1F)->place.z, 5, 1e-4);
    // An empty plane switches the section off again.
    verifier->SetSectionPlane(0, {});

    CutThrough();
    verifier->SetSelectionMode(SelectionMode::DeleteChunk);
    // In this mode picking has an effect: the first call hits the chunk and removes it, so the
    // second one finds nothing at the same place. The order of the two lines matters.
    ASSERT_TRUE(pick(30, 15));
    EXPECT_FALSE(pick(30, 15));
    EXPECT_EQ(verifier->GetNumberOfChunks(), 1U);
}

} // namespace
