#include <rovan/view/mkdToolpathCustomGraphic.h>

#include <rovan/toolpath/vxToolpathCoreManager.h>

namespace rovan
{

mkdToolpathCustomGraphic::Box mkdToolpathCustomGraphic::GetBoundingBox() const
{
    const tpgraphic::vxToolpathCoreManager* const toolpaths = m_place.GetToolpathHandle();
    return toolpaths != nullptr ? toolpaths->GetDisplayedBoundingBox(m_place) : Box();
}

void mkdToolpathCustomGraphic::SetAppearance(const misc::vxAutoPointer<mmedia::vxAppearance>& appearance)
{
    SetAppearance(*appearance);
}

void mkdToolpathCustomGraphic::SetAppearance(const mmedia::vxAppearance&)
{
    throw misc::vxException(0,
                            u"Setting appearance to a mkdToolpathCustomGraphic. \t\t\tPlease set the appearance "
                            u"through its associated mkdKinematicObject");
}

mkdToolpathCustomGraphic::PolyLines mkdToolpathCustomGraphic::GetPickedLines() const
{
    const tpgraphic::vxToolpathCoreManager* const toolpaths = m_place.GetToolpathHandle();
    return toolpaths != nullptr ? toolpaths->GetPickedLines(m_place) : PolyLines();
}

void mkdToolpathCustomGraphic::Draw()
{
    if (tpgraphic::vxToolpathCoreManager* const toolpaths = m_place.GetToolpathHandle())
        toolpaths->Draw(m_place);
}

} // namespace rovan
