/*
 * Adds labels to a LabelOverlay, draws them into an empty view and judges them by the pixels that
 * aren't white. Labels belong to an object of the scene and are drawn, switched and removed
 * through its name, together with parts of their own names. The fixture supplies one object that
 * can show labels and one that can't.
 */
#include <mmedia/overlays/LabelOverlay.h>

#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/mmedia/overlays/OverlayView.h>

#include <gtest/gtest.h>

namespace
{

using namespace mmedia;

class LabelOverlayTest : public testing::Test
{
protected:
    LabelOverlayTest()
    {
        // The suffix in the first name is what lets an object show labels; the tests still call
        // that object just Table.
        m_view.scene.AddGraphicObject(tests::Plate({0, 0, 1, 1}, tests::Red), u"Table__Can_Show_Labels__", u"1");
        m_view.scene.AddGraphicObject(tests::Plate({0, 0, 1, 1}, tests::Red), u"Bed", u"1");
    }

    void Add(const misc::vxstring& name, const misc::vxstring& object, bool isVisible = true,
             const vxOpenGLScene::Point& point = {})
    {
        m_labels.AddLabel(name, {{point}, u"0.3 mm", {}}, isVisible, object);
    }

    // Each call starts from a cleared picture and doesn't draw the plates, so the rectangle holds
    // labels alone and has no width if none appeared.
    ViewportRectangle Draw(const misc::vxstring& object = u"Table")
    {
        m_view.BeginFrame();
        m_labels.Draw(object);
        return m_view.FindDrawing();
    }
    bool IsSeen() { return Draw().width > 0; }

    // Must stay before m_labels, which is constructed from its tools.
    tests::OverlayView m_view{{400, 300}};
    LabelOverlay m_labels{m_view.tools};
};

TEST_F(LabelOverlayTest, DrawsLabelsWithTheirObject)
{
    Add(u"Collision", u"Table");
    Add(u"Collision", u"Bed");
    EXPECT_GT(Draw(u"Table").width, 0);
    EXPECT_EQ(Draw(u"Bed").width, 0) << "It can't show labels.";
    EXPECT_EQ(Draw(u"Missing").width, 0);
}

TEST_F(LabelOverlayTest, FindsLabelsByPartsOfTheirNames)
{
    Add(u"Collision 3", u"Table", false);
    Add(u"Collision 3", u"Table", true);
    EXPECT_FALSE(IsSeen()) << "The first label decided for the set.";
    // Both parts have to occur in the name: "Collision 3" contains "Coll" but not "4", so nothing
    // changes. An empty part, as used below, fits every label of the object.
    m_labels.EnableLabels(u"Coll", u"4", true, u"Table");
    EXPECT_FALSE(IsSeen());
    m_labels.EnableLabels(u"Coll", u"3", true, u"Table");
    EXPECT_TRUE(IsSeen());
    m_labels.EnableLabels(u"", false, u"Bed");
    EXPECT_TRUE(IsSeen());
    m_labels.EnableLabels(u"", false, u"Table");
    EXPECT_FALSE(IsSeen());

    m_labels.EnableLabels(u"", true, u"Table");
    EXPECT_FALSE(m_labels.RemoveLabels(u"Distance", u"Table"));
    EXPECT_TRUE(IsSeen());
    EXPECT_TRUE(m_labels.RemoveLabels(u"Coll", u"Table"));
    EXPECT_FALSE(IsSeen());
}

TEST_F(LabelOverlayTest, TakesTheFirstAppearanceThatFits)
{
    const auto addAppearance = [&](const misc::vxstring& name, const misc::vxColor& color)
    {
        vxLabelAppearance appearance;
        appearance.backColor = color;
        appearance.backTransparency = 0;
        m_labels.AddLabelAppearance(name, appearance);
    };
    // Both names fit "Collision 3", and the green of "Coll" is expected, so being added first
    // doesn't decide.
    addAppearance(u"Collision", {0, 0, 1});
    addAppearance(u"Coll", {0, 1, 0});
    Add(u"Collision 3", u"Table");
    const ViewportRectangle label = Draw();
    EXPECT_EQ(m_view.GetColor(label.x + label.width / 2, label.y + label.height - 4), misc::vxColor(0, 1, 0));
}

TEST_F(LabelOverlayTest, KeepsTheBoxInTheView)
{
    const auto drawAt = [&](float x, float y)
    {
        m_labels.ClearAllLabels();
        Add(u"Distance", u"Table", true, {x, y, 0});
        return Draw();
    };
    const ViewportRectangle middle = drawAt(0, 0);
    EXPECT_GT(middle.height, 50);
    // At the right upper corner the box hides the point.
    const ViewportRectangle corner = drawAt(195, 145);
    EXPECT_EQ(corner.x + corner.width, 400);
    EXPECT_EQ(corner.y + corner.height, 300);
}

TEST_F(LabelOverlayTest, StaysWhereItsPointIsSeen)
{
    Add(u"Distance", u"Table", true, {50, 20, 0});
    const ViewportRectangle place = Draw();
    vxOpenGLScene::Matrix turned;
    turned.SetTranslation({30, 0, 0});
    m_view.scene.SetViewMatrix(turned);
    m_view.BeginFrame();
    // GL's matrix now holds the scene's transformation on top of the camera, and the label must
    // still land on the same pixels.
    glMultTransposeMatrixf(m_view.scene.GetSceneTransformation().GetData()); // as a scene draws its objects
    m_labels.Draw(u"Table");
    EXPECT_EQ(m_view.FindDrawing(), place);
}

} // namespace
