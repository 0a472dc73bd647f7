#pragma once

#include <platform/Image.h>

#include <optional>
#include <string>
#include <string_view>

namespace platform
{

/// Reads PNG, JPEG, BMP, GIF (its first picture) and TGA. Grey becomes 24 bits, or 32 with alpha.
/// @returns nothing for what is none of these, is damaged, or has more than 32767 pixels in a row or a column
[[nodiscard]] std::optional<Image> DecodeImage(std::string_view bytes);

/// The same from a file.
/// @returns nothing, too, when the file can't be read
[[nodiscard]] std::optional<Image> LoadImage(std::u16string_view path);

/// @param mimeType exactly "image/png", "image/jpeg" or "image/bmp"
/// @returns nothing for other types, and for an empty picture
[[nodiscard]] std::optional<std::string> EncodeImage(const Image& image, std::u16string_view mimeType);

/// Writes the picture as a file. A file of that name stays as it was until the new one is whole.
/// @returns false, and no file is written, where EncodeImage gives nothing
/// @throws std::system_error when the file can't be written
bool SaveImage(const Image& image, std::u16string_view path, std::u16string_view mimeType);

} // namespace platform
