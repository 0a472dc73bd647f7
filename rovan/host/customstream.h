#pragma once

#include <misc/core/vxstring.h>

#include <memory>

class vxIMachineStream;

constexpr char16_t CustomStreamLibrary[] = u"vxCustomStreamService.so";

/// Hosts that keep their machines elsewhere than in files put a library beside this one, vxCustomStreamService.so, with
/// the function `extern "C" vxIMachineStream* GetStreamer(misc::vxstring path)`. It makes the stream with new.
///
/// @param folder where the library may lie; ends in a backslash
/// @returns null without such a library, and when it can't be loaded, which the user is told
/// @throws exceptions::vxRovanException IncompatibleStreamService when it gives no stream
[[nodiscard]] std::unique_ptr<vxIMachineStream> OpenCustomStream(const misc::vxstring& path,
                                                                 const misc::vxstring& folder);
