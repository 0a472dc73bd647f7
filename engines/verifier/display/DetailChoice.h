#pragma once

#include <engines/verifier/core/Lattice.h>

#include <verifierutil/RefineRegion.h>

#include <optional>
#include <span>

namespace verifier
{

/// Which part of the stock is worth a closer look.
struct DetailChoice
{
    cadcam::BoundingBox<Vector> box;
    int fineness; ///< by how much its cells are smaller
};

/// One box around all that deserves smaller cells. They are as small as the finest area wants, unless that would take
/// too long to make.
[[nodiscard]] std::optional<DetailChoice> ChooseDetail(const Lattice& lattice,
                                                       std::span<const VerifierUtil::RefineRegion> areas);

}
