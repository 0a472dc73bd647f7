/*
 * Declares the error of a failed start, whose cause decides both its code and the end of its
 * message.
 */
#pragma once

#include <rovan/errors/vxRovanException.h>

namespace exceptions
{

/// 90 to 92: the application can't start.
class ROVAN_API vxRovanInitializationException final
    : public misc::vxRaisable<vxRovanInitializationException, vxRovanException>
{
public:
    // The order matters: each number is added to 90 to make the error code.
    enum exceptionCause : std::int32_t
    {
        AllocationFailed,
        ResourceFileMissing,
        UnknownFailure
    };

    explicit vxRovanInitializationException(exceptionCause cause);

    [[nodiscard]] exceptionCause GetExceptionCause() const noexcept { return m_cause; }

private:
    exceptionCause m_cause;
};

} // namespace exceptions
