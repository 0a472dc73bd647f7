#include <mmedia/text/OutlineFont.h>

#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/MatrixScope.h>
#include <mmedia/text/triangulateoutline.h>

#include <platform/Font.h>

#include <GL/gl.h>

namespace mmedia
{
namespace
{

/// Outlines are the same in any size.
constexpr int FontHeight = 64;

void DrawPoints(GLenum primitive, const std::vector<std::array<float, 2>>& points)
{
    glBegin(primitive);
    for (const auto& point : points)
        glVertex2fv(point.data());
    glEnd();
}

/// Whether the edges of polygons are jagged.
bool IsPlainTarget()
{
    GLint buffers = 0;
    glGetIntegerv(GL_SAMPLE_BUFFERS, &buffers);
    return buffers == 0 || !glIsEnabled(GL_MULTISAMPLE);
}

/// Lines along the edges of letters then soften them.
void PrepareSoftLines()
{
    glEnable(GL_LINE_SMOOTH);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
    glLineWidth(1);
}

} // namespace

OutlineFont::OutlineFont() = default;
OutlineFont::~OutlineFont() = default;

float OutlineFont::GetAdvance(const misc::vxstring& text)
{
    float advance = 0;
    const std::vector<char32_t> characters = platform::GetCharacters(text);
    for (std::size_t i = 0; i < characters.size(); ++i)
        advance += GetFont().GetOutlineAdvance(characters[i], i + 1 < characters.size() ? characters[i + 1] : 0);
    return advance;
}

void OutlineFont::Draw(const misc::vxstring& text)
{
    const AttributeScope attributes;
    const MatrixScope matrix;
    const bool areSoftened = IsPlainTarget();
    glDisable(GL_CULL_FACE);
    glDisable(GL_TEXTURE_2D);
    glNormal3f(0, 0, 1);

    const std::vector<char32_t> characters = platform::GetCharacters(text);
    for (std::size_t i = 0; i < characters.size(); ++i)
    {
        const Letter& letter = GetLetter(characters[i]);
        DrawPoints(GL_TRIANGLES, letter.triangles);
        if (areSoftened)
        {
            const AttributeScope lineAttributes;
            PrepareSoftLines();
            for (const Points& contour : letter.contours)
                DrawPoints(GL_LINE_LOOP, contour);
        }
        const char32_t next = i + 1 < characters.size() ? characters[i + 1] : 0;
        glTranslatef(GetFont().GetOutlineAdvance(characters[i], next), 0, 0);
    }
}

const platform::Font& OutlineFont::GetFont()
{
    if (!m_font)
        m_font = std::make_unique<platform::Font>(u"Arial", FontHeight, platform::Font::Weight::Bold);
    return *m_font;
}

const OutlineFont::Letter& OutlineFont::GetLetter(char32_t character)
{
    const auto [entry, isNew] = m_letters.try_emplace(character);
    Letter& letter = entry->second;
    if (!isNew)
        return letter;

    for (const auto& contour : GetFont().GetOutline(character).contours)
    {
        Points& points = letter.contours.emplace_back();
        for (const platform::GlyphOutline::Point& point : contour)
            points.push_back({point.x, point.y});
    }
    letter.triangles = TriangulateOutline(letter.contours);
    return letter;
}

} // namespace mmedia
