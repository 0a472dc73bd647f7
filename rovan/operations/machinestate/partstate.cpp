/*
 * Walks the machine's objects of chosen kinds and changes each of them in place. The processor is
 * const here, but the objects behind its entries are not, so both functions alter the machine that
 * the caller goes on using.
 */
#include <rovan/operations/machinestate/partstate.h>

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/query/kinds.h>

#include <algorithm>

namespace rovan
{

void ResetGeometryTransforms(const vxMachineKinematicsProcessor& processor)
{
    processor.EnumerateObjects(
        [](const misc::vxstring&, const vxMapValue& entry)
        { dynamic_cast<mkdGeometry&>(*entry.position->GetValue()).SetGeometryTransform(mkdGeometry::Matrix()); },
        vxRovanMachDefHelper::SolidKinds | mkdObjectType::InitialStock);
}

std::vector<misc::vxstring> ExcludeHeldTools(const vxMachineKinematicsProcessor& processor,
                                             std::span<const misc::vxstring> keptHolders)
{
    std::vector<misc::vxstring> excluded;
    processor.EnumerateObjects(
        [&](const misc::vxstring& name, const vxMapValue& entry)
        {
            // An empty list of kept holders takes out each tool found, and a kept name that fits
            // no holder has no effect.
            if (std::ranges::find(keptHolders, name) != keptHolders.end())
                return;
            dynamic_cast<mkdHeldTool&>(*entry.position->GetValue()).Exclude();
            excluded.push_back(name);
        },
        mkdObjectType::HeldTool);
    return excluded;
}

} // namespace rovan
