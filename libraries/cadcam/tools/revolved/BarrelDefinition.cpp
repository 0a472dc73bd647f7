/*
 * Holds one dimension of a barrel together with the way it is given, and refuses bad input in the
 * constructor. One template serves all three meanings; ErrorsOf supplies the codes that differ
 * between them, chosen at compile time.
 */
#include <cadcam/tools/revolved/BarrelDefinition.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam
{

namespace
{

struct Errors
{
    std::uint32_t unknownType;
    std::uint32_t notAboveZero; ///< 0 when any value will do
};
// A meaning without its own specialisation gets zeros, so its value would go unchecked.
template <class Meaning>
constexpr Errors ErrorsOf{};
template <>
constexpr Errors ErrorsOf<BarrelFluteHeight> = {codes::UnknownFluteHeight, codes::FluteHeightNotPositive};
template <>
constexpr Errors ErrorsOf<BarrelAxialPosition> = {codes::UnknownAxialPosition, codes::NegativeAxialPosition};
template <>
constexpr Errors ErrorsOf<BarrelRadialPosition> = {codes::UnknownRadialPosition, 0};

} // namespace

template <class Meaning>
BarrelDefinition<Meaning>::BarrelDefinition(Meaning type, double value, Units units)
    : vxMeasurable(units), m_type(type), m_value(value)
{
    constexpr Errors errors = ErrorsOf<Meaning>;
    // Both ways are numbered 0 and 1 in each enum, and a negative number becomes a large unsigned
    // one, so a single comparison suffices.
    if (static_cast<std::uint32_t>(type) > 1)
        throw vxcadcamException(errors.unknownType);
    if (errors.notAboveZero != 0 && value <= Rounding)
        throw vxcadcamException(errors.notAboveZero);
}

template <class Meaning>
bool BarrelDefinition<Meaning>::operator==(const BarrelDefinition& other) const
{
    return m_type == other.m_type && std::abs(m_value - other.m_value) <= Rounding;
}

template <class Meaning>
void BarrelDefinition<Meaning>::Scale(Units /*newUnits*/, const double& factor)
{
    // The type stays, since both ways of giving a value are lengths.
    m_value *= factor;
}

// The member bodies are visible only here, so a new meaning needs its own line, besides its codes
// above.
template class BarrelDefinition<BarrelFluteHeight>;
template class BarrelDefinition<BarrelAxialPosition>;
template class BarrelDefinition<BarrelRadialPosition>;

} // namespace cadcam
