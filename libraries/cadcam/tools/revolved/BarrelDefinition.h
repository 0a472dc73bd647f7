#pragma once

#include <misc/core/vxMeasurable.h>

namespace cadcam
{

// Three values fix the arc of a barrel. Each can be given in two ways; files and callers know the numbers.

enum class BarrelFluteHeight : std::uint32_t
{
    UpperDiameter = 0, ///< where the arc ends
    FluteLength = 1
};
enum class BarrelAxialPosition : std::uint32_t
{
    AxialDistance = 0,    ///< of the arc's centre from the tip
    ReferenceDiameter = 1 ///< the arc's at the height of the tip
};
enum class BarrelRadialPosition : std::uint32_t
{
    RadialDistance = 0, ///< of the arc's centre from the axis; negative beyond it
    MaximumDiameter = 1
};

/// One of the three values, with the way in which it is given.
template <class Meaning>
class ROVAN_API BarrelDefinition final : public measures::vxMeasurable
{
public:
    /// @throws vxcadcamException for an unknown type: UnknownFluteHeight for the flute height, UnknownAxialPosition for
    /// the axial and UnknownRadialPosition for the radial position; FluteHeightNotPositive for a flute height and
    /// NegativeAxialPosition for an axial position that isn't above 0
    BarrelDefinition(Meaning type, double value, Units units);

    /// The same type, and values within 1e-12. Units don't count.
    bool operator==(const BarrelDefinition& other) const;

    [[nodiscard]] Meaning GetType() const noexcept { return m_type; }
    [[nodiscard]] double GetValue() const noexcept { return m_value; }

private:
    void Scale(Units newUnits, const double& factor) override;

    Meaning m_type;
    double m_value;
};

extern template class BarrelDefinition<BarrelFluteHeight>;
extern template class BarrelDefinition<BarrelAxialPosition>;
extern template class BarrelDefinition<BarrelRadialPosition>;

} // namespace cadcam
