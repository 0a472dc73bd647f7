#pragma once

#include <engines/verifier/core/Lattice.h>
#include <engines/verifier/core/Sweep.h>

namespace verifier
{

/// Tells which cuts a stock needn't know of. Of the tools that a turret holds, and of the stocks on many pallets, most
/// never come near to each other.
class ToolReach
{
public:
    /// @param bodies where they stand in the tool
    /// @param distance from which on they matter
    void Add(const Bodies& bodies, double distance);

    /// False when none of the bodies comes near to the lattice of the stock.
    /// @param line about which the stock turns meanwhile
    [[nodiscard]] bool MayMeet(const Lattice& lattice, const vxRigidFrame& from, const vxRigidFrame& to,
                               const TurningLine& line) const;

private:
    cadcam::BoundingBox<Vector> m_box;
};

}
