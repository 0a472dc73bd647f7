/*
 * Offers the fit for moves without a known curve: nothing is checked, so the inherited adding
 * functions accept any move.
 */
#pragma once

#include <cadcam/toolpath/vxTPSectionFit.h>

namespace cadcam
{

/// Moves from point to point.
class ROVAN_API vxTPPolyLineFit final : public vxTPSectionFit
{
public:
    vxTPPolyLineFit() = default;
    explicit vxTPPolyLineFit(Moves moves) noexcept : vxTPSectionFit(std::move(moves)) {}

    [[nodiscard]] bool IsPolyLineFit() const noexcept override { return true; }
};

} // namespace cadcam
