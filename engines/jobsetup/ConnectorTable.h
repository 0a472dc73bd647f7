#pragma once

#include <engines/jobsetup/DockingFrame.h>
#include <engines/jobsetup/MountStation.h>

#include <misc/core/vxAutoPointer.h>

#include <utility>
#include <vector>

namespace vxJobSetup
{

/// What stands on a station, one thing upon the other.
class ROVAN_API ConnectorTree
{
public:
    using Station = misc::vxAutoPointer<MountStation>;
    using Plug = misc::vxAutoPointer<DockingFramePlug>;
    using Socket = misc::vxAutoPointer<DockingFrameSocket>;
    using Connections = std::vector<std::pair<Plug, Socket>>;

    ConnectorTree(Station station, Plug firstPlug) : m_station(std::move(station)), m_firstPlug(std::move(firstPlug)) {}

    /// Several plugs may sit in one socket: the tools that a spindle takes one after the other.
    void AddConnection(const Plug& plug, const Socket& socket) { m_connections.emplace_back(plug, socket); }

    [[nodiscard]] const Station& GetStation() const noexcept { return m_station; }
    /// The plug of what stands on the station itself.
    [[nodiscard]] const Plug& GetFirstPlug() const noexcept { return m_firstPlug; }
    [[nodiscard]] const Connections& GetConnections() const noexcept { return m_connections; }

private:
    Station m_station;
    Plug m_firstPlug;
    Connections m_connections;
};

/// Which plug sits where.
class ROVAN_API ConnectorTable
{
public:
    using Tree = misc::vxAutoPointer<ConnectorTree>;

    /// @returns the new tree, until there is another one
    Tree& CreateNewTree(const ConnectorTree::Station& station, const ConnectorTree::Plug& firstPlug)
    {
        return m_trees.emplace_back(misc::MakeAutoPointer<ConnectorTree>(station, firstPlug));
    }

    [[nodiscard]] const std::vector<Tree>& GetTrees() const noexcept { return m_trees; }

private:
    std::vector<Tree> m_trees;
};

} // namespace vxJobSetup
