#pragma once

#include <mmedia/arena/ViewTurn.h>

namespace mmedia
{

/// The way from one camera to another that looks at something else from elsewhere: it turns, moves and zooms at once.
class CameraWay
{
public:
    /// Both are orthographic.
    /// @throws vxcadcamException NullVector when either looks along its up direction
    CameraWay(const vxOpenGLCamera& from, const vxOpenGLCamera& to);

    /// @param part 0 for the first camera, 1 for the other
    [[nodiscard]] vxOpenGLCamera GetCamera(float part) const;

private:
    vxOpenGLCamera m_from;
    vxOpenGLCamera m_to;
    ViewTurn m_turn; ///< about what the first one looks at
};

} // namespace mmedia
