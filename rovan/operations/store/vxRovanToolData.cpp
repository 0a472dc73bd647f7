/*
 * Takes over the data of an enriched tool and compares two such records, leaving the costly
 * comparison of meshes and tool until the plain values agree.
 */
#include <rovan/operations/store/vxRovanToolData.h>

#include <algorithm>

vxRovanToolData::vxRovanToolData(const cadcam::vxEnrichedTool& enriched)
    : name(enriched.GetName()),
      isAdditive(enriched.IsAdditive()),
      tolerance(enriched.GetTolerance()),
      number(enriched.GetNumber()),
      comments{enriched.GetComment()},
      tool(enriched.GetTool()),
      meshes(enriched.GetMeshes())
{
}

bool vxRovanToolData::operator==(const vxRovanToolData& other) const
{
    if (this == &other)
        return true;
    if (name != other.name || isAdditive != other.isAdditive || tolerance != other.tolerance ||
        number != other.number || comments != other.comments)
        return false;

    const auto isEqual = [](const auto& left, const auto& right)
    { return left.first == right.first && *left.second == *right.second; };
    // When the containers differ, the meshes behind the pointers are compared in order, so
    // separate meshes with equal keys and content still count as the same.
    if (meshes != other.meshes && !std::ranges::equal(meshes, other.meshes, isEqual))
        return false;
    return *tool == *other.tool;
}
