/*
 * Builds a small tree of separators and views and checks how it divides a window, finds nodes,
 * passes the selection on, lets bars be dragged and draws. The views and the listener append to
 * one shared string, so that the order of calls across all of them can be compared as plain text.
 * TakeLog empties that string, which is why each expectation covers just what has happened since
 * the one before. The fixture builds the same tree anew for every test, with y growing from the
 * view below to the one above.
 */
#include <mmedia/views/vxOpenGLViewGraphContainer.h>

#include <gtest/gtest.h>

#include <string>

namespace mmedia
{

// GoogleTest finds this by argument-dependent lookup, so it has to be in the namespace of the
// rectangle; failures then show numbers instead of raw bytes.
void PrintTo(const ViewportRectangle& rectangle, std::ostream* out)
{
    *out << rectangle.x << ' ' << rectangle.y << ' ' << rectangle.width << 'x' << rectangle.height;
}

} // namespace mmedia

namespace
{

using mmedia::ViewportRectangle;
using mmedia::vxOpenGLViewGraphContainer;
using Vertical = mmedia::vxOpenGLViewGraphVerticalSeparatorNode;
using Horizontal = mmedia::vxOpenGLViewGraphHorizontalSeparatorNode;

/// Writes down what happens.
class View final : public mmedia::vxOpenGLView
{
public:
    View(std::string name, std::string& log) : m_name(std::move(name)), m_log(log) {}
    void DrawContent() override { m_log += "draw " + m_name + ", "; }
    [[nodiscard]] const std::string& GetName() const noexcept { return m_name; }

private:
    // Relies on IsSelected() giving the new state already when this is called.
    void OnSelectedChanged() override { m_log += (IsSelected() ? "select " : "leave ") + m_name + ", "; }

    std::string m_name;
    std::string& m_log;
};

class Listener final : public vxOpenGLViewGraphContainer::NotificationHandler
{
public:
    explicit Listener(std::string& log) : m_log(log) {}
    void OnBeforeDraw() override { m_log += "before, "; }
    void OnAfterDraw() override { m_log += "after, "; }
    void OnActiveViewChanged(mmedia::vxOpenGLView& view) override
    {
        // The cast to a reference throws if the container ever reports a view that is not from
        // this test.
        m_log += "active " + dynamic_cast<View&>(view).GetName() + ", ";
    }
    void OnSeparatorGrabbed(mmedia::vxOpenGLViewGraphSeparatorNode&) override { m_log += "grabbed, "; }

private:
    std::string& m_log;
};

/// A view on the left, and two on the right, one above the other.
class vxOpenGLViewGraphTest : public testing::Test
{
protected:
    vxOpenGLViewGraphTest()
    {
        right->SetFirstChild(below);
        right->SetSecondChild(above);
        both->SetFirstChild(left);
        both->SetSecondChild(right);
        container.SetRootRectangle({0, 0, 610, 400});
        container.AddNotificationHandler(misc::MakeAutoPointer<Listener>(log));
    }

    // Hands out the text and leaves an empty one behind, in one step.
    std::string TakeLog() { return std::exchange(log, {}); }

    // Has to stay the first member: the views and the listener keep references to it, so it must
    // be made before them and outlive them. The container comes last because it is made from the
    // root.
    std::string log;
    misc::vxAutoPointer<View> left = misc::MakeAutoPointer<View>("left", log);
    misc::vxAutoPointer<View> below = misc::MakeAutoPointer<View>("below", log);
    misc::vxAutoPointer<View> above = misc::MakeAutoPointer<View>("above", log);
    misc::vxAutoPointer<Vertical> both = misc::MakeAutoPointer<Vertical>(10);
    misc::vxAutoPointer<Horizontal> right = misc::MakeAutoPointer<Horizontal>(10);
    vxOpenGLViewGraphContainer container{both};
};

TEST_F(vxOpenGLViewGraphTest, DividesTheWindow)
{
    // Takes the separator by value, so each call works on its own one, while the two views are
    // shared and get new rectangles every time.
    const auto divide = [&](auto separator, std::int32_t width, std::int32_t height, float ratio)
    {
        separator.SetFirstChild(left);
        separator.SetSecondChild(below);
        separator.SetRectangle({7, 9, width, height});
        EXPECT_EQ(separator.SetRatio(ratio), true);
        return std::array{left->GetRectangle(), separator.GetBarRectangle(), below->GetRectangle()};
    };
    using Parts = std::array<ViewportRectangle, 3>;
    // The ratio gives the middle of the bar: 0.5 * 400 = 200, less half of the bar's 6 pixels,
    // leaves 197 for the first view.
    EXPECT_EQ(divide(Vertical(6), 400, 300, 0.5f),
              (Parts{{{7, 9, 197, 300}, {7 + 197, 9, 6, 300}, {7 + 203, 9, 197, 300}}}));
    EXPECT_EQ(divide(Vertical(10), 601, 300, 0.5f),
              (Parts{{{7, 9, 295, 300}, {7 + 295, 9, 10, 300}, {7 + 305, 9, 296, 300}}}))
        << "the last column of pixels belongs to a view, too";
    EXPECT_EQ(divide(Horizontal(5), 200, 600, 0.25f),
              (Parts{{{7, 9, 200, 148}, {7, 9 + 148, 200, 5}, {7, 9 + 153, 200, 448}}}));
}

TEST_F(vxOpenGLViewGraphTest, FindsWhatIsAtAPoint)
{
    // The bar of the root covers x from 300 to 309. To its right, (400 - 10) / 2 = 195 pixels go
    // to the lower view, so that the other bar begins at y = 195 and the upper view at 205. The
    // far edges are outside: x = 610 finds nothing.
    const struct
    {
        platform::PixelPoint point;
        mmedia::vxOpenGLViewGraphNode* node;
    } cases[] = {
        {{0, 0}, &*left},
        {{299, 399}, &*left},
        {{300, 100}, &*both},
        {{309, 100}, &*both},
        {{310, 0}, &*below},
        {{400, 194}, &*below},
        {{400, 195}, &*right},
        {{400, 205}, &*above},
        {{610, 0}, nullptr},
        {{0, -1}, nullptr},
    };
    for (const auto& one : cases)
        EXPECT_EQ(container.PickNode(one.point), one.node) << one.point.x << ' ' << one.point.y;
}

TEST_F(vxOpenGLViewGraphTest, TellsWhichViewIsActive)
{
    EXPECT_TRUE(container.SelectAt({10, 10}));
    EXPECT_EQ(TakeLog(), "select left, active left, ");
    EXPECT_TRUE(container.SelectAt({20, 20}));
    EXPECT_EQ(TakeLog(), "") << "is it already";
    EXPECT_TRUE(container.SelectAt({400, 300}));
    EXPECT_EQ(TakeLog(), "leave left, select above, active above, ");
    // Unlike a click into the active view, this selects it once more, but does not announce it as
    // newly active.
    container.SetActiveView(*above);
    EXPECT_EQ(TakeLog(), "leave above, select above, ");
    EXPECT_FALSE(container.SelectAt({1000, 0}));

    // Without a root the active view is left and forgotten, and there is nothing that could take a
    // rectangle.
    container.SetRoot({});
    EXPECT_EQ(TakeLog(), "leave above, ");
    EXPECT_EQ(container.GetActiveView(), nullptr);
    EXPECT_FALSE(container.SetRootRectangle({0, 0, 10, 10}));
}

TEST_F(vxOpenGLViewGraphTest, LetsBarsBeDragged)
{
    EXPECT_TRUE(container.SelectAt({305, 10}));
    EXPECT_EQ(TakeLog(), "grabbed, ");
    EXPECT_TRUE(both->IsSelected());
    // 244 / 610 = 0.4, and the left view gets 0.4 * 610 - 5 = 239 pixels.
    container.DragSeparator({244, 10});
    EXPECT_FLOAT_EQ(both->GetRatio(), 0.4f);
    EXPECT_EQ(left->GetRectangle().width, 239);
    container.DragSeparator({50, 10});
    EXPECT_FLOAT_EQ(both->GetRatio(), 0.4f) << "the left view would be too small";
    container.ReleaseSeparator();
    EXPECT_FALSE(both->IsSelected());
    // Once the bar is released, dragging must have no effect.
    container.DragSeparator({305, 10});
    EXPECT_FLOAT_EQ(both->GetRatio(), 0.4f);

    container.SetRootRectangle({0, 0, 0, 0}); // a window without size has no room for a bar, either
    EXPECT_FALSE(both->SetRatio(both->GetRatioAt({0, 0})));
    EXPECT_FLOAT_EQ(both->GetRatio(), 0.4f);
}

TEST_F(vxOpenGLViewGraphTest, DrawsBarsAndViews)
{
    // Each bar is drawn before what it separates, and the first child before the second. Bars are
    // told apart by address.
    container.Draw([this](const mmedia::vxOpenGLViewGraphSeparatorNode& separator)
                   { log += &separator == &*both ? "bar, " : "right bar, "; });
    EXPECT_EQ(TakeLog(), "before, bar, draw left, right bar, draw below, draw above, after, ");
}

} // namespace
