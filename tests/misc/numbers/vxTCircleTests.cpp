#include <misc/numbers/vxTCircle.h>

#include <gtest/gtest.h>

#include <cmath>

namespace
{

TEST(Circle, PassesThroughItsThreePoints)
{
    const geoDef::Vector centre{1, 2, 3};
    const geoDef::Vector points[] = {{1, 7, 3}, {1, 2, 8}, {1, -1, -1}};
    const auto circle = geoDef::CreateCircleThroughPoints(points[0], points[1], points[2]);
    EXPECT_NEAR(circle.GetBase().radius, 5, 1e-12);
    EXPECT_LT((circle.GetCoordSystem().GetOrigin() - centre).GetLength(), 1e-12);
    for (const double angle : {0.0, 1.0, 2.0})
    {
        const auto point = circle.GetCoordSystem().ToGlobal({5 * std::cos(angle), 5 * std::sin(angle), 0});
        EXPECT_NEAR(point.x, 1, 1e-12);
        EXPECT_NEAR((point - centre).GetLength(), 5, 1e-12);
    }
}

} // namespace
