#pragma once

#include <mmedia/text/Texture.h>

#include <platform/Font.h>

#include <compare>
#include <cstdint>
#include <map>
#include <vector>

namespace mmedia
{

/// Keeps the letters that were drawn in textures. Each is made and sent to OpenGL once.
class GlyphAtlas
{
public:
    /// Where a letter lies, in pixels of its texture, and where it is put.
    struct Letter
    {
        std::size_t page = 0;
        std::int32_t x = 0;
        std::int32_t y = 0;
        std::int32_t width = 0; ///< 0 for a blank
        std::int32_t height = 0;
        std::int32_t left = 0; ///< from the pen
        std::int32_t bottom = 0;
    };

    /// Pixels along each side of a texture.
    static constexpr std::int32_t PageSize = 512;

    /// @param fontKey tells the fonts apart
    [[nodiscard]] const Letter& GetLetter(std::size_t fontKey, const platform::Font& font, char32_t character);
    void BindTexture(const Letter& letter) const { m_pages[letter.page].texture.Bind(); }

    void Clear();

private:
    struct Key
    {
        std::size_t font;
        char32_t character;
        auto operator<=>(const Key&) const = default;
    };
    /// Letters stand side by side in rows.
    struct Page
    {
        Texture texture;
        std::int32_t penX = 0;
        std::int32_t rowY = 0;
        std::int32_t rowHeight = 0;
    };

    void Place(Letter& letter);
    /// False when the page is full.
    static bool FindPlace(Page& page, Letter& letter);

    std::map<Key, Letter> m_letters;
    std::vector<Page> m_pages;
};

} // namespace mmedia
