/*
 * Checks how the moves of several streams, joined into one sequence, are marked as sub-moves. A
 * descriptor holds for each stream the move where it stands and how much of that move is done.
 * UpdateMultiplexedDescriptorFlags compares two descriptors that follow each other and sets the
 * mark of the current one, but can also correct the previous one, as some ends show only when a
 * stream goes on.
 */
#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <gtest/gtest.h>

#include <sstream>

namespace
{

using opCollection::MultiplexedMoveDescriptor;

/// The moves of a stream: the second and the fourth only lead on, the one by its own mark, the other as a piece of an
/// arc.
class StreamMoves
{
public:
    StreamMoves()
    {
        for (int number = 1; number <= 6; ++number)
            m_moves.push_back(vxEnrichedPostedMove(1));
        Find(2).SetSubMove(true);
        const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
        arc->SetSubMove(true);
        Find(4).AddAttribute(arc);
        // This move has an arc but no mark, so it ends the arc to which move 4 belongs.
        Find(5).AddAttribute(misc::MakeAutoPointer<vxArcAttribute>());
    }

    /// @param places for each stream the number of its move and what is done of it, such as "3:1 2:0.5"
    [[nodiscard]] MultiplexedMoveDescriptor Describe(const std::string& places, bool isSubMove = false)
    {
        MultiplexedMoveDescriptor descriptor{isSubMove, {}};
        std::istringstream text(places);
        std::uint64_t number = 0;
        double fraction = 0;
        // "3:1 2:0.5" puts stream 1 at the end of move 3 and stream 2 halfway through move 2.
        // Numbers must lie within 1 to 6, as std::next doesn't check the range.
        for (char colon = 0; text >> number >> colon >> fraction;)
            descriptor.locations.push_back({.stream = descriptor.locations.size() + 1,
                                            .operation = {},
                                            .move = std::next(std::as_const(m_moves).begin(), number - 1),
                                            .fraction = fraction,
                                            .moveNumber = number});
        return descriptor;
    }

private:
    vxEnrichedPostedMove& Find(int number) { return *std::next(m_moves.begin(), number - 1); }

    cadcam::vxEnrichedPostedTP m_moves;
};

TEST(UpdateMultiplexedDescriptorFlags, LooksForStreamsThatEndAMove)
{
    // A descriptor is a sub-move when a stream has come to a split piece and no other stream ends
    // a move of its own. From "1:1 1:1" to "2:1 3:0.5" nobody ends a move, so it is one, but with
    // "2:1 3:1" stream 2 ends move 3, so it isn't.
    const struct
    {
        const char* name;
        const char* previous;
        bool wasSubMove;
        const char* current;
        bool isPreviousSubMove;
        bool isSubMove;
    } cases[] = {
        {"nobody is in a split move", "1:1 1:1", false, "3:1 3:1", false, false},
        {"one in a split move, the other within its move", "1:1 1:1", false, "2:1 3:0.5", false, true},
        {"one in a split arc, the other within its move", "3:1 1:1", false, "4:1 3:0.5", false, true},
        {"an arc that ends", "4:1 3:0.5", true, "5:1 3:0.8", true, false},
        {"one in a split move, the other at the end of a new one", "1:1 1:1", false, "2:1 3:1", false, false},
        {"the other has ended its move only now", "1:1 3:0.5", false, "2:1 3:1", false, true},
        {"the other goes on, so it had ended its move", "2:1 3:1", true, "3:0.5 5:0.5", false, false},
        {"nobody but the one in the split move goes on", "2:1 3:0.5", true, "3:0.5 3:1", true, false},
        {"a move that ended stays one", "1:1 3:1", false, "2:1 3:1", false, true},
        {"a stream that wasn't there", "1:1", false, "2:1 3:1", false, true},
    };
    StreamMoves moves;
    for (const auto& each : cases)
    {
        MultiplexedMoveDescriptor previous = moves.Describe(each.previous, each.wasSubMove);
        MultiplexedMoveDescriptor current = moves.Describe(each.current);
        // Both descriptors can change: after "2:1 3:1", marked as a sub-move, the step to "3:0.5
        // 5:0.5" shows that stream 2 had ended move 3, and the earlier mark is taken back.
        UpdateMultiplexedDescriptorFlags(current, previous);
        EXPECT_EQ(previous.subMove, each.isPreviousSubMove) << each.name;
        EXPECT_EQ(current.subMove, each.isSubMove) << each.name;
    }
}

} // namespace
