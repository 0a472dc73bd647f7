#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <memory>
#include <utility>
#include <vector>

/// The rest of the simulation, as far as it has to do with the machine as a whole: the job, the picture, the checks for
/// collisions, the scripts. What isn't there does nothing.
class MachineUser
{
public:
    using Definition = misc::vxAutoPointer<rovan::vxRovanMachDef>;
    using AxisValues = std::vector<std::pair<misc::vxstring, double>>;

    MachineUser() = default;
    MachineUser(const MachineUser&) = delete;
    MachineUser& operator=(const MachineUser&) = delete;
    virtual ~MachineUser() = default;

    /// Something that ends with the object.
    struct Scope
    {
        Scope() = default;
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;
        virtual ~Scope() = default;
    };

    /// While it lives, changes of the picture wait.
    [[nodiscard]] virtual std::unique_ptr<Scope> HoldPicture() { return nullptr; }

    /// Stops the simulation and takes the job off the machine.
    virtual void UnloadSimulation() {}

    /// The objects of the machine are about to go: nothing may be kept of them. Its scripts may stay.
    virtual void ForgetMachine() {}

    /// How the machine is looked at first.
    virtual void SetMachineMatrix(const rovan::vxRovanMachDef::Matrix& /*matrix*/) {}

    [[nodiscard]] virtual bool ChecksCollisions() const { return false; }
    /// Those who check them get them. All objects have been added before.
    virtual void TakeCollisionGroups(const Definition& /*machine*/) {}

    /// Puts these scripts in the place of those that there are.
    /// @throws misc::vxException for those that can't be run, so that no machine works without its scripts
    virtual void InstallMovePreprocessors(const std::vector<rovan::vxPreprocessorRecord>& scripts);

    /// Scripts may let the axes start elsewhere.
    virtual void OnMachineLoaded(AxisValues& /*values*/) {}

    /// The machine is whole, and stands where it starts. It may have other units than before.
    virtual void AdoptMachine() {}

    /// Those of the current operation; empty ones without a job.

    /// @param hadShape whether there was anything to be seen before
    virtual void OnMeshReplaced(rovan::mkdPolygonalGeometry& /*part*/, bool /*hadShape*/) {}
    virtual void OnObjectRenamed(const misc::vxstring& /*oldName*/, const misc::vxstring& /*newName*/) {}
};
