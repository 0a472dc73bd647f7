/*
 * Drives the simulation engine through small machines and checks poses, collisions, cut volumes
 * and handles. Machine and Mill build a node tree under a root, register a pair for the collision
 * check and offer helpers that move axes by id; the tests compare reports, matrices or the volume
 * of the stock with values worked out by hand. Two ways to set axes matter: MoveAxes goes along
 * the way, reports contacts and cuts, while SetAxesValues jumps. Nodes are handles, which can
 * outlive what they stand for.
 */
#include <engines/simulation/vxEngine.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>
#include <cadcam/values/matrices.h>

#include <gtest/gtest.h>

#include <tests/support/Meshes.h>

#include <cmath>
#include <numbers>

namespace
{

using namespace demsa;

/// A slide along x carries an arm that turns about z, 100 beside the origin. A cube with sides of 1 hangs 50 from
/// there, and a post stands on the ground where the arm can take the cube.
struct Machine
{
    // The hand's offset of 150 counts from the slide, not from the turning point at 100, so the
    // arm is 50 long: at way 0 and 90 degrees the cube is at (100, 50, 0), just where the post
    // stands.
    Machine()
    {
        engine->SetRootNode(factory.CreateRootNode());
        slide.SetAxis({1, 0, 0});
        arm.SetRotationPoint({100, 0, 0});
        hand.SetLocalMatrix(Matrix::CreateTranslation(Point{150, 0, 0}));
        cube.SetName(u"cube");
        cube.SetMeshes({shape});
        post.SetName(u"post");
        post.SetMeshes({shape});
        cube.SetParentNode(hand);
        hand.SetParentNode(arm);
        arm.SetParentNode(slide);
        slide.SetParentNode(engine->GetRootNode());
        post.SetParentNode(engine->GetRootNode());
        post.StandAt(Matrix::CreateTranslation(Point{100, 50, 0}));
        engine->AddCollisionPair(cube.GetId(), post.GetId());
    }

    vxCollisionReport Move(float way, float angle)
    {
        // The value for id 99, which is taken from no node here, must not disturb the others.
        return engine->MoveAxes(
            std::array<vxEngine::AxisValue, 3>{{{slide.GetId(), way}, {arm.GetId(), angle}, {99, 1}}});
    }

    // The order of the members matters: factory refers into the engine and the nodes come from the
    // factory, so both have to be there first.
    misc::vxAutoPointer<vxEngine> engine = CreateEngine({.collisionTolerance = 0.01F});
    vxNodeFactory& factory = engine->GetNodeFactory();
    Mesh shape = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>());
    vxAxisNode slide = factory.CreateTranslationAxisNode();
    vxRotationAxisNode arm = factory.CreateRotationAxisNode();
    vxTransformationNode hand = factory.CreateTransformationNode();
    vxMachineGeometryNode cube = factory.CreateMachineGeometryNode();
    vxMachineGeometryNode post = factory.CreateMachineGeometryNode();
};

TEST(SimulationEngine, PosesPartsAndFindsWhatTouches)
{
    Machine machine;
    const vxCollisionRecord contact{.firstNode = machine.cube.GetId(), .secondNode = machine.post.GetId()};
    vxCollisionRecord nearMiss = contact;
    // A near miss carries the safety distance as its threshold. At way 3 the middles of the cubes
    // are 3 apart, which leaves a gap of 2, and the expected value is 2 - 3 = -1.
    nearMiss.isCollision = false;
    nearMiss.value = -1;
    nearMiss.threshold = 3;
    const struct
    {
        float way;
        float angle;
        Point expected;
        double safetyDistance;
        vxCollisionReport report;
    } cases[] = {{0, 0, {150, 0, 0}, 0, {}},
                 {0.5F, 90, {100.5F, 50, 0}, 0, {contact}},
                 {3, 90, {103, 50, 0}, 0, {}},
                 {3, 90, {103, 50, 0}, 3, {nearMiss}},
                 {-30, 180, {20, 0, 0}, 3, {}}};
    // Move sets both axes afresh, so no case depends on the pose before it. The last one gives x =
    // 100 - 30 - 50 = 20, far from the post.
    for (const auto& [way, angle, expected, safetyDistance, report] : cases)
    {
        SCOPED_TRACE(std::to_string(way) + " " + std::to_string(angle));
        vxSimulationOptions options = machine.engine->GetSimulationOptions();
        options.SetSafetyDistance(safetyDistance);
        machine.engine->SetSimulationOptions(options);
        EXPECT_EQ(machine.Move(way, angle), report);
        EXPECT_LT(GetLength(machine.cube.GetGlobalMatrix().GetTranslation() - expected), 1e-4F);
    }
}

/// A job in other units turns the machine to these, and nothing touches for that.
TEST(SimulationEngine, TakesToolsInTheUnitsThatTheMachineHasNow)
{
    Machine machine;
    vxToolNode tool = machine.factory.CreateToolNode();
    tool.SetParentNode(machine.engine->GetRootNode());
    machine.engine->AddCollisionPair(tool.GetId(), machine.post.GetId());
    for (const auto units : {measures::vxUnitsFactory::Metric, measures::vxUnitsFactory::Inch})
    {
        const auto mill = misc::MakeAutoPointer<cadcam::vxEndMill>(); // 10 mm wide
        mill->SetUnits(units);
        tool.SetTool({.tool = mill, .meshTolerance = 0.01F});
        machine.shape->SetUnits(units);
        machine.post.SetMeshes({machine.shape});
        // In inches 20 mm become 0.787 and 4 mm become 0.157, while the radius of the mill is
        // 0.197. Were its 10 mm taken for 10 inches, the far post would touch as well.
        const auto millimetre = static_cast<float>(measures::GetScaleFactor(measures::vxUnitsFactory::Metric, units));
        for (const float distance : {20.0F, 4.0F})
        {
            machine.post.StandAt(Matrix::CreateTranslation(Point{distance * millimetre, 0, 2 * millimetre}));
            EXPECT_EQ(machine.engine->CheckCollisions().size(), distance < 5 ? 1 : 0) << distance << " " << units;
        }
    }
}

/// Whatever becomes of the tree, pairs with parts that there aren't are left out.
TEST(SimulationEngine, ChecksThePartsThatThereAre)
{
    Machine machine;
    vxEngine& engine = *machine.engine;
    EXPECT_EQ(machine.Move(0.5F, 90).size(), 1);
    // During an edit no contact is expected; it is back once the edit has been committed and
    // ended, in this order.
    engine.BeginTreeEdit();
    EXPECT_EQ(engine.CheckCollisions().size(), 0);
    engine.CommitTreeEdit();
    engine.EndTreeEdit();
    EXPECT_EQ(engine.CheckCollisions().size(), 1);

    // A node without meshes can't touch anything, and one with two meshes still gives a single
    // record, for contacts count by pairs of nodes.
    machine.post.SetMeshes({});
    EXPECT_EQ(engine.CheckCollisions().size(), 0);
    machine.post.SetMeshes({machine.shape, machine.shape});
    EXPECT_EQ(engine.CheckCollisions().size(), 1);

    // Removing the arm takes the hand and the cube with it. The cube's handle turns invalid but
    // still answers, with a default matrix, while the post, which hangs on the root, stays.
    machine.arm.RemoveNode();
    EXPECT_EQ(engine.CheckCollisions().size(), 0);
    EXPECT_FALSE(machine.cube.IsValidHandle());
    EXPECT_EQ(machine.cube.GetGlobalMatrix(), Matrix());
    EXPECT_FALSE(engine.FindNodeByName(u"cube").IsValidHandle());
    EXPECT_EQ(engine.FindNodeByName(u"post"), machine.post);
    EXPECT_EQ(engine.FindNodeById(machine.post.GetId()), machine.post);

    engine.Clear();
    EXPECT_FALSE(engine.GetRootNode().IsValidHandle());
    EXPECT_FALSE(machine.post.IsAttachedToSimulator());
}

TEST(SimulationEngine, CastsHandlesToWhatTheyMean)
{
    vxNodeFactory factory;
    // Tries to make a handle of each listed type from the node and collects the names that work,
    // in the order of the attempts. A cast that fails must throw with a message that names the
    // node and the type.
    const auto casts = [](const vxMachineItemNode& node)
    {
        std::string accepting;
        const auto attempt = [&]<class To>(const char* name, std::type_identity<To>)
        {
            try
            {
                EXPECT_EQ(To(node), node);
                accepting += std::string(name) + " ";
            }
            catch (const misc::vxException& error)
            {
                EXPECT_EQ(error.GetMessage().ToAscii(),
                          "Cannot cast node " + node.ToString().ToAscii() + " to " + name + "Node");
            }
        };
        attempt("Geometry", std::type_identity<vxGeometryNode>());
        attempt("MachineGeometry", std::type_identity<vxMachineGeometryNode>());
        attempt("WireGuide", std::type_identity<vxWireGuideNode>());
        attempt("Tool", std::type_identity<vxToolNode>());
        attempt("WireTool", std::type_identity<vxWireToolNode>());
        attempt("Stock", std::type_identity<vxStockNode>());
        attempt("Axis", std::type_identity<vxAxisNode>());
        attempt("RotationAxis", std::type_identity<vxRotationAxisNode>());
        attempt("TranslationAxis", std::type_identity<vxTranslationAxisNode>());
        attempt("Transformation", std::type_identity<vxTransformationNode>());
        return accepting;
    };
    EXPECT_EQ(casts(factory.CreateMachineGeometryNode()), "Geometry MachineGeometry ");
    EXPECT_EQ(casts(factory.CreateWireGuideNode()), "Geometry MachineGeometry WireGuide ");
    EXPECT_EQ(casts(factory.CreateToolNode()), "Geometry Tool ");
    EXPECT_EQ(casts(factory.CreateWireToolNode()), "Geometry Tool WireTool ");
    EXPECT_EQ(casts(factory.CreateStockNode()), "Geometry Stock ");
    EXPECT_EQ(casts(factory.CreateRotationAxisNode()), "Axis RotationAxis ");
    EXPECT_EQ(casts(factory.CreateTranslationAxisNode()), "Axis TranslationAxis ");
    EXPECT_EQ(casts(factory.CreateTransformationNode()), "Transformation ");
    EXPECT_EQ(casts(factory.CreateRootNode()), "");
    // An empty handle goes with every type in the list, so a cast that works doesn't prove that
    // there is a node behind it.
    EXPECT_EQ(casts({}),
              "Geometry MachineGeometry WireGuide Tool WireTool Stock Axis RotationAxis TranslationAxis "
              "Transformation ");
}

/// A block on a table that turns about its middle, and a mill on a slide that goes along x.
struct Mill
{
    // The block reaches from -50 to 50 in x and y and from 0 to 20 in z, so a tool tip at z = 15
    // cuts 5 deep.
    Mill()
    {
        engine->SetRootNode(factory.CreateRootNode());
        table.SetParentNode(engine->GetRootNode());
        stock.SetStockMesh(tests::Block({100, 100, 20}, {-50, -50, 0}));
        stock.SetParentNode(table);
        slide.SetAxis({1, 0, 0});
        slide.SetParentNode(engine->GetRootNode());
        tool.SetTool({.tool = misc::MakeAutoPointer<cadcam::vxEndMill>(), .meshTolerance = 0.01F});
        tool.SetParentNode(slide);
        engine->AddCollisionPair(stock.GetId(), tool.GetId());
    }

    // Puts the slide back to 0 and stands the tool at x, so a later Move counts its x from there:
    // Place(-100, 15) and Move(200, 0) end at 100.
    void Place(float x, float z, float angle = 0)
    {
        engine->SetAxesValues(std::array<vxEngine::AxisValue, 2>{{{slide.GetId(), 0}, {table.GetId(), angle}}});
        tool.StandAt(Matrix::CreateTranslation(Point{x, 0, z}));
    }
    vxCollisionReport Move(float x, float angle)
    {
        return engine->MoveAxes(std::array<vxEngine::AxisValue, 2>{{{slide.GetId(), x}, {table.GetId(), angle}}});
    }
    void Enable(bool isCutting)
    {
        vxSimulationOptions options = engine->GetSimulationOptions();
        options.SetCuttingEnabled(isCutting);
        engine->SetSimulationOptions(options);
    }
    // Sums the signed volumes of the tetrahedra between the origin and the triangles, where parts
    // outside the body cancel out. This needs a closed mesh whose triangles face outwards.
    [[nodiscard]] double GetVolume() const
    {
        const Mesh mesh = stock.GetStockMesh();
        double volume = 0;
        for (const auto& triangle : mesh->GetTriangles())
        {
            const auto at = [&](std::size_t corner) { return mesh->GetPoints()[triangle.points[corner]]; };
            volume += Dot(at(0), Cross(at(1), at(2))) / 6;
        }
        return volume;
    }

    misc::vxAutoPointer<vxEngine> engine = CreateEngine({.collisionTolerance = 0.01F, .isCuttingEnabled = true});
    vxNodeFactory& factory = engine->GetNodeFactory();
    vxRotationAxisNode table = factory.CreateRotationAxisNode();
    vxAxisNode slide = factory.CreateTranslationAxisNode();
    vxStockNode stock = factory.CreateStockNode();
    vxToolNode tool = factory.CreateToolNode();
};

TEST(SimulationEngine, CutsStocksOnTheWayOfTools)
{
    constexpr double Whole = 100 * 100 * 20;
    constexpr double Depth = 5;
    const double width = cadcam::vxEndMill().GetBoundingBox(cadcam::ToolParts::CuttingPart).GetSizeX();
    Mill mill;
    mill.Place(-100, 15);
    mill.Enable(false);
    mill.Move(200, 0);
    EXPECT_NEAR(mill.GetVolume(), Whole, 1);

    mill.Enable(true);
    mill.Place(-100, 15);
    mill.Place(100, 15); // a jump
    EXPECT_NEAR(mill.GetVolume(), Whole, 1);

    // The way starts and ends outside the block, so the groove runs through its whole 100: with a
    // width of 10 that is 100 * 10 * 5 = 5000 out of 200000.
    mill.Place(-100, 15);
    EXPECT_EQ(mill.Move(200, 0), vxCollisionReport());
    EXPECT_NEAR(mill.GetVolume(), Whole - 100 * width * Depth, 0.01 * 100 * width * Depth);

    mill.stock.ResetToInitialStock();
    EXPECT_NEAR(mill.GetVolume(), Whole, 1);

    mill.Place(30, 15); // the table takes the stock round the tool
    mill.Move(0, 360);
    // The mill stands at 30 with a radius of 5, so the ring goes from 25 to 35: pi * (1225 - 625)
    // * 5, about 9425. It stays inside the block, whose sides are 50 from the middle.
    const double ring = std::numbers::pi * ((30 + width / 2) * (30 + width / 2) - (30 - width / 2) * (30 - width / 2));
    EXPECT_NEAR(mill.GetVolume(), Whole - ring * Depth, 0.02 * ring * Depth);

    mill.stock.ResetToInitialStock();
    // Sunk by the length of shaft and arbor, the tool has its holder at the height of the block.
    mill.Place(-100, -static_cast<float>(cadcam::vxEndMill().GetShaftAndArborLength())); // the holder has to cut
    const vxCollisionReport report = mill.Move(200, 0);
    ASSERT_EQ(report.size(), 1);
    // The tool comes first in the record, though AddCollisionPair got the stock first.
    EXPECT_EQ(report.front().firstNode, mill.tool.GetId());
    EXPECT_EQ(report.front().secondNode, mill.stock.GetId());
    EXPECT_NE(report.front().firstParts & cadcam::ToolParts::Holder, 0);
}

/// What an insert cuts is round, for the stock turns. A disc of 10, led by its centre, leaves a groove.
TEST(SimulationEngine, TurnsStocksForInserts)
{
    Mill mill;
    mill.tool.SetTool({.tool = misc::MakeAutoPointer<cadcam::vxRoundTurningTool>(measures::vxUnitsFactory::Metric)});
    Matrix place = cadcam::RotationMatrixBetweenVectors<float>({0, 0, 1}, {1, 0, 0});
    // The insert starts at 80, beyond the block's corners at 70.7, and Move brings its centre to
    // 30. The table's angle stays 0, yet a full ring is expected to be gone.
    place.SetTranslation(Point{80, 0, 10});
    mill.tool.StandAt(place);
    mill.Move(-50, 0);
    const double pi = std::numbers::pi;
    // The inner half of the disc has an area of 39.27 and its centroid 2.12 from the centre, so it
    // goes round at 27.88 and takes about 6879. Beyond 30 a band 10 high is lost out to the sides
    // of the block, about 71726.
    const double bottom = 4 * pi * (30 * pi * 25 / 4 - 125.0 / 3); // from a radius of 25 to one of 30
    const double groove = bottom + 10 * (100 * 100 - pi * 30 * 30);
    EXPECT_NEAR(100 * 100 * 20 - mill.GetVolume(), groove, 0.01 * groove);
}

TEST(SimulationEngine, StretchesWiresFromGuideToGuide)
{
    const misc::vxAutoPointer<vxEngine> engine = CreateEngine({});
    vxNodeFactory& factory = engine->GetNodeFactory();
    engine->SetRootNode(factory.CreateRootNode());
    const vxWireGuideNode lower = factory.CreateWireGuideNode();
    const vxAxisNode slide = factory.CreateTranslationAxisNode();
    const vxWireGuideNode upper = factory.CreateWireGuideNode();
    const vxWireToolNode wire = factory.CreateWireToolNode();
    slide.SetAxis({1, 0, 0});
    lower.SetParentNode(engine->GetRootNode());
    slide.SetParentNode(engine->GetRootNode());
    upper.SetParentNode(slide);
    upper.StandAt(Matrix::CreateTranslation(Point{0, 0, 100}));
    wire.SetParentNode(lower);
    lower.SetPartner(upper);
    // The slide moves after the guides have been paired, so the wire has to follow. From (0, 0, 0)
    // to (100, 0, 100) its z axis leans by 45 degrees.
    engine->SetAxesValues(std::array<vxEngine::AxisValue, 1>{{{slide.GetId(), 100}}});
    Point direction{0, 0, 1};
    direction.Transform(wire.GetGlobalMatrix(), true);
    EXPECT_LT(GetLength(direction - Point{std::sqrt(0.5F), 0, std::sqrt(0.5F)}), 1e-5F);
}

} // namespace
