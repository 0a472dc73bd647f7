/*
 * Checks the functions that build rotations and mirrors and those that tell what kind of motion a
 * matrix is. Most tests send points through a matrix with Transformed and compare where they land,
 * exactly where the result can be exact and within a tolerance elsewhere. Elements are stored row
 * by row, with the translation in the last column.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/values/matrices.h>
#include <cadcam/values/vectors.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using cadcam::vxTPoint2d;
using cadcam::vxTPoint3d;

template <class T>
using Matrix = cadcam::vxMatrix<T, 4, 4>;

template <class T>
vxTPoint3d<T> Transformed(vxTPoint3d<T> point, const Matrix<T>& matrix)
{
    point.Transform(matrix);
    return point;
}

TEST(matrices, TurnAboutAnAxis)
{
    const vxTPoint3d<float> turned{0, 1, 5};
    // The comparison is exact, so the cosine of 90 degrees has to come out as 0 and not as a
    // rounding error.
    EXPECT_EQ(Transformed({1, 0, 5}, cadcam::RotationMatrixAroundAxis<float>({0, 0, 1}, 90)), turned);

    // A third of a turn about the diagonal swaps the axes in a cycle: x goes to y, y to z and z to
    // x.
    const vxTPoint3d<double> diagonal = cadcam::GetNormalized(vxTPoint3d<double>{1, 1, 1});
    const vxTPoint3d<double> y = Transformed({1, 0, 0}, cadcam::RotationMatrixAroundAxis(diagonal, 120));
    EXPECT_NEAR(GetLength(y - vxTPoint3d<double>{0, 1, 0}), 0, 1e-15);
}

TEST(matrices, TurnOneDirectionOntoAnother)
{
    // Each direction is paired with each, itself included. The list holds exact opposites and near
    // opposites, such as x and (-1, 1e-9, 1e-9), for which the cross product is zero or almost
    // zero and gives no good axis.
    const vxTPoint3d<double> directions[] = {{1, 0, 0},
                                             {0, -3, 0},
                                             {0, 0, 1},
                                             {1, 2, 3},
                                             {-1, -2, -3},
                                             {-2, 1, 0},
                                             {0, 1, -1},
                                             {1, 1e-6, 0},
                                             {-1, 1e-6, 0},
                                             {-1, 1e-9, 1e-9}};
    for (const vxTPoint3d<double>& from : directions)
        for (const vxTPoint3d<double>& to : directions)
        {
            SCOPED_TRACE(::testing::Message()
                         << from.x << "," << from.y << "," << from.z << " onto " << to.x << "," << to.y << "," << to.z);
            const Matrix<double> matrix = cadcam::RotationMatrixBetweenVectors(from, to);
            const vxTPoint3d<double> turned = Transformed(cadcam::GetNormalized(from), matrix);
            EXPECT_NEAR(GetLength(turned - cadcam::GetNormalized(to)), 0, 1e-8);
            // Landing on the target is not enough; a matrix that also scaled or mirrored would
            // fail here.
            EXPECT_TRUE(cadcam::IsRigidMotion(matrix));

            const Matrix<double> back = cadcam::RotationMatrixBetweenVectors(to, from);
            // For opposite directions many axes would do, so both calls have to settle on matching
            // ones for the product to be the identity.
            EXPECT_TRUE(Matrix<double>::Multiply(matrix, back).IsIdentity(1e-8));
        }
}

TEST(matrices, TurnDirectionsExactlyWhereTheyCan)
{
    const Matrix<float> quarter({0, -1, 0, 7, 1, 0, 0, 8, 0, 0, 1, 9, 0, 0, 0, 1});
    // The third argument ends up as the translation column, and the lengths 2 and 3 have no
    // influence.
    EXPECT_EQ(cadcam::RotationMatrixBetweenVectors<float>({2, 0, 0}, {0, 3, 0}, {7, 8, 9}), quarter);
    // Parallel vectors give the default matrix, the identity, without rounding.
    EXPECT_EQ(cadcam::RotationMatrixBetweenVectors<float>({1, 2, 3}, {2, 4, 6}), Matrix<float>());
    EXPECT_THAT([] { (void)cadcam::RotationMatrixBetweenVectors<float>({}, {1, 0, 0}); },
                tests::Raises(cadcam::codes::NullVector));
}

TEST(matrices, TurnThePlaneAboutAPoint)
{
    // The last column is the point minus its turned self: (1, 2) - (-2, 1) = (3, 1).
    const cadcam::vxMatrix<double, 3, 3> expected({0, -1, 3, 1, 0, 1, 0, 0, 1}); // keeps (1, 2), takes (2, 2) to (1, 3)
    EXPECT_EQ(cadcam::RotationMatrixAroundPoint({1, 2}, 90), expected);
}

TEST(matrices, MirrorAtAPlane)
{
    // The plane is z = 1, so a point 2 above it at z = 3 goes to 2 below it at z = -1.
    const vxTPoint3d<float> mirrored{1, 2, -1};
    EXPECT_EQ(Transformed({1, 2, 3}, cadcam::CreateMirrorMatrix({0, 0, 1}, {5, 5, 1})), mirrored);
}

TEST(matrices, TellWhatTheyDo)
{
    constexpr double Nan = std::numeric_limits<double>::quiet_NaN();
    // A turn about y has 1 as element 5, the middle of the diagonal. Writing -1 there mirrors y
    // and keeps the lengths, while 1.001 stretches it.
    const Matrix<double> turn = cadcam::RotationMatrixAroundAxis<double>({0, 1, 0}, 33);
    // Elements 12 to 14 must be zero for both checks, but the last one, 15, is left out of
    // account. A mirror is orthonormal without being a rigid motion.
    const struct
    {
        const char* name;
        std::size_t element;
        double value;
        bool isOrthonormal, isRigidMotion;
    } cases[] = {
        {"moved", 3, 1000, true, true},
        {"last element", 15, 5, true, true},
        {"scaled", 5, 1.001, false, false},
        {"mirrored", 5, -1, true, false},
        {"perspective", 12, 1e-5, false, false},
        {"not a number", 5, Nan, false, false},
        {"perspective not a number", 14, Nan, false, false},
    };
    for (const auto& [name, element, value, isOrthonormal, isRigidMotion] : cases)
    {
        SCOPED_TRACE(name);
        Matrix<double> matrix = turn;
        matrix[element] = value;
        EXPECT_EQ(cadcam::IsOrthonormal(matrix), isOrthonormal);
        EXPECT_EQ(cadcam::IsRigidMotion(matrix), isRigidMotion);
        // Narrowed to float, the sine and cosine carry larger rounding errors, which must not
        // change the answer.
        EXPECT_EQ(cadcam::IsOrthonormal(Matrix<float>(matrix)), isOrthonormal);
        EXPECT_EQ(cadcam::IsRigidMotion(Matrix<float>(matrix)), isRigidMotion);
        // The comparison leaves out the last row, elements 12 to 15, so even a NaN there goes
        // unnoticed.
        EXPECT_EQ(cadcam::CompareAffine(matrix, turn), element >= 12);
    }
}

} // namespace
