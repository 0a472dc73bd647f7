#pragma once

#include <mmedia/values/vxAppearanceTexture.h>

#include <misc/core/vxColor.h>

#include <cstdint>

namespace mmedia
{

/// How an object of the scene looks. Colours and sizes are taken as they are.
class ROVAN_API vxAppearance
{
public:
    void SetDefaults() { *this = {}; }

    [[nodiscard]] const misc::vxColor& GetColor() const noexcept { return m_color; }
    void SetColor(const misc::vxColor& color) noexcept { m_color = color; }

    /// Carried along with the main colour; nothing is drawn in it.
    [[nodiscard]] const misc::vxColor& GetSecondColor() const noexcept { return m_secondColor; }
    void SetSecondColor(const misc::vxColor& color) noexcept { m_secondColor = color; }

    /// What is drawn without light, such as lines, has a colour of its own.
    [[nodiscard]] const misc::vxColor& GetUnlitColor() const noexcept { return m_unlitColor; }
    void SetUnlitColor(const misc::vxColor& color) noexcept { m_unlitColor = color; }

    /// The transparency reaches from 0 for an opaque object to 1 for one that can't be seen.
    [[nodiscard]] float GetTransparency() const noexcept { return m_transparency; }

    /// @throws misc::vxRangeException<float> unless the value lies in 0 to 1; it then stays as it was
    void SetTransparency(float transparency);

    [[nodiscard]] const vxAppearanceTexture& GetTexture() const noexcept { return m_texture; }
    [[nodiscard]] vxAppearanceTexture& GetTexture() noexcept { return m_texture; }
    void SetTextureBitmapFileName(const misc::vxFileName& fileName) { m_texture.SetBitmapFileName(fileName); }

    /// What is mirrored in the object. Its intensity is the reflectivity.
    [[nodiscard]] const vxAppearanceTexture& GetReflection() const noexcept { return m_reflection; }
    [[nodiscard]] vxAppearanceTexture& GetReflection() noexcept { return m_reflection; }

    /// @throws misc::vxRangeException<float> unless the value lies in 0 to 1; it then stays as it was
    void SetReflectivity(float reflectivity) { m_reflection.SetIntensity(reflectivity); }
    void SetReflectivityBitmapFileName(const misc::vxFileName& fileName) { m_reflection.SetBitmapFileName(fileName); }

    /// Whether the back of a triangle is lit as its front is.
    [[nodiscard]] bool IsTwoSidedLighting() const noexcept { return m_isTwoSidedLighting; }
    void SetTwoSidedLighting(bool isTwoSided) noexcept { m_isTwoSidedLighting = isTwoSided; }

    /// In pixels, as is the width of lines.
    [[nodiscard]] double GetPointSize() const noexcept { return m_pointSize; }
    void SetPointSize(double size) noexcept { m_pointSize = size; }
    [[nodiscard]] double GetLineWidth() const noexcept { return m_lineWidth; }
    void SetLineWidth(double width) noexcept { m_lineWidth = width; }

    /// The lowest 16 bits of the pattern say which pixels of a line are drawn, each of them as often as the factor.
    [[nodiscard]] std::int32_t GetLineStippleFactor() const noexcept { return m_lineStippleFactor; }
    [[nodiscard]] std::int32_t GetLineStipplePattern() const noexcept { return m_lineStipplePattern; }
    void SetLineStipple(std::int32_t factor, std::int32_t pattern) noexcept;

    /// Three arrows at the object show its axes.
    [[nodiscard]] bool IsShowAxisTriad() const noexcept { return m_showsAxisTriad; }
    void SetShowAxisTriad(bool shows) noexcept { m_showsAxisTriad = shows; }

    /// The letters of x, y and z. A text that has not three characters stands for XYZ.
    [[nodiscard]] const misc::vxstring& GetAxisLetters() const noexcept { return m_axisLetters; }
    void SetAxisLetters(const misc::vxstring& letters) { m_axisLetters = letters; }

    /// Equal appearances look alike, so that what was drawn of one can serve for the other.
    friend ROVAN_API bool operator==(const vxAppearance& left, const vxAppearance& right);

private:
    misc::vxColor m_color{0.8f, 0.8f, 0.8f};
    misc::vxColor m_secondColor{1, 1, 1};
    misc::vxColor m_unlitColor{1, 1, 1};
    float m_transparency = 0;
    vxAppearanceTexture m_texture;
    vxAppearanceTexture m_reflection;
    double m_pointSize = 1;
    double m_lineWidth = 1;
    std::int32_t m_lineStippleFactor = 1;
    std::int32_t m_lineStipplePattern = 0xFFFF;
    bool m_isTwoSidedLighting = false;
    bool m_showsAxisTriad = false;
    misc::vxstring m_axisLetters;
};

} // namespace mmedia
