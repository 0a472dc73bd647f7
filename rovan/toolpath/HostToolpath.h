#pragma once

#include <rovan/toolpath/data/matchpoints.h>
#include <rovan/toolpath/data/vxToolPathGraphic.h>
#include <rovan/toolpath/drawing/DrawnSituation.h>

#include <functional>
#include <memory>

namespace tpgraphic
{

class vxTpDrawChain;

/// A toolpath that a host has drawn itself, or that a file holds. It has points of its own, so it only goes along with
/// the simulation once it has been compared with what the tool does in each move.
class HostToolpath
{
public:
    using Graphic = misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>;

    /// @param graphic stays as it is
    /// @param units in which it is drawn
    /// @param isFromFile or else the host has handed it in
    HostToolpath(const Graphic& graphic, measures::vxUnitsFactory::Units units, bool isFromFile);

    /// Takes the place of another one. What the host has marked there is seen here, too, if it is the same way.
    void TakeMarks(const HostToolpath& former);
    /// Shows what has been recoloured since: by the host in its own toolpath, or by anybody in the one that is shown.
    void UpdateColors();

    /// The toolpath as the host has drawn it.
    [[nodiscard]] const Graphic& GetOriginal() const noexcept { return m_original; }
    [[nodiscard]] bool IsFromFile() const noexcept { return m_isFromFile; }
    [[nodiscard]] const Graphic& GetShown() const noexcept { return m_shown; }
    [[nodiscard]] const std::shared_ptr<vxTpDrawChain>& GetDrawChain() const noexcept { return m_drawChain; }

    /// Both have a point for each move. Tools and kinds of moves are taken from there unless the host has given any.
    /// @param centres null to leave the toolpath where it is, at the tips
    /// @param isWithinMove is asked for moves while the toolpath is drawn
    void Match(const rovan::vxToolPathGraphic<float>& tips, const rovan::vxToolPathGraphic<float>* centres,
               const std::function<bool(const ToolpathPlace&)>& isWithinMove);
    [[nodiscard]] bool IsMatched() const noexcept { return !m_pointsOfMoves.empty(); }

    // Only once it is matched. Moves have their places in the programme.

    [[nodiscard]] ToolpathPlace GetPlaceOfMove(const ToolpathPlace& move) const;
    [[nodiscard]] ToolpathPlace GetMoveAtPlace(const ToolpathPlace& place) const;

private:
    /// How many points come before each operation, and in the end how many there are.
    using PointCounts = std::vector<std::size_t>;

    [[nodiscard]] static PointCounts CountPoints(const rovan::vxToolPathGraphic<float>& graphic);
    [[nodiscard]] static std::size_t GetIndex(const PointCounts& counts, const ToolpathPlace& place);
    [[nodiscard]] static ToolpathPlace GetPlace(const PointCounts& counts, std::size_t index);

    Graphic m_original;
    Graphic m_own; ///< the same in the units in which it is drawn; nobody else has it
    Graphic m_shown;
    std::shared_ptr<vxTpDrawChain> m_drawChain;
    bool m_isFromFile;
    rovan::PointMatches m_pointsOfMoves;
    rovan::PointMatches m_movesOfPoints;
    PointCounts m_points;
    PointCounts m_moves;
};

} // namespace tpgraphic
