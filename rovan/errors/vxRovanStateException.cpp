/*
 * Tells which function was refused in which state, with both names as literal bits around the
 * looked-up text.
 */
#include <rovan/errors/vxRovanStateException.h>

#include <misc/messages/codes.h>

namespace exceptions
{

// Function "Play" in state "Idle" gives "vxRovanStateException[", the prefix text, "Play", the
// text of the code and "Idle]".
vxRovanStateException::vxRovanStateException(const misc::vxstring& stateName, const misc::vxstring& functionName)
    : vxRaisable(codes::NotSupportedInState, MessageBits{{0, u"vxRovanStateException["},
                                                         MakeBit(codes::OperationPrefix),
                                                         {0, functionName},
                                                         MakeBit(codes::NotSupportedInState),
                                                         {0, stateName + u"]"}}),
      m_stateName(stateName),
      m_functionName(functionName)
{
}

} // namespace exceptions
