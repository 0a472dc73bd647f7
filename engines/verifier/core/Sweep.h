#pragma once

#include <engines/collision/vxRigidFrame.h>
#include <engines/verifier/core/ConvexOutline.h>

#include <cadcam/values/BoundingBox.h>

#include <array>
#include <vector>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// A convex body on its way, without turning or turning by so little that it can be taken for even.
///
/// Its own frame has the axis of the tool, halfway, as z; x lies along the way, so that a tool that doesn't turn never
/// moves in y.
struct Sweep
{
    const ConvexOutline* outline; ///< lasts longer than the sweep
    std::uint32_t move;           ///< 1 for the first of the stock
    std::array<Vector, 3> axes;   ///< of the frame
    Vector start;                 ///< of the tip, seen from the stock
    Vector way;                   ///< of the tip, in the frame
    Vector tilt;                  ///< by how much the tool's axis changes on the way, in the frame; z is 0
    cadcam::BoundingBox<Vector> box;

    [[nodiscard]] bool IsTilting() const noexcept { return tilt.x != 0 || tilt.y != 0; }
};

/// Appends a sweep for each of the bodies, or several when the tool turns.
void AppendSweeps(std::vector<Sweep>& sweeps, std::span<const ConvexOutline> bodies, const vxRigidFrame& from,
                  const vxRigidFrame& to, std::uint32_t move);

/// A sweep as seen from a place nearby, in numbers that suffice there.
struct LocalSweep
{
    const ConvexOutline* outline;
    std::uint32_t move;
    bool isTilting;
    bool isLevel; ///< neither tilting nor moving along its axis
    std::array<std::array<float, 3>, 3> axes;
    std::array<float, 3> origin; ///< of the place, seen from the tip at the start of the way
    std::array<float, 3> way;
    std::array<float, 2> tilt;
    float bend; ///< how far the true motion of a tilting tool strays from an even one, for points at the place
    float turn; ///< the angle by which it turns

    /// @param radius of the surroundings that matter. Parts of the way from which the tool doesn't reach them are left
    /// out.
    LocalSweep(const Sweep& sweep, const Vector& place, double radius);
};

}
