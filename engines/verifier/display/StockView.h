#pragma once

#include <engines/verifier/MoveLabel.h>
#include <engines/verifier/Target.h>
#include <engines/verifier/core/FinerStock.h>
#include <engines/verifier/display/DetailChoice.h>
#include <engines/verifier/display/StockPicture.h>
#include <engines/verifier/display/Touch.h>
#include <engines/verifier/display/colorschemes.h>
#include <engines/verifier/vxRovanVerifier.h>

#include <deque>
#include <set>

namespace verifier
{

/// The stock as the user sees it: its colours, its sections, and what he points at.
class StockView
{
public:
    using SectionPlane = vxRovanVerifier::SectionPlane;

    /// What there is to be seen. All but the first two must last as long as nobody has called Forget.
    struct Subject
    {
        const Stock* stock = nullptr;                ///< always the same one, or what it was at some moment
        const LongList<MoveLabel>* labels = nullptr; ///< of the stock's moves
        const Target* target = nullptr;              ///< may be null
        const std::vector<Touch>* touches = nullptr;
        const ChunkMap* chunks = nullptr; ///< null unless NeedsChunks
        std::uint32_t chunkNumbering = 0; ///< theirs

        /// Whether the colours follow from the same.
        bool operator==(const Subject& other) const noexcept
        {
            return target == other.target && touches == other.touches && chunks == other.chunks &&
                   chunkNumbering == other.chunkNumbering;
        }
    };

    /// The settings by which the colours and the extent of the surface follow from the subject.
    struct Settings
    {
        std::uint32_t mode = vxRovanVerifier::DrawMode::Operation;
        std::map<std::uint32_t, VerifierUtil::ColorScheme> schemes = MakeColorSchemes();
        misc::vxColor stockColor = {0.6F, 0.65F, 0.7F};
        std::map<std::uint32_t, misc::vxColor> toolColors; ///< by their numbers
        float deviationOffset = 0;
        float gougeThreshold = 0;
        float excessThreshold = 0;
        std::set<std::uint32_t> hiddenChunks;
        bool showsEdges = false; ///< where the surface bends sharply; not beside sections
        std::uint32_t shownContacts = CutRecord::Edge | CutRecord::Shaft | CutRecord::Arbor | CutRecord::Holder;

        /// Whether both look the same: each mode has its own colours, and few need to know what is a gouge.
        bool operator==(const Settings& other) const;
    };

    Settings settings;
    std::array<SectionPlane, vxRovanVerifier::SectionPlaneCount> sections;

    /// While the viewer moves or the stock is cut, shows less where he could just see it.
    bool isAdaptive = false;

    /// Shows much less: the next cuts wait for the picture.
    bool isHurried = false;

    [[nodiscard]] bool NeedsChunks() const noexcept;

    /// Sees the state that the subject has now.
    void Draw(const Subject& subject);

    /// From the next picture on, shows these parts in smaller cells, until the stock is cut again or others are named.
    /// Takes a moment. Where chunks matter or there is no memory for it, the picture stays as it is.
    void Refine(const Subject& subject, std::span<const VerifierUtil::RefineRegion> areas);

    struct Hit
    {
        Vector place;
        Vector normal;
        std::uint32_t cause; ///< NoCause on a section
    };
    [[nodiscard]] std::optional<Hit> Pick(const Subject& subject, const Vector& from, const Vector& to);

    /// The stock is about to go, or somebody else's name for its parts.
    void Forget() noexcept
    {
        m_detail.reset();
        m_refined = {};
        m_picture.reset();
    }

private:
    /// What has been interrupted by an exception is made anew the next time.
    class Attempt;

    /// @returns whether there is anything new to be seen
    bool Follow(const Subject& subject);
    void Paint(const PictureView& view);
    void PaintEdges(const PictureView& view) const;
    [[nodiscard]] double GetRoughest(bool isMoving) const noexcept;
    [[nodiscard]] bool IsMoving(const PictureView& view);
    [[nodiscard]] PictureStyle MakeStyle() const;
    [[nodiscard]] bool LabelMoves(std::size_t known);
    [[nodiscard]] misc::vxColor GetMoveColor(std::size_t first, std::size_t last) const;
    [[nodiscard]] Coloring GetColoring(const Lattice& lattice, std::size_t tile) const;
    [[nodiscard]] PackedColor GetColor(const ColoredPoint& point) const;
    [[nodiscard]] misc::vxColor GetColorOfPlace(const ColoredPoint& point) const;
    [[nodiscard]] std::vector<PictureView::Side> GetKept() const;

    /// What the picture shows.
    struct Shown
    {
        Subject subject;
        Settings settings;
        std::uint32_t change = 0; ///< of the stock
        std::size_t touchCount = 0;

        bool operator==(const Shown&) const = default;
    };

    /// A part of the stock that is shown in smaller cells.
    struct Detail
    {
        FinerStock finer;
        std::vector<std::uint32_t> labels = {}; ///< of its moves
        std::optional<StockPicture> picture = {};
    };

    [[nodiscard]] PictureStyle MakeStyle(Detail& detail) const;
    void MakeDetail(const Subject& subject, const DetailChoice& choice);
    void DropDetail();

    /// What was asked for, and in which state of the stock.
    struct Refined
    {
        std::vector<VerifierUtil::RefineRegion> areas;
        std::uint32_t change = 0;
    };

    std::deque<PictureView> m_lastViews; ///< of all parts of a window
    Shown m_shown;
    std::vector<std::uint32_t> m_labels; ///< the colour of each move
    std::optional<Target> m_uncut;       ///< the stock as it was
    std::optional<StockPicture> m_picture;
    Refined m_refined;
    std::unique_ptr<Detail> m_detail;
};

}
