#pragma once

#include <mmedia/overlays/OverlayTools.h>

namespace mmedia
{

/// Lines over the whole view, with their distances from its centre.
class vxDynamicGrid
{
public:
    explicit vxDynamicGrid(const OverlayTools& tools) : m_tools(tools) {}

    /// Lines that would be less than a pixel apart aren't drawn.
    void Draw();

private:
    OverlayTools m_tools;
};

} // namespace mmedia
