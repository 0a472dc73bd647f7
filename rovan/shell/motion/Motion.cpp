#include <rovan/shell/motion/Motion.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void Motion::ApplyMoveToKinematics(std::span<const misc::vxstring> /*axisNames*/, const Move& /*move*/)
{
    ThrowNotBuilt();
}

void Motion::ApplyMoveToKinematics(const Operation& /*operation*/, const Move& /*move*/)
{
    ThrowNotBuilt();
}

void Motion::ApplyNamedTransforms(const Transforms& /*transforms*/, bool /*takesGeometries*/)
{
    ThrowNotBuilt();
}

void Motion::ApplyGeometryTransforms(const Transforms& /*transforms*/)
{
    ThrowNotBuilt();
}

void Motion::ResetGeometryTransforms()
{
    ThrowNotBuilt();
}

void Motion::ApplyAxisValue(const misc::vxstring& /*name*/, double /*value*/, bool /*isForced*/)
{
    ThrowNotBuilt();
}

void Motion::ApplyAxisValues(const AxisValues& /*values*/)
{
    ThrowNotBuilt();
}

std::vector<vxRovanAxis> Motion::GetAvailableAxes() const
{
    ThrowNotBuilt();
}

void Motion::RefreshAxisTable()
{
    ThrowNotBuilt();
}

bool Motion::HasPhantomMove() const
{
    ThrowNotBuilt();
}

void Motion::WarnOnChuckJawsStateChange(const Move& /*move*/) const
{
    ThrowNotBuilt();
}

} // namespace shell
