#include <rovan/verification/plugin/targetgroups.h>

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdWorkPiece.h>

#include <gtest/gtest.h>

#include <tests/rovan/shell/Simulation.h>
#include <tests/rovan/shell/material/boxes.h>

namespace
{

using Names = std::vector<misc::vxstring>;
using Mounting = vxRovanOperationDefines::Mounting;

template <class Part>
rovan::vxRovanMachDef::Object MakePart(const misc::vxstring& name)
{
    return misc::MakeAutoPointer<Part>(
        name, tests::MakeBox(0, 10, 0, 10, 0, 10), misc::vxstring(), measures::vxUnitsFactory::Metric);
}

/// A mill with two magazines: a clamp, and another part with its stock.
struct MillWithMagazines
{
    MillWithMagazines()
    {
        GetMachine().AddObject(MakePart<rovan::mkdFixture>(u"jaw"), nullptr, u"clamp");
        GetMachine().AddObject(MakePart<rovan::mkdWorkPiece>(u"other_workpiece"), nullptr, u"other");
        GetMachine().AddObject(MakePart<rovan::mkdStockGeometry>(u"other_stock"), nullptr, u"other");
    }

    [[nodiscard]] rovan::vxRovanMachDef& GetMachine()
    {
        return *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    }
    void LoadWith(const std::vector<Mounting>& mountings)
    {
        auto operations = tests::MakeOperations(tests::sampleJobs[0]);
        for (vxRovanCADCAMInputOperation& operation : operations)
            operation.SetMountings(mountings);
        simulation.Load(operations);
    }
    /// Each with its workpiece.
    [[nodiscard]] Names FindParts()
    {
        Names names;
        for (const auto& group : rovan::FindTargetGroups(simulation.shell))
            names.push_back(group->stock->GetName() + u"/" +
                            (group->workpiece ? group->workpiece->GetName() : misc::vxstring()));
        return names;
    }

    tests::Simulation simulation{"mill3"};
};

TEST(FindTargetGroups, LeavesOutOnlyWhatAnotherPartReplaces)
{
    const struct
    {
        const char* name;
        std::vector<Mounting> mountings;
        Names parts;
    } cases[] = {
        {"nothing is mounted", {}, {u"stock/workpiece"}},
        {"a clamp beside the part", {{u"workpiece_transform", u"clamp", false}}, {u"stock/workpiece"}},
        {"a part in its place", {{u"workpiece_transform", u"other", false}}, {u"other_stock/other_workpiece"}},
        {"a part beside it", {{u"X", u"other", false}}, {u"stock/workpiece", u"other_stock/other_workpiece"}},
    };
    for (const auto& [name, mountings, parts] : cases)
    {
        MillWithMagazines mill;
        mill.LoadWith(mountings);
        EXPECT_EQ(mill.FindParts(), parts) << name;
    }
}

TEST(FindTargetGroups, TakesAStockWithoutAFinishedPart)
{
    MillWithMagazines mill;
    mill.GetMachine().RemoveObject(mill.GetMachine().GetKinematicObject(u"workpiece"));
    mill.GetMachine().RemoveObject(mill.GetMachine().GetKinematicObject(u"initialstock"));
    mill.LoadWith({});
    EXPECT_EQ(mill.FindParts(), Names{u"stock/"});
}

} // namespace
