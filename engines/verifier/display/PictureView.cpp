/*
 * Reads OpenGL's matrices once and turns them into half spaces and an eye in the coordinates of
 * the stock, from which all questions are answered without OpenGL. A context must be current
 * during construction only, and a later change of the matrices or viewport needs a new view.
 * Normals are not brought to length 1, so whoever compares a height with a distance has to scale
 * by their length.
 */
#include <engines/verifier/display/PictureView.h>

#include <cadcam/values/vxMatrix.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <limits>

namespace verifier
{

PictureView::PictureView()
{
    using Matrix = cadcam::vxMatrix<double, 4, 4>;
    std::array<double, 16> modelView{};
    std::array<double, 16> projection{};
    std::array<GLint, 4> viewport{};
    // The transposed queries give the matrices row by row. Each row of the product is then a
    // linear function of the place that yields one clip coordinate.
    glGetDoublev(GL_TRANSPOSE_MODELVIEW_MATRIX, modelView.data());
    glGetDoublev(GL_TRANSPOSE_PROJECTION_MATRIX, projection.data());
    glGetIntegerv(GL_VIEWPORT, viewport.data());
    const Matrix toScreen = Matrix::Multiply(Matrix(projection), Matrix(modelView));
    m_isMirrored = toScreen.GetDeterminant() > 0; // OpenGL's own projections mirror the depth

    const auto getRow = [&](std::size_t row)
    { return Side{{toScreen(row, 0), toScreen(row, 1), toScreen(row, 2)}, toScreen(row, 3)}; };
    m_depth = getRow(3);
    // A place is in the picture where -w <= x <= w, thus where w + x and w - x aren't below 0; the
    // same goes for y and z.
    for (std::size_t i = 0; i < m_sides.size(); ++i)
    {
        const double sign = i % 2 == 0 ? 1 : -1;
        const Side row = getRow(i / 2);
        m_sides[i] = {m_depth.normal + sign * row.normal, m_depth.offset + sign * row.offset};
    }

    // The eye is what has neither a place across the screen nor a depth.
    const Side x = getRow(0);
    const Side y = getRow(1);
    const Side& w = m_depth;
    // Solves x = y = w = 0 by Cramer's rule, but without dividing by the determinant, which
    // becomes the offset. In a parallel projection that is 0, and the normal is left as a
    // direction.
    const Vector across = Cross(x.normal, y.normal);
    m_eye.offset = Dot(across, w.normal);
    m_eye.normal =
        -1.0 * (w.offset * across + x.offset * Cross(y.normal, w.normal) + y.offset * Cross(w.normal, x.normal));
    // The solution is only known up to its sign, on which the result of Divide depends. The offset
    // is made positive, or the direction is made to point to lesser depth, towards the viewer.
    const bool isTurned = m_eye.offset != 0 ? m_eye.offset < 0 : Dot(getRow(2).normal, m_eye.normal) > 0;
    if (isTurned)
        m_eye = {-1.0 * m_eye.normal, -m_eye.offset};

    // The picture is 2 wide in divided coordinates, hence the half: a row of length 1 and 800
    // pixels give 400.
    m_scale = std::max(GetLength(getRow(0).normal) * viewport[2], GetLength(getRow(1).normal) * viewport[3]) / 2;
    const Side z = getRow(2);
    // Per unit, z / w changes by this length over w squared. A pixel covers w / m_scale units, and
    // clip coordinates multiply by w again, so w cancels out.
    m_depthOfPixel = GetLength(w.offset * z.normal - z.offset * w.normal) / m_scale; // the same everywhere
}

/// Seen from the eye, that face lies before the other one whose side is entered later.
PictureView::Side PictureView::Divide(const Side& first, const Side& second) const noexcept
{
    const auto getHeight = [&](const Side& side)
    { return Dot(side.normal, m_eye.normal) + side.offset * m_eye.offset; };
    // With these factors the sum is 0 at the eye, and also wherever both sides are 0. So the plane
    // contains the eye and the edge.
    const double a = getHeight(second);
    const double b = getHeight(first);
    return {a * first.normal - b * second.normal, a * first.offset - b * second.offset};
}

// May say yes for a ball outside near a corner of the picture, but not no for one that reaches
// into it.
bool PictureView::MayShow(const Vector& centre, double radius) const noexcept
{
    return std::ranges::all_of(
        m_sides, [&](const Side& side) { return side.GetHeight(centre) >= -radius * GetLength(side.normal); });
}

double PictureView::GetPixelsPerUnit(const Vector& centre, double radius) const noexcept
{
    // The least depth in the ball, where things look largest. If the ball reaches the eye's plane,
    // there is no bound.
    const double depth = m_depth.GetHeight(centre) - radius * GetLength(m_depth.normal);
    return depth > 0 ? m_scale / depth : std::numeric_limits<double>::max();
}

}
