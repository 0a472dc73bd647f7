#pragma once

#include <misc/core/vxException.h>

#include <cstddef>
#include <utility>
#include <vector>

namespace mathdef
{

/// What polynomials and the search for their roots raise.
class ROVAN_API vxMathDefException : public misc::vxRaisable<vxMathDefException>
{
public:
    explicit vxMathDefException(misc::vxstring message) : vxRaisable(0, std::move(message)) {}
};

/// A polynomial with one unknown. Its coefficients are counted by the power that they belong to.
class ROVAN_API vxPolynomial
{
public:
    /// All coefficients are 0.
    explicit vxPolynomial(std::size_t degree = 0) : m_coefficients(degree + 1) {}

    [[nodiscard]] std::size_t GetDegree() const noexcept { return m_coefficients.size() - 1; }

    /// New coefficients are 0. Those that are there stay, as far as the degree allows, unless they are to be cleared.
    void SetDegree(std::size_t degree, bool clearsCoefficients);

    /// @throws vxMathDefException "Index Out of Range" above the degree
    [[nodiscard]] double& GetCoefficient(std::size_t power);
    [[nodiscard]] double GetCoefficient(std::size_t power) const;

    [[nodiscard]] double Evaluate(double x) const noexcept;
    [[nodiscard]] double EvaluateDerivative(double x) const noexcept;

    /// Of a constant it has degree 0, too.
    [[nodiscard]] vxPolynomial Derivative() const;

private:
    void CheckPower(std::size_t power) const;

    std::vector<double> m_coefficients; ///< never empty
};

} // namespace mathdef
