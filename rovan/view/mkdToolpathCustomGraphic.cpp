/*
 * Stands in the scene for the toolpaths of one place, without keeping any of them. Each query and
 * each drawing asks the place anew for its toolpath manager, which does the work; without a
 * manager the answers are empty and nothing is drawn. Appearance belongs to the place, so attempts
 * to set it here end in an exception.
 */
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
    // Goes to the other overload, so both ways of setting throw the same exception.
    SetAppearance(*appearance);
}

void mkdToolpathCustomGraphic::SetAppearance(const mmedia::vxAppearance&)
{
    throw misc::vxException(0,
                            u"Setting appearance to a mkdToolpathCustomGraphic. \t\t\tPlease set the appearance "
                            u"through its associated mkdKinematicObject");
}

mkdToolpathCustomGraphic::GeometryPointer mkdToolpathCustomGraphic::GetGeometryObject() const
{
    const tpgraphic::vxToolpathCoreManager* const toolpaths = m_place.GetToolpathHandle();
    const auto graphics = toolpaths != nullptr ? toolpaths->GetActiveToolpathGraphics(m_place.GetName())
                                               : std::list<tpgraphic::vxToolpathBaseManager::Graphic>();
    // This also covers a place without a manager, whose list is empty, so the pointer can be used
    // from here on.
    if (graphics.empty())
        return {};
    // These say how much is shown: everything, a range of points from first to last, or what
    // belongs to first alone. The manager fills them in, and they hold for all graphics of the
    // list.
    bool isPart = false;
    bool isPointRange = false;
    std::uint32_t first = 0;
    std::uint32_t last = 0;
    toolpaths->GetSingleOperationInfo(isPart, isPointRange, first, last);
    // One line is handed to each graphic in turn, in the order of the list.
    const auto line = misc::MakeAutoPointer<cadcam::vx3dPolyLine<float>>();
    for (const auto& graphic : graphics)
        if (!isPart)
            graphic->FetchPolyLinesArray(*line);
        else if (isPointRange)
            graphic->FetchPolyLinesArray(*line, first, last);
        else
            graphic->FetchPolyLinesArray(*line, first);
    return line;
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
