/*
 * Checks for which operations the machine's own workpiece and stocks give way to mounted parts.
 * Each case builds an operation list from mountings, and FindReplacedParts returns one set of
 * names for each operation. The machine's parts count as replaced while another part is mounted in
 * their spindle, and also while a part that came from there is in the other spindle.
 */
#include <rovan/operations/machinestate/replacedparts.h>

#include <gtest/gtest.h>

#include <tests/rovan/shell/Simulation.h>

#include <string>

namespace
{

using Mountings = vxRovanCADCAMInputOperation::Mountings;
using Mounting = vxRovanOperationDefines::Mounting;

Mounting TakeOver(const misc::vxstring& part)
{
    // A part in the sub spindle whose stock comes from the main spindle, which keeps the machine's
    // own parts replaced.
    Mounting mounting(u"sub_workpiece_transform", part, false);
    mounting.stockSource = u"workpiece_transform";
    return mounting;
}

/// The lathe has a workpiece and its stocks in the main spindle, and none in the other one.
TEST(FindReplacedParts, LeavesOutPartsWhileOthersStandInTheirPlaceOrComeFromThere)
{
    const Mounting first(u"workpiece_transform", u"first_part", false);
    const Mounting second(u"workpiece_transform", u"second_part", false);
    const Mounting firstInSubSpindle(u"sub_workpiece_transform", u"first_part", false);
    const Mounting secondInSubSpindle(u"sub_workpiece_transform", u"second_part", false);
    // A mounting ends with its operation: in the second case the fourth operation mounts nothing,
    // so the own parts return there and go again in the fifth.
    const struct
    {
        const char* name;
        std::vector<Mountings> operations;
        std::string areReplaced; ///< y or n for each operation
    } cases[] = {
        {"nothing is mounted", {{}, {}}, "nn"},
        {"from the mounting to its end", {{}, {first}, {second}, {}, {first}}, "nyyny"},
        {"elsewhere", {{firstInSubSpindle}, {secondInSubSpindle}}, "nn"},
        {"one after the other", {{first}, {secondInSubSpindle}}, "yn"},
        {"the part goes over", {{first}, {firstInSubSpindle}, {firstInSubSpindle}, {}}, "yyyn"},
        {"another one takes its stock over", {{first}, {TakeOver(u"second_part")}, {secondInSubSpindle}, {}}, "yyyn"},
    };
    const tests::Simulation simulation("millturn");
    const auto machine = simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    const std::set<misc::vxstring> own = {u"initialstock", u"stock", u"workpiece"};
    for (const auto& [name, mountings, areReplaced] : cases)
    {
        opCollection::vxRovanOperationListImpl operations;
        for (const Mountings& each : mountings)
            operations.AppendOperation().mountings = each;
        std::string found;
        // A set that is neither empty nor exactly the own parts gives '?', which matches no
        // expected text.
        for (const std::set<misc::vxstring>& parts : rovan::FindReplacedParts(*machine, operations))
            found += parts.empty() ? 'n' : parts == own ? 'y' : '?';
        EXPECT_EQ(found, areReplaced) << name;
    }
}

} // namespace
