#pragma once

#include <misc/core/vxstring.h>

/// Where the library lies that cuts the stocks. The verification says so when it has found it; any thread may ask.
[[nodiscard]] misc::vxstring GetVerifierLibraryPath();
void SetVerifierLibraryPath(const misc::vxstring& path);
