#pragma once

#include <misc/core/vxAutoPointer.h>

#include <list>

namespace misc
{

template <class T>
class vxValueValidator;
template <class T>
class vxSteppingBasedDiscreteValueValidator;
template <class T>
class vxListBasedDiscreteValueValidator;

/// Does something else with each way to tell the allowed values.
template <class T>
class ROVAN_API vxValueValidatorVisitor
{
public:
    virtual ~vxValueValidatorVisitor() = default;

    virtual void Visit(const vxSteppingBasedDiscreteValueValidator<T>& validator) = 0;
    virtual void Visit(const vxListBasedDiscreteValueValidator<T>& validator) = 0;

    /// Hosts have made this one themselves.
    /// @throws vxException "Unknown discrete value validator visited" unless it is overridden
    virtual void Visit(const vxValueValidator<T>& validator);
};

/// Tells which values something may have, in double. Validators never change, so copies of their owners share them.
template <class T>
class ROVAN_API vxValueValidator
{
public:
    virtual ~vxValueValidator() = default;

    [[nodiscard]] virtual bool IsValid(const T& value) const = 0;
    virtual void AcceptVisitor(vxValueValidatorVisitor<T>& visitor) const = 0;
    [[nodiscard]] virtual vxAutoPointer<vxValueValidator> Clone() const = 0;

    /// Whether the float is an allowed value, or what is left of one after rounding.
    [[nodiscard]] virtual bool AllowsFloat(float value) const { return IsValid(value); }
};

/// Allows values in steps from the minimum on.
template <class T>
class ROVAN_API vxSteppingBasedDiscreteValueValidator final : public vxValueValidator<T>
{
public:
    /// @param step of either sign; 0 allows no value
    vxSteppingBasedDiscreteValueValidator(T minimum, T maximum, T step) noexcept
        : m_minimum(minimum), m_maximum(maximum), m_step(step)
    {
    }

    [[nodiscard]] T GetMinimum() const noexcept { return m_minimum; }
    [[nodiscard]] T GetMaximum() const noexcept { return m_maximum; }
    [[nodiscard]] T GetStep() const noexcept { return m_step; }

    [[nodiscard]] bool IsValid(const T& value) const override;
    [[nodiscard]] bool AllowsFloat(float value) const override;
    void AcceptVisitor(vxValueValidatorVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] vxAutoPointer<vxValueValidator<T>> Clone() const override;

private:
    T m_minimum;
    T m_maximum;
    T m_step;
};

/// Allows the listed values, or all when none are listed.
template <class T>
class ROVAN_API vxListBasedDiscreteValueValidator final : public vxValueValidator<T>
{
public:
    explicit vxListBasedDiscreteValueValidator(std::list<T> values = {}) noexcept : m_values(std::move(values)) {}

    /// The values have the order in which they were given.
    [[nodiscard]] const std::list<T>& GetValues() const noexcept { return m_values; }

    [[nodiscard]] bool IsValid(const T& value) const override;
    [[nodiscard]] bool AllowsFloat(float value) const override;
    void AcceptVisitor(vxValueValidatorVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] vxAutoPointer<vxValueValidator<T>> Clone() const override;

private:
    std::list<T> m_values;
};

extern template class vxValueValidatorVisitor<double>;
extern template class vxValueValidator<double>;
extern template class vxSteppingBasedDiscreteValueValidator<double>;
extern template class vxListBasedDiscreteValueValidator<double>;

} // namespace misc
