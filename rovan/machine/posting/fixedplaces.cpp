/*
 * Multiplies the fixed transforms between an end of the machine and its nearest axis into one
 * matrix, and applies those beyond that axis as shifts. Each walk goes from the tool or the
 * workpiece up through its ancestors and ends at the first object that carries the other end, too,
 * since that moves neither against the other. The version of the definition decides how many
 * transforms count for the places.
 */
#include <rovan/machine/posting/fixedplaces.h>

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <post/vxPostException.h>

using namespace rovan;

namespace
{

constexpr mkdObjectTypes FixedKinds = mkdObjectType::CoordinateTransform | mkdObjectType::MountAdapter;

// Since these versions, post definitions count on more and more transforms.
constexpr float FirstWithTool = 1.5F;
constexpr float FirstWithWorkpiece = 1.7F;
constexpr float FirstWithAll = 1.8F;

bool Carries(const vxRovanMachDef& definition, const mkdKinematicObject& object, const misc::vxstring& name)
{
    return vxRovanMachDefHelper::FindInSubtree(definition.GetNameMap(), object.GetName(), name);
}

// The cast isn't checked, so objects must have been filtered by FixedKinds before they come here.
const mkdKinematicObject::Matrix& GetMatrix(const mkdKinematicObject& transform)
{
    return static_cast<const mkdCoordinateTransform&>(transform).GetInitialMatrix();
}

/// The transforms that carry the object, the nearest first, up to an axis or to what carries the other end, too.
std::vector<vxRovanMachDef::Object> CollectTransforms(const vxRovanMachDef& definition, const misc::vxstring& name,
                                                      const misc::vxstring& other)
{
    std::vector<vxRovanMachDef::Object> transforms;
    for (const auto& object : vxRovanMachDefHelper::GetAncestors(definition.GetNameMap(), name))
    {
        // This is tested before the kind, so nothing at or above the stopping object gets in.
        // Objects that are neither axes nor of a fixed kind are passed over.
        if (vxRovanMachDefHelper::IsAxis(*object) || Carries(definition, *object, other))
            break;
        if (FixedKinds.Contains(object->GetType()))
            transforms.push_back(object);
    }
    return transforms;
}

std::optional<Place> Multiply(const std::vector<vxRovanMachDef::Object>& transforms, float version)
{
    if (transforms.empty() || version < FirstWithTool)
        return std::nullopt;
    Place place(GetMatrix(*transforms.front()));
    // Each farther transform becomes the left factor, as it carries the product so far. From A, B
    // and C, with A the nearest, come B * A and then C * (B * A). At version 1.6 the result is A
    // alone, at 1.4 there is none.
    if (version >= FirstWithAll)
        for (std::size_t index = 1; index < transforms.size(); ++index)
            place = Place::MultiplyAffine(Place(GetMatrix(*transforms[index])), place);
    return place;
}

/// Of a transform that must not turn anything.
Place GetShift(const mkdKinematicObject& transform)
{
    constexpr float Tolerance = 1e-5F;
    mkdKinematicObject::Matrix turn = GetMatrix(transform);
    // The translation is read before it is cleared from the copy. What remains must be the
    // identity within the tolerance.
    const Place shift = Place::CreateTranslation(Place(turn).GetTranslation());
    turn.SetTranslation({});
    if (!turn.IsIdentity(Tolerance))
        throw post::vxPostException(post::codes::UnsupportedTransform);
    return shift;
}

// Goes by the name and not by the kind, so a coordinate transform with this word in its name
// counts as well.
bool IsAdapter(const mkdKinematicObject& object)
{
    return object.GetName().find(u"adapter") != misc::vxstring::npos;
}

} // namespace

std::optional<Place> GetToolPlace(const vxRovanMachDef& definition, const MachineEnds& ends)
{
    return Multiply(CollectTransforms(definition, ends.tool, ends.workpiece), definition.GetVersion());
}

std::optional<Place> GetWorkpiecePlace(const vxRovanMachDef& definition, const MachineEnds& ends)
{
    auto transforms = CollectTransforms(definition, ends.workpiece, ends.tool);
    // Just the nearest transform is dropped. Others above it still count, and when none is left
    // there is no place.
    if (ends.isBelowRequested && !transforms.empty() && IsAdapter(*transforms.front()))
        transforms.erase(transforms.begin());
    const std::optional<Place> place = Multiply(transforms, definition.GetVersion());
    // From version 1.5 up to 1.7, a workpiece with transforms gets a default place instead of
    // theirs. Without transforms it has none in any version.
    return place && definition.GetVersion() < FirstWithWorkpiece ? Place() : place;
}

void MoveByTransformsAbove(const vxRovanMachDef& definition, const MachineEnds& ends, PostingAxes& axes,
                           std::optional<Place>& toolPlace, std::optional<Place>& workpiecePlace)
{
    const auto move = [&](const misc::vxstring& end, const misc::vxstring& other, std::optional<Place>& place)
    {
        bool isAboveAxis = false;
        for (const auto& object : vxRovanMachDefHelper::GetAncestors(definition.GetNameMap(), end))
        {
            if (Carries(definition, *object, other))
                return;
            isAboveAxis = isAboveAxis || vxRovanMachDefHelper::IsAxis(*object);
            // Transforms below the first axis are left out here, because GetToolPlace and
            // GetWorkpiecePlace cover them.
            if (!isAboveAxis || !FixedKinds.Contains(object->GetType()))
                continue;
            const Place shift = GetShift(*object);
            // Only rotary axes below this transform move with it. Shifts add up along the walk:
            // (0, 0, 100) and then (0, 50, 0) above the same axis move its point by (0, 50, 100).
            for (PostingAxes::Rotary& axis : axes.rotary)
                if (Carries(definition, *object, axis.name))
                    axis.axis.point.Transform(shift);
            place = Place::MultiplyAffine(shift, place.value_or(Place()));
        }
    };
    move(ends.tool, ends.workpiece, toolPlace);
    move(ends.workpiece, ends.tool, workpiecePlace);
}
