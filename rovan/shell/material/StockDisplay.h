/*
 * Lets the verification change what the machine shows without knowing the mesh keeper or the view:
 * it calls the ShownStocks interface, and the class passes the calls on. Meshes go to the keeper;
 * graphics, chunks and information providers go to the view.
 */
#pragma once

#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>
#include <rovan/verification/ShownStocks.h>

namespace shell
{

/// Shows in the machine what the verification leaves of the stocks.
class StockDisplay final : public rovan::ShownStocks
{
public:
    // Keeps references alone, so the core, the view and the mesh keeper have to outlive it.
    StockDisplay(const Core& core, View& view, vxRovanOperationMeshKeeper& meshes)
        : m_core(core), m_view(view), m_meshes(meshes)
    {
    }

    void SetMesh(const misc::vxAutoPointer<rovan::mkdPolygonalGeometry>& part, const Mesh& mesh) override;
    void ShowCutStock(const rovan::mkdStockGeometry& stock, const Mesh& mesh) override;
    [[nodiscard]] Mesh GetUncutMesh(const rovan::mkdPolygonalGeometry& part) const override;
    void ShowUncutStock(const rovan::mkdStockGeometry& stock) override;
    void UpdateStockGraphics(const rovan::mkdStockGeometry& stock) override;
    void ShowChunk(const rovan::mkdStockGeometry& chunk, const rovan::mkdStockGeometry& stock) override;
    void HideChunk(const rovan::mkdStockGeometry& chunk) override;
    [[nodiscard]] std::uint32_t GetAnimationLength() const override;
    void AddInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder) override;
    void RemoveInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder) override;

private:
    // Matches by name alone, as the objects themselves may differ.
    [[nodiscard]] misc::vxAutoPointer<rovan::mkdStockGeometry> FindShown(const rovan::mkdStockGeometry& stock) const;

    const Core& m_core;
    View& m_view;
    vxRovanOperationMeshKeeper& m_meshes;
};

} // namespace shell
