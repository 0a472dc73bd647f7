#include "cuts.h"

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>

#include <tests/support/Meshes.h>

namespace cuts
{

cadcam::vxTMesh<float> MakeCube()
{
    return *tests::Block({Side, Side, Side});
}

verifier::Stock MakeStock(double cell, unsigned threadCount)
{
    return verifier::Stock(MakeCube(), {{0, 0, 0}, {Side, Side, Side}}, cell, threadCount);
}

Bodies MakeBodies(const cadcam::vxRevolvedTool& tool, double chordTolerance)
{
    Bodies bodies;
    const cadcam::vxRevolvedToolApproximation outlines(tool);
    for (const auto& outline : outlines.GetBodies(cadcam::ToolParts::CuttingPart))
        for (verifier::ConvexOutline& body : verifier::MakeConvexOutlines(outline, chordTolerance))
            bodies.outlines.push_back(std::move(body));
    return bodies;
}

Bodies MakeSolids(const cadcam::vxRevolvedTool& tool, double chordTolerance)
{
    const cadcam::vxToolMeshCreator creator(tool, {.chordTolerance = chordTolerance});
    return {{}, {std::make_shared<const verifier::Solid>(creator.GetMesh(cadcam::ToolParts::CuttingPart))}};
}

std::vector<verifier::Cut> MakeCuts(const Poses& poses, const Bodies& bodies)
{
    std::vector<verifier::Cut> cuts;
    for (std::size_t i = 1; i < poses.size(); ++i)
        cuts.push_back({{poses[i - 1], poses[i], &bodies}, {}});
    return cuts;
}

}
