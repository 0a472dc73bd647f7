/*
 * Checks how placement matrices become rigid frames, a position plus a quaternion, and how one
 * frame is seen from another. Expected values are worked out by hand, by a second path through an
 * inverse matrix, or bit for bit from the general formula. Matrices are row-major with the
 * translation in elements 3, 7 and 11. A matrix with a flattened axis must raise vxcadcamException
 * 2189, and a FrameFinder has to stay usable after that.
 */
#include <engines/collision/rigidframes.h>

#include <cadcam/errors/vxcadcamException.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <cstdint>
#include <utility>

namespace
{

using Matrix = cadcam::vxMatrix<float, 4, 4>;
using Point = cadcam::vxTPoint3d<float>;

// Compares component by component, so a quaternion of opposite sign fails although it describes
// the same rotation.
void ExpectNear(const vxRigidFrame& found, const vxRigidFrame& expected)
{
    for (const auto member : {&vxRigidFrame::x,
                              &vxRigidFrame::y,
                              &vxRigidFrame::z,
                              &vxRigidFrame::qw,
                              &vxRigidFrame::qx,
                              &vxRigidFrame::qy,
                              &vxRigidFrame::qz})
        EXPECT_NEAR(found.*member, expected.*member, 5e-6);
}

TEST(vxRigidFrameTests, ComeFromMatrices)
{
    // A quaternion holds the cosine and sine of half the angle, so 90 degrees gives sqrt(0.5)
    // twice. The half turns below have a trace of 1 - 1 - 1 + 1 = 0, which makes qw 0, so the axis
    // can't be found by dividing by it.
    const float r = std::sqrt(0.5F);
    const struct
    {
        const char* name;
        Matrix matrix;
        vxRigidFrame frame;
    } cases[] = {
        {"identity", Matrix(), {}},
        {"scaled by its last element", Matrix({2, 0, 0, 8, 0, 2, 0, 6, 0, 0, 2, 4, 0, 0, 0, 2}), {4, 3, 2, 1, 0, 0, 0}},
        {"90 degrees about z", Matrix({0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}), {0, 0, 0, r, 0, 0, r}},
        {"180 degrees about x", Matrix({1, 0, 0, 0, 0, -1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1}), {0, 0, 0, 0, 1, 0, 0}},
        {"180 degrees about y", Matrix({-1, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1}), {0, 0, 0, 0, 0, 1, 0}},
        {"180 degrees about z", Matrix({-1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}), {0, 0, 0, 0, 0, 0, 1}},
        {"tiny elements", Matrix({1, 1e-6F, 0, 0, -1e-6F, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}), {}},
    };
    for (const auto& [name, matrix, frame] : cases)
    {
        SCOPED_TRACE(name);
        ExpectNear(vxRigidFrame::FromMatrix(matrix), frame);
        ExpectNear(FrameRelativeTo(matrix, matrix), {});
    }
    Matrix flat;
    // Zero on the diagonal squashes the y axis, so no rotation can be read from the matrix.
    flat[5] = 0;
    EXPECT_THAT([&] { return vxRigidFrame::FromMatrix(flat); }, tests::Raises<vxcadcamException>(2189));
}

TEST(vxRigidFrameTests, AreSeenFromOthers)
{
    const Matrix reference({0, -1, 0, 10, 1, 0, 0, 20, 0, 0, 1, 30, 0, 0, 0, 1});
    const Matrix object({1, 0, 0, 10, 0, 0, -1, 25, 0, 1, 0, 30, 0, 0, 0, 1});
    // The object lies 5 along y from the reference, which is turned 90 degrees about z, so in its
    // view the offset is 5 along x.
    const vxRigidFrame seen = FrameRelativeTo(reference, object);
    ExpectNear(seen, {5, 0, 0, 0.5F, 0.5F, -0.5F, -0.5F});

    // The same point, by way of the object and of what is seen of it.
    const Point turned = RotateByQuaternion({seen.qw, seen.qx, seen.qy, seen.qz}, {1, 2, 3});
    Point direct = {1, 2, 3};
    direct.Transform(Matrix::Multiply(reference.GetInverse(), object));
    EXPECT_NEAR(turned.x + seen.x, direct.x, 1e-5);
    EXPECT_NEAR(turned.y + seen.y, direct.y, 1e-5);
    EXPECT_NEAR(turned.z + seen.z, direct.z, 1e-5);
}

/// What isn't turned is found by a shorter way, which mustn't be seen.
TEST(vxRigidFrameTests, AreTheSameToTheLastBitWhereNothingTurns)
{
    const Point places[] = {{0, 0, 0}, {-0.0F, 1, -0.0F}, {1e-7F, -3.3F, 1e7F}, {0.1F, 1.0F / 3, -7.77F}};
    constexpr vxQuaternion still = {1, -0.0F, -0.0F, -0.0F};
    for (const Point& from : places)
        for (const Point& to : places)
        {
            const vxRigidFrame found = FrameRelativeTo(Matrix::CreateTranslation(from), Matrix::CreateTranslation(to));
            const Point expected = RotateByQuaternion(still, to) - RotateByQuaternion(still, from);
            // Comparing bits tells 0 from -0, which == would call equal.
            for (const auto& [one, other] :
                 {std::pair(found.x, expected.x), {found.y, expected.y}, {found.z, expected.z}})
                EXPECT_EQ(std::bit_cast<std::uint32_t>(one), std::bit_cast<std::uint32_t>(other))
                    << one << " " << other;
        }
}

TEST(vxRigidFrameTests, AreFoundAgainAfterOneThatIsNone)
{
    const Matrix turned({0, -1, 0, 10, 1, 0, 0, 20, 0, 0, 1, 30, 0, 0, 0, 1});
    Matrix flat;
    flat[5] = 0;
    const Matrix place = Matrix::CreateTranslation({1, 2, 3});
    FrameFinder finder;
    static_cast<void>(finder.Find({}, {}));
    EXPECT_THAT([&] { return finder.Find(turned, flat); }, tests::Raises<vxcadcamException>(2189));
    // The reference is again that of the first call. Had the finder held on to the turned one, the
    // position would come out as (-18, 9, -27).
    ExpectNear(finder.Find({}, place), {1, 2, 3, 1, 0, 0, 0});
}

TEST(vxRigidFrameTests, AreEqualWithinAMillionth)
{
    const vxRigidFrame frame = {1, 2, 0, 1, 0, 0, 0};
    vxRigidFrame moved = frame;
    moved.z = 1e-7F;
    EXPECT_TRUE(AreFramesEqual(frame, moved));
    moved.z = 2e-6F;
    EXPECT_FALSE(AreFramesEqual(frame, moved));
    vxRigidFrame turned = frame;
    // The next float below 1 differs by about 6e-8, less than the 1e-7 accepted in z, yet it makes
    // another frame.
    turned.qw = std::nextafter(1.0F, 0.0F);
    EXPECT_FALSE(AreFramesEqual(frame, turned));
}

} // namespace
