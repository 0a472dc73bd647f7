#pragma once

#include <rovan/toolpath/data/vxToolpathGraphicOpKeeper.h>

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

/// Which points of an operation are drawn, and which lines between them.
///
/// A line leads from one point to the next one. What the toolpath says of it stands at the point where it begins.
namespace tpgraphic
{

using OperationKeeper = rovan::vxToolpathGraphicOpKeeper<float>;

/// Points that follow on each other, drawn as one line or each for itself.
struct VertexRun
{
    std::size_t begin = 0;
    std::size_t end = 0;

    friend bool operator==(const VertexRun&, const VertexRun&) = default;
};
/// The runs are in order.
using VertexRuns = std::vector<VertexRun>;
/// By widths or sizes, in pixels.
using ThickRuns = std::map<float, VertexRuns>;

struct ShownMoves
{
    bool leads = true;
    bool links = true;

    friend bool operator==(const ShownMoves&, const ShownMoves&) = default;
};

using IsPointHidden = std::function<bool(std::size_t point)>;

[[nodiscard]] VertexRuns FindLines(const OperationKeeper& operation, const ShownMoves& moves);
[[nodiscard]] VertexRuns FindPoints(const OperationKeeper& operation, const ShownMoves& moves,
                                    const IsPointHidden& isHidden);

// What stands out.

[[nodiscard]] ThickRuns FindThickLines(const OperationKeeper& operation, const ShownMoves& moves);
[[nodiscard]] ThickRuns FindThickPoints(const OperationKeeper& operation, const ShownMoves& moves,
                                        const IsPointHidden& isHidden);
/// Where something has touched.
[[nodiscard]] ThickRuns FindContacts(const OperationKeeper& operation, const ShownMoves& moves);

} // namespace tpgraphic
