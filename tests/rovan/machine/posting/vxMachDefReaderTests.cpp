/*
 * Checks that vxMachDefReader turns a tree of axes and transforms into a post machine that places
 * the tool exactly as the tree does. Small machines are described as a table branch and a head
 * branch, printed as XML, written to a temporary folder and loaded. The reader's record is then
 * compared with vxMachineKinematicsProcessor, which moves the loaded tree itself and so serves as
 * the reference. Further tests attach post definitions to the loaded machine, edit sample files,
 * or put a binary file beside the XML, to pin down which source wins and which error is raised.
 * Expected axis names run X, Y, Z first and the rotary axes after them.
 */
#include <rovan/machine/posting/vxMachDefReader.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <post/kinematics/machinepoints.h>
#include <post/machines/machinekinds.h>
#include <post/records/settingrecords.h>
#include <post/toolpaths/posttoolpath.h>
#include <post/vxPostException.h>

#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/values/matrices.h>
#include <cadcam/values/vectors.h>

#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>

#include <algorithm>
#include <random>
#include <sstream>

namespace
{

using namespace tests;
namespace codes = post::codes;
using post::GenericAxis;
using post::vxMachDef;
using Definition = vxGenericPostDef;
using Machine = misc::vxAutoPointer<rovan::vxRovanMachDef>;
using Names = std::vector<misc::vxstring>;
using Point3 = vxMachDef::Point;
using Transform = vxMachDef::Matrix;
using enum GenericAxis::Position;

// One axis element of the file. The centre matters to rotary axes only; slides leave it at the
// origin, and it is printed for both kinds.
struct Axis
{
    std::string name;
    bool isRotary = false;
    Point3 direction;
    Point3 centre = {};
};

Axis Slide(const std::string& name, const Point3& direction)
{
    return {name, false, direction};
}
Axis Turn(const std::string& name, const Point3& direction, const Point3& centre)
{
    return {name, true, direction, centre};
}

Transform Move(double x, double y, double z)
{
    return Transform::CreateTranslation({x, y, z});
}
// The angle is in degrees, like the rotary axis values used throughout these tests.
Transform Rotate(const Point3& axis, double degrees)
{
    return cadcam::RotationMatrixAroundAxis<double>(axis, degrees);
}

/// What carries the tool or the workpiece, from the bed on: axes, then fixed transforms.
struct Branch
{
    // Outermost first: each axis carries the ones after it, and the last carries the places.
    std::vector<Axis> axes;
    // Nested in this order inside the last axis, so the last place holds the tool or the workpiece
    // directly.
    std::vector<Transform> places = {};
    Transform stand = {}; ///< around the axes
};

struct MachineCase
{
    const char* name;
    Branch table;
    Branch head;
    // Indices 0 to 2 must be the slides and rotary axes start at 3; ListAxes and
    // ExchangeRotaryAxes count on that.
    std::vector<std::string> posted; ///< the axes in the order that posting gives them
    vxMachDef::MachineType type;
};

// Leaves the element open, so that whatever the axis carries can follow; the caller has to add the
// closing tag. The limits of -170 and 160 are the ones that ListAxes repeats and that the test
// with the old machine file looks for.
std::string Print(const Axis& axis)
{
    std::ostringstream text;
    text << "<axis id=\"" << axis.name << "\" type=\"" << (axis.isRotary ? "rotation" : "translation") << "\" x=\""
         << axis.direction.x << "\" y=\"" << axis.direction.y << "\" z=\"" << axis.direction.z << "\" rzx=\""
         << axis.centre.x << "\" rzy=\"" << axis.centre.y << "\" rzz=\"" << axis.centre.z
         << "\" minvalue=\"-170\" maxvalue=\"160\">";
    return text.str();
}

// Leaves the element open as well. The stream writes six significant digits, so a cosine of 30
// degrees arrives as 0.866025. That does no harm to the comparisons, as both sides of them start
// from the machine loaded from this text.
std::string Print(const Transform& place, const std::string& name)
{
    std::ostringstream text;
    text << "<transform id=\"" << name << "\" initialvalue=\"";
    for (std::size_t index = 0; index < 16; ++index)
        text << (index == 0 ? "" : ",") << place[index];
    text << "\">";
    return text.str();
}

/// @param object what stands at the end of the branch
std::string Print(const Branch& branch, const std::string& object)
{
    // Everything nests in one chain. The table of the trunnion becomes workpiece_stand, A, C,
    // workpiece_place0, workpiece_place1 and then the workpiece. The closing tags must therefore
    // come in reverse: places, axes, stand.
    std::string text = Print(branch.stand, object + "_stand");
    for (const Axis& axis : branch.axes)
        text += Print(axis);
    for (std::size_t index = 0; index < branch.places.size(); ++index)
        text += Print(branch.places[index], object + "_place" + std::to_string(index));
    text += Geometry(object, "objtype=\"" + object + "\"");
    for (std::size_t index = 0; index < branch.places.size(); ++index)
        text += "</transform>";
    for (std::size_t index = 0; index < branch.axes.size(); ++index)
        text += "</axis>";
    return text + "</transform>";
}

// The order of the two branches in the file is a parameter because the reader must not depend on
// which one comes first. The folder lives only until the return, so the machine has to be read
// completely here.
Machine Load(const MachineCase& machine, bool headFirst, const std::string& version = "1.8")
{
    const MachineFolder folder;
    const std::string table = Print(machine.table, "workpiece");
    const std::string head = Print(machine.head, "tool");
    folder.Write(headFirst ? head + table : table + head, "units=\"metric\" version=\"" + version + "\"");
    return folder.Read({.loadMeshes = false, .createMissingStocks = false});
}

/// The place of the tool on the workpiece is the same for posting and for the machine itself, wherever its axes stand.
void ExpectEqualPoses(const Machine& definition, const vxPostDefinitionRecord& record)
{
    using namespace post::vxMachDefUtils;
    // Goes round in a circle: a random tip on the workpiece is converted to axis values by the
    // post machine, the processor moves the real tree to these values, and the tool must end up at
    // the tip again.
    const vxMachDef& machine = *record.machine;
    rovan::vxMachineKinematicsProcessor processor(definition, nullptr);
    processor.ResetAxes();
    processor.RefreshCoordinateTransforms();
    // A fixed axis isn't among axisNames, so the loop over the poses never sets it. It has to be
    // put at its angle once, before the first pose.
    if (record.fixedAxis)
        processor.SetAxisValue(record.fixedAxis->first, record.fixedAxis->second, true);
    // The post machine may have a transform of its own for the workpiece; without one, the
    // identity keeps the calculation below the same.
    const auto& workpiecePlace = machine.GetTransforms().workpiece;
    const Transform place = workpiecePlace ? *workpiecePlace : Transform();

    // A constant seed makes each run of a build try the same poses, so a failure can be repeated.
    std::mt19937 random(1);
    const auto getNumber = [&](double limit) { return std::uniform_real_distribution<>(-limit, limit)(random); };
    for (int pose = 0; pose < 300; ++pose)
    {
        // One angle for each rotary axis, in the machine's order; a machine with slides only gets
        // an empty list.
        std::vector<double> angles(machine.GetRotaryAxes().size());
        std::ranges::generate(angles, [&] { return getNumber(170); });
        const Point3 tip{getNumber(200), getNumber(200), getNumber(200)};
        Point3 posted = tip;
        // The tip is given relative to the workpiece, whereas GetMachinePoint gets it with the
        // machine's workpiece transform applied.
        posted.Transform(place);
        const Point3 linear = GetMachinePoint(machine, {}, 0, posted, angles);

        // Slides first, then the angles: the order that record.axisNames must have, since values
        // and names are matched by index alone.
        std::vector<double> values = {linear.x, linear.y, linear.z};
        values.insert(values.end(), angles.begin(), angles.end());
        // Must stop here on a mismatch, because the loop below indexes the names by the number of
        // values. An ASSERT leaves only this helper, and the calling test goes on with its next
        // machine.
        ASSERT_EQ(record.axisNames.size(), values.size());
        for (std::size_t index = 0; index < values.size(); ++index)
            processor.SetAxisValue(record.axisNames[index], values[index], true);

        // The tree's own answer: where the tool stands relative to the workpiece after all axes
        // have moved.
        const Transform tool(processor.GetRelativeObjectTransform(record.toolName, record.workpieceName));
        // The tool points along its own Z. The direction goes through the tool's transform and
        // then through the workpiece transform, which brings it into the frame that
        // GetDirectionOnPart answers in.
        Point3 direction{0, 0, 1};
        direction.Transform(tool, true);
        direction.Transform(place, true);
        // Places are floats; some of them are a few metres away, and more where turned slides nearly lie in one plane.
        ASSERT_LT(GetLength(tool.GetTranslation() - tip), 1e-6 * std::max(5000.0, GetLength(linear)));
        // For unit vectors a difference of 1e-5 is an angle of about 0.0006 degrees. The bound for
        // the position above is 0.005 at the least, from 1e-6 times 5000, and grows with the
        // linear values once these exceed 5000.
        ASSERT_LT(GetLength(direction - GetDirectionOnPart(machine, machine.GetSpindleDirection(), angles)), 1e-5);
    }
}

/// Takes the axes for a walk, and posts what the tool has done to the workpiece: it does so again.
void ExpectToolpathAgain(const Machine& definition, const vxPostDefinitionRecord& record)
{
    // Axis values are not compared, since a five-axis machine can often reach one pose with two
    // different sets of angles. What counts is that the posted values bring the tool to the same
    // position and direction.
    rovan::vxMachineKinematicsProcessor processor(definition, nullptr);
    processor.ResetAxes();
    processor.RefreshCoordinateTransforms();
    // Moves the tree to the given axis values and returns the tool's pose on the workpiece. It
    // serves both to create the toolpath and to check the posted steps, so both are measured in
    // the same frame.
    const auto place = [&](const Point3& linear, std::span<const double> angles)
    {
        std::vector<double> values = {linear.x, linear.y, linear.z};
        values.insert(values.end(), angles.begin(), angles.end());
        for (std::size_t index = 0; index < values.size(); ++index)
            processor.SetAxisValue(record.axisNames[index], values[index], true);
        return Transform(processor.GetRelativeObjectTransform(record.toolName, record.workpieceName));
    };
    // The third column of the matrix is the tool's Z axis as seen from the workpiece.
    const auto getDirection = [](const Transform& tool) { return Point3{tool(0, 2), tool(1, 2), tool(2, 2)}; };

    std::mt19937 random(1);
    const auto getNumber = [&](double limit) { return std::uniform_real_distribution<>(-limit, limit)(random); };
    // The parameters are made for the units of the machine, so that lengths among them fit its
    // coordinates.
    const auto solver =
        post::MakePoseSolver(*record.machine, {.parameters = post::vxQDLParam(record.machine->GetUnits())});
    // Twenty separate walks of twenty moves, each from a new random start; one solver serves them
    // all.
    for (int count = 0; count < 20; ++count)
    {
        cadcam::vxToolPath toolpath;
        std::vector<double> angles(record.machine->GetRotaryAxes().size());
        std::ranges::generate(angles, [&] { return getNumber(170); });
        Point3 linear{getNumber(200), getNumber(200), getNumber(200)};
        for (int index = 0; index < 20; ++index)
        {
            const Transform tool = place(linear, angles);
            toolpath.AddMove(
                misc::MakeAutoPointer<cadcam::vx3axMove>(tool.GetTranslation(), getDirection(tool), 800.0));
            // Small steps of at most 5 along each slide and 3 degrees around each rotary axis make
            // neighbouring poses follow each other as in a real toolpath, unlike the unrelated
            // poses of ExpectEqualPoses.
            linear = linear + Point3{getNumber(5), getNumber(5), getNumber(5)};
            for (double& angle : angles)
                angle += getNumber(3);
        }
        // Runs beside the posted steps and advances only for those that stem from a move of the
        // toolpath.
        auto move = toolpath.begin();
        for (const post::PostedStep& step : post::PostToolpath(toolpath, *solver, {}))
        {
            // Inserted steps lie between the moves and have no counterpart to compare with;
            // counting them would shift all later comparisons.
            if (step.IsInserted())
                continue;
            const Transform tool = place(step.GetPoint(), step.GetAngles());
            ASSERT_LT(GetLength(tool.GetTranslation() - (*move)->GetPosition()),
                      1e-6 * std::max(5000.0, GetLength(step.GetPoint())));
            // Looser than the bound in ExpectEqualPoses: 2e-4 is about 0.01 degrees, as the angles
            // come from a solver here instead of being given.
            ASSERT_LT(GetLength(getDirection(tool) - (*move)->GetOrientation()), 2e-4);
            ++move;
        }
        // No move may be lost: each one needs exactly one step that isn't inserted.
        ASSERT_EQ(move, toolpath.end());
    }
}

// Initialised before the table of machines below, which uses these constants; within one file,
// initialisation follows the order of definition.
const Point3 X{1, 0, 0};
const Point3 Y{0, 1, 0};
const Point3 Z{0, 0, 1};
const Transform Vice = Move(30, -20, 50);
const Transform Spindle = Move(0, 0, 400);

// The rotary names in the posted lists go along the path from the workpiece to the tool. On the
// trunnion A carries C, so C comes first; on the fork head C carries A, and C is first again; with
// one on each side, the table's axis leads. Keep to this order in new entries, as detected names
// are compared with it. A new machine is picked up by all tests that loop over this table.
const MachineCase Machines[] = {
    {"mill with two transforms at each end",
     {{Slide("Y", -Y), Slide("X", -X)}, {Vice, Rotate(Z, 30)}},
     {{Slide("Z", Z)}, {Spindle, Move(5, 0, 7)}},
     {"X", "Y", "Z"},
     vxMachDef::ThreeAxis},
    {"slanted slide",
     {{Slide("Z", Z)}, {Vice}},
     {{Slide("X", X), Slide("Y", {0, 0.6, 0.8})}, {Spindle}},
     {"X", "Y", "Z"},
     vxMachDef::ThreeAxis},
    {"dividing head",
     {{Slide("X", X), Turn("A", X, {0, 10, 60})}, {Vice}},
     {{Slide("Y", Y), Slide("Z", Z)}, {Spindle}},
     {"X", "Y", "Z", "A"},
     vxMachDef::FourAxis},
    {"swivelling head",
     {{Slide("X", X)}, {Vice}},
     {{Slide("Y", Y), Slide("Z", Z), Turn("B", Y, {0, 3, 500})}, {Spindle}},
     {"X", "Y", "Z", "B"},
     vxMachDef::FourAxis},
    {"trunnion",
     {{Turn("A", -X, {0, 5, 20}), Turn("C", -Z, {1, 2, 3})}, {Vice, Rotate(X, 10)}},
     {{Slide("Y", Y), Slide("X", X), Slide("Z", Z)}, {Spindle}},
     {"X", "Y", "Z", "C", "A"},
     vxMachDef::FiveAxis},
    {"table and head",
     {{Slide("Y", Y), Turn("C", Z, {1, 2, 3})}},
     {{Slide("X", X), Slide("Z", Z), Turn("B", -Y, {10, 0, 500})}, {Spindle}},
     {"X", "Y", "Z", "C", "B"},
     vxMachDef::FiveAxis},
    {"fork head",
     {{}, {Vice}},
     {{Slide("X", X), Slide("Y", Y), Slide("Z", Z), Turn("C", Z, {4, 5, 0}), Turn("A", X, {0, 6, 600})}, {Spindle}},
     {"X", "Y", "Z", "C", "A"},
     vxMachDef::FiveAxis},
    {"fork head above a part that nothing carries",
     {},
     {{Slide("X", X), Slide("Y", Y), Slide("Z", Z), Turn("C", Z, {4, 5, 0}), Turn("A", X, {0, 6, 600})}, {Spindle}},
     {"X", "Y", "Z", "C", "A"},
     vxMachDef::FiveAxis},
    {"nutating head and a spindle that lies",
     {{Slide("Y", Y)}, {Vice}},
     {{Slide("X", X), Slide("Z", Z), Turn("C", Z, {4, 5, 0}), Turn("B", {0, 0.6, 0.8}, {0, 6, 600})},
      {Spindle, Rotate(Y, 90)}},
     {"X", "Y", "Z", "C", "B"},
     vxMachDef::FiveAxis},
    {"slide on a turning table",
     {{Turn("C", Z, {1, 2, 3}), Slide("X", X)}, {Vice}},
     {{Slide("Y", Y), Slide("Z", Z), Turn("B", Y, {10, 0, 500})}, {Spindle}},
     {"X", "Y", "Z", "C", "B"},
     vxMachDef::FiveAxis},
    {"slides between turning tables",
     {{Turn("A", X, {0, 5, 20}), Slide("Y", Y), Turn("C", Z, {1, 2, 3}), Slide("X", {0.8, 0.6, 0})}, {Vice}},
     {{Slide("Z", Z)}, {Spindle}},
     {"X", "Y", "Z", "C", "A"},
     vxMachDef::FiveAxis},
    {"quill in a fork head",
     {{Slide("Y", Y)}, {Vice}},
     {{Slide("X", X), Turn("C", Z, {4, 5, 0}), Turn("A", X, {0, 6, 600}), Slide("Z", Z)}, {Spindle}},
     {"X", "Y", "Z", "C", "A"},
     vxMachDef::FiveAxis},
    {"saw",
     {{Turn("D", Y, {7, 8, 9})}, {Vice}},
     {{Slide("X", X), Slide("Y", Y), Slide("Z", Z), Turn("C", Z, {4, 5, 0}), Turn("A", X, {0, 6, 600})}, {Spindle}},
     {"X", "Y", "Z", "D", "C", "A"},
     vxMachDef::ChainSaw},
};

// Detection without any post definition: type, names and poses have to follow from the tree alone.
TEST(vxMachDefReader, FindsTheAxesOfAnyMachine)
{
    for (const MachineCase& each : Machines)
        for (const bool headFirst : {false, true})
        {
            SCOPED_TRACE(testing::Message() << each.name << (headFirst ? ", head first" : ""));
            const Machine definition = Load(each, headFirst);
            const vxPostDefinitionRecord record = vxMachDefReader::Read(*definition);
            // The type depends on the axes found, not on the order of the branches in the file.
            EXPECT_EQ(record.machine->GetMachineType(), each.type);
            EXPECT_EQ(record.axisNames, Names(each.posted.begin(), each.posted.end()));
            ExpectEqualPoses(definition, record);
            if (each.type != vxMachDef::ChainSaw) // whose moves have a side, too
                ExpectToolpathAgain(definition, record);
        }
}

/// The axes of a machine as its post definition lists them.
std::vector<GenericAxis> ListAxes(const MachineCase& machine)
{
    std::vector<GenericAxis> axes;
    // Appends the axes of one branch; the position says on which side of the machine they are.
    const auto add = [&](const Branch& branch, GenericAxis::Position position)
    {
        for (const Axis& axis : branch.axes)
        {
            // Each axis must be named in posted. A name that isn't there would get the index past
            // the end and with it a wrong order.
            const auto place = std::ranges::find(machine.posted, axis.name) - machine.posted.begin();
            // A table slide moves the workpiece, so the tool moves the other way relative to it.
            // The Y of the first mill runs along -Y in the tree and is listed along +Y. Rotary
            // axes keep the direction they have in the tree.
            const bool isReversed = !axis.isRotary && position == Table;
            // The remainder numbers slides and rotary axes separately: X, Y, Z at 0, 1, 2 become
            // 0, 1, 2, and rotary axes at 3, 4, 5 become 0, 1, 2 again.
            axes.push_back({.name = axis.name,
                            .type = axis.isRotary ? GenericAxis::Type::Rotation : GenericAxis::Type::Translation,
                            .order = static_cast<GenericAxis::Order>(place % 3),
                            .position = position,
                            .direction = isReversed ? -axis.direction : axis.direction,
                            .point = axis.centre,
                            .minimum = -170,
                            .maximum = 160});
        }
    };
    // Head before table, whatever the posted order; which axis is which follows from the order and
    // the name, not from the place in this list.
    add(machine.head, Head);
    add(machine.table, Table);
    return axes;
}

// Describes the machine completely, but leaves the detection mode to the caller, who has to set it
// before handing the definition over.
Definition MakePostDefinition(const MachineCase& machine, const Point3& spindleDirection)
{
    Definition definition;
    definition.name = u"p";
    definition.machineType =
        machine.type == vxMachDef::ChainSaw ? Definition::MachineType::Contour : Definition::MachineType::Mill;
    definition.axes = ListAxes(machine);
    definition.axisOrderNames.assign(machine.posted.begin(), machine.posted.end());
    definition.toolName = u"tool";
    definition.toolSpindleDirection = spindleDirection;
    // The key must equal toolName above, and the direction is the same in both places.
    definition.spindles[u"tool"] = {spindleDirection, Point3{0, 1, 0}};
    return definition;
}

/// Exchanges the first rotary axis with the second.
void ExchangeRotaryAxes(Definition& definition)
{
    // Three slides and at least two rotary axes are needed for an exchange; smaller machines stay
    // as they are, so their exchanged run repeats the plain one.
    if (definition.axisOrderNames.size() < 5)
        return;
    // Names and orders must change together, or the two descriptions of the sequence would
    // contradict each other. The saw turns from X, Y, Z, D, C, A into X, Y, Z, C, D, A: the third
    // rotary axis keeps its place.
    std::swap(definition.axisOrderNames[3], definition.axisOrderNames[4]);
    for (GenericAxis& axis : definition.axes)
        if (axis.type == GenericAxis::Type::Rotation && axis.order != GenericAxis::Order::Third)
            axis.order =
                axis.order == GenericAxis::Order::First ? GenericAxis::Order::Second : GenericAxis::Order::First;
}

/// Also in files of older versions, where only one transform counts between the last axis and each end.
TEST(vxMachDefReader, MovesWithTransformsAroundTheAxes)
{
    // Tells whether more than one transform stands between the last axis and the object. A branch
    // without axes has its stand there too, hence the extra 1: the fork head's table has the stand
    // and the vice, which makes 2, so it is left out for version 1.7.
    const auto hasMore = [](const Branch& branch) { return branch.places.size() + (branch.axes.empty() ? 1 : 0) > 1; };
    // Copied, because the stands are changed below while the shared table must stay as it is for
    // the other tests.
    for (MachineCase each : Machines)
        for (const std::string version : {"1.7", "1.8"})
        {
            if (version == "1.7" && (hasMore(each.table) || hasMore(each.head)))
                continue;
            SCOPED_TRACE(each.name + (" " + version));
            // The stands lie outside the axes, so they shift the slides and the centres of
            // rotation along with everything else in the branch.
            each.table.stand = Move(0, 40, 5);
            each.head.stand = Move(10, 0, 300);
            const Machine definition = Load(each, false, version);
            const vxPostDefinitionRecord detected = vxMachDefReader::Read(*definition);
            ExpectEqualPoses(definition, detected);
            // The spindle direction is taken from the detected machine, since it isn't part of the
            // case; for the spindle that lies it isn't Z.
            Definition wanted = MakePostDefinition(each, detected.machine->GetSpindleDirection());
            wanted.detectionMode = Definition::DetectionMode::AutodetectSemiautomatic;
            // The same loaded machine is read a second time, now guided by the definition, and has
            // to give the same poses as the free detection.
            definition->SetPostDefinitions({wanted});
            ExpectEqualPoses(definition, vxMachDefReader::Read(*definition));
        }
}

// The names in the post definition decide which axes are posted. Whichever rotary axis is named
// first, the poses must come out right.
TEST(vxMachDefReader, TakesNamedAxesInAnyOrder)
{
    for (const MachineCase& each : Machines)
        for (const bool exchanged : {false, true})
        {
            SCOPED_TRACE(testing::Message() << each.name << (exchanged ? ", exchanged" : ""));
            const Machine definition = Load(each, false);
            const Point3 spindle = vxMachDefReader::Read(*definition).machine->GetSpindleDirection();
            Definition wanted = MakePostDefinition(each, spindle);
            wanted.detectionMode = Definition::DetectionMode::AutodetectSemiautomatic;
            if (exchanged)
                ExchangeRotaryAxes(wanted);
            definition->SetPostDefinitions({wanted});
            const vxPostDefinitionRecord record = vxMachDefReader::Read(*definition);
            // The axis names aren't compared here. ExpectEqualPoses uses them to set the axes, so
            // names that don't fit the machine's order of angles show up as wrong poses.
            EXPECT_EQ(record.machine->GetMachineType(), each.type);
            ExpectEqualPoses(definition, record);
        }
}

/// What moves all axes of the head or the table isn't listed, but counts.
TEST(vxMachDefReader, BuildsTheMachineThatIsListed)
{
    for (MachineCase each : Machines)
        for (const bool isMoved : {false, true})
        {
            SCOPED_TRACE(testing::Message() << each.name << (isMoved ? ", moved" : ""));
            if (isMoved)
            {
                // Such a shift is missing from the listed axes, whose centres are those without
                // the stand; the reader has to find it in the tree.
                each.table.stand = Move(0, 40, 5);
                each.head.stand = Move(10, 0, 300);
            }
            const Machine definition = Load(each, false);
            const auto detected = vxMachDefReader::Read(*definition);
            Definition wanted = MakePostDefinition(each, detected.machine->GetSpindleDirection());
            // In this mode the machine is built from the listed axes instead of being detected.
            wanted.detectionMode = Definition::DetectionMode::ManualMode;
            const auto positions = detected.machine->GetPositions();
            // One of the first two rotary axes is on the table and the other on the head, as on
            // the saw with D and C.
            const bool isMixed = positions.size() >= 2 && positions[0] != positions[1];
            // The list is deliberately in the wrong order for these machines. The names expected
            // below are still the posted ones, so the table's axis has to come first however the
            // list is numbered.
            if (isMixed)
                ExchangeRotaryAxes(wanted);
            // With two rotary axes and the first on the head, both are on the head: the fork
            // heads, the nutating head and the quill. Only the outer one, which is posted first,
            // gets another point.
            if (positions.size() == 2 && positions[0] == Head)
                for (GenericAxis& axis : wanted.axes) // such points count from the inner axis
                    if (axis.name == misc::vxstring(each.posted[3]))
                        axis.point = detected.machine->GetRotaryAxes()[0].point;
            definition->SetPostDefinitions({wanted});
            const vxPostDefinitionRecord record = vxMachDefReader::Read(*definition);
            EXPECT_EQ(record.axisNames, Names(each.posted.begin(), each.posted.end()));
            ExpectEqualPoses(definition, record);
        }
}

/// Whoever lists an axis that a locked one carries gives the direction that it has there.
TEST(vxMachDefReader, TakesListedDirectionsAsTheyAre)
{
    // Comparing through a string_view compares the text; two plain character pointers would be
    // compared as addresses.
    const auto* const each =
        std::ranges::find(Machines, std::string_view("slide on a turning table"), &MachineCase::name);
    const Machine definition = Load(*each, false);
    // The same list is read twice, once with C free to turn and once with C held at 90 degrees by
    // equal limits.
    for (const bool isLocked : {false, true})
    {
        Definition wanted = MakePostDefinition(*each, Z);
        wanted.detectionMode = Definition::DetectionMode::ManualMode;
        for (GenericAxis& axis : wanted.axes)
            if (axis.name == u"C" && isLocked)
                axis.minimum = axis.maximum = 90;
        definition->SetPostDefinitions({wanted});
        // Unequal to isLocked means that the slide counts as carried exactly when C can turn. Once
        // C is locked, nothing that turns is left below the slide, and its listed direction holds
        // for good.
        EXPECT_NE(vxMachDefReader::Read(*definition).machine->GetLinearAxes().AreCarried(), isLocked);
    }
}

/// A machine whose third rotary axis stands at one angle, somewhere between the others.
MachineCase MakeMachineWithFixedAxis(const char* name, const Branch& table, const Branch& head,
                                     const std::string& first, const std::string& second)
{
    // F comes last, so ListAxes gives it the third order among the rotary axes. The type is still
    // five-axis, because an axis that stands still doesn't count.
    return {name, table, head, {"X", "Y", "Z", first, second, "F"}, vxMachDef::FiveAxis};
}

TEST(vxMachDefReader, TurnsWhatAFixedThirdAxisCarries)
{
    const std::vector<Axis> slides = {Slide("X", X), Slide("Y", Y), Slide("Z", Z)};
    // Oblique and away from the origin, so that at 30 degrees it both tilts and shifts what it
    // carries; an error in either shows in the poses.
    const Axis fixed = Turn("F", {0.6, 0, 0.8}, {50, 20, 10});
    // Takes the first list by value and extends that copy, which leaves the slides unchanged for
    // the next case.
    const auto join = [](std::vector<Axis> axes, const std::vector<Axis>& more)
    {
        axes.insert(axes.end(), more.begin(), more.end());
        return axes;
    };
    const Axis c = Turn("C", Z, {4, 5, 0});
    const Axis a = Turn("A", X, {0, 6, 60});
    // The fixed axis stands at every kind of place: outside, between and inside the moving axes,
    // on either side, and below slides. The last two cases name the head's A before the table's C,
    // against the order that detection gives, which is allowed for named axes.
    const MachineCase cases[] = {
        MakeMachineWithFixedAxis("below the table", {{fixed, a, c}, {Vice}}, {slides, {Spindle}}, "C", "A"),
        MakeMachineWithFixedAxis("within the table", {{a, fixed, c}, {Vice}}, {slides, {Spindle}}, "C", "A"),
        MakeMachineWithFixedAxis("on the table", {{a, c, fixed}}, {slides, {Spindle}}, "C", "A"),
        MakeMachineWithFixedAxis("above the head", {{}, {Vice}}, {join(slides, {fixed, c, a}), {Spindle}}, "C", "A"),
        MakeMachineWithFixedAxis("at the tool", {{}, {Vice}}, {join(slides, {c, a, fixed})}, "C", "A"),
        MakeMachineWithFixedAxis(
            "below slides", {{fixed, slides[0], a, c}, {Vice}}, {{slides[1], slides[2]}, {Spindle}}, "C", "A"),
        MakeMachineWithFixedAxis(
            "above a quill", {{c}, {Vice}}, {{slides[0], slides[1], fixed, a, slides[2]}, {Spindle}}, "A", "C"),
        MakeMachineWithFixedAxis("beside a table", {{c}, {Vice}}, {join(slides, {a, fixed}), {Spindle}}, "A", "C"),
    };
    // At 0 degrees the fixed axis changes nothing, yet it must still be recognised; at 30 degrees
    // its effect has to be worked into the axes it carries.
    for (const MachineCase& each : cases)
        for (const double angle : {0.0, 30.0})
        {
            SCOPED_TRACE(testing::Message() << each.name << " at " << angle);
            const Machine definition = Load(each, false);
            // Z is the spindle direction with F at zero. Where F sits on the head, 30 degrees tilt
            // the tool away from it, and the reader has to account for that.
            Definition wanted = MakePostDefinition(each, Z);
            wanted.detectionMode = Definition::DetectionMode::AutodetectSemiautomatic;
            for (GenericAxis& axis : wanted.axes)
                if (axis.name == u"F")
                    axis.minimum = axis.maximum = angle;
            definition->SetPostDefinitions({wanted});
            const vxPostDefinitionRecord record = vxMachDefReader::Read(*definition);
            // The fixed axis is reported apart with its angle, which ExpectEqualPoses needs to put
            // the tree into the same state.
            EXPECT_EQ(record.fixedAxis, std::pair(misc::vxstring(u"F"), angle));
            EXPECT_EQ(record.machine->GetMachineType(), each.type);
            ExpectEqualPoses(definition, record);
        }
}

/// A machine whose post definition names the axes X, Y and Z. They are written from the outermost on.
Machine LoadNamed(const std::string& elements)
{
    const MachineFolder folder;
    folder.Write(elements);
    Machine definition = folder.Read({.loadMeshes = false, .createMissingStocks = false});
    // Gives only names and no list of axes, so the reader has to find directions and sides in the
    // tree by itself.
    Definition wanted;
    wanted.detectionMode = Definition::DetectionMode::AutodetectSemiautomatic;
    wanted.machineType = Definition::MachineType::Mill;
    wanted.axisOrderNames = {u"X", u"Y", u"Z"};
    wanted.toolName = u"tool";
    definition->SetPostDefinitions({wanted});
    return definition;
}

// Whether a named axis belongs to the head or the table depends on the posted tool, even if the
// axis also carries another one.
TEST(vxMachDefReader, SeesNamedAxesFromTheToolThatIsPosted)
{
    const std::string tool = Geometry("tool", R"(objtype="tool")");
    const std::string workpiece = Geometry("workpiece", R"(objtype="workpiece")");
    const std::string x = Print(Slide("X", X));
    const std::string y = Print(Slide("Y", Y));
    const std::string z = Print(Slide("Z", Z));

    // A second spindle carries a drill of its own beside the workpiece.
    const std::string drill = Geometry("drill", R"(objtype="tool")");
    // X and Y carry the posted tool, while Z carries the drill and the workpiece.
    const Machine definition = LoadNamed(x + y + tool + "</axis></axis>" + z + drill + workpiece + "</axis>");
    const vxPostDefinitionRecord record = vxMachDefReader::Read(*definition);
    // In the order X, Y, Z: only Z moves the workpiece, so only its direction is reversed.
    EXPECT_EQ(record.areReversed, (std::array{false, false, true}));
    ExpectEqualPoses(definition, record);

    // Here Z carries the tool as well as the workpiece. It never changes the place of one relative
    // to the other, so it can't serve as the third slide.
    const Machine common = LoadNamed(z + x + y + tool + "</axis></axis>" + workpiece + "</axis>");
    EXPECT_THAT([&] { static_cast<void>(vxMachDefReader::Read(*common)); },
                Raises<post::vxPostException>(codes::MissingTranslationAxis));
}

/// @param more to be added to the file
Machine LoadSample(const std::string& name, const std::string& more = {})
{
    std::string text = ReadBytes(DataFile("../samples/machines/" + name + "/" + name + ".xml"));
    // Goes in before the last closing tag, inside the root element. With nothing to add, the
    // sample is read unchanged.
    text.insert(text.rfind("</machine_definition>"), more);
    const MachineFolder folder;
    WriteBytes(folder.GetSystemPath("machine.xml"), text);
    return folder.Read({.loadMeshes = false});
}

/// From the page by which people write their machines.
std::string GetExampleOfPostDefinition()
{
    const std::string page = ReadBytes(DataFile("../docs/machine-files.md"));
    // The line break in the search text finds the block that starts a line and passes over
    // mentions within a sentence. The example ends at the next code fence, so the page must keep
    // the whole definition in one block.
    const std::size_t start = page.find("\n<post_definition>");
    return page.substr(start, page.find("```", start) - start);
}

TEST(vxMachDefReader, KnowsTheSampleMachines)
{
    // These samples have no post definition added, so they rest on detection from their own files.
    for (const std::string name : {"mill3", "trunnion5", "gantry5", "millturn"})
    {
        SCOPED_TRACE(name);
        const Machine definition = LoadSample(name);
        ExpectEqualPoses(definition, vxMachDefReader::Read(*definition));
    }

    // A wire has its slides at both ends, so there is no third one between it and the part.
    EXPECT_THAT([] { static_cast<void>(vxMachDefReader::Read(*LoadSample("wireedm"))); },
                Raises<post::vxPostException>(codes::MissingTranslationAxis));

    // Reads the documented example against the machine it is written for, which keeps the page and
    // the reader in agreement.
    const Machine described = LoadSample("millturn", GetExampleOfPostDefinition());
    const vxPostDefinitionRecord record = vxMachDefReader::Read(*described, {.identifier = u"main spindle"});
    EXPECT_EQ(record.machine->GetTurningType(), 1);
    ExpectEqualPoses(described, record);
}

/// A turret only brings tools into place, wherever it starts.
TEST(vxMachDefReader, LeavesTurretsWhereTheyStart)
{
    // The sample is edited as text, so these tests depend on how its attributes are spelled and
    // spaced.
    std::string text = ReadBytes(DataFile("../samples/machines/millturn/millturn.xml"));
    for (const int start : {0, 60})
    {
        // Each start is put into a fresh copy; otherwise the second pass would add the attribute
        // twice.
        std::string turned = text;
        turned.insert(turned.find(" valuetype=\"discrete_stepped\""),
                      " initial_value=\"" + std::to_string(start) + "\"");
        const MachineFolder folder;
        WriteBytes(folder.GetSystemPath("machine.xml"), turned);
        const Machine definition = folder.Read({.loadMeshes = false});
        const vxPostDefinitionRecord record = vxMachDefReader::Read(*definition);
        // The turret T must not appear among the posted axes, although it is a rotary axis of the
        // machine.
        EXPECT_EQ(record.axisNames, (std::vector<misc::vxstring>{u"X", u"Y", u"Z", u"C1"}));
        // T is held at its initial value, 0 or 60, and not simply at zero.
        EXPECT_EQ(record.fixedAxis, std::pair(misc::vxstring(u"T"), static_cast<double>(start)));
        ExpectEqualPoses(definition, record);
    }

    // One that is only measured in fine steps turns as any other axis.
    const std::string steps = "step=\"30\"";
    // Changes the original text, which is fine only because the loop above is finished with it.
    text.replace(text.find(steps), steps.size(), "step=\"0.001\"");
    const MachineFolder folder;
    WriteBytes(folder.GetSystemPath("machine.xml"), text);
    const Machine definition = folder.Read({.loadMeshes = false});
    EXPECT_THAT([&] { static_cast<void>(vxMachDefReader::Read(*definition)); }, Raises(codes::EqualRotationDirections));
}

/// Old machines have their post definition in a file of its own.
TEST(vxMachDefReader, TakesTheFileBesideAnOldMachine)
{
    const auto* const each = std::ranges::find(Machines, std::string_view("trunnion"), &MachineCase::name);
    const MachineFolder folder;
    const std::string elements = Print(each->table, "workpiece") + Print(each->head, "tool");
    // The maximum tells which source was used: 12 comes from the binary file, which wins for
    // version 1.4, and 160 from the XML, which wins for version 1.8.
    for (const auto& [version, maximum] : {std::pair{"1.4", 12}, std::pair{"1.8", 160}})
    {
        folder.Write(elements, std::string("units=\"metric\" version=\"") + version + "\"");
        // There must be no binary file in the folder yet, so that this record comes from the XML
        // alone.
        const auto detected = vxMachDefReader::ReadFile(folder.GetPath());
        SCOPED_TRACE(version);
        EXPECT_EQ(detected.machine->GetRotaryAxes()[1].maximum, 160);
        // Marks the machine that goes into the binary file. Apart from this limit it equals the
        // detected one, so nothing else could tell the two sources apart.
        detected.machine->GetRotaryAxes()[1].maximum = 12;
        // The values follow each other without names, so their order and types are the format
        // itself and have to match what the reader expects.
        const std::string binary = "KVR " + ToBytes(2003,
                                                    true,
                                                    true,
                                                    *detected.machine,
                                                    detected.axisNames,
                                                    vxGenericPostDef::DetectionMode::ManualMode,
                                                    detected.dynamics);
        WriteBytes(folder.GetSystemPath("machine.kvr"), binary);
        const auto record = vxMachDefReader::ReadFile(folder.GetPath());
        EXPECT_EQ(record.machine->GetRotaryAxes()[1].maximum, maximum) << version;
        EXPECT_EQ(record.axisNames, detected.axisNames);
        // Clears the folder for the next version, whose first read would otherwise find this file.
        std::filesystem::remove(folder.GetSystemPath("machine.kvr"));
    }
    // The loop has removed the file by now, so naming it directly has to end in an error.
    EXPECT_THAT([&] { static_cast<void>(vxMachDefReader::ReadFile(folder.GetPath("machine.kvr"))); }, Raises(5300));
}

/// Nothing else says which axes of a lathe are for posting, if its turret may stand at any angle.
TEST(vxMachDefReader, TakesTheFileBesideAMachineThatItCantRead)
{
    // Provides a correct record of the same lathe, which is later stored as the binary file and
    // serves as the expected result.
    const vxPostDefinitionRecord known =
        vxMachDefReader::Read(*LoadSample("millturn", GetExampleOfPostDefinition()), {.identifier = u"main spindle"});
    const MachineFolder folder;
    std::string text = ReadBytes(DataFile("../samples/machines/millturn/millturn.xml"));
    const std::string steps = " valuetype=\"discrete_stepped\"";
    // Without this attribute the turret is no longer held where it starts, and detection fails.
    text.erase(text.find(steps), steps.size());
    WriteBytes(folder.GetSystemPath("machine.xml"), text);
    const auto read = [&](const misc::vxstring& identifier = {})
    { return vxMachDefReader::ReadFile(folder.GetPath(), {.identifier = identifier}); };
    // Has to run before the binary file is written: it proves that the XML alone can't be read.
    EXPECT_THAT([&] { static_cast<void>(read()); }, Raises(codes::EqualRotationDirections));
    WriteBytes(folder.GetSystemPath("machine.kvr"),
               "KVR " + ToBytes(2003,
                                true,
                                true,
                                *known.machine,
                                known.axisNames,
                                vxGenericPostDef::DetectionMode::ManualMode,
                                known.dynamics));
    // With the file in place the same call succeeds and returns what was stored.
    EXPECT_EQ(read().axisNames, known.axisNames);
    EXPECT_EQ(read().machine->GetTurningType(), 1);
    // The fallback doesn't hide a wrong request: settings asked for by a name that isn't known
    // still raise an error.
    EXPECT_THAT([&] { static_cast<void>(read(u"other")); }, Raises(codes::UnknownPostSettings));
}

TEST(vxMachDefReader, LeavesTheMachineAsItIs)
{
    // The tool hangs on a head in the magazine, and Z ends in an empty mount. The machine is
    // complete only while the head is mounted, so reading has to combine the two and leave the
    // tree as it was.
    const MachineFolder folder;
    folder.Write(R"(
        <axis id="X" type="translation" x="1" y="0" z="0"><axis id="Y" type="translation" x="0" y="1" z="0">
            <transform id="nest" initialvalue="1,0,0,5,0,1,0,0,0,0,1,0,0,0,0,1">)" +
                 Geometry("workpiece", R"(objtype="workpiece")") + R"(</transform></axis></axis>
        <axis id="Z" type="translation" x="0" y="0" z="1"><transform id="mount" objtype="mountadapter" initialvalue="1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1"/></axis>
        <magazine><head name="angled"><axis id="B" type="rotation" x="0" y="1" z="0" rzx="0" rzy="0" rzz="9">)" +
                 Geometry("tool", R"(objtype="tool")") + "</axis></head></magazine>");
    const Machine definition = folder.Read({.loadMeshes = false, .createMissingStocks = false});
    // Lists the tree from the top down; a head that stayed mounted, or an object that was lost,
    // would change this list.
    const auto getNames = [&]
    {
        Names names;
        for (const auto& [object, parent] : definition->GetTreeTopDown({}))
            names.push_back(object->GetName());
        return names;
    };
    const Names before = getNames();
    // Both entries ask for the same head, and the second wants it on a plain transform. The first
    // entry alone is valid.
    const vxMachDefReader::Mountings mountings = {{u"mount", u"angled"}, {u"nest", u"angled"}};
    // B is part of the mounted head, so its presence shows that the mounting took effect for this
    // read.
    EXPECT_EQ(vxMachDefReader::Read(*definition, {.mountings = {mountings[0]}}).axisNames,
              (Names{u"X", u"Y", u"Z", u"B"}));
    EXPECT_EQ(getNames(), before);
    EXPECT_THAT([&] { static_cast<void>(vxMachDefReader::Read(*definition, {.mountings = mountings})); },
                testing::Throws<misc::vxException>());
    // The harder case: the tree must also be as before when reading ends with an exception.
    EXPECT_EQ(getNames(), before);
}

TEST(vxMachDefReader, SaysWhyThereIsNoMachine)
{
    const std::string tool = Geometry("tool", R"(objtype="tool")");
    const std::string workpiece = Geometry("workpiece", R"(objtype="workpiece")");
    // Wraps the object in one axis after another, so the first letter is the innermost. For XY the
    // tool sits in X and X in Y.
    const auto axes = [](const std::string& names, const std::string& object)
    {
        std::string text = object;
        for (const char name : names)
        {
            // A to D turn and all other letters slide. X and Y point along their own axes, and
            // every other letter along Z, so W is parallel to Z.
            const bool isRotary = std::string("ABCD").find(name) != std::string::npos;
            const std::string value(1, name);
            text = "<axis id=\"" + value + "\" type=\"" + (isRotary ? "rotation" : "translation") + "\" x=\"" +
                   (name == 'X' ? "1" : "0") + "\" y=\"" + (name == 'Y' ? "1" : "0") + "\" z=\"" +
                   (name == 'X' || name == 'Y' ? "0" : "1") + "\" rzx=\"0\" rzy=\"0\" rzz=\"0\">" + text + "</axis>";
        }
        return text;
    };
    // Names its settings but says nothing about axes, so these still have to be detected.
    const std::string automatic = "<post_definition><post_settings id=\"p\"/></post_definition>";
    // Each case gives a machine, the error it must raise and, where it matters, the settings to
    // ask for. The last two differ in kind: one has settings called p while q is wanted, the other
    // has none at all.
    const struct
    {
        const char* name;
        std::string elements;
        std::uint32_t error;
        const char* identifier = "";
    } cases[] = {
        {"no axes", tool + workpiece, codes::MissingTranslationAxis},
        {"an axis apart", axes("XY", tool) + axes("Z", "") + workpiece, codes::MissingTranslationAxis},
        {"one that carries both", axes("Z", axes("XY", tool) + workpiece), codes::MissingTranslationAxis},
        {"four slides", axes("XYZW", tool) + workpiece, codes::TooManyAxesToDetect},
        {"four turns", axes("XYZABCD", tool) + workpiece, codes::TooManyAxesToDetect},
        {"four turns and a post definition", axes("XYZABCD", tool) + workpiece + automatic, codes::TooManyAxesToDetect},
        {"a turned slide",
         R"(<transform id="t" initialvalue="0,-1,0,0,1,0,0,0,0,0,1,0,0,0,0,1">)" + axes("XYZ", tool) + "</transform>" +
             workpiece,
         codes::UnsupportedTransform},
        {"unknown post definition", axes("XYZ", tool) + workpiece + automatic, codes::UnknownPostSettings, "q"},
        {"no post definition", axes("XYZ", tool) + workpiece, codes::UnknownPostSettings, "p"},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.name);
        const MachineFolder folder;
        folder.Write(each.elements);
        const Machine definition = folder.Read({.loadMeshes = false, .createMissingStocks = false});
        // The exact code is compared, so a machine that fails for another reason than the intended
        // one doesn't pass.
        EXPECT_THAT([&] { static_cast<void>(vxMachDefReader::Read(*definition, {.identifier = each.identifier})); },
                    Raises<post::vxPostException>(each.error));
    }
}

TEST(vxMachDefReader, BuildsAMachineForEachPostDefinition)
{
    const Machine definition = Load(Machines[0], false);
    // Reads all records anew at each call, so it sees the post definitions set last.
    const auto getNames = [&]
    {
        Names names;
        for (const vxPostDefinitionRecord& record : vxMachDefReader::ReadAll(*definition))
            names.push_back(record.identifier);
        return names;
    };
    // A machine without post definitions still gives one record, and that one has no name.
    EXPECT_EQ(getNames(), Names{u""});
    Definition first(definition->GetUnits());
    first.name = u"first";
    Definition second = first;
    second.name = u"second";
    definition->SetPostDefinitions({first, second});
    // One record for each definition, in the order in which they were set.
    EXPECT_EQ(getNames(), (Names{u"first", u"second"}));
    definition->SetPostDefinitions({first, second, first});
    // Records are chosen by name, so a name that occurs twice is refused, even if both definitions
    // are identical.
    EXPECT_THAT(getNames, Raises<post::vxPostException>(codes::DuplicatePostSettings));
}

TEST(vxMachDefReader, GivesEachRecordAMachineOfItsOwn)
{
    // The loaded machine is gone at the end of this statement, so the record has to hold all it
    // needs by itself.
    const vxPostDefinitionRecord record = vxMachDefReader::Read(*Load(Machines[0], false));
    const vxPostDefinitionRecord copy = record;
    // If both records shared one machine, the change to inches would show in the first record,
    // too.
    copy.machine->SetUnits(measures::vxUnitsFactory::Inch);
    EXPECT_EQ(record.machine->GetUnits(), measures::vxUnitsFactory::Metric);
}

TEST(vxMachDefReader, FindsTheTransformAboveAnObject)
{
    const MachineFolder folder;
    const std::string identity = R"( initialvalue="1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1">)";
    // The part has two transforms above it and the tool only one. The mount stands apart from
    // both.
    folder.Write(
        "<transform id=\"outer\"" + identity + "<transform id=\"the adapter\"" + identity +
        Geometry("part", R"(objtype="workpiece")") + "</transform></transform>" + "<transform id=\"other adapter\"" +
        identity + Geometry("tool", R"(objtype="tool")") + "</transform>" +
        R"(<transform id="mount" objtype="mountadapter" initialvalue="1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1"/><magazine><head name="empty"/></magazine>)");
    const Machine definition = folder.Read({.loadMeshes = false, .createMissingStocks = false});
    definition->AddMagazineTree(u"m");
    const vxMachDefReader::Mountings mountings = {{u"mount", u"m"}};
    // The last argument is false, so a missing transform gives an empty name here instead of an
    // exception.
    const auto find = [&](const char16_t* name, const vxMachDefReader::Mountings& mounted)
    { return vxMachDefReader::FindTransformAbove(*definition, name, mounted, false); };
    // Without mountings the nearest transform is the answer, not the outermost.
    EXPECT_EQ(find(u"part", {}), u"the adapter");
    // With a mounting, the nearest transform is passed over for the next one further out.
    EXPECT_EQ(find(u"part", mountings), u"outer");
    // There is no transform further out here, and the nearest one is still returned.
    EXPECT_EQ(find(u"tool", mountings), u"other adapter");
    EXPECT_EQ(find(u"outer", {}), u"");
    // The same search as the one before, but with the last argument true it raises an error
    // instead of returning an empty name.
    EXPECT_THAT([&] { static_cast<void>(vxMachDefReader::FindTransformAbove(*definition, u"outer", {}, true)); },
                Raises(codes::NoTransformAbove));
}

} // namespace
