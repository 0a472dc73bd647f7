#include <rovan/shell/material/Equipment.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void Equipment::UpdateMountings(const Operation& /*operation*/, const Operation* /*previous*/)
{
    ThrowNotBuilt();
}

void Equipment::ChangeTool()
{
    ThrowNotBuilt();
}

void Equipment::ApplyToolColours(const Operation& /*operation*/)
{
    ThrowNotBuilt();
}

void Equipment::ApplyTransforms()
{
    ThrowNotBuilt();
}

void Equipment::MeasureTools()
{
    ThrowNotBuilt();
}

bool Equipment::IsHeldToolSpindleDriven(const misc::vxstring& /*heldTool*/, const Operation& /*operation*/)
{
    ThrowNotBuilt();
}

void Equipment::ShowSpindles()
{
    ThrowNotBuilt();
}

void Equipment::TakeProgramme()
{
    ThrowNotBuilt();
}

void Equipment::RemoveMountedObjects()
{
    ThrowNotBuilt();
}

void Equipment::Forget()
{
    ThrowNotBuilt();
}

void Equipment::Rewind()
{
    ThrowNotBuilt();
}

} // namespace shell
