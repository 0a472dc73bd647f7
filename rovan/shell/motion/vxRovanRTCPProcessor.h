#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdGeometry.h>

#include <optional>
#include <span>
#include <vector>

/// Finds out where the linear axes have to stand for the tip of the tool to be at some place of the workpiece, wherever
/// the rotary axes are. The machine doesn't move.
class vxRovanRTCPProcessor
{
public:
    using Point = cadcam::vxTPoint3d<double>;
    using Axes = std::vector<std::size_t>; ///< by their places in the list of names

    struct Ends
    {
        misc::vxstring tool;
        misc::vxstring workpiece; ///< empty for the machine itself
        bool isTurning = false;   ///< the workpiece, which is then seen as if its spindle stood at 0
    };

    /// @param axisNames those for which there will be values; all others stand where they are
    vxRovanRTCPProcessor(const rovan::vxMachineKinematicsProcessor& machine, std::span<const misc::vxstring> axisNames,
                         const Ends& ends);

    /// The tip, as seen from the workpiece.
    [[nodiscard]] Point GetToolPoint(std::span<const float> axisValues) const;

    /// Those that move the tool along the workpiece.
    [[nodiscard]] const Axes& GetLinearAxes() const noexcept { return m_linearAxes; }

    /// Takes the tip there with the first of these linear axes that can do it.
    /// @param tolerance how far the tip may be off
    /// @returns the values of all axes, or nothing where these can't do it
    [[nodiscard]] std::optional<std::vector<float>> FindAxisValues(const Point& target, double tolerance,
                                                                   std::span<const float> axisValues,
                                                                   const Axes& linearAxes) const;

private:
    using Matrix = cadcam::vxMatrix<double, 4, 4>;

    /// What carries the tool or the workpiece, or one of these itself.
    struct Link
    {
        misc::vxAutoPointer<const rovan::mkdKinematicObject> object;
        std::optional<std::size_t> axisIndex;

        // The object as what it is; null for what it isn't.
        const rovan::mkdAxis* axis = nullptr;
        const rovan::mkdCoordinateTransform* transform = nullptr;
        const rovan::mkdGeometry* geometry = nullptr;
    };
    using Chain = std::vector<Link>; ///< from the top down

    [[nodiscard]] static Chain MakeChain(const rovan::vxMachineKinematicsProcessor& machine,
                                         std::span<const misc::vxstring> axisNames, const misc::vxstring& name);
    static void LeaveOutSpindle(Chain& chain);
    [[nodiscard]] static Matrix GetPlace(const Chain& chain, std::span<const float> axisValues);

    Chain m_tool;
    Chain m_workpiece;
    Axes m_linearAxes;
};
