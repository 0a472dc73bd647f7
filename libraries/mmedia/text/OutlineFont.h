#pragma once

#include <misc/core/vxstring.h>

#include <memory>

namespace platform
{
class Font;
}

namespace mmedia
{

class GlyphAtlas;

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
    /// Has to follow when a list of texts was recorded.
    void UploadLetters();

private:
    [[nodiscard]] const platform::Font& GetFont();

    std::unique_ptr<platform::Font> m_font; ///< loaded with the first text
    std::unique_ptr<GlyphAtlas> m_atlas;
};

} // namespace mmedia
