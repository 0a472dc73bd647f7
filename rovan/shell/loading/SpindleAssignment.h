#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <map>
#include <vector>

namespace shell
{

/// Finds out which tools and which stocks the spindles of an operation turn. Hosts may name the spindle of the machine
/// instead, which also turns while it holds nothing. Or they may leave it without a name: then it turns the tools of
/// the operation's jobs, or what these work on.
class SpindleAssignment
{
public:
    using Operation = opCollection::vxRovanCoreOperation;

    /// @param machine without anything mounted; must live as long as this object
    explicit SpindleAssignment(const rovan::vxRovanMachDef& machine);

    /// Fills in the tool and stock spindles of an operation that has its spindles, tool jobs and mountings.
    void Assign(Operation& operation) const;

    /// A stock that gives way to another one on its mount point is no longer turned.
    void StopReplacedStocks(Operation& operation, const Operation& previous) const;

    /// A text for each spindle that turns nothing of what the machine knows. The user has to hear it: what such a
    /// spindle really turns isn't checked as something that turns.
    [[nodiscard]] static std::vector<misc::vxstring> DescribeUnknownNames(const Operation& operation);
    /// The same for an operation of one of several streams: when these are merged, such names are left out.
    [[nodiscard]] std::vector<misc::vxstring> DescribeUnknownNames(const Operation::Input& operation) const;

private:
    using Spindle = Operation::Defines::SpindleInformation;
    using Spindles = Operation::Input::Spindles;
    /// The names by their tree: the machine itself or one of its parts to be mounted.
    using NamesInTrees = std::map<misc::vxstring, std::vector<misc::vxstring>>;

    [[nodiscard]] const rovan::mkdKinematicTree::Node* FindChuck(const misc::vxstring& name) const;
    void AssignChuck(Operation& operation, const Spindle& spindle, const rovan::mkdKinematicTree::Node& chuck) const;
    void AssignByJobs(const Operation& operation, const Spindle& unnamed, Spindles& stocks) const;
    void AssignOnlyStock(const Operation& operation, const Spindle& unnamed, Spindles& stocks) const;

    const rovan::vxRovanMachDef& m_machine;
    NamesInTrees m_tools;
    NamesInTrees m_stocks;
};

} // namespace shell
