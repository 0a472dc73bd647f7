#pragma once

#include <misc/core/codes.h>
#include <misc/core/vxException.h>

/// In which unit system the lengths of an object are written.
namespace measures
{

/// Gives the unit systems the numbers by which files know them.
struct ROVAN_API vxUnitsFactory
{
    enum Units : std::int32_t
    {
        Metric = 1, ///< millimetres
        Inch = 2
    };
};

/// The number by which a length is multiplied to get from one system to the other.
/// @throws vxmeasuresException UndefinedScaleFactor for a pair that has none
[[nodiscard]] ROVAN_API double GetScaleFactor(vxUnitsFactory::Units from, vxUnitsFactory::Units to);
[[nodiscard]] ROVAN_API double GetInchToMetricFactor() noexcept;
[[nodiscard]] ROVAN_API double GetMetricToInchFactor() noexcept;

} // namespace measures

/// An error about units: UnknownUnits and UndefinedScaleFactor have texts of their own.
class ROVAN_API vxmeasuresException : public misc::vxException
{
public:
    explicit vxmeasuresException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);

    [[noreturn]] void Throw() const override;

    /// A copy of this class; GetCopy gives one of the base class.
    virtual void CopyTo(misc::vxAutoPointer<misc::vxException>& copy) const;
};
