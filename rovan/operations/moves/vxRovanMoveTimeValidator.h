#pragma once

namespace opCollection
{

/// Looks at the time of each move that is loaded, and leaves out what can't be one.
class vxRovanMoveTimeValidator
{
public:
    /// The time to store, in seconds.
    [[nodiscard]] float Validate(float time, bool isPhantom) noexcept;

    /// The next time counts as 0.
    void SkipNext() noexcept { m_skipsNext = true; }

    /// Whether there was a negative or infinite time.
    [[nodiscard]] bool HasInvalidTime() const noexcept { return m_hasInvalidTime; }

    /// Whether all moves but phantom ones have taken time.
    [[nodiscard]] bool AreAllPositive() const noexcept { return m_areAllPositive; }

private:
    bool m_skipsNext = false;
    bool m_hasInvalidTime = false;
    bool m_areAllPositive = true;
};

} // namespace opCollection
