#pragma once

#include <mmedia/text/Texture.h>

#include <misc/core/vxstring.h>

#include <map>
#include <memory>
#include <optional>

namespace platform
{
class Font;
struct Glyph;
}

namespace mmedia
{

/// Flat letters to be placed in space, capitals about 0.7 high. Any text can be written, not only Latin letters.
///
/// They are pictures, whose edges stay smooth when they are small or turned.
class OutlineFont
{
public:
    OutlineFont();
    ~OutlineFont();
    OutlineFont(const OutlineFont&) = delete;
    OutlineFont& operator=(const OutlineFont&) = delete;

    /// How far a text reaches along x.
    [[nodiscard]] float GetAdvance(const misc::vxstring& text);

    /// Draws along x from where the model-view matrix stands, in the current colour.
    void Draw(const misc::vxstring& text);

private:
    /// The corners of its picture, from the pen.
    struct Letter
    {
        std::optional<Texture> texture; ///< none for a blank
        float left = 0;
        float bottom = 0;
        float right = 0;
        float top = 0;
    };

    [[nodiscard]] const platform::Font& GetFont();
    [[nodiscard]] const Letter& GetLetter(char32_t character);
    [[nodiscard]] Letter MakeLetter(const platform::Glyph& glyph) const;

    std::unique_ptr<platform::Font> m_font; ///< loaded with the first text
    std::map<char32_t, Letter> m_letters;
    std::uint64_t m_shareGroup = 0; ///< of the contexts that know the letters
};

} // namespace mmedia
