/*
 * Compares the tool's place relative to the workpiece, as vxMachineKinematicsProcessor finds it,
 * with a calculation in double precision that needs no matrices. Each MachineKind describes its
 * two chains of joints once; Build makes a definition of them for the processor, and
 * LookFromWorkpiece walks the same joints itself. Random axis values go to both, and
 * ExpectToolInPlace compares four points. A second processor, which works with kinematic lines,
 * has to give the same tool transform as the first.
 */
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>

#include <tests/rovan/machine/model/Objects.h>

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <optional>
#include <random>

/// Where machines of several kinds put their tools, beside a small calculation that takes single points from the tool
/// to the workpiece, joint by joint.

namespace
{

using namespace tests;
using misc::vxstring;
using Point64 = cadcam::vxTPoint3d<double>;

// One step of a chain, either an axis that gets its value in each round or a fixed offset or turn.
struct Joint
{
    enum class Kind
    {
        Slide, ///< by a length along the line
        Turn   ///< by degrees about it
    };

    vxstring name;
    Kind kind;
    // Needn't have length 1, since Move divides by its length: (0, 1, 1) is a line at 45 degrees
    // between y and z.
    Point64 direction;
    // Any point on the line of a Turn; a Slide ignores it.
    Point64 centre = {};
    std::optional<double> fixedValue = {}; ///< none for an axis
};
constexpr auto Slide = Joint::Kind::Slide;
constexpr auto Turn = Joint::Kind::Turn;

/// The joints of both chains stand from the machine's bed outwards.
struct MachineKind
{
    std::string name;
    std::vector<Joint> toTool;
    std::vector<Joint> toWorkpiece;
};

// Axis names have to differ within a machine, across both chains, because Values holds a single
// number for each name. The lathe has the same bed turn of -45 degrees in both chains, which
// cancels out between tool and workpiece.
const MachineKind MachineKinds[] = {
    {.name = "mill with a trunnion table",
     .toTool = {{u"X", Slide, {1, 0, 0}}, {u"Y", Slide, {0, 1, 0}}, {u"Z", Slide, {0, 0, 1}}},
     .toWorkpiece = {{u"A", Turn, {1, 0, 0}, {0, 250, 120}}, {u"C", Turn, {0, 0, 1}, {310, 250, 0}}}},
    {.name = "gantry with a fork head",
     .toTool = {{u"X", Slide, {1, 0, 0}},
                {u"Z", Slide, {0, 0, 1}},
                {u"spindle nose", Slide, {0, 0, -1}, {}, 350},
                {u"C", Turn, {0, 0, 1}, {20, 0, 0}},
                {u"B", Turn, {0, 1, 0}, {0, 0, -180}}},
     .toWorkpiece = {{u"Y", Slide, {0, -1, 0}}, {u"pallet", Turn, {0, 0, 1}, {500, 200, 0}, 90}}},
    {.name = "mill with a nutating head and a round table",
     .toTool = {{u"X", Slide, {1, 0, 0}},
                {u"Y", Slide, {0, 1, 0}},
                {u"B", Turn, {0, 1, 1}, {0, 30, 200}},
                {u"extension", Slide, {0, 0, -1}, {}, 75.5}},
     .toWorkpiece = {{u"Z", Slide, {0, 0, -1}}, {u"C", Turn, {0, 0, -1}, {400, 300, 0}}}},
    {.name = "lathe with a turret",
     .toTool = {{u"bed", Turn, {1, 0, 0}, {0, 0, 100}, -45},
                {u"Z", Slide, {0, 0, 1}},
                {u"X", Slide, {1, 0, 0}},
                {u"turret", Turn, {0, 0, 1}, {220, 0, 0}}},
     .toWorkpiece = {{u"bed of the spindle", Turn, {1, 0, 0}, {0, 0, 100}, -45}, {u"C", Turn, {0, 0, 1}}}}};

// Turns follow the right-hand rule by Rodrigues' formula. The pallet's 90 degrees about z through
// (500, 200, 0) take the origin, which is (-500, -200, 0) from the centre, to (200, -500, 0) from
// it, and so to (700, -300, 0).
Point64 Move(const Joint& joint, double value, const Point64& point)
{
    const double length = std::hypot(joint.direction.x, joint.direction.y, joint.direction.z);
    const Point64 axis = 1 / length * joint.direction;
    if (joint.kind == Slide)
        return point + value * axis;

    const double angle = value * std::numbers::pi / 180;
    const auto [x, y, z] = point - joint.centre;
    const double along = axis.x * x + axis.y * y + axis.z * z;
    // The cross product of axis and point: where the part of the point that is square to the axis
    // gets to after 90 degrees.
    const Point64 across = {axis.y * z - axis.z * y, axis.z * x - axis.x * z, axis.x * y - axis.y * x};
    return joint.centre + std::cos(angle) * Point64{x, y, z} + std::sin(angle) * across +
           along * (1 - std::cos(angle)) * axis;
}

using Values = std::map<vxstring, double>;

double GetValue(const Joint& joint, const Values& values)
{
    // An axis that is missing from the values throws here instead of counting as 0.
    return joint.fixedValue ? *joint.fixedValue : values.at(joint.name);
}

/// A point of the tool as seen from the workpiece.
Point64 LookFromWorkpiece(const MachineKind& kind, const Values& values, Point64 point)
{
    // The joint nearest to the tool acts first and the one at the bed last, so the chain is walked
    // backwards.
    for (auto joint = kind.toTool.rbegin(); joint != kind.toTool.rend(); ++joint)
        point = Move(*joint, GetValue(*joint, values), point);
    // This undoes the workpiece's chain. The inverse of a product has its factors in reverse
    // order, so the joint at the bed comes first here, and the negated value undoes each slide or
    // turn.
    for (const Joint& joint : kind.toWorkpiece)
        point = Move(joint, -GetValue(joint, values), point);
    return point;
}

// Reads the matrix off Move: where the origin goes is the translation, and where each unit vector
// goes, less that, is a column. The spindle nose gives (0, 0, -350) and unchanged axes.
Matrix GetMatrix(const Joint& joint, double value)
{
    const Point64 origin = Move(joint, value, {});
    Matrix matrix = Matrix::CreateTranslation(Point(origin));
    const Point64 units[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    for (std::size_t column = 0; column < 3; ++column)
    {
        const Point direction(Move(joint, value, units[column]) - origin);
        matrix(0, column) = direction.x;
        matrix(1, column) = direction.y;
        matrix(2, column) = direction.z;
    }
    return matrix;
}

// A fixed joint becomes a transform with its matrix worked out here, so only real axes are left to
// be given values. An axis gets its direction as it stands in the table, not brought to length 1.
rovan::vxRovanMachDef::Object MakeObject(const Joint& joint)
{
    if (joint.fixedValue)
    {
        const auto transform = NewTransform(joint.name);
        transform->SetInitialMatrix(GetMatrix(joint, *joint.fixedValue));
        return transform;
    }
    if (joint.kind == Slide)
        return NewLinearAxis(joint.name, Point(joint.direction));
    return NewRotaryAxis(joint.name, Point(joint.direction), Point(joint.centre));
}

void AddChain(rovan::vxRovanMachDef& definition, const std::vector<Joint>& joints, const vxstring& end)
{
    // Null at first, which puts the first joint at the top of the tree; each later one hangs on
    // the joint before it.
    rovan::vxRovanMachDef::Object parent;
    for (const Joint& joint : joints)
    {
        const auto object = MakeObject(joint);
        definition.AddObject(object, parent);
        parent = object;
    }
    definition.AddObject(misc::MakeAutoPointer<rovan::mkdPolygonalGeometry>(end, nullptr, u"", Metric), parent);
}

// Makes new objects on each call, so the two processors of the test don't share any.
misc::vxAutoPointer<rovan::vxRovanMachDef> Build(const MachineKind& kind)
{
    const auto definition = misc::MakeAutoPointer<rovan::vxRovanMachDef>(Metric, false);
    AddChain(*definition, kind.toTool, u"tool");
    AddChain(*definition, kind.toWorkpiece, u"workpiece");
    return definition;
}

/// Values for all axes: lengths up to a metre, any angle.
Values PickValues(const MachineKind& kind, std::mt19937& random)
{
    Values values;
    // The values are rounded to float here because the processor takes floats. Both calculations
    // then start from the very same numbers, and the tolerance needn't cover a difference in
    // input.
    for (const auto* chain : {&kind.toTool, &kind.toWorkpiece})
        for (const Joint& joint : *chain)
            if (!joint.fixedValue)
                values[joint.name] = static_cast<float>(std::uniform_real_distribution<double>(-1, 1)(random) *
                                                        (joint.kind == Slide ? 1000 : 360));
    return values;
}

/// Compares points of the tool all around its tip.
void ExpectToolInPlace(const MachineKind& kind, const Values& values, const Matrix& place)
{
    constexpr double LargestCoordinate = 1000;
    // A thousandth, which leaves room for the processor's matrices being in single precision.
    constexpr double Tolerance = LargestCoordinate / 1e6;
    // The tip alone wouldn't show a wrong turn of the tool about itself; the three points 100 away
    // from it do.
    for (const Point64& point : {Point64{}, Point64{100, 0, 0}, Point64{0, 100, 0}, Point64{0, 0, 100}})
    {
        const Point64 expected = LookFromWorkpiece(kind, values, point);
        const Point64 found(Apply(place, Point(point)));
        EXPECT_NEAR(found.x, expected.x, Tolerance);
        EXPECT_NEAR(found.y, expected.y, Tolerance);
        EXPECT_NEAR(found.z, expected.z, Tolerance);
    }
}

TEST(Posing, PutsToolsWhereTheMachineWould)
{
    // A fixed seed gives the same values on each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (const MachineKind& kind : MachineKinds)
    {
        SCOPED_TRACE(kind.name);
        rovan::vxMachineKinematicsProcessor processor(Build(kind), nullptr);
        rovan::vxMachineKinematicsProcessor lines(Build(kind), nullptr);
        lines.AddKinematicLine(u"tool");
        lines.SetUseKinematicLines(true);
        // The processors aren't reset between rounds, so anything left over from an earlier move
        // would show up as well.
        for (int round = 0; round < 200; ++round)
        {
            const Values values = PickValues(kind, random);
            std::vector<vxstring> names;
            std::vector<float> numbers;
            // Names and numbers are filled side by side, since the processor matches them by
            // position.
            for (const auto& [name, value] : values)
            {
                names.push_back(name);
                numbers.push_back(static_cast<float>(value));
            }
            processor.UpdateAxesValues(names, numbers, true);
            ExpectToolInPlace(kind, values, processor.GetRelativeObjectTransform(u"tool", u"workpiece"));

            lines.UpdateAxesValues(names, numbers, true);
            // There is no tolerance here: the shorter way along the line has to end in an equal
            // matrix.
            EXPECT_EQ(lines.GetObjectTransform(u"tool"), processor.GetObjectTransform(u"tool"));
        }
    }
}

} // namespace
