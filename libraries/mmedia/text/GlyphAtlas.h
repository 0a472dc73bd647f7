#pragma once

#include <mmedia/text/Texture.h>

#include <platform/Font.h>

#include <array>
#include <compare>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

namespace mmedia
{

/// Keeps the letters that were drawn in a few textures, so that whole texts are drawn in one go.
class GlyphAtlas
{
public:
    enum class Use
    {
        Pixels, ///< letters are drawn as large as they are, at whole pixels
        Scaled  ///< they are turned and drawn in any size
    };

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

    struct PlacedLetter
    {
        const Letter* letter;
        std::array<float, 3> pen;
        std::optional<std::array<float, 4>> color; ///< with alpha; empty for the current one
    };

    explicit GlyphAtlas(Use use) : m_use(use) {}

    /// Comes before the letters of a text. Where the current context knows nothing of what was drawn before, all
    /// letters are made anew.
    void Prepare();

    /// @param fontKey tells the fonts apart
    [[nodiscard]] const Letter& GetLetter(std::size_t fontKey, const platform::Font& font, char32_t character);

    /// @param pixelLength how large a pixel of a letter gets in the current projection
    void Draw(std::vector<PlacedLetter> letters, float pixelLength);

    /// Gives OpenGL the letters that are new, as drawing does. While it records a list it would take them again each
    /// time that the list is drawn, so this has to be called afterwards.
    void Upload();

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
        std::vector<std::uint8_t> coverage; ///< of its pixels
        bool hasNewLetters = false;
        std::int32_t penX = 0;
        std::int32_t rowY = 0;
        std::int32_t rowHeight = 0;
    };

    void Place(Letter& letter);
    /// False when the page is full.
    static bool FindPlace(Page& page, Letter& letter);
    void Upload(Page& page) const;

    Use m_use;
    std::uint64_t m_shareGroup = 0; ///< of the contexts that know the textures
    std::map<Key, Letter> m_letters;
    std::vector<Page> m_pages;
};

} // namespace mmedia
