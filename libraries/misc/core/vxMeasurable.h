#pragma once

#include <misc/core/units.h>

namespace measures
{

/// An object whose numbers are lengths and which can be turned from one unit system to the other.
class ROVAN_API vxMeasurable
{
public:
    using Units = vxUnitsFactory::Units;

    /// @throws vxmeasuresException UnknownUnits for an unknown unit system
    explicit vxMeasurable(Units units);
    vxMeasurable(const vxMeasurable&) = default;
    vxMeasurable& operator=(const vxMeasurable&) = default;
    virtual ~vxMeasurable();

    bool operator==(const vxMeasurable&) const = default;

    [[nodiscard]] Units GetUnits() const noexcept { return m_units; }

    /// Converts the object, or, to keep the numbers as they are, only says what they mean.
    /// When the conversion fails, the object still reports its old units.
    /// @throws vxmeasuresException UnknownUnits for an unknown unit system
    void SetUnits(Units units, bool keepNumbers = false);

protected:
    /// Multiplies every length of the object. The object still reports its old units meanwhile; the factor is 1
    /// when only the meaning of the numbers changes.
    virtual void Scale(Units newUnits, const double& factor) = 0;

private:
    Units m_units;
};

} // namespace measures
