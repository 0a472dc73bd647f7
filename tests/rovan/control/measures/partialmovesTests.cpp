/*
 * Checks how a point on the way through a programme, or a move number with a completion, becomes a
 * place and a part of a move. A search move by move is the yardstick for FindPlaceOnTheWay on
 * random programmes, while fixed examples cover rounding, refused requests and rotary axes. Axis
 * values are set before the lengths are asked for, because SmallSimulation measures these once and
 * keeps them.
 */
#include <rovan/control/measures/partialmoves.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/model/mkdRotationalAxis.h>

#include <cadcam/posted/vxShortestPathRotationAttribute.h>

#include <misc/core/units.h>
#include <misc/messages/codes.h>

#include <tests/rovan/control/SmallSimulation.h>
#include <tests/support/Exceptions.h>

#include <random>

namespace
{

using opCollection::Direction;
using opCollection::MovePlace;
using tests::SmallSimulation;

/// Looks for the last move that ends at the point or before, move by move.
std::uint32_t WalkTo(const SmallSimulation& simulation, const MoveMeasure& measure, double point)
{
    // next runs one move ahead of place. The search goes on while ends are equal, so it gives the
    // last of several moves that end at the point: with ends 0, 1, 1, 2 and point 1 it gives move
    // 3.
    MovePlace place = simulation.programme->GetMoveByNciNumber(1);
    MovePlace next = place;
    while (simulation.programme->StepMove(next, Direction::Forward) &&
           measure.At(next.move->GetNciNr()) <= point + 1e-12)
        place = next;
    return place.move->GetNciNr();
}

TEST(partialmoves, LieWhereTheWaySaysSo)
{
    std::mt19937 random{2}; // NOLINT: the same in each run
    for (int round = 0; round < 200; ++round)
    {
        SmallSimulation simulation("mmmm|mmm|m|mmmm");
        for (const auto& operation : simulation.programme->GetOperations())
            for (opCollection::vxRovanCoreMove& move : operation->moves) // some stand still
                move.SetAxisValue(0, static_cast<float>(random() % 4));
        const auto measure = simulation.GetSimulationMovesCache();
        for (int count = 0; count < 20; ++count)
        {
            // The remainder reaches 0 and 100, so both ends of the way can come up.
            const double point = measure->GetTotal() * double(random() % 101) / 100;
            const auto nearest = static_cast<std::uint32_t>(random() % 12 + 1);
            opCollection::vxRovanCoreMove room;
            const PlaceOnTheWay found =
                FindPlaceOnTheWay(simulation, *simulation.programme, *measure, point, nearest, room);
            // nearest wins if it ends at the point itself, even when other moves do so too.
            // Otherwise the last move that ends at the point or before it counts.
            const std::uint32_t number =
                std::abs(measure->At(nearest) - point) <= 1e-12 ? nearest : WalkTo(simulation, *measure, point);
            ASSERT_EQ(found.place.move->GetNciNr(), number);
            const double done = point - measure->At(number);
            // A part is due only if the point lies past the end of the move found.
            ASSERT_EQ(found.partialMove == nullptr, done <= 1e-12) << point;
            if (found.partialMove == nullptr)
                continue;
            ASSERT_EQ(found.partialMove->GetNciNr(), number + 1);
            ASSERT_NEAR(measure->At(number + 1, found.partialMove->GetCompletionFactor()), point, 1e-9);
            // The first move of an operation has no length here, so the part lies in the same
            // operation as the move before it, and their X values can be compared. These are
            // floats, hence the wider tolerance.
            ASSERT_NEAR(std::abs(found.partialMove->GetAxisValue(0) - found.place.move->GetAxisValue(0)), done, 1e-6);
        }
    }
}

/// On long ways, points are rounded by more than the tolerance.
TEST(partialmoves, NobodySeesWhatIsOnlyRounded)
{
    SmallSimulation simulation("mmm");
    // Move 2 ends at 99999, where neighbouring doubles are about 1.5e-11 apart. The errors below
    // thus amount to one or two such steps, and still no part may come of them.
    for (const auto& [nciNr, x] : {std::pair(2U, 1e5F), {3U, 2e5F}})
        simulation.programme->GetMoveByNciNumber(nciNr).move->SetAxisValue(0, x);
    const auto measure = simulation.GetSimulationMovesCache();
    for (const double error : {-3e-11, -1e-11, 0.0, 1e-11, 3e-11})
    {
        opCollection::vxRovanCoreMove room;
        const PlaceOnTheWay found =
            FindPlaceOnTheWay(simulation, *simulation.programme, *measure, measure->At(2) + error, 1, room);
        EXPECT_EQ(found.place.move->GetNciNr(), 2) << error;
        EXPECT_EQ(found.partialMove, nullptr) << error;
    }
}

TEST(partialmoves, FindAnyPartByItsNumber)
{
    SmallSimulation simulation("mm|m");
    // In move 2, X goes from 1 to 2 in a time of 1, so a quarter of it gives 1.25 and 0.25.
    EXPECT_EQ(GetMoveOnTheWay(simulation, 2, 0.25)->GetAxisValue(0), 1.25F);
    EXPECT_EQ(GetMoveOnTheWay(simulation, 2, 0.25)->GetTime(), 0.25F);
    EXPECT_EQ(GetMoveOnTheWay(simulation, 2, 1)->GetAxisValue(0), 2);
    // The first move has none before it from which a part could start.
    EXPECT_THAT([&] { static_cast<void>(GetMoveOnTheWay(simulation, 1, 0.5)); },
                tests::Raises<exceptions::vxRovanException>(codes::NoNeighbours));
    // Move 1 keeps its single axis, so the second axis has no value to start from.
    simulation.programme->GetMoveByNciNumber(2).move->SetAxisCount(2);
    EXPECT_THAT([&] { static_cast<void>(GetMoveOnTheWay(simulation, 2, 0.5)); },
                tests::Raises<exceptions::vxRovanException>(codes::DifferentAxisCounts));
}

TEST(partialmoves, TurnTheShortWayWhereTheyMay)
{
    struct Case
    {
        float before;
        float after;
        double limit; ///< of the axis, both ways
        bool hasAttribute;
        float quarter; ///< after a quarter of the move
    };
    // From 350 to 10 the short way is 20 degrees, and a quarter of it leads to 355. The long way
    // goes back by 340 and reaches 350 - 85 = 265. The attribute has no effect on an axis limited
    // to 170 both ways, and from 0 to 360 the short way is no turn.
    const Case cases[] = {
        {350, 10, 1e4, true, 355},
        {10, 350, 1e4, true, 5},
        {350, 10, 1e4, false, 265},
        {350, 10, 170, true, 265},
        {0, 180, 1e4, true, 45}, // no way is shorter
        {0, 360, 1e4, true, 0},
    };
    for (const auto& [before, after, limit, hasAttribute, quarter] : cases)
    {
        SmallSimulation simulation("mm");
        const auto axis = misc::MakeAutoPointer<rovan::mkdRotationalAxis>(
            u"X", cadcam::vxTPoint3d<float>(0, 0, 1), cadcam::vxTPoint3d<float>(), measures::vxUnitsFactory::Metric);
        axis->SetMinValue(-limit);
        axis->SetMaxValue(limit);
        // The processor has to know X as a rotary axis, since the programme holds only its name.
        simulation.processor.AddObject(axis, {});
        opCollection::CoreMoves& moves = simulation.programme->GetOperationAt(0)->moves;
        moves[0].SetAxisValue(0, before);
        moves[1].SetAxisValue(0, after);
        if (hasAttribute)
            moves[1].AddAttribute(
                misc::MakeAutoPointer<vxShortestPathRotationAttribute>(std::vector{misc::vxstring(u"X")}));
        EXPECT_EQ(GetMoveOnTheWay(simulation, 2, 0.25)->GetAxisValue(0), quarter) << before << " to " << after;
    }
}

} // namespace
