#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/tools/base/vxTool.h>

#include <misc/core/vxAutoPointer.h>

#include <map>
#include <memory>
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

    bool operator==(const vxTransformationNode&) const = default;
};

/// Shifts what it carries.
struct vxTranslationAxisNode
{
    Point direction; ///< of length 1
    float value = 0;

    bool operator==(const vxTranslationAxisNode&) const = default;
};

/// Turns what it carries, counter-clockwise seen against the direction.
struct vxRotationAxisNode
{
    Point direction; ///< of length 1
    Point centre;
    float value = 0; ///< in degrees

    bool operator==(const vxRotationAxisNode&) const = default;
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

/// A part of a machine. Whoever has it may change all that it says, which counts from the next vxEngine::PlaceNodes on.
class vxMachineItemNode
{
public:
    using Kind = std::variant<vxMachineGeometryNode, vxToolNode, vxTransformationNode, vxTranslationAxisNode,
                              vxRotationAxisNode>;

    /// @param carrier null for what stands on the ground
    explicit vxMachineItemNode(std::shared_ptr<const vxMachineItemNode> carrier) : m_carrier(std::move(carrier)) {}

    misc::vxstring name;
    Matrix place; ///< on what carries it
    Kind kind;

    /// From its own coordinates to the machine's.
    [[nodiscard]] const Matrix& GetGlobalMatrix() const noexcept { return m_globalMatrix; }

    void UpdateGlobalMatrix();

private:
    std::shared_ptr<const vxMachineItemNode> m_carrier;
    Matrix m_globalMatrix;
    Matrix m_matrixOfCarried;
};

} // namespace demsa
