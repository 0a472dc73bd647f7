/*
 * Turns characters into widths, pixel coverage and outlines by means of FreeType. A Font opens the
 * first usable file as its Face; the methods load characters into that face's single glyph slot
 * and copy out what they need before the next load replaces it. A mutex guards only the opening
 * and closing of faces, not the loading or the remembered advances, so two threads must not use
 * one font at once. Without a face the methods return plain estimates or empty results.
 */
#include <platform/Font.h>

#include <platform/fontfiles.h>
#include <platform/lasting.h>
#include <platform/systemerror.h>
#include <platform/text.h>

#include <algorithm>
#include <cmath>
#include <ft2build.h>
#include <map>
#include <mutex>
#include <utility>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace platform
{
namespace
{

constexpr int Fraction = 64; ///< FreeType counts in such parts of a pixel

/// Opens and closes faces, one at a time. Each is then used by the thread that has the font.
struct Library
{
    Library()
    {
        if (FT_Init_FreeType(&handle) != 0)
            ThrowError(ENOMEM, "FT_Init_FreeType");
    }

    FT_Library handle = nullptr;
    std::mutex mutex;
};

bool IsFixedWidthFamily(std::u16string_view family)
{
    constexpr std::u16string_view Names[] = {u"Fixedsys", u"Courier", u"Courier New", u"Consolas", u"Terminal"};
    return std::ranges::any_of(Names, [family](std::u16string_view name) { return EqualsIgnoringCase(name, family); });
}

/// "Fixedsys" has one size of its own. Smaller letters of one width can't be read for long.
int GetReadableHeight(const FontKind& kind, int height)
{
    constexpr int SmallestFixedWidth = 15;
    // Consolas of 12 pixels becomes 15, while Arial stays at 12; for such other families a height
    // below 1 becomes 1.
    return std::max(height, kind.isFixedWidth ? SmallestFixedWidth : 1);
}

/// Turns the curves of an outline into short lines.
class OutlineTracer
{
public:
    explicit OutlineTracer(float unit) : m_unit(unit) {}

    // Moves its result out at the end, so a tracer serves for one outline only.
    [[nodiscard]] GlyphOutline Trace(FT_Outline& outline)
    {
        // FreeType takes plain functions and hands them the tracer as a pointer. The two zeros
        // leave the coordinates unshifted.
        constexpr FT_Outline_Funcs Steps = {&MoveTo, &LineTo, &ConicTo, &CubicTo, 0, 0};
        FT_Outline_Decompose(&outline, &Steps, this);
        for (auto& contour : m_outline.contours)
            if (contour.size() > 1 && AreSame(contour.front(), contour.back()))
                contour.pop_back();
        // Fewer than three points enclose no area.
        std::erase_if(m_outline.contours, [](const auto& contour) { return contour.size() < 3; });
        return std::move(m_outline);
    }

private:
    using Point = GlyphOutline::Point;

    [[nodiscard]] static bool AreSame(const Point& left, const Point& right)
    {
        return left.x == right.x && left.y == right.y;
    }
    [[nodiscard]] Point Convert(const FT_Vector* point) const
    {
        return {static_cast<float>(point->x) / m_unit, static_cast<float>(point->y) / m_unit};
    }
    [[nodiscard]] static Point Mix(const Point& from, const Point& to, float part)
    {
        return {from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part};
    }

    void Add(const Point& point)
    {
        // Skips edges without length. MoveTo must have begun the contour, as back() needs a point
        // there.
        if (!AreSame(m_outline.contours.back().back(), point))
            m_outline.contours.back().push_back(point);
    }

    /// @param bulge how far the curve lies from a straight line
    template <class Curve>
    void AddCurve(float bulge, Curve curve)
    {
        constexpr float Tolerance = 0.001F; // a tenth of a pixel for letters of 100
        // Cutting a curve into n pieces divides its distance from the lines by about n². A bulge
        // of 0.01 is 10 times the tolerance, and the root 3.16 gives 4 steps. A bulge of 0 still
        // needs one step to reach the end point; 32 bounds the work for huge curves.
        const int steps = std::clamp(static_cast<int>(std::ceil(std::sqrt(bulge / Tolerance))), 1, 32);
        for (int step = 1; step <= steps; ++step)
            Add(curve(static_cast<float>(step) / static_cast<float>(steps)));
    }

    // Begins a contour with its first point, from which the next step continues. Like the other
    // steps it returns 0, since anything else would stop FreeType's walk.
    static int MoveTo(const FT_Vector* to, void* tracer)
    {
        auto& self = *static_cast<OutlineTracer*>(tracer);
        self.m_outline.contours.push_back({self.Convert(to)});
        return 0;
    }

    static int LineTo(const FT_Vector* to, void* tracer)
    {
        auto& self = *static_cast<OutlineTracer*>(tracer);
        self.Add(self.Convert(to));
        return 0;
    }

    static int ConicTo(const FT_Vector* control, const FT_Vector* to, void* tracer)
    {
        auto& self = *static_cast<OutlineTracer*>(tracer);
        // A copy, because adding points may move the vector's storage while the curve is still
        // being computed from this one.
        const Point first = self.m_outline.contours.back().back();
        const Point middle = self.Convert(control);
        const Point last = self.Convert(to);
        // This is the distance between curve and chord at the middle. From (0, 0) to (1, 0) with
        // the control point (0.5, 0.1) it is 0.2 / 4 = 0.05, which makes 8 steps.
        const float bulge = std::hypot(first.x - 2 * middle.x + last.x, first.y - 2 * middle.y + last.y) / 4;
        self.AddCurve(bulge, [&](float part) { return Mix(Mix(first, middle, part), Mix(middle, last, part), part); });
        return 0;
    }

    static int CubicTo(const FT_Vector* control1, const FT_Vector* control2, const FT_Vector* to, void* tracer)
    {
        auto& self = *static_cast<OutlineTracer*>(tracer);
        const Point first = self.m_outline.contours.back().back();
        const Point second = self.Convert(control1);
        const Point third = self.Convert(control2);
        const Point last = self.Convert(to);
        // The larger bend at the two control points, not divided, exceeds the true distance from
        // the chord, so the steps are rather too many than too few.
        const float bulge = std::max(std::hypot(first.x - 2 * second.x + third.x, first.y - 2 * second.y + third.y),
                                     std::hypot(second.x - 2 * third.x + last.x, second.y - 2 * third.y + last.y));
        self.AddCurve(bulge,
                      [&](float part)
                      {
                          // Repeated mixing gives the point on the curve; this mix is shared by
                          // both halves of the next round.
                          const Point middle = Mix(second, third, part);
                          return Mix(Mix(Mix(first, second, part), middle, part),
                                     Mix(middle, Mix(third, last, part), part),
                                     part);
                      });
        return 0;
    }

    // The font's design units per em: with 2048 of them, a height of 1434 becomes 0.7.
    const float m_unit;
    GlyphOutline m_outline;
};

} // namespace

class Font::Face
{
public:
    // Tries the files in their order. When none will do, the face stays null, which is no error.
    Face(const std::vector<std::string>& files, int height) : m_height(height)
    {
        for (const std::string& file : files)
            if (Open(file))
                return;
    }

    ~Face() { Close(); }
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    /// Null for a font without letters.
    [[nodiscard]] FT_Face Get() const noexcept { return m_face; }
    [[nodiscard]] int GetHeight() const noexcept { return m_height; }

    /// @param flags as FreeType has them
    [[nodiscard]] FT_GlyphSlot Load(char32_t character, FT_Int32 flags) const
    {
        // The slot belongs to the face and is overwritten by the next load, so callers read it at
        // once.
        return m_face != nullptr && FT_Load_Char(m_face, character, flags) == 0 ? m_face->glyph : nullptr;
    }

    /// @param mode in which unit
    [[nodiscard]] FT_Pos GetKerning(char32_t character, char32_t next, FT_Kerning_Mode mode) const
    {
        // Stays 0 for a last character, for a face without kerning and when FreeType fails.
        FT_Vector distance{};
        if (next != 0 && m_face != nullptr && FT_HAS_KERNING(m_face))
            FT_Get_Kerning(
                m_face, FT_Get_Char_Index(m_face, character), FT_Get_Char_Index(m_face, next), mode, &distance);
        return distance.x;
    }

    // Holds them without kerning, which depends on the next character too.
    std::map<char32_t, int> advances; ///< those asked for by now: texts are measured in every frame

private:
    /// False for what is no font, and for fonts of symbols or of one size only.
    bool Open(const std::string& file)
    {
        auto& library = GetLasting<Library>();
        {
            // Opening and closing change the library object that all faces share. The lock ends
            // with this block, since Close below takes the same mutex and would otherwise wait for
            // itself forever.
            const std::lock_guard lock(library.mutex);
            if (FT_New_Face(library.handle, file.c_str(), 0, &m_face) != 0)
                m_face = nullptr;
        }
        if (m_face != nullptr && FT_IS_SCALABLE(m_face) && FT_Get_Char_Index(m_face, U'M') != 0)
        {
            // Asks for the span from ascender to descender, in 64ths: 20 pixels are 1280. The
            // width of 0 follows the height.
            FT_Size_RequestRec size{FT_SIZE_REQUEST_TYPE_REAL_DIM, 0, FT_Long{m_height} * Fraction, 0, 0};
            FT_Request_Size(m_face, &size);
            return true;
        }
        Close();
        return false;
    }

    void Close()
    {
        if (m_face == nullptr)
            return;
        const std::lock_guard lock(GetLasting<Library>().mutex);
        FT_Done_Face(std::exchange(m_face, nullptr));
    }

    const int m_height;
    FT_Face m_face = nullptr;
};

Font::Font(std::u16string_view family, int height, Weight weight)
{
    const FontKind kind{.isFixedWidth = IsFixedWidthFamily(family), .isBold = weight == Weight::Bold};
    // The raised height goes into the face, so the estimates for a missing font use it too.
    m_face = std::make_unique<Face>(ListFontFiles(kind), GetReadableHeight(kind, height));
}

Font::Font(const std::vector<std::string>& files, int height) : m_face(std::make_unique<Face>(files, height)) {}

// These are defaulted here, where Face is complete, as the unique_ptr must be able to delete it.
Font::Font(Font&&) noexcept = default;
Font& Font::operator=(Font&&) noexcept = default;
Font::~Font() = default;

int Font::GetAscent() const noexcept
{
    const FT_Face face = m_face->Get();
    // Adding half a pixel rounds to the nearest: 1000 / 64 is 15.6 and gives 16. Without a face
    // the ascent is the whole height and the descent 0, so their sum still fits.
    return face == nullptr ? m_face->GetHeight()
                           : static_cast<int>((face->size->metrics.ascender + Fraction / 2) / Fraction);
}

int Font::GetDescent() const noexcept
{
    const FT_Face face = m_face->Get();
    // FreeType counts the descender upwards, so it is negative below the line: -230 gives 4.
    return face == nullptr ? 0 : static_cast<int>((-face->size->metrics.descender + Fraction / 2) / Fraction);
}

bool Font::IsFixedWidth() const noexcept
{
    // Without a face each character gets the same advance, so that counts as fixed.
    return m_face->Get() == nullptr || FT_IS_FIXED_WIDTH(m_face->Get());
}

int Font::GetAdvance(char32_t character, char32_t next) const
{
    auto known = m_face->advances.find(character);
    if (known == m_face->advances.end())
    {
        const FT_GlyphSlot glyph = m_face->Load(character, FT_LOAD_DEFAULT);
        // Half the height stands in for a character that can't be loaded: 10 for a height of 20,
        // and at least 1.
        const int advance =
            glyph == nullptr ? std::max(1, m_face->GetHeight() / 2) : static_cast<int>(glyph->advance.x / Fraction);
        known = m_face->advances.emplace(character, advance).first;
    }
    return known->second + static_cast<int>(m_face->GetKerning(character, next, FT_KERNING_DEFAULT) / Fraction);
}

int Font::GetWidth(std::u16string_view text) const
{
    int width = 0;
    while (!text.empty())
    {
        const char32_t character = TakeCharacter(text);
        // A copy, so that looking at the next character doesn't take it from the text.
        std::u16string_view rest = text;
        width += GetAdvance(character, rest.empty() ? 0 : TakeCharacter(rest));
    }
    return width;
}

Glyph Font::GetGlyph(char32_t character) const
{
    const FT_GlyphSlot loaded = m_face->Load(character, FT_LOAD_RENDER);
    if (loaded == nullptr)
        return {};
    const FT_Bitmap& bitmap = loaded->bitmap;
    Glyph glyph;
    glyph.size = {static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
    glyph.left = loaded->bitmap_left;
    // FreeType gives the top edge: a letter with its top at 10 and 14 rows reaches down to -4.
    glyph.bottom = loaded->bitmap_top - glyph.size.height;
    for (int row = glyph.size.height - 1; row >= 0; --row)
    {
        // The pitch is the distance between rows in bytes and may exceed the width, so only the
        // width is copied. Going from the last row to the first puts the lowest one in front.
        const unsigned char* const first = bitmap.buffer + std::ptrdiff_t{row} * bitmap.pitch;
        glyph.coverage.insert(glyph.coverage.end(), first, first + bitmap.width);
    }
    return glyph;
}

GlyphOutline Font::GetOutline(char32_t character) const
{
    // Unscaled loading yields design units, so the result doesn't depend on this font's height.
    const FT_GlyphSlot glyph = m_face->Load(character, FT_LOAD_NO_SCALE);
    if (glyph == nullptr || glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return {};
    return OutlineTracer(static_cast<float>(m_face->Get()->units_per_EM)).Trace(glyph->outline);
}

float Font::GetOutlineAdvance(char32_t character, char32_t next) const
{
    const FT_GlyphSlot glyph = m_face->Load(character, FT_LOAD_NO_SCALE);
    if (glyph == nullptr)
        return 0.5F;
    // Both terms are in design units: 1366 with a kerning of -152 makes 1214, or 0.59 of an em of
    // 2048.
    const FT_Pos advance = glyph->advance.x + m_face->GetKerning(character, next, FT_KERNING_UNSCALED);
    return static_cast<float>(advance) / static_cast<float>(m_face->Get()->units_per_EM);
}

} // namespace platform
