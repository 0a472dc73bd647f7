/*
 * Goes through the mountings in their order and passes over objects that have no tree or whose
 * tree gives an empty workpiece name.
 */
#include <rovan/multistream/compose/mountedworkpiece.h>

misc::vxstring FindMountedWorkpiece(const rovan::vxRovanMachDef& definition,
                                    const vxRovanCADCAMInputOperation::Mountings& mountings)
{
    for (const vxRovanOperationDefines::Mounting& mounting : mountings)
        if (definition.HasMagazineTree(mounting.object))
            if (misc::vxstring workpiece = definition.GetWorkpieceName(mounting.object); !workpiece.empty())
                return workpiece;
    return {};
}
