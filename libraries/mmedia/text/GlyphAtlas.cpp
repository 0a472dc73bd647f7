/*
 * Collects pictures of letters in square pages in memory, copies changed pages to textures and
 * draws texts as textured rectangles. A letter is rendered and placed when it is first asked for,
 * and found by font key and character afterwards. Callers use Prepare, then GetLetter for each
 * character, then Draw, which uploads new letters before it uses the textures. Pointers to letters
 * hold until the atlas is cleared, which Prepare does when the share group of the context has
 * changed.
 */
#include <mmedia/text/GlyphAtlas.h>

#include <mmedia/text/PackedRowsScope.h>
#include <mmedia/text/recording.h>

#include <platform/GlContext.h>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

#include <algorithm>
#include <utility>

namespace mmedia
{
namespace
{

/// Pixels along each side of a texture.
constexpr std::int32_t PageSize = 1024;

/// Empty pixels around each letter: it stays apart from its neighbours in the smaller pictures that OpenGL makes.
constexpr std::int32_t Border = 8;

// Moves left and bottom along with the edge, so the visible part stays where it was. A glyph of 10
// by 12 with left 1 becomes 26 by 28 with left -7.
platform::Glyph AddBorder(const platform::Glyph& glyph)
{
    platform::Glyph result{.size = {glyph.size.width + 2 * Border, glyph.size.height + 2 * Border},
                           .left = glyph.left - Border,
                           .bottom = glyph.bottom - Border,
                           .coverage = {}};
    result.coverage.resize(static_cast<std::size_t>(result.size.width) * static_cast<std::size_t>(result.size.height));
    // The resized picture is all zero, so only the inner rows are copied. With a new width of 26,
    // the first row starts at 8 * 26 + 8 = 216.
    for (std::ptrdiff_t row = 0; row < glyph.size.height; ++row)
        std::copy_n(glyph.coverage.begin() + row * glyph.size.width,
                    glyph.size.width,
                    result.coverage.begin() + (row + Border) * result.size.width + Border);
    return result;
}

void DrawLetter(const GlyphAtlas::PlacedLetter& placed, float pixelLength)
{
    const GlyphAtlas::Letter& letter = *placed.letter;
    const auto drawCorner = [&](std::int32_t x, std::int32_t y)
    {
        // Texture coordinates go from 0 to 1 over a page, so pixel 512 becomes 0.5. The first row
        // of a picture is its lowest, as y grows upwards in both calls.
        glTexCoord2f(static_cast<float>(letter.x + x) / PageSize, static_cast<float>(letter.y + y) / PageSize);
        glVertex3f(placed.pen[0] + pixelLength * static_cast<float>(letter.left + x),
                   placed.pen[1] + pixelLength * static_cast<float>(letter.bottom + y),
                   placed.pen[2]);
    };
    // Without a colour of its own, a letter takes that of the letter drawn before it, so the
    // letters of one call should all have one or all have none.
    if (placed.color)
        glColor4fv(placed.color->data());
    drawCorner(0, 0);
    drawCorner(letter.width, 0);
    drawCorner(letter.width, letter.height);
    drawCorner(0, letter.height);
}

} // namespace

void GlyphAtlas::Prepare()
{
    const std::uint64_t shareGroup = platform::GlContext::GetCurrent().GetShareGroup();
    // Names of textures mean nothing in another share group, so the pages can't be used there.
    if (shareGroup != m_shareGroup)
        Clear();
    m_shareGroup = shareGroup;
}

const GlyphAtlas::Letter& GlyphAtlas::GetLetter(std::size_t fontKey, const platform::Font& font, char32_t character)
{
    const Key key{fontKey, character};
    if (const auto known = m_letters.find(key); known != m_letters.end())
        return known->second;

    platform::Glyph glyph = font.GetGlyph(character);
    if (m_use == Use::Scaled && !glyph.size.IsEmpty())
        glyph = AddBorder(glyph);
    Letter letter;
    // Blanks and pictures larger than a page keep a width of 0. They are remembered too, but Draw
    // leaves them out.
    if (!glyph.size.IsEmpty() && glyph.size.width <= PageSize && glyph.size.height <= PageSize)
    {
        letter = {.width = glyph.size.width, .height = glyph.size.height, .left = glyph.left, .bottom = glyph.bottom};
        Place(letter);
        // Taken only after Place, which may add a page and so move the others in memory.
        Page& page = m_pages[letter.page];
        for (std::ptrdiff_t row = 0; row < letter.height; ++row)
            std::copy_n(glyph.coverage.begin() + row * letter.width,
                        letter.width,
                        page.coverage.begin() + (letter.y + row) * PageSize + letter.x);
        page.hasNewLetters = true;
    }
    return m_letters.emplace(key, letter).first->second;
}

void GlyphAtlas::Draw(std::vector<PlacedLetter> letters, float pixelLength)
{
    // Has to happen before glBegin, as textures can't be changed or bound between glBegin and
    // glEnd.
    Upload();
    const auto getPage = [](const PlacedLetter& placed) { return placed.letter->page; };
    std::erase_if(letters, [](const PlacedLetter& placed) { return placed.letter->width == 0; });
    // Brings the letters of each page together, so that a page is bound once per call. Letters of
    // the same page keep their order.
    std::ranges::stable_sort(letters, {}, getPage);
    for (auto placed = letters.begin(); placed != letters.end();)
    {
        const std::size_t page = getPage(*placed);
        m_pages[page].texture.Bind();
        glBegin(GL_QUADS);
        for (; placed != letters.end() && getPage(*placed) == page; ++placed)
            DrawLetter(*placed, pixelLength);
        glEnd();
    }
}

void GlyphAtlas::Place(Letter& letter)
{
    for (letter.page = 0; letter.page < m_pages.size(); ++letter.page)
        if (FindPlace(m_pages[letter.page], letter))
            return;
    // An empty page has room for whatever GetLetter lets through, so the result needs no check.
    FindPlace(m_pages.emplace_back(Page{.texture = {}, .coverage = std::vector<std::uint8_t>(PageSize * PageSize)}),
              letter);
}

// Fills rows from left to right and changes nothing on failure. With penX 1000 and a width of 30,
// 1030 exceeds 1024, so a new row starts below the current one. The current row may still grow in
// height, because nothing lies below it yet.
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

void GlyphAtlas::Upload()
{
    // The marks for new letters stay set, so a later call still uploads them.
    if (IsRecording())
        return;
    for (Page& page : m_pages)
        if (std::exchange(page.hasNewLetters, false))
            Upload(page);
}

void GlyphAtlas::Upload(Page& page) const
{
    const bool isScaled = m_use == Use::Scaled;
    page.texture.Bind();
    // Letters in Pixels mode meet the screen pixel for pixel, so the nearest one is exact and
    // smoothing would only blur them.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, isScaled ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isScaled ? GL_LINEAR : GL_NEAREST);
    if (isScaled)
    {
        constexpr GLint sharper = -1; // than it has to be for no pixel to be left out
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_LOD_BIAS, sharper);
        // Has to be set before glTexImage2D, which then makes the smaller pictures as well.
        glTexParameteri(GL_TEXTURE_2D, GL_GENERATE_MIPMAP, GL_TRUE);
    }
    const PackedRowsScope packedRows;
    // An alpha texture leaves the colour to glColor and only scales its alpha. The whole page is
    // sent, even for one new letter.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_ALPHA8, PageSize, PageSize, 0, GL_ALPHA, GL_UNSIGNED_BYTE, page.coverage.data());
}

void GlyphAtlas::Clear()
{
    m_letters.clear();
    m_pages.clear();
}

} // namespace mmedia
