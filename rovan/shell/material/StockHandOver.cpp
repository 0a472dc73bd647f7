#include <rovan/shell/material/StockHandOver.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void HandOverStock(Core& /*core*/, Motion& /*motion*/, Equipment& /*equipment*/, Clamping& /*clamping*/,
                   StockTransfer& /*transfer*/)
{
    ThrowNotBuilt();
}

} // namespace shell
