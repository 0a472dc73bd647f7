#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/vxRovanMachDef.h>

#include <optional>

/// Tells when a tail stock has to be checked against the part that it supports.
///
/// It is driven against the part and stays there, which is no collision. So there is nothing to check as long as the
/// two stand still, nor while the tail stock stands on the axis of the part and doesn't come closer.
class TailstockWatch
{
public:
    using Part = rovan::mkdPolygonalGeometry;

    /// Looks where both stand now. To be called once before each check.
    /// @param machine null when there is none; then the tail stock stands on no axis
    /// @param tolerance what has moved by less has stayed where it was
    [[nodiscard]] bool MustBeChecked(const Part& tailstock, const Part& part, const rovan::vxRovanMachDef* machine,
                                     float tolerance);

    void Forget() noexcept { *this = {}; }

    /// Whether the middle of the tail stock lies on the axis that turns the other object. False when none does, or when
    /// the main tree holds only one of them.
    [[nodiscard]] static bool IsAligned(const rovan::vxRovanMachDef& machine, const misc::vxstring& tailstockName,
                                        const misc::vxstring& otherName);

private:
    using Matrix = rovan::mkdKinematicObject::Matrix;

    std::optional<Matrix> m_checkedPlace; ///< of the tail stock in the part, when they were last checked
    std::optional<float> m_distance; ///< of their middles, from which it comes closer; none until their boxes overlap
};
