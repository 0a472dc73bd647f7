/*
 * Describes, for the picture, the spindles that turn in an operation: their parts, the cylinder
 * around which the turning is shown, and the fixtures that can serve as shields.
 * DescribeTurningSpindles goes through the stock spindles and then the chuck spindles, gathers the
 * swept overrides that each one carries, and finds its axis in the machine. Parts that are nearly
 * round and are no work go into an Enclosure, which measures them along and around that axis. Its
 * cylinder is handed out in the coordinates of the spindle object. A spindle without swept parts
 * or without an axis is left out.
 */
#include <rovan/shell/material/turningspindles.h>

#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/query/carriers.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>
#include <limits>

namespace shell
{
namespace
{

using rovan::mkdObjectType;
using rovan::TurningSpindle;
using Override = vxRovanOperationMeshKeeper::Override;
using Point = TurningSpindle::Point;

// Volume of the box along the coordinate axes, not of the mesh itself. The first factor is widened
// to double, so the whole product is computed in double.
double GetBoxVolume(const cadcam::vxTMesh<float>& mesh)
{
    const auto& box = mesh.GetBoundingBox();
    const Point size = box.IsInitialized() ? box.max - box.min : Point();
    return double{size.x} * size.y * size.z;
}

/// Whether the part fills most of what it sweeps, as chucks do and jaws don't.
bool IsNearlyRound(const Override& part)
{
    // Compares the box of the part at rest with the box of what it sweeps. A chuck of 100 x 100 x
    // 50 sweeps about the same box, and 1,000,000 > 500,000 holds. A jaw of 40 x 20 x 50 that
    // sweeps 200 x 200 x 50 gives 80,000 > 2,000,000, which doesn't. Both meshes must be there, so
    // callers pass only parts with a standing mesh.
    return 2 * GetBoxVolume(*part.standing) > GetBoxVolume(*part.mesh);
}

bool IsWork(mkdObjectType kind)
{
    return kind == mkdObjectType::WorkPiece || kind == mkdObjectType::InitialStock ||
           kind == mkdObjectType::StockGeometry;
}

/// The axis that turns the object, as it stands in the machine. It points to where the spindle points.
std::optional<TurningAxis> FindAxis(const rovan::vxRovanMachDef& machine, const rovan::vxRovanMachDef::Object& spindle)
{
    const misc::vxstring& name = spindle->GetName();
    if (!machine.ContainsObjectInTree(name, {})) // it may have been taken off the machine
        return {};
    const auto axis = misc::DynamicPointerCast<const rovan::mkdRotationalAxis>(
        rovan::vxRovanMachDefHelper::GetRotationalAxisAbove(machine, name));
    if (!axis)
        return {};
    TurningAxis line{axis->GetRotationCenter(), axis->GetTransformedDirection()};
    // The centre still has to be brought from the axis's own coordinates into those of the
    // machine; the direction is already fetched transformed.
    line.centre.Transform(axis->GetTransform());
    const auto holder = spindle->GetType() == mkdObjectType::RevolvingSet
                            ? spindle
                            : rovan::vxRovanMachDefHelper::GetRevolvingSetAbove(machine, name);
    // A revolving set is its own holder, other spindles look for one above them. Without any, the
    // direction stays that of the axis.
    if (const auto* const set = dynamic_cast<const rovan::mkdRevolvingSet*>(holder.Get());
        set != nullptr && set->IsReverse())
        line.direction = -line.direction;
    return line;
}

/// Encloses parts that turn about one axis.
class Enclosure
{
public:
    explicit Enclosure(const TurningAxis& axis) : m_axis(axis) {}

    void Add(const Override& part)
    {
        for (Point point : part.mesh->GetPoints())
        {
            // The point is a copy, since it is transformed in place and the mesh must stay as it
            // is.
            point.Transform(part.part->GetTransform());
            const Point arm = point - m_axis.centre;
            // The place along the axis; what remains of the arm without it is the distance from
            // the axis. With the centre at the origin and the direction (0, 0, 1), the point (3,
            // 4, 10) has place 10 and radius 5. This counts on a direction of length 1.
            const float place = Dot(arm, m_axis.direction);
            m_from = std::min(m_from, place);
            m_to = std::max(m_to, place);
            m_radius = std::max(m_radius, GetLength(arm - place * m_axis.direction));
        }
    }

    /// Empty when there is nothing around which anything could run.
    [[nodiscard]] std::optional<TurningSpindle::Cylinder> GetCylinder(const rovan::mkdKinematicObject& spindle) const
    {
        constexpr float Clearance = 1.001F; // or else the arrows would lie within the surface
        // Without any added point, m_from is still the largest float and m_to the lowest, so this
        // also catches the empty enclosure. It must come before the ends are computed from them.
        if (!(m_from < m_to) || m_radius == 0)
            return {};
        // Points were gathered in machine coordinates, but the cylinder belongs to the spindle.
        // Only its ends are transformed; the radius is taken over as it is.
        const auto toSpindle = spindle.GetTransform().GetInverse();
        Point from = m_axis.centre + m_from * m_axis.direction;
        Point to = m_axis.centre + m_to * m_axis.direction;
        from.Transform(toSpindle);
        to.Transform(toSpindle);
        return TurningSpindle::Cylinder{from, to, Clearance * m_radius};
    }

private:
    TurningAxis m_axis;
    float m_from = std::numeric_limits<float>::max();
    float m_to = std::numeric_limits<float>::lowest();
    float m_radius = 0;
};

/// Fixtures that sweep much more than they fill, or all of them if none does.
std::vector<TurningSpindle::Object> FindShields(const std::vector<const Override*>& parts)
{
    std::vector<TurningSpindle::Object> wide;
    std::vector<TurningSpindle::Object> all;
    for (const Override* const part : parts)
        if (part->part->GetType() == mkdObjectType::Fixture)
        {
            all.push_back(part->part);
            if (!IsNearlyRound(*part))
                wide.push_back(part->part);
        }
    return wide.empty() ? all : wide;
}

} // namespace

std::vector<TurningSpindle> DescribeTurningSpindles(const Core& core, const Core::Operation& operation,
                                                    std::span<const Override> overrides)
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    std::vector<TurningSpindle> spindles;
    auto turning = operation.stockSpindles;
    turning.insert(turning.end(), operation.chuckSpindles.begin(), operation.chuckSpindles.end());
    for (const auto& information : turning)
    {
        if (information.GetMode() == Mode::NotTurning || information.GetMode() == Mode::Undefined)
            continue;
        const misc::vxstring name = information.GetId();
        const auto object = core.processor.GetObjectMap().find(name);
        if (object == core.processor.GetObjectMap().end())
            continue;
        // The last argument is true for the modes with a given direction and false for plain
        // Turning. vxRovanOperationMeshKeeper::FindTurningNames asks in the same way, so the names
        // found here match the parts that were swept there.
        const auto names = rovan::vxRovanMachDefHelper::GetCarrierMeshNames(
            *core.machine.GetMachineDefinition(), name, information.GetMode() != Mode::Turning);
        std::vector<const Override*> parts;
        // Only swept parts have a standing mesh. Overrides that merely replace a mesh are passed
        // over.
        for (const Override& part : overrides)
            if (part.standing &&
                (part.part->GetName() == name || std::ranges::find(names, part.part->GetName()) != names.end()))
                parts.push_back(&part);
        const auto axis = FindAxis(*core.machine.GetMachineDefinition(), object->second.position->GetValue());
        if (parts.empty() || !axis)
            continue;

        Enclosure enclosure(*axis);
        // Plain Turning counts as clockwise too, since only TurningCounterClockwise is excluded.
        TurningSpindle spindle{.spindle = object->second.position->GetValue(),
                               .enclosed = {},
                               .isClockwise = information.GetMode() != Mode::TurningCounterClockwise,
                               .parts = {},
                               .shields = {}};
        for (const Override* const part : parts)
        {
            spindle.parts.push_back(part->part);
            // Work and jaws are still listed among the parts; they just don't widen the cylinder.
            if (!IsWork(part->part->GetType()) && IsNearlyRound(*part))
                enclosure.Add(*part);
        }
        spindle.enclosed = enclosure.GetCylinder(*spindle.spindle);
        if (!core.settings.maintainsAppearanceForRevolvedObjects)
            spindle.shields = FindShields(parts);
        spindles.push_back(std::move(spindle));
    }
    return spindles;
}

} // namespace shell
