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
        const bool isNear = !vxRovanMachDefHelper::IsAxis(*object) && !Carries(definition, *object, other);
        if (!isNear && definition.GetVersion() >= FirstWithAll)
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
    if (version >= FirstWithAll)
        for (std::size_t index = 1; index < transforms.size(); ++index)
            place = Place::MultiplyAffine(Place(GetMatrix(*transforms[index])), place);
    return place;
}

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
    if (ends.isBelowRequested && !transforms.empty() && IsAdapter(*transforms.front()))
        transforms.erase(transforms.begin());
    const std::optional<Place> place = Multiply(transforms, definition.GetVersion());
    return place && definition.GetVersion() < FirstWithWorkpiece ? Place() : place;
}

void CheckTransformsAbove(const vxRovanMachDef& definition, const MachineEnds& ends, const PostingAxes& axes)
{
    constexpr float Tolerance = 1e-5F;
    const auto check = [&](const misc::vxstring& axis)
    {
        for (const auto& object : vxRovanMachDefHelper::GetAncestors(definition.GetNameMap(), axis))
            if (FixedKinds.Contains(object->GetType()) && !GetMatrix(*object).IsIdentity(Tolerance) &&
                Carries(definition, *object, ends.tool) != Carries(definition, *object, ends.workpiece))
                throw post::vxPostException(post::codes::UnsupportedTransform);
    };
    for (const PostingAxes::Linear& axis : axes.linear)
        check(axis.name);
    for (const PostingAxes::Rotary& axis : axes.rotary)
        check(axis.name);
}
