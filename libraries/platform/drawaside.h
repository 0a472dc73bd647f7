#pragma once

#include <platform/GlContext.h>

#include <functional>

namespace platform
{

/// Has another thread draw with the context while the caller goes on. It waits for what was begun so before.
///
/// All contexts that are made here share what they draw. So until that is done, none of them becomes that of a thread:
/// whoever wants one waits, and may then change and delete whatever he likes.
/// @param context one of ours, which no thread has
/// @param draw raises nothing
void DrawAside(const GlContext& context, std::function<void()> draw);

[[nodiscard]] bool IsDrawingAside() noexcept;

/// Returns when it is done; at once on the thread that does it.
void AwaitDrawingAside() noexcept;

} // namespace platform
