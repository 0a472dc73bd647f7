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
    explicit MergedMountings(const Mountings& mountings);

    /// Mounts what the stream's operation needs, if it is time for that. Once a stream has as many mountings as there
    /// are, the next ones only get what they want at empty mount points.
    void Add(const StreamPart& part);

    /// Does nothing when the mount point or the part is in use.
    void AddNew(const Mounting& mounting);

    [[nodiscard]] const Mountings& Get() const noexcept { return m_mountings; }

private:
    bool TakeOver(const Mounting& added);
    void Replace(const Mounting& added);
    void Exchange(const Mounting& added, const Mountings& before);

    Mountings m_mountings;
    bool m_isOpen = true;
};
