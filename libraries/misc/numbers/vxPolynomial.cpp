/*
 * Stores a polynomial as coefficients indexed by power and evaluates it, or its derivative, from
 * the highest power down, which needs one multiplication by x per step. CheckPower guards access
 * from outside; the loops here stay within the degree by themselves.
 */
#include <misc/numbers/vxPolynomial.h>

namespace mathdef
{

void vxPolynomial::SetDegree(std::size_t degree, bool clearsCoefficients)
{
    if (clearsCoefficients)
        m_coefficients.assign(degree + 1, 0);
    else
        m_coefficients.resize(degree + 1);
}

void vxPolynomial::CheckPower(std::size_t power) const
{
    if (power > GetDegree())
        throw vxMathDefException(u"Index Out of Range");
}

double& vxPolynomial::GetCoefficient(std::size_t power)
{
    CheckPower(power);
    return m_coefficients[power];
}

double vxPolynomial::GetCoefficient(std::size_t power) const
{
    CheckPower(power);
    return m_coefficients[power];
}

double vxPolynomial::Evaluate(double x) const noexcept
{
    double value = 0;
    // The test comes before the decrement, so power 0 is included and the unsigned counter ends
    // the loop before it wraps. For 1 + 2x + 3x² at 2 the value goes 3, 8, 17.
    for (std::size_t power = m_coefficients.size(); power-- > 0;)
        value = value * x + m_coefficients[power];
    return value;
}

double vxPolynomial::EvaluateDerivative(double x) const noexcept
{
    double value = 0;
    for (std::size_t power = GetDegree(); power > 0; --power)
        value = value * x + static_cast<double>(power) * m_coefficients[power];
    return value;
}

vxPolynomial vxPolynomial::Derivative() const
{
    // A constant is handled apart because 0 - 1 would wrap to a huge degree.
    vxPolynomial derivative(GetDegree() == 0 ? 0 : GetDegree() - 1);
    for (std::size_t power = 1; power <= GetDegree(); ++power)
        derivative.m_coefficients[power - 1] = static_cast<double>(power) * m_coefficients[power];
    return derivative;
}

} // namespace mathdef
