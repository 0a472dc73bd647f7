#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace collision
{

/// What stands behind a box: the node with the boxes that it holds, or one triangle.
class BoxContent
{
public:
    static BoxContent OfNode(std::size_t index) noexcept { return BoxContent(static_cast<std::uint32_t>(index)); }
    static BoxContent OfTriangle(std::size_t index) noexcept
    {
        return BoxContent(static_cast<std::uint32_t>(index) | TriangleMark);
    }
    BoxContent() = default;

    [[nodiscard]] bool IsTriangle() const noexcept { return (m_value & TriangleMark) != 0; }
    [[nodiscard]] std::uint32_t GetIndex() const noexcept { return m_value & ~TriangleMark; }

private:
    static constexpr std::uint32_t TriangleMark = 0x80000000;

    explicit BoxContent(std::uint32_t value) noexcept : m_value(value) {}

    std::uint32_t m_value = 0;
};

/// Eight boxes, each turned as it fits its triangles best. They lie side by side, so that all are tested in one go.
struct alignas(64) BoxNode
{
    static constexpr std::size_t Width = 8;
    using Row = std::array<float, Width>;

    std::array<Row, 3> centre{};
    std::array<std::array<Row, 3>, 2> axes{}; ///< the third is their cross product
    std::array<Row, 3> halfSize{};            ///< so far below 0 in unused places that no test finds them near
    Row radius{};
    std::array<BoxContent, Width> contents{};

    static constexpr float UnusedSize = -1e15F;
};

}
