#pragma once

#include <engines/collision/vxRigidFrame.h>
#include <engines/verifier/core/ConvexOutline.h>

#include <cadcam/values/BoundingBox.h>

#include <array>
#include <span>
#include <vector>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// The axis about which the stock turns while it is cut: x, y or z through its origin.
enum class TurningAxis : std::uint8_t
{
    X,
    Y,
    Z,
    None
};

/// How far along the axis a place lies, and how far from it: x and y. z is 0. So all places that a turning stock brings
/// to the same point of a tool become one.
[[nodiscard]] Vector Fold(const Vector& place, TurningAxis axis) noexcept;

/// A convex body on its way, without turning or turning by so little that it can be taken for even.
///
/// Its own frame has the axis of the tool, halfway, as z; x lies along the way, so that a tool that doesn't turn never
/// moves in y.
///
/// When the stock turns, places are folded, and the outline isn't half of a round body but a flat shape as it is.
struct Sweep
{
    static constexpr std::uint32_t NoQuestion = ~std::uint32_t{0};

    const ConvexOutline* outline; ///< lasts longer than the sweep
    std::uint32_t cause;          ///< the number of its move, 1 for the first of the stock
    std::array<Vector, 3> axes;   ///< of the frame
    Vector start;                 ///< of the tip, seen from the stock
    Vector way;                   ///< of the tip, in the frame
    Vector tilt;                  ///< by how much the tool's axis changes on the way, in the frame; z is 0
    cadcam::BoundingBox<Vector> box;

    /// A sweep with a question removes nothing. It asks whether the body comes nearer to material than the reach, after
    /// everything that stands before it in the list has been removed.
    std::uint32_t question = NoQuestion;
    float reach = 0;

    TurningAxis turningAxis = TurningAxis::None;

    [[nodiscard]] bool IsTurned() const noexcept { return turningAxis != TurningAxis::None; }
    [[nodiscard]] bool IsTilting() const noexcept { return tilt.x != 0 || tilt.y != 0; }
};

/// What moves in one go, and turns evenly about one axis, the shorter way.
class Motion
{
public:
    struct Pose
    {
        Vector tip;
        Vector axis;
    };

    Motion(const vxRigidFrame& from, const vxRigidFrame& to);

    /// In how many steps the tool turns by so little each that its axis moves nearly straight; 1 when it doesn't turn.
    [[nodiscard]] int CountSteps() const;

    /// @param time from 0 to 1
    [[nodiscard]] Pose GetPose(double time) const;

private:
    Vector m_start;
    Vector m_way;
    Vector m_startAxis;
    Vector m_pivot;
    double m_angle = 0;
};

/// @param from, to the poses at the ends of a step
[[nodiscard]] Sweep MakeSweep(const ConvexOutline& body, const Motion::Pose& from, const Motion::Pose& to,
                              std::uint32_t cause);

/// Appends a sweep of each of the bodies for each step.
void AppendSweeps(std::vector<Sweep>& sweeps, std::span<const ConvexOutline> bodies, const Motion& motion,
                  std::uint32_t cause);

/// The same for a flat shape that cuts a turning stock. Its outline lies in the tool's x-z plane, which has to hold the
/// axis. Where it reaches beyond the axis, it cuts on the other side, too.
/// @throws misc::vxException when the plane doesn't hold the axis or the tool turns
void AppendTurnedSweeps(std::vector<Sweep>& sweeps, std::span<const ConvexOutline> shapes, const vxRigidFrame& from,
                        const vxRigidFrame& to, TurningAxis axis, std::uint32_t cause);

/// When a line of an outline comes nearest to a place, on a way without turning: after the part of the way at which the
/// axis passes the place, and later by so much for each unit that it passes beside it.
struct LineTiming
{
    float lag;
    bool isFixed; ///< the way is so steep that it is always one of the ends
    float fixedTime;
};

/// A sweep as seen from a place nearby, in numbers that suffice there.
struct LocalSweep
{
    /// The body's, but for an end that can't matter here.
    std::span<const ConvexOutline::Line> lines;
    std::span<const ConvexOutline::Arc> arcs;

    std::uint32_t cause;
    std::uint32_t question;
    float reach;
    bool isTilting;
    bool isLevel;     ///< neither tilting nor moving along its axis
    bool hasTwoLines; ///< and neither is level nor tilting, so that the timings hold
    bool isBall;      ///< not tilting, and half a ball with an endless shank, as far as it matters here
    std::array<std::array<float, 3>, 3> axes;
    std::array<float, 3> origin; ///< of the place, seen from the tip at the start of the way
    std::array<float, 3> way;
    std::array<float, 2> tilt;
    std::array<LineTiming, 2> timings;
    float bend; ///< how far the true motion of a tilting tool strays from an even one, for points at the place
    float turn; ///< the angle by which it turns

    TurningAxis turningAxis;
    std::array<float, 2> fromAxis; ///< of the place, along the next two axes

    /// @param radius of the surroundings that matter. Parts of the way from which the tool doesn't reach them are left
    /// out.
    LocalSweep(const Sweep& sweep, const Vector& place, double radius);

    /// How much its distances may bend away from a plane between a point near the place and all that is no further from
    /// that point than the radius.
    [[nodiscard]] float GetBend(const std::array<float, 3>& middle, float radius) const noexcept;
};

}
