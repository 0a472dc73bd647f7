/*
 * Goes through the trees of the magazines and then the main tree, and puts a toolpath geometry
 * under the parent of a workpiece that has none among its siblings. The siblings are asked for
 * anew at each workpiece, so one that was added a step earlier can count for the next workpiece
 * beside it. The new object takes its number from the workpiece's name and its units from the
 * machine.
 */
#include <rovan/toolpath/toolpathobjects.h>

#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <charconv>

namespace tpgraphic
{
namespace
{

using rovan::mkdObjectType;
using Object = rovan::vxRovanMachDef::Object;

bool IsOfKind(const Object& object, mkdObjectType kind)
{
    return object->GetType() == kind;
}

/// 2 of "Workpiece2"; 0 without one, and for one that is too large.
std::uint32_t GetTrailingNumber(const misc::vxstring& name)
{
    // In "Workpiece2" the last character that is no digit has index 8, so reading starts at 9 and
    // gives 2. A name of digits alone is read from 0. from_chars leaves the number untouched when
    // it fails, hence the 0 to start with.
    const std::string text = name.ToAscii();
    const std::size_t end = text.find_last_not_of("0123456789");
    std::uint32_t number = 0;
    std::from_chars(text.data() + (end == std::string::npos ? 0 : end + 1), text.data() + text.size(), number);
    return number;
}

/// "toolpath2" for "Workpiece2", or the next one that is free.
misc::vxstring FindName(const rovan::vxRovanMachDef& machine, const misc::vxstring& workpiece)
{
    const auto makeName = [](std::uint32_t number)
    { return number == 0 ? misc::vxstring(u"toolpath") : u"toolpath" + misc::ToString(number); };
    std::uint32_t number = GetTrailingNumber(workpiece);
    // With "toolpath2" taken, "Workpiece2" gets "toolpath3". A workpiece without a number tries
    // "toolpath" first and then "toolpath1".
    while (machine.ContainsObject(makeName(number)))
        ++number;
    return makeName(number);
}

} // namespace

std::vector<rovan::MachineTrees::Placed> AddToolpathObjects(rovan::vxRovanMachDef& machine)
{
    std::vector<rovan::MachineTrees::Placed> added;
    std::vector<misc::vxstring> trees = machine.GetMagazineNames();
    // The empty name stands for the main tree. The test for it below keeps objects in magazines
    // out of the result.
    trees.emplace_back();
    for (const misc::vxstring& tree : trees)
        for (const misc::vxstring& name :
             rovan::vxRovanMachDefHelper::CollectNamesOfKind(machine.GetNameMap(tree), mkdObjectType::WorkPiece))
        {
            const auto beside = rovan::vxRovanMachDefHelper::GetSiblings(machine, name, tree);
            if (std::ranges::any_of(beside,
                                    [](const Object& each) { return IsOfKind(each, mkdObjectType::ToolpathGeometry); }))
                continue;
            const Object parent = rovan::vxRovanMachDefHelper::GetParent(machine, name, tree);
            const Object toolpath = misc::MakeAutoPointer<rovan::mkdToolpathGeometry>(
                FindName(machine, name), misc::vxstring(), machine.GetUnits());
            machine.AddObject(toolpath, parent, tree);
            if (tree.empty())
                added.push_back({toolpath, parent});
        }
    return added;
}

} // namespace tpgraphic
