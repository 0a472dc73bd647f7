/*
 * Draws a mesh with the look of the machine object it belongs to, but for the transparency that a
 * view asks for. It refers to the appearance of the object, so changes there show with the next
 * GetAppearance. What the view wants arrives through Show.
 */
#include <rovan/view/MachinePartGraphic.h>

#include <utility>

namespace rovan
{
namespace
{

const char16_t* GetKind(ToolPartDisplays::Part part)
{
    switch (part)
    {
    case ToolPartDisplays::Holder:
        return u"mkdHolderGraphic";
    case ToolPartDisplays::Arbor:
        return u"mkdArborGraphic";
    case ToolPartDisplays::NonCutting:
        return u"mkdNonCuttingPartGraphic";
    default:
        return u"mkdCuttingPartGraphic";
    }
}

} // namespace

MachinePartGraphic::MachinePartGraphic(const mkdPolygonalGeometry& object)
    : vxMeshGraphic(object.GetMesh()),
      m_object(object),
      m_source(object.GetAppearance()),
      m_part(nullptr),
      m_kind(u"mkdPolygonalGeometryGraphic")
{
}

MachinePartGraphic::MachinePartGraphic(const mkdHeldTool& tool, ToolPartDisplays::Part part, const MeshPointer& mesh)
    : vxMeshGraphic(mesh),
      m_object(tool),
      m_source(tool.GetPart(part).Get()),
      m_part(&tool.GetPart(part)),
      m_kind(GetKind(part))
{
}

void MachinePartGraphic::Show(const ChangingLook& look)
{
    m_look = look;
    // isVisible is read here, so a later change of it counts from the next Show.
    SetVisible(!look.IsHidden() && (m_part == nullptr || m_part->isVisible));
}

bool MachinePartGraphic::CanTell(const ObjectLook& first, const ObjectLook& second) const
{
    // Two looks that differ may still come to the same transparency, depending on what the object
    // has itself.
    const float own = m_source.GetTransparency();
    return (m_part == nullptr || m_part->isVisible) && first.GetTransparency(own) != second.GetTransparency(own);
}

const mmedia::vxAppearance& MachinePartGraphic::GetAppearance() const
{
    const float transparency = m_look.GetTransparency(m_source.GetTransparency());
    if (transparency == m_source.GetTransparency())
        return m_source;
    // The source belongs to the object and must stay as it is. The copy is made anew with each
    // call, so other changes of the source come through, and the next call overwrites it.
    m_shown = m_source;
    m_shown.SetTransparency(transparency);
    return m_shown;
}

/// Whoever changes the copy changes nothing that is seen.
mmedia::vxAppearance& MachinePartGraphic::GetAppearance()
{
    m_shown = std::as_const(*this).GetAppearance();
    return m_shown;
}

void MachinePartGraphic::SetAppearance(const misc::vxAutoPointer<mmedia::vxAppearance>& appearance)
{
    SetAppearance(*appearance);
}

void MachinePartGraphic::SetAppearance(const mmedia::vxAppearance&)
{
    throw misc::vxException(0,
                            misc::vxstring(u"Setting appearance to a ") + m_kind +
                                u". \t\t\tPlease set the appearance through its associated mkdKinematicObject");
}

} // namespace rovan
