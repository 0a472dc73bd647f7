#pragma once

#include <rovan/machine/editing/EditedSimulation.h>
#include <rovan/machine/editing/axisarrows.h>
#include <rovan/machine/model/ToolPartDisplays.h>

#include <map>
#include <optional>

/// Makes parts of the machine stand out in the picture, and gives them their colours back.
///
/// Parts of magazines don't stand out, but for those that a job has mounted.
class vxRovanMDefNodeHighlighter
{
public:
    using Object = EditedSimulation::Object;

    /// @param simulation must live as long as this object
    explicit vxRovanMDefNodeHighlighter(EditedSimulation& simulation) noexcept : m_simulation(&simulation) {}

    /// @param showsTriad shows the coordinates of a part, too
    /// @throws vxRovanMachDefSemanticException 10 for an unknown part, but not for an unknown axis
    void Highlight(const vxRovanMDefNode& node, bool showsTriad, const misc::vxColor& color);

    /// All parts of a tool get their colours back, whichever of them the record means. What a collision check has
    /// coloured stays until UnhighlightAll.
    /// @throws vxRovanMachDefSemanticException 10 for an unknown part
    void Unhighlight(const vxRovanMDefNode& node);
    void UnhighlightAll();
    [[nodiscard]] bool HasHighlights() const noexcept { return !m_painted.empty() || !m_axes->empty(); }

    /// The object has been given other colours, which are its own from now on.
    void ForgetColors(const Object& object);

    /// Marks of the axes that stand out, where these are now.
    [[nodiscard]] std::vector<rovan::AxisArrow> GetAxisArrows() const;

private:
    void Paint(const Object& object, std::optional<rovan::ToolPartDisplays::Part> onlyPart, const misc::vxColor& color,
               bool showsTriad);
    void PaintCollisionCheck(const vxRovanMDefNode& node);
    void Restore(const Object& object);
    void ForgetRemoved();

    EditedSimulation* m_simulation;
    std::map<const rovan::mkdKinematicObject*, Object> m_painted;
    std::shared_ptr<rovan::AxisMarks> m_axes = std::make_shared<rovan::AxisMarks>(); ///< shared with copies
};
