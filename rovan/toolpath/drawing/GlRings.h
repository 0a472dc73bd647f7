#pragma once

#include <rovan/toolpath/drawing/GlPoints.h>

#include <memory>

namespace tpgraphic
{

/// Tells OpenGL how rings of equally many points are connected to a skin. All that have as many points share it.
class RingIndices
{
public:
    RingIndices(std::size_t pointsPerRing, GlPoints::Store store);

    [[nodiscard]] std::size_t GetPointsPerRing() const noexcept { return m_pointsPerRing; }
    /// That can be connected at once.
    [[nodiscard]] std::size_t GetMostRings() const noexcept;
    /// Connects the first rings of the current vertex arrays.
    void Draw(std::size_t ringCount) const;

private:
    std::size_t m_pointsPerRing;
    std::unique_ptr<const GlBuffer> m_buffer; ///< without one, they lie in the memory
    std::vector<std::uint16_t> m_memory;
};

/// Rings that are drawn as one skin, each in a colour.
///
/// They are made in a context that is current, and used in the same or one that shares its objects. They can end
/// anywhere.
class GlRings
{
public:
    struct Vertex
    {
        GlPoints::Point position;
        std::array<std::int8_t, 4> normal; ///< 127 for 1; the last one says nothing
    };
    static constexpr std::size_t BytesPerPoint = sizeof(Vertex) + sizeof(GlPoints::Color);

    /// @throws misc::vxException when OpenGL has no memory for them
    GlRings(std::size_t count, std::shared_ptr<const RingIndices> indices, GlPoints::Store store);
    GlRings(const GlRings&) = delete;
    GlRings& operator=(const GlRings&) = delete;

    /// @param vertices of whole rings
    void SetRings(std::size_t first, std::span<const Vertex> vertices);
    /// @param colors one for each ring
    void SetColors(std::size_t first, std::span<const GlPoints::Color> colors);

    /// No other vertex arrays may be enabled.
    /// @param isPlain in the colour that is set, not in their own
    void Draw(bool isPlain) const;

private:
    void Write(std::size_t offset, std::span<const std::byte> bytes);

    std::size_t m_count;
    std::shared_ptr<const RingIndices> m_indices;

    // All vertices, and then all colours: in one of these.
    std::unique_ptr<const GlBuffer> m_buffer;
    std::vector<std::byte> m_memory;
};

} // namespace tpgraphic
