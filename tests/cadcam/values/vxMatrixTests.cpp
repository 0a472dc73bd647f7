/*
 * Checks the products, transforms, minors and inverses of matrices, mostly with one sample that
 * turns, stretches and moves. Points are columns to the right of the matrix, so in a product the
 * right factor works first. The affine shortcuts are compared with the full calculation.
 */
#include <cadcam/values/vxMatrix.h>
#include <cadcam/values/vxTPoint3d.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <array>

namespace
{

using cadcam::vxTPoint3d;
using Matrix = cadcam::vxMatrix<double, 4, 4>;

/// Turns by 90 degrees about z, doubles z and moves.
const Matrix Sample({0, -1, 0, 5, 1, 0, 0, 6, 0, 0, 2, 7, 0, 0, 0, 1});

// As a direction the point is turned and stretched but not moved.
vxTPoint3d<double> Transformed(vxTPoint3d<double> point, const Matrix& matrix, bool isDirection = false)
{
    point.Transform(matrix, isDirection);
    return point;
}

TEST(vxMatrix, PutsTheChildIntoTheParent)
{
    const Matrix shift = Matrix::CreateTranslation({10, 0, 0});
    const vxTPoint3d<double> point{1, 2, 3};

    // Sample takes (1, 2, 3) to (-2 + 5, 1 + 6, 6 + 7) = (3, 7, 13), and the shift then adds 10 to
    // x.
    const vxTPoint3d<double> expected{13, 7, 13}; // the matrix on the left works last
    EXPECT_EQ(Transformed(point, Matrix::Multiply(shift, Sample)), expected);
    EXPECT_EQ(Matrix::MultiplyAffine(shift, Sample), Matrix::Multiply(shift, Sample));
    EXPECT_EQ(Matrix::MultiplyAffine(Sample, shift), Matrix::Multiply(Sample, shift));

    Matrix otherLastRow = Sample;
    otherLastRow(3, 0) = otherLastRow(3, 3) = 5;
    // The affine product takes the last row as 0, 0, 0, 1 whatever it holds, so the result is that
    // of the unchanged sample.
    EXPECT_EQ(Matrix::MultiplyAffine(otherLastRow, otherLastRow), Matrix::Multiply(Sample, Sample));
}

TEST(vxMatrix, MovesPlacesButNotDirections)
{
    const vxTPoint3d<double> turned{-2, 1, 6};
    EXPECT_EQ(Transformed({1, 2, 3}, Sample, true), turned);
    EXPECT_EQ(Transformed({1, 2, 3}, Sample), turned + Sample.GetTranslation());
    EXPECT_EQ(Transformed({1, 2, 3}, Sample.GetRotation()), turned);

    Matrix halving;
    // The transformed point is divided by its fourth coordinate, here 2.
    halving(3, 3) = 2;
    const vxTPoint3d<double> half{0.5, 1, 1.5};
    EXPECT_EQ(Transformed({1, 2, 3}, halving), half);
}

TEST(vxMatrix, OfThreeRowsTurnsPointsInSpace)
{
    vxTPoint3d<double> point{1, 2, 3};
    // Leaving out the last row and column keeps the turning part, and the translation is passed
    // separately.
    point.Transform(Sample.GetMinor(3, 3), Sample.GetTranslation());
    EXPECT_EQ(point, Transformed({1, 2, 3}, Sample));
}

TEST(vxMatrix, MultipliesVectors)
{
    // The fourth coordinate of 1 lets the translation take effect.
    const std::array<double, 4> expected{3, 7, 13, 1};
    EXPECT_EQ(Matrix::Multiply(Sample, {1, 2, 3, 1}), expected);
}

TEST(vxMatrix, IsInvertedUnlessSingular)
{
    // The last row is not 0, 0, 0, 1, so an inverse meant for affine matrices only would fail.
    const Matrix general({2, 1, 0, 3, 0, 1, 4, -1, 1, 0, 3, 2, 1, 0, 0, 5});
    EXPECT_TRUE(Matrix::Multiply(general, general.GetInverse()).IsIdentity(1e-15));
    // The sample's determinant is 2, so the inverse has no rounding and the tolerance can be 0.
    EXPECT_TRUE(Matrix::Multiply(Sample.GetInverse(), Sample).IsIdentity(0));

    const cadcam::vxMatrix<float, 3, 3> plane({0, -2, 5, 2, 0, 6, 0, 0, 1});
    EXPECT_TRUE((cadcam::vxMatrix<float, 3, 3>::Multiply(plane, plane.GetInverse()).IsIdentity(0)));

    Matrix flat;
    // A default matrix is the identity; without its z it flattens space, and the determinant is 0.
    flat(2, 2) = 0;
    EXPECT_THAT([&] { (void)flat.GetInverse(); },
                tests::Raises(misc::codes::SingularMatrix,
                              u"Determinant is zero, cannot find matrix inverse: Can compute inverse only for "
                              u"nonsingular matrices (det != 0)"));
}

} // namespace
