/*
 * Has the validator call back a visitor, which notes either the step or the list of values, so
 * that no cast is needed to find out the kind.
 */
#include <rovan/machine/model/DescribeDiscreteValues.h>

#include <misc/core/numbertext.h>

namespace rovan
{
namespace
{

class Describer final : public misc::vxValueValidatorVisitor<double>
{
public:
    void Visit(const misc::vxSteppingBasedDiscreteValueValidator<double>& validator) override
    {
        m_description = {.kind = DiscreteValues::Kind::Stepped, .step = validator.GetStep(), .values = {}};
    }

    void Visit(const misc::vxListBasedDiscreteValueValidator<double>& validator) override
    {
        misc::vxstring values;
        for (const double value : validator.GetValues())
        {
            // The comma precedes each value but the first: 1.5 and 2.25 give "1.5,2.25", and an
            // empty list gives an empty text.
            if (!values.empty())
                values += u',';
            values += misc::ToStringTrimmed(value, 6);
        }
        m_description = {.kind = DiscreteValues::Kind::Listed, .step = 0, .values = std::move(values)};
    }

    [[nodiscard]] DiscreteValues Get() && { return std::move(m_description); }

private:
    DiscreteValues m_description;
};

} // namespace

DiscreteValues DescribeDiscreteValues(const misc::vxValueValidator<double>& validator)
{
    // Should neither Visit be called, the result is the default one, stepped with a step of 0.
    Describer describer;
    validator.AcceptVisitor(describer);
    return std::move(describer).Get();
}

} // namespace rovan
