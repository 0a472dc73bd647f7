/*
 * Fills 1 + 2x + 3x² through the references that GetCoefficient returns, then checks values,
 * slopes and changes of degree. At x = 2 the value is 1 + 4 + 12 = 17 and the slope 2 + 12 = 14.
 */
#include <misc/numbers/vxPolynomial.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

TEST(Polynomial, TellsValuesAndSlopes)
{
    mathdef::vxPolynomial polynomial(2);
    for (std::size_t power = 0; power <= 2; ++power)
        polynomial.GetCoefficient(power) = static_cast<double>(power + 1);
    EXPECT_EQ(polynomial.Evaluate(2), 17);
    EXPECT_EQ(polynomial.EvaluateDerivative(2), 14);
    EXPECT_EQ(polynomial.Derivative().GetDegree(), 1);
    EXPECT_EQ(polynomial.Derivative().Evaluate(2), 14);

    // With false the remaining coefficients are kept and new ones are zero, while true clears them
    // all.
    polynomial.SetDegree(4, false);
    EXPECT_EQ(polynomial.Evaluate(2), 17);
    polynomial.SetDegree(0, false);
    EXPECT_EQ(polynomial.Evaluate(2), 1);
    EXPECT_EQ(polynomial.EvaluateDerivative(2), 0);
    EXPECT_EQ(polynomial.Derivative().GetDegree(), 0);
    polynomial.SetDegree(1, true);
    EXPECT_EQ(polynomial.Evaluate(2), 0);
    EXPECT_THAT([&] { (void)polynomial.GetCoefficient(2); },
                testing::AllOf(tests::Raises<mathdef::vxMathDefException>(0), tests::Raises(0, u"Index Out of Range")));
}

} // namespace
