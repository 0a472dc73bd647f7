/*
 * Tests that saving a machine definition writes the machine itself and nothing that a running job
 * has done to it. The fixture writes a machine folder, loads and saves it once, and takes the
 * bytes of its files as the state to compare with. LoadJob then changes units, shapes, mountings
 * and axes before the next save. Further tests save edited shapes, host units, to a full disk,
 * without a file name, and in a process that is killed midway.
 */
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/query/mounting.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/rovan/shell/LoadedSimulation.h>
#include <tests/support/ChildProcess.h>
#include <tests/support/Exceptions.h>
#include <tests/support/FullDisk.h>

#include <csignal>
#include <thread>

namespace
{

using namespace tests;
using misc::vxstring;
using Units = measures::vxMeasurable::Units;
using Part = rovan::mkdPolygonalGeometry;
using Files = std::map<std::string, std::string>;

/// A machine with a part of each kind that jobs change.
void WriteMachine(const MachineFolder& folder)
{
    // None of these is quite the same when it has been turned to inches and back.
    for (const auto& [name, size] : {std::pair("bed.stl", 13.6F),
                                     {"jaw.stl", 26.2F},
                                     {"vice.stl", 27.6F},
                                     {"part.stl", 13.6F},
                                     {"head.stl", 26.2F}})
        folder.WriteTriangle(name, size);
    // Two geometries read bed.stl, and the workpiece and the stock both read part.stl, so saving
    // has to cope with files that have more than one user.
    folder.Write(
        R"(<axis id="X" type="translation" x="1" y="0" z="0" minvalue="-100" maxvalue="333.3" initial_value="7">
                        <transform id="table" initialvalue="1,0,0,12.7,0,1,0,0,0,0,1,0,0,0,0,1"/>)" +
        Geometry("bed", R"(objtype="geometry" geo="bed.stl")") +
        Geometry("second bed", R"(objtype="geometry" geo="bed.stl")") +
        Geometry("jaw", R"(objtype="geometry" geo="jaw.stl")") +
        Geometry("vice", R"(objtype="fixture" geo="vice.stl")") +
        Geometry("part", R"(objtype="workpiece" geo="part.stl")") +
        Geometry("blank", R"(objtype="stock" geo="part.stl")") + "</axis><magazine><head name=\"heads\">" +
        Geometry("head", R"(objtype="geometry" geo="head.stl")") + "</head></magazine>" +
        R"(<collcheck id="1" name="1" group1="bed" group2="jaw"/>)");
}

Files ReadFolder(const MachineFolder& folder)
{
    Files files;
    // A file left over from saving appears here as an extra name, so comparing two of these maps
    // finds strays as well as changed bytes.
    for (const auto& entry : std::filesystem::directory_iterator(folder.GetSystemPath("")))
        files[entry.path().filename().string()] = ReadBytes(entry.path());
    return files;
}

Part& GetPart(const LoadedSimulation& simulation, const vxstring& name, const vxstring& magazine = {})
{
    // The object has to exist, since it is dereferenced before the cast. One of another kind makes
    // the cast throw std::bad_cast.
    return dynamic_cast<Part&>(*simulation.GetMachine().GetKinematicObject(name, magazine));
}

/// What the operations of an inch programme leave on the machine: other shapes, a mounted head, moved axes.
void LoadJob(LoadedSimulation& simulation)
{
    // Comes first, so that the axis value of 3 set below is in inches.
    simulation.loading.ChangeDisplayUnits(Units::Inch);
    rovan::vxRovanMachDef& machine = *simulation.holder.GetMachineDefinition();
    rovan::vxRovanMachDefHelper::MountSubDefinition(machine, u"table", u"heads");
    machine.SetObjectsToClear({u"table"});
    simulation.processor.AddSubtrees(*machine.GetObjectNode(u"table"), machine.GetKinematicObject(u"table"));
    // These meshes come without a file name and must not be saved, unlike the edited jaw of a
    // later test.
    for (const char16_t* const name : {u"jaw", u"vice", u"part", u"blank", u"head"})
        GetPart(simulation, name).SetMesh(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>()));
    simulation.processor.SetAxisValue(u"X", 3, true);
}

struct SavedMachine : testing::Test
{
    // Members are built before this body runs, so the folder can be used although it is declared
    // further down.
    SavedMachine() { WriteMachine(folder); }

    // Members are destroyed in reverse order: the simulation goes first, while its folder and the
    // log still exist.
    ApplicationLog log;
    MachineFolder folder;
    LoadedSimulation simulation;

    /// Saved once, so that the document has the form that we give it.
    Files LoadAndSave()
    {
        simulation.Load(folder.GetPath());
        simulation.loading.SaveMachineDefinition(folder.GetPath());
        return ReadFolder(folder);
    }
};

TEST_F(SavedMachine, HoldsNothingOfTheJob)
{
    const Files before = LoadAndSave();
    LoadJob(simulation);
    simulation.loading.SaveMachineDefinition(folder.GetPath());
    EXPECT_EQ(ReadFolder(folder), before);

    // The job itself goes on.
    EXPECT_EQ(GetPart(simulation, u"jaw").GetMesh()->GetNumberOfTriangles(), Cube<float>().GetNumberOfTriangles());
    EXPECT_TRUE(simulation.processor.GetObjectMap().contains(u"head"));
    EXPECT_EQ(simulation.GetMachine().GetUnits(), Units::Inch);
    EXPECT_FALSE(simulation.holder.GetSimulationCopy()->ContainsObjectInTree(u"head", {}));

    // Elsewhere all files come along.
    const MachineFolder elsewhere;
    simulation.loading.SaveMachineDefinition(elsewhere.GetPath());
    EXPECT_EQ(ReadFolder(elsewhere).at("machine.xml"), before.at("machine.xml"));
    EXPECT_EQ(ReadFolder(elsewhere).size(), before.size());
    EXPECT_EQ(simulation.holder.GetFileName(), elsewhere.GetPath());

    simulation.loading.RestoreUnits();
    // The comparison is exact, so a mesh that had picked up rounding on its way to inches and back
    // wouldn't pass.
    EXPECT_EQ(*GetPart(simulation, u"bed").GetMesh(), *GetPart(simulation, u"bed").GetOwnMesh());
}

TEST_F(SavedMachine, StaysTheSameThroughManyChangesOfUnits)
{
    const Files before = LoadAndSave();
    LoadJob(simulation);
    for (int count = 0; count < 10; ++count)
    {
        // Each round ends in inches, the units it began with, so X must still be 3 after the loop.
        simulation.loading.ChangeDisplayUnits(Units::Metric);
        simulation.loading.ChangeDisplayUnits(Units::Inch);
    }
    simulation.loading.SaveMachineDefinition(folder.GetPath());
    EXPECT_EQ(ReadFolder(folder), before);
    EXPECT_NEAR(simulation.processor.GetAxisValue(u"X"), 3, 1e-9);
}

TEST_F(SavedMachine, HasTheShapesThatWereEdited)
{
    LoadAndSave();
    LoadJob(simulation);
    const auto cube = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>());
    cube->SetUnits(Units::Inch, true); // as is the machine by now
    // With a file name the mesh counts as a part of the machine, and so it gets saved.
    GetPart(simulation, u"jaw").SetMesh(cube, folder.GetPath("new jaw.stl"));
    simulation.loading.SaveMachineDefinition(folder.GetPath());
    const auto saved = folder.Read();
    const auto& jaw = dynamic_cast<const Part&>(*saved->GetKinematicObject(u"jaw"));
    // The machine is saved in the metric units it was loaded in, so an edge of one inch comes back
    // as 25.4.
    EXPECT_FLOAT_EQ(jaw.GetMesh()->GetBoundingBox().GetSizeX(), 25.4F);
}

TEST_F(SavedMachine, StandsInTheUnitsOfTheHost)
{
    // Set before loading, inches become the units that the machine is saved in. The later change
    // to metric is for display only, and the bed is written as 13.6 / 25.4, about 0.535.
    simulation.holder.SetDisplayUnits(Units::Inch);
    simulation.Load(folder.GetPath());
    simulation.loading.ChangeDisplayUnits(Units::Metric);
    simulation.loading.SaveMachineDefinition(folder.GetPath());
    const auto saved = folder.Read();
    EXPECT_EQ(saved->GetUnits(), Units::Inch);
    const auto& bed = dynamic_cast<const Part&>(*saved->GetKinematicObject(u"bed"));
    EXPECT_FLOAT_EQ(bed.GetMesh()->GetBoundingBox().GetSizeX(), 13.6F / 25.4F);
}

/// Another position of a part is as good as another machine.
void MoveTable(const LoadedSimulation& simulation, float place)
{
    dynamic_cast<rovan::mkdCoordinateTransform&>(*simulation.GetMachine().GetKinematicObject(u"table"))
        .SetInitialMatrix(rovan::mkdKinematicObject::Matrix::CreateTranslation({place, 0, 0}));
}

TEST_F(SavedMachine, KeepsItsOldFilesWhenTheDiskIsFull)
{
    const Files before = LoadAndSave();
    LoadJob(simulation);
    MoveTable(simulation, 1);
    const vxstring oldName = simulation.holder.GetFileName();
    {
        const FullDisk disk(100);
        EXPECT_THAT([&] { simulation.loading.SaveMachineDefinition(folder.GetPath()); },
                    Raises<rovan::vxRovanMachDefException>(62));
        // A new name is tried too: a half-written other.xml would show as an extra file in the
        // comparison below.
        EXPECT_THAT([&] { simulation.loading.SaveMachineDefinition(folder.GetPath("other.xml")); },
                    Raises<rovan::vxRovanMachDefException>(62));
    }
    EXPECT_EQ(ReadFolder(folder), before);
    EXPECT_EQ(simulation.holder.GetFileName(), oldName);
}

TEST_F(SavedMachine, NeedsAName)
{
    LoadAndSave();
    for (const vxstring& path : {vxstring(), vxstring(folder.GetPath("below/"))})
        EXPECT_THAT([&] { simulation.loading.SaveMachineDefinition(path); }, Raises<rovan::vxRovanMachDefException>(62))
            << path.ToAscii();
}

TEST_F(SavedMachine, IsTheOldOrTheNewOneWheneverTheProcessIsKilled)
{
    constexpr int KillCount = 20;
    const Files before = LoadAndSave();
    LoadJob(simulation);
    // Makes the new document differ from the old one. The job alone leaves no trace in it, and
    // then the check below would prove nothing.
    MoveTable(simulation, 1);
    const MachineFolder elsewhere;
    const auto start = std::chrono::steady_clock::now();
    // A whole save into another folder gives both the time it takes and the document to expect.
    simulation.loading.SaveMachineDefinition(elsewhere.GetPath());
    const auto duration = std::chrono::steady_clock::now() - start;
    const std::string next = ReadFolder(elsewhere).at("machine.xml");
    for (int count = 0; count < KillCount; ++count)
    {
        // The round before may have finished its save, so each one starts again from the old
        // document.
        WriteBytes(folder.GetSystemPath("machine.xml"), before.at("machine.xml"));
        const pid_t writer = Fork([&] { simulation.loading.SaveMachineDefinition(folder.GetPath()); });
        // Spreads the kills over the save: no wait at count 0, half the duration at 10, nineteen
        // twentieths at 19.
        std::this_thread::sleep_for(duration * count / KillCount);
        kill(writer, SIGKILL);
        // The child could write until it is gone, so the folder is read only after this.
        WaitFor(writer);
        const Files after = ReadFolder(folder);
        EXPECT_TRUE(after.at("machine.xml") == before.at("machine.xml") || after.at("machine.xml") == next) << count;
        // Only files known before are compared, so leftovers of a killed save are allowed.
        for (const auto& [name, bytes] : before)
            EXPECT_TRUE(name == "machine.xml" || after.at(name) == bytes) << name;
    }
}

} // namespace
