#pragma once

#include <post/moves/vxPostedMove.h>

#include <algorithm>
#include <array>

namespace post
{

/// What every kind of posted move does alike. A kind derives from this with itself and the number of its angles.
template <class Kind, std::size_t Count>
class ROVAN_API PostedMoveOf : public vxPostedMove
{
public:
    /// The angles are in degrees.
    using Angles = std::array<double, Count>;

    PostedMoveOf() = default;
    explicit PostedMoveOf(const Basics& basics, const Angles& angles = {},
                          AngleState state = AngleState::Determined) noexcept
        : vxPostedMove(basics), m_angles(angles)
    {
        SetAngleState(state);
    }

    /// What a move of another kind has, too. Angles that it lacks are 0.
    explicit PostedMoveOf(const vxPostedMove& move) noexcept : vxPostedMove(move)
    {
        std::ranges::copy(move.GetAngles().first(std::min(Count, move.GetAngles().size())), m_angles.begin());
    }

    [[nodiscard]] misc::vxAutoPointer<vxPostedMove> Clone() const final
    {
        return misc::MakeAutoPointer<Kind>(static_cast<const Kind&>(*this));
    }
    [[nodiscard]] std::span<const double> GetAngles() const noexcept final { return m_angles; }
    [[nodiscard]] std::span<double> GetAngles() noexcept final { return m_angles; }

private:
    Angles m_angles{};
};

} // namespace post
