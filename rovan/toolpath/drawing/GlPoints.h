#pragma once

#include <rovan/toolpath/drawing/GlBuffer.h>

#include <cadcam/values/vxTPoint3d.h>

#include <array>
#include <cstddef>
#include <memory>
#include <span>
#include <vector>

namespace tpgraphic
{

/// Points and their colours, as they are drawn again and again.
///
/// They are made in a context that is current, and used in the same or one that shares its objects. They can end
/// anywhere.
class GlPoints
{
public:
    using Point = cadcam::vxTPoint3d<float>;
    /// Red, green, blue and opacity.
    using Color = std::array<std::uint8_t, 4>;

    enum class Store
    {
        OpenGL,
        Memory ///< slow, but it works where the buffers of a graphics driver don't
    };

    /// @throws misc::vxException when OpenGL has no memory for them
    GlPoints(std::size_t count, bool areColored, Store store);
    GlPoints(const GlPoints&) = delete;
    GlPoints& operator=(const GlPoints&) = delete;

    [[nodiscard]] bool IsCurrent() const noexcept { return m_owner.IsCurrent(); }
    [[nodiscard]] Store GetStore() const noexcept { return m_buffer != nullptr ? Store::OpenGL : Store::Memory; }

    void SetPoints(std::size_t first, std::span<const Point> points);
    void SetColors(std::size_t first, std::span<const Color> colors);

    /// Draws some runs of points as `primitive`, a number of OpenGL. No other vertex arrays may be enabled.
    /// @param isPlain in the colour that is set, not in their own
    void Draw(std::uint32_t primitive, std::span<const std::int32_t> firsts, std::span<const std::int32_t> counts,
              bool isPlain) const;

private:
    void Write(std::size_t offset, std::span<const std::byte> bytes);
    void DrawFromMemory(std::uint32_t primitive, std::size_t first, std::size_t count, bool isPlain) const;

    mmedia::GlOwner m_owner;
    std::size_t m_count;

    // All points, and then all colours: in one of these.
    std::unique_ptr<const GlBuffer> m_buffer;
    std::vector<std::byte> m_memory;
};

} // namespace tpgraphic
