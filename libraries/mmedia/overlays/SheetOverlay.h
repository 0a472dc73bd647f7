#pragma once

#include <mmedia/overlays/OverlayTools.h>

namespace mmedia
{

/// Draws the tables and titles of the scene's sheet feeders.
class SheetOverlay
{
public:
    explicit SheetOverlay(const OverlayTools& tools) : m_tools(tools) {}

    /// While it is kept, no sheet leaves the viewport.
    void SetKeepScissor(bool keepsScissor) noexcept { m_keepsScissor = keepsScissor; }

    /// The sheet that was registered last takes the place next to the corner.
    void Draw();

private:
    OverlayTools m_tools;
    bool m_keepsScissor = true;
};

} // namespace mmedia
