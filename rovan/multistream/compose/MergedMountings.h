#pragma once

#include <rovan/multistream/streams/StreamPart.h>

/// What is mounted on the machine while several streams work, of which each knows only its own parts.
///
/// A part stays where it is until a stream mounts another one there, or takes it elsewhere. No mount point carries two
/// parts, and no part is mounted twice.
class MergedMountings
{
public:
    using Mounting = vxRovanOperationDefines::Mounting;
    using Mountings = vxRovanCADCAMInputOperation::Mountings;

    /// @param mountings that the machine has up to now
    /// @param previous those of the last complete operation; none when there is no such operation
    MergedMountings(const Mountings& mountings, const Mountings& previous);

    /// Mounts what the stream's operation needs. Once a stream has as many mountings as there are, the next ones only
    /// get what they want at empty mount points.
    void Add(const StreamPart& part);

    /// Does nothing when the mount point or the part is in use.
    void AddNew(const Mounting& mounting);

    [[nodiscard]] const Mountings& Get() const noexcept { return m_mountings; }

private:
    bool TakeOver(const Mounting& added);
    void Replace(const Mounting& added);
    void Exchange(const Mounting& added, const Mountings& before);

    Mountings m_mountings;
    bool m_isStockTaken; ///< by the previous operation, from where a part was before
    bool m_isOpen = true;
};
