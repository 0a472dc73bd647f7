#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>

#include <rovan/shell/core/notbuilt.h>

void vxRovanOperationMeshKeeper::Activate(const shell::Core::Operation& operation)
{
    if (!operation.meshReplacements.empty())
        shell::ThrowNotBuilt();
}

void vxRovanOperationMeshKeeper::BuildSpindleGraphics(const shell::Core::Operation& operation)
{
    if (!operation.stockSpindles.empty())
        shell::ThrowNotBuilt();
}

void vxRovanOperationMeshKeeper::NotifyChangedObjects(const shell::Core::Operation& /*operation*/,
                                                      const shell::Core::Operation* /*previous*/)
{
}

void vxRovanOperationMeshKeeper::ReplaceObjectMeshByName(const misc::vxstring& /*source*/,
                                                         const misc::vxstring& /*target*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanOperationMeshKeeper::ObjectMeshChanged(const Object& /*object*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanOperationMeshKeeper::Forget() {}

void vxRovanOperationMeshKeeper::Rewind() {}
