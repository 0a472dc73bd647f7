#pragma once

#include <engines/collision/core/Screw.h>

#include <vector>

namespace collision
{

/// Where an object stands, and how it got there since the last check.
class Way
{
public:
    /// Puts it there without a way between. What it did since the last check stays to be checked.
    /// @param reach a ball around all of the object, in its own frame
    void Place(const Pose& pose, const Ball& reach);

    /// Moves it from one pose to the other, after whatever it did before.
    /// @param stage counts the motions since the last check. Objects move at the same time when it is in the same one.
    void Move(const Pose& from, const Pose& to, std::size_t stage, const Ball& reach);

    /// The body has got another shape, which counts for all of the way since the last check.
    void MeasureAgain(const Ball& reach) noexcept;

    /// The motions have been checked.
    void Forget() noexcept;

    [[nodiscard]] const Pose& GetPose() const noexcept { return m_pose; }

    /// Whether it has been placed somewhere else since the last check.
    [[nodiscard]] bool HasJumped() const noexcept { return m_hasJumped; }

    /// How many stages it moves in; it stands still in those that follow.
    [[nodiscard]] std::size_t GetStageCount() const noexcept { return m_legs.empty() ? 0 : m_legs.back().stage + 1; }
    [[nodiscard]] Screw GetMotion(std::size_t stage) const noexcept;

    /// How far any of its points can have gone since the last recount. It only grows; who remembers it knows how much
    /// has become uncertain since then.
    [[nodiscard]] double GetTravel() const noexcept { return m_travel; }
    /// How often the travel has started from 0 again. What was remembered before says nothing any more.
    [[nodiscard]] std::size_t GetRecounts() const noexcept { return m_recounts; }
    /// And since the last check.
    [[nodiscard]] double GetNewTravel() const noexcept { return m_travel - m_checkedTravel; }

private:
    static constexpr double MostTravel = 1e6; ///< small steps would get lost in the rounding of much greater sums

    struct Leg
    {
        std::size_t stage = 0;
        Pose from;
        Pose to;
    };

    Pose m_pose;
    std::vector<Leg> m_legs;
    double m_travel = 0;
    double m_checkedTravel = 0;
    std::size_t m_recounts = 0;
    bool m_hasJumped = false;
};

}
