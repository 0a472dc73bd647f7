#include <rovan/errors/vxRovanUIBindingsException.h>

namespace exceptions
{

vxRovanUIBindingsException::vxRovanUIBindingsException(cause why)
    : vxRaisable(0, MessageBits{MakeBit(86), MakeBit(why == DuplicatedBinding ? 87 : 88)}), m_cause(why)
{
}

} // namespace exceptions
