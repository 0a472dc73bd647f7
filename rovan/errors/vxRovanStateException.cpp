#include <rovan/errors/vxRovanStateException.h>

namespace exceptions
{

vxRovanStateException::vxRovanStateException(const misc::vxstring& stateName, const misc::vxstring& functionName)
    : vxRaisable(
          61,
          MessageBits{
              {0, u"vxRovanStateException["}, MakeBit(60), {0, functionName}, MakeBit(61), {0, stateName + u"]"}}),
      m_stateName(stateName),
      m_functionName(functionName)
{
}

} // namespace exceptions
