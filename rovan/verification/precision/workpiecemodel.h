#pragma once

#include <rovan/verification/VerifiedSimulation.h>

#include <cstdint>
#include <span>

namespace rovan
{

class mkdHeldTool;

/// How verifiers see a stock, in the numbers that hosts know; see vxIRovanVerification::SetVerificationValueA.
enum class WorkpieceModel : std::uint32_t
{
    FromAbove = 1, ///< simpler: right as long as all tools stand upright on the stock and never lean
    FromAllSides = 3
};

/// Looks through the whole programme, for which it takes the machine to the start of each operation, and back.
/// @param stocks, heldTools of the machine. They are asked again in each operation
/// @returns the simpler one only when nothing speaks against it; so a check that fails decides for the other, and the
/// log tells why
[[nodiscard]] WorkpieceModel ChooseWorkpieceModel(VerifiedSimulation& simulation,
                                                  std::span<const mkdStockGeometry* const> stocks,
                                                  std::span<const mkdHeldTool* const> heldTools);

} // namespace rovan
