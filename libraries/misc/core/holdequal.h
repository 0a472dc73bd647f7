#pragma once

#include <misc/core/vxAutoPointer.h>

namespace misc
{

/// Whether both pointers are empty, or both hold objects that are equal. The pointers' own == asks for the same object.
template <class T>
[[nodiscard]] bool HoldEqual(const vxAutoPointer<T>& left, const vxAutoPointer<T>& right)
{
    return left.IsNull() || right.IsNull() ? left.IsNull() == right.IsNull() : *left == *right;
}

} // namespace misc
