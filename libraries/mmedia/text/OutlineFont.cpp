/*
 * Writes texts as flat pictures in the space of the scene. Each letter comes from an atlas made
 * for scaling and is placed along x by the font's outline advances, while the pixels of its
 * picture are converted to the same unit. Font and atlas are kept between calls.
 */
#include <mmedia/text/OutlineFont.h>

#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/GlyphAtlas.h>
#include <mmedia/text/MatrixScope.h>
#include <mmedia/text/characters.h>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

namespace mmedia
{
namespace
{

/// Of the pictures, in pixels. Letters are rarely seen larger.
constexpr int FontHeight = 128;

// Lighting stays as the caller set it, which is why a normal is given here.
void PrepareOutlines()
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

OutlineFont::OutlineFont() : m_atlas(std::make_unique<GlyphAtlas>(GlyphAtlas::Use::Scaled)) {}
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
    // The texture scope left its own stack current. The caller's model-view matrix is used as it
    // is and places the text.
    glMatrixMode(GL_MODELVIEW);
    PrepareOutlines();
    m_atlas->Prepare();
    const std::vector<char32_t> characters = GetCharacters(text);
    std::vector<GlyphAtlas::PlacedLetter> letters;
    float x = 0;
    for (std::size_t i = 0; i < characters.size(); ++i)
    {
        // There is only one font, so its key is always 0.
        letters.push_back({&m_atlas->GetLetter(0, GetFont(), characters[i]), {x, 0, 0}, {}});
        x += GetFont().GetOutlineAdvance(characters[i], i + 1 < characters.size() ? characters[i + 1] : 0);
    }
    // The length of one picture pixel in the unit of the outlines, from one letter measured both
    // ways: an advance of 0.8 that takes 100 pixels would give 0.008.
    const float pixelLength = GetFont().GetOutlineAdvance(U'M') / static_cast<float>(GetFont().GetAdvance(U'M'));
    m_atlas->Draw(std::move(letters), pixelLength);
}

void OutlineFont::UploadLetters()
{
    m_atlas->Upload();
}

const platform::Font& OutlineFont::GetFont()
{
    if (!m_font)
        m_font = std::make_unique<platform::Font>(u"Arial", FontHeight, platform::Font::Weight::Bold);
    return *m_font;
}

} // namespace mmedia
