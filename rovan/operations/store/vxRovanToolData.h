#pragma once

#include <cadcam/posted/vxEnrichedTool.h>

#include <cstdint>
#include <list>

/// A tool of a loaded operation.
struct vxRovanToolData
{
    vxRovanToolData() = default;
    /// Shares the tool and its meshes.
    explicit vxRovanToolData(const cadcam::vxEnrichedTool& tool);

    /// Whether the tool is the same in all respects; the simulation changes tools only when it isn't.
    /// @throws misc::vxException "Accessing VX_NULL pointer" where all else is equal and one has no tool or mesh
    bool operator==(const vxRovanToolData& other) const;

    misc::vxstring name;
    bool isAdditive = false;
    double tolerance = 0;
    std::uint32_t number = 0;
    std::list<misc::vxstring> comments;
    misc::vxAutoPointer<cadcam::vxTool> tool;
    cadcam::vxEnrichedTool::Meshes meshes;
};
