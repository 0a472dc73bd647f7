#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <utility>

namespace shell
{

/// Whether moves are followed by checks: what the host has switched, and who holds checks back for a while.
class CheckSwitches
{
public:
    /// What becomes of a way on which checks were held back.
    enum class Afterwards : std::uint8_t
    {
        Look,  ///< it is looked at, where the simulation has gone on; else the place to which it led
        Jump,  ///< nobody looks at it, unless it ends within a move: the end of that looks at all of it
        Begin, ///< nobody looks at it, but at the place to which it led
        Return ///< there is none: the machine is back where it was, or somebody else looks at it
    };
    /// How many hold checks back, by what becomes of the way.
    using Holds = std::array<std::size_t, 4>;

    [[nodiscard]] bool IsEnabled() const noexcept { return m_isEnabled; }
    /// @returns how it was before, as does the next one
    bool Enable(bool isEnabled) noexcept { return std::exchange(m_isEnabled, isEnabled); }
    bool FollowMoves(bool followsMoves) noexcept { return std::exchange(m_followsMoves, followsMoves); }
    /// By what the host has switched, whether or not somebody holds them back.
    [[nodiscard]] bool AreOn() const noexcept { return m_isEnabled && m_followsMoves; }

    void Hold(Afterwards afterwards) noexcept { ++m_holds[static_cast<std::size_t>(afterwards)]; }
    void Release(Afterwards afterwards) noexcept { --m_holds[static_cast<std::size_t>(afterwards)]; }
    Holds Exchange(const Holds& holds) noexcept { return std::exchange(m_holds, holds); }
    [[nodiscard]] bool AreHeld() const noexcept { return m_holds != Holds(); }
    [[nodiscard]] bool AreHeldFor(Afterwards afterwards) const noexcept
    {
        return m_holds[static_cast<std::size_t>(afterwards)] != 0;
    }

private:
    bool m_isEnabled = true;
    bool m_followsMoves = true;
    Holds m_holds{};
};

} // namespace shell
