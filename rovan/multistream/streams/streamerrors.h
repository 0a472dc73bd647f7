#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <initializer_list>

/// Says in the user's language why streams can't run together.
/// @throws exceptions::vxRovanException with the code and its text, in which the inserts have their places
[[noreturn]] void ThrowStreamError(std::uint32_t code, std::initializer_list<misc::vxstring> inserts = {});
