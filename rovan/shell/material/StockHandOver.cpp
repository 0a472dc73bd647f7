#include <rovan/shell/material/StockHandOver.h>

#include <rovan/shell/core/notbuilt.h>
#include <rovan/verification/vxIRovanVerification.h>

namespace shell
{

void HandOverStock(Core& core, Motion& /*motion*/, Equipment& /*equipment*/, Clamping& /*clamping*/,
                   StockTransfer& /*transfer*/)
{
    if (core.verification == nullptr || !core.verification->IsEnabled() || !core.dispatcher.HasActiveHandlers())
        return;
    ThrowNotBuilt();
}

} // namespace shell
