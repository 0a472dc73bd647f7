#pragma once

#include <platform/export.h>

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstring>

namespace cadcam
{

template <class T>
struct vxTPoint3d;

/// A square matrix of float or double with 2 to 4 rows; a new one is the identity.
///
/// A matrix with 4 rows places things in space: its upper left part turns and scales, its last column moves, its last
/// row is (0, 0, 0, 1). Points are columns, so Multiply(parent, child) places the child in the parent. A matrix with 3
/// rows does the same in the plane, or turns and scales in space.
template <class T, std::size_t Rows, std::size_t Columns>
class ROVAN_API vxMatrix
{
    static_assert(Rows == Columns && Rows >= 2 && Rows <= 4);

public:
    constexpr vxMatrix() noexcept
    {
        for (std::size_t row = 0; row < Rows; ++row)
            (*this)(row, row) = 1;
    }

    /// Row by row.
    constexpr explicit vxMatrix(const std::array<T, Rows * Columns>& elements) noexcept : m_elements(elements) {}

    /// The same numbers as far as float holds them, or widened to double.
    template <class U>
    explicit vxMatrix(const vxMatrix<U, Rows, Columns>& other) noexcept
    {
        std::transform(other.GetData(),
                       other.GetData() + Rows * Columns,
                       m_elements.begin(),
                       [](U element) { return static_cast<T>(element); });
    }

    bool operator==(const vxMatrix&) const = default;

    /// Element 4 * row + column of a matrix with 4 rows.
    [[nodiscard]] constexpr T& operator[](std::size_t index) noexcept { return m_elements[index]; }
    [[nodiscard]] constexpr const T& operator[](std::size_t index) const noexcept { return m_elements[index]; }
    [[nodiscard]] constexpr T& operator()(std::size_t row, std::size_t column) noexcept
    {
        return m_elements[Columns * row + column];
    }
    [[nodiscard]] constexpr const T& operator()(std::size_t row, std::size_t column) const noexcept
    {
        return m_elements[Columns * row + column];
    }

    /// The elements, row by row, for those who take a plain array.
    [[nodiscard]] const T* GetData() const noexcept { return m_elements.data(); }

    [[nodiscard]] static vxMatrix Multiply(const vxMatrix& left, const vxMatrix& right) noexcept
    {
        vxMatrix product;
        for (std::size_t row = 0; row < Rows; ++row)
            for (std::size_t column = 0; column < Columns; ++column)
            {
                T sum = left(row, 0) * right(0, column);
                for (std::size_t step = 1; step < Columns; ++step)
                    sum += left(row, step) * right(step, column);
                product(row, column) = sum;
            }
        return product;
    }

    [[nodiscard]] static std::array<T, Rows> Multiply(const vxMatrix& matrix,
                                                      const std::array<T, Columns>& vector) noexcept
    {
        std::array<T, Rows> product{};
        for (std::size_t row = 0; row < Rows; ++row)
            for (std::size_t column = 0; column < Columns; ++column)
                product[row] += matrix(row, column) * vector[column];
        return product;
    }

    /// The product of two matrices whose last rows are taken as (0, 0, 0, 1).
    [[nodiscard]] static vxMatrix MultiplyAffine(const vxMatrix& left, const vxMatrix& right) noexcept
        requires(Rows == 4)
    {
        // Whole rows at a time. Compilers don't find that out by themselves wherever this is inlined.
        using Row __attribute__((vector_size(4 * sizeof(T)))) = T;
        Row rows[3]; // std::array would take it for a single number
        std::memcpy(rows, right.GetData(), sizeof rows);
        vxMatrix product;
        for (std::size_t row = 0; row < 3; ++row)
        {
            const Row translation = {T(-0.0), T(-0.0), T(-0.0), left(row, 3)}; // adding -0 changes nothing, not even 0
            const Row sum = left(row, 0) * rows[0] + left(row, 1) * rows[1] + left(row, 2) * rows[2] + translation;
            std::memcpy(&product(row, 0), &sum, sizeof sum);
        }
        constexpr Row last = {0, 0, 0, 1};
        std::memcpy(&product(3, 0), &last, sizeof last);
        return product;
    }

    void Transpose() noexcept;

    [[nodiscard]] T GetDeterminant() const noexcept;

    /// What is left without that row and that column.
    [[nodiscard]] vxMatrix<T, Rows - 1, Columns - 1> GetMinor(std::size_t row, std::size_t column) const noexcept
        requires(Rows > 2);

    /// Any matrix whose determinant isn't exactly 0 is inverted.
    /// @throws misc::vxMathException SingularMatrix for a singular one
    [[nodiscard]] vxMatrix GetInverse() const
        requires(Rows > 2);

    /// Whether no element is further than the tolerance from the identity's.
    [[nodiscard]] bool IsIdentity(T tolerance) const noexcept;

    [[nodiscard]] static vxMatrix CreateTranslation(const vxTPoint3d<T>& translation) noexcept
        requires(Rows == 4);
    [[nodiscard]] vxTPoint3d<T> GetTranslation() const noexcept
        requires(Rows == 4);
    void SetTranslation(const vxTPoint3d<T>& translation) noexcept
        requires(Rows == 4);

    /// The matrix without its translation, with (0, 0, 0, 1) as last row. Scaling stays.
    [[nodiscard]] vxMatrix GetRotation() const noexcept
        requires(Rows == 4);

    /// What turns the normals of surfaces when this one places these. Scaling changes their length.
    /// @throws misc::vxMathException SingularMatrix for a matrix that makes things flat
    [[nodiscard]] vxMatrix GetNormalMatrix() const
        requires(Rows == 4);

private:
    std::array<T, Rows * Columns> m_elements{};
};

extern template class vxMatrix<float, 2, 2>;
extern template class vxMatrix<double, 2, 2>;
extern template class vxMatrix<float, 3, 3>;
extern template class vxMatrix<double, 3, 3>;
extern template class vxMatrix<float, 4, 4>;
extern template class vxMatrix<double, 4, 4>;

} // namespace cadcam
