#pragma once

#include <rovan/toolpath/drawing/displayedrange.h>

namespace tpgraphic
{

/// What additive tools lay down along a toolpath, drawn in place of its lines. A vxTpDrawChain has one, or none.
class SweptVolumes
{
public:
    virtual ~SweptVolumes() = default;

    /// Comes before all else in each frame.
    virtual void Prepare(const DrawnSituation& situation) = 0;

    /// Whether there is a volume in place of the lines of this operation.
    [[nodiscard]] virtual bool IsSwept(std::size_t operation) const = 0;

    /// Operations that lie partly in the range are drawn whole. As with vxTpDrawChain::Draw, what is changed of OpenGL
    /// is put back by the caller.
    virtual void Draw(const ToolpathRange& displayed, const DrawnSituation& situation) = 0;

    // See vxTpDrawChain

    virtual void SetGraphic(const misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>& graphic) = 0;
    virtual void UpdateColors(const ToolpathRange& range) = 0;
};

} // namespace tpgraphic
