/*
 * Passes new colours on to the stock handle, if there is one.
 */
#include <rovan/machine/model/mkdStockGeometry.h>

namespace rovan
{

void mkdStockGeometry::SetStockHandle(vxStockHandle* handle) noexcept
{
    // Counts even when the handle is null or unchanged.
    ++m_handleVersion;
    m_handle = handle;
}

void mkdStockGeometry::OnAppearanceChanged()
{
    if (m_handle != nullptr)
        m_handle->SetStockColor(GetAppearance().GetColor(), 0);
}

} // namespace rovan
