#pragma once

#include <cadcam/values/vxMatrix.h>
#include <cadcam/values/vxTPoint2d.h>
#include <cadcam/values/vxTPoint3d.h>

#include <memory>

namespace rovan
{

/// The simulation, for whatever users do in its picture besides moving the view.
class PictureHost
{
public:
    using Point = cadcam::vxTPoint3d<float>;
    using PixelPoint = cadcam::vxTPoint2d<double>;
    using Matrix = cadcam::vxMatrix<double, 4, 4>;

    /// Keeps the picture for whoever works with it while handlers may end it. Null where nobody can.
    [[nodiscard]] virtual std::shared_ptr<const void> Hold() const = 0;

    // The tool as it stands in the machine. They throw when there is none.

    [[nodiscard]] virtual Point GetToolPosition() const = 0;
    [[nodiscard]] virtual Point GetToolAxisDirection() const = 0;
    /// @throws post::vxPostException for a place that the machine can't reach; it stays where it is then
    virtual void MoveToolTo(const Point& tip, const Point& direction) = 0;
    /// How the part has moved in the machine since the user saw it when he took hold of the tool.
    /// @param picture leads from the machine to what he sees
    /// @param start where he took hold
    /// @param isPress whether he does so now
    [[nodiscard]] virtual Matrix GetPartMotion(const Matrix& /*picture*/, const PixelPoint& /*start*/, bool /*isPress*/)
    {
        return {};
    }

    // What the host hears of. Points are in pixels.

    /// The position lies in the window.
    virtual void PickStockPoint(const PixelPoint& position) = 0;
    /// The position lies on the screen.
    virtual void GraphicSceneContextMenu(const PixelPoint& position) = 0;
    virtual void HighlightObject() = 0;
    [[nodiscard]] virtual bool IsToolpathEnabled() = 0;
    /// Both ends of a piece of a toolpath, the nearer one first.
    virtual void PickToolpathPoint(const Point& first, const Point& second) = 0;

protected:
    ~PictureHost() = default;
};

} // namespace rovan
