/*
 * Passes 162 or 170 to the base class, 0 for a value outside the enum, with an empty text.
 */
#include <rovan/errors/vxRovanTimeBasedException.h>

namespace exceptions
{

vxRovanTimeBasedException::vxRovanTimeBasedException(cause why)
    : vxRaisable(why == NoTime         ? 162
                 : why == InfiniteTime ? 170
                                       : 0,
                 misc::vxstring()),
      m_cause(why)
{
}

} // namespace exceptions
