#pragma once

#include <rovan/toolpath/drawing/SweptVolumes.h>
#include <rovan/toolpath/drawing/displayedrange.h>

#include <functional>
#include <memory>

namespace tpgraphic
{

class ToolpathPicture;

/// Draws one toolpath, with all that the settings show beside its lines.
///
/// It can be made and changed anywhere: what it needs of OpenGL is made when it first draws, and made anew in another
/// context. Nobody has to tell it of settings; each frame follows those that come with it.
class vxTpDrawChain
{
public:
    using Graphic = misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>;
    /// Tells whether a point lies within what users see as one move, such as an arc. It gets neither a tool nor a
    /// point.
    using IsWithinMove = std::function<bool(const ToolpathPlace&)>;

    vxTpDrawChain();
    ~vxTpDrawChain();
    vxTpDrawChain(const vxTpDrawChain&) = delete;
    vxTpDrawChain& operator=(const vxTpDrawChain&) = delete;

    /// To be called again when points, tools, or kinds of moves have changed. A graphic may be null.
    /// @param isWithinMove may be empty: then all points count. Is called while drawing
    void SetGraphic(const Graphic& graphic, IsWithinMove isWithinMove = {});
    [[nodiscard]] const Graphic& GetGraphic() const noexcept { return m_graphic; }

    /// Draws volumes in place of the lines of some operations, unless stocks show them already. Null for none.
    void SetSweptVolumes(std::unique_ptr<SweptVolumes> volumes);

    // To be called when the toolpath has other colours, contacts, or thick points and lines than before: anywhere, or
    // at these points alone.

    void UpdateColors();
    void UpdateColors(const ToolpathRange& range);

    /// Draws in the coordinates of the toolpath. The caller has a mmedia::DrawingScope, as custom graphics of a scene
    /// do. Lines and points are thicker by the line width that he has set: large pictures need that.
    void Draw(const DrawnSituation& situation);

    /// What can be seen and picked. Needs no OpenGL.
    [[nodiscard]] ToolpathRange GetDisplayedRange(const DrawnSituation& situation) const;

private:
    Graphic m_graphic;
    IsWithinMove m_isWithinMove;
    std::unique_ptr<SweptVolumes> m_sweptVolumes;
    std::unique_ptr<ToolpathPicture> m_picture; ///< null until something is drawn
};

} // namespace tpgraphic
