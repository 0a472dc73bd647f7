/*
 * Measures texts and writes them at a fixed size in pixels, however the scene is scaled or turned.
 * Drawing projects the start of each line with the matrices and the viewport that are current,
 * then works in a projection of whole pixels and hands the letters of all lines to the atlas in
 * one batch. Fonts are created on first use and kept. Their sizes follow from the pixels per inch,
 * so a change of that drops both the fonts and the letters in the atlas.
 */
#include <mmedia/text/ArenaFonts.h>

#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/GlyphAtlas.h>
#include <mmedia/text/MatrixScope.h>
#include <mmedia/text/characters.h>

#include <misc/core/vxTokenizer.h>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace mmedia
{
namespace
{

constexpr std::int32_t OrdinaryResolution = 96;

struct FaceDescription
{
    const char16_t* family;
    std::int32_t height; ///< in pixels of an ordinary screen
    platform::Font::Weight weight = platform::Font::Weight::Normal;
};

/// In the order of ArenaFonts::Font. The first grows with the resolution.
constexpr std::array<FaceDescription, ArenaFonts::FontCount> Faces{{
    {u"Fixedsys", 0},
    {u"Arial", 32},
    {u"Fixedsys", 12},
    {u"Calibri", 20, platform::Font::Weight::Bold},
    {u"Arial", 48},
    {u"MS Sans Serif", 18, platform::Font::Weight::Bold},
    {u"MS Sans Serif", 14},
}};

using Vector = std::array<double, 4>;

/// How points get onto the screen at the moment.
class Projection
{
public:
    // Copies the matrices and the viewport, so later changes to them don't reach this object.
    Projection()
    {
        glGetDoublev(GL_MODELVIEW_MATRIX, m_modelView.data());
        glGetDoublev(GL_PROJECTION_MATRIX, m_projection.data());
        glGetIntegerv(GL_VIEWPORT, m_viewport.data());
    }

    [[nodiscard]] std::int32_t GetWidth() const { return m_viewport[2]; }
    [[nodiscard]] std::int32_t GetHeight() const { return m_viewport[3]; }

    /// Whole pixels from the lower left corner of the viewport, and the depth from -1 to 1. Nothing for a point before
    /// or behind the visible volume.
    [[nodiscard]] std::optional<std::array<float, 3>> Project(const Vector& point) const
    {
        const Vector clip = Transform(m_projection, Transform(m_modelView, point));
        // Both tests are negated so that NaN is refused as well. The left, right, upper and lower
        // bounds aren't tested, since a line that begins beside the window can still reach into
        // it.
        if (!(clip[3] > 0) || !(std::abs(clip[2]) <= clip[3]))
            return {};
        // From the range -1 to 1 to pixels: a quotient of 0.5 with a width of 800 gives (0.5 + 1)
        // / 2 * 800 = 600. Rounding keeps the letters on whole pixels.
        const auto toPixel = [&](double place, std::int32_t size)
        { return static_cast<float>(std::round((place / clip[3] + 1) / 2 * size)); };
        return std::array{
            toPixel(clip[0], GetWidth()), toPixel(clip[1], GetHeight()), static_cast<float>(clip[2] / clip[3])};
    }

private:
    using Matrix = std::array<double, 16>;

    [[nodiscard]] static Vector Transform(const Matrix& matrix, const Vector& vector)
    {
        Vector result{};
        // OpenGL stores matrices by columns: row 1 of column 3 is element 4 * 3 + 1 = 13.
        for (std::size_t row = 0; row < 4; ++row)
            for (std::size_t column = 0; column < 4; ++column)
                result[row] += matrix[4 * column + row] * vector[column];
        return result;
    }

    Matrix m_modelView{};
    Matrix m_projection{};
    std::array<GLint, 4> m_viewport{};
};

/// Letters lie over whatever there is, as opaque as they are themselves.
void PrepareLetters()
{
    // A colour logic operation would take the place of blending, and an alpha test left on by the
    // caller could drop the faint edges of letters.
    for (const GLenum capability :
         {GL_LIGHTING, GL_CULL_FACE, GL_TEXTURE_GEN_S, GL_TEXTURE_GEN_T, GL_COLOR_LOGIC_OP, GL_ALPHA_TEST})
        glDisable(capability);
    glPolygonMode(GL_FRONT_AND_BACK, GL_FILL);
    glEnable(GL_TEXTURE_2D);
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_MODULATE);
    glEnable(GL_BLEND);
    // Alpha has its own source factor. A letter of alpha 0.5 over an opaque pixel leaves 0.5 + 0.5
    // = 1; with the factor used for colours it would leave 0.75.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// Rounds down: 12 becomes 12 + 2 = 14.
std::int32_t AddFifth(std::int32_t value)
{
    return value + value / 5;
}

} // namespace

// Lets the header name the type of the fonts without including their definition.
class ArenaFonts::Face : public platform::Font
{
public:
    using platform::Font::Font;
};

ArenaFonts::ArenaFonts(std::int32_t pixelsPerInch)
    : m_pixelsPerInch(pixelsPerInch), m_atlas(std::make_unique<GlyphAtlas>(GlyphAtlas::Use::Pixels))
{
}

// Stands here because deleting the fonts and the atlas needs their complete types.
ArenaFonts::~ArenaFonts() = default;

void ArenaFonts::SetPixelsPerInch(std::int32_t pixelsPerInch)
{
    if (pixelsPerInch == m_pixelsPerInch)
        return;
    m_pixelsPerInch = pixelsPerInch;
    m_faces = {};
    // The atlas finds letters by the number of the font, not by its size, so letters of the old
    // size would go on being drawn without this.
    m_atlas->Clear();
}

std::int32_t ArenaFonts::GetPixelFactor() const noexcept
{
    // Whole steps only: 144 / 96 gives 1, 192 / 96 gives 2. Below 96 the quotient is 0 and is
    // raised to 1.
    return std::max(1, m_pixelsPerInch / OrdinaryResolution);
}

std::int32_t ArenaFonts::ScaleLength(std::int32_t length) const noexcept
{
    // Multiplying first keeps the fraction: 10 at 144 pixels per inch gives 1440 / 96 = 15, while
    // dividing first would give 10.
    return length * GetPixelsPerInch() / OrdinaryResolution;
}

ArenaFonts::Face& ArenaFonts::GetFace(Font font) const
{
    const auto index = static_cast<std::size_t>(font);
    std::unique_ptr<Face>& face = m_faces[index];
    if (!face)
    {
        const FaceDescription& description = Faces[index];
        // FixedScaled follows the resolution closely: 96 gives 1536 / 100 = 15 pixels and 144
        // gives 23. The others grow by whole factors, so Arial32 has 64 at 192 pixels per inch.
        const std::int32_t height =
            font == Font::FixedScaled ? GetPixelsPerInch() * 16 / 100 : Enlarge(description.height);
        face = std::make_unique<Face>(description.family, std::max(1, height), description.weight);
    }
    return *face;
}

std::int32_t ArenaFonts::GetLineWidth(const misc::vxstring& line, Font font) const
{
    return GetFace(font).GetWidth(line);
}

ArenaFonts::TextSize ArenaFonts::Measure(const misc::vxstring& text, Font font) const
{
    misc::vxTokenizer lines(u";", u"", true);
    lines.Tokenize(text);
    TextSize size{.lineCount = static_cast<std::int32_t>(lines.GetTokenCount())};
    // The widest line decides the width.
    for (const misc::vxstring& line : lines)
        size.width = std::max(size.width, GetLineWidth(line, font));
    size.height = size.lineCount * GetLineHeight(font);
    return size;
}

std::int32_t ArenaFonts::GetLineHeight(Font font) const
{
    // An ascent of 10 gives a step of 12 from line to line.
    return AddFifth(GetFace(font == Font::FixedScaled ? font : Font::Fixed12).GetAscent());
}

ArenaFonts::TextSize ArenaFonts::GetDigitCell(Font font) const
{
    const Face& face = GetFace(font);
    return {.width = face.GetAdvance(U'0'), .height = face.GetAscent() + face.GetDescent(), .lineCount = 1};
}

std::int32_t ArenaFonts::GetDigitHeight(Font font) const
{
    return GetFace(font).GetGlyph(U'0').size.height;
}

void ArenaFonts::Draw(const misc::vxstring& text, Font font, float x, float y, float z, const misc::vxColor& color,
                      float alpha)
{
    const TextLine line{.text = text, .x = x, .y = y, .z = z, .color = color, .alpha = alpha};
    Draw(std::span(&line, 1), font);
}

void ArenaFonts::Draw(std::span<const TextLine> lines, Font font)
{
    // Has to come first, as the scopes below replace the matrices that it reads.
    const Projection projection;
    // glOrtho refuses a range without extent.
    if (projection.GetWidth() <= 0 || projection.GetHeight() <= 0)
        return;

    const AttributeScope attributes(GL_ENABLE_BIT | GL_TEXTURE_BIT | GL_COLOR_BUFFER_BIT | GL_CURRENT_BIT |
                                    GL_POLYGON_BIT);
    // Each scope makes its own stack the current one, so the glLoadIdentity after it meets the
    // right matrix. They are undone in reverse order at the end.
    const MatrixScope textureMatrix(MatrixScope::Stack::Texture);
    glLoadIdentity();
    const MatrixScope projectionMatrix(MatrixScope::Stack::Projection);
    glLoadIdentity();
    // With near at 1 and far at -1, z passes through unchanged, so letters have the same depth as
    // the projected point.
    glOrtho(0, projection.GetWidth(), 0, projection.GetHeight(), 1, -1); // z is the depth
    const MatrixScope modelViewMatrix;
    glLoadIdentity();
    PrepareLetters();

    // Has to precede GetLetter, as it may empty the atlas and leave pointers to its letters
    // dangling.
    m_atlas->Prepare();
    const Face& face = GetFace(font);
    std::vector<GlyphAtlas::PlacedLetter> letters;
    for (const TextLine& line : lines)
    {
        std::optional<std::array<float, 3>> pen = projection.Project({line.x, line.y, line.z, 1});
        if (!pen)
            continue;
        const std::array color{line.color.GetRed(), line.color.GetGreen(), line.color.GetBlue(), line.alpha};
        const std::vector<char32_t> characters = GetCharacters(line.text);
        for (std::size_t i = 0; i < characters.size(); ++i)
        {
            letters.push_back({&m_atlas->GetLetter(static_cast<std::size_t>(font), face, characters[i]), *pen, color});
            // The following character, or 0 after the last, is passed too, so that the step can
            // depend on the pair.
            const char32_t next = i + 1 < characters.size() ? characters[i + 1] : 0;
            (*pen)[0] += static_cast<float>(face.GetAdvance(characters[i], next));
        }
    }
    // One unit of this projection is one pixel, hence the length 1.
    m_atlas->Draw(std::move(letters), 1);
}

} // namespace mmedia
