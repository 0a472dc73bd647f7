#include <rovan/machine/model/mkdTranslationalAxis.h>

namespace rovan
{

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
}

} // namespace rovan
