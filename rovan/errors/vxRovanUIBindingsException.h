#pragma once

#include <rovan/errors/vxRovanException.h>

namespace exceptions
{

/// A key or a mouse button can't be bound to an action.
class ROVAN_API vxRovanUIBindingsException final : public misc::vxRaisable<vxRovanUIBindingsException, vxRovanException>
{
public:
    enum cause : std::int32_t
    {
        DuplicatedBinding,
        UnknownFailure
    };

    explicit vxRovanUIBindingsException(cause why);

    [[nodiscard]] cause GetCause() const noexcept { return m_cause; }

private:
    cause m_cause;
};

} // namespace exceptions
