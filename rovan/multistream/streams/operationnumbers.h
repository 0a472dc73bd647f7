#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <cstdint>

/// Streams, markers and spindles name an operation by its unique number or, where it has none, by its number.
[[nodiscard]] std::int32_t GetOperationNumber(const vxRovanCADCAMInputOperation& operation) noexcept;

/// The number that users know. Hosts count down from -10000 in steps of as many where they split an operation.
[[nodiscard]] std::int32_t GetDisplayNumber(std::int32_t operationNumber) noexcept;
[[nodiscard]] std::int32_t GetDisplayNumber(const vxRovanCADCAMInputOperation& operation) noexcept;
