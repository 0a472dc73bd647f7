/*
 * Checks that a processor keeps an engine's node tree in step with the kinematic objects: which
 * objects get nodes, how tools, colours and wire guides are carried over, and how contacts and
 * limits come back. Machine bundles an engine with the processor that writes to it; tests add
 * objects through the processor and read the result from the engine by node name. Tool and colour
 * changes made after an object was added are brought over with Synchronize, so the tests call that
 * before they look.
 */
#include <rovan/engine/vxDemsaMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/model/mkdWireEDMHead.h>
#include <rovan/machine/model/mkdWorkPiece.h>

#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/special/vxGenericTool.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <gtest/gtest.h>

#include <tests/support/Meshes.h>

namespace
{

using namespace rovan;
using demsa::NodeType;

constexpr auto Metric = measures::vxUnitsFactory::Metric;

mkdPolygonalGeometry::Mesh MakeMesh()
{
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>());
}

/// A processor with an engine of its own.
struct Machine
{
    explicit Machine(bool isEngineOnly = false) : processor(*engine, isEngineOnly) {}

    // Passes the name, the kind's own arguments and the metric units to the constructor, in that
    // order. A null parent puts the object directly below the engine's root.
    template <class Kind, class... Arguments>
    misc::vxAutoPointer<Kind> Add(const vxMachineKinematicsProcessor::Object& parent, const char16_t* name,
                                  Arguments&&... arguments)
    {
        const auto object = misc::MakeAutoPointer<Kind>(name, std::forward<Arguments>(arguments)..., Metric);
        processor.AddObject(object, parent);
        return object;
    }
    [[nodiscard]] demsa::vxMachineItemNode Find(const char16_t* name) const { return engine->FindNodeByName(name); }

    // Has to stand before processor: members are initialised in the order of declaration, and the
    // processor's constructor is handed *engine. On destruction the processor goes first, while
    // the engine is still there.
    misc::vxAutoPointer<demsa::vxEngine> engine = demsa::CreateEngine({.collisionTolerance = 0.01F});
    vxDemsaMachineKinematicsProcessor processor;
};

// An empty string means that nothing was thrown, so a test that expects just some error compares
// with "". Exceptions of other types pass through and fail the test.
std::string GetError(const std::function<void()>& work)
{
    try
    {
        work();
        return {};
    }
    catch (const misc::vxException& error)
    {
        return error.GetMessage().ToAscii();
    }
}

TEST(EngineMirror, HasNodesOfWhatTheEngineNeeds)
{
    Machine machine;
    const auto axis = machine.Add<mkdRotationalAxis>(nullptr, u"C", mkdAxis::Point{0, 0, 1}, mkdAxis::Point{10, 0, 0});
    const auto fixture = machine.Add<mkdFixture>(axis, u"vice", MakeMesh(), u"");
    machine.Add<mkdCoordinateTransform>(fixture, u"place");
    machine.Add<mkdWorkPiece>(axis, u"part", MakeMesh(), u"");
    machine.Add<mkdStockGeometry>(axis, u"stock", MakeMesh(), u"");
    machine.Add<mkdStockGeometry>(axis, u"none", nullptr, u"");
    const auto write = [&]
    {
        std::string text;
        machine.engine->GetRootNode().GetPImpl()->Visit(
            [&](const demsa::Node& node)
            {
                // The root has no parent and is left out. An object directly below it starts with
                // ">", as the root's name is empty: ">C:0" is C, of type 0, under the root.
                if (node.parent != nullptr)
                    text += node.parent->name.ToAscii() + ">" + node.name.ToAscii() + ":" +
                            std::to_string(static_cast<int>(node.type)) + " ";
            });
        return text;
    };
    // The vice has no node of its own, so place hangs from C, the nearest ancestor that has one.
    // With cutting disabled, as at the start, the engine holds the part and leaves out the stock;
    // enabling cutting swaps the two. The stock without a mesh gets no node either way.
    EXPECT_EQ(write(), ">C:0 C>place:6 C>part:3 ");
    machine.processor.GetKinematicTreeAdapter().SetCuttingDisabled(false);
    EXPECT_EQ(write(), ">C:0 C>place:6 C>stock:4 ");

    // A refused object changes nothing.
    EXPECT_NE(GetError([&] { machine.Add<mkdCoordinateTransform>(nullptr, u"place"); }), "");
    // The name place is already in use, and the failed attempt must leave no second node behind.
    EXPECT_EQ(write(), ">C:0 C>place:6 C>stock:4 ");

    // Removing the vice takes its child place along, although the engine had place below C.
    machine.processor.RemoveObject(u"vice");
    EXPECT_EQ(write(), ">C:0 C>stock:4 ");
    machine.processor.Clear();
    EXPECT_FALSE(machine.engine->GetRootNode().IsValidHandle());
}

/// Whichever guide comes first, and also for a part that is no head itself.
TEST(EngineMirror, PairsTheGuidesOfWires)
{
    for (const bool comesFirst : {true, false})
    {
        Machine machine;
        const auto addPart = [&] { machine.Add<mkdPolygonalGeometry>(nullptr, u"upper", MakeMesh(), u""); };
        if (comesFirst)
            addPart();
        machine.Add<mkdWireEDMHead>(nullptr, u"lower", MakeMesh(), u"", u"upper");
        if (!comesFirst)
            addPart();
        for (const auto& [name, other] : {std::pair(u"lower", u"upper"), std::pair(u"upper", u"lower")})
        {
            const demsa::vxMachineItemNode node = machine.Find(name);
            ASSERT_EQ(node.GetNodeType(), NodeType::WireGuide);
            EXPECT_EQ(node.GetPImpl()->partner.lock(), machine.Find(other).GetPImpl());
        }
        EXPECT_EQ(vxDemsaKinematicTreeAdapter::FindWireGuideNode(machine.engine->GetRootNode()).GetNodeType(),
                  NodeType::WireGuide);
    }
}

TEST(EngineMirror, FollowsToolsThatAreChanged)
{
    Machine machine;
    const auto transform = machine.Add<mkdCoordinateTransform>(nullptr, u"spindle");
    machine.Add<mkdWireEDMHead>(transform, u"head", MakeMesh(), u"", u"");
    const auto holder = misc::MakeAutoPointer<mkdHeldTool>(
        u"tool", misc::MakeAutoPointer<cadcam::vxEndMill>(), 0.1, u"", mkdHeldTool::Appearances(), Metric, true);
    machine.processor.AddObject(holder, transform);
    const auto getType = [&]
    {
        // SetTool and Exclude change the holder. The node is looked up by name after
        // synchronising, because its type may be another one by then.
        machine.processor.GetKinematicTreeAdapter().Synchronize();
        return machine.Find(u"tool").GetNodeType();
    };
    const auto hasTool = [&] { return demsa::vxToolNode(machine.Find(u"tool")).GetTool().has_value(); };
    EXPECT_EQ(getType(), NodeType::Tool);
    EXPECT_TRUE(hasTool());

    const auto inInches = misc::MakeAutoPointer<cadcam::vxEndMill>(); // 10 mm wide
    inInches->SetUnits(measures::vxUnitsFactory::Inch);
    holder->SetTool(inInches, 0.1, {}, false);
    EXPECT_EQ(getType(), NodeType::Tool);
    // The cutter's units are inches now, yet the tool in the engine must still measure 10, its
    // width in millimetres.
    EXPECT_NEAR(demsa::vxToolNode(machine.Find(u"tool"))
                    .GetTool()
                    ->tool->GetBoundingBox(cadcam::ToolParts::CuttingPart)
                    .GetSizeX(),
                10,
                1e-6);

    holder->SetTool(misc::MakeAutoPointer<cadcam::vxWireTool>(0.25, 100, Metric, true), 0.1, {}, false);
    EXPECT_EQ(getType(), NodeType::WireTool);
    // A wire is hung below the wire head instead of the spindle that the holder was added to.
    EXPECT_EQ(machine.Find(u"tool").GetParentNode().GetName(), u"head");
    holder->Exclude();
    // An excluded tool keeps a node of the plain type, with no tool in it.
    EXPECT_EQ(getType(), NodeType::Tool);
    EXPECT_FALSE(hasTool());
}

TEST(EngineMirror, FollowsColours)
{
    Machine machine;
    const auto part = machine.Add<mkdPolygonalGeometry>(nullptr, u"part", MakeMesh(), u"");
    mmedia::vxAppearance look;
    look.SetColor({1, 0, 0});
    part->SetAppearance(look);
    machine.processor.GetKinematicTreeAdapter().Synchronize();
    EXPECT_EQ(demsa::vxGeometryNode(machine.Find(u"part")).GetDisplayInfo().color, (std::array{1.0F, 0.0F, 0.0F}));
}

TEST(EngineMirror, KnowsWhichToolsTurn)
{
    using cadcam::PlacedToolPart;
    using Usage = demsa::vxSimulationTool::Usage;
    const cadcam::vxNonCuttingPartDefinition shaft(10, 50, Metric);
    const cadcam::vxCuttingPartDefinition edge(10, 20, Metric);
    const cadcam::vxCuttingPartDefinition insert(cadcam::vxMeshSolidDefinition(tests::Cube<double>()));
    const auto get = [](std::vector<PlacedToolPart> parts)
    { return GetToolUsage(cadcam::vxGenericTool(std::move(parts), Metric)); };
    // The cutting part decides: an edge given by its dimensions makes the tool rotate, while a
    // mesh insert makes it stand, even next to the same shaft. With a shaft and no cutting part
    // the tool counts as standing too.
    EXPECT_EQ(GetToolUsage(cadcam::vxEndMill()), Usage::Rotating);
    EXPECT_EQ(get({{edge, {}}, {shaft, {}}}), Usage::Rotating);
    EXPECT_EQ(get({{insert, {}}, {shaft, {}}}), Usage::Standing);
    EXPECT_EQ(get({{shaft, {}}}), Usage::Standing);
}

/// Hears events as the collision checker sends them.
class Listener final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        Write(event, "touches");
    }
    void OnProximityEvent(const vxRovProximityEvent& event) override
    {
        Write(event, "is within " + std::to_string(static_cast<int>(event.GetThreshold())) + " of");
    }

    std::string text;

private:
    void Write(const vxRovObjectInterferenceEvent& event, const std::string& verb)
    {
        text += event.GetFirstObjectCollidingComponentId().ToAscii() + " " + verb + " " +
                event.GetSecondObjectCollidingComponentId().ToAscii() + "; ";
    }
};

TEST(EngineMirror, TellsOfContactsAsTheCollisionCheckerDoes)
{
    Machine machine;
    machine.Add<mkdPolygonalGeometry>(nullptr, u"tool", MakeMesh(), u"");
    machine.Add<mkdPolygonalGeometry>(nullptr, u"table", MakeMesh(), u"");
    const std::int32_t tool = machine.Find(u"tool").GetId();
    const std::int32_t table = machine.Find(u"table").GetId();
    const struct
    {
        // Fields left out of a record keep their defaults, which describe a contact between whole
        // components. Parts 15 gives the bare name as well, whereas 6 adds "Shaft Part" and 8 adds
        // "Holder Part" to the side it stands on. A record with isCollision false arrives as a
        // proximity event with its threshold.
        demsa::vxCollisionRecord record;
        const char* expected;
    } cases[] = {{{.firstNode = tool, .secondNode = table}, "tool touches table; "},
                 {{.firstNode = tool, .secondNode = table, .firstParts = 15}, "tool touches table; "},
                 {{.firstNode = tool, .secondNode = table, .firstParts = 6}, "tool Shaft Part touches table; "},
                 {{.firstNode = table, .secondNode = tool, .secondParts = 8}, "table touches tool Holder Part; "},
                 {{.firstNode = tool, .secondNode = table, .isCollision = false, .threshold = 2},
                  "tool is within 2 of table; "}};
    for (const auto& [record, expected] : cases)
    {
        Listener listener;
        machine.processor.TellOfCollisions({record}); // nobody hears
        machine.processor.SetCollisionHandler(&listener);
        machine.processor.TellOfCollisions({record});
        // The listener dies at the end of the loop body, so the processor must let go of its
        // address first.
        machine.processor.SetCollisionHandler(nullptr);
        EXPECT_EQ(listener.text, expected);
    }
}

TEST(EngineMirror, AsksForObjectsByTheirNodes)
{
    Machine machine;
    const auto part = machine.Add<mkdPolygonalGeometry>(nullptr, u"part", MakeMesh(), u"");
    const vxDemsaKinematicTreeAdapter& adapter = machine.processor.GetKinematicTreeAdapter();
    const demsa::vxMachineItemNode node = machine.Find(u"part");
    EXPECT_EQ(&adapter.FindKinematicObject(node), part.Get());
    node.SetName(u"other");
    EXPECT_EQ(GetError([&] { static_cast<void>(adapter.FindKinematicObject(node)); }),
              "Node mismatch: other (Demsa) vs. part rovan");
    EXPECT_EQ(GetError([&] { static_cast<void>(adapter.FindKinematicObject({})); }),
              "Could not find kinematic node for invalid handle. ID=-1");
    // The root has a node but no kinematic object. Its ID is read at run time and put into the
    // expected message.
    const std::string id = std::to_string(machine.engine->GetRootNode().GetId());
    EXPECT_EQ(GetError([&] { static_cast<void>(adapter.FindKinematicObject(machine.engine->GetRootNode())); }),
              "Could not find kinematic node for \"\" (ID=" + id + ",Type=Root)");
}

/// Somebody who hears of a limit draws the axis back at once.
TEST(EngineMirror, StaysWhereALimitHasTakenTheMachine)
{
    struct Retreat final : vxMachineKinematicsProcessorPlugin
    {
        explicit Retreat(vxMachineKinematicsProcessor& moved) : processor(moved) {}
        void OnAxisLimitViolation(vxAxisLimitViolation, const misc::vxstring& axisName, double) override
        {
            // Moves the axis again while the outer UpdateAxesValues is still at work. The value 5
            // lies below the maximum of 10, so this inner call meets no limit and does not come
            // back here.
            processor.UpdateAxesValues(std::array{axisName}, std::array{5.0F}, true);
        }
        void OnObjectAdded(mkdKinematicObject*, mkdKinematicObject*) override {}
        void OnObjectRemoved(mkdKinematicObject*) override {}
        vxMachineKinematicsProcessor& processor;
    };
    Machine machine;
    const auto axis = machine.Add<mkdTranslationalAxis>(nullptr, u"X", mkdAxis::Point{1, 0, 0});
    axis->SetMaxValue(10);
    Retreat retreat(machine.processor);
    machine.processor.AddPlugin(misc::Borrow<vxMachineKinematicsProcessorPlugin>(&retreat));
    machine.processor.UpdateAxesValues(std::array{misc::vxstring(u"X")}, std::array{20.0F}, false);
    // The outer call asked for 20, but must not write that over the 5 set from within, neither in
    // the object nor in the engine.
    EXPECT_EQ(axis->GetValue(), 5);
    EXPECT_EQ(demsa::vxAxisNode(machine.Find(u"X")).GetValue(), 5);
}

/// Such a processor moves nothing but the engine in a step.
TEST(EngineMirror, CanMoveTheEngineOnly)
{
    Machine machine(true);
    const auto axis = machine.Add<mkdTranslationalAxis>(nullptr, u"X", mkdAxis::Point{1, 0, 0});
    machine.Add<mkdCoordinateTransform>(axis, u"table");
    machine.Add<mkdFixture>(axis, u"vice", MakeMesh(), u"");
    const std::array<misc::vxstring, 1> names{u"X"};
    machine.processor.UpdateAxesValues(names, std::array{0.1F}, true);
    EXPECT_EQ(axis->GetValue(), 0);
    // The axis object stays at 0 while the processor answers with the engine's value. That came in
    // as a float, so the expected number is 0.1F widened to double and not 0.1.
    EXPECT_EQ(machine.processor.GetAxisValue(u"X"), static_cast<double>(0.1F));
    EXPECT_EQ(machine.processor.GetObjectTransform(u"table").GetTranslation().x, 0.1F);
    // The vice has no node in the engine, so a step leaves its transform where it was.
    EXPECT_EQ(machine.processor.GetObjectTransform(u"vice").GetTranslation().x, 0);
    // The order of the names counts: X before table gives -0.1, where the table itself stands at
    // +0.1.
    EXPECT_EQ(machine.processor.GetEngineRelativeTransform(u"X", u"table").GetTranslation().x, -0.1F);

    const std::string start = "rovan::vxDemsaMachineKinematicsProcessor::";
    EXPECT_EQ(GetError([&] { machine.processor.ApplyAllAxesValues(names, std::array{1.0F}, true); }),
              start + "EnsureNotCalledIfDemsaOnly: " + start + "ApplyAllAxesValues should not be called");
    EXPECT_EQ(GetError([&] { static_cast<void>(machine.processor.GetWireEDMToolIDForGivenHead(u"X")); }),
              start + "EnsureNotCalledIfDemsaOnly: " + start + "GetWireEDMToolIDForGivenHead should not be called");

    // Unlike a step, setting an axis value moves the objects as well.
    machine.processor.SetAxisValue(u"X", 5, true);
    EXPECT_EQ(axis->GetValue(), 5);
    EXPECT_EQ(machine.processor.GetObjectTransform(u"table").GetTranslation().x, 5);
}

} // namespace
