/*
 * Joins the axes of the operations into one list with a start value for each, and picks the places
 * that objects of the machine have at the beginning. Both keep what comes first for a name, so the
 * order in which operations are given decides the result.
 */
#include <rovan/multistream/merge/OutputLayout.h>

#include <algorithm>
#include <set>

namespace
{

using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using Operation = vxRovanCADCAMInputOperation;

/// Whether the object holds a tool, or is one. The machine itself comes before its magazines.
bool IsToolSide(const misc::vxstring& objectName, const vxRovanMachDef& definition)
{
    const misc::vxstring treeName = definition.FindOwnerName(objectName);
    return definition.ContainsObjectInTree(objectName, treeName) &&
           !vxRovanMachDef::FindFirstOfType(definition.GetObjectNode(objectName, treeName), mkdObjectType::HeldTool)
                .empty();
}

} // namespace

void OutputLayout::Add(const Operation& operation)
{
    const cadcam::vxEnrichedPostedTP& moves = *operation.GetEnrichedPostedTP();
    // The start values come from the first move, so there must be one.
    if (moves.empty())
        return;
    for (const misc::vxstring& name : operation.GetAxisNames())
        if (std::ranges::find(m_axisNames, name) == m_axisNames.end())
        {
            m_axisNames.push_back(name);
            m_startValues.push_back(moves.front().GetAxisValue(operation.GetIndexForAxis(name)));
        }
}

Operation::Transforms CollectInitialTransforms(const vxRovanOperationsProgramme::Operations& operations,
                                               const vxRovanMachDef& definition)
{
    Operation::Transforms transforms;
    // A name is noted before its side is tested, so the machine's tree is searched once for each
    // name, however many operations place it.
    std::set<misc::vxstring> seen;
    for (const Operation& operation : operations)
        for (const auto& [name, matrix] : operation.GetTransforms())
            if (seen.insert(name).second && !IsToolSide(name, definition))
                transforms.emplace_back(name, matrix);
    return transforms;
}
