#pragma once

#include <misc/core/vxstring.h>

/// For what hosts may call, but this version doesn't have.
/// @param name what it is that isn't there
/// @throws exceptions::vxRovanException NotAvailable
[[noreturn]] void ThrowNotAvailable(const misc::vxstring& name);
