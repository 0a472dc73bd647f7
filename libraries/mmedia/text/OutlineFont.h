#pragma once

#include <misc/core/vxstring.h>

#include <array>
#include <map>
#include <memory>
#include <vector>

namespace platform
{
class Font;
}

namespace mmedia
{

/// Letters as flat polygons, one unit high, to be placed in space. Any text can be written, not only Latin letters.
///
/// OpenGL keeps nothing of them, so a text can be drawn in whatever context is current.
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
    using Points = std::vector<std::array<float, 2>>;

    struct Letter
    {
        Points triangles;
        std::vector<Points> contours;
    };

    [[nodiscard]] const platform::Font& GetFont();
    [[nodiscard]] const Letter& GetLetter(char32_t character);

    std::unique_ptr<platform::Font> m_font; ///< loaded with the first text
    std::map<char32_t, Letter> m_letters;
};

} // namespace mmedia
