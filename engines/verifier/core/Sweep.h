#pragma once

#include <engines/collision/vxRigidFrame.h>
#include <engines/verifier/core/Bodies.h>

#include <cadcam/values/BoundingBox.h>

#include <algorithm>
#include <array>
#include <deque>
#include <span>
#include <vector>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// Along which axis of its coordinates the line runs about which the stock turns while it is cut.
enum class TurningAxis : std::uint8_t
{
    X,
    Y,
    Z,
    None
};

/// The line itself.
struct TurningLine
{
    TurningAxis axis = TurningAxis::None;
    std::array<float, 2> centre = {}; ///< where it lies, along the next two axes

    constexpr TurningLine() noexcept = default;
    constexpr TurningLine(TurningAxis direction, const std::array<float, 2>& place = {}) noexcept
        : axis(direction), centre(place)
    {
    }

    [[nodiscard]] constexpr bool Exists() const noexcept { return axis != TurningAxis::None; }

    [[nodiscard]] Vector GetDirection() const noexcept;

    /// Its point that has no height along it.
    [[nodiscard]] Vector GetFoot() const noexcept;
};

/// How far along the line a place lies, and how far from it: x and y. z is 0. So all places that a turning stock brings
/// to the same point of a tool become one.
[[nodiscard]] Vector Fold(const Vector& place, const TurningLine& line) noexcept;

/// A convex body on its way, without turning or turning by so little that it can be taken for even.
///
/// Its own frame has the axis of the tool, halfway, as z; x lies along the way, so that a tool that doesn't turn never
/// moves in y.
///
/// When the stock turns, places are folded, and the outline isn't half of a round body but all that a flat shape
/// passes. So it has no way.
///
/// Any other solid may turn as far as it likes: see SolidView. Its frame is that of the tool at the start. A stock that
/// turns never meets solids: see FoldedCuts.
struct Sweep
{
    static constexpr std::uint32_t NoQuestion = ~std::uint32_t{0};

    const ConvexOutline* outline; ///< lasts longer than the sweep; null for a solid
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
    bool isBlunt = false; ///< see Move

    TurningLine turningLine = {};
    const Solid* solid = nullptr; ///< lasts longer than the sweep
    Vector turn = {};             ///< of the solid, in the frame: the axis about which it turns, as long as the angle

    [[nodiscard]] bool IsTurned() const noexcept { return turningLine.Exists(); }
    [[nodiscard]] bool IsTilting() const noexcept { return tilt.x != 0 || tilt.y != 0; }

    /// Makes it a question. The box must be that of the body.
    /// @param distance below 0 when the body has to come deeper than that
    void Ask(std::uint32_t number, float distance)
    {
        question = number;
        reach = distance;
        box.Inflate(std::max(distance, 0.0F) * Vector{1, 1, 1});
    }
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

    /// In how many steps the tool turns by so little each that its axis moves nearly straight, and that its distances
    /// are as good as convex; 1 when it doesn't turn.
    [[nodiscard]] int CountSteps() const;

    /// @param time from 0 to 1
    [[nodiscard]] Pose GetPose(double time) const;

    /// The same for a body that has an axis of its own in the tool.
    [[nodiscard]] Pose GetPose(double time, const ConvexOutline::Axis& axis) const;

    /// From where the tip starts to where it ends.
    [[nodiscard]] const Vector& GetShift() const noexcept { return m_way; }

    /// About which line the tool turns, also when that is its own axis; as long as the angle.
    [[nodiscard]] Vector GetTurn() const noexcept { return m_angle * m_pivot; }

    /// The axes of the tool, as they are then.
    [[nodiscard]] std::array<Vector, 3> GetAxes(double time) const;

private:
    [[nodiscard]] Vector Turn(const Vector& direction, double time) const;

    Vector m_start;
    Vector m_way;
    std::array<Vector, 3> m_startAxes;
    Vector m_pivot;
    double m_angle = 0;
    bool m_isTilting;
};

/// A part of a motion, from 0 to 1.
struct TimeSpan
{
    double start = 0;
    double end = 1;

    [[nodiscard]] static TimeSpan GetStep(int step, int count) noexcept
    {
        return {static_cast<double>(step) / count, static_cast<double>(step + 1) / count};
    }
};

/// Appends what the bodies sweep in that time.
/// @param time one step of the motion
void AppendSweeps(std::vector<Sweep>& sweeps, const Bodies& bodies, const Motion& motion, const TimeSpan& time,
                  std::uint32_t cause);

/// The same for all steps.
void AppendSweeps(std::vector<Sweep>& sweeps, const Bodies& bodies, const Motion& motion, std::uint32_t cause);

/// Whether it is the axis of the tool, but for what nobody would see in a stock with such cells.
[[nodiscard]] bool IsOnLine(const vxRigidFrame& tool, const TurningLine& line, double cell);

/// Whether the line is parallel to the tool's x-z plane, in which flat shapes lie.
[[nodiscard]] bool IsAlongLine(const vxRigidFrame& tool, const TurningLine& line);

/// The same for all of a move: the tool may turn, but only in that plane.
[[nodiscard]] bool TurnsInPlane(const vxRigidFrame& from, const vxRigidFrame& to, const TurningLine& line);

/// Of the tool's x-z plane above the line, along the tool's y axis.
[[nodiscard]] double GetHeight(const vxRigidFrame& from, const vxRigidFrame& to, const TurningLine& line);

/// Whether AppendTurnedSweeps knows that way: the tool doesn't turn, and stays in a plane along the line.
[[nodiscard]] bool StaysInPlane(const vxRigidFrame& from, const vxRigidFrame& to, const TurningLine& line);

/// The same for a stock that turns, and for bodies without solids. There, outlines are flat shapes in the tool's x-z
/// plane, in which the tool has to stay. It may lie above or below the line. Where shapes reach beyond the line, they
/// cut on the other side, too.
/// @param folded gets outlines that the sweeps name
void AppendTurnedSweeps(std::vector<Sweep>& sweeps, const Bodies& bodies, const vxRigidFrame& from,
                        const vxRigidFrame& to, const TurningLine& line, std::uint32_t cause,
                        std::deque<ConvexOutline>& folded);

/// When a line of an outline comes nearest to a place, on a way without turning: after the part of the way at which the
/// axis passes the place, and later by so much for each unit that it passes beside it.
struct LineTiming
{
    float lag;
    bool isFixed; ///< the way is so steep that it is always one of the ends
    float fixedTime;
};

class SolidView;

/// A sweep as seen from a place nearby, in numbers that suffice there.
struct LocalSweep
{
    const SolidView* solid = nullptr; ///< then nothing else matters but the cause, the question and the reach

    /// The body's, but for an end that can't matter here.
    std::span<const ConvexOutline::Line> lines;
    std::span<const ConvexOutline::Arc> arcs;

    std::uint32_t cause;
    std::uint32_t question;
    float reach;
    bool isBlunt;
    bool isTilting = false;
    bool isLevel = false;     ///< neither tilting nor moving along its axis
    bool hasTwoLines = false; ///< and neither is level nor tilting, so that the timings hold
    bool isBall = false;      ///< not tilting, and half a ball with an endless shank, as far as it matters here
    bool isCylinder = false;  ///< a flat or bull-nosed end with an endless shank that moves sideways and up or down
    std::array<std::array<float, 3>, 3> axes;
    std::array<float, 3> origin; ///< of the place, seen from the tip at the start of the way
    std::array<float, 3> way;
    std::array<float, 2> tilt;
    std::array<LineTiming, 2> timings;
    std::array<LineTiming, 2> endTimings; ///< the same for where the outline begins and ends, which may be in a tip
    float bend; ///< how far the true motion of a tilting tool strays from an even one, for points at the place
    float turn; ///< the angle by which it turns

    TurningAxis turningAxis;
    std::array<float, 2> fromAxis; ///< of the place, along the next two axes

    /// @param radius of the surroundings that matter. Parts of the way from which the tool doesn't reach them are left
    /// out.
    LocalSweep(const Sweep& sweep, const Vector& place, double radius);

    /// @param view of the sweep, which is one of a solid. Must outlive this
    LocalSweep(const Sweep& sweep, const SolidView& view) noexcept;

    /// Whether it removes all that it passes, whatever has been removed before.
    [[nodiscard]] bool Cuts() const noexcept { return question == Sweep::NoQuestion && !isBlunt; }

    /// How much its distances may bend away from a plane between a point near the place and all that is no further from
    /// that point than the radius.
    /// @param spread how far the point may lie from the middle along each axis
    [[nodiscard]] float GetBend(const std::array<float, 3>& middle, float radius, float spread = 0) const noexcept;

    /// Whether both move the same body at the same height, to the last bit.
    [[nodiscard]] bool IsLevelWith(const LocalSweep& other) const noexcept
    {
        return isLevel && other.isLevel && lines.data() == other.lines.data() && lines.size() == other.lines.size() &&
               axes[2] == other.axes[2] && origin[2] == other.origin[2];
    }
};

}
