#include "CuttingHost.h"

#include <samples/handover/HandOver.h>

#include <random>

using namespace tests;

namespace
{

using Operation = vxRovanCADCAMInputOperation;
using Operations = vxRovanOperationsProgramme::Operations;

Operation GoOn(Operation operation, const std::vector<handover::Mounting>& mountings)
{
    operation.SetMountings(mountings);
    return operation;
}

handover::Mounting TakeOver(const misc::vxstring& part)
{
    handover::Mounting mounting(u"sub_workpiece_transform", part, true);
    mounting.stockSource = u"workpiece_transform";
    return mounting;
}

/// The sub spindle takes the first part over, and the main spindle gets a second one.
Operations MakeParts()
{
    const handover::Mounting first(u"workpiece_transform", u"first_part", false);
    const handover::Mounting firstInSubSpindle(u"sub_workpiece_transform", u"first_part", false);
    const handover::Mounting second(u"workpiece_transform", u"second_part", false);
    return {handover::MillFlats(1, "first"),
            GoOn(handover::GoToPart(2), {first}),
            GoOn(handover::TakePart(3), {TakeOver(u"first_part")}),
            GoOn(handover::MillFlats(4, "second"), {second, firstInSubSpindle}),
            GoOn(handover::MillOtherEnd(5), {second, firstInSubSpindle})};
}

/// What is left of the first part becomes the stock of the second one.
Operations MakeOnePartOfAnother()
{
    const handover::Mounting first(u"workpiece_transform", u"first_part", false);
    return {handover::MillFlats(1, "first"),
            GoOn(handover::GoToPart(2), {first}),
            GoOn(handover::TakePart(3), {first, TakeOver(u"second_part")}),
            GoOn(handover::MillOtherEnd(4), {first, {u"sub_workpiece_transform", u"second_part", false}})};
}

using Shapes = std::map<misc::vxstring, Mesh>;

Shapes GetShapes(CuttingHost& host)
{
    Shapes shapes;
    for (int index = 0; index < static_cast<int>(host.GetService().GetVerificationCount()); ++index)
        shapes[host.GetService().GetVerificationName(index)] = host.GetService().GetStockMesh(index, {});
    return shapes;
}

void ExpectSame(const Shapes& shapes, const Shapes& expected)
{
    ASSERT_EQ(shapes.size(), expected.size());
    for (const auto& [name, mesh] : expected)
    {
        const Mesh& other = shapes.at(name);
        ASSERT_EQ(other == nullptr, mesh == nullptr) << name.ToAscii();
        EXPECT_TRUE(mesh == nullptr || AreSame(other, mesh))
            << name.ToAscii() << " " << GetVolume(*other) << " " << GetVolume(*mesh);
    }
}

std::uint32_t CountMoves(const Operations& operations)
{
    std::size_t count = 0;
    for (const Operation& operation : operations)
        count += operation.GetEnrichedPostedTP()->size();
    return static_cast<std::uint32_t>(count);
}

TEST(HandedOverStocks, AreTheSameWhateverWayTheSimulationGoes)
{
    for (const Operations& operations : {MakeParts(), MakeOnePartOfAnother(), MakeSlots()})
    {
        const std::string machine = operations.size() > 2 ? "millturn" : "mill3";
        Shapes expected;
        {
            CuttingHost host(operations, machine);
            host.Run();
            expected = GetShapes(host);
        }
        for (unsigned seed = 0; seed < 6; ++seed)
        {
            std::mt19937 random(seed);
            const auto pick = [&](std::uint32_t count) { return static_cast<std::uint32_t>(random() % count); };
            CuttingHost host(operations, machine);
            vxRovanFacade& facade = host.host.facade;
            std::ostringstream way;
            for (int step = 0; step < 12; ++step)
                switch (pick(10))
                {
                case 0:
                    way << " restart";
                    facade.RestartSimulation();
                    break;
                case 1:
                    way << " next";
                    facade.GoToNextOperation();
                    break;
                case 2:
                    way << " back";
                    facade.GoToPrevOperation();
                    break;
                case 3:
                    way << " off-on";
                    facade.EnableVerification(false);
                    host.GoTo(1 + pick(CountMoves(operations)));
                    facade.EnableVerification(true);
                    break;
                case 4:
                    way << " material";
                    facade.UpdateCuttingMaterial({}, {}, {});
                    break;
                case 5:
                {
                    const int count = 1 + static_cast<int>(pick(5));
                    way << " fw" << count;
                    facade.GoNStepsFw(count);
                    break;
                }
                case 6:
                {
                    const int count = 1 + static_cast<int>(pick(5));
                    way << " bk" << count;
                    facade.GoNStepsBk(count);
                    break;
                }
                default:
                {
                    const std::uint32_t number = 1 + pick(CountMoves(operations));
                    way << " " << number;
                    host.GoTo(number);
                }
                }
            host.Run();
            SCOPED_TRACE(way.str());
            ExpectSame(GetShapes(host), expected);
            EXPECT_EQ(host.errors, 0);
        }
    }
}

} // namespace
