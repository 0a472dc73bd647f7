#pragma once

#include <platform/export.h>

namespace misc
{

/// Red, green and blue, each from 0 to 1. Black when nothing else is said.
class ROVAN_API vxColor
{
public:
    vxColor() = default;

    /// Takes the components as they are; only the setters check them.
    constexpr vxColor(float red, float green, float blue) noexcept : m_red(red), m_green(green), m_blue(blue) {}

    [[nodiscard]] float GetRed() const noexcept { return m_red; }
    [[nodiscard]] float GetGreen() const noexcept { return m_green; }
    [[nodiscard]] float GetBlue() const noexcept { return m_blue; }

    /// @throws vxRangeException<float> unless the value lies in 0 to 1; the colour then stays as it was
    void SetRed(float red);
    void SetGreen(float green);
    void SetBlue(float blue);

    /// No component differs by more than 1e-6, which no screen can show.
    [[nodiscard]] static bool IsNear(const vxColor& left, const vxColor& right) noexcept;
    friend bool operator==(const vxColor& left, const vxColor& right) noexcept { return IsNear(left, right); }

private:
    float m_red = 0;
    float m_green = 0;
    float m_blue = 0;
};

} // namespace misc
