#pragma once

#include <engines/jobsetup/DockingFrame.h>
#include <engines/jobsetup/Mesh.h>

#include <misc/core/vxAutoPointer.h>

#include <vector>

namespace vxJobSetup
{

/// What is mounted: it sits in another thing, or on a station, with one of its plugs, and may hold others itself.
class ROVAN_API MountedPart
{
public:
    using Plug = misc::vxAutoPointer<DockingFramePlug>;
    using Socket = misc::vxAutoPointer<DockingFrameSocket>;

    explicit MountedPart(misc::vxstring partName) : name(std::move(partName)) {}
    virtual ~MountedPart() = default;

    void Add(const Plug& plug) { m_plugs.push_back(plug); }
    void Add(const Socket& socket) { m_sockets.push_back(socket); }

    [[nodiscard]] const std::vector<Plug>& GetPlugs() const noexcept { return m_plugs; }
    [[nodiscard]] const std::vector<Socket>& GetSockets() const noexcept { return m_sockets; }

    misc::vxstring name;

protected:
    std::vector<Plug> m_plugs;

private:
    std::vector<Socket> m_sockets;
};

/// A workpiece and what it is cut from.
class ROVAN_API Stock final : public MountedPart
{
public:
    using MountedPart::MountedPart;

    // Null where there is none.

    misc::vxAutoPointer<Mesh> partMesh;
    misc::vxAutoPointer<Mesh> stockMesh;
};

/// Stands between a station and a stock.
class ROVAN_API StockAdapter final : public MountedPart
{
public:
    using MountedPart::MountedPart;

    /// Vices, clamps and the like, where they stand in the machine.
    std::vector<misc::vxAutoPointer<Mesh>> fixtures;
};

/// Stands between a station and its tools, such as a block on a turret.
class ROVAN_API ToolAdapter final : public MountedPart
{
public:
    using MountedPart::MountedPart;

    /// Where it stands in the machine, as sockets do; null where there is nothing to be seen.
    misc::vxAutoPointer<Mesh> mesh;
};

} // namespace vxJobSetup
