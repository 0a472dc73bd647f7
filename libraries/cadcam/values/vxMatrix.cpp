/*
 * Computes what the header only declares for the small square matrices: transposing, determinants,
 * minors, inverses and the parts of a placement. GetInverse takes each of its elements from
 * GetMinor and GetDeterminant, and GetNormalMatrix chains GetRotation, GetInverse and Transpose.
 * Elements lie row by row, so the translation of a matrix with 4 rows sits at 4 * row + 3, which
 * is 3, 7 and 11. Only GetInverse, and through it GetNormalMatrix, throws.
 */
#include <cadcam/values/vxMatrix.h>

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxMathException.h>

#include <cmath>
#include <utility>

namespace cadcam
{

template <class T, std::size_t Rows, std::size_t Columns>
void vxMatrix<T, Rows, Columns>::Transpose() noexcept
{
    // Visits only the elements right of the diagonal, because a loop over all of them would swap
    // each pair twice and change nothing.
    for (std::size_t row = 0; row < Rows; ++row)
        for (std::size_t column = row + 1; column < Columns; ++column)
            std::swap((*this)(row, column), (*this)(column, row));
}

template <class T, std::size_t Rows, std::size_t Columns>
T vxMatrix<T, Rows, Columns>::GetDeterminant() const noexcept
{
    // Four rows are expanded along the first row with alternating signs, which leads to four
    // determinants of 3 by 3 minors and so to the written-out formula above.
    const vxMatrix& m = *this;
    if constexpr (Rows == 2)
        return m(0, 0) * m(1, 1) - m(0, 1) * m(1, 0);
    else if constexpr (Rows == 3)
        return m(0, 0) * m(1, 1) * m(2, 2) + m(0, 1) * m(1, 2) * m(2, 0) + m(0, 2) * m(1, 0) * m(2, 1) -
               m(0, 2) * m(1, 1) * m(2, 0) - m(0, 0) * m(1, 2) * m(2, 1) - m(0, 1) * m(1, 0) * m(2, 2);
    else
        return m(0, 0) * GetMinor(0, 0).GetDeterminant() - m(0, 1) * GetMinor(0, 1).GetDeterminant() +
               m(0, 2) * GetMinor(0, 2).GetDeterminant() - m(0, 3) * GetMinor(0, 3).GetDeterminant();
}

template <class T, std::size_t Rows, std::size_t Columns>
vxMatrix<T, Rows - 1, Columns - 1> vxMatrix<T, Rows, Columns>::GetMinor(std::size_t row,
                                                                        std::size_t column) const noexcept
    requires(Rows > 2)
{
    vxMatrix<T, Rows - 1, Columns - 1> minor;
    // Indexes from the omitted row or column onwards skip one ahead: without row 1 of three, i = 0
    // and 1 read rows 0 and 2.
    for (std::size_t i = 0; i < Rows - 1; ++i)
        for (std::size_t j = 0; j < Columns - 1; ++j)
            minor(i, j) = (*this)(i < row ? i : i + 1, j < column ? j : j + 1);
    return minor;
}

template <class T, std::size_t Rows, std::size_t Columns>
vxMatrix<T, Rows, Columns> vxMatrix<T, Rows, Columns>::GetInverse() const
    requires(Rows > 2)
{
    const T determinant = GetDeterminant();
    if (determinant == 0)
        throw misc::vxMathException(u"Can compute inverse only for nonsingular matrices (det != 0)",
                                    misc::vxMathException::SingularMatrix);

    vxMatrix inverse;
    for (std::size_t row = 0; row < Rows; ++row)
        for (std::size_t column = 0; column < Columns; ++column)
        {
            // Signs alternate like a chessboard, and the result goes to the mirrored place: row 0,
            // column 1 gets the sign -1 and is written to (1, 0).
            const T sign = (row + column) % 2 == 0 ? T(1) : T(-1);
            inverse(column, row) = sign * GetMinor(row, column).GetDeterminant() / determinant;
        }
    return inverse;
}

template <class T, std::size_t Rows, std::size_t Columns>
bool vxMatrix<T, Rows, Columns>::IsIdentity(T tolerance) const noexcept
{
    for (std::size_t row = 0; row < Rows; ++row)
        for (std::size_t column = 0; column < Columns; ++column)
        {
            const T difference = std::abs((*this)(row, column) - (row == column ? T(1) : T(0)));
            if (!(difference <= tolerance)) // also when it is not a number
                return false;
        }
    return true;
}

template <class T, std::size_t Rows, std::size_t Columns>
vxMatrix<T, Rows, Columns> vxMatrix<T, Rows, Columns>::CreateTranslation(const vxTPoint3d<T>& translation) noexcept
    requires(Rows == 4)
{
    // Whole rows at a time: who reads them so has to wait when they were written in pieces.
    using Row __attribute__((vector_size(4 * sizeof(T)))) = T;
    const Row rows[] = {{1, 0, 0, translation.x}, {0, 1, 0, translation.y}, {0, 0, 1, translation.z}, {0, 0, 0, 1}};
    vxMatrix matrix;
    // Replaces all 16 elements of the identity, relying on m_elements having the same row by row
    // layout.
    std::memcpy(matrix.m_elements.data(), rows, sizeof rows);
    return matrix;
}

template <class T, std::size_t Rows, std::size_t Columns>
vxTPoint3d<T> vxMatrix<T, Rows, Columns>::GetTranslation() const noexcept
    requires(Rows == 4)
{
    return {m_elements[3], m_elements[7], m_elements[11]};
}

template <class T, std::size_t Rows, std::size_t Columns>
void vxMatrix<T, Rows, Columns>::SetTranslation(const vxTPoint3d<T>& translation) noexcept
    requires(Rows == 4)
{
    m_elements[3] = translation.x;
    m_elements[7] = translation.y;
    m_elements[11] = translation.z;
}

template <class T, std::size_t Rows, std::size_t Columns>
vxMatrix<T, Rows, Columns> vxMatrix<T, Rows, Columns>::GetRotation() const noexcept
    requires(Rows == 4)
{
    vxMatrix rotation = *this;
    rotation.SetTranslation({});
    // The last row is reset as well, so even a matrix with perspective in it comes out with (0, 0,
    // 0, 1) there.
    for (std::size_t column = 0; column < 3; ++column)
        rotation(3, column) = 0;
    rotation(3, 3) = 1;
    return rotation;
}

template <class T, std::size_t Rows, std::size_t Columns>
vxMatrix<T, Rows, Columns> vxMatrix<T, Rows, Columns>::GetNormalMatrix() const
    requires(Rows == 4)
{
    // The transposed inverse keeps normals perpendicular under uneven scaling: doubling x halves
    // the x of a normal, so (1, 1, 0) becomes (0.5, 1, 0). The translation has to go first, or
    // transposing would carry it into the last row.
    vxMatrix normals = GetRotation().GetInverse();
    normals.Transpose();
    return normals;
}

// The header declares these six as extern, so callers link to the members generated here.
template class vxMatrix<float, 2, 2>;
template class vxMatrix<double, 2, 2>;
template class vxMatrix<float, 3, 3>;
template class vxMatrix<double, 3, 3>;
template class vxMatrix<float, 4, 4>;
template class vxMatrix<double, 4, 4>;

} // namespace cadcam
