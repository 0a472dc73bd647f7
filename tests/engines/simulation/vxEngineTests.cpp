#include <engines/simulation/vxEngine.h>

#include <gtest/gtest.h>

#include <tests/support/Meshes.h>

namespace
{

using namespace demsa;

/// A slide along x carries an arm that turns about z, 100 beside the origin. A cube with sides of 1 hangs 50 from
/// there, and a post stands on the ground.
struct Machine
{
    explicit Machine(vxEngine& engine)
        : slide(engine.AddNode(nullptr)),
          arm(engine.AddNode(slide)),
          hand(engine.AddNode(arm)),
          cube(engine.AddNode(hand)),
          post(engine.AddNode(nullptr))
    {
        hand->kind = vxTransformationNode{Matrix::CreateTranslation(Point{150, 0, 0})};
        cube->name = u"cube";
        cube->kind = vxMachineGeometryNode{shape};
        post->name = u"post";
        post->place = Matrix::CreateTranslation(Point{100, 50, 0});
    }

    void Move(float way, float angle)
    {
        slide->kind = vxTranslationAxisNode{{1, 0, 0}, way};
        arm->kind = vxRotationAxisNode{{0, 0, 1}, {100, 0, 0}, angle};
    }

    Mesh shape = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>());
    vxEngine::Node slide;
    vxEngine::Node arm;
    vxEngine::Node hand;
    vxEngine::Node cube;
    vxEngine::Node post;
};

std::string Write(const vxCollisionReport& report)
{
    std::string text;
    for (const vxRovCollisionEvent& event : report)
        text += event.GetFirstObjectId().ToAscii() + "/" + event.GetSecondObjectId().ToAscii() + " ";
    return text;
}

TEST(SimulationEngine, PosesPartsAndFindsWhatTouches)
{
    vxEngine engine(false);
    Machine machine(engine);
    const struct
    {
        float way;
        float angle;
        bool hasPost;
        Point expected;
        const char* touching;
    } cases[] = {{0, 0, true, {150, 0, 0}, ""},
                 {0.5F, 90, true, {100.5F, 50, 0}, "cube/post "},
                 {3, 90, true, {103, 50, 0}, ""},
                 {-30, 180, true, {20, 0, 0}, ""},
                 {0.5F, 90, false, {100.5F, 50, 0}, ""},
                 {0.5F, 90, true, {100.5F, 50, 0}, "cube/post "}};
    for (const auto& [way, angle, hasPost, expected, touching] : cases)
    {
        SCOPED_TRACE(std::to_string(way) + " " + std::to_string(angle));
        machine.Move(way, angle);
        machine.post->kind = vxMachineGeometryNode{hasPost ? machine.shape : Mesh()};
        engine.PlaceNodes();
        EXPECT_LT(GetLength(machine.cube->GetGlobalMatrix().GetTranslation() - expected), 1e-4F);
        EXPECT_EQ(Write(engine.CheckCollisions({{u"cube", u"post"}, {u"cube", u"nobody"}}, 0.01)), touching);
    }
}

TEST(SimulationEngine, ChecksThePartsThatThereAreByTheirNames)
{
    vxEngine engine(false);
    Machine machine(engine);
    machine.Move(0.5F, 90);
    machine.post->kind = vxMachineGeometryNode{machine.shape};
    engine.PlaceNodes();
    const auto check = [&](const char16_t* other) { return Write(engine.CheckCollisions({{u"cube", other}}, 0.01)); };
    EXPECT_EQ(check(u"post"), "cube/post ");

    machine.post->name = u"pole";
    EXPECT_EQ(check(u"post"), "");
    EXPECT_EQ(check(u"pole"), "cube/pole ");
    EXPECT_EQ(engine.FindNodeByName(u"pole"), machine.post);

    engine.RemoveNode(machine.post);
    EXPECT_EQ(check(u"pole"), "");
    EXPECT_EQ(engine.FindNodeByName(u"pole"), nullptr);

    const vxEngine::Node next = engine.AddNode(machine.hand); // where the cube is
    next->name = u"pole";
    next->kind = vxMachineGeometryNode{machine.shape};
    engine.PlaceNodes();
    EXPECT_EQ(check(u"pole"), "cube/pole ");

    engine.Clear();
    EXPECT_EQ(check(u"pole"), "");
}

} // namespace
