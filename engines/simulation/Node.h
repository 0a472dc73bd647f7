#pragma once

#include <engines/simulation/CutStock.h>
#include <engines/simulation/vxSimulationTool.h>

#include <misc/core/vxstring.h>

#include <array>
#include <memory>
#include <vector>

namespace demsa
{

using Matrix = cadcam::vxMatrix<float, 4, 4>;
using Point = cadcam::vxTPoint3d<float>;
using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;

/// The numbers are those that callers know. Those between and up to 17 name further kinds, which nobody makes here.
enum class NodeType : std::int32_t
{
    RotationAxis = 0,
    TranslationAxis = 1,
    Root = 2,
    MachineGeometry = 3,
    Stock = 4,
    Tool = 5,
    Transformation = 6,
    WireGuide = 14,
    WireTool = 15
};

/// How a part looks where the engine draws it.
struct vxDisplayInfo
{
    bool showsEdges = false;
    float edgeSize = 1; ///< pixels
    std::array<float, 3> color = {0.8F, 0.8F, 0.8F};
    float opacity = 1;
    float reflectionIntensity = 0;
    misc::vxstring reflectionTexture; ///< full path

    bool operator==(const vxDisplayInfo&) const = default;
};

/// How an axis moves what it carries. Limits are only known, not kept.
struct vxAxisMotion
{
    Point direction = {0, 0, 1}; ///< of length 1
    Point centre;                ///< of a rotation
    float value = 0;             ///< degrees or a length
    float minimum = 0;
    float maximum = 0;
    float initialValue = 0;
};

/// What the engine knows of a part of a machine. Handles of all classes show one.
struct Node : std::enable_shared_from_this<Node>
{
    Node(std::int32_t number, NodeType kind) noexcept : id(number), type(kind) {}
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;
    ~Node();

    /// Stands where its carrier puts it now, and takes along what it carries.
    void Place();
    void SetAxisValue(float value);
    /// Stands there from now on, as seen from what carries it.
    void StandAt(const Matrix& global);

    [[nodiscard]] bool IsAxis() const noexcept
    {
        return type == NodeType::RotationAxis || type == NodeType::TranslationAxis;
    }

    /// Calls the function with this node and all below it, each before what it carries.
    template <class Function>
    void Visit(const Function& function)
    {
        function(*this);
        for (const auto& child : children)
            child->Visit(function);
    }

    /// As it is seen now, in its own coordinates. May be null.
    [[nodiscard]] Mesh GetShape() const;

    const std::int32_t id;
    const NodeType type;
    misc::vxstring name;
    bool isRemoved = false;

    Node* parent = nullptr;
    std::vector<std::shared_ptr<Node>> children;

    Matrix place;  ///< on what carries it
    Matrix motion; ///< how it moves what it carries
    Matrix global; ///< from its own coordinates to the machine's
    Matrix ofChildren;
    Matrix visual; ///< where it was when the picture was last told
    vxAxisMotion axis;

    vxDisplayInfo display;
    Mesh mesh;
    std::optional<vxSimulationTool> tool;
    bool tellsOfComponents = false; ///< of its tool, when it touches something
    std::unique_ptr<CutStock> stock;
    std::weak_ptr<const Node> partner; ///< the other guide of a wire
    std::uint32_t shapeVersion = 0;    ///< goes up with each new shape
};

/// Has all wires below the node reach from guide to guide, where these stand now.
void StretchWires(Node& root);

} // namespace demsa
