#include <engines/simulation/vxEngine.h>

#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <gtest/gtest.h>

#include <tests/support/Meshes.h>

namespace
{

using namespace demsa;

struct Listener final : vxRovCollisionCheckerNotificationHandler
{
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        heard += event.GetFirstObjectId().ToAscii() + "/" + event.GetSecondObjectId().ToAscii() + " ";
    }

    std::string heard;
};

/// A slide along x carries an arm that turns about z, 100 beside the origin. A cube with sides of 1 hangs 50 from
/// there.
std::vector<vxMachineItemNode> MakeMachine(float slide, float angle, const Mesh& cube, const Mesh& post)
{
    return {{u"slide", {}, {}, vxTranslationAxisNode{{1, 0, 0}, slide}},
            {u"arm", u"slide", {}, vxRotationAxisNode{{0, 0, 1}, {100, 0, 0}, angle}},
            {u"hand", u"arm", {}, vxTransformationNode{Matrix::CreateTranslation(Point{150, 0, 0})}},
            {u"cube", u"hand", {}, vxMachineGeometryNode{cube}},
            {u"post", {}, Matrix::CreateTranslation(Point{100, 50, 0}), vxMachineGeometryNode{post}}};
}

TEST(SimulationEngine, PosesPartsAndFindsWhatTouches)
{
    const auto cube = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>());
    const auto listener = misc::MakeAutoPointer<Listener>();
    vxEngine engine(listener, false);
    const struct
    {
        float slide;
        float angle;
        Mesh post;
        Point expected;
        const char* heard;
    } cases[] = {{0, 0, cube, {150, 0, 0}, ""},
                 {0.5F, 90, cube, {100.5F, 50, 0}, "cube/post "},
                 {3, 90, cube, {103, 50, 0}, ""},
                 {-30, 180, cube, {20, 0, 0}, ""},
                 {0.5F, 90, {}, {100.5F, 50, 0}, ""}};
    for (const auto& [slide, angle, post, expected, heard] : cases)
    {
        SCOPED_TRACE(std::to_string(slide) + " " + std::to_string(angle));
        listener->heard.clear();
        engine.SetNodes(MakeMachine(slide, angle, cube, post));
        engine.CheckCollisions({{u"cube", u"post"}, {u"cube", u"nobody"}}, 0.01);
        EXPECT_LT(GetLength(engine.GetGlobalMatrix(u"cube").GetTranslation() - expected), 1e-4F);
        EXPECT_EQ(listener->heard, heard);
    }
    engine.SetNodes({});
    engine.CheckCollisions({{u"cube", u"post"}}, 0.01);
    EXPECT_EQ(engine.GetGlobalMatrix(u"cube"), Matrix());
}

} // namespace
