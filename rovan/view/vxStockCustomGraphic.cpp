/*
 * Forwards drawing and bounds to the stock's handle, which is fetched anew on each call because
 * there may be none; then nothing is drawn.
 */
#include <rovan/view/vxStockCustomGraphic.h>

namespace rovan
{

vxStockCustomGraphic::Box vxStockCustomGraphic::GetBoundingBox() const
{
    // The mutable box is refreshed only while there is a handle; before the first one it is still
    // default-constructed.
    if (const vxStockHandle* const handle = m_stock.GetStockHandle())
        m_box = handle->GetBoundingBox();
    return m_box;
}

void vxStockCustomGraphic::SetAppearance(const misc::vxAutoPointer<mmedia::vxAppearance>& appearance)
{
    SetAppearance(*appearance);
}

void vxStockCustomGraphic::SetAppearance(const mmedia::vxAppearance&)
{
    throw misc::vxException(0,
                            u"Setting appearance to a vxStockCustomGraphic. \t\t\tPlease set the appearance through "
                            u"its associated mkdKinematicObject");
}

void vxStockCustomGraphic::Draw()
{
    if (vxStockHandle* const handle = m_stock.GetStockHandle())
        handle->Draw();
}

} // namespace rovan
