#pragma once

#include <mmedia/overlays/DiscShape.h>

namespace mmedia
{

/// Lines over the whole view, with their distances from its centre.
class vxDynamicGrid
{
public:
    explicit vxDynamicGrid(const OverlayTools& tools) : m_tools(tools) {}

    void Draw();

private:
    OverlayTools m_tools;
};

} // namespace mmedia
