#pragma once

#include <post/builders/PostingSetup.h>
#include <post/builders/sources.h>
#include <post/moves/PostedStep.h>

#include <array>

namespace post
{

/// What is known of a tool before its angles are found.
struct SolveHints
{
    bool prefersNearestToZero = false; ///< whether the way with the smaller angles comes first
    double previousAngle = 0;          ///< of the first rotary axis, in the step before
};

/// Finds where the axes of one machine go for a tool. All that kinds of machines don't do alike lies behind it, so
/// whatever posts a toolpath is written once, for any number of rotary axes.
class ROVAN_API PoseSolver
{
public:
    /// Both ways in which the rotary axes give the tool its direction. Where there is only one, both are the same.
    using Candidate = std::array<PostedStep, 2>;

    virtual ~PoseSolver();

    /// The machine's directions have the length 1.
    [[nodiscard]] virtual const vxMachDef& GetMachine() const noexcept = 0;

    /// As it counts: without a tool length, where the parameters ignore that.
    [[nodiscard]] const PostingSetup& GetSetup() const noexcept { return m_setup; }
    [[nodiscard]] const vxQDLParam& GetParameters() const noexcept { return m_setup.parameters; }

    /// Within the limits or not. An axis that may stand anywhere has some angle, and the angle state tells which one
    /// it is; where the parameters want it, it has been turned so that the linear axes keep their limits.
    /// @param source in the frame of the part as it lies on the machine
    /// @throws vxPostException AbstractMove, SixAxisToolpath, WrongKind for a move of a kind that the machine doesn't
    /// make; UnsupportedMovement, NoSolutionForAngles, InvalidSawOrientation for directions that it can't give the tool
    [[nodiscard]] Candidate Solve(const cadcam::vxCNCMove& source, const MoveNotes& notes,
                                  const SolveHints& hints = {}) const;

    /// Gives an axis that may stand anywhere the angle with which toolpaths are to start.
    void ApplyPreferredStartAngle(PostedStep& step) const;

    /// Leaves an axis that may stand anywhere where the step before has it, if the linear axes can follow.
    virtual void ResolveFreeAngle(const PostedStep& previous, PostedStep& step) const;

    /// Turns an axis that may stand anywhere. So that a saw keeps its direction, its third axis turns against the
    /// first.
    /// @param angles of all rotary axes, in degrees
    virtual void TurnFreeAxis(std::span<double> angles, std::size_t axis, double angle) const = 0;

    /// Turns the rotary axes, and takes the linear ones along, so that the tip stays where it is on the part. The
    /// direction of the tool is left as the step has it.
    /// @param angles in degrees, one for each rotary axis
    void SetAngles(PostedStep& step, std::span<const double> angles) const;

    /// The same, and the step's direction, and that of its saw, become those which the angles give them.
    void TurnTool(PostedStep& step, std::span<const double> angles) const;

    /// Turns the rotary axes alone: the linear ones stay where they are, and the tool leaves its place on the part.
    void TurnAtRest(PostedStep& step, std::span<const double> angles) const;

protected:
    explicit PoseSolver(const PostingSetup& setup);
    PoseSolver(const PoseSolver&) = default;
    PoseSolver& operator=(const PoseSolver&) = default;

    [[nodiscard]] virtual Candidate Build(const cadcam::vxCNCMove& source, const MoveNotes& notes,
                                          bool prefersNearestToZero) const = 0;

private:
    /// Gives a step the directions that its angles give tool and saw.
    void UpdateDirections(PostedStep& step) const;

    /// For a table that may stand anywhere, when the parameters have it make room for the linear axes. If it has to
    /// turn for that, it isn't free any more.
    void TurnIntoTravel(PostedStep& step, double previousAngle) const;

    PostingSetup m_setup;
};

/// For a machine of any kind, in whose units parameters and dynamics are from then on.
/// @throws misc::vxException "Accessing VX_NULL pointer" for no machine
/// @throws vxcadcamException NullVector for a spindle or a rotary axis without a direction
[[nodiscard]] ROVAN_API misc::vxAutoPointer<const PoseSolver> MakePoseSolver(const vxMachDef& machine,
                                                                             const PostingSetup& setup);

} // namespace post
