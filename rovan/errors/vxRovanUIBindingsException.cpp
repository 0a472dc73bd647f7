/*
 * Builds a message of two parts, the general binding error and then its cause; whatever isn't
 * DuplicatedBinding counts as UnknownFailure.
 */
#include <rovan/errors/vxRovanUIBindingsException.h>

#include <misc/messages/codes.h>

namespace exceptions
{

vxRovanUIBindingsException::vxRovanUIBindingsException(cause why)
    : vxRaisable(0, MessageBits{MakeBit(codes::KeyBindingError),
                                MakeBit(why == DuplicatedBinding ? codes::DuplicatedBinding : codes::UnknownFailure)}),
      m_cause(why)
{
}

} // namespace exceptions
