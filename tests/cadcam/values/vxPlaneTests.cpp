/*
 * Checks that a plane normalizes its normal, takes its offset from the point and refuses normals
 * that are too short.
 */
#include <cadcam/values/vxPlane.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

TEST(vxPlane, IsMadeOfANormalAndAPoint)
{
    const cadcam::vxPlane<double> plane({0, 0, 2}, {5, 5, 3});
    EXPECT_EQ(plane.GetNormal(), (cadcam::vxTPoint3d<double>{0, 0, 1}));
    // The offset is the point's distance along the unit normal, 3, not along the given one, 6.
    EXPECT_EQ(plane.GetOffset(), 3);
}

TEST(vxPlane, NeedsANormalOfSomeLength)
{
    EXPECT_NO_THROW(cadcam::vxPlane<double>({5e-7, 0, 0}, {}));
    // The shortest normal allowed depends on the number type: 5e-7 is enough for double but not
    // for float.
    EXPECT_THAT([] { cadcam::vxPlane<float>({5e-7F, 0, 0}, {}); }, tests::Raises(0, u"Can't build plane."));
    EXPECT_THAT([] { cadcam::vxPlane<double>({0, 1e-12, 0}, {}); }, tests::Raises(0, u"Can't build plane."));
}

} // namespace
