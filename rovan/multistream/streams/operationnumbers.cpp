/*
 * Picks the number that identifies an operation, where a unique number of 0 or -1 counts as none,
 * and derives the displayed one.
 */
#include <rovan/multistream/streams/operationnumbers.h>

std::int32_t GetOperationNumber(const vxRovanCADCAMInputOperation& operation) noexcept
{
    const std::int32_t unique = operation.GetUniqueNumber();
    return unique == 0 || unique == -1 ? operation.GetNumber() : unique;
}

std::int32_t GetDisplayNumber(std::int32_t operationNumber) noexcept
{
    // -20000 / -10000 gives 2.
    return operationNumber >= 0 ? operationNumber : operationNumber / -10000;
}

std::int32_t GetDisplayNumber(const vxRovanCADCAMInputOperation& operation) noexcept
{
    return GetDisplayNumber(GetOperationNumber(operation));
}
