#pragma once

#include <post/builders/PoseSolver.h>

#include <array>
#include <optional>

namespace post
{

/// A rotary axis that may stand anywhere, since the tool lies along it. A saw needs its direction as well: the third
/// axis, which lies there, too, turns against the first one then.
class ROVAN_API FreeAxis
{
public:
    /// The value of a linear axis while the free one turns with the tip where it is on the part: mean + cosine *
    /// cos(angle) + sine * sin(angle).
    struct Wave
    {
        double mean = 0;
        double cosine = 0;
        double sine = 0;

        [[nodiscard]] double GetHeight() const noexcept;
        [[nodiscard]] double GetCrest() const noexcept; ///< the angle with the greatest value, in degrees
    };

    /// The one that is free in this step. Empty when none is, or when that is locked. That of a saw is in the table,
    /// with the saw in the head.
    /// @param mayCarrySlides whether it may carry linear axes, whose values are no waves then
    [[nodiscard]] static std::optional<FreeAxis> Find(const PoseSolver& solver, const PostedStep& step,
                                                      bool mayCarrySlides = false);

    [[nodiscard]] std::size_t GetIndex() const noexcept { return m_index; }

    [[nodiscard]] bool IsInTable() const noexcept;
    [[nodiscard]] double GetAngle(const PostedStep& step) const noexcept { return step.GetAngles()[m_index]; }

    /// Turns it with the tool where it is on the part.
    void Turn(PostedStep& step, double angle) const;

    [[nodiscard]] bool HasSaw() const noexcept { return m_thirdTurn != 0; }

    /// Turns the saw half way on the part from one step to another, however both axes share its turn.
    void TurnSawHalfWay(PostedStep& step, const PostedStep& previous, const PostedStep& next) const;

    /// Has the table do what the third axis would have turned the saw by, so that this stands at its angle.
    void TurnInsteadOfSaw(PostedStep& step, double thirdAngle) const;

    /// The waves of the three linear axes.
    [[nodiscard]] std::array<Wave, 3> GetWaves(const PostedStep& step) const;

private:
    FreeAxis(const PoseSolver& solver, std::size_t index) : m_solver(&solver), m_index(index) {}

    using Angles = std::array<double, 3>;
    [[nodiscard]] Angles GetTurned(const PostedStep& step, double angle) const;

    const PoseSolver* m_solver;
    std::size_t m_index;
    double m_thirdTurn = 0; ///< of the third axis for each degree of this one; 0 where that stays
};

} // namespace post
