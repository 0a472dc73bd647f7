/*
 * Checks that the components mounted for an operation come onto the machine and leave it again,
 * whichever way the simulation takes. The fixture adds components to a mill and saves it; each
 * test then loads a programme with one operation for each list of mountings and moves about in it.
 * Results are read from the machine's tree, from the notifications the listener has collected, or
 * from Describe(), whose text lets whole states be compared. Taking the notifications empties the
 * listener, so tests do that first where they want to see only what follows.
 */
#include <rovan/machine/model/mkdHeldTool.h>

#include <misc/messages/codes.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <random>

namespace
{

using namespace tests;
using misc::vxstring;
using Mounting = vxRovanOperationDefines::Mounting;
using Mountings = vxRovanCADCAMInputOperation::Mountings;
using Operations = vxRovanOperationsProgramme::Operations;

const SampleJob& job = sampleJobs[0];

// The diameter goes into the holder and the arbor too. A tolerance of 0 makes a tool with which an
// operation can't be set, which GetsOverFaults uses.
vxRovanCADCAMInputOperation::Tools NewTools(double diameter, double tolerance = 0.1)
{
    const auto mill = misc::MakeAutoPointer<cadcam::vxEndMill>(
        cadcam::MillBody{.diameter = diameter,
                         .fluteLength = 20,
                         .shoulderLength = 20,
                         .holder = cadcam::vxHolderDefinition(diameter, 10, Metric),
                         .arbor = cadcam::vxArborDefinition(diameter, 10, Metric),
                         .units = Metric});
    return {cadcam::vxEnrichedTool(mill, u"tool", 1, tolerance)};
}

/// A mill with things to be mounted on its table. The vice and all else in samples/machines/mill3 belong to it.
struct EquippedMill : testing::Test
{
    // All components have to be added before Save(), which makes them known to the simulation. The
    // listener is emptied last, so that a test doesn't find the notifications of this preparation.
    EquippedMill()
    {
        AddObjects(GetMachine(), "part:plate adapter:nest", u"pallet");
        AddObjects(GetMachine(), "fixture:claw", u"clamp");
        AddObjects(GetMachine(), "turn:B ( part:arm transform:flange ( tool:second ) )", u"arm");
        AddObjects(GetMachine(), "part:free part:saddle", u"twin"); // the machine has a saddle
        Save();
        simulation.listener.Take();
    }

    /// From then on the simulation knows all parts.
    void Save()
    {
        simulation.shell.SaveMachineDefinition(
            misc::vxFileName((folder.Path() / "mill.xml").string(), false).GetFullPath());
    }

    [[nodiscard]] rovan::vxRovanMachDef& GetMachine()
    {
        return *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    }

    /// One operation for each list. Tools differ from one to the next.
    static Operations MakeOperations(const std::vector<Mountings>& mountings)
    {
        Operations operations;
        for (const Mountings& each : mountings)
        {
            SampleJob single = job;
            // The size is still the index of the operation to be made, so the first two operations
            // of the job take turns: 0, 1, 0, 1.
            single.operations = {job.operations[operations.size() % 2]};
            // Without the qualifier, the name would mean this member function, which hides the one
            // of the namespace.
            operations.push_back(tests::MakeOperations(single).front());
            // From here on the size includes the new operation, so the numbers are 10, 20, 30 and
            // so on.
            operations.back().SetNumber(static_cast<std::int32_t>(operations.size()) * 10);
            operations.back().SetMountings(each);
            // The division is one of whole numbers: six operations get the diameters 5, 6, 6, 7, 7
            // and 8.
            operations.back().SetTools(NewTools(5.0 + static_cast<double>(operations.size() / 2)));
        }
        return operations;
    }

    // Takes the position in the programme from 0, not the operation's number: index 1 is the
    // operation with number 20.
    void GoTo(std::size_t index)
    {
        simulation.shell.SetCurrentOperationFromIterator({*simulation.shell.GetProgramme(), index});
    }

    [[nodiscard]] opCollection::MovePlace Find(std::uint32_t nciNr)
    {
        return simulation.shell.GetProgramme()->GetMoveByNciNumber(nciNr);
    }

    /// All that stands on the machine, where, and in which shape.
    [[nodiscard]] std::string Describe()
    {
        // Numbers are written with the stream's usual six digits, which hides most differences
        // that come from rounding alone.
        std::ostringstream text;
        for (const auto& [object, parent] : simulation.shell.GetKinematicsProcessor().GetObjectsTopDown())
        {
            text << NameOf(parent).ToAscii() << "/" << object->GetName().ToAscii();
            // The processor can pose objects that are not in the machine's tree. The mark makes
            // such a difference show up when two states are compared.
            if (!GetMachine().ContainsObjectInTree(object->GetName(), {}))
                text << " (only posed)";
            // These are the first three rows of the matrix. The last one is 0, 0, 0, 1 for any
            // placement and would tell nothing.
            for (std::size_t element = 0; element < 12; ++element)
                text << " " << object->GetTransform()[element];
            const auto* const part = dynamic_cast<const rovan::mkdPolygonalGeometry*>(object.Get());
            // A part may have no mesh or an empty one, and then its line ends with the transform.
            // Otherwise the upper end along x is enough to tell shapes of different extent apart.
            if (part != nullptr && part->GetMesh() && part->GetMesh()->GetNumberOfTriangles() > 0)
                text << ", up to " << part->GetMesh()->GetBoundingBox().max.x;
            text << "\n";
        }
        return text.str();
    }

    // Declared before the simulation and therefore destroyed after it, so the folder outlives the
    // machine saved there.
    TemporaryFolder folder;
    Simulation simulation{job.machine};
};

// A mounting names the place, the component and whether the component stays where it stood before.
// The nest comes with the pallet, so clamp needs the pallet in the same operation, while
// clampOnTable does without it.
const Mounting pallet(u"workpiece_transform", u"pallet", false);
const Mounting clamp(u"nest", u"clamp", false);
const Mounting clampOnTable(u"workpiece_transform", u"clamp", false);
const Mounting arm(u"tool_mount", u"arm", false);

TEST_F(EquippedMill, TellsWhatItMounts)
{
    simulation.Load(MakeOperations({{pallet}, {pallet, clamp}, {}}));
    simulation.listener.Take();
    GoTo(1);
    EXPECT_EQ(simulation.listener.Take(), "axes, heads, tools, operation, move");
    EXPECT_EQ(GetMachine().GetChildNames(u"nest"), std::vector<vxstring>{u"claw"});
    // Going to the same operation again mounts nothing anew, so axes and heads are not mentioned
    // this time.
    GoTo(1);
    EXPECT_EQ(simulation.listener.Take(), "tools, operation, move");
    // Unloading takes the mounted components off, which changes the machine once more.
    simulation.shell.UnloadSimulation();
    EXPECT_EQ(simulation.listener.Take(), "axes, heads");
}

// First notes the state at each move, reached by one jump after loading afresh, so that nothing
// earlier can influence it. Then takes 300 random steps without loading again, and after each one
// the state has to be the one noted for the move reached.
TEST_F(EquippedMill, IsTheSameHoweverOneComesThere)
{
    const Operations operations =
        MakeOperations({{pallet, clamp}, {clampOnTable}, {pallet}, {}, {pallet, clamp, arm}, {arm}});
    std::map<std::uint32_t, std::string> states; // by NCI number
    simulation.Load(operations);
    // Held for the whole loop, which walks over the moves of this programme while the operations
    // are loaded again inside it.
    const auto list = simulation.shell.GetProgramme();
    for (const auto& operation : list->GetOperations())
        for (auto move = operation->moves.begin(); !move.IsEnd(); ++move)
        {
            simulation.Load(operations);
            const std::uint32_t number = move->GetNciNr();
            simulation.shell.GetWalk().SetCurrentMove(Find(number));
            ASSERT_EQ(simulation.GetNciNr(), number);
            states.emplace(number, Describe());
        }

    simulation.Load(operations);
    // The fixed seed gives the same steps in each run, so a failure can be repeated.
    std::mt19937 random(1);
    // The jump by number needs NCI numbers from 1 up to the number of states without a gap: the
    // remainder starts at 0, hence the 1 added. The jump by operation uses indices from 0 and
    // needs none.
    const std::function<void()> ways[] = {
        [&]
        { simulation.shell.GetWalk().SetCurrentMove(Find(1 + static_cast<std::uint32_t>(random() % states.size()))); },
        [&] { simulation.shell.GoNStepsFw(1 + static_cast<std::int32_t>(random() % 4)); },
        [&] { simulation.shell.GoNStepsBk(1 + static_cast<std::int32_t>(random() % 4)); },
        [&] { simulation.shell.GoToNextOperation(); },
        [&] { simulation.shell.GoToPrevOperation(); },
        [&] { GoTo(random() % operations.size()); },
        [&] { simulation.shell.RestartSimulation(); },
        [&] { simulation.Run(static_cast<int>(random() % 8)); },
    };
    for (int count = 0; count < 300; ++count)
    {
        const std::size_t way = random() % std::size(ways);
        // Composed before the step is taken, so it names the move from which the step started.
        SCOPED_TRACE(testing::Message() << "step " << count << ", way " << way << " from " << simulation.GetNciNr());
        ways[way]();
        // A move that was not noted would yield an empty text here, and the comparison would fail.
        ASSERT_EQ(Describe(), states[simulation.GetNciNr()]);
    }
}

TEST_F(EquippedMill, MountsSideBySideInAnyOrder)
{
    const Mounting armOnTable(u"workpiece_transform", u"arm", false);
    simulation.Load(MakeOperations({{}, {pallet, armOnTable, clamp}, {clamp, armOnTable, pallet}}));
    // Between the two full operations comes the one without mountings, where B and claw have to be
    // gone. The last operation lists the clamp before the pallet that brings its nest.
    for (const std::size_t index : {1, 0, 2})
    {
        GoTo(index);
        EXPECT_EQ(GetMachine().ContainsObjectInTree(u"B", {}), index != 0);
        EXPECT_EQ(GetMachine().ContainsObjectInTree(u"claw", {}), index != 0);
    }
}

/// As when the next spindle has gripped it. The head has moved away from the table meanwhile.
TEST_F(EquippedMill, TakesOverWhatStandsWhereItWas)
{
    const auto getPlace = [this] { return simulation.shell.GetKinematicsProcessor().GetObjectTransform(u"claw"); };
    simulation.Load(
        MakeOperations({{pallet, clamp}, {pallet, Mounting(u"tool_mount", u"clamp", true)}, {pallet, clamp}}));
    const auto& moves = simulation.shell.GetProgramme()->GetOperationAt(0)->moves;
    // The place to be kept is the one at the end of the operation before, so its last move is
    // applied before the place is read.
    simulation.shell.ApplyMove(moves.back());
    const auto end = getPlace();
    // The claw now hangs on tool_mount, yet has to stand where it stood on the table: a new
    // parent, but the same place.
    GoTo(1);
    EXPECT_EQ(GetMachine().GetChildNames(u"tool_mount"), std::vector<vxstring>{u"claw"});
    for (std::size_t element = 0; element < 16; ++element)
        EXPECT_NEAR(getPlace()[element], end[element], 1e-4) << element; // mm

    const std::string state = Describe();
    // This time the last move of the first operation is not applied explicitly before the jump,
    // and the outcome must not differ.
    simulation.shell.RestartSimulation();
    GoTo(1);
    EXPECT_EQ(Describe(), state);
}

/// The vice of this mill stands below the transform on which the job mounts, and would be hit there.
TEST_F(EquippedMill, HasWhatBelongsToItBackAfterTheJob)
{
    // While the job is loaded, the vice is missing both from the tree and from the processor's
    // map. After unloading, both have to contain it again.
    simulation.Load(MakeOperations({{pallet, clamp}, {clampOnTable}}));
    EXPECT_FALSE(GetMachine().ContainsObjectInTree(u"vice", {}));
    EXPECT_FALSE(simulation.shell.GetKinematicsProcessor().GetObjectMap().contains(u"vice"));

    Save();
    // Saved in the middle of the job, the machine still has its own vice and lacks the mounted
    // plate, so mountings don't get into the definition.
    const auto saved = simulation.shell.GetMachineDefinitionHolder().GetSimulationCopy();
    EXPECT_TRUE(saved->ContainsObjectInTree(u"vice", {}));
    EXPECT_FALSE(saved->ContainsObjectInTree(u"plate", {}));

    simulation.shell.UnloadSimulation();
    // Compares the order of the children too: the vice has to come back in its old position, ahead
    // of the workpiece.
    EXPECT_EQ(GetMachine().GetChildNames(u"workpiece_transform"),
              (std::vector<vxstring>{u"vice", u"workpiece", u"stock", u"initialstock"}));
    EXPECT_TRUE(simulation.shell.GetKinematicsProcessor().GetObjectMap().contains(u"vice"));
}

/// Whatever fails on the way, the next operation finds a machine in order.
TEST_F(EquippedMill, GetsOverFaults)
{
    Operations operations = MakeOperations({{pallet}, {pallet, clamp}, {clampOnTable}});
    simulation.Load(operations);
    GoTo(2);
    const std::string state = Describe();

    // The copy has the mountings of operation 2, so its tools alone make it fail.
    operations.push_back(operations.back());
    operations.back().SetTools(NewTools(8, 0)); // no mesh is as exact as that
    simulation.Load(operations);
    EXPECT_THAT([&] { GoTo(3); }, Raises(codes::CantSetOperation));
    GoTo(2);
    EXPECT_EQ(Describe(), state);

    // With the faulty operation as the only one, loading itself fails, and the claw must not be
    // left on the machine.
    const Operations unfit(1, operations.back());
    EXPECT_THAT([&] { simulation.Load(unfit); }, Raises(codes::CantSetOperation));
    EXPECT_FALSE(GetMachine().ContainsObjectInTree(u"claw", {}));

    // Starts from the first operation to have usable tools again. Now the twin is at fault, as its
    // saddle has the name of a part of the machine; the clamp is listed before it.
    operations.back() = operations.front();
    operations.back().SetMountings({clampOnTable, Mounting(u"workpiece_transform", u"twin", false)});
    simulation.Load(operations);
    // The general error comes first and its cause after it.
    EXPECT_EQ(GetErrorCodes([&] { GoTo(3); }),
              (std::vector<std::uint32_t>{codes::CantSetOperation, codes::NameIsTaken, 0}));
    operations.pop_back();
    simulation.Load(operations);
    GoTo(2);
    EXPECT_EQ(Describe(), state);
}

} // namespace
