#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <optional>
#include <span>

/// Hosts give no time to the move that takes the machine to where an operation starts. Here it takes as long as what
/// moves farthest needs.
class TransitionTimes
{
public:
    using AxisNames = std::vector<misc::vxstring>;
    using Definition = rovan::vxMachineKinematicsProcessor::Definition;

    /// @param axisNames of all moves
    TransitionTimes(const Definition& definition, const AxisNames& axisNames);

    /// In seconds; 0 for a way that is too short, or has no feed rate.
    /// @param feedRate in units of length, as the way is
    [[nodiscard]] float Compute(std::span<const float> from, std::span<const float> to, float feedRate);

private:
    using Points = std::vector<cadcam::vxTPoint3d<float>>;

    /// Objects of one kind.
    using Objects = std::vector<misc::vxstring>;

    [[nodiscard]] std::vector<Points> Pose(std::span<const float> values);

    Definition m_definition;
    std::vector<std::size_t> m_axes; ///< that belong to the machine itself and not to a magazine
    AxisNames m_axisNames;           ///< of these
    std::vector<Objects> m_objects;  ///< tools first: the first kind that moves decides
    std::optional<rovan::vxMachineKinematicsProcessor> m_machine; ///< once somebody asks
};
