#pragma once

#include <misc/core/vxException.h>

/// Solids that can't be combined.
class vxSolidAdaptersException final : public misc::vxRaisable<vxSolidAdaptersException>
{
public:
    enum Cause : std::uint32_t
    {
        InvalidObject = 6300,
        NotConvex = 6301,
        Rotated = 6302
    };

    /// Other codes read "Unknown error."
    explicit vxSolidAdaptersException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);
};
