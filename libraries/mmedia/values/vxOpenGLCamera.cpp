/*
 * Turns the bounds or the angle of a view volume into a projection matrix, and refits the volume
 * when the viewport changes. Each setter of a volume records its kind and its numbers along with
 * the matrix, and AdaptToViewport later uses them to call the setter of that kind again. The place
 * of the eye is kept apart and doesn't enter the projection.
 */
#include <mmedia/values/vxOpenGLCamera.h>

#include <cadcam/values/tolerances.h>

#include <misc/core/vxException.h>

namespace mmedia
{

vxOpenGLCamera::vxOpenGLCamera(const LookAt& lookAt, float left, float right, float bottom, float top, float near,
                               float far)
    : m_lookAt(lookAt)
{
    SetOrtho(left, right, bottom, top, near, far);
}

// The bounds of each pair must differ, as the matrix divides by width, height and depth.
void vxOpenGLCamera::SetOrtho(float left, float right, float bottom, float top, float near, float far) noexcept
{
    m_kind = Kind::Orthographic;
    m_left = left;
    m_right = right;
    m_bottom = bottom;
    m_top = top;
    m_near = near;
    m_far = far;

    const float width = right - left;
    const float height = top - bottom;
    const float depth = far - near;
    // Listed row by row, with the shift at the end of each row. The volume is mapped to -1 to 1 on
    // each axis: with left 0 and right 200, x is scaled by 0.01 and shifted by -1, so 0 becomes -1
    // and 200 becomes 1. Depth changes its sign because the eye looks along negative z.
    m_projection = Matrix({2 / width,
                           0,
                           0,
                           -(right + left) / width, //
                           0,
                           2 / height,
                           0,
                           -(top + bottom) / height, //
                           0,
                           0,
                           -2 / depth,
                           -(far + near) / depth, //
                           0,
                           0,
                           0,
                           1});
}

// Left, right, bottom and top keep what an earlier call gave them; only angle, near and far are
// recorded. The aspect isn't kept, since AdaptToViewport derives it anew.
void vxOpenGLCamera::SetPerspective(float fieldOfView, float aspect, float near, float far) noexcept
{
    m_kind = Kind::Perspective;
    m_fieldOfView = fieldOfView;
    m_near = near;
    m_far = far;

    // Half the angle lies on each side of the axis. A field of view of 90 degrees gives 1, and
    // with an aspect of 2 x is then scaled by 0.5.
    const float cotangent = 1 / std::tan(fieldOfView / 2);
    // Negative when far exceeds near, which gives the depth terms their sign without a minus in
    // front.
    const float depth = near - far;
    m_projection = Matrix({cotangent / aspect,
                           0,
                           0,
                           0, //
                           0,
                           cotangent,
                           0,
                           0, //
                           0,
                           0,
                           (near + far) / depth,
                           2 * far * near / depth, //
                           0,
                           0,
                           -1,
                           0});
}

void vxOpenGLCamera::SetFrustum(float left, float right, float bottom, float top, float near, float far) noexcept
{
    m_kind = Kind::Frustum;
    m_left = left;
    m_right = right;
    m_bottom = bottom;
    m_top = top;
    m_near = near;
    m_far = far;

    const float width = right - left;
    const float height = top - bottom;
    const float depth = far - near;
    // The third column shifts a volume that isn't centred on the axis: left -1 and right 3 give 2
    // / 4 = 0.5, while symmetrical bounds give 0. The -1 in the last row makes w the distance in
    // front of the eye, so that the division by w shrinks what is far away.
    m_projection = Matrix({2 * near / width,
                           0,
                           (right + left) / width,
                           0, //
                           0,
                           2 * near / height,
                           (top + bottom) / height,
                           0, //
                           0,
                           0,
                           -(far + near) / depth,
                           -2 * far * near / depth, //
                           0,
                           0,
                           -1,
                           0});
}

void vxOpenGLCamera::AdaptToViewport(float width, float height) noexcept
{
    switch (m_kind)
    {
    case Kind::Orthographic:
        // A side that isn't positive counts as one pixel, which keeps the aspect finite and above
        // 0.
        AdaptOrthoToViewport(width > 0 ? width : 1, height > 0 ? height : 1);
        break;
    case Kind::Perspective:
        // With a height of about 0 the width itself serves as the aspect, to avoid the division.
        SetPerspective(
            m_fieldOfView, std::abs(height) <= cadcam::RoundingOf<float> ? width : width / height, m_near, m_far);
        break;
    case Kind::Frustum:
        SetFrustum(m_left, m_left + width, m_bottom, m_bottom + height, m_near, m_far);
        break;
    }
}

// Keeps the smaller extent and computes the other from the aspect. A volume of 20 by 20 in a
// viewport of 800 by 400 becomes 40 by 20, with 10 added at the left and at the right. A margin
// may be negative, and then the longer extent shrinks. As the smaller extent survives, repeated
// resizing doesn't make the volume drift.
void vxOpenGLCamera::AdaptOrthoToViewport(float width, float height) noexcept
{
    const float oldWidth = m_right - m_left;
    const float oldHeight = m_top - m_bottom;
    const float smaller = std::min(oldWidth, oldHeight);
    // Extents of 0 would stay 0, and SetOrtho would divide by them.
    if (smaller == 0)
        return; // no volume was set yet

    const float aspect = width / height;
    const float newWidth = aspect >= 1 ? aspect * smaller : smaller;
    const float newHeight = aspect >= 1 ? smaller : smaller / aspect;
    const float marginX = (newWidth - oldWidth) * 0.5f;
    const float marginY = (newHeight - oldHeight) * 0.5f;
    SetOrtho(m_left - marginX, m_right + marginX, m_bottom - marginY, m_top + marginY, m_near, m_far);
}

void vxOpenGLCamera::SetLookAt(const LookAt& lookAt)
{
    // Written as a negation so that a length that is NaN is refused too. Without a distance
    // between the two places there is no direction to look in.
    if (!(GetLength(lookAt.eye - lookAt.center) > cadcam::RoundingOf<float>))
        throw misc::vxException(0, u"Unsupported model view matrix values");
    m_lookAt = lookAt;
}

} // namespace mmedia
