#pragma once

#include <mmedia/arena/cameramoves.h>

namespace mmedia
{

/// The shortest turn about the centre of a view that takes the viewer to another place.
class ViewTurn
{
public:
    using LookAt = vxOpenGLCamera::LookAt;

    /// Both look at the same centre.
    /// @throws vxcadcamException NullVector when either looks along its up direction
    ViewTurn(const LookAt& from, const LookAt& to);

    /// @param part 0 for the first view, 1 for the other
    [[nodiscard]] LookAt GetView(float part) const;

private:
    LookAt m_from;
    vxOpenGLCamera::Point m_axis{0, 0, 1};
    float m_angle = 0; ///< radians, counter-clockwise
    float m_approach;  ///< by how much the eye's distance grows, as a factor
};

/// Between two cameras: what lies between where they look, and between the sizes of what they see.
/// @throws misc::vxException as vxOpenGLCamera::SetLookAt
[[nodiscard]] vxOpenGLCamera GetCameraBetween(const vxOpenGLCamera& from, const vxOpenGLCamera& to, float part);

/// Something that moves from one state to another and is slow at both ends: which part of the way it has gone.
/// @param time 0 at the start, 1 at the end
[[nodiscard]] float GetEasedPart(float time) noexcept;

} // namespace mmedia
