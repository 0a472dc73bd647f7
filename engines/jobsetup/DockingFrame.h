#pragma once

#include <cadcam/values/vxMatrix.h>

#include <misc/core/vxstring.h>

namespace vxJobSetup
{

/// Where two things meet: the plug of one sits in the socket of the other.
struct ROVAN_API DockingFrame
{
    explicit DockingFrame(misc::vxstring frameName) : name(std::move(frameName)) {}
    virtual ~DockingFrame() = default;

    misc::vxstring name;
    /// Where it stands. Sockets are placed in the machine, with all axes where they start; plugs in what they belong
    /// to.
    cadcam::vxMatrix<double, 4, 4> transform;
};

struct ROVAN_API DockingFramePlug final : DockingFrame
{
    using DockingFrame::DockingFrame;
};

struct ROVAN_API DockingFrameSocket final : DockingFrame
{
    using DockingFrame::DockingFrame;
};

} // namespace vxJobSetup
