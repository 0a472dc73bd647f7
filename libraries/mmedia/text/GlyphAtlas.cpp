#include <mmedia/text/GlyphAtlas.h>

#include <mmedia/text/PackedRowsScope.h>

#include <GL/gl.h>

#include <algorithm>

namespace mmedia
{
namespace
{

Texture MakeTexture()
{
    Texture texture;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glTexImage2D(GL_TEXTURE_2D,
                 0,
                 GL_ALPHA8,
                 GlyphAtlas::PageSize,
                 GlyphAtlas::PageSize,
                 0,
                 GL_ALPHA,
                 GL_UNSIGNED_BYTE,
                 nullptr);
    return texture;
}

/// Into the texture that is bound.
void Upload(const GlyphAtlas::Letter& letter, const std::vector<std::uint8_t>& coverage)
{
    const PackedRowsScope packedRows;
    glTexSubImage2D(
        GL_TEXTURE_2D, 0, letter.x, letter.y, letter.width, letter.height, GL_ALPHA, GL_UNSIGNED_BYTE, coverage.data());
}

} // namespace

const GlyphAtlas::Letter& GlyphAtlas::GetLetter(std::size_t fontKey, const platform::Font& font, char32_t character)
{
    const Key key{fontKey, character};
    if (const auto known = m_letters.find(key); known != m_letters.end())
        return known->second;

    const platform::Glyph glyph = font.GetGlyph(character);
    Letter letter;
    if (!glyph.size.IsEmpty() && glyph.size.width <= PageSize && glyph.size.height <= PageSize)
    {
        letter = {.width = glyph.size.width, .height = glyph.size.height, .left = glyph.left, .bottom = glyph.bottom};
        Place(letter);
        BindTexture(letter);
        Upload(letter, glyph.coverage);
    }
    return m_letters.emplace(key, letter).first->second;
}

void GlyphAtlas::Place(Letter& letter)
{
    for (letter.page = 0; letter.page < m_pages.size(); ++letter.page)
        if (FindPlace(m_pages[letter.page], letter))
            return;
    FindPlace(m_pages.emplace_back(Page{.texture = MakeTexture()}), letter);
}

bool GlyphAtlas::FindPlace(Page& page, Letter& letter)
{
    const bool startsRow = page.penX + letter.width > PageSize;
    const std::int32_t x = startsRow ? 0 : page.penX;
    const std::int32_t y = startsRow ? page.rowY + page.rowHeight : page.rowY;
    if (y + letter.height > PageSize)
        return false;

    letter.x = x;
    letter.y = y;
    page.penX = x + letter.width;
    page.rowY = y;
    page.rowHeight = startsRow ? letter.height : std::max(page.rowHeight, letter.height);
    return true;
}

void GlyphAtlas::Clear()
{
    m_letters.clear();
    m_pages.clear();
}

} // namespace mmedia
