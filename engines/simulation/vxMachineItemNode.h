#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/tools/base/vxTool.h>

#include <misc/core/vxAutoPointer.h>

#include <map>
#include <variant>

namespace demsa
{

using Matrix = cadcam::vxMatrix<float, 4, 4>;
using Point = cadcam::vxTPoint3d<float>;
using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;

/// Moves what it carries by a matrix.
struct vxTransformationNode
{
    Matrix matrix;
};

/// Shifts what it carries.
struct vxTranslationAxisNode
{
    Point direction; ///< of length 1
    float value = 0;
};

/// Turns what it carries, counter-clockwise seen against the direction.
struct vxRotationAxisNode
{
    Point direction; ///< of length 1
    Point centre;
    float value = 0; ///< in degrees
};

/// Has a shape, or none, and carries nothing.
struct vxMachineGeometryNode
{
    Mesh mesh;

    bool operator==(const vxMachineGeometryNode&) const = default;
};

/// The same for a tool.
struct vxToolNode
{
    misc::vxAutoPointer<cadcam::vxTool> tool;
    double meshTolerance = 0;
    std::map<std::int32_t, Mesh> partMeshes; ///< that count instead of the tool, if there are any

    bool operator==(const vxToolNode&) const = default;
};

/// A part of a machine.
struct vxMachineItemNode
{
    misc::vxstring name;
    misc::vxstring parentName; ///< of what carries it; empty for nothing
    Matrix place;              ///< on what carries it
    std::variant<vxMachineGeometryNode, vxToolNode, vxTransformationNode, vxTranslationAxisNode, vxRotationAxisNode>
        kind;
};

} // namespace demsa
