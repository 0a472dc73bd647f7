#include <rovan/errors/vxRovanTimeBasedException.h>

namespace exceptions
{

vxRovanTimeBasedException::vxRovanTimeBasedException(cause why)
    : vxRaisable(why == NoTime ? 162 : 170, misc::vxstring()), m_cause(why)
{
}

} // namespace exceptions
