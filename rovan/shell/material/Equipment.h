#pragma once

#include <rovan/shell/material/HeldTools.h>
#include <rovan/shell/material/MountedParts.h>
#include <rovan/shell/material/toolmeasures.h>
#include <rovan/shell/motion/Motion.h>

namespace shell
{

/// Gives the machine what an operation needs: what it mounts, its tools, and where its parts stand.
class Equipment
{
public:
    using Operation = Core::Operation;
    using Transforms = Programme::NamedMatrices;

    Equipment(Core& core, View& view, Motion& motion, vxRovanShellCollisionControl& collisions)
        : m_core(core), m_view(view), m_motion(motion), m_parts(core), m_tools(core, view, collisions)
    {
    }

    // A change of operation, in this order

    /// Tells the handlers of other axes and heads.
    /// @param previous null for none: then all that is mounted goes first
    void UpdateMountings(const Operation& operation, const Operation* previous);
    /// Changes to the tools of the current operation. Tells the handlers.
    void ChangeTool();
    void ApplyToolColours(const Operation& operation) { m_tools.ApplyColours(operation); }
    /// Places what the current operation has placed, all else as the machine has it.
    void ApplyTransforms();
    /// How the tools stand to the first one of their chain, and which rotary axes of a wire machine stay where they
    /// are.
    void MeasureTools();

    [[nodiscard]] const ToolOffsets& GetToolOffsets() const noexcept { return m_toolOffsets; }
    [[nodiscard]] const std::optional<ParallelRotaryAxes>& GetParallelRotaryRecord() const noexcept
    {
        return m_parallelAxes;
    }
    [[nodiscard]] static bool IsHeldToolSpindleDriven(const misc::vxstring& heldTool, const Operation& operation)
    {
        return HeldTools::IsSpindleDriven(heldTool, operation);
    }

    /// Shows whether the tools turn at the current move.
    void ShowSpindles();
    void SetSpindleStateDisplayEnabled(bool isEnabled) noexcept { m_showsSpindles = isEnabled; }

    // Transforms of each operation beside its own: of objects, and of parts for themselves. The stock handling changes
    // them; toolpaths follow the objects.

    [[nodiscard]] std::vector<Transforms>& GetOperationTransforms();
    [[nodiscard]] std::vector<Transforms>& GetOperationGeometryTransforms() noexcept { return m_geometryTransforms; }

    /// The programme has been loaded: makes room for all that it will mount, and works out where each operation takes
    /// over what the one before has mounted.
    void TakeProgramme();

    /// What operations have mounted goes, and what stood there before comes back. Tells the handlers if there was
    /// something.
    void RemoveMountedObjects();
    /// The programme has gone. Call RemoveMountedObjects before.
    void Forget();
    /// The simulation starts again. Before the jump to the first move; from another operation, all tools are mounted
    /// again.
    void Rewind();

private:
    [[nodiscard]] bool IsSpindleStopped() const;

    Core& m_core;
    View& m_view;
    Motion& m_motion;
    MountedParts m_parts;
    HeldTools m_tools;

    std::vector<Transforms> m_loadedTransforms; ///< as they are at the start of each run
    std::vector<Transforms> m_transforms;
    std::vector<Transforms> m_geometryTransforms;
    ToolOffsets m_toolOffsets;
    std::optional<ParallelRotaryAxes> m_parallelAxes;
    bool m_showsSpindles = true;
    bool m_isSpindleStopped = false;
};

} // namespace shell
