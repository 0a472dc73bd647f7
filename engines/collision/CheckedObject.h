#pragma once

#include <engines/collision/core/Placement.h>
#include <engines/collision/core/Way.h>
#include <engines/collision/core/sharedbody.h>

#include <cadcam/tools/base/vxTool.h>
#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <functional>
#include <map>

/// One of the objects that a vxRovCollisionChecker knows: its shape, and where it is.
class CheckedObject
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;

    /// The object as a whole, or a part of a tool.
    struct Component
    {
        misc::vxstring id;
        cadcam::ToolParts::Mask part = 0; ///< 0 for the whole
        cadcam::vxTMesh<float> mesh;
        std::shared_ptr<const collision::Body> body;
    };

    explicit CheckedObject(misc::vxstring name) : m_name(std::move(name)) {}

    void SetMesh(const cadcam::vxTMesh<float>& mesh);

    /// @throws misc::vxException 2179 for a tool without a body. The object then has no shape that could be checked.
    void SetTool(const cadcam::vxTool& tool, double meshTolerance);

    /// The same with ready-made parts, by their numbers: 0 for the cutting part, then shaft, arbor and holder.
    void SetTool(const std::map<std::int32_t, misc::vxAutoPointer<cadcam::vxTMesh<float>>>& parts);

    /// Converts a tool; all others are in the units of the machine already.
    void SetToolUnits(measures::vxMeasurable::Units units);

    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }
    [[nodiscard]] bool IsTool() const noexcept { return m_isTool; }
    [[nodiscard]] bool IsEnabled() const noexcept { return m_isEnabled; }
    void Enable(bool isEnabled) noexcept { m_isEnabled = isEnabled; }

    /// False for a tool without a body, and a place that is none.
    [[nodiscard]] bool CanBeChecked() const noexcept { return m_hasShape && m_hasPlace && m_hasWay; }

    /// The whole, or the parts of a tool that have a body.
    [[nodiscard]] std::span<const Component> GetComponents(bool byParts) const noexcept;

    /// Whether there are surfaces that enclose nothing.
    [[nodiscard]] bool HasOpenPieces() const noexcept;

    /// Changes with the shape.
    [[nodiscard]] unsigned GetShapeVersion() const noexcept { return m_shapeVersion; }

    void Place(const Matrix& place);
    void Move(const Matrix& from, const Matrix& to, std::size_t stage);
    [[nodiscard]] const collision::Way& GetWay() const noexcept { return m_way; }
    void ForgetWay() noexcept
    {
        m_way.Forget();
        m_hasWay = true;
    }

private:
    void BeginTool() noexcept;
    /// @param getMesh for one part, or for all
    void SetToolParts(const std::function<cadcam::vxTMesh<float>(cadcam::ToolParts::Mask)>& getMesh);
    void SetComponents(std::vector<Component> components);
    void MakeBodies();
    [[nodiscard]] std::optional<collision::Pose> FindPose(const Matrix& matrix);

    misc::vxstring m_name;
    std::vector<Component> m_components; ///< the whole first
    collision::Placement::Stretch m_stretch;
    collision::Ball m_reach; ///< around all components
    collision::Way m_way;
    unsigned m_shapeVersion = 0;
    bool m_isTool = false;
    bool m_isEnabled = true;
    bool m_hasShape = false;
    bool m_hasPlace = true;
    bool m_hasWay = true; ///< false when it has come from a place that is none
};
