#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

/// What the parts of a tool may do, as callers pass it around. Numbers without a name are only kept.
struct ToolPartSettings
{
    enum Part : std::size_t
    {
        CuttingPart,
        Shaft,
        Arbor,
        Holder
    };

    /// What each part has a flag for.
    enum Flag : std::size_t
    {
        Removes = 0, ///< material, when vxRovanVerifier::SetCutParts allows that kind of part to
        TellsNearMisses = 5,
        Adds = 6 ///< material
    };

    using Flags = std::array<std::uint8_t, 7>;

    std::array<Flags, 4> parts = {
        Flags{1, 0, 0, 0, 0, 1, 0}, Flags{1, 0, 0, 0, 0, 1, 0}, Flags{1, 0, 0, 0, 0, 1, 0}, Flags{1, 0, 0, 0, 0, 1, 0}};
    std::array<std::uint32_t, 8> others = {1};

    [[nodiscard]] bool Has(Part part, Flag flag) const noexcept { return parts[part][flag] != 0; }

    bool operator==(const ToolPartSettings&) const = default;
};

static_assert(sizeof(ToolPartSettings) == 60);
