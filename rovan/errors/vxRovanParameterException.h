#pragma once

#include <rovan/errors/vxRovanException.h>

#include <misc/messages/vxLocaleIntf.h>

namespace exceptions
{

/// A start-up parameter has a value that it can't have.
class ROVAN_API vxRovanParameterException final : public misc::vxRaisable<vxRovanParameterException, vxRovanException>
{
public:
    enum cause : std::int32_t
    {
        NegativeTargetTolerance = 1, ///< 134
        NegativeSTLTolerance,        ///< 135
        UnknownSimulationMetrics     ///< 156
    };

    /// The application may have no locale yet, so the parameters bring theirs.
    vxRovanParameterException(cause why, interact::vxLocaleIntf& locale);

    [[nodiscard]] cause GetCause() const noexcept { return m_cause; }

private:
    cause m_cause;
};

} // namespace exceptions
