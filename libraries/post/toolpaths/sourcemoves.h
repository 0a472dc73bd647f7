#pragma once

#include <post/builders/sources.h>
#include <post/machines/vxMachDef.h>

#include <cadcam/toolpath/vxToolPath.h>

#include <optional>
#include <vector>

namespace post
{

/// A move of a toolpath, and what its place there says about it.
struct ROVAN_API SourceMove
{
    misc::vxAutoPointer<const cadcam::vxCNCMove> move; ///< in the frame of the part as it lies on the machine
    MoveNotes notes;                                   ///< in whose index an arc counts as one move
    bool startsPart = false;                           ///< whether a polyline or an arc begins with it
};

/// Moves in a row that lie on one arc or helix.
struct ROVAN_API SourceArc
{
    vxHelixFitInfo info; ///< but for its place and its machine centre
    std::size_t first = 0;
    std::size_t last = 0; ///< one of its moves, too
};

/// A toolpath as one list of moves.
struct ROVAN_API SourceMoves
{
    std::vector<SourceMove> moves;
    std::vector<SourceArc> arcs; ///< in the order of the moves
};

/// @param place turns and moves the toolpath; without it, moves are shared with the toolpath
/// @throws vxPostException UnknownMoveType for a link of unknown kind, TooFewArcPoints and InvalidArc for arcs whose
/// moves don't lie on them
/// @throws vxcadcamException NullVector for arcs with a move at their centre, or with one without a direction
[[nodiscard]] ROVAN_API SourceMoves CollectSourceMoves(const cadcam::vxToolPath& toolpath,
                                                       const std::optional<vxMachDef::Matrix>& place,
                                                       bool hasExtendedData);

/// The direction that all tools have, but for the tolerance. Empty when they differ, or when there is no move.
/// @throws vxcadcamException NullVector for a move without a direction
[[nodiscard]] ROVAN_API std::optional<vxMachDef::Point> FindCommonOrientation(const SourceMoves& sources,
                                                                              double tolerance);

} // namespace post
