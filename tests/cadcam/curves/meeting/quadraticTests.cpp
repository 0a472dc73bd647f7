/*
 * Checks the number and the values of the roots that SolveQuadratic finds for a * x^2 + b * x + c
 * = 0, including equations that are no longer quadratic.
 */
#include <cadcam/curves/meeting/quadratic.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam::vxIsIntersect;
using enum QuadraticRoots;

TEST(SolveQuadratic, TellsHowManyRootsThereAre)
{
    const struct
    {
        Quadratic equation;
        // The root of larger magnitude comes first. A linear equation repeats its only root: 2 * x
        // + 4 = 0 gives -2 twice.
        QuadraticSolution expected;
    } cases[] = {
        {{1, 0, -1}, {TwoRoots, 1, -1}},
        {{1, -3, 2}, {TwoRoots, 2, 1}},
        {{1, 3, 0}, {TwoRoots, -3, 0}},
        {{1, -1e9, 1}, {TwoRoots, 1e9, 1e-9}}, // the small root isn't lost
        {{1, 0, 1}, {NoRealRoots}},
        {{1, 1, 1}, {NoRealRoots}},
        {{1, -2, 1}, {DoubleRoot, 1, 1}},
        {{1, 0, 0}, {DoubleRoot, 0, 0}},
        {{0, 2, 4}, {DoubleRoot, -2, -2}},
        {{0, 0, 0}, {AnyValue}},
        {{0, 0, 1}, {NoSolution}},
        // Roots 1e-7 apart, and none by as little, are one when the numbers are so inexact.
        {{1, -2, 1 - 2.5e-15, 0, 1e-12}, {DoubleRoot, 1, 1}},
        {{1, -2, 1 + 1e-13, 1e-13, 0}, {DoubleRoot, 1, 1}},
        {{1, -2, 1 + 1e-13}, {NoRealRoots}},
    };
    for (const auto& [equation, expected] : cases)
    {
        const QuadraticSolution actual = SolveQuadratic(equation);
        SCOPED_TRACE(testing::Message() << equation.a << ", " << equation.b << ", " << equation.c);
        EXPECT_EQ(actual.kind, expected.kind);
        // Allows a few units in the last place of the root itself, so 1e-9 is checked as strictly
        // as 1e9.
        EXPECT_DOUBLE_EQ(actual.x1, expected.x1);
        EXPECT_DOUBLE_EQ(actual.x2, expected.x2);
    }
}

} // namespace
