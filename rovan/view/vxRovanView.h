#pragma once

#include <cadcam/values/vxTPoint3d.h>

/// From where the scene is looked at, and how much of it is seen.
class ROVAN_API vxRovanView
{
public:
    using Point = cadcam::vxTPoint3d<float>;

    vxRovanView() = default;
    vxRovanView(const vxRovanView&) = default;
    vxRovanView& operator=(const vxRovanView&) = default;
    virtual ~vxRovanView() = default;

    /// What is looked at.
    [[nodiscard]] Point GetSceneCenter() const noexcept { return m_sceneCenter; }
    void SetSceneCenter(const Point& center) noexcept { m_sceneCenter = center; }
    /// Where the eye is.
    [[nodiscard]] Point GetViewPoint() const noexcept { return m_viewPoint; }
    void SetViewPoint(const Point& point) noexcept { m_viewPoint = point; }
    /// The direction may have any length.
    [[nodiscard]] Point GetUpDirection() const noexcept { return m_upDirection; }
    void SetUpDirection(const Point& direction) noexcept { m_upDirection = direction; }

    // What is seen, around the centre.

    [[nodiscard]] float GetOrthoLeft() const noexcept { return m_orthoLeft; }
    void SetOrthoLeft(float left) noexcept { m_orthoLeft = left; }
    [[nodiscard]] float GetOrthoRight() const noexcept { return m_orthoRight; }
    void SetOrthoRight(float right) noexcept { m_orthoRight = right; }
    [[nodiscard]] float GetOrthoTop() const noexcept { return m_orthoTop; }
    void SetOrthoTop(float top) noexcept { m_orthoTop = top; }
    [[nodiscard]] float GetOrthoBottom() const noexcept { return m_orthoBottom; }
    void SetOrthoBottom(float bottom) noexcept { m_orthoBottom = bottom; }
    [[nodiscard]] float GetOrthoNear() const noexcept { return m_orthoNear; }
    void SetOrthoNear(float distance) noexcept { m_orthoNear = distance; }
    [[nodiscard]] float GetOrthoFar() const noexcept { return m_orthoFar; }
    void SetOrthoFar(float distance) noexcept { m_orthoFar = distance; }

    /// Looks at the centre from this direction, as far away as before.
    /// @param direction from the centre to the eye; one without a length changes nothing
    void SetNewViewPoint(const Point& direction);

    // The same centre, seen from another side and as far away.

    [[nodiscard]] vxRovanView CreateFront() const;
    [[nodiscard]] vxRovanView CreateBack() const;
    [[nodiscard]] vxRovanView CreateTop() const;
    [[nodiscard]] vxRovanView CreateBottom() const;
    [[nodiscard]] vxRovanView CreateLeft() const;
    [[nodiscard]] vxRovanView CreateRight() const;
    [[nodiscard]] vxRovanView CreateIso() const;

private:
    [[nodiscard]] vxRovanView LookFrom(const Point& direction, const Point& up) const;

    Point m_sceneCenter;
    Point m_viewPoint;
    Point m_upDirection;
    float m_orthoLeft = 0;
    float m_orthoRight = 0;
    float m_orthoTop = 0;
    float m_orthoBottom = 0;
    float m_orthoNear = 0;
    float m_orthoFar = 0;
};
