#pragma once

#include <cadcam/values/vxTPoint3d.h>

namespace mmedia
{

/// Where a view is seen from, and how much of the scene it shows. It knows nothing of OpenGL: a view loads its
/// projection matrix, and looks from the eye to the centre.
class ROVAN_API vxOpenGLCamera
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;
    using Point = cadcam::vxTPoint3d<float>;

    struct LookAt
    {
        Point eye{0, 0, 10};
        Point center;
        Point up{0, 1, 0};

        bool operator==(const LookAt&) const = default;
    };

    /// Shows nothing until a volume is set, and counts as orthographic.
    vxOpenGLCamera() = default;

    /// Takes the places as they are; only SetLookAt checks them.
    vxOpenGLCamera(const LookAt& lookAt, float left, float right, float bottom, float top, float near, float far);

    /// The volume that is seen, from the centre of the screen. Near and far are depths, counted from the eye.
    void SetOrtho(float left, float right, float bottom, float top, float near, float far) noexcept;
    /// @param fieldOfView from the lower to the upper edge, in radians
    /// @param aspect width by height
    void SetPerspective(float fieldOfView, float aspect, float near, float far) noexcept;
    /// As SetPerspective, but what is seen at the near distance has any bounds.
    void SetFrustum(float left, float right, float bottom, float top, float near, float far) noexcept;

    /// Gives the volume the proportions of a viewport, in pixels. The smaller extent of an orthographic one then lies
    /// along the shorter side, and its centre stays.
    void AdaptToViewport(float width, float height) noexcept;

    /// @throws misc::vxException "Unsupported model view matrix values" when eye and centre are in the same place; the
    /// camera then stays as it was
    void SetLookAt(const LookAt& lookAt);
    [[nodiscard]] const LookAt& GetLookAt() const noexcept { return m_lookAt; }
    [[nodiscard]] const Point& GetEyePosition() const noexcept { return m_lookAt.eye; }
    [[nodiscard]] const Point& GetCenter() const noexcept { return m_lookAt.center; }
    [[nodiscard]] const Point& GetUpDirection() const noexcept { return m_lookAt.up; }

    /// Bounds and kind of the volume stay as they are.
    void SetProjectionMatrix(const Matrix& matrix) noexcept { m_projection = matrix; }
    [[nodiscard]] const Matrix& GetProjectionMatrix() const noexcept { return m_projection; }

    /// Kept for the owner of the camera, which never computes it.
    void SetModelViewMatrix(const Matrix& matrix) noexcept { m_modelView = matrix; }
    [[nodiscard]] const Matrix& GetModelViewMatrix() const noexcept { return m_modelView; }

    /// The projection matrix follows with the next change of the volume.
    void SetOrthoNear(float near) noexcept { m_near = near; }
    void SetOrthoFar(float far) noexcept { m_far = far; }

    [[nodiscard]] float GetOrthoLeft() const noexcept { return m_left; }
    [[nodiscard]] float GetOrthoRight() const noexcept { return m_right; }
    [[nodiscard]] float GetOrthoBottom() const noexcept { return m_bottom; }
    [[nodiscard]] float GetOrthoTop() const noexcept { return m_top; }
    [[nodiscard]] float GetOrthoNear() const noexcept { return m_near; }
    [[nodiscard]] float GetOrthoFar() const noexcept { return m_far; }

    [[nodiscard]] bool IsOrthographic() const noexcept { return m_kind == Kind::Orthographic; }

    /// Unless it is fixed, the view derives near and far from what the scene holds.
    void SetFixedDepthRange(bool isFixed) noexcept { m_isFixedDepthRange = isFixed; }
    [[nodiscard]] bool IsFixedDepthRange() const noexcept { return m_isFixedDepthRange; }

private:
    enum class Kind
    {
        Orthographic,
        Perspective,
        Frustum
    };

    void AdaptOrthoToViewport(float width, float height) noexcept;

    Matrix m_projection;
    Matrix m_modelView;
    Kind m_kind = Kind::Orthographic;
    bool m_isFixedDepthRange = false;
    float m_left = 0;
    float m_right = 0;
    float m_bottom = 0;
    float m_top = 0;
    float m_near = 0;
    float m_far = 0;
    float m_fieldOfView = 0;
    LookAt m_lookAt;
};

} // namespace mmedia
