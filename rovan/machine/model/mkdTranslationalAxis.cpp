/*
 * Shifts by the axis value along the direction, and rescales limits, initial value and allowed
 * values when the units change. The allowed values sit behind an abstract validator, so a visitor
 * finds the concrete kind and builds a scaled one of the same kind.
 */
#include <rovan/machine/model/mkdTranslationalAxis.h>

namespace rovan
{
namespace
{

/// The same allowed values in other units.
class ScaledValidator final : public misc::vxValueValidatorVisitor<double>
{
public:
    ScaledValidator(const misc::vxValueValidator<double>& validator, double factor) : m_factor(factor)
    {
        // Calls back into one of the Visit methods, which need m_factor to be set already; Get has
        // the result once the constructor ends.
        validator.AcceptVisitor(*this);
    }

    [[nodiscard]] const mkdAxis::Validator& Get() const noexcept { return m_validator; }

private:
    // With a factor of 0.5, 0 to 100 in steps of 10 becomes 0 to 50 in steps of 5.
    void Visit(const misc::vxSteppingBasedDiscreteValueValidator<double>& validator) override
    {
        m_validator = misc::MakeAutoPointer<misc::vxSteppingBasedDiscreteValueValidator<double>>(
            validator.GetMinimum() * m_factor, validator.GetMaximum() * m_factor, validator.GetStep() * m_factor);
    }

    void Visit(const misc::vxListBasedDiscreteValueValidator<double>& validator) override
    {
        // A copy, so the validator being visited keeps its values.
        std::list<double> values = validator.GetValues();
        for (double& value : values)
            value *= m_factor;
        m_validator = misc::MakeAutoPointer<misc::vxListBasedDiscreteValueValidator<double>>(std::move(values));
    }

    double m_factor;
    mkdAxis::Validator m_validator;
};

} // namespace

mkdTranslationalAxis::mkdTranslationalAxis(misc::vxstring name, const Point& direction, Units units)
    : mkdKind(std::move(name), direction, units)
{
}

mkdAxis::Matrix mkdTranslationalAxis::MakeMotionMatrix(const Factors& factors) const noexcept
{
    return Matrix::CreateTranslation(static_cast<float>(factors[0]) * GetDirection());
}

void mkdTranslationalAxis::Scale(Units, const double& factor)
{
    SetMaxValue(GetMaxValue() * factor);
    SetMinValue(GetMinValue() * factor);
    SetInitialValue(GetInitialValue() * factor);
    if (GetValueValidator())
        SetValueValidator(ScaledValidator(*GetValueValidator(), factor).Get());
}

} // namespace rovan
