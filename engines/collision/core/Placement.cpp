/*
 * Splits a matrix into a rigid pose and the stretch that comes before it. The common scale in the
 * last element is divided out first, then an iteration leads the 3×3 part to its nearest rotation,
 * and the stretch is what remains when that rotation is taken back. A mirror stays in the stretch,
 * so the pose keeps a rotation with a positive determinant.
 */
#include <engines/collision/core/Placement.h>

#include <algorithm>
#include <cmath>

namespace collision
{
namespace
{

using Matrix = Placement::Stretch;

constexpr double Rounding = 1e-5; ///< of matrices that were multiplied in float

double GetGreatestDifference(const Matrix& a, const Matrix& b) noexcept
{
    double greatest = 0;
    for (std::size_t i = 0; i < 9; ++i)
        greatest = std::max(greatest, std::abs(a[i] - b[i]));
    return greatest;
}

/// The transposed inverse, times the determinant.
Matrix GetCofactors(const Matrix& m) noexcept
{
    return Matrix({m[4] * m[8] - m[5] * m[7],
                   m[5] * m[6] - m[3] * m[8],
                   m[3] * m[7] - m[4] * m[6],
                   m[2] * m[7] - m[1] * m[8],
                   m[0] * m[8] - m[2] * m[6],
                   m[1] * m[6] - m[0] * m[7],
                   m[1] * m[5] - m[2] * m[4],
                   m[2] * m[3] - m[0] * m[5],
                   m[0] * m[4] - m[1] * m[3]});
}

/// The nearest rotation: the mean of a matrix and its transposed inverse is nearer to it, until they are the same.
std::optional<Matrix> FindRotation(const Matrix& matrix) noexcept
{
    Matrix rotation = matrix;
    for (int step = 0; step < 100; ++step)
    {
        const Matrix cofactors = GetCofactors(rotation);
        const double determinant = rotation[0] * cofactors[0] + rotation[1] * cofactors[1] + rotation[2] * cofactors[2];
        // A flat matrix gives 0 and a broken one no finite number; neither may be divided by.
        if (!std::isnormal(determinant))
            return std::nullopt;
        Matrix next;
        // A uniform scale of 2 has the inverse 0.5, so the diagonal goes 2, 1.25, 1.025 and on
        // towards 1.
        for (std::size_t i = 0; i < 9; ++i)
            next[i] = 0.5 * (rotation[i] + cofactors[i] / determinant);
        const double change = GetGreatestDifference(next, rotation);
        rotation = next;
        if (!std::isfinite(change))
            return std::nullopt;
        if (change < 1e-15)
            break;
    }
    // Negating all nine elements turns the sign of a 3×3 determinant: diag(-1, 1, 1) gives the
    // rotation diag(1, -1, -1), and later a stretch with -1 along its whole diagonal.
    if (rotation.GetDeterminant() < 0) // the mirror belongs to the stretch
        for (std::size_t i = 0; i < 9; ++i)
            rotation[i] = -rotation[i];
    return rotation;
}

} // namespace

std::optional<Placement> Placement::Find(const cadcam::vxMatrix<float, 4, 4>& matrix, const Stretch& known)
{
    const double scale = matrix[15];
    if (!std::isnormal(scale))
        return std::nullopt;
    Matrix linear;
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 3; ++column)
            linear(row, column) = matrix(row, column) / scale;
    Placement placement;
    placement.pose.position = {matrix[3] / scale, matrix[7] / scale, matrix[11] / scale};
    const std::optional<Matrix> rotation = FindRotation(linear);
    // Put this way round, the comparison also refuses a position that is no number.
    if (!rotation || !(GetLength(placement.pose.position) <= GreatestCoordinate))
        return std::nullopt;
    placement.pose.rotation = *rotation;

    Matrix back = *rotation;
    back.Transpose();
    const Matrix stretch = Matrix::Multiply(back, linear);
    // A stretch within rounding of the known one is replaced by it exactly, so noise doesn't pass
    // for a new shape.
    if (GetGreatestDifference(stretch, Matrix()) > Rounding)
        placement.stretch = GetGreatestDifference(stretch, known) > Rounding ? stretch : known;
    return placement;
}

} // namespace collision
