/*
 * Works out which tools, stocks and workpiece spindles of the machine each spindle of an operation
 * turns. The constructor collects the names of tools and stocks by tree, and Assign matches the
 * operation's spindles with them: first by name, then through chucks, and last those without a
 * name. DescribeUnknownNames turns what stays unmatched into warnings, either for an assigned
 * operation or straight from the host's input. StopReplacedStocks adds standing entries for stocks
 * that have left their mount point, and belongs after Assign, whose entries it leaves alone.
 */
#include <rovan/shell/loading/SpindleAssignment.h>

#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>
#include <rovan/operations/tooljobs/jobobjects.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <set>

namespace shell
{
namespace
{

using Defines = vxRovanOperationDefines;
using Spindle = Defines::SpindleInformation;
using Spindles = vxRovanCADCAMInputOperation::Spindles;
using Type = Defines::TurningSpindleType;

using rovan::mkdObjectType;

namespace helper = rovan::vxRovanMachDefHelper;

/// Where the host hasn't said what kind of spindle it is, one that does nothing is a stock's.
Type GetType(const Spindle& spindle)
{
    // A stated type wins. Otherwise the mode decides: NotTurning still counts as something said,
    // so such a spindle is a tool's, and one with an undefined mode is a stock's.
    if (spindle.GetType() != Type::Undefined)
        return spindle.GetType();
    return spindle.GetMode() == Defines::TurningSpindleMode::Undefined ? Type::Stock : Type::Tool;
}

/// The last one without a name; null when there is none.
const Spindle* FindUnnamed(const Spindles& spindles, Type type)
{
    // Searches from the end, so a later entry takes precedence over an earlier one. The result
    // points into the list and is good only while that stays unchanged.
    const auto found =
        std::find_if(spindles.rbegin(),
                     spindles.rend(),
                     [&](const Spindle& spindle) { return spindle.GetId().empty() && GetType(spindle) == type; });
    return found != spindles.rend() ? &*found : nullptr;
}

// Works on a copy, so the host's entry keeps its name and type while the new one takes over its
// mode and the rest.
void Add(Spindle spindle, const misc::vxstring& name, Type type, Spindles& spindles)
{
    spindle.SetId(name);
    spindle.SetType(type);
    spindles.push_back(spindle);
}

// The first entry for a name stays. The order of the steps in Assign is therefore their rank: a
// spindle that names a stock goes before one without a name.
void AddOnce(const Spindle& spindle, const misc::vxstring& name, Type type, Spindles& spindles)
{
    if (std::ranges::find(spindles, name, &Spindle::GetId) == spindles.end())
        Add(spindle, name, type, spindles);
}

/// The spindles that name one of the objects, which stand in the machine or in what the operation mounts.
template <class NamesInTrees>
Spindles FindNamed(const opCollection::vxRovanCoreOperation& operation, const NamesInTrees& objects, Type type)
{
    // Starts with the unnamed tree, which is the machine itself. As a set, it visits an object
    // that is mounted twice only once, so its spindles aren't listed twice.
    std::set<misc::vxstring> trees{{}};
    for (const Defines::Mounting& mounting : operation.mountings)
        trees.insert(mounting.object);
    Spindles found;
    for (const misc::vxstring& tree : trees)
        if (const auto names = objects.find(tree); names != objects.end())
            for (const Spindle& spindle : operation.spindles)
                if (std::ranges::find(names->second, spindle.GetId()) != names->second.end())
                    Add(spindle, spindle.GetId(), type, found);
    return found;
}

bool IsTurning(const Spindle& spindle)
{
    return spindle.GetMode() != Defines::TurningSpindleMode::NotTurning &&
           spindle.GetMode() != Defines::TurningSpindleMode::Undefined;
}

misc::vxstring DescribeUnknownName(std::int32_t operation, const misc::vxstring& name)
{
    return u"Operation " + misc::ToString(operation) + u" turns \"" + name +
           u"\", which is neither a tool nor a stock. It is checked as if it stood still.";
}

} // namespace

SpindleAssignment::SpindleAssignment(const rovan::vxRovanMachDef& machine) : m_machine(machine)
{
    std::vector<misc::vxstring> trees = machine.GetMagazineNames();
    // The machine's own objects go under the empty name, beside those of the magazines. Trees
    // without tools or stocks get no entry, so a failed search means that there are none.
    trees.emplace_back();
    for (const misc::vxstring& tree : trees)
    {
        const rovan::vxNameMap& objects = machine.GetNameMap(tree);
        if (auto tools = helper::CollectNamesOfKind(objects, mkdObjectType::HeldTool); !tools.empty())
            m_tools.emplace(tree, std::move(tools));
        if (auto stocks = helper::CollectNamesOfKind(objects, mkdObjectType::StockGeometry); !stocks.empty())
            m_stocks.emplace(tree, std::move(stocks));
    }
}

// Can be called again for the same operation, since all three lists are replaced or emptied before
// anything is added. Chucks come before unnamed spindles, so a stock in a named chuck turns with
// that chuck.
void SpindleAssignment::Assign(Operation& operation) const
{
    operation.toolSpindles = FindNamed(operation, m_tools, Type::Tool);
    operation.stockSpindles = FindNamed(operation, m_stocks, Type::Stock);
    operation.chuckSpindles.clear();
    for (const Spindle& spindle : operation.spindles)
        if (const rovan::mkdKinematicTree::Node* const chuck = FindChuck(spindle.GetId()))
            AssignChuck(operation, spindle, *chuck);
    // Goes to the tool of each job, except those that a spindle already turns by name.
    if (const Spindle* const unnamed = FindUnnamed(operation.spindles, Type::Tool))
        for (const Defines::ToolJob& job : operation.toolJobs)
            AddOnce(*unnamed, job.toolName, Type::Tool, operation.toolSpindles);
    if (const Spindle* const unnamed = FindUnnamed(operation.spindles, Type::Stock))
    {
        // Tool jobs can tell which stock is worked on. Without them, the choice rests on there
        // being just one.
        if (operation.toolJobs.empty())
            AssignOnlyStock(operation, *unnamed, operation.stockSpindles);
        else
            AssignByJobs(operation, *unnamed, operation.stockSpindles);
    }
}

// Expects an operation that has been through Assign, as it compares the spindles with the lists
// filled there. Spindles that stand still cause no warning, because being ignored changes nothing
// for them.
std::vector<misc::vxstring> SpindleAssignment::DescribeUnknownNames(const Operation& operation)
{
    std::vector<misc::vxstring> texts;
    const Spindle* const unnamed = FindUnnamed(operation.spindles, Type::Stock);
    if (unnamed != nullptr && IsTurning(*unnamed) && operation.stockSpindles.empty())
        texts.push_back(u"Operation " + misc::ToString(operation.number) +
                        u" turns a stock, but doesn't say which. It is checked as if it stood still.");
    for (const Spindle& spindle : operation.spindles)
        if (const misc::vxstring& name = spindle.GetId();
            !name.empty() && IsTurning(spindle) &&
            std::ranges::find(operation.toolSpindles, name, &Spindle::GetId) == operation.toolSpindles.end() &&
            std::ranges::find(operation.stockSpindles, name, &Spindle::GetId) == operation.stockSpindles.end() &&
            std::ranges::find(operation.chuckSpindles, name, &Spindle::GetId) == operation.chuckSpindles.end())
            texts.push_back(DescribeUnknownName(operation.number, name));
    return texts;
}

// For input that hasn't been assigned yet. A name counts as known when it is found anywhere in the
// machine or its magazines, even if this operation doesn't mount it, so this is less strict than
// the check of an assigned operation.
std::vector<misc::vxstring> SpindleAssignment::DescribeUnknownNames(const Operation::Input& operation) const
{
    const auto isKnown = [&](const misc::vxstring& name)
    {
        const auto holdsName = [&](const auto& tree)
        { return std::ranges::find(tree.second, name) != tree.second.end(); };
        return std::ranges::any_of(m_tools, holdsName) || std::ranges::any_of(m_stocks, holdsName) ||
               FindChuck(name) != nullptr;
    };
    std::vector<misc::vxstring> texts;
    for (const Spindle& spindle : operation.GetSpindleInformation())
        if (const misc::vxstring& name = spindle.GetId(); !name.empty() && IsTurning(spindle) && !isKnown(name))
            texts.push_back(DescribeUnknownName(operation.GetNumber(), name));
    return texts;
}

/// The node of a workpiece spindle of the machine, else null.
const rovan::mkdKinematicTree::Node* SpindleAssignment::FindChuck(const misc::vxstring& name) const
{
    // Looks in the machine's own tree, not in the magazines.
    const auto found = m_machine.GetNameMap().find(name);
    if (found == m_machine.GetNameMap().end())
        return nullptr;
    // The cast gives null for an object of another kind, which then counts as no chuck, just like
    // a revolving set that isn't a workpiece spindle.
    const auto* const set = dynamic_cast<const rovan::mkdRevolvingSet*>(found->second.position->GetValue().Get());
    return set != nullptr && set->IsWorkpieceSpindle() ? &*found->second.position : nullptr;
}

/// It turns also when it is empty, and so its jaws.
void SpindleAssignment::AssignChuck(Operation& operation, const Spindle& spindle,
                                    const rovan::mkdKinematicTree::Node& chuck) const
{
    // Holds the names of all that the chuck carries, itself and its jaws included, so that the
    // mountings below can be checked against it.
    std::set<misc::vxstring> carried;
    for (const auto& object : helper::CollectSubtree(chuck))
    {
        carried.insert(object->GetName());
        if (object->GetType() == mkdObjectType::StockGeometry)
            AddOnce(spindle, object->GetName(), Type::Stock, operation.stockSpindles);
    }
    // A mounted stock isn't in the chuck's own subtree. If a pallet with stock S is mounted at a
    // point that the chuck carries, S turns with it.
    for (const Defines::Mounting& mounting : operation.mountings)
        if (const auto names = m_stocks.find(mounting.object);
            names != m_stocks.end() && carried.contains(mounting.mountPoint))
            for (const misc::vxstring& stock : names->second)
                AddOnce(spindle, stock, Type::Stock, operation.stockSpindles);
    AddOnce(spindle, spindle.GetId(), Type::Stock, operation.chuckSpindles);
}

void SpindleAssignment::AssignByJobs(const Operation& operation, const Spindle& unnamed, Spindles& stocks) const
{
    // Several jobs on the same stock give one entry. A job for which no stock is found adds
    // nothing.
    for (const Defines::ToolJob& job : operation.toolJobs)
    {
        const misc::vxstring stock =
            vxRovanToolAssociation::FindObjectOfTypeForToolJob(job, m_machine, mkdObjectType::StockGeometry, true);
        if (!stock.empty())
            AddOnce(unnamed, stock, Type::Stock, stocks);
    }
}

/// Where there are several stocks, nobody can tell which one turns.
void SpindleAssignment::AssignOnlyStock(const Operation& operation, const Spindle& unnamed, Spindles& stocks) const
{
    std::vector<misc::vxstring> candidates;
    for (const Defines::Mounting& mounting : operation.mountings)
        if (const auto names = m_stocks.find(mounting.object); names != m_stocks.end())
            candidates.insert(candidates.end(), names->second.begin(), names->second.end());
    // The machine's own stocks count only where the operation mounts none.
    if (const auto names = m_stocks.find({}); candidates.empty() && names != m_stocks.end())
        candidates = names->second;
    // With no candidate or with two, the spindle stays unassigned, and DescribeUnknownNames warns
    // of it if it turns and no other stock spindle was found.
    if (candidates.size() == 1)
        Add(unnamed, candidates.front(), Type::Stock, stocks);
}

// If mount point P held object A with stock S and now holds B with stock T, S gets an entry that
// says NotTurning. Where both objects have a stock of the same name, it isn't stopped, nor where
// Assign has already given S a spindle.
void SpindleAssignment::StopReplacedStocks(Operation& operation, const Operation& previous) const
{
    Spindle stopped;
    stopped.SetMode(Defines::TurningSpindleMode::NotTurning);
    for (const Defines::Mounting& mounting : operation.mountings)
        for (const Defines::Mounting& before : previous.mountings)
        {
            // Passes over pairs at different points, points that were empty before, and objects
            // that have stayed.
            if (before.mountPoint != mounting.mountPoint || before.object.empty() || before.object == mounting.object)
                continue;
            const misc::vxstring stock = helper::FindStock(m_machine.GetNameMap(before.object));
            if (!stock.empty() && stock != helper::FindStock(m_machine.GetNameMap(mounting.object)))
                AddOnce(stopped, stock, Type::Stock, operation.stockSpindles);
        }
}

} // namespace shell
