#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <vector>

/// Half of a section through what a solid sweeps as it turns about the z axis: layers across that axis, and how far
/// from it each of them holds something.
///
/// A layer holds all that the solid has anywhere in it. So the section is never smaller than the solid, and where this
/// has steps or runs along the axis, as jaws do, it is exact.
struct SweptLayers
{
    struct Range
    {
        double min = 0; ///< 0 when the axis runs through the solid
        double max = 0;
    };
    using Ranges = std::vector<Range>;

    std::vector<double> planes; ///< heights between which the layers lie, so one more than those
    std::vector<Ranges> layers; ///< each from the axis outwards
};

/// @param thickness of a layer, at most
/// @param precision what is smaller doesn't count
[[nodiscard]] SweptLayers SweepMesh(const cadcam::vxTMesh<double>& mesh, double thickness, double precision);
