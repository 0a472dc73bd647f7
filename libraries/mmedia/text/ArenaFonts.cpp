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

/// Pixels from the lower left corner of the viewport, and the depth from -1 to 1.
struct ScreenPoint
{
    double x;
    double y;
    double depth;
};

using Matrix = std::array<double, 16>;
using Vector = std::array<double, 4>;

Vector Transform(const Matrix& matrix, const Vector& vector)
{
    Vector result{};
    for (std::size_t row = 0; row < 4; ++row)
        for (std::size_t column = 0; column < 4; ++column)
            result[row] += matrix[4 * column + row] * vector[column];
    return result;
}

/// Nothing for a point before or behind the visible volume, and without a viewport.
std::optional<ScreenPoint> Project(const Vector& point, const std::array<GLint, 4>& viewport)
{
    Matrix modelView{};
    Matrix projection{};
    glGetDoublev(GL_MODELVIEW_MATRIX, modelView.data());
    glGetDoublev(GL_PROJECTION_MATRIX, projection.data());
    const Vector clip = Transform(projection, Transform(modelView, point));
    const bool isVisible = clip[3] > 0 && std::abs(clip[2]) <= clip[3];
    if (!isVisible || viewport[2] <= 0 || viewport[3] <= 0)
        return {};
    return ScreenPoint{
        (clip[0] / clip[3] + 1) / 2 * viewport[2], (clip[1] / clip[3] + 1) / 2 * viewport[3], clip[2] / clip[3]};
}

void DrawLetter(const GlyphAtlas::Letter& letter, std::int32_t x, std::int32_t y, double depth)
{
    constexpr double pixel = 1.0 / GlyphAtlas::PageSize;
    const auto drawCorner = [&](std::int32_t dx, std::int32_t dy)
    {
        glTexCoord2d((letter.x + dx) * pixel, (letter.y + dy) * pixel);
        glVertex3d(x + letter.left + dx, y + letter.bottom + dy, -depth);
    };
    drawCorner(0, 0);
    drawCorner(letter.width, 0);
    drawCorner(letter.width, letter.height);
    drawCorner(0, letter.height);
}

/// Letters lie over whatever there is, as opaque as they are themselves.
void PrepareLetters(const misc::vxColor& color, float alpha)
{
    for (const GLenum capability :
         {GL_LIGHTING, GL_CULL_FACE, GL_TEXTURE_GEN_S, GL_TEXTURE_GEN_T, GL_COLOR_LOGIC_OP, GL_ALPHA_TEST})
        glDisable(capability);
    glPolygonMode(GL_FRONT_AND_BACK, GL_FILL);
    glEnable(GL_TEXTURE_2D);
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_MODULATE);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glColor4f(color.GetRed(), color.GetGreen(), color.GetBlue(), alpha);
}

std::int32_t AddFifth(std::int32_t value)
{
    return value + value / 5;
}

} // namespace

class ArenaFonts::Face : public platform::Font
{
public:
    using platform::Font::Font;
};

ArenaFonts::ArenaFonts(std::int32_t pixelsPerInch)
    : m_pixelsPerInch(pixelsPerInch), m_atlas(std::make_unique<GlyphAtlas>())
{
}

ArenaFonts::~ArenaFonts() = default;

void ArenaFonts::SetPixelsPerInch(std::int32_t pixelsPerInch)
{
    if (pixelsPerInch == m_pixelsPerInch)
        return;
    m_pixelsPerInch = pixelsPerInch;
    m_faces = {};
    m_atlas->Clear();
}

std::int32_t ArenaFonts::GetPixelFactor() const noexcept
{
    return std::max(1, m_pixelsPerInch / OrdinaryResolution);
}

ArenaFonts::Face& ArenaFonts::GetFace(Font font) const
{
    const auto index = static_cast<std::size_t>(font);
    std::unique_ptr<Face>& face = m_faces[index];
    if (!face)
    {
        const FaceDescription& description = Faces[index];
        const std::int32_t height =
            font == Font::FixedScaled ? m_pixelsPerInch * 16 / 100 : description.height * GetPixelFactor();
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
    for (const misc::vxstring& line : lines)
        size.width = std::max(size.width, GetLineWidth(line, font));
    size.height = size.lineCount * GetLineHeight(font);
    return size;
}

std::int32_t ArenaFonts::GetLineHeight(Font font) const
{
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
    std::array<GLint, 4> viewport{};
    glGetIntegerv(GL_VIEWPORT, viewport.data());
    const std::optional<ScreenPoint> start = Project({x, y, z, 1}, viewport);
    if (!start)
        return;

    const AttributeScope attributes(GL_ENABLE_BIT | GL_TEXTURE_BIT | GL_COLOR_BUFFER_BIT | GL_CURRENT_BIT |
                                    GL_POLYGON_BIT);
    const MatrixScope texture(MatrixScope::Stack::Texture);
    glLoadIdentity();
    const MatrixScope projection(MatrixScope::Stack::Projection);
    glLoadIdentity();
    glOrtho(0, viewport[2], 0, viewport[3], -1, 1);
    const MatrixScope modelView;
    glLoadIdentity();
    PrepareLetters(color, alpha);

    const Face& face = GetFace(font);
    const auto baseline = static_cast<std::int32_t>(std::lround(start->y));
    auto pen = static_cast<std::int32_t>(std::lround(start->x));
    const std::vector<char32_t> characters = GetCharacters(text);
    for (std::size_t i = 0; i < characters.size(); ++i)
    {
        const GlyphAtlas::Letter& letter = m_atlas->GetLetter(static_cast<std::size_t>(font), face, characters[i]);
        if (letter.width > 0)
        {
            m_atlas->BindTexture(letter);
            glBegin(GL_QUADS);
            DrawLetter(letter, pen, baseline, start->depth);
            glEnd();
        }
        pen += face.GetAdvance(characters[i], i + 1 < characters.size() ? characters[i + 1] : 0);
    }
}

} // namespace mmedia
