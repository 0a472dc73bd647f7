/*
 * Turns an object of the machine into the graphics that one view draws. The constructor settles
 * the meshes of a tool part by part, and each call of Make wraps those same meshes in new
 * graphics, so that views share the geometry but not the look. For anything but a tool, Make asks
 * the object itself, trying stock, toolpath and plain mesh in that order. Whatever yields none of
 * these gets a PlaceGraphic, so the collection has at least one entry.
 */
#include <rovan/view/ObjectGraphics.h>
#include <rovan/view/MachinePartGraphic.h>
#include <rovan/view/PlaceGraphic.h>
#include <rovan/view/WireGraphic.h>
#include <rovan/view/mkdToolpathCustomGraphic.h>
#include <rovan/view/vxStockCustomGraphic.h>

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/queries/vxToolTypes.h>

namespace rovan
{
namespace
{

using Mesh = mkdPolygonalGeometry::Mesh;
using Part = ToolPartDisplays::Part;

bool HasTriangles(const Mesh& mesh)
{
    return mesh && mesh->GetNumberOfTriangles() > 0;
}

/// Null unless somebody cuts the object, and draws what is left.
const mkdStockGeometry* GetDrawnStock(const mkdKinematicObject& object)
{
    const auto* const stock = dynamic_cast<const mkdStockGeometry*>(&object);
    // A stock that fails here can still be drawn from its mesh, if it has one, by the last branch
    // of Make.
    const bool isDrawn = stock != nullptr && stock->GetStockHandle() != nullptr && stock->GetStockHandle()->CanDraw();
    return isDrawn ? stock : nullptr;
}

/// A part has surfaces in common with the stock that it is cut from, and would shine through here and there.
int GetLayer(mkdObjectType kind)
{
    if (kind == mkdObjectType::WorkPiece)
        return 2;
    return kind == mkdObjectType::InitialStock ? 1 : 0;
}

// Parts that aren't listed count as cutting, here and in GetMask, so a new kind of part needs a
// case in both.
const char16_t* GetPartName(Part part)
{
    switch (part)
    {
    case Part::Holder:
        return u"Holder Part";
    case Part::Arbor:
        return u"Arbor Part";
    case Part::NonCutting:
        return u"Shaft Part";
    default:
        return u"Flute Part";
    }
}

cadcam::ToolParts::Mask GetMask(Part part)
{
    switch (part)
    {
    case Part::Holder:
        return cadcam::ToolParts::Holder;
    case Part::Arbor:
        return cadcam::ToolParts::Arbor;
    case Part::NonCutting:
        return cadcam::ToolParts::NonCuttingPart;
    default:
        return cadcam::ToolParts::CuttingPart;
    }
}

} // namespace

ObjectGraphics::ObjectGraphics(const Object& object)
    : m_object(object), m_tool(dynamic_cast<const mkdHeldTool*>(&object))
{
    // The parts stay null for these: a wire gets its graphic in Make, and an excluded tool is left
    // with its place.
    if (m_tool == nullptr || m_tool->IsExcluded() || cadcam::vxToolTypes::IsWireTool(*m_tool->GetTool()))
        return;
    if (m_tool->GetUsePartMeshes() && !m_tool->GetPartMeshes().empty())
    {
        // Parts for which the tool brings no mesh stay null. They aren't worked out from its
        // shape, so the two sources don't mix.
        for (const Part part : ToolPartDisplays::AllParts)
            if (const auto own = m_tool->GetPartMeshes().find(part); own != m_tool->GetPartMeshes().end())
            {
                // A new mesh made from that of the tool, so that setting the units leaves the
                // tool's own as it was.
                m_toolParts[part] = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*own->second);
                m_toolParts[part]->SetUnits(m_tool->GetUnits());
            }
        return;
    }
    const cadcam::vxToolMeshCreator creator(*m_tool->GetTool(), {.chordTolerance = m_tool->GetMeshTolerance()});
    for (const Part part : ToolPartDisplays::AllParts)
    {
        const auto mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(creator.GetMesh(GetMask(part)));
        mesh->SetUnits(m_tool->GetUnits());
        m_toolParts[part] = mesh;
    }
}

// Tool meshes are those of the constructor, so a tool whose shape has changed needs new
// ObjectGraphics. Stocks, toolpaths and plain meshes are looked up at each call.
mmedia::vx3dGraphicObjectCollection ObjectGraphics::Make(const Edges& edges, const demsa::vxMachineItemNode& node) const
{
    mmedia::vx3dGraphicObjectCollection graphics;
    // Edges, layer and node reach only what is added through here. Wires, stocks, toolpaths and
    // places go in directly, so these settings don't affect them.
    const auto add = [&](const misc::vxAutoPointer<MachinePartGraphic>& part, const char16_t* name)
    {
        part->SetShowEdges(edges.areShown);
        part->SetEdgesSize(edges.width);
        part->SetLayer(GetLayer(m_object.GetType()));
        part->StandWith(node);
        graphics.Add(part, name);
    };
    if (m_tool != nullptr)
    {
        if (!m_tool->IsExcluded() && cadcam::vxToolTypes::IsWireTool(*m_tool->GetTool()))
            graphics.Add(misc::MakeAutoPointer<WireGraphic>(*m_tool), GetPartName(Part::Cutting));
        for (const Part part : ToolPartDisplays::AllParts)
            if (HasTriangles(m_toolParts[part]))
                add(misc::MakeAutoPointer<MachinePartGraphic>(*m_tool, part, m_toolParts[part]), GetPartName(part));
    }
    else if (const mkdStockGeometry* const stock = GetDrawnStock(m_object))
        graphics.Add(misc::MakeAutoPointer<vxStockCustomGraphic>(*stock), u"");
    else if (const auto* const toolpath = dynamic_cast<const mkdToolpathGeometry*>(&m_object);
             toolpath != nullptr && toolpath->GetToolpathHandle() != nullptr)
        graphics.Add(misc::MakeAutoPointer<mkdToolpathCustomGraphic>(*toolpath), u"");
    else if (const auto* const geometry = dynamic_cast<const mkdPolygonalGeometry*>(&m_object);
             geometry != nullptr && HasTriangles(geometry->GetMesh()))
        add(misc::MakeAutoPointer<MachinePartGraphic>(*geometry), u"");
    if (graphics.GetParts().empty())
        graphics.Add(misc::MakeAutoPointer<PlaceGraphic>(m_object), u"");
    return graphics;
}

} // namespace rovan
