#pragma once

#include <rovan/machine/model/MachineSections.h>
#include <rovan/machine/model/MachineTrees.h>

namespace rovan
{

/// A machine as its file describes it: its objects in MachineTrees, all else in MachineSections. Here is what concerns
/// both, and where a job's workpiece and stocks stand. The room `query` answers further questions.
class ROVAN_API vxRovanMachDef : public MachineSections, public MachineTrees
{
public:
    /// @param listens whether the trees place their objects. A definition that only describes leaves that to others.
    vxRovanMachDef(Units units, bool listens);

    /// The clone has copies of all objects, and no plug-ins.
    [[nodiscard]] misc::vxAutoPointer<vxRovanMachDef> Clone(bool light) const;

    /// Adds all objects of another tree, which are then in both, below the parent.
    void ImportTree(const mkdKinematicTree& tree, const Object& parent);
    /// The same for one object of that tree and all that stands below it.
    void ImportSubtree(const mkdKinematicTree::Node& top, const Object& parent);

    /// Adds the objects of the other's magazines, which are then in both.
    void CopyMagazinesFrom(const vxRovanMachDef& other);

    /// Makes room on the objects to clear. Names that the main tree doesn't hold are left out.
    void ClearListedObjects();

    /// Adds a group, or puts it in the place of the one with this name. Names that can't be checked for collisions are
    /// left out, of which the user is warned; when a side loses its last name that way, nothing changes.
    void AddCollisionGroup(const misc::vxstring& name, const vxCollisionGroup& firstSide,
                           const vxCollisionGroup& secondSide, bool skipChecks);

    /// Only objects of the main tree can be checked. The user is warned of others.
    [[nodiscard]] bool IsValidCollisionObject(const misc::vxstring& name) const;

    /// The last workpiece by name, or an empty name.
    [[nodiscard]] misc::vxstring GetWorkpieceName(const misc::vxstring& treeName = {}) const;

    /// The stock that stands beside the object, on the same parent; null when there is none.
    [[nodiscard]] Object GetStock(const misc::vxstring& name, const misc::vxstring& treeName = {}) const;
    [[nodiscard]] Object GetInitialStock(const misc::vxstring& name, const misc::vxstring& treeName = {}) const;
    /// That of the workpiece; empty when there is none.
    [[nodiscard]] misc::vxstring GetStockName(const misc::vxstring& treeName = {}) const;

protected:
    /// Converts the objects and the post definitions.
    void Scale(Units newUnits, const double& factor) override;
};

} // namespace rovan
