#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/values/BoundingBox.h>
#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxAutoPointer.h>

#include <cstdint>
#include <optional>
#include <span>

namespace verifier
{
struct PassingBody;
}

namespace rovan
{

/// What is left of one stock while it is cut. Lengths are in the machine's unit, places in the stock's coordinates.
class VerifiedStock
{
public:
    using Point = cadcam::vxTPoint3d<float>;
    using Box = cadcam::vx3dBoundingBox<float>;
    using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;

    /// Which way the bar lies that the part is cut off from.
    enum class Axis : std::int32_t
    {
        X,
        Y,
        Z
    };

    virtual ~VerifiedStock() = default;

    /// There is nothing to hand over below 2; above 2 the stock has been cut.
    [[nodiscard]] virtual std::uint32_t GetState() const = 0;
    [[nodiscard]] virtual Axis GetAxis() const = 0;
    /// Any point of the line about which it turns.
    [[nodiscard]] virtual Point GetCentre() const = 0;
    /// Empty when nothing is left.
    [[nodiscard]] virtual Box GetBoundingBox() const = 0;
    [[nodiscard]] virtual Mesh GetMesh() const = 0;
    /// Goes up whenever its shape changes; 0 before that, and while nothing is cut.
    [[nodiscard]] virtual std::uint32_t GetChangeCount() const = 0;
    /// Tools that have laid material on stayed within this on their way. It only grows until the stock begins anew.
    [[nodiscard]] virtual Box GetAdditions() const = 0;
    /// See vxRovanVerifier.
    [[nodiscard]] virtual bool IsReachedBy(const verifier::PassingBody& body, float distance) const = 0;
    /// The nearest place on the stock, or nothing.
    [[nodiscard]] virtual std::optional<Point> Project(const Point& point) const = 0;
    /// Whether the nearest pieces to these places don't hang together.
    [[nodiscard]] virtual bool IsCutBetween(const Point& one, const Point& other) const = 0;

    /// Keeps what hangs together with any of the points.
    virtual void CutAt(std::span<const Point> points, float tolerance) = 0;
    /// What hangs together with any of the points goes, and becomes the destination.
    virtual void CutAndTransfer(std::span<const Point> points, VerifiedStock& destination) = 0;
    /// Shows what has been handed over.
    virtual void Update() = 0;
};

} // namespace rovan
