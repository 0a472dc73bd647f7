/*
 * Finds out what lies at a point of the window, as a depth, a name or an edge, and places the
 * rotation centre with it. The depth functions draw nothing themselves: they read what the last
 * drawing left in the canvas, so a caller that wants transparent surfaces to count runs
 * DrawOpaqueForPicking first. Name picks instead draw the scene into a target of their own while a
 * PickRequest is set, and take the answer from that request. Window points count y downwards but
 * OpenGL counts rows upwards, so y is turned round before each read or unprojection.
 */
#include <mmedia/arena/vxOpenGLInteractiveArena.h>

#include <mmedia/arena/cameramoves.h>
#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>

#include <platform/GlTargetScope.h>

#include <cadcam/values/tolerances.h>

#include <misc/core/ValueScope.h>

namespace mmedia
{

namespace
{

using Point = vxOpenGLScene::Point;

/// Less means that something else than the scene lies there.
constexpr float SmallestDepth = 0.25f;
// Stands in for the depth of the background while the rotation centre is pinned.
constexpr float MiddleDepth = 0.5f;
constexpr float FarthestDepth = 1;

/// Pixels around the cursor within which a surface is looked for, and the squares in which an object is.
constexpr std::int32_t SurfaceDistance = 5;
constexpr std::int32_t CursorSquare = 8;
constexpr std::int32_t NearbySquare = 50;

/// Nothing while the view has no volume: then no place of the scene is seen at any pixel.
std::optional<Point> Unproject(const ProjectionState& state, std::int32_t x, std::int32_t y, float depth)
{
    const Point point(state.Unproject({static_cast<double>(x), static_cast<double>(y), depth}));
    return std::isfinite(point.x) && std::isfinite(point.y) && std::isfinite(point.z) ? std::optional(point)
                                                                                      : std::nullopt;
}

} // namespace

// The centre about which the view turns

void vxOpenGLInteractiveArena::SetRotationCenterAtPoint(std::int32_t x, std::int32_t y)
{
    // An empty scene keeps its centre, and no frame is drawn.
    if (!GetWorldBoundingBox().IsInitialized())
        return;
    // Has to come before the search, which reads the depths that this leaves behind.
    DrawOpaqueForPicking();
    if (const std::optional<Point> surface = FindSurfacePointNear(x, y))
        m_mover.GetRotationCenter().point = *surface;
    else
        ResetRotationCenterToScene();
    // Replaces the depths of the opaque drawing by those of an ordinary frame, and shows the view
    // with its new centre.
    Draw(true);
}

void vxOpenGLInteractiveArena::SetRotationCenterAtCursor()
{
    // The marker goes even when the cursor is outside; no frame is drawn in that case.
    m_mover.GetRotationCenter().isMarkerShown = false;
    if (const std::optional<platform::PixelPoint> cursor = GetCursor())
        SetRotationCenterAtPoint(cursor->x, cursor->y);
}

void vxOpenGLInteractiveArena::ResetRotationCenterToScene()
{
    const Box box = GetWorldBoundingBox();
    if (m_mover.GetRotationCenter().isPinned || !box.IsInitialized())
        return;
    // A scene that is a mere point or has no finite size gives no usable middle, so the old centre
    // stays. A box from (0, 0, 0) to (10, 20, 20) has the diagonal 30 and puts the centre at (5,
    // 10, 10).
    const float diagonal = GetLength(box.max - box.min);
    if (diagonal > cadcam::RoundingOf<float> && std::isfinite(diagonal))
        m_mover.GetRotationCenter().point = box.min + 0.5f * (box.max - box.min);
}

void vxOpenGLInteractiveArena::SetRotationCenterPinned(bool isPinned)
{
    m_mover.GetRotationCenter().isPinned = isPinned;
    Draw(true);
}

void vxOpenGLInteractiveArena::HideCenterMarkerAndDraw()
{
    m_mover.GetRotationCenter().isMarkerShown = false;
    Draw(true);
}

// What is seen at a point of the window

std::optional<platform::PixelPoint> vxOpenGLInteractiveArena::GetCursor() const
{
    if (!m_window)
        return {};
    const std::optional<platform::PixelPoint> cursor = m_window->GetCursorPosition();
    const platform::PixelSize size = m_window->GetSize();
    const bool isInside = cursor && cursor->x >= 0 && cursor->x <= size.width && cursor->y >= 0 && //
                          cursor->y <= size.height;
    return isInside ? cursor : std::nullopt;
}

/// From 0 to 1, as the last frame has left it, for a square with the point in its middle.
std::vector<float> vxOpenGLInteractiveArena::ReadDepthAround(std::int32_t x, std::int32_t y,
                                                             std::int32_t distance) const
{
    // A distance of 0 gives the single pixel, one of 5 a square of 11 x 11, thus 121 values.
    const std::int32_t size = 2 * distance + 1;
    // Without a canvas all counts as background, so callers need no test of their own.
    if (!m_canvas)
        return std::vector<float>(static_cast<std::size_t>(size) * static_cast<std::size_t>(size), FarthestDepth);
    // The lower left corner of the square. In a window 600 high, the point (200, 100) with
    // distance 5 gives (195, 495), so that the middle row is 500 = 600 - 100.
    const platform::PixelPoint corner{x - distance, GetWindowSize().height - y - distance};
    return Guarded([&] { return m_canvas->GetTarget().ReadDepth(corner, {size, size}); });
}

std::optional<Point> vxOpenGLInteractiveArena::UnprojectWindowPoint(std::int32_t x, std::int32_t y) const
{
    float depth = ReadDepthAround(x, y, 0).front();
    // The background can be compared exactly, as it keeps the value 1. While the centre is pinned,
    // such a pixel yields a point halfway into the depth range instead of nothing.
    if (depth == FarthestDepth && m_mover.GetRotationCenter().isPinned)
        depth = MiddleDepth;
    if (depth <= SmallestDepth || depth >= FarthestDepth)
        return {};
    return Unproject(GetProjectionState(m_camera, GetViewport()), x, GetWindowSize().height - y, depth);
}

/// The nearest pixel counts that shows a surface.
std::optional<Point> vxOpenGLInteractiveArena::FindSurfacePointNear(std::int32_t x, std::int32_t y) const
{
    // The pixel itself takes precedence over its neighbours. With a pinned centre a background
    // pixel already gives a point here, and the square isn't searched.
    if (const std::optional<Point> point = UnprojectWindowPoint(x, y))
        return point;

    const std::vector<float> depths = ReadDepthAround(x, y, SurfaceDistance);
    std::optional<platform::PixelPoint> nearest;
    float nearestDepth = FarthestDepth;
    // Squares suffice for comparing: the offset (3, 4) gives 25 and loses to (0, 4) with 16.
    const auto getDistance = [](const platform::PixelPoint& offset)
    { return offset.x * offset.x + offset.y * offset.y; };
    auto depth = depths.begin();
    // Walks in the order of the depths, row by row from the lowest and from left to right, so the
    // iterator has to advance with every offset, whether it counts or not. Of two equally near
    // pixels the first one stays.
    for (platform::PixelPoint offset{0, -SurfaceDistance}; offset.y <= SurfaceDistance; ++offset.y)
        for (offset.x = -SurfaceDistance; offset.x <= SurfaceDistance; ++offset.x, ++depth)
            if (*depth > SmallestDepth && *depth < FarthestDepth &&
                (!nearest || getDistance(offset) < getDistance(*nearest)))
            {
                nearest = offset;
                nearestDepth = *depth;
            }
    if (!nearest)
        return {};
    return Unproject(GetProjectionState(m_camera, GetViewport()),
                     x + nearest->x,
                     GetWindowSize().height - y + nearest->y,
                     nearestDepth);
}

// The line runs from depth 0 to the surface, or to depth 1 where there is none. When nothing can
// be unprojected, both ends become the same default point. A pinned centre makes no difference
// here, unlike in UnprojectWindowPoint.
vxPickLine vxOpenGLInteractiveArena::GetPickLine(std::int32_t x, std::int32_t y) const
{
    const float depth = ReadDepthAround(x, y, 0).front();
    const ProjectionState state = GetProjectionState(m_camera, GetViewport());
    const std::int32_t row = GetWindowSize().height - y;
    const bool isSurface = depth > SmallestDepth && depth < FarthestDepth;
    return {{Unproject(state, x, row, 0).value_or(Point()),
             Unproject(state, x, row, isSurface ? depth : FarthestDepth).value_or(Point())},
            isSurface ? u"surface" : misc::vxstring()};
}

void vxOpenGLInteractiveArena::DrawOpaqueForPicking()
{
    if (!CanDraw())
        return;
    // Turns transparency off through IsTransparencyEnabled until the function returns.
    const misc::ValueScope picking(m_isPicking, true);
    // Keeps a Draw that a handler calls meanwhile from starting a frame within this one.
    const misc::ValueScope drawing(m_isDrawing, true);
    Guarded(
        [this]
        {
            const platform::GlTargetScope target;
            if (!m_canvas->Begin())
                return;
            const DrawingScope state;
            SetUpFrame();
            glClear(GL_DEPTH_BUFFER_BIT);
            glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE); // the window may be painted again from the target
            vxOpenGLScene::Draw(false);
        });
}

/// The nearest object in a square around the point.
/// @param name of the objects that count; empty for all
misc::vxstring vxOpenGLInteractiveArena::PickObjectName(std::int32_t x, std::int32_t y, std::int32_t size,
                                                        const misc::vxstring& name)
{
    if (!CanDraw() || GetWindowSize().width <= 0 || GetWindowSize().height <= 0)
        return {};
    PickRequest request;
    request.x = x;
    request.y = y;
    request.size = size;
    request.name = name;
    // The request has to be in place while the scene is drawn, and until bestName has been read.
    const misc::ValueScope picking(GetPickRequest(), request);
    const misc::ValueScope drawing(m_isDrawing, true);
    return Guarded(
        [this]
        {
            // Made at the first pick, when the context is current, and kept for later ones; only
            // its size follows the window.
            if (!m_pickTarget)
                m_pickTarget = std::make_unique<platform::GlTarget>();
            m_pickTarget->Resize({GetWindowSize().width, GetWindowSize().height});
            const platform::GlTargetScope target(*m_pickTarget);
            const DrawingScope state;
            SetUpFrame();
            glClear(GL_DEPTH_BUFFER_BIT);
            vxOpenGLScene::Draw(false);
            const std::int32_t found = GetPickRequest()->bestName;
            // Names count from 1, so that 3 means the object at index 2.
            const bool isThere = // an object that draws itself may have removed others meanwhile
                found != PickRequest::Nothing && static_cast<std::size_t>(found) <= GetNumberOfGraphicObjects();
            return isThere ? GetEntryNameOfObject(GetGraphicObjectAt(static_cast<std::size_t>(found - 1)))
                           : misc::vxstring();
        });
}

misc::vxstring vxOpenGLInteractiveArena::GetObjectNameUnderCursor()
{
    m_mover.GetRotationCenter().isMarkerShown = false;
    const std::optional<platform::PixelPoint> cursor = GetCursor();
    return cursor ? PickObjectName(cursor->x, cursor->y, CursorSquare, {}) : misc::vxstring();
}

bool vxOpenGLInteractiveArena::IsObjectAtPoint(std::int32_t x, std::int32_t y, const misc::vxstring& name)
{
    // An empty name would let all objects count, and would equal the empty answer for no hit.
    return !name.empty() && PickObjectName(x, y, NearbySquare, name) == name;
}

bool vxOpenGLInteractiveArena::IsObjectUnderCursor(const misc::vxstring& name)
{
    m_mover.GetRotationCenter().isMarkerShown = false;
    const std::optional<platform::PixelPoint> cursor = GetCursor();
    return cursor && IsObjectAtPoint(cursor->x, cursor->y, name);
}

std::optional<EdgePicker::Edge> vxOpenGLInteractiveArena::PickEdge(std::int32_t x, std::int32_t y)
try
{
    // Leaves fresh depths for the read below. If it throws, the result is empty.
    DrawNow(true);
    const std::int32_t distance =
        EdgePicker::GetLargestDistance(m_camera.GetOrthoRight() / static_cast<float>(GetViewport().width));
    // Here the lowest row is 0, so 600 rows and y = 100 give 499. ReadDepthAround subtracts from
    // the full height, and gets y + 1 to have the same row in its middle.
    const std::int32_t row = GetWindowSize().height - 1 - y;
    EdgePicker picker({.x = x, .y = row, .distance = distance, .depths = ReadDepthAround(x, y + 1, distance)});
    std::optional<EdgePicker::Edge> picked;
    for (const auto& [name, entry] : GetNameMap())
    {
        // A new one for each entry, because each has its own placement.
        vx3dfGeometryAssembler assembler;
        for (const auto& [id, part] : entry.collection.GetParts())
            if (part->IsVisible())
                part->AcceptVisitor(assembler);
        if (assembler.GetPolylines().empty())
            continue;

        // The placement of the first part serves for the whole collection.
        const Matrix placement = entry.collection.GetFirstPartTransformation();
        const ProjectionState state =
            GetProjectionState(m_camera, GetViewport(), Matrix::Multiply(GetSceneTransformation(), placement));
        // The last edge returned wins. It is the nearest of all only as long as one picker serves
        // all entries and answers just when it finds a better one.
        if (std::optional<EdgePicker::Edge> edge = picker.Pick(assembler.GetPolylines(), state))
        {
            // The polylines are in the coordinates of their object; this brings the ends into
            // those of the scene, before the scene's own transformation.
            edge->nearer.Transform(placement);
            edge->farther.Transform(placement);
            picked = edge;
        }
    }
    return picked;
}
catch (...)
{
    return {}; // whatever went wrong, there is no edge to be had
}

} // namespace mmedia
