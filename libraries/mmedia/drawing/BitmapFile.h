#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <string>

namespace mmedia
{

/// The pixels of a BMP file as they lie in it: the lowest row first, blue before red, each row filled up to four bytes.
///
/// Only plain files of 8 or 24 bits for each pixel are read; the palette of the former isn't. Any other file is taken
/// for one without pixels, as is one that isn't there or ends too early.
class BitmapFile
{
public:
    BitmapFile() = default;
    explicit BitmapFile(const misc::vxstring& path);

    [[nodiscard]] std::int32_t GetWidth() const noexcept { return m_width; }
    [[nodiscard]] std::int32_t GetHeight() const noexcept { return m_height; }
    [[nodiscard]] bool IsGrey() const noexcept { return m_isGrey; }
    [[nodiscard]] const char* GetPixels() const noexcept { return m_content.data() + m_start; }

private:
    std::string m_content; ///< of the whole file
    std::size_t m_start = 0;
    std::int32_t m_width = 0;
    std::int32_t m_height = 0;
    bool m_isGrey = false;
};

} // namespace mmedia
