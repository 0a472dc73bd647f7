#include <mmedia/arena/ViewMover.h>

#include <mmedia/arena/cameramoves.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

namespace mmedia
{

namespace
{

using Point = ViewMover::Point;
using WindowPoint = ViewMover::WindowPoint;

// What the ruler may read, in units of the scene. Beyond it a view is only zoomed back.
constexpr double LargestReading = 100000;
constexpr double SmallestReading = 9.999e-5;

// The distance of the eye is scaled along only to see that numbers stay in their range.
constexpr float SmallestEyeDistance = 1e-10f;
constexpr float LargestEyeDistance = 1e15f;

constexpr float AlignedAngle = 1e-6f;       ///< radians; the view stands upright already
constexpr float SidewaysComponent = 0.005f; ///< of an axis that points towards the viewer or away
constexpr float UprightComponent = 1e-4f;   ///< to the side, of an axis that is vertical on the screen

/// How far one unit of a 3D mouse moves the view, as a part of what is visible.
constexpr float DeviceStep = 1 / 2500.0f;
/// Degrees by which one unit of it turns.
constexpr float DeviceTurn = 1 / 5.0f;
/// The ruler's part of half the visible width, as a 3D mouse counts it.
constexpr float DeviceRulerPart = 0.269f;
/// Half the width below which it doesn't magnify further.
constexpr float DeviceSmallestHalfWidth = 0.000251f;

float ToRadians(double degrees)
{
    return static_cast<float>(degrees * misc::RadiansPerDegree);
}

/// Where the window shows what lies straight before the eye. Scaling the volume leaves that in place.
WindowPoint GetFixedPoint(const vxOpenGLCamera& camera, const ViewportRectangle& viewport)
{
    const auto getPlace = [](std::int32_t start, std::int32_t size, float lower, float upper)
    { return static_cast<float>(start) + static_cast<float>(size) * lower / (lower - upper); };
    return {getPlace(viewport.x, viewport.width, camera.GetOrthoLeft(), camera.GetOrthoRight()),
            getPlace(viewport.y, viewport.height, camera.GetOrthoBottom(), camera.GetOrthoTop())};
}

/// One side of a rectangle to be zoomed to, and of the viewport that holds it.
struct Span
{
    float min;
    float max;

    [[nodiscard]] float GetLength() const { return max - min; }
    [[nodiscard]] float GetMiddle() const { return (min + max) / 2; }
};

/// Grows by the margin at both ends as far as the limits allow. What is cut off above is added below.
Span Widen(const Span& span, float margin, const Span& limits, char16_t axis)
{
    const misc::vxstring name(std::u16string(1, axis));
    const misc::vxstring startsTooLate = u"Minimum " + name + u" is more than maximum " + name + u"!";
    Span widened{std::max(span.min - margin, limits.min), span.max};
    if (widened.min > widened.max)
        throw misc::vxException(0, startsTooLate);

    widened.max = std::min(span.max + margin, limits.max);
    if (widened.min > widened.max)
        throw misc::vxException(0, u"Maximum " + name + u" is less than minimum " + name + u"!");

    widened.min -= std::max(span.max + margin - limits.max, 0.0f);
    return widened;
}

} // namespace

bool ViewMover::Pan(const WindowPoint& delta, bool isInPixels)
{
    const ScreenAxes axes(m_camera.GetLookAt());
    const float unit = isInPixels ? GetPixelSize(m_camera, m_scene.GetViewport()) : 1;
    const bool hasMoved = MoveBy(unit * delta.x * axes.right + unit * delta.y * axes.up);
    m_lastPan = delta;
    return hasMoved;
}

bool ViewMover::Zoom(float factor)
{
    const std::optional<float> limited = LimitZoom(factor);
    if (!limited)
        return false;
    ScaleVolume(*limited);
    return true;
}

bool ViewMover::ZoomToWidth(float width)
{
    return Zoom(width / (m_camera.GetOrthoRight() - m_camera.GetOrthoLeft()));
}

bool ViewMover::ZoomAtPoint(const WindowPoint& point, float factor)
{
    const std::optional<float> limited = LimitZoom(factor);
    if (!limited)
        return false;

    const WindowPoint fixedPoint = GetFixedPoint(m_camera, m_scene.GetViewport());
    const float y = static_cast<float>(m_scene.GetWindowSize().height) - point.y;
    Pan({(1 - *limited) * (point.x - fixedPoint.x), (1 - *limited) * (y - fixedPoint.y)}, true);
    ScaleVolume(*limited);
    return true;
}

bool ViewMover::ZoomToRectangle(const WindowPoint& corner, const WindowPoint& opposite)
{
    const ViewportRectangle& viewport = m_scene.GetViewport();
    if (viewport.width <= 0 || viewport.height <= 0 || !HasVolume())
        return false;

    const auto windowHeight = static_cast<float>(m_scene.GetWindowSize().height);
    const auto getSpan = [](float a, float b) { return Span{std::min(a, b), std::max(a, b)}; };
    const auto getLimits = [](std::int32_t start, std::int32_t size)
    { return Span{static_cast<float>(start), static_cast<float>(start + size)}; };
    Span x = getSpan(corner.x, opposite.x);
    Span y = getSpan(windowHeight - corner.y, windowHeight - opposite.y);
    const Span xLimits = getLimits(viewport.x, viewport.width);
    const Span yLimits = getLimits(viewport.y, viewport.height);

    const float horizontalFactor = x.GetLength() / xLimits.GetLength();
    const float verticalFactor = y.GetLength() / yLimits.GetLength();
    const bool isTall = verticalFactor > horizontalFactor;
    if (isTall)
        x = Widen(x, (xLimits.GetLength() * verticalFactor - x.GetLength()) / 2, xLimits, u'x');
    else
        y = Widen(y, (yLimits.GetLength() * horizontalFactor - y.GetLength()) / 2, yLimits, u'y');

    const float factor = LimitZoom(isTall ? verticalFactor : horizontalFactor).value_or(1);
    const WindowPoint fixedPoint = GetFixedPoint(m_camera, viewport);
    const auto getPan = [factor](const Span& wanted, const Span& limits, float fixedPlace)
    { return wanted.GetMiddle() - fixedPlace - factor * (limits.GetMiddle() - fixedPlace); };
    Pan({getPan(x, xLimits, fixedPoint.x), getPan(y, yLimits, fixedPoint.y)}, true);
    ScaleVolume(factor);
    return true;
}

bool ViewMover::Rotate(float aboutSide, float aboutUp, float aboutView)
{
    if (m_scene.IsContinuousRotationEnabled())
    {
        const bool isAligned = AlignUpToNearestAxisIfNeeded();
        return RotateAboutAxis(m_continuousAxis, m_scene.GetContinuousRotationParameter()) || isAligned;
    }
    if (!m_scene.IsLockHorizon())
        return RotateFreely(aboutSide, aboutUp, aboutView);

    bool isChanged = m_horizonAxis == Point() && AlignUpToNearestAxis();
    isChanged |= RotateAboutAxis(ScreenAxes(m_camera.GetLookAt()).right, aboutSide);
    isChanged |= RotateAboutAxis(m_horizonAxis, aboutUp);
    return isChanged;
}

bool ViewMover::RotateFreely(float aboutSide, float aboutUp, float aboutView)
{
    const ScreenAxes axes(m_camera.GetLookAt());
    const Point& center = m_rotationCenter.point;
    vxOpenGLCamera::LookAt view = TurnView(m_camera.GetLookAt(), center, axes.toViewer, ToRadians(aboutView));
    view = TurnView(view, center, axes.right, ToRadians(aboutSide));
    return Show(TurnView(view, center, m_camera.GetUpDirection(), ToRadians(-aboutUp)));
}

bool ViewMover::RotateAboutAxis(const Point& axis, double angle)
{
    return angle != 0 && Show(TurnView(m_camera.GetLookAt(), m_rotationCenter.point, axis, ToRadians(angle)));
}

bool ViewMover::RotateAboutViewAxis(const Point& axis, double angle)
{
    const ScreenAxes axes(m_camera.GetLookAt());
    return RotateAboutAxis(axis.x * axes.right + axis.y * axes.up + axis.z * axes.toViewer, angle);
}

/// Seen from high above, another axis is nearer to the up direction, but a machine that stands upright has to stay so.
std::optional<ViewMover::Point> ViewMover::FindVerticalOnScreen() const
{
    Point vertical(0, 0, 1);
    vertical.Transform(m_scene.GetSceneTransformation(), true);
    vertical = cadcam::GetNormalized(vertical);
    const ScreenAxes axes(m_camera.GetLookAt());
    const float rise = Dot(axes.up, vertical);
    if (std::abs(Dot(axes.right, vertical)) > UprightComponent || std::abs(rise) <= SidewaysComponent)
        return std::nullopt;
    return rise > 0 ? vertical : -1.0F * vertical;
}

bool ViewMover::AlignUp(Point& axis)
{
    if (const auto vertical = FindVerticalOnScreen())
    {
        axis = *vertical;
        return false;
    }
    const Point up = cadcam::GetNormalized(m_camera.GetUpDirection());
    const vxOpenGLScene::Matrix scene = m_scene.GetSceneTransformation();
    float smallestAngle = std::numeric_limits<float>::max();
    for (const float sign : {1.0f, -1.0f})
        for (Point candidate : {Point{sign, 0, 0}, Point{0, sign, 0}, Point{0, 0, sign}})
        {
            candidate.Transform(scene, true);
            const float angle = cadcam::GetVectorAngle(candidate, up);
            if (angle >= smallestAngle)
                continue;
            smallestAngle = angle;
            axis = cadcam::GetNormalized(candidate);
        }
    if (smallestAngle <= AlignedAngle)
        return false;

    // An axis that the viewer looks along would only tilt the view.
    if (std::abs(Dot(ScreenAxes(m_camera.GetLookAt()).right, axis)) <= SidewaysComponent)
        return false;
    return RotateAboutAxis(Cross(up, axis), -smallestAngle * misc::DegreesPerRadian);
}

/// On its way round, the view may come nearer to another axis than the one that it turns about.
bool ViewMover::AlignUpToNearestAxisIfNeeded()
{
    const float sideways = Dot(ScreenAxes(m_camera.GetLookAt()).right, m_continuousAxis);
    const bool isUpright = m_continuousAxis != Point() && std::abs(sideways) <= UprightComponent;
    return !isUpright && AlignUp(m_continuousAxis);
}

void ViewMover::Translate(const Point& push)
{
    if (push == Point())
        return;

    const vxOpenGLCamera::LookAt view = m_camera.GetLookAt();
    const ScreenAxes axes(view);
    const float left = m_camera.GetOrthoLeft();
    const float right = m_camera.GetOrthoRight();
    const float width = (right - left) * DeviceStep;
    const float height = (m_camera.GetOrthoTop() - m_camera.GetOrthoBottom()) * DeviceStep;

    const bool widens = push.z > cadcam::RoundingOf<float>;
    const bool isAtLimit =
        widens ? (right + width * push.z) * DeviceRulerPart > m_ruler.GetMaximum() + cadcam::RoundingOf<float>
               : right <= DeviceSmallestHalfWidth;
    if (HasVolume() && !isAtLimit)
        m_camera.SetOrtho(left - push.z * width,
                          right + push.z * width,
                          m_camera.GetOrthoBottom() - push.z * height,
                          m_camera.GetOrthoTop() + push.z * height,
                          m_camera.GetOrthoNear(),
                          m_camera.GetOrthoFar());

    const Point move = -std::hypot(width, height) * (push.x * axes.right + push.y * axes.up);
    if (m_ruler.IsMoveAllowed(view.eye, move))
        MoveBy(move);
}

void ViewMover::RotateByDevice(const Point& turn)
{
    if (turn == Point())
        return;

    const vxOpenGLCamera::LookAt before = m_camera.GetLookAt();
    const ScreenAxes axes(before);
    const Point center = m_rotationCenter.isMarkerShown ? m_rotationCenter.point : before.center;
    vxOpenGLCamera::LookAt view = TurnView(before, center, axes.right, ToRadians(turn.x * DeviceTurn));
    view = TurnView(view, center, before.up, ToRadians(turn.y * DeviceTurn));
    Show(TurnView(view, center, axes.toViewer, ToRadians(-turn.z * DeviceTurn)));
}

/// Nothing when the view must not be zoomed; else the factor that the ruler allows.
std::optional<float> ViewMover::LimitZoom(float factor) const
{
    if (!(factor > 0)) // also for what is no number
        return {};
    const double reading = m_ruler.GetReading();
    if ((reading > LargestReading && factor >= 1) || (reading < SmallestReading && factor < 1))
        return {};

    const float limited = m_ruler.ClampZoomFactor(factor);
    const float distance = GetLength(m_camera.GetEyePosition() - m_camera.GetCenter()) * limited;
    const bool isPossible = distance >= SmallestEyeDistance && distance <= LargestEyeDistance;
    return isPossible && HasVolume() ? std::optional(limited) : std::nullopt;
}

/// A view that was never fitted shows nothing that could be zoomed.
bool ViewMover::HasVolume() const noexcept
{
    return m_camera.IsOrthographic() && m_camera.GetOrthoRight() != m_camera.GetOrthoLeft();
}

void ViewMover::ScaleVolume(float factor)
{
    m_camera.SetOrtho(m_camera.GetOrthoLeft() * factor,
                      m_camera.GetOrthoRight() * factor,
                      m_camera.GetOrthoBottom() * factor,
                      m_camera.GetOrthoTop() * factor,
                      m_camera.GetOrthoNear(),
                      m_camera.GetOrthoFar());
}

bool ViewMover::MoveBy(const Point& offset)
{
    const vxOpenGLCamera::LookAt& view = m_camera.GetLookAt();
    return Show({view.eye + offset, view.center + offset, view.up});
}

bool ViewMover::Show(const vxOpenGLCamera::LookAt& view)
{
    if (view.eye == view.center)
        return false;
    m_camera.SetLookAt(view);
    return true;
}

} // namespace mmedia
