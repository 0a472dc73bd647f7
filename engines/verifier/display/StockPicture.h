#pragma once

#include <engines/verifier/core/meetsurface.h>
#include <engines/verifier/display/GlPieces.h>
#include <engines/verifier/display/PictureLimit.h>
#include <engines/verifier/display/PictureView.h>

#include <memory>
#include <optional>
#include <set>

namespace verifier
{

/// How the surface of the stock looks.
struct PictureStyle
{
    /// See SurfaceStyle: what has different labels has different colours. Grows with the moves of the stock.
    const std::vector<std::uint32_t>* labels;
    TileColoring coloring;
    QuadFilter filter;
    int largestPiece = Lattice::TileSize; ///< how many cells wide: small where colours change from place to place
    bool showsEdges = false;
};

/// The surface of a stock as OpenGL shows it. It follows the cutting: a frame only renews the tiles that have been cut
/// since, and that are in the picture.
///
/// It is kept in several ways: exactly, a little rougher with far fewer triangles, and with points that are further and
/// further from each other. Of these, the roughest one is shown of which nobody could tell the difference.
///
/// Whoever has something done tells which stock it is: always the same one, or what it was at some moment, but never
/// one that was before the last time.
class StockPicture
{
public:
    /// @param style whose labels must outlive this
    StockPicture(const Lattice& lattice, PictureStyle style) : m_lattice(lattice), m_style(std::move(style)) {}

    /// Nothing is known any more about the colours.
    /// @param hasSameLabels else the surface is found anew, which takes longer
    void Repaint(PictureStyle style, bool hasSameLabels);

    /// Some labels have changed, all of moves that have only cut in the box.
    void Relabel(cadcam::BoundingBox<Vector> box);

    /// From now on colours change from place to place in the box.
    void MarkBox(const Stock& stock, cadcam::BoundingBox<Vector> box);

    /// From now on only this part of the surface is shown; all of it for nothing.
    void SetLimit(const std::optional<PictureLimit>& limit);

    /// Sees to it that OpenGL has what the view shows.
    /// @param roughest how many pixels may lie between two points where it is shown roughly
    void Prepare(const Stock& stock, const PictureView& view, double roughest);

    /// Once or several times after that, with vertex arrays as in a new context (see mmedia::DrawingScope).
    void Draw() const { m_memory->Draw(m_shown); }
    void DrawEdges() const { m_memory->DrawEdges(m_shown); }

    using Hit = SurfaceHit;
    /// Where a line next meets the surface.
    /// @param first at which part of its length it begins
    [[nodiscard]] std::optional<Hit> Meet(const Stock& stock, const Vector& from, const Vector& way, double first);

private:
    struct PlacedPiece
    {
        GlPieces::Place place;
        std::optional<Piece> made = {}; ///< until OpenGL has it
        bool isCurrent = false;
    };

    struct Level
    {
        int cubeSize;                              ///< of its DistantSurface; 1 for one with a point in each cell
        std::optional<TileSurfaces> surfaces = {}; ///< only then
        std::optional<CubeLines> lines = {};       ///< only for cubes
        std::vector<std::unique_ptr<PlacedPiece>> pieces = {}; ///< by tiles, once there are any

        [[nodiscard]] PlacedPiece* Find(std::size_t tile) const noexcept
        {
            return pieces.empty() ? nullptr : pieces[tile].get();
        }
        [[nodiscard]] bool IsCurrent(std::size_t tile) const noexcept
        {
            const PlacedPiece* const piece = Find(tile);
            return piece != nullptr && piece->isCurrent;
        }
    };

    [[nodiscard]] std::vector<std::size_t> FindShown(const PictureView& view, double margin) const;
    void ChooseLevel(const PictureView& view, double roughest, std::span<const std::size_t> tiles);
    void MakeTiles(const Stock& stock, std::span<const std::size_t> tiles);
    void Show(std::span<const std::size_t> tiles);

    [[nodiscard]] bool MayReach(std::size_t tile, const cadcam::BoundingBox<Vector>& box) const;
    void ForgetSurface(std::size_t tile) noexcept;
    void RepaintAround(std::size_t tile);
    void FollowStock(const Stock& stock);
    void FollowContext();
    [[nodiscard]] SurfaceStyle GetSurfaceStyle(const Level& level) const;
    void Update(const Stock& stock, Level& level, std::span<const std::size_t> tiles);
    /// @param surfaces see PieceMaker
    template <class Surfaces>
    [[nodiscard]] std::vector<Piece> MakePieces(std::span<const std::size_t> tiles, const auto& surfaces,
                                                unsigned threadCount) const;

    Lattice m_lattice;
    PictureStyle m_style;
    std::optional<PictureLimit> m_limit;
    std::uint32_t m_change = 0;                                   ///< of the stock, up to which the next are right
    std::vector<std::size_t> m_tiles;                             ///< with a surface
    std::set<std::size_t> m_marked;                               ///< tiles, as MarkBox says
    std::array<Level, 5> m_levels = {{{1}, {1}, {4}, {8}, {16}}}; ///< from exact to rough
    Level* m_level = m_levels.data();                             ///< the one that is shown
    std::unique_ptr<GlPieces> m_memory;
    std::vector<GlPieces::Place> m_shown;
};

}
