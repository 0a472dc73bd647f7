#pragma once

#include <rovan/errors/vxRovanException.h>

namespace exceptions
{

/// The simulation can't run by machining time.
class ROVAN_API vxRovanTimeBasedException final : public misc::vxRaisable<vxRovanTimeBasedException, vxRovanException>
{
public:
    enum cause : std::int32_t
    {
        NoTime = 1,  ///< 162
        InfiniteTime ///< 170: the moves together take longer than a number can say
    };

    explicit vxRovanTimeBasedException(cause why);

    [[nodiscard]] cause GetCause() const noexcept { return m_cause; }

private:
    cause m_cause;
};

} // namespace exceptions
