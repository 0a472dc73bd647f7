#include <rovan/shell/view/View.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void View::AddObjectGraphics(const Object& /*object*/)
{
    ThrowNotBuilt();
}

void View::UpdateObjectGraphics(const Object& /*object*/)
{
    ThrowNotBuilt();
}

void View::RemoveObjectGraphics(const Object& /*object*/)
{
    ThrowNotBuilt();
}

void View::MoveObject(const Object& /*object*/, const Matrix& /*transform*/)
{
    ThrowNotBuilt();
}

void View::RebuildMachineGraphics()
{
    ThrowNotBuilt();
}

ObjectGroupVisualState View::GetObjectGroupVisualState(ObjectGroupType /*group*/) const
{
    ThrowNotBuilt();
}

void View::SetObjectGroupVisualState(ObjectGroupType /*group*/, ObjectGroupVisualState /*state*/, bool /*storesOnly*/)
{
    ThrowNotBuilt();
}

ObjectGroupVisualState View::GetStoredVisualState(ObjectGroupType /*group*/) const
{
    ThrowNotBuilt();
}

bool View::SetAutomaticRendering(bool /*isOn*/, bool /*keepsWaiting*/, bool /*isForced*/)
{
    ThrowNotBuilt();
}

bool View::GetAutomaticRendering() const
{
    ThrowNotBuilt();
}

void View::FlushGraphUpdates(bool /*isForced*/)
{
    ThrowNotBuilt();
}

void View::SetMachineMatrix(const Matrix& /*matrix*/)
{
    ThrowNotBuilt();
}

void View::ReapplyFocus(bool /*resetsNames*/)
{
    ThrowNotBuilt();
}

void View::ShowWorkCoordinatePoint(bool /*shows*/)
{
    ThrowNotBuilt();
}

void View::UpdateWorkCoordinatePointTransforms()
{
    ThrowNotBuilt();
}

void View::AdoptMachine()
{
    ThrowNotBuilt();
}

void View::ForgetMachine()
{
    ThrowNotBuilt();
}

void View::Forget()
{
    ThrowNotBuilt();
}

void View::Rewind()
{
    ThrowNotBuilt();
}

bool View::HasValidTimes() const
{
    ThrowNotBuilt();
}

std::optional<double> View::GetMachineAxisValue(const misc::vxstring& /*name*/) const
{
    ThrowNotBuilt();
}

} // namespace shell
