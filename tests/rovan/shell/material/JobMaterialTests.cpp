/*
 * Checks how the meshes and clone commands that come with a job change the parts of a mill. Load()
 * puts the commands into the initialization block of a sample programme, adds the named meshes and
 * hands the job to the shell. Tests recognize a mesh by its extent along x, so those in one job
 * have different sizes. The sizes before any job are kept in own, and the clone test expects them
 * back after each unloading.
 */
#include <rovan/clif/vxCLIFCloneCommand.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/shell/Simulation.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using misc::vxstring;
using Mesh = rovan::mkdPolygonalGeometry::Mesh;
using Meshes = vxRovanSimulation::NamedMeshes;

// Scales a cube evenly along the three axes. Extents are thus in proportion to the size, and the
// tests compare ratios without relying on the cube's own edge.
Mesh NewMesh(float size)
{
    const auto mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>());
    cadcam::vxMatrix<float, 4, 4> matrix;
    for (std::size_t axis = 0; axis < 3; ++axis)
        matrix(axis, axis) = size;
    mesh->Transform(matrix);
    return mesh;
}

struct MillWithMaterial : testing::Test
{
    // Notes the sizes before a job is loaded, so they are those of the machine itself.
    MillWithMaterial()
    {
        AddObjects(GetMachine(), "fixture:claw stock:blank", u"pallet");
        AddObjects(GetMachine(), "fixture:stop fixture:post part:tray", u"rack");
        for (const char* const name : {"vice", "workpiece", "stock", "initialstock", "table"})
            own[name] = GetSize(name);
    }

    [[nodiscard]] rovan::vxRovanMachDef& GetMachine()
    {
        return *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    }
    /// Of the part's mesh, along x.
    [[nodiscard]] float GetSize(const vxstring& name)
    {
        // The owner is looked up first, so that parts of the added components are found as well as
        // those of the machine.
        const auto object = GetMachine().GetKinematicObject(name, GetMachine().FindOwnerName(name));
        // The object has to be a geometry with a mesh: another type throws std::bad_cast, and a
        // missing mesh isn't checked for.
        const auto& box = dynamic_cast<const rovan::mkdPolygonalGeometry&>(*object).GetMesh()->GetBoundingBox();
        return box.max.x - box.min.x;
    }

    void Load(const vxCLIFCommands& commands, const Meshes& workpieces, const Meshes& stocks, const Meshes& fixtures)
    {
        vxRovanOperationsProgramme programme(MakeOperations(sampleJobs[0]));
        programme.SetInitializationBlock(commands);
        vxRovanSimulation job(programme);
        job.SetWorkpieces(workpieces);
        job.SetStocks(stocks);
        job.SetFixtures(fixtures);
        simulation.shell.LoadSimulation(job, nullptr, false);
    }

    Simulation simulation{"mill3"};
    std::map<vxstring, float> own;
};

TEST_F(MillWithMaterial, ShowsWhatTheHostBrings)
{
    Load({},
         {{u"workpiece", NewMesh(2)}, {u"nobody", NewMesh(3)}},
         {{u"stock", NewMesh(4)}, {u"blank", NewMesh(5)}},
         {{u"stock", NewMesh(6)}, {u"vice", NewMesh(7)}, {u"claw", NewMesh(8)}}); // the first one is no fixture
    // The workpiece got size 2, so half its extent is what size 1 means. A stock of size 4 then
    // has to measure 4 units.
    const float unit = GetSize(u"workpiece") / 2;
    EXPECT_GT(unit, 0);
    // The stock has 4 and not 6, so the mesh given under its name among the fixtures was passed
    // over. The initial stock follows the stock.
    for (const auto& [name, size] :
         std::map<vxstring, float>{{u"stock", 4}, {u"initialstock", 4}, {u"blank", 5}, {u"vice", 7}, {u"claw", 8}})
        EXPECT_FLOAT_EQ(GetSize(name), size * unit) << name.ToAscii();

    // A fixture's name among the workpieces is refused with an exception, whereas the unknown name
    // above is ignored.
    EXPECT_THROW(Load({}, {{u"vice", NewMesh(2)}}, {}, {}), misc::vxException);
    Load({}, {{u"workpiece", NewMesh(3)}}, {}, {});
    EXPECT_FLOAT_EQ(GetSize(u"workpiece"), 3 * unit);
    EXPECT_FLOAT_EQ(GetSize(u"vice"), 7 * unit); // hosts load other operations for the same parts
}

// An empty changed means that no part is checked for the vice's size, and an empty complaint that
// the log must not name anything.
struct Clone
{
    friend std::ostream& operator<<(std::ostream& out, const Clone& test) { return out << test.name; }

    const char* name;
    const char* source;
    const char* destination;
    const char* changed;   ///< parts with the size of the vice then
    const char* complaint; ///< what the user is told
};

TEST_F(MillWithMaterial, ClonesParts)
{
    // Gives the last case a second transform to clone onto, with a fixture that can take the shape
    // of the vice.
    AddObjects(GetMachine(), "transform:workpiece_transform2 ( fixture:second_vice workpiece:second )", u"other");
    const Clone cases[] = {
        {"a part", "vice", "table", "table", ""},
        {"an initial stock", "vice", "initialstock", "initialstock", ""},
        {"nothing", "vice", "nobody", "", "nobody"},
        {"a tool", "tool", "vice", "", "tool"},
        {"a transform onto a part", "workpiece_transform", "vice", "", "workpiece_transform - vice"},
        {"all on a transform", "workpiece_transform", "workpiece_transform2", "second_vice", "stock"},
    };
    for (const auto& [name, source, destination, changed, complaint] : cases)
    {
        SCOPED_TRACE(name);
        // Empties the log, so that the lines looked at below come from this case alone.
        static_cast<void>(simulation.log.TakeLines());
        Load({misc::MakeAutoPointer<vxCLIFCloneCommand>(vxstring(source), vxstring(destination))}, {}, {}, {});
        if (*changed != 0)
        {
            EXPECT_EQ(GetSize(changed), own[u"vice"]);
        }
        const std::vector<std::string> lines = simulation.log.TakeLines();
        // The complaint is searched for with the quotation mark before it. If it is empty, the
        // mark alone is searched for, and no line may contain one.
        EXPECT_EQ(std::ranges::any_of(lines,
                                      [&](const std::string& line)
                                      { return line.find("\"" + std::string(complaint)) != std::string::npos; }),
                  *complaint != 0);
        // Cloned shapes last as long as the job: after unloading, each noted part has its own size
        // again, ready for the next case.
        simulation.shell.UnloadSimulation();
        for (const auto& [part, size] : own)
            EXPECT_EQ(GetSize(part), size) << part.ToAscii();
    }
}

} // namespace
