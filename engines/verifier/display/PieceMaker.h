#pragma once

#include <engines/verifier/core/DistantSurface.h>
#include <engines/verifier/core/TileSurfaces.h>

#include <functional>
#include <unordered_map>

namespace verifier
{

using PackedColor = std::array<std::uint8_t, 4>; ///< red, green, blue, and 255

/// A vertex as OpenGL gets it.
struct PieceVertex
{
    cadcam::vxTPoint3d<float> place;
    std::array<std::int16_t, 4> normal; ///< 32767 stands for 1; the last one only fills the place
    PackedColor color;
};

/// The triangles of one tile.
struct Piece
{
    std::vector<PieceVertex> vertices;
    std::vector<std::uint32_t> indices; ///< three for each triangle, counter-clockwise from outside
    std::vector<std::uint32_t> edges;   ///< two for each line along which the surface bends sharply
};

/// A point of the surface that gets a colour.
struct ColoredPoint
{
    cadcam::vxTPoint3d<float> place;
    std::uint32_t cause;
    const TileSurfaces::Quad& quad; ///< one of those that meet there
};
using Coloring = std::function<PackedColor(const ColoredPoint&)>;

/// Gives the colours of one tile.
using TileColoring = std::function<Coloring(std::size_t tile)>;

/// Leaves out quads for which it answers false.
using QuadFilter = std::function<bool(const TileSurfaces::Quad&)>;

/// Makes one piece after the other.
/// @param Surfaces a DistantSurface, or a reference to TileSurfaces for pictures, which outlive the maker
template <class Surfaces>
class PieceMaker
{
public:
    /// @param filter empty for all quads. It must outlive the maker, as the colouring
    /// @param makesEdges else pieces have none
    /// @param surfaces what they are made from
    PieceMaker(const TileColoring& coloring, const QuadFilter& filter, bool makesEdges, const auto& surfaces)
        : m_surfaces(surfaces), m_coloring(coloring), m_filter(filter), m_makesEdges(makesEdges)
    {
    }

    [[nodiscard]] Piece Make(std::size_t tile);

private:
    using Point = TileSurfaces::Point;

    /// Of a smooth surface, whose quads share it as long as they have the same label.
    struct Corner
    {
        TileSurfaces::PointPlace place;
        std::uint32_t label;

        bool operator==(const Corner&) const = default;
    };
    /// The side of a quad. Others have it, too.
    struct Side
    {
        TileSurfaces::PointPlace from; ///< the lesser one
        TileSurfaces::PointPlace to;

        bool operator==(const Side&) const = default;
    };
    struct Hash
    {
        std::size_t operator()(const Corner& corner) const noexcept;
        std::size_t operator()(const Side& side) const noexcept;
    };
    struct Bend
    {
        cadcam::vxTPoint3d<float> normal; ///< of the first quad
        bool isEdge;
        bool isShared = false;
    };

    void AddQuad(Piece& piece, const TileSurfaces::Quad& quad, const EdgeLook& look);
    [[nodiscard]] std::uint32_t GetVertex(Piece& piece, std::size_t corner, const TileSurfaces::Quad& quad,
                                          const EdgeLook& look);
    void NoteSides(const TileSurfaces::Quad& quad, const EdgeLook& look);
    void AddEdges(Piece& piece) const;

    Surfaces m_surfaces;
    const TileColoring& m_coloring;
    Coloring m_tileColoring;
    const QuadFilter& m_filter;
    bool m_makesEdges;
    std::unordered_map<Corner, std::uint32_t, Hash> m_known; ///< in the piece
    std::unordered_map<Side, Bend, Hash> m_bends;            ///< all sides in the piece, if it gets edges
};

extern template class PieceMaker<const TileSurfaces&>;
extern template class PieceMaker<DistantSurface>;

}
