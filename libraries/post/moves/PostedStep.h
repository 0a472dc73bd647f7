#pragma once

#include <post/machines/vxMachDef.h>
#include <post/moves/vxPostedMove.h>

#include <array>
#include <cstddef>
#include <vector>

namespace post
{

/// A posted move of whatever machine, while a whole toolpath is being posted: with as many angles as that has rotary
/// axes, and with its place in the toolpath. So every stage of posting is one function for all machines.
class ROVAN_API PostedStep final : public vxPostedMove
{
public:
    PostedStep() = default;
    explicit PostedStep(const vxPostedMove& move, std::size_t source = 0, bool isInserted = false);

    /// The clone is of the kind of move that machines with so many rotary axes make.
    [[nodiscard]] misc::vxAutoPointer<vxPostedMove> Clone() const override;

    [[nodiscard]] std::span<const double> GetAngles() const noexcept override { return {m_angles.data(), m_count}; }
    [[nodiscard]] std::span<double> GetAngles() noexcept override { return {m_angles.data(), m_count}; }

    /// The index of the move of the toolpath that it belongs to. Steps before that move, which lead there, have it,
    /// too.
    [[nodiscard]] std::size_t GetSource() const noexcept { return m_source; }
    void SetSource(std::size_t source) noexcept { m_source = source; }

    /// Whether posting has added it, and it is no move of the toolpath.
    [[nodiscard]] bool IsInserted() const noexcept { return m_isInserted; }

    /// Which rotary axis may stand anywhere here, since the tool lies along it. Unlike GetAngleState, it stays when
    /// that axis has got its angle.
    [[nodiscard]] AngleState GetPole() const noexcept { return m_pole; }
    void SetPole(AngleState pole) noexcept { m_pole = pole; }

    /// Which of the two solutions for the rotary axes this is, 0 or 1, and whether the limits leave only that one here.
    [[nodiscard]] std::size_t GetSolution() const noexcept { return m_isSecondSolution ? 1 : 0; }
    [[nodiscard]] bool IsOnlySolution() const noexcept { return m_isOnlySolution; }
    void SetSolution(std::size_t solution, bool isOnlySolution) noexcept
    {
        m_isSecondSolution = solution == 1;
        m_isOnlySolution = isOnlySolution;
    }

    /// Whether the axes turn to here at once, however near the step before is: to the other solution, or to the other
    /// side of a table.
    [[nodiscard]] bool TurnsOver() const noexcept { return m_turnsOver; }
    void SetTurnsOver(bool turnsOver) noexcept { m_turnsOver = turnsOver; }

private:
    std::array<double, 3> m_angles{};
    std::size_t m_source = 0;
    AngleState m_pole = AngleState::Determined;
    std::uint8_t m_count = 0;
    bool m_isInserted = false;
    bool m_isSecondSolution = false;
    bool m_isOnlySolution = false;
    bool m_turnsOver = false;
};

/// The steps have the order in which the machine goes through them.
using PostedSteps = std::vector<PostedStep>;

/// By which a rotary axis turns the most between two steps, the short way round, in degrees.
[[nodiscard]] ROVAN_API double GetLargestTurn(const PostedStep& from, const PostedStep& to) noexcept;

/// Whether the tool points the opposite way afterwards, such as from a hole to the one on the other side of the part.
/// No way between both directions is the shortest.
[[nodiscard]] ROVAN_API bool TurnsToolRound(const PostedStep& from, const PostedStep& to) noexcept;

} // namespace post
