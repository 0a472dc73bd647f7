/*
 * Answers every request to transfer, cut off, detach or look up a stock with ThrowNotBuilt,
 * whatever the arguments; Forget and Rewind simply return.
 */
#include <rovan/shell/material/StockTransfer.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void StockTransfer::TransferStock(const Part& /*source*/, const Part& /*destination*/)
{
    ThrowNotBuilt();
}

// Has no return statement, so ThrowNotBuilt must not come back.
bool StockTransfer::HasReceived(const misc::vxstring& /*stock*/) const
{
    ThrowNotBuilt();
}

void StockTransfer::CutOffReleasedComponents()
{
    ThrowNotBuilt();
}

void StockTransfer::DetachCutOffComponent(const Core::Operation& /*operation*/, const misc::vxstring& /*component*/)
{
    ThrowNotBuilt();
}

misc::vxstring StockTransfer::FindWorkpieceBelow(const misc::vxstring& /*object*/) const
{
    ThrowNotBuilt();
}

misc::vxstring StockTransfer::StockUnder(const misc::vxstring& /*object*/) const
{
    ThrowNotBuilt();
}

void StockTransfer::Forget() {}

void StockTransfer::Rewind() {}

} // namespace shell
