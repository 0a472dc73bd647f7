#pragma once

#include <engines/collision/vxRigidFrame.h>

#include <array>

using vxQuaternion = std::array<float, 4>; ///< w, x, y, z

/// Coordinates below 1e-5 count as 0, and the axes need not be unit vectors.
/// @throws vxcadcamException 2189 for an axis without length
[[nodiscard]] vxQuaternion QuaternionFromAxes(const cadcam::vxTPoint3d<float>& xAxis,
                                              const cadcam::vxTPoint3d<float>& yAxis,
                                              const cadcam::vxTPoint3d<float>& zAxis);

/// Turns by the second first. The product is normalised.
[[nodiscard]] vxQuaternion MultiplyQuaternions(const vxQuaternion& a, const vxQuaternion& b) noexcept;

[[nodiscard]] cadcam::vxTPoint3d<float> RotateByQuaternion(const vxQuaternion& rotation,
                                                           const cadcam::vxTPoint3d<float>& vector) noexcept;

/// Where the object stands as seen from the reference.
/// @throws vxcadcamException 2189, as vxRigidFrame::FromMatrix
[[nodiscard]] vxRigidFrame FrameRelativeTo(const cadcam::vxMatrix<float, 4, 4>& reference,
                                           const cadcam::vxMatrix<float, 4, 4>& object);

/// The same for two things that mostly only move: how they were turned last is remembered, since that takes longest to
/// find out, and what was found last, since several may ask for it.
class FrameFinder
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;

    /// As FrameRelativeTo, to the last bit.
    [[nodiscard]] vxRigidFrame Find(const Matrix& reference, const Matrix& object);

private:
    /// All of a matrix but its position.
    using Axes = std::array<float, 10>;
    [[nodiscard]] static Axes GetAxes(const Matrix& matrix) noexcept;

    Axes m_reference{}; ///< which no matrix has
    Axes m_object{};
    vxQuaternion m_back{};
    vxQuaternion m_rotation{};
    std::array<cadcam::vxTPoint3d<float>, 2> m_places; ///< of both, when they were looked at last
    vxRigidFrame m_found;
};

/// Positions may differ by a millionth, quaternions not at all.
[[nodiscard]] bool AreFramesEqual(const vxRigidFrame& a, const vxRigidFrame& b) noexcept;
