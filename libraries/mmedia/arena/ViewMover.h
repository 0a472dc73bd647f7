#pragma once

#include <mmedia/overlays/vxReferenceRuler.h>

namespace mmedia
{

/// Moves, turns and zooms a view as its user asks. It changes the camera only, and draws nothing.
///
/// Most calls tell whether they changed the view, so whether it has to be drawn again. Angles are in degrees.
class ViewMover
{
public:
    using Point = vxOpenGLCamera::Point;
    using WindowPoint = cadcam::vxTPoint2d<float>;

    /// All three belong to the view, and outlive the mover.
    ViewMover(vxOpenGLCamera& camera, const vxOpenGLScene& scene, const vxReferenceRuler& ruler)
        : m_camera(camera), m_scene(scene), m_ruler(ruler)
    {
    }

    // Moving in the plane of the screen.

    /// @param delta to the right and up, in pixels or in units of the scene
    bool Pan(const WindowPoint& delta, bool isInPixels);
    [[nodiscard]] const WindowPoint& GetPan() const noexcept { return m_lastPan; }

    // Zooming: a factor below 1 magnifies. The ruler sets limits.

    bool Zoom(float factor);
    /// So that the view is that wide.
    bool ZoomToWidth(float width);
    /// What is seen at the point stays there.
    /// @param point pixels from the upper left corner of the window
    bool ZoomAtPoint(const WindowPoint& point, float factor);
    /// Shows what lies in a rectangle of the window, as large as the viewport allows.
    /// @throws misc::vxException "Minimum x is more than maximum x!" and the like for one beside the viewport
    bool ZoomToRectangle(const WindowPoint& corner, const WindowPoint& opposite);

    // Turning. All of it goes about the centre of rotation.

    /// By the mode that the scene's settings ask for: freely about the side, up and view direction of the screen; with
    /// a locked horizon; or on and on about one axis, when the angles don't count.
    /// @throws vxcadcamException NullVector for a view without up or view direction, as the others
    bool Rotate(float aboutSide, float aboutUp, float aboutView);
    bool RotateAboutAxis(const Point& axis, double angle);
    /// @param axis to the right, up and towards the viewer
    bool RotateAboutViewAxis(const Point& axis, double angle);

    /// Turns the view until its up direction lies on the nearest axis of the scene, which becomes the vertical one of
    /// the locked horizon.
    bool AlignUpToNearestAxis() { return AlignUp(m_horizonAxis); }
    /// The same for the axis of continuous rotation, unless the view stands upright on it already.
    bool AlignUpToNearestAxisIfNeeded();
    /// The next rotation of that mode chooses its axis anew.
    void ClearHorizonAxis() noexcept { m_horizonAxis = {}; }
    void ClearContinuousAxis() noexcept { m_continuousAxis = {}; }

    // 3D mouse: three pushes and three turns at once, in its own units.

    void Translate(const Point& push);
    void RotateByDevice(const Point& turn);

    /// About what the view turns.
    struct RotationCenter
    {
        Point point;
        bool isPinned = false;      ///< stays where it is, whatever the scene shows
        bool isMarkerShown = false; ///< has just been chosen; the 3D mouse turns about it only then
    };
    [[nodiscard]] RotationCenter& GetRotationCenter() noexcept { return m_rotationCenter; }
    [[nodiscard]] const RotationCenter& GetRotationCenter() const noexcept { return m_rotationCenter; }

private:
    [[nodiscard]] std::optional<float> LimitZoom(float factor) const;
    [[nodiscard]] bool HasVolume() const noexcept;
    void ScaleVolume(float factor);
    bool MoveBy(const Point& offset);
    bool Show(const vxOpenGLCamera::LookAt& view);
    bool RotateFreely(float aboutSide, float aboutUp, float aboutView);
    [[nodiscard]] std::optional<Point> FindVerticalOnScreen() const;
    bool AlignUp(Point& axis);

    vxOpenGLCamera& m_camera;
    const vxOpenGLScene& m_scene;
    const vxReferenceRuler& m_ruler;
    WindowPoint m_lastPan;
    RotationCenter m_rotationCenter;
    Point m_horizonAxis; ///< 0 until it is chosen, as the other
    Point m_continuousAxis;
};

} // namespace mmedia
