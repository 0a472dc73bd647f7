#pragma once

#include <rovan/machine/model/mkdStockGeometry.h>

namespace mmedia
{
class vxOpenGLSceneSheetFeeder;
}

namespace rovan
{

/// How the machine shows what is left of its stocks. The picture and the checks are told of each change.
class ShownStocks
{
public:
    using Mesh = mkdPolygonalGeometry::Mesh;

    /// Gives a part another mesh for as long as the job lasts.
    virtual void SetMesh(const misc::vxAutoPointer<mkdPolygonalGeometry>& part, const Mesh& mesh) = 0;

    virtual void ShowCutStock(const mkdStockGeometry& stock, const Mesh& mesh) = 0;
    /// What a part looks like when it neither turns with a spindle nor has been cut. It may be null.
    [[nodiscard]] virtual Mesh GetUncutMesh(const mkdPolygonalGeometry& part) const = 0;
    virtual void ShowUncutStock(const mkdStockGeometry& stock) = 0;
    /// The stock is drawn in another way, or whoever cuts it is somebody else.
    virtual void UpdateStockGraphics(const mkdStockGeometry& stock) = 0;

    /// Shows a chunk of a stock, in the way in which that is shown. It stands where it says.
    virtual void ShowChunk(const mkdStockGeometry& chunk, const mkdStockGeometry& stock) = 0;
    virtual void HideChunk(const mkdStockGeometry& chunk) = 0;
    /// See vxRovanGraphRepresentation; 0 without a picture.
    [[nodiscard]] virtual std::uint32_t GetAnimationLength() const = 0;

    /// @param feeder of a sheet over the picture; lives until it is removed, or as long as the simulation
    virtual void AddInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder) = 0;
    virtual void RemoveInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder) = 0;

protected:
    ~ShownStocks() = default;
};

} // namespace rovan
