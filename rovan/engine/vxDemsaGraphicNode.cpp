/*
 * Measures and draws an object of the machine through the engine's node for it. The node is looked
 * up at each call and not kept, as an object can get a new one.
 */
#include <rovan/engine/vxDemsaGraphicNode.h>

namespace rovan
{

vxDemsaGraphicNode::Box vxDemsaGraphicNode::GetBoundingBox() const
{
    return demsa::vxGeometryNode(m_engine.GetNode(m_object)).GetGlobalBoundingBox();
}

void vxDemsaGraphicNode::SetAppearance(const mmedia::vxAppearance&)
{
    throw misc::vxException(0,
                            u"Setting appearance to a vxDemsaGraphicNode. \t\t\t\t\t\t\t\t\t  \t\t\tPlease set the "
                            u"appearance through its associated mkdKinematicObject");
}

void vxDemsaGraphicNode::Draw()
{
    using Mode = vxDemsaVisualization::vxMachineTreeViewModel::Mode;
    const std::int32_t id = m_engine.GetNode(m_object).GetId();
    // The view model takes a list of ids; this one has length 1.
    m_engine.GetViewModel()->DrawNodes({&id, 1}, Mode::SurfacesAndEdges);
}

} // namespace rovan
