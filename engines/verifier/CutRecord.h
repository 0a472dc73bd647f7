#pragma once

#include <cstdint>

/// What happened in one move of a tool: cuts that follow each other with equal tags and tools give one record.
struct CutRecord
{
    /// The parts of the tool that touched material which they may not cut, to be combined.
    enum Contact : std::uint32_t
    {
        Edge = 1,
        Shaft = 2,
        Arbor = 4,
        Holder = 8,
        NearShaft = 0x20,
        NearArbor = 0x40,
        NearHolder = 0x80
    };

    std::uint32_t tool = 0; ///< its place in the list of vxRovanVerifier::SetTools
    std::uint32_t contacts = 0;
    double tag = 0; ///< see vxRovanVerifier::SetCutTag
    bool hasChangedStock = false;

    bool operator==(const CutRecord&) const = default;
};
