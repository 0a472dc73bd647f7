#pragma once

#include <mmedia/views/vxOpenGLViewGraphContainer.h>

#include <cstdint>
#include <functional>
#include <vector>

/// How a window is divided between up to four views.
namespace rovan
{

/// By the numbers of the layout: one view, two above each other, two side by side, three, four.
inline constexpr std::uint32_t ViewLayoutCount = 5;

/// The views that are seen, in ascending order. Without any for layout 0, whose only view is that with which the user
/// works, and for numbers that are no layout.
[[nodiscard]] std::vector<std::uint32_t> GetViewsOfLayout(std::uint32_t layout);

/// @param makeView of a number from 0 to 3
[[nodiscard]] mmedia::vxOpenGLViewGraphContainer::Root
MakeDividedViews(std::uint32_t layout,
                 const std::function<mmedia::vxOpenGLViewGraphContainer::Root(std::uint32_t)>& makeView);

/// Half of the window for each side.
[[nodiscard]] std::vector<float> GetDefaultRatios(std::uint32_t layout);

/// Of all separators, from the outer ones to the inner ones.
[[nodiscard]] std::vector<float> GetRatios(const mmedia::vxOpenGLViewGraphContainer& views);
/// Separators without a ratio stay where they are, as do those that would make a view too small.
void SetRatios(const mmedia::vxOpenGLViewGraphContainer& views, const std::vector<float>& ratios);

} // namespace rovan
