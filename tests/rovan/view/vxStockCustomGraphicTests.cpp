/*
 * Tests how a picture draws and picks a stock whose handle is a test double. The fixture creates
 * the stock's graphics once, and the tests then attach or detach the double with SetStockHandle.
 * What happened is read from the double: its count of drawings, the blending it met and the points
 * it returned. Picking also covers a moved stock, where the ray has to reach the double in the
 * stock's own coordinates and the hit has to come back in those of the scene.
 */
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <optional>

namespace
{

using Point = cadcam::vxTPoint3d<float>;
using State = ObjectGroupVisualState;

/// Whoever cuts the stock: a cube of 1, and a plate across its middle that can be picked.
class Cutter final : public rovan::vxStockHandle
{
public:
    void SetStockColor(const misc::vxColor&, float) override {}
    [[nodiscard]] bool CanDraw() const override { return true; }
    void Draw() override
    {
        ++drawings;
        // Read during the call, because the state set up for this drawing need not outlast it.
        isTransparent = glIsEnabled(GL_BLEND) == GL_TRUE;
        if (fails)
        {
            glBegin(GL_TRIANGLES);
            glEnable(GL_FOG);
            // Leaves before any glEnd, so the primitive is still open when the exception reaches
            // the caller.
            throw misc::vxException(0, u"the stock is gone");
        }
    }
    [[nodiscard]] cadcam::vx3dBoundingBox<float> GetBoundingBox() const override
    {
        cadcam::vx3dBoundingBox<float> box;
        box.Extend(Point());
        box.Extend(Point{1, 1, 1});
        return box;
    }
    std::optional<Point> PickStockPoint(const Point& from, const Point& to) override
    {
        // The share of the way at which the ray meets the plane z = 0.5. From z = 9 to z = -9 it
        // is -8.5 / -18, about 0.47. A ray parallel to the plane divides by zero, and the infinity
        // or NaN fails the range check below.
        const float part = (0.5F - from.z) / (to.z - from.z);
        const Point place = from + part * (to - from);
        // The comparisons with 0.5 are strict, so a ray through the plate's very edge, such as x =
        // 1, misses.
        const bool isHit = part >= 0 && part <= 1 && std::abs(place.x - 0.5F) < 0.5F && std::abs(place.y - 0.5F) < 0.5F;
        return isHit ? std::optional(place) : std::nullopt;
    }

    int drawings = 0;
    bool isTransparent = false;
    bool fails = false;
};

class StockGraphicTest : public testing::Test
{
protected:
    StockGraphicTest()
    {
        picture.SetSceneSize({200, 100});
        picture.CreateObjectGraphics(stock);
    }

    /// How often the cutter draws in a frame.
    int CountDrawings()
    {
        picture.Render();
        // Reading also resets the count, so the next call starts from zero.
        return std::exchange(cutter.drawings, 0);
    }

    // Members go in reverse order, so the picture is destroyed before the dispatcher, stock and
    // cutter that it was set up with.
    Cutter cutter;
    rovan::mkdStockGeometry stock{u"stock",
                                  misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>()),
                                  u"",
                                  measures::vxMeasurable::Units::Metric};
    vxRovanNotificationDispatcher dispatcher;
    vxRovanOwnContextGraphRepresentation picture{0, vxRovanStartUpParams(), dispatcher};
};

TEST_F(StockGraphicTest, IsDrawnByWhoCutsItAsTheViewWantsIt)
{
    EXPECT_EQ(CountDrawings(), 0);
    stock.SetStockHandle(&cutter);
    EXPECT_EQ(CountDrawings(), 1);
    EXPECT_FALSE(cutter.isTransparent);
    picture.SetVisualState(stock, State::Transparent, 0);
    EXPECT_EQ(CountDrawings(), 1);
    EXPECT_TRUE(cutter.isTransparent);
    picture.SetVisualState(stock, State::Hidden, 0);
    EXPECT_EQ(CountDrawings(), 0);
    picture.SetVisualState(stock, State::Visible, 0);
    // The stock is visible again by now, so only the missing handle can explain the zero that
    // follows.
    stock.SetStockHandle(nullptr);
    EXPECT_EQ(CountDrawings(), 0);
}

TEST_F(StockGraphicTest, LeavesNothingBehindWhenDrawingFails)
{
    stock.SetStockHandle(&cutter);
    cutter.fails = true;
    EXPECT_ANY_THROW(picture.Render());
    EXPECT_FALSE(glIsEnabled(GL_FOG));
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
    cutter.fails = false;
    // The failed frame was counted before it threw, and would make the next count 2.
    cutter.drawings = 0;
    EXPECT_EQ(CountDrawings(), 1);
}

TEST_F(StockGraphicTest, IsPickedWhereItStands)
{
    EXPECT_FALSE(picture.PickStockPoint({0.5F, 0.5F, 9}, {0.5F, 0.5F, -9})) << "nobody cuts it";
    stock.SetStockHandle(&cutter);
    rovan::mkdStockGeometry::Matrix place;
    place.SetTranslation({10, 0, 0});
    stock.SetTransform(place);
    picture.Render();
    // The stock now spans x from 10 to 11. In its own coordinates this ray runs at x = 0.5 - 10 =
    // -9.5, past the plate, while the next one runs at 0.25 and hits.
    EXPECT_FALSE(picture.PickStockPoint({0.5F, 0.5F, 9}, {0.5F, 0.5F, -9}));
    const auto point = picture.PickStockPoint({10.25F, 0.5F, 9}, {10.25F, 0.5F, -9});
    ASSERT_TRUE(point);
    EXPECT_EQ(*point, Point(10.25F, 0.5F, 0.5F));

    picture.GetFocusedArena().LookAlongDirection({0, 0, 1}, {0, 1, 0}, false);
    picture.FitAll();
    // Half of the 200 by 100 scene size, where the fitted stock has its middle at x = 10 + 0.5.
    const auto seen = picture.PickStockPoint({100, 50});
    ASSERT_TRUE(seen) << "the middle of the picture";
    EXPECT_LT(GetLength(*seen - Point(10.5F, 0.5F, 0.5F)), 0.02F);
    EXPECT_FALSE(picture.PickStockPoint({1, 1}));
}

} // namespace
