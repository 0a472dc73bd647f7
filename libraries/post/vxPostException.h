#pragma once

#include <post/codes.h>

#include <misc/core/vxException.h>

#include <array>
#include <optional>

/// Posting: from the path of a tool to the axis values of a machine.
namespace post
{

/// How far a posted toolpath leaves the limits of the machine: x, y, z, then the first to the third rotary axis.
struct ROVAN_API LimitsReport
{
    struct Axis
    {
        std::optional<double> lowestBelowMinimum;
        std::optional<double> highestAboveMaximum;

        bool operator==(const Axis&) const = default;
    };
    std::array<Axis, 6> axes;

    bool operator==(const LimitsReport&) const = default;
};

/// A numbered error of posting or of the machine that is posted for.
class ROVAN_API vxPostException : public misc::vxRaisable<vxPostException>
{
public:
    explicit vxPostException(std::uint32_t errorCode, const misc::vxException* previous = nullptr,
                             const LimitsReport& limitsReport = {});

    /// Empty unless the error is about limits.
    [[nodiscard]] const LimitsReport& GetLimitsReport() const noexcept { return m_limitsReport; }

private:
    LimitsReport m_limitsReport;
};

} // namespace post
