#pragma once

#include <misc/core/vxstring.h>

/// For what hosts may call, but a picture that they draw themselves does not have.
/// @param name what it is that isn't there
/// @throws exceptions::vxRovanException NotAvailable
[[noreturn]] void ThrowNotAvailable(const misc::vxstring& name);
