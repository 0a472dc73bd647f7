/*
 * Checks a single move and the container that holds an operation's moves. A move carries its
 * number, marks, completion factor and a pointer to stream locations, and copying takes all of
 * these along without tying the two moves together. The container keeps its elements at a fixed
 * address while it grows, and its positions lead through it in both directions.
 */
#include <rovan/operations/moves/CoreMoves.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <tests/support/Exceptions.h>

namespace
{

using opCollection::CoreMoves;
using opCollection::vxRovanCoreMove;

TEST(vxRovanCoreMove, IsCarriedOutInPart)
{
    // A factor has to lie above 1e-12 and may exceed 1 by no more than a rounding error: 1 + 1e-13
    // is accepted and counts as complete, but 1.0000001 raises 171. Values that are too small
    // raise 172, and so does NaN, which a plain "less than" check would let through.
    const struct
    {
        double factor;
        std::uint32_t error;
        bool isPartial;
    } cases[] = {{0.5, 0, true},
                 {2e-12, 0, true},
                 {1 + 1e-13, 0, false},
                 {1, 0, false},
                 {1.0000001, 171, false},
                 {1e-12, 172, false},
                 {-1, 172, false},
                 {std::numeric_limits<double>::quiet_NaN(), 172, false}};
    for (const auto& [factor, error, isPartial] : cases)
    {
        vxRovanCoreMove move;
        if (error != 0)
            EXPECT_THAT([&] { move.SetCompletionFactor(factor); }, tests::Raises(error)) << factor;
        else
            move.SetCompletionFactor(factor);
        // A refused factor leaves the earlier one, here the 1 of a new move.
        EXPECT_EQ(move.GetCompletionFactor(), error != 0 ? 1 : factor);
        EXPECT_EQ(move.IsPartial(), isPartial) << factor;
    }
}

TEST(vxRovanCoreMove, CopiesWhatItConsistsOf)
{
    const std::vector<opCollection::ReferenceStreamLocation> locations(2);
    vxRovanCoreMove source(vxEnrichedPostedMove(2));
    source.SetNciNr(3);
    source.SetBlockNr(2);
    source.SetAdditionalInfo(0x81);
    source.SetCompletionFactor(0.25);
    source.SetReferenceStreamLocations(&locations);

    vxRovanCoreMove copy;
    copy = source;
    EXPECT_EQ(copy, source);
    EXPECT_EQ(copy.GetAdditionalInfo(), 0x81);
    // The pointer is copied, not the vector, so both moves look at the same locations.
    EXPECT_EQ(copy.GetReferenceStreamLocations().Get(), &locations);
    copy.SetCompletionFactor(0.5);
    EXPECT_EQ(source.GetCompletionFactor(), 0.25);
    EXPECT_NE(copy, source);

    // Locations go with the programme from which they come, so none must stay behind.
    copy = vxRovanCoreMove();
    EXPECT_TRUE(copy.GetReferenceStreamLocations().IsNull());
}

TEST(CoreMoves, LeadToEachMoveInBothDirections)
{
    for (const std::uint32_t count : {0U, 1U, 15U, 16U, 17U, 1000U})
    {
        CoreMoves moves;
        std::vector<const vxRovanCoreMove*> places;
        for (std::uint32_t number = 0; number < count; ++number)
        {
            vxRovanCoreMove move(vxEnrichedPostedMove(7)); // more values than lie in the move itself
            move.SetNciNr(number);
            // The addresses are noted while the container still grows, so the loop below notices
            // if a later push_back has moved an element.
            places.push_back(&moves.push_back(std::move(move)));
        }

        const CoreMoves copy = moves;
        std::uint32_t number = 0;
        for (CoreMoves::Position position = moves.begin(); position != moves.end(); ++position, ++number)
        {
            EXPECT_EQ(position.Get(), places[number]) << "moves stay where they are";
            EXPECT_EQ(position->GetNciNr(), number);
            // The copy has elements of its own, so they are compared by value and not by address.
            EXPECT_EQ(copy[number], *position);
        }
        EXPECT_EQ(number, count);
        // A step back from the end leads to the last move, and one from the first leads to the end
        // again, which stops the loop. With no moves, the step back stays at the end and the body
        // isn't entered.
        for (CoreMoves::Position position = --moves.end(); !position.IsEnd(); --position)
            EXPECT_EQ(position->GetNciNr(), --number);
        EXPECT_EQ(number, 0);
    }
    EXPECT_THAT([] { ++CoreMoves().end(); },
                tests::Raises(0, u"vxMemoryPoolList::const_iterator will run out of scope (operator ++)"));
}

} // namespace
