/*
 * Passes what the verification reports on to the mesh keeper, for meshes, and to the view, for
 * graphics. Where the machine may show a stock through another object, FindShown looks that up
 * first; parts and chunks are passed on as they come. Nothing is remembered between calls.
 */
#include <rovan/shell/material/StockDisplay.h>

namespace shell
{

/// The object of the simulated machine. The verification may know that of the definition.
misc::vxAutoPointer<rovan::mkdStockGeometry> StockDisplay::FindShown(const rovan::mkdStockGeometry& stock) const
{
    // Looked up anew on each call, since the object of this name can be a different one once the
    // machine has changed.
    return rovan::vxRovanMachDef::GetObject<rovan::mkdStockGeometry>(stock.GetName(), m_core.processor.GetObjectMap());
}

void StockDisplay::SetMesh(const misc::vxAutoPointer<rovan::mkdPolygonalGeometry>& part, const Mesh& mesh)
{
    m_meshes.SetMesh(part, mesh);
}

void StockDisplay::ShowCutStock(const rovan::mkdStockGeometry& stock, const Mesh& mesh)
{
    m_meshes.ShowCutStock(FindShown(stock), mesh);
}

StockDisplay::Mesh StockDisplay::GetUncutMesh(const rovan::mkdPolygonalGeometry& part) const
{
    return m_meshes.GetUncutMesh(part);
}

void StockDisplay::ShowUncutStock(const rovan::mkdStockGeometry& stock)
{
    if (m_core.processor.GetObjectMap().contains(stock.GetName())) // else the machine shows it no more
        m_meshes.ShowUncutStock(FindShown(stock));
}

void StockDisplay::UpdateStockGraphics(const rovan::mkdStockGeometry& stock)
{
    if (m_core.processor.GetObjectMap().contains(stock.GetName())) // else it was that of another machine
        m_view.UpdateObjectGraphics(*FindShown(stock));
}

void StockDisplay::ShowChunk(const rovan::mkdStockGeometry& chunk, const rovan::mkdStockGeometry& stock)
{
    m_view.AddObjectGraphics(chunk);
    // The chunk looks as its stock does at this moment; a later change to the stock's state isn't
    // passed on here.
    m_view.SetObjectVisualState(chunk, m_view.GetObjectVisualState(stock));
}

void StockDisplay::HideChunk(const rovan::mkdStockGeometry& chunk)
{
    m_view.RemoveObjectGraphics(chunk);
}

std::uint32_t StockDisplay::GetAnimationLength() const
{
    // Without a picture there is nothing to animate, so the length is 0.
    const vxRovanGraphRepresentation* const picture = m_view.GetGraphRepresentation();
    return picture != nullptr ? picture->GetAnimationLength() : 0;
}

void StockDisplay::AddInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder)
{
    m_view.AddInformationProvider(feeder);
}

void StockDisplay::RemoveInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder)
{
    m_view.RemoveInformationProvider(feeder);
}

} // namespace shell
