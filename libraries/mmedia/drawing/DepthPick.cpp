/*
 * Finds the nearest object in a small square of the window by reading depths back while the frame
 * is drawn. The constructor takes the matrices and the viewport as they are at that moment, so
 * these must already be set for the scene. DrawNothingElse then limits drawing to the square,
 * IsCandidate sorts out objects by name and by their projected box, and Read, called after an
 * object is drawn, credits it with what it brought nearer. The outcome gathers in the caller's
 * request, which must outlive this object.
 */
#include <mmedia/drawing/DepthPick.h>

#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <array>
#include <limits>

using namespace mmedia;

namespace
{

ViewportRectangle Intersect(const ViewportRectangle& left, const ViewportRectangle& right)
{
    const std::int32_t x = std::max(left.x, right.x);
    const std::int32_t y = std::max(left.y, right.y);
    return {x,
            y,
            std::max(0, std::min(left.x + left.width, right.x + right.width) - x),
            std::max(0, std::min(left.y + left.height, right.y + right.height) - y)};
}

} // namespace

// The request counts y from the top of the window and OpenGL from the bottom: with a height of
// 600, y = 100 and a size of 5, the square covers the rows 498 to 502. Both matrices are
// transposed so that their product takes a point as a column on its right, model view first.
DepthPick::DepthPick(Request& request, std::int32_t windowHeight)
    : m_request(request),
      m_square{request.x - request.size / 2, windowHeight - request.y - request.size / 2, request.size, request.size}
{
    const ProjectionState state = ProjectionState::Get();
    cadcam::vxMatrix<double, 4, 4> modelView(state.modelView);
    cadcam::vxMatrix<double, 4, 4> projection(state.projection);
    modelView.Transpose();
    projection.Transpose();
    m_projection = cadcam::vxMatrix<double, 4, 4>::Multiply(projection, modelView);
    m_viewport = state.viewport;
}

void DepthPick::DrawNothingElse() const
{
    ViewportRectangle rectangle = m_square;
    // A box that is already set stays in force, as only the overlap is drawn. Without any overlap
    // Intersect gives a size of 0 and not a negative one, which glScissor would refuse, keeping
    // the former box.
    if (glIsEnabled(GL_SCISSOR_TEST) == GL_TRUE)
    {
        std::array<GLint, 4> former{};
        glGetIntegerv(GL_SCISSOR_BOX, former.data());
        rectangle = Intersect(rectangle, {former[0], former[1], former[2], former[3]});
    }
    glEnable(GL_SCISSOR_TEST);
    glScissor(rectangle.x, rectangle.y, rectangle.width, rectangle.height);
}

std::optional<DepthPick::Pixel> DepthPick::Project(const std::array<float, 3>& point) const
{
    const std::array<double, 4> place =
        cadcam::vxMatrix<double, 4, 4>::Multiply(m_projection, std::array<double, 4>{point[0], point[1], point[2], 1});
    // At or behind the eye the division would fail or mirror the point. The negated test refuses
    // NaN as well.
    if (!(place[3] > 0))
        return std::nullopt;
    return Pixel{m_viewport[0] + m_viewport[2] * (place[0] / place[3] + 1) / 2,
                 m_viewport[1] + m_viewport[3] * (place[1] / place[3] + 1) / 2};
}

bool DepthPick::IsCandidate(const vx3dGraphicObject& object, const misc::vxstring& name) const
{
    if (!m_request.name.empty() && name != m_request.name)
        return false;
    vx3dGraphicObject::Box box = object.GetBoundingBox();
    if (!box.IsInitialized())
        return false;
    box.Transform(object.GetTransformation());
    // A flat box gets some thickness too: sizes of 10, 20 and 0 give a margin of 0.9 in all three
    // directions.
    const float margin = (box.GetSizeX() + box.GetSizeY() + box.GetSizeZ()) * 0.03F;
    box.Inflate({margin, margin, margin});
    return MayBeInSquare(box);
}

bool DepthPick::MayBeInSquare(const vx3dGraphicObject::Box& box) const
{
    Pixel lowest{std::numeric_limits<double>::max(), std::numeric_limits<double>::max()};
    Pixel highest{std::numeric_limits<double>::lowest(), std::numeric_limits<double>::lowest()};
    for (const float x : {box.min.x, box.max.x})
        for (const float y : {box.min.y, box.max.y})
            for (const float z : {box.min.z, box.max.z})
            {
                const std::optional<Pixel> corner = Project({x, y, z});
                // Such a corner has no place in the window, so the box can't be ruled out. A
                // needless candidate costs only time, a missing one could lose the pick.
                if (!corner)
                    return true;
                lowest = {std::min(lowest.x, corner->x), std::min(lowest.y, corner->y)};
                highest = {std::max(highest.x, corner->x), std::max(highest.y, corner->y)};
            }
    return lowest.x <= m_square.x + m_square.width && highest.x >= m_square.x &&
           lowest.y <= m_square.y + m_square.height && highest.y >= m_square.y;
}

// Only a strictly smaller depth counts. If object 3 left 0.5 and object 7 is drawn behind it at
// 0.7, the square still reads 0.5 and 3 stays the best.
void DepthPick::Read(std::int32_t pickName)
{
    for (const float depth : ReadDepthPixels(m_square))
        if (depth < m_request.bestDepth)
        {
            m_request.bestDepth = depth;
            m_request.bestName = pickName;
        }
}
