#include <mmedia/text/OutlineFont.h>

#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/MatrixScope.h>
#include <mmedia/text/PackedRowsScope.h>
#include <mmedia/text/characters.h>

#include <platform/Font.h>
#include <platform/GlContext.h>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

#include <algorithm>

namespace mmedia
{
namespace
{

/// Of the pictures, in pixels. Letters are rarely seen larger.
constexpr int FontHeight = 128;
/// Empty pixels around a letter, so that its edge stays soft in the smaller pictures that are made from this one.
constexpr int Border = 8;

struct Coverage
{
    platform::PixelSize size;
    std::vector<std::uint8_t> pixels;
};

Coverage AddBorder(const platform::Glyph& glyph)
{
    Coverage result{{glyph.size.width + 2 * Border, glyph.size.height + 2 * Border}, {}};
    result.pixels.resize(static_cast<std::size_t>(result.size.width) * static_cast<std::size_t>(result.size.height));
    for (int row = 0; row < glyph.size.height; ++row)
        std::copy_n(glyph.coverage.begin() + std::ptrdiff_t(row) * glyph.size.width,
                    glyph.size.width,
                    result.pixels.begin() + std::ptrdiff_t(row + Border) * result.size.width + Border);
    return result;
}

Texture MakeTexture(const Coverage& coverage)
{
    constexpr GLint sharper = -1; // than it has to be for no pixel to be left out
    Texture texture;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_LOD_BIAS, sharper);
    glTexParameteri(GL_TEXTURE_2D, GL_GENERATE_MIPMAP, GL_TRUE);
    const PackedRowsScope packedRows;
    glTexImage2D(GL_TEXTURE_2D,
                 0,
                 GL_ALPHA8,
                 coverage.size.width,
                 coverage.size.height,
                 0,
                 GL_ALPHA,
                 GL_UNSIGNED_BYTE,
                 coverage.pixels.data());
    return texture;
}

void PrepareLetters()
{
    for (const GLenum capability : {GL_CULL_FACE, GL_TEXTURE_GEN_S, GL_TEXTURE_GEN_T, GL_COLOR_LOGIC_OP})
        glDisable(capability);
    glEnable(GL_TEXTURE_2D);
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_MODULATE);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_ALPHA_TEST); // what lies around a letter hides nothing
    glAlphaFunc(GL_GREATER, 0.05f);
    glNormal3f(0, 0, 1);
}

} // namespace

OutlineFont::OutlineFont() = default;
OutlineFont::~OutlineFont() = default;

float OutlineFont::GetAdvance(const misc::vxstring& text)
{
    float advance = 0;
    const std::vector<char32_t> characters = GetCharacters(text);
    for (std::size_t i = 0; i < characters.size(); ++i)
        advance += GetFont().GetOutlineAdvance(characters[i], i + 1 < characters.size() ? characters[i + 1] : 0);
    return advance;
}

void OutlineFont::Draw(const misc::vxstring& text)
{
    const AttributeScope attributes;
    const MatrixScope textureMatrix(MatrixScope::Stack::Texture);
    glLoadIdentity();
    const MatrixScope matrix;
    PrepareLetters();

    const std::vector<char32_t> characters = GetCharacters(text);
    for (std::size_t i = 0; i < characters.size(); ++i)
    {
        const Letter& letter = GetLetter(characters[i]);
        if (letter.texture)
        {
            letter.texture->Bind();
            glBegin(GL_QUADS);
            glTexCoord2f(0, 0);
            glVertex2f(letter.left, letter.bottom);
            glTexCoord2f(1, 0);
            glVertex2f(letter.right, letter.bottom);
            glTexCoord2f(1, 1);
            glVertex2f(letter.right, letter.top);
            glTexCoord2f(0, 1);
            glVertex2f(letter.left, letter.top);
            glEnd();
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
    const std::uint64_t shareGroup = platform::GlContext::GetCurrent().GetShareGroup();
    if (shareGroup != m_shareGroup)
        m_letters.clear();
    m_shareGroup = shareGroup;

    const auto known = m_letters.find(character);
    return known != m_letters.end()
               ? known->second
               : m_letters.emplace(character, MakeLetter(GetFont().GetGlyph(character))).first->second;
}

OutlineFont::Letter OutlineFont::MakeLetter(const platform::Glyph& glyph) const
{
    if (glyph.size.IsEmpty())
        return {};
    const float pixel = m_font->GetOutlineAdvance(U'M') / static_cast<float>(m_font->GetAdvance(U'M'));
    const Coverage coverage = AddBorder(glyph);
    const int left = glyph.left - Border;
    const int bottom = glyph.bottom - Border;
    return {.texture = MakeTexture(coverage),
            .left = pixel * static_cast<float>(left),
            .bottom = pixel * static_cast<float>(bottom),
            .right = pixel * static_cast<float>(left + coverage.size.width),
            .top = pixel * static_cast<float>(bottom + coverage.size.height)};
}

} // namespace mmedia
