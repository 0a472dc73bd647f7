#pragma once

#include <rovan/presentation/vxRovanPresentationParams.h>
#include <rovan/settings/vxRovanStartUpParams.h>

/// @param path the full one
/// @throws misc::vxException for a damaged file. Names of files lead nowhere but into the folder of the program.
[[nodiscard]] vxRovanPresentationParams LoadPresentationParams(const misc::vxstring& path);

/// What the component has to know of them before it starts.
[[nodiscard]] vxRovanStartUpParams MakeStartUpParams(const vxRovanPresentationParams& presentation);
