/*
 * Replaces a time that can't be one by 0 and keeps flags about all times seen so far, which
 * nothing here resets.
 */
#include <rovan/operations/moves/vxRovanMoveTimeValidator.h>

#include <cmath>
#include <limits>
#include <utility>

namespace opCollection
{

namespace
{

/// Seconds up to which a time counts as none.
constexpr float TimeTolerance = 1e-6F;

} // namespace

float vxRovanMoveTimeValidator::Validate(float time, bool isPhantom) noexcept
{
    // Cleared even when the time turns out invalid, so the skip can't pass on to a second move.
    const bool isSkipped = std::exchange(m_skipsNext, false);
    // Comparisons with NaN are false, so NaN counts as invalid too.
    const bool isTime = time >= -TimeTolerance && time < std::numeric_limits<float>::infinity();
    if (!isTime)
    {
        m_hasInvalidTime = true;
        m_areAllPositive = false;
        return 0;
    }
    if (isSkipped)
        return 0;
    if (time <= TimeTolerance && !isPhantom)
        m_areAllPositive = false;
    return time;
}

} // namespace opCollection
