#pragma once

#include <rovan/shell/core/Core.h>

#include <array>

/// Finds out where the linear axes have to stand on the way from one move to the next, so that the tip of the tool goes
/// straight over the workpiece while rotary axes turn. It tries that on a copy of the machine.
class vxRovanRTCPProcessor
{
public:
    using Operation = shell::Core::Operation;
    using Move = shell::Core::Move;
    using LinearAxes = std::array<misc::vxstring, 3>;

    struct Ends
    {
        misc::vxstring tool;
        misc::vxstring workpiece;
    };

    /// Copies the machine as it stands.
    vxRovanRTCPProcessor(const vxRovanMachineDefinitionHolder::Definition& definition,
                         const rovan::vxMachineKinematicsProcessor& machine, const Ends& ends,
                         const LinearAxes& linearAxes);

    /// @param position lies on the way to the next move; its rotary axes are right
    /// @param tolerance how far the tip may be off
    /// @returns false, and leaves the position as it is, where these axes can't do it
    bool ComputeIntermediatePosition(const Operation& operation, const Move& previous, const Move& next, Move& position,
                                     double tolerance);

private:
    using Point = cadcam::vxTPoint3d<double>;

    [[nodiscard]] Point GetToolPoint(const Move& move);

    Ends m_ends;
    LinearAxes m_linearAxes;
    rovan::vxMachineKinematicsProcessor m_machine;
    std::vector<misc::vxstring> m_axisNames; ///< of the moves
};
