#pragma once

#include <misc/core/vxColor.h>

#include <cstdint>

namespace mmedia
{

/// A background that passes from one colour to another. The corners of the window follow from the type and both
/// colours; what lies between them is drawn.
class ROVAN_API vxColorGradient
{
public:
    enum Type : std::uint32_t
    {
        Horizontal = 1,
        Vertical,
        DiagonalFalling,
        DiagonalAscending,
        TwoThirdsOfStartColor, ///< flat above, and a horizontal gradient below
        HalfOfStartColor
    };

    /// Black everywhere.
    vxColorGradient() = default;

    /// @throws misc::vxRangeException<float> as the setters
    vxColorGradient(std::uint32_t type, const misc::vxColor& start, const misc::vxColor& end);

    [[nodiscard]] std::uint32_t GetType() const noexcept { return m_type; }
    [[nodiscard]] const misc::vxColor& GetStartColor() const noexcept { return m_start; }
    [[nodiscard]] const misc::vxColor& GetEndColor() const noexcept { return m_end; }

    /// The corners stay as they are when the number is no type.
    /// @throws misc::vxRangeException<float> when a diagonal gradient has a mean colour that is none; the corners of
    /// that colour then stay as they are
    void SetType(std::uint32_t type);
    void SetStartColor(const misc::vxColor& color);
    void SetEndColor(const misc::vxColor& color);

    [[nodiscard]] const misc::vxColor& GetBottomLeftColor() const noexcept { return m_bottomLeft; }
    [[nodiscard]] const misc::vxColor& GetBottomRightColor() const noexcept { return m_bottomRight; }
    [[nodiscard]] const misc::vxColor& GetTopRightColor() const noexcept { return m_topRight; }
    [[nodiscard]] const misc::vxColor& GetTopLeftColor() const noexcept { return m_topLeft; }

private:
    void DeriveCorners();

    std::uint32_t m_type = Horizontal;
    misc::vxColor m_start;
    misc::vxColor m_end;
    misc::vxColor m_bottomLeft;
    misc::vxColor m_bottomRight;
    misc::vxColor m_topRight;
    misc::vxColor m_topLeft;
};

} // namespace mmedia
