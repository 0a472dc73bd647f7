#include <rovan/errors/vxMachineSimulatorException.h>

namespace rovan
{

vxMachineSimulatorException::vxMachineSimulatorException(Cause cause, const misc::vxstring& detail)
    : vxRaisable(cause, MessageBits{MakeBit(cause)})
{
    if (!detail.empty())
        SetMessageBits({MakeBit(cause), {0, u" ("}, {0, detail}, {0, u")"}});
}

} // namespace rovan
