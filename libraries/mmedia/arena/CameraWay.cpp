/*
 * Blends two orthographic cameras by splitting the change in two: a turn about what the first one
 * looks at, prepared on construction, and a shift and zoom that GetCamera blends in for the part
 * asked for.
 */
#include <mmedia/arena/CameraWay.h>

namespace mmedia
{

CameraWay::CameraWay(const vxOpenGLCamera& from, const vxOpenGLCamera& to)
    : m_from(from),
      m_to(to),
      m_turn(from.GetLookAt(),
             {from.GetCenter() + to.GetEyePosition() - to.GetCenter(), from.GetCenter(), to.GetUpDirection()})
{
}

vxOpenGLCamera CameraWay::GetCamera(float part) const
{
    if (part >= 1)
        return m_to; // without rounding
    const auto mix = [part](float start, float end) { return (1 - part) * start + part * end; };
    vxOpenGLCamera camera = m_to;
    camera.SetOrtho(mix(m_from.GetOrthoLeft(), m_to.GetOrthoLeft()),
                    mix(m_from.GetOrthoRight(), m_to.GetOrthoRight()),
                    mix(m_from.GetOrthoBottom(), m_to.GetOrthoBottom()),
                    mix(m_from.GetOrthoTop(), m_to.GetOrthoTop()),
                    m_to.GetOrthoNear(),
                    m_to.GetOrthoFar());
    // Both ends of the turn share the first camera's center, so eye and center take the same shift
    // afterwards.
    const vxOpenGLCamera::Point move = part * (m_to.GetCenter() - m_from.GetCenter());
    const vxOpenGLCamera::LookAt view = m_turn.GetView(part);
    camera.SetLookAt({view.eye + move, view.center + move, view.up});
    return camera;
}

} // namespace mmedia
