#pragma once

#include <rovan/shell/core/Core.h>

namespace shell
{

/// The parts of magazines that operations have put onto the machine. Nothing else stands on the mount points of a job.
///
/// It goes by what is mounted, not by the operation before. So the machine is the same however one comes to an
/// operation, and after one that couldn't be equipped, too.
class MountedParts
{
public:
    using Mounting = vxRovanOperationDefines::Mounting;
    using Mountings = vxRovanCADCAMInputOperation::Mountings;

    explicit MountedParts(Core& core) : m_core(core) {}

    /// Takes off what isn't named, and mounts what is missing.
    /// @throws vxRovanMachDefSemanticException 10 for an unknown mount point, 176 for an unknown part, 48 when the
    /// machine has one of its names elsewhere. What comes before it in the list is mounted then.
    void Change(const Mountings& mountings);
    [[nodiscard]] bool Has(const Mountings& mountings) const;

    /// Clears all mount points, also of what belongs to the machine.
    void Clear();
    /// The same when the job goes: what belongs to the machine comes back.
    void Leave();

private:
    [[nodiscard]] rovan::vxRovanMachDef& GetMachine() const { return *m_core.machine.GetMachineDefinition(); }
    [[nodiscard]] bool IsWhole(const Mounting& mounting) const;
    void Mount(const Mounting& mounting);
    void TakeOff(const Mounting& mounting);
    void Remove(const std::vector<rovan::vxRovanMachDef::Object>& objects);

    Core& m_core;
    Mountings m_mounted; ///< in the order in which they came
};

} // namespace shell
