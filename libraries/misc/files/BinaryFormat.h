#pragma once

#include <concepts>
#include <type_traits>

namespace misc
{

/// Not a wchar_t, which has 4 bytes here and 2 in the files: those characters are of type char16_t.
template <class T>
concept BasicValue = std::is_arithmetic_v<T> && !std::same_as<T, wchar_t>;

/// How a file stores its basic values. As it stands, it is what vxBOBasicTypes writes; old files differ.
struct BinaryFormat
{
    bool narrow = false;     ///< an int has 2 bytes and a double 4
    bool wideStrings = true; ///< a character has 2 bytes; else 1
    bool longSizes = true;   ///< a size has 8 bytes; else as many as an int
};

} // namespace misc
