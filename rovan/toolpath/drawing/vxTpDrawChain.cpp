/*
 * Draws a toolpath frame by frame from a picture of its lines and, if set, swept volumes. The
 * setters just keep what they get and discard what is outdated; Draw makes the picture when it is
 * missing or no longer fits. Each frame prepares the volumes, finds the displayed range and the
 * section planes, draws picture and volumes while the planes cut, and shows the planes at the end.
 */
#include <rovan/toolpath/drawing/vxTpDrawChain.h>

#include <rovan/toolpath/drawing/ForegroundScope.h>
#include <rovan/toolpath/drawing/ToolpathPicture.h>
#include <rovan/toolpath/drawing/sectionplanes.h>

#include <mmedia/text/AttributeScope.h>

#include <algorithm>
#include <utility>

namespace tpgraphic
{
namespace
{

/// How far the surface that a tool has cut may be drawn beside its way.
float GetSurfaceDistance(const cadcam::vx3dBoundingBox<float>& box)
{
    // A thousandth of the longest side: 0.5 for a toolpath 500 long.
    constexpr float Part = 0.001F;
    const auto extent = box.max - box.min;
    return Part * std::max({extent.x, extent.y, extent.z});
}

} // namespace

vxTpDrawChain::vxTpDrawChain() = default;
vxTpDrawChain::~vxTpDrawChain() = default;

void vxTpDrawChain::SetGraphic(const Graphic& graphic, IsWithinMove isWithinMove)
{
    m_graphic = graphic;
    m_isWithinMove = std::move(isWithinMove);
    // Dropped even if the graphic is the same, since its points may have changed. The next Draw
    // makes a new one.
    m_picture.reset();
    if (m_sweptVolumes != nullptr)
        m_sweptVolumes->SetGraphic(graphic);
}

void vxTpDrawChain::SetSweptVolumes(std::unique_ptr<SweptVolumes> volumes)
{
    m_sweptVolumes = std::move(volumes);
    // Volumes get the graphic here, and SetGraphic passes later ones on, so the two setters can be
    // called in either order.
    if (m_sweptVolumes != nullptr)
        m_sweptVolumes->SetGraphic(m_graphic);
}

void vxTpDrawChain::UpdateColors()
{
    if (m_graphic)
        UpdateColors({{}, {m_graphic->GetOperationsVectorPtr()->size(), 0}});
}

void vxTpDrawChain::UpdateColors(const ToolpathRange& range)
{
    if (m_picture != nullptr)
        m_picture->UpdateColors(range);
    if (m_sweptVolumes != nullptr)
        m_sweptVolumes->UpdateColors(range);
}

void vxTpDrawChain::Draw(const DrawnSituation& situation)
{
    if (!m_graphic || m_graphic->GetPointsCounter() == 0)
        return;
    const auto store =
        situation.settings.IsCompatilibityRenderModeEnabled() ? GlPoints::Store::Memory : GlPoints::Store::OpenGL;
    // The store is fixed when a picture is made, so switching the compatibility mode needs a new
    // one, as does another context.
    if (m_picture == nullptr || !m_picture->IsCurrent() || m_picture->GetStore() != store)
        m_picture = std::make_unique<ToolpathPicture>(m_graphic, m_isWithinMove, store);

    const mmedia::AttributeScope own; // another toolpath may follow
    SweptVolumes* const volumes = situation.hasStocks ? nullptr : m_sweptVolumes.get();
    // Has to come before the picture is drawn: volumes know which operations they sweep once they
    // are prepared, and the picture is given them to tell where they replace lines.
    if (volumes != nullptr)
        volumes->Prepare(situation);
    const ToolpathRange displayed = GetDisplayedRange(situation);
    const std::vector<SectionPlane> planes = GetSectionPlanes(*m_graphic, situation);
    {
        // The braces end both scopes before the planes are drawn, so the squares are neither cut
        // nor affected by the foreground scope.
        const ForegroundScope foreground(GetSurfaceDistance(*m_graphic->GetBoundingBox()));
        const SectionScope section(planes);
        m_picture->Draw(situation, displayed, volumes);
        if (volumes != nullptr)
            volumes->Draw(displayed, situation);
    }
    DrawSectionPlanes(planes, *m_graphic->GetBoundingBox(), situation.layerThickness / 2);
}

ToolpathRange vxTpDrawChain::GetDisplayedRange(const DrawnSituation& situation) const
{
    // The namespace is needed, as this method hides the free function of the same name. Without a
    // graphic the range is empty.
    return m_graphic ? tpgraphic::GetDisplayedRange(m_graphic, situation) : ToolpathRange();
}

} // namespace tpgraphic
