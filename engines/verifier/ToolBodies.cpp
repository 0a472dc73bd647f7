/*
 * Turns the parts of a tool into the bodies that meet the stock: convex outlines where a part is
 * round or flat, solids made of meshes for the rest. Get looks up a mask of parts and a meeting in
 * a map and has Make build what isn't there yet. Make lets the kind of tool choose an overload of
 * Maker::Add, which gathers the bodies within the tolerance, or goes straight to meshes. Parts
 * that the tool lacks give no body, so a result may be empty.
 */
#include <engines/verifier/ToolBodies.h>
#include <engines/verifier/core/VerifierException.h>

#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/solids/visitsolid.h>
#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/toolprofiles/getwirebody.h>
#include <cadcam/toolprofiles/partprofiles.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/turning/converttogeneric.h>

#include <set>

namespace verifier
{
namespace
{

using cadcam::ToolParts;
using Mesh = cadcam::vxTMesh<float>;

/// Closes an end at which the mesh was cut off straight.
Mesh CloseEnd(const Mesh& mesh)
{
    std::vector<cadcam::vxTPoint3d<float>> points = mesh.GetPoints();
    std::vector<cadcam::MeshTriangle<float>> triangles = mesh.GetTriangles();
    std::map<std::array<float, 3>, std::uint32_t> places; // corners are the same when their coordinates are
    const auto find = [&](std::uint32_t corner)
    { return places.try_emplace({points[corner].x, points[corner].y, points[corner].z}, corner).first->second; };
    // Edges still without a partner. Neighbouring triangles run along their common edge in
    // opposite directions: of 0-1-2 and 2-1-3, the first leaves 1-2 here and the second, coming
    // with 2-1, takes it out again. What is left at the end is the rim.
    std::set<std::pair<std::uint32_t, std::uint32_t>> open;
    for (const auto& triangle : triangles)
        for (std::size_t i = 0; i < 3; ++i)
        {
            const std::uint32_t from = find(triangle.points[i]);
            const std::uint32_t to = find(triangle.points[(i + 1) % 3]);
            // An edge whose corners coincide has no length and would find no partner, so it is
            // passed over.
            if (from != to && open.erase({to, from}) == 0)
                open.emplace(from, to);
        }
    if (open.empty())
        return mesh;

    // The index that the new point gets below, once the sum over the rim is known; nothing else
    // may be appended to the points before it.
    const auto middle = static_cast<std::uint32_t>(points.size());
    cadcam::vxTPoint3d<float> sum;
    for (const auto& [from, to] : open)
    {
        // Going round a simple rim, each corner begins one edge, so the sum of the beginnings
        // counts each corner once. The new triangle runs along the edge backwards, which gives the
        // edge its missing partner and the lid the same outward side as the rest.
        sum = sum + points[from];
        triangles.push_back({.points = {to, from, middle}, .normal = {}});
    }
    points.push_back(1.0F / static_cast<float>(open.size()) * sum);
    return {std::move(points), std::move(triangles), mesh.GetUnits()};
}

/// How far a drawn part reaches along the tool's y axis.
ConvexOutline::Thickness GetThickness(const cadcam::vxExtrudedSolidDefinition& solid, double tolerance)
{
    const double start = solid.GetProfile().planeOffset;
    // The extrusion may go down: an offset of 3 and a z of -5 give a range from -2 to 3.
    const double end = start + solid.GetExtrusionVector().z;
    return {std::min(start, end), std::max(start, end), tolerance};
}

/// An insert cuts with a single side: that in the tool's x-z plane or, when it is drawn beside it, the nearer one.
ConvexOutline::Thickness GetEdgeHeight(const cadcam::vxExtrudedSolidDefinition& solid, double tolerance)
{
    const ConvexOutline::Thickness insert = GetThickness(solid, tolerance);
    // The height within the insert that is nearest to 0. An insert from -3 to 1 gives 0, one from
    // 2 to 5 gives 2 and one from -5 to -2 gives -2. Both ends of the thickness are then this
    // height.
    const double height = std::clamp(0.0, insert.from, insert.to);
    return {height, height, tolerance};
}

/// Gathers the bodies of one tool.
class Maker
{
public:
    Maker(ToolParts::Mask parts, double tolerance) : m_parts(parts), m_tolerance(tolerance) {}

    // Leaves the maker empty, so it is called once, at the end.
    [[nodiscard]] Bodies Take() { return std::move(m_bodies); }

    void Add(const cadcam::vxRevolvedTool& tool)
    {
        const cadcam::vxRevolvedToolApproximation outlines(tool);
        for (const cadcam::vx2dContour<double>& outline : outlines.GetBodies(m_parts))
            AddRound(outline, tool.GetUnits(), {});
        // The outlines leave out parts that aren't round.
        for (const cadcam::vxToolPartDefinition* const part :
             {static_cast<const cadcam::vxToolPartDefinition*>(&tool.GetArbor()),
              static_cast<const cadcam::vxToolPartDefinition*>(&tool.GetHolder())})
            if (part->GetSolid().GetKind() != cadcam::SolidKind::Revolved)
                AddMeshes(tool, m_parts & part->GetPart());
    }

    void Add(const cadcam::vxWireTool& wire)
    {
        // Handed on as a mill of the wire's shape, so the mask then chooses among the parts of
        // that mill.
        if (wire.GetFlag())
            Add(cadcam::vxEndMill(cadcam::GetWireBody(wire)));
        else
            Add(cadcam::vxSpherMill(cadcam::GetWireBody(wire)));
    }

    /// The insert cuts with its upper side alone. The holder may touch with all of it.
    void Add(const cadcam::vxGenericExtrudedTool& tool)
    {
        // The outline is tried first; a part that can't be one goes in as a mesh. The arbor isn't
        // tried at all.
        if ((m_parts & ToolParts::CuttingPart) != 0 && !TryAddFlat(tool.GetCuttingPart(), tool.GetUnits()))
            AddMeshes(tool, ToolParts::CuttingPart);
        if ((m_parts & ToolParts::Holder) != 0 && !TryAddFlat(tool.GetHolder(), tool.GetUnits()))
            AddMeshes(tool, ToolParts::Holder);
        AddMeshes(tool, m_parts & ToolParts::Arbor);
    }

    void Add(const cadcam::vxGenericTool& tool)
    {
        for (const cadcam::PlacedToolPart& placed : tool.GetParts())
            if ((m_parts & placed.part.GetPart()) != 0)
                Add(placed, tool.GetUnits());
    }

    /// The two parts of a diamond are open where they meet.
    void Add(const cadcam::vxOpticDiamondTool& tool)
    {
        const cadcam::vxToolMeshCreator creator(tool, {.chordTolerance = m_tolerance});
        // Each part gets its lid on its own, as either may be asked for without the other, and an
        // open mesh couldn't be used to cut.
        for (const ToolParts::Part part : {ToolParts::CuttingPart, ToolParts::NonCuttingPart})
            if ((m_parts & part) != 0)
                AddMesh(CloseEnd(creator.GetMesh(part)));
        AddMeshes(tool, m_parts & ~ToolParts::Mask{ToolParts::Shaft});
    }

    /// Its body is one, and all of it cuts.
    void Add(const cadcam::vxSpeedShapeTool& tool)
    {
        // Asking for the non-cutting part alone leaves an empty mask and so gives no body.
        AddMeshes(tool, m_parts & ~ToolParts::Mask{ToolParts::NonCuttingPart});
    }

    void Add(const cadcam::vxGenericSawingTool&)
    {
        // Asking for no parts is allowed and gives empty bodies; callers do so when nothing is to
        // be removed.
        if (m_parts != 0)
            throw VerifierException(codes::SawWithoutShape);
    }

    /// Each of the parts as a mesh of its own.
    void AddMeshes(const cadcam::vxTool& tool, ToolParts::Mask parts)
    {
        if (parts == 0)
            return;
        const cadcam::vxToolMeshCreator creator(tool, {.chordTolerance = m_tolerance});
        for (const ToolParts::Part part :
             {ToolParts::CuttingPart, ToolParts::NonCuttingPart, ToolParts::Arbor, ToolParts::Holder})
            if ((parts & part) != 0)
                AddMesh(creator.GetMesh(part));
    }

private:
    void AddMesh(const Mesh& mesh)
    {
        // A part without triangles adds no solid, so that callers can tell from empty bodies that
        // there is nothing to check.
        if (mesh.GetNumberOfTriangles() > 0)
            m_bodies.solids.push_back(std::make_shared<const Solid>(mesh));
    }

    void AddRound(const cadcam::vx2dContour<double>& outline, measures::vxMeasurable::Units units,
                  const ConvexOutline::Axis& axis)
    {
        // A hollow outline can't be put together from convex ones and becomes a mesh. The axis
        // isn't applied to that mesh, so who passes one other than the tool's own must have ruled
        // out hollow outlines before, as the overload for placed parts does.
        if (IsHollow(outline, m_tolerance))
        {
            AddMesh(cadcam::CreateRevolvedMesh<float>(outline, m_tolerance, units));
            return;
        }
        for (ConvexOutline& body : MakeConvexOutlines(outline, m_tolerance))
        {
            body.axis = axis;
            m_bodies.outlines.push_back(std::move(body));
        }
    }

    /// Each outline is a body of its own, which may touch others at a corner.
    [[nodiscard]] std::vector<ConvexOutline> MakeShapes(const cadcam::vxExtrudedSolidDefinition& solid) const
    {
        const auto& outlines = solid.GetProfile().elements;
        const auto& polygons = solid.GetPolygons().elements;
        // A single outline is passed along with its polygon. With several, each polygon goes in by
        // itself, so that separate outlines aren't taken for one shape.
        if (outlines.size() == 1)
            return MakeConvexShapes(outlines, polygons, m_tolerance);
        std::vector<ConvexOutline> shapes;
        for (const cadcam::vx2dPolyLine<double>& polygon : polygons)
            std::ranges::move(MakeConvexShapes({}, {&polygon, 1}, m_tolerance), std::back_inserter(shapes));
        return shapes;
    }

    /// @returns false for a part that isn't drawn in the tool's x-z plane and as thick everywhere
    [[nodiscard]] bool TryAddFlat(cadcam::vxToolPartDefinition part, measures::vxMeasurable::Units units)
    {
        // The part was passed by value, so the caller's keeps its units.
        part.SetUnits(units); // parts may come in others than their tool
        return cadcam::VisitSolid(
            part.GetSolid(),
            [&](const cadcam::vxExtrudedSolidDefinition& solid)
            {
                const cadcam::vxTPoint3d<double>& extrusion = solid.GetExtrusionVector();
                // Compared exactly: a plane that is tilted ever so slightly, or an extrusion that
                // leans, sends the part to the meshes.
                if (solid.GetProfile().planeAxis != cadcam::vxTPoint3d<double>{0, 1, 0} || extrusion.x != 0 ||
                    extrusion.y != 0)
                    return false;
                const bool isInsert = part.GetPart() == ToolParts::CuttingPart;
                for (ConvexOutline& shape : MakeShapes(solid))
                {
                    shape.thickness = isInsert ? GetEdgeHeight(solid, m_tolerance) : GetThickness(solid, m_tolerance);
                    m_bodies.outlines.push_back(std::move(shape));
                }
                return true;
            },
            [&](const cadcam::vxSolidDefinition&) { return false; });
    }

    void Add(const cadcam::PlacedToolPart& placed, measures::vxMeasurable::Units units)
    {
        const cadcam::vxMatrix<double, 4, 4>& placement = placed.placement;
        cadcam::vxToolPartDefinition part = placed.part;
        part.SetUnits(units);
        // Empty for a part without such a profile. That one and a hollow one are meshed where they
        // are placed, so AddRound below sees only full ones.
        const cadcam::vx2dContour<double> outline = cadcam::GetStandingProfile(part, 0, {});
        if (outline.GetElements().empty() || IsHollow(outline, m_tolerance))
        {
            AddMesh(cadcam::CreatePlacedPartMesh(part, placement, units, {.chordTolerance = m_tolerance}));
            return;
        }
        // Two points of the tool's axis go through the placement, and their difference is the
        // direction, from which any shift has dropped out. A mere shift by (5, 0, 2) gives the
        // foot (5, 0, 2), the other point (5, 0, 3) and the direction (0, 0, 1).
        ConvexOutline::Axis axis = {{0, 0, 0}, {0, 0, 1}};
        axis.foot.Transform(placement);
        axis.direction.Transform(placement);
        axis.direction = axis.direction - axis.foot;
        // A part that still stands on the tool's axis keeps the default one, and its height goes
        // into the outline instead: a foot at (0, 0, 2) moves the outline up by 2.
        if (axis.foot.x == 0 && axis.foot.y == 0 && axis.direction == cadcam::vxTPoint3d<double>{0, 0, 1})
            AddRound(cadcam::MoveUp(outline, axis.foot.z), units, {});
        else
            AddRound(outline, units, axis);
    }

    ToolParts::Mask m_parts;
    double m_tolerance;
    Bodies m_bodies;
};

} // namespace

ToolBodies::ToolBodies(misc::vxAutoPointer<cadcam::vxTool> tool, double tolerance)
    : m_tool(std::move(tool)), m_tolerance(tolerance)
{
}

// The reference stays good for as long as this object lives: a map doesn't move its entries, and
// one that is filled isn't replaced. The call may add to the map, so threads mustn't share it
// without a lock.
const std::shared_ptr<const Bodies>& ToolBodies::Get(ToolParts::Mask parts, Meeting meeting, bool isCutting)
{
    // Puts in an empty pointer when there is no entry. If Make throws, it stays empty and the next
    // call tries again.
    std::shared_ptr<const Bodies>& bodies = m_bodies[{parts, meeting}];
    if (!bodies)
        bodies = std::make_shared<const Bodies>(Make(parts, meeting));
    // Checked at each call and not in Make, as bodies that were first made for checking may later
    // be asked for to cut.
    const auto isOpen = [](const auto& solid) { return solid->HasOpenPieces(); };
    if (isCutting && std::ranges::any_of(bodies->solids, isOpen))
        throw VerifierException(codes::OpenCuttingPart);
    return bodies;
}

// In the other meeting, all parts become meshes. Diamonds, speed shapes and saws go through their
// own overloads in both meetings, as they need their lid, their mask or their refusal either way.
Bodies ToolBodies::Make(ToolParts::Mask parts, Meeting meeting) const
{
    Maker maker(parts, m_tolerance);
    const auto add = [&](const auto& tool)
    {
        if (meeting == Meeting::Usual)
            maker.Add(tool);
        else
            maker.AddMeshes(tool, parts);
    };
    cadcam::VisitTool(
        *m_tool,
        [&](const cadcam::vxRevolvedTool& tool) { add(tool); },
        [&](const cadcam::vxWireTool& tool) { add(tool); },
        [&](const cadcam::vxGenericTool& tool) { add(tool); },
        [&](const cadcam::vxGenericExtrudedTool& tool) { add(tool); },
        [&](const cadcam::vxTypedExtrudedTool& tool) { add(cadcam::ConvertToGenericExtrudedTool(tool, m_tolerance)); },
        [&](const cadcam::vxOpticDiamondTool& tool) { maker.Add(tool); },
        [&](const cadcam::vxSpeedShapeTool& tool) { maker.Add(tool); },
        [&](const cadcam::vxGenericSawingTool& tool) { maker.Add(tool); },
        [&](const cadcam::vxTool& tool) { maker.AddMeshes(tool, parts); });
    return maker.Take();
}

bool ToolBodies::IsTurningTool() const
{
    return cadcam::VisitTool(
        *m_tool, [](const cadcam::vxExtrudedTool&) { return true; }, [](const cadcam::vxTool&) { return false; });
}

}
