#include <mmedia/drawing/DepthPick.h>

#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <array>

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

DepthPick::DepthPick(Request& request, std::int32_t windowHeight)
    : m_request(request),
      m_point{static_cast<double>(request.x), static_cast<double>(windowHeight - request.y)},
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
    const float margin = (box.GetSizeX() + box.GetSizeY() + box.GetSizeZ()) * 0.03F;
    box.Inflate({margin, margin, margin});
    return IsOverBox(box);
}

/// Whether one of the six sides covers the point.
bool DepthPick::IsOverBox(const vx3dGraphicObject::Box& box) const
{
    std::array<Pixel, 8> corners;
    for (unsigned corner = 0; corner < corners.size(); ++corner)
    {
        const std::optional<Pixel> pixel = Project({(corner & 1) != 0 ? box.max.x : box.min.x,
                                                    (corner & 2) != 0 ? box.max.y : box.min.y,
                                                    (corner & 4) != 0 ? box.max.z : box.min.z});
        if (!pixel)
            return true;
        corners[corner] = *pixel;
    }

    const auto isCovered = [&](std::array<unsigned, 4> side)
    {
        bool isLeft = false;
        bool isRight = false;
        for (unsigned corner = 0; corner < side.size(); ++corner)
        {
            const Pixel& from = corners[side[corner]];
            const Pixel& to = corners[side[(corner + 1) % side.size()]];
            const double turn = (to.x - from.x) * (m_point.y - from.y) - (to.y - from.y) * (m_point.x - from.x);
            isLeft |= turn > 0;
            isRight |= turn < 0;
        }
        return !(isLeft && isRight);
    };
    constexpr std::array<std::array<unsigned, 4>, 6> sides = {
        {{0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 3, 7, 5}}};
    return std::ranges::any_of(sides, isCovered);
}

void DepthPick::Read(std::int32_t pickName)
{
    for (const float depth : ReadDepthPixels(m_square))
        if (depth < m_request.bestDepth)
        {
            m_request.bestDepth = depth;
            m_request.bestName = pickName;
        }
}
