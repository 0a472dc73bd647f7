#pragma once

#include <engines/verifier/core/ConvexOutline.h>
#include <engines/verifier/core/Solid.h>

#include <memory>
#include <vector>

namespace verifier
{

/// What parts of a tool consist of, where it stands in the tool.
struct Bodies
{
    /// Convex and round, each about an axis of its own; in a stock that turns, flat shapes.
    std::vector<ConvexOutline> outlines;

    /// All else, as triangles. They can do whatever outlines can, but take much longer.
    std::vector<std::shared_ptr<const Solid>> solids;

    [[nodiscard]] bool IsEmpty() const noexcept { return outlines.empty() && solids.empty(); }
};

}
