#pragma once

#include <string_view>

namespace pack
{

/// The program of apps/extractor. With a package behind it, it is a self-extracting one.
[[nodiscard]] std::string_view GetExtractorImage() noexcept;

} // namespace pack
