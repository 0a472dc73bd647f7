/*
 * Keeps the shape of an object ready for collision checks and records how it moves. SetMesh and
 * both SetTool end in SetComponents, where MakeBodies turns each mesh into a body and measures one
 * ball around them all. Place and Move turn matrices into poses by FindPose and pass them to m_way
 * along with that ball. As a matrix may also stretch the object, FindPose can make the bodies
 * anew, which has to happen before m_way gets the ball.
 */
#include <engines/collision/CheckedObject.h>

#include <engines/collision/core/Tree.h>
#include <engines/collision/vxCollisionCheckHelper.h>

#include <cadcam/errors/codes.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>

#include <misc/core/numbertext.h>

#include <algorithm>

using cadcam::ToolParts;
using collision::Pose;

namespace
{

misc::vxstring GetPartName(ToolParts::Part part)
{
    switch (part)
    {
    case ToolParts::CuttingPart:
        return vxCollisionCheckHelper::GetToolCuttingPartID();
    case ToolParts::NonCuttingPart:
        return vxCollisionCheckHelper::GetToolNonCuttingPartID();
    case ToolParts::Arbor:
        return vxCollisionCheckHelper::GetToolArborPartID();
    default:
        return vxCollisionCheckHelper::GetToolHolderPartID();
    }
}

// Calculates with collision::Vector and goes back to float only at the end. Triangles refer to
// points by index, so they can stay as they are.
cadcam::vxTMesh<float> GetStretched(const cadcam::vxTMesh<float>& mesh, const collision::Placement::Stretch& stretch)
{
    std::vector<cadcam::vxTPoint3d<float>> points = mesh.GetPoints();
    for (auto& point : points)
    {
        collision::Vector exact(point);
        exact.Transform(stretch);
        point = cadcam::vxTPoint3d<float>(exact);
    }
    return {std::move(points), mesh.GetTriangles(), mesh.GetUnits()};
}

} // namespace

void CheckedObject::SetMesh(const cadcam::vxTMesh<float>& mesh)
{
    // Keeps SetToolUnits from converting this mesh.
    m_isTool = false;
    SetComponents({{m_name, 0, mesh, nullptr}});
}

/// Nothing of the old shape comes back, should there be no new one.
void CheckedObject::BeginTool() noexcept
{
    m_isTool = true;
    m_hasShape = false;
    m_components.clear();
}

void CheckedObject::SetTool(const cadcam::vxTool& tool, double meshTolerance)
{
    // Comes before anything that may throw, so that after a failure CanBeChecked says no instead
    // of using the former tool.
    BeginTool();
    const cadcam::vxToolMeshCreator creator(tool, {.chordTolerance = meshTolerance});
    SetToolParts([&](ToolParts::Mask part) { return creator.GetMesh(part); });
}

void CheckedObject::SetTool(const std::map<std::int32_t, misc::vxAutoPointer<cadcam::vxTMesh<float>>>& parts)
{
    BeginTool();
    // A mesh has one unit, so the part with the lowest number sets it and the others are
    // converted. With no parts the joined mesh stays empty, and SetToolParts throws.
    const auto units = parts.empty() ? measures::vxUnitsFactory::Metric : parts.begin()->second->GetUnits();
    const auto join = [&](ToolParts::Mask mask)
    {
        cadcam::vxTMesh<float> joined(units);
        for (const auto& [number, mesh] : parts)
        {
            // Tested before the mask, so a wrong number is already refused when the whole is
            // joined. It also keeps the shift below within range.
            if (number < 0 || number > 3)
                throw misc::vxException(0, u"Tools have no part " + misc::ToString(number));
            // Part n belongs to bit n of the mask: number 2 is taken for masks that contain 4.
            if ((mask & 1 << number) == 0)
                continue;
            // A mesh of its own, as SetUnits would otherwise convert the caller's.
            cadcam::vxTMesh<float> part(mesh->GetPoints(), mesh->GetTriangles(), mesh->GetUnits());
            part.SetUnits(units);
            joined.Append(part);
        }
        return joined;
    };
    SetToolParts(join);
}

void CheckedObject::SetToolParts(const std::function<cadcam::vxTMesh<float>(ToolParts::Mask)>& getMesh)
{
    std::vector<Component> components = {{m_name, 0, getMesh(ToolParts::All), nullptr}};
    if (components[0].mesh.GetNumberOfTriangles() == 0) // a drawn tool may enclose nothing; it would never collide
        throw vxcadcamException(cadcam::codes::CantConnectContours);
    // Parts without triangles are left out, so the place in the list says nothing about which part
    // it is; Component::part does.
    for (const ToolParts::Part part :
         {ToolParts::CuttingPart, ToolParts::NonCuttingPart, ToolParts::Arbor, ToolParts::Holder})
        if (cadcam::vxTMesh<float> mesh = getMesh(part); mesh.GetNumberOfTriangles() != 0)
            components.push_back({m_name + u" " + GetPartName(part), part, std::move(mesh), nullptr});
    SetComponents(std::move(components));
}

void CheckedObject::SetToolUnits(measures::vxMeasurable::Units units)
{
    // The first component speaks for all, since they are converted together. m_hasShape is tested
    // before it, because a refused tool leaves the list empty.
    if (!m_isTool || !m_hasShape || m_components[0].mesh.GetUnits() == units)
        return;
    for (Component& component : m_components)
        component.mesh.SetUnits(units);
    MakeBodies();
}

// A plain mesh has no parts, so it gives the whole even when parts are wanted. A tool with cutting
// part and holder has three components: two by parts, otherwise one. At least one component must
// exist, and the span holds only until the components are replaced.
std::span<const CheckedObject::Component> CheckedObject::GetComponents(bool byParts) const noexcept
{
    const std::span<const Component> all = m_components;
    return byParts && all.size() > 1 ? all.subspan(1) : all.first(1);
}

void CheckedObject::SetComponents(std::vector<Component> components)
{
    m_components = std::move(components);
    MakeBodies();
}

void CheckedObject::MakeBodies()
{
    m_hasShape = false; // should one be refused
    // Reached when a matrix brings a new stretch while there is no shape, such as after a refused
    // tool.
    if (m_components.empty())
        return;
    const bool isStretched = m_stretch != collision::Placement::Stretch();
    // component.mesh itself stays unstretched, so each new stretch starts from the original and
    // they don't pile up.
    for (Component& component : m_components)
        component.body =
            collision::GetSharedBody(isStretched ? GetStretched(component.mesh, m_stretch) : component.mesh);
    // Starts from the ball of the whole and keeps its centre; only the radius grows, as the ball
    // of a part may stick out. With radius 50, a part's ball of radius 45 whose centre is 10 away
    // makes it 55.
    m_reach = m_components[0].body->GetTree().GetBall();
    for (const Component& component : m_components)
    {
        const collision::Ball& ball = component.body->GetTree().GetBall();
        m_reach.radius = std::max(m_reach.radius, GetLength(ball.centre - m_reach.centre) + ball.radius);
    }
    m_way.MeasureAgain(m_reach);
    // CheckedPair::Prepare sees by this number that its watches are out of date.
    ++m_shapeVersion;
    m_hasShape = true;
}

bool CheckedObject::HasOpenPieces() const noexcept
{
    // Without a shape a component may have no body yet, so m_hasShape has to be asked first.
    return m_hasShape && std::ranges::any_of(
                             m_components, [](const Component& component) { return component.body->HasOpenPieces(); });
}

// Gives nothing for a matrix that is no valid placement, and then leaves the shape alone.
// Otherwise a changed stretch makes all bodies anew, which raises the shape version; an unchanged
// one costs nothing.
std::optional<Pose> CheckedObject::FindPose(const Matrix& matrix)
{
    const std::optional<collision::Placement> placement = collision::Placement::Find(matrix, m_stretch);
    if (!placement)
        return std::nullopt;
    if (placement->stretch != m_stretch)
    {
        m_stretch = placement->stretch;
        MakeBodies();
    }
    return placement->pose;
}

void CheckedObject::Place(const Matrix& place)
{
    const std::optional<Pose> pose = FindPose(place);
    m_hasPlace = pose.has_value();
    // A fresh start: where the object came from no longer matters, even if that was no valid
    // place.
    m_hasWay = true;
    if (m_hasPlace)
        m_way.Place(*pose, m_reach);
}

void CheckedObject::Move(const Matrix& from, const Matrix& to, std::size_t stage)
{
    const std::optional<Pose> start = FindPose(from);
    const std::optional<Pose> end = from == to ? start : FindPose(to);
    m_hasPlace = end.has_value();
    // Once false, this stays false through later moves, however good they are, until Place or
    // ForgetWay. The way would otherwise lack a piece unnoticed.
    m_hasWay = m_hasWay && start;
    // Without a valid start only the end is recorded; without a valid end m_way stays as it was,
    // and CanBeChecked says no.
    if (start && end)
        m_way.Move(*start, *end, stage, m_reach);
    else if (end)
        m_way.Place(*end, m_reach);
}
