#pragma once

namespace cadcam
{

/// How closely a mesh follows a tool.
struct ToolMeshPrecision
{
    double chordTolerance = 0.01; ///< how far triangles may run from round surfaces
    double inset = 0;             ///< by which every outline lies inside the tool
};

} // namespace cadcam
