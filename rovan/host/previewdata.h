#pragma once

#include <platform/Image.h>

#include <string>

/// Four small pictures in one text, as hosts keep it beside their documents: the square in the middle of the view, 32,
/// 48, 96 and 256 pixels wide, each as blue, green, red and alpha from its lowest row on.
/// @param view not empty
[[nodiscard]] std::string MakePreviewData(const platform::Image& view);
