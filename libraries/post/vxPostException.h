#pragma once

#include <post/codes.h>
#include <post/vxAxisLimitsRecord.h>

#include <misc/core/vxException.h>

#include <cstdint>

/// Posting: from the path of a tool to the axis values of a machine.
namespace post
{

/// A numbered error of posting or of the machine that is posted for.
class ROVAN_API vxPostException : public misc::vxRaisable<vxPostException>
{
public:
    explicit vxPostException(std::uint32_t errorCode, const misc::vxException* previous = nullptr,
                             const vxAxisLimitsRecord& limitsReport = {});

    /// Empty unless the error is about limits.
    [[nodiscard]] const vxAxisLimitsRecord& GetLimitsReport() const noexcept { return m_limitsReport; }

private:
    vxAxisLimitsRecord m_limitsReport;
};

} // namespace post
