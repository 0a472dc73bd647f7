/*
 * Derives screen directions, matrices and turned views from a camera's eye, centre and up
 * direction. ScreenAxes and GetViewMatrix build the same three axes, but the first throws for a
 * view without a usable up direction, while the second works in double precision and lets such
 * axes collapse to zero. TurnView sends all three parts of a view through RotateVectorAboutAxis.
 * GetProjectionState joins the view matrix with the placement of what is drawn. No state is kept
 * between calls.
 */
#include <mmedia/arena/cameramoves.h>

#include <cadcam/values/matrices.h>
#include <cadcam/values/vectors.h>

namespace mmedia
{

namespace
{

using Point = vxOpenGLCamera::Point;
using ExactPoint = cadcam::vxTPoint3d<double>;

ExactPoint NormalizedOrZero(const ExactPoint& direction)
{
    // GetNormalized can't take a null vector, so that one goes back as it came.
    return direction == ExactPoint() ? direction : cadcam::GetNormalized(direction);
}

template <class T, class Matrix>
std::array<T, 16> ToColumns(const Matrix& matrix)
{
    std::array<T, 16> columns{};
    // OpenGL expects one column after another: element (0, 3), the x of the translation, lands at
    // index 12.
    for (std::size_t row = 0; row < 4; ++row)
        for (std::size_t column = 0; column < 4; ++column)
            columns[4 * column + row] = matrix(row, column);
    return columns;
}

} // namespace

ScreenAxes::ScreenAxes(const vxOpenGLCamera::LookAt& view)
    : right(
          cadcam::GetNormalized(Cross(cadcam::GetNormalized(view.up), cadcam::GetNormalized(view.eye - view.center)))),
      toViewer(cadcam::GetNormalized(view.eye - view.center))
{
    // Set here because members are initialized in the order of their declaration, and up comes
    // before toViewer. Being a cross product, it is at right angles to both others even where the
    // view's own up direction leans.
    up = Cross(toViewer, right);
}

vxOpenGLCamera::Matrix ScreenAxes::GetRotation() const noexcept
{
    // clang-format off
    return vxOpenGLCamera::Matrix({right.x,    right.y,    right.z,    0,
                                   up.x,       up.y,       up.z,       0,
                                   toViewer.x, toViewer.y, toViewer.z, 0,
                                   0,          0,          0,          1});
    // clang-format on
}

Point RotateVectorAboutAxis(const Point& vector, const Point& axis, float angle)
{
    Point rotated = vector;
    rotated.Transform(cadcam::RotationMatrixAroundAxis(cadcam::GetNormalized(axis), misc::FastSinCos(-angle)), true);
    return rotated;
}

vxOpenGLCamera::LookAt TurnView(const vxOpenGLCamera::LookAt& view, const Point& center, const Point& axis, float angle)
{
    // The axis isn't looked at for an angle of 0, so a null axis throws only when there is
    // something to turn.
    if (angle == 0)
        return view; // not even rounded
    return {center + RotateVectorAboutAxis(view.eye - center, axis, angle),
            center + RotateVectorAboutAxis(view.center - center, axis, angle),
            RotateVectorAboutAxis(view.up, axis, angle)};
}

cadcam::vxMatrix<double, 4, 4> GetViewMatrix(const vxOpenGLCamera::LookAt& view)
{
    // Converted before anything is subtracted, so that an eye far from the origin doesn't cost the
    // differences their digits. For an eye at (0, 0, 5) that looks at the origin with y up, the
    // last column is (0, 0, -5): the origin lies 5 in front of the viewer.
    const ExactPoint eye(view.eye);
    const ExactPoint toViewer = NormalizedOrZero(eye - ExactPoint(view.center));
    const ExactPoint right = NormalizedOrZero(Cross(ExactPoint(view.up), toViewer));
    const ExactPoint up = Cross(toViewer, right);
    // clang-format off
    return cadcam::vxMatrix<double, 4, 4>({right.x,    right.y,    right.z,    -Dot(right, eye),
                                           up.x,       up.y,       up.z,       -Dot(up, eye),
                                           toViewer.x, toViewer.y, toViewer.z, -Dot(toViewer, eye),
                                           0,          0,          0,          1});
    // clang-format on
}

ProjectionState GetProjectionState(const vxOpenGLCamera& camera, const ViewportRectangle& viewport,
                                   const vxOpenGLScene::Matrix& placement)
{
    using Exact = cadcam::vxMatrix<double, 4, 4>;
    // The placement stands on the right, so it acts on a point first and the view afterwards.
    return {ToColumns<double>(Exact::Multiply(GetViewMatrix(camera.GetLookAt()), Exact(placement))),
            ToColumns<double>(camera.GetProjectionMatrix()),
            {viewport.x, viewport.y, viewport.width, viewport.height}};
}

float GetPixelSize(const vxOpenGLCamera& camera, const ViewportRectangle& viewport)
{
    const vxOpenGLCamera::Matrix& projection = camera.GetProjectionMatrix();
    const bool hasPerspective = projection(3, 3) == 0;
    // Solves the perspective matrix for its near plane. With near 2 and far 6 the elements are -6
    // and -2, and -6 / (-2 - 1) = 2. An orthographic view has the same scale at every depth, so 1
    // does there: 100 units across 500 pixels give 2 / (0.02 * 500) = 0.2.
    const float nearDistance = hasPerspective ? projection(2, 3) / (projection(2, 2) - 1) : 1;
    return 2 * nearDistance / (projection(0, 0) * static_cast<float>(std::max(viewport.width, 1)));
}

} // namespace mmedia
