#pragma once

#include <cadcam/values/BoundingBox.h>

#include <misc/core/vxColor.h>

#include <optional>

namespace rovan
{

/// What a stock knows of whoever takes material off it. Places are in the stock's coordinates.
class ROVAN_API vxStockHandle
{
public:
    using Point = cadcam::vxTPoint3d<float>;

    virtual ~vxStockHandle() = default;

    /// @param transparency from 0 for opaque to 1
    virtual void SetStockColor(const misc::vxColor& color, float transparency) = 0;

    // A stock that isn't drawn by who cuts it is shown by its mesh.

    [[nodiscard]] virtual bool CanDraw() const { return false; }

    /// Draws what is left of the stock, in the current context of OpenGL, where its matrices say.
    virtual void Draw() {}

    /// The box around what is drawn; empty when nothing is left.
    [[nodiscard]] virtual cadcam::vx3dBoundingBox<float> GetBoundingBox() const { return {}; }

    /// The user picks what he sees along a line.
    /// @returns where it first meets the stock
    virtual std::optional<Point> PickStockPoint(const Point& /*from*/, const Point& /*to*/) { return {}; }
};

} // namespace rovan
