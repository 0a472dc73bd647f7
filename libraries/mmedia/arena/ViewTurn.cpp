#include <mmedia/arena/ViewTurn.h>

#include <cadcam/values/vectors.h>

namespace mmedia
{

using Point = vxOpenGLCamera::Point;

ViewTurn::ViewTurn(const LookAt& from, const LookAt& to)
    : m_from(from), m_approach(GetLength(to.eye - to.center) / GetLength(from.eye - from.center))
{
    const ScreenAxes before(from);
    const ScreenAxes after(to);

    // The rotation takes the axes of one screen to those of the other. Their cross products sum up to its axis, twice
    // as long as the sine of its angle; the cosines, to twice its own and 1.
    const Point crossed = Cross(before.right, after.right) + Cross(before.up, after.up) + //
                          Cross(before.toViewer, after.toViewer);
    const float cosines =
        Dot(before.right, after.right) + Dot(before.up, after.up) + Dot(before.toViewer, after.toViewer);
    m_angle = std::atan2(GetLength(crossed), cosines - 1);
    m_axis = crossed;

    // Half a turn leaves nothing of the sine. What stays in place then is half way between any axis and where it goes.
    constexpr float HardlyAnySine = 1e-3f;
    if (GetLength(crossed) > HardlyAnySine || cosines > 1)
        return;
    m_axis = before.right + after.right;
    for (const Point& middle : {before.up + after.up, before.toViewer + after.toViewer})
        if (GetLength(middle) > GetLength(m_axis))
            m_axis = middle;
}

ViewTurn::LookAt ViewTurn::GetView(float part) const
{
    if (m_axis == Point())
        return m_from;
    const LookAt turned = TurnView(m_from, m_from.center, m_axis, -part * m_angle);
    const float approach = 1 + part * (m_approach - 1);
    return {turned.center + approach * (turned.eye - turned.center), turned.center, turned.up};
}

vxOpenGLCamera GetCameraBetween(const vxOpenGLCamera& from, const vxOpenGLCamera& to, float part)
{
    const auto mix = [part](const auto& start, const auto& end) { return (1 - part) * start + part * end; };
    const float halfWidth = mix(from.GetOrthoRight(), to.GetOrthoRight());
    const float halfHeight = mix(from.GetOrthoTop(), to.GetOrthoTop());
    vxOpenGLCamera between = from;
    between.SetOrtho(-halfWidth, halfWidth, -halfHeight, halfHeight, from.GetOrthoNear(), from.GetOrthoFar());
    between.SetLookAt({mix(from.GetEyePosition(), to.GetEyePosition()),
                       mix(from.GetCenter(), to.GetCenter()),
                       mix(from.GetUpDirection(), to.GetUpDirection())});
    return between;
}

float GetEasedPart(float time) noexcept
{
    return (1 - std::cos(time * std::numbers::pi_v<float>)) / 2;
}

} // namespace mmedia
