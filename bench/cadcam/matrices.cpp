/*
 * Times the placing of 32 parts, with the library's affine product and with a hand-written one, in
 * float and in double. MakeMachine puts each parent before its children, so Pose can go through
 * the vector once in index order and find the parent's placement already computed in the same
 * pass. Part 0 is the root, and its placement stays as constructed.
 */
#include <cadcam/values/vxMatrix.h>

#include <benchmark/benchmark.h>

#include <cstddef>
#include <random>
#include <vector>

/// Posing a machine: each of its parts is placed in its parent, from the top down. Beside the loop that one would write
/// by hand for plain arrays.

namespace
{

constexpr std::size_t PartCount = 32;

template <class T>
using Matrix = cadcam::vxMatrix<T, 4, 4>;

template <class T>
struct Part
{
    std::size_t parent = 0;
    Matrix<T> own, placement;
};

template <class T>
std::vector<Part<T>> MakeMachine()
{
    std::mt19937 random;
    std::uniform_real_distribution<T> element(T(-0.5), T(0.5));
    std::vector<Part<T>> parts(PartCount);
    for (std::size_t index = 1; index < PartCount; ++index)
    {
        // The term index % 3 / 2 is 1 when the remainder is 2 and otherwise 0. Parts 1 and 2 hang
        // on part 0, part 3 on 2, parts 4 and 5 on 3. The parent's index must stay below the
        // part's own, as Pose relies on it.
        parts[index].parent = index - 1 - index % 3 / 2;
        for (std::size_t row = 0; row < 3; ++row)
            for (std::size_t column = 0; column < 4; ++column)
                parts[index].own(row, column) = element(random);
    }
    return parts;
}

template <class T>
Matrix<T> MultiplyByHand(const Matrix<T>& left, const Matrix<T>& right)
{
    const T* a = left.GetData();
    const T* b = right.GetData();
    Matrix<T> product;
    // Here row is the offset of a row's first element: 0, 4, 8. The bottom row is left out, as
    // both factors are taken to end in 0 0 0 1.
    for (std::size_t row = 0; row < 12; row += 4)
    {
        for (std::size_t column = 0; column < 4; ++column)
            product[row + column] = a[row] * b[column] + a[row + 1] * b[4 + column] + a[row + 2] * b[8 + column];
        // Stands for a[row + 3] times the 1 in the right factor's last row, which the sum above
        // omits.
        product[row + 3] += a[row + 3];
    }
    return product;
}

template <class T, Matrix<T> (*multiply)(const Matrix<T>&, const Matrix<T>&)>
void Pose(benchmark::State& state)
{
    std::vector<Part<T>> parts = MakeMachine<T>();
    for (auto _ : state)
    {
        // Makes the compiler assume that the parts may have changed, so it can't compute the
        // products once and reuse them for all passes.
        benchmark::ClobberMemory();
        for (std::size_t index = 1; index < PartCount; ++index)
            parts[index].placement = multiply(parts[parts[index].parent].placement, parts[index].own);
        benchmark::DoNotOptimize(parts.data());
    }
    state.SetItemsProcessed(state.iterations() * (PartCount - 1));
}

// Gives the static member the exact signature that Pose takes as a template argument.
template <class T>
Matrix<T> MultiplyAffine(const Matrix<T>& left, const Matrix<T>& right)
{
    return Matrix<T>::MultiplyAffine(left, right);
}

BENCHMARK(Pose<float, MultiplyAffine<float>>);
BENCHMARK(Pose<float, MultiplyByHand<float>>);
BENCHMARK(Pose<double, MultiplyAffine<double>>);
BENCHMARK(Pose<double, MultiplyByHand<double>>);

} // namespace
