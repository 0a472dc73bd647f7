/*
 * Reads the sample machines from their XML files and checks that they are usable and move as they
 * should. The first test takes each file in the samples folder, expects a quiet and complete read,
 * moves the axes one by one, and then lets an Observer follow random moves to see that plug-ins
 * are told of each change. The second sets chosen axis values and compares the tool's tip and
 * direction with numbers worked out by hand.
 */
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <cadcam/tools/special/vxWireTool.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/support/Files.h>

#include <gmock/gmock.h>

#include <random>

namespace
{

using misc::vxstring;
using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using Units = vxRovanMachDef::Units;
using Matrix = rovan::mkdKinematicObject::Matrix;
using Places = std::map<vxstring, Matrix>;

// A snapshot by name: the matrices are copied, so later moves don't change it.
Places GetPlaces(const rovan::vxMachineKinematicsProcessor& processor)
{
    Places places;
    for (const auto& [name, entry] : processor.GetObjectMap())
        places[name] = entry.position->GetValue()->GetTransform();
    return places;
}

/// Whether the axis takes along anything that can be seen.
bool MovesParts(rovan::vxMachineKinematicsProcessor& processor, const vxstring& axis)
{
    const Places before = GetPlaces(processor);
    // The axis has to stand somewhere other than 5 beforehand, or nothing would move. It is left
    // at 5 afterwards, which doesn't disturb the next axis because each call takes its own
    // snapshot.
    processor.UpdateAxesValues(std::array{axis}, std::array{5.0F}, true);
    const auto isMovedPart = [&](const auto& entry)
    {
        // Objects without geometry, such as transforms and other axes, don't count even when they
        // move.
        const auto* const object = entry.second.position->GetValue().Get();
        return dynamic_cast<const rovan::mkdPolygonalGeometry*>(object) != nullptr &&
               object->GetTransform() != before.at(entry.first);
    };
    return std::ranges::any_of(processor.GetObjectMap(), isMovedPart);
}

/// Knows where everything stands from what it is told alone.
class Observer final : public rovan::vxMachineKinematicsProcessorPlugin
{
public:
    // Wants the places as they are just before the plug-in is added, since it hears of changes
    // only.
    explicit Observer(Places start) : places(std::move(start)) {}

    Places places;

private:
    void OnTransformChanged(rovan::mkdKinematicObject* object, const Matrix& before, const Matrix& now) override
    {
        // The place last told has to be the one this change starts from, so a report that was left
        // out shows up at the next one for that object. A name that wasn't there at the start
        // makes at() throw.
        EXPECT_EQ(std::exchange(places.at(object->GetName()), now), before);
    }
    void OnObjectAdded(rovan::mkdKinematicObject*, rovan::mkdKinematicObject*) override {}
    void OnObjectRemoved(rovan::mkdKinematicObject*) override {}
};

/// Moves some axes at a time, and some of them to where they are.
void ExpectAllMovesToBeTold(rovan::vxMachineKinematicsProcessor& processor)
{
    // The snapshot is taken before the plug-in joins and before the first move, so the two agree
    // at the start.
    const auto observer = misc::MakeAutoPointer<Observer>(GetPlaces(processor));
    processor.AddPlugin(observer);
    std::mt19937 random(1);
    for (int step = 0; step < 200; ++step)
    {
        std::vector<vxstring> axes;
        std::vector<float> values;
        // About half of the axes take part in a step. Each gets 0, 30 or 60, so it is often sent
        // to the value it already has, a move that changes nothing by itself.
        for (const auto& [name, entry] : processor.GetObjectMap())
            if (rovan::vxRovanMachDefHelper::AxisKinds.Contains(entry.type) && random() % 2 == 0)
            {
                axes.push_back(name);
                values.push_back(static_cast<float>(random() % 3) * 30);
            }
        processor.UpdateAxesValues(axes, values, true);
        // Stops at the first difference, because the observer would stay wrong in the steps that
        // follow.
        ASSERT_EQ(observer->places, GetPlaces(processor));
    }
}

TEST(SampleMachines, AreCompleteAndMove)
{
    // Counted so that a missing or wrongly named folder can't let the test pass without reading
    // anything.
    int machines = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(tests::DataFile("../samples/machines")))
    {
        if (entry.path().extension() != ".xml")
            continue;
        SCOPED_TRACE(entry.path().filename());
        ++machines;
        // Has to exist before the reader runs to catch the lines that reading writes.
        tests::ApplicationLog log;
        vxIMachineStream stream(misc::vxFileName(entry.path().string(), false).GetFullPath());
        rovan::vxV2XMLReader reader(stream);
        const auto machine = reader.Read();
        EXPECT_THAT(log.TakeLines(), testing::IsEmpty());
        EXPECT_THAT(reader.GetObjectsWithoutMesh(), testing::IsEmpty());
        EXPECT_THAT(reader.GetAxesOutsideLimits(), testing::IsEmpty());

        rovan::vxMachineKinematicsProcessor processor(machine, nullptr);
        bool hasTool = false;
        // MovesParts changes axis values but neither adds nor removes objects, so the map can be
        // walked meanwhile.
        for (const auto& [name, object] : processor.GetObjectMap())
        {
            hasTool = hasTool || object.type == mkdObjectType::HeldTool;
            if (object.type == mkdObjectType::TranslationalAxis || object.type == mkdObjectType::RotationalAxis)
            {
                EXPECT_TRUE(MovesParts(processor, name)) << name.ToAscii();
            }
        }
        EXPECT_TRUE(hasTool);
        // Starts with the axes where the loop above left them, at 5.
        ExpectAllMovesToBeTold(processor);
    }
    EXPECT_GE(machines, 5);
}

// For example mill3 with Z at -250 has its tip at -250 + 420 = 170. On trunnion5, X 50 and Z -200
// give (50, 0, 290); A at -90 turns that to (50, 290, 0), and the last 10 are added to z. On
// wireedm the wire runs along (50, -40, 180 + 60), which has length 248.4, so the direction starts
// with 50 / 248.4 = 0.2013.
struct ToolPlace
{
    const char* machine;
    // Axes that aren't listed stay where the file puts them.
    rovan::vxMachineKinematicsProcessor::AxisValues axes;
    std::array<double, 3> tip;
    // The tool's own z axis as seen from the workpiece, with length 1.
    std::array<double, 3> direction;
};

// Worked out by hand from the lengths in samples/machines/draw.py. With Rx(a) and Rz(a) for turns by a about x and z:
//   mill3      (X, Y, Z + 420)
//   trunnion5  Rz(C) Rx(A) (X, Y, Z + 490) + (0, 0, 10)
//   gantry5    (X, Y, Z + 600) + Rz(C) Rx(A) (0, 0, -160)
//   millturn   Rz(-C1) ((X + 500, Y, Z + 400) + Rz(T) (-210, 0, 0)) - (0, 0, 60)
//   wireedm    (X, Y, -60), and from there along (U, V, Z + 180)
const ToolPlace toolPlaces[] = {
    {"mill3", {{u"X", 120}, {u"Y", -80}, {u"Z", -250}}, {120, -80, 170}, {0, 0, 1}},
    {"mill3", {{u"X", -300}, {u"Y", 200}, {u"Z", 50}}, {-300, 200, 470}, {0, 0, 1}},
    {"trunnion5", {{u"X", 50}, {u"Z", -200}, {u"A", -90}}, {50, 290, 10}, {0, 1, 0}},
    {"trunnion5", {{u"X", 50}, {u"Y", 20}, {u"Z", -200}, {u"C", 90}}, {-20, 50, 300}, {0, 0, 1}},
    {"trunnion5",
     {{u"X", 50}, {u"Z", -200}, {u"A", -30}, {u"C", 45}},
     {-67.17514, 137.88582, 261.14737},
     {-0.3535534, 0.3535534, 0.8660254}},
    {"trunnion5",
     {{u"X", -300}, {u"Y", 250}, {u"Z", 80}, {u"A", -110}, {u"C", 3583}},
     {-155.28915, 518.16318, -419.87464},
     {0.2747395, 0.8986325, -0.3420201}},
    {"gantry5", {{u"X", 1200}, {u"Y", -700}, {u"Z", -600}, {u"A", 90}}, {1200, -540, 0}, {0, -1, 0}},
    {"gantry5", {{u"X", 100}, {u"Y", 200}, {u"Z", -300}, {u"A", 90}, {u"C", 90}}, {-60, 200, 300}, {1, 0, 0}},
    {"gantry5",
     {{u"X", -1200}, {u"Y", 700}, {u"Z", 100}, {u"A", -35}, {u"C", 110}},
     {-1113.76231, 731.38795, 568.93567},
     {-0.5389855, -0.1961747, 0.819152}},
    {"millturn", {{u"X", -260}, {u"Y", 10}, {u"Z", -300}, {u"C1", 90}}, {10, -30, 40}, {0, -1, 0}},
    {"millturn", {{u"X", -200}, {u"Y", -60}, {u"Z", 300}, {u"T", 180}}, {510, -60, 640}, {-1, 0, 0}},
    {"millturn",
     {{u"X", -150}, {u"Y", 25}, {u"Z", -320}, {u"T", 30}, {u"C1", -200}, {u"Z2", -620}},
     {-185.35652, 17.66997, 20},
     {-0.6427876, -0.7660444, 0}},
    {"wireedm", {{u"X", 100}, {u"Y", -150}, {u"Z", -60}}, {100, -150, -60}, {0, 0, 1}},
    {"wireedm",
     {{u"X", -20}, {u"Y", 30}, {u"Z", 60}, {u"U", 50}, {u"V", -40}},
     {-20, 30, -60},
     {0.2012924, -0.1610339, 0.9662036}},
};

TEST(SampleMachines, HoldTheToolWhereTheirAxesPutIt)
{
    // The tips above are rounded to five decimals and the directions to seven, both finer than
    // what is allowed here.
    constexpr double LengthTolerance = 0.0005; // less than a millionth of any machine's size
    constexpr double DirectionTolerance = 1e-6;
    for (const auto& [name, axes, tip, direction] : toolPlaces)
    {
        SCOPED_TRACE(name);
        const auto file = tests::DataFile(std::string("../samples/machines/") + name + "/" + name + ".xml");
        vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
        // Places come from the axes and transforms alone, so the meshes needn't be loaded.
        const auto definition = rovan::vxV2XMLReader(stream).Read({.loadMeshes = false});
        // The name is a plain char pointer; as a string_view it is compared by its text and not by
        // its address. The wire has to be in the definition before the processor is made from it,
        // because the processor works on copies.
        if (name == std::string_view("wireedm"))
            vxRovanMachDef::GetObject<rovan::mkdHeldTool>(u"tool", definition->GetNameMap())
                ->SetTool(misc::MakeAutoPointer<cadcam::vxWireTool>(0.25, 180, Units::Metric, true), 0.01, {}, true);

        rovan::vxMachineKinematicsProcessor processor(definition, nullptr);
        // The values go in between BeginUpdate and EndUpdate, so they make up a single update
        // however many axes a case has.
        processor.BeginUpdate();
        processor.ApplyAxisValues(axes);
        processor.EndUpdate();
        const auto place = processor.GetRelativeObjectTransform(u"tool", u"workpiece");
        // Column 3 of the matrix is the translation, here the tip, and column 2 is where the z
        // axis points.
        for (std::size_t row = 0; row < 3; ++row)
        {
            EXPECT_NEAR(place(row, 3), tip[row], LengthTolerance);
            EXPECT_NEAR(place(row, 2), direction[row], DirectionTolerance);
        }
    }
}

} // namespace
