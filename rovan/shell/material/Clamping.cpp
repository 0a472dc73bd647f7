#include <rovan/shell/material/Clamping.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void Clamping::ComputeClampingPositions(bool /*clamps*/)
{
    ThrowNotBuilt();
}

void Clamping::EvaluateNextMoveClamping()
{
    ThrowNotBuilt();
}

void Clamping::ClearClampRecords()
{
    ThrowNotBuilt();
}

void Clamping::PropagateClampRecords()
{
    ThrowNotBuilt();
}

Clamping::Names Clamping::CollectJawAxes(const Core::Operation& /*operation*/, const Core::Move& /*move*/) const
{
    ThrowNotBuilt();
}

void Clamping::AddClampHolder(const misc::vxstring& /*component*/, const misc::vxstring& /*holder*/)
{
    ThrowNotBuilt();
}

void Clamping::ReleaseClampHolder(const misc::vxstring& /*holder*/)
{
    ThrowNotBuilt();
}

void Clamping::Forget()
{
    m_holders.clear();
    m_released.clear();
}

void Clamping::Rewind()
{
    Forget();
}

} // namespace shell
