/*
 * Builds the error from its cause alone: a general text, a full stop and the text of the cause.
 */
#include <rovan/errors/vxRovanInitializationException.h>

#include <misc/messages/codes.h>

namespace exceptions
{
namespace
{

std::uint32_t GetCode(vxRovanInitializationException::exceptionCause cause)
{
    // AllocationFailed is 0 and gives 90; UnknownFailure is 2 and gives 92.
    return 90 + static_cast<std::uint32_t>(cause);
}

} // namespace

vxRovanInitializationException::vxRovanInitializationException(exceptionCause cause)
    : vxRaisable(GetCode(cause), MessageBits{MakeBit(codes::SimulatorNotStarted), {0, u"."}, MakeBit(GetCode(cause))}),
      m_cause(cause)
{
}

} // namespace exceptions
