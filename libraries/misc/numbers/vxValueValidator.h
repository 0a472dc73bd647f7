#pragma once

#include <misc/core/vxAutoPointer.h>

#include <vector>

namespace misc
{

class vxSteppingBasedDiscreteValueValidator;
class vxListBasedDiscreteValueValidator;

/// Does something else with each way to tell the allowed values.
class ROVAN_API vxValueValidatorVisitor
{
public:
    virtual ~vxValueValidatorVisitor() = default;

    virtual void Visit(const vxSteppingBasedDiscreteValueValidator& validator) = 0;
    virtual void Visit(const vxListBasedDiscreteValueValidator& validator) = 0;
};

/// Tells which values something may have. Validators never change, so copies of their owners share them.
class ROVAN_API vxValueValidator
{
public:
    virtual ~vxValueValidator() = default;

    [[nodiscard]] virtual bool IsValid(double value) const noexcept = 0;

    /// Whether the float is an allowed value, or what is left of one after rounding.
    [[nodiscard]] virtual bool AllowsFloat(float value) const noexcept = 0;

    virtual void AcceptVisitor(vxValueValidatorVisitor& visitor) const = 0;
};

/// Allows values in steps from the minimum on.
class ROVAN_API vxSteppingBasedDiscreteValueValidator final : public vxValueValidator
{
public:
    /// @param step of either sign; 0 allows no value
    vxSteppingBasedDiscreteValueValidator(double minimum, double maximum, double step) noexcept
        : m_minimum(minimum), m_maximum(maximum), m_step(step)
    {
    }

    [[nodiscard]] double GetMinimum() const noexcept { return m_minimum; }
    [[nodiscard]] double GetMaximum() const noexcept { return m_maximum; }
    [[nodiscard]] double GetStep() const noexcept { return m_step; }

    [[nodiscard]] bool IsValid(double value) const noexcept override;
    [[nodiscard]] bool AllowsFloat(float value) const noexcept override;
    void AcceptVisitor(vxValueValidatorVisitor& visitor) const override { visitor.Visit(*this); }

private:
    double m_minimum;
    double m_maximum;
    double m_step;
};

/// Allows the listed values, or all when none are listed.
class ROVAN_API vxListBasedDiscreteValueValidator final : public vxValueValidator
{
public:
    explicit vxListBasedDiscreteValueValidator(std::vector<double> values) noexcept : m_values(std::move(values)) {}

    /// The values have the order in which they were given.
    [[nodiscard]] const std::vector<double>& GetValues() const noexcept { return m_values; }

    [[nodiscard]] bool IsValid(double value) const noexcept override;
    [[nodiscard]] bool AllowsFloat(float value) const noexcept override;
    void AcceptVisitor(vxValueValidatorVisitor& visitor) const override { visitor.Visit(*this); }

private:
    std::vector<double> m_values;
};

} // namespace misc
