/*
 * Checks the handles and iterators through which moves of a loaded programme are reached.
 * Operations are loaded from a short text in which m is a move and s a sub-move, numbered from 1.
 * A handle refers to the move in the programme and raises an error once the list is cleared, while
 * a copy has its own data and lives on. Iterators step from move to move, pass over sub-moves and
 * gather their marks.
 */
#include <rovan/errors/vxRovanTimeBasedException.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <tests/rovan/operations/LoadedOperations.h>
#include <tests/support/Exceptions.h>

namespace
{

using misc::vxstring;
using opCollection::vxRovanComplexMove;
using opCollection::vxRovanComplexMoveIterator;
using opCollection::vxRovanCoreMove;
using tests::LoadedOperations;

const auto raisesNullAccess = tests::Raises(0, u"Accessing VX_NULL pointer");

TEST(vxRovanComplexMove, JoinsItsCommentOnce)
{
    // The first separator becomes a space and later ones vanish, so three pieces give "A BC". An
    // empty comment is replaced by the move ID. With isWhole, "-_" separates as one piece of text,
    // otherwise each of its characters does. Quotes protect what is inside them, and a text of
    // nothing but separators stays as it is.
    const struct
    {
        const char16_t* comment;
        const char16_t* moveId;
        const char16_t* separator;
        bool isWhole;
        const char16_t* expected;
    } cases[] = {{u"A<EOC>B<EOC>C", u"id", u"<EOC>", false, u"A BC"},
                 {u"", u"N1+N2", u"+", false, u"N1 N2"},
                 {u"a-b_c", u"", u"-_", false, u"a bc"},
                 {u"a-b-_c", u"", u"-_", true, u"a-b c"},
                 {u"\"a-b\"-c", u"", u"-", false, u"a-b c"},
                 {u"", u"", u"-", false, u""},
                 {u"--", u"", u"-", false, u"--"}};
    for (const auto& [comment, moveId, separator, isWhole, expected] : cases)
    {
        const LoadedOperations loaded("m");
        loaded.GetMove(1).SetComment(comment);
        loaded.GetMove(1).SetMoveId(moveId);
        const auto first = loaded.handle.GetTheFirstMove();
        EXPECT_EQ(first->GetCommentWithoutSeparators(separator, isWhole), expected);
        // The result of the first call is kept, so other separators no longer have an effect.
        EXPECT_EQ(first->GetCommentWithoutSeparators(u"A", true), expected) << "only the first call looks";
    }
}

struct Times final : opCollection::MoveTimes
{
    double TimeAt(const vxRovanCoreMove& move) const override
    {
        if (!areUsable)
            throw exceptions::vxRovanTimeBasedException(exceptions::vxRovanTimeBasedException::NoTime);
        // The time depends on the number and the completion factor, so a wrong move or a lost
        // factor shows in the result.
        return 10 * move.GetNciNr() * move.GetCompletionFactor();
    }

    bool areUsable = true;
};

TEST(vxRovanComplexMove, KnowsWhenItEnds)
{
    Times times;
    LoadedOperations loaded("mm", &times);
    loaded.GetMove(2).SetCompletionFactor(0.5);
    // Move 2, half done: 10 * 2 * 0.5 = 10.
    EXPECT_EQ(loaded.handle.GetTheLastMove()->GetAbsoluteTime(), 10);
    times.areUsable = false;
    // The time-based exception is caught on the way and becomes 0. The error for the service that
    // hasn't been built, tested below, does reach the caller.
    EXPECT_EQ(loaded.handle.GetTheLastMove()->GetAbsoluteTime(), 0);
    EXPECT_EQ(vxRovanComplexMove().GetAbsoluteTime(), 0);
    EXPECT_THAT([] { (void)LoadedOperations("m").handle.GetTheFirstMove()->GetAbsoluteTime(); },
                tests::Raises(0, u"DynamicMoveInfoService instance has not been built yet."));
}

TEST(vxRovanComplexMove, OutlivesTheProgrammeOnlyAsACopy)
{
    const Times times;
    LoadedOperations loaded("mm", &times);
    const std::vector<opCollection::ReferenceStreamLocation> locations(1);
    // The move keeps a pointer to the vector, which therefore has to outlive its use.
    loaded.GetMove(2).SetReferenceStreamLocations(&locations);
    vxRovanComplexMove shown;
    // Assigning a handle makes it refer to the same move, whereas MakeCopy takes the contents as
    // they are now.
    shown = *loaded.handle.GetTheLastMove();
    const auto copy = vxRovanComplexMove::MakeCopy(loaded.GetMove(2), loaded.list->GetProgramme());
    shown.SetAdditionalInfo(5);
    EXPECT_EQ(loaded.GetMove(2).GetAdditionalInfo(), 5) << "all handles see it";
    EXPECT_EQ(copy.GetReferenceStreamLocations().Get(), &locations);

    loaded.list->Clear();
    EXPECT_EQ(copy.GetNciNr(), 2);
    // The 5 was set after the copy was made, so the copy still has 0.
    EXPECT_EQ(copy.GetAdditionalInfo(), 0);
    // The whole move 2 gives 10 * 2 * 1 = 20, even with the list cleared.
    EXPECT_EQ(copy.GetAbsoluteTime(), 20);
    EXPECT_THAT([&] { (void)copy.GetReferenceStreamLocations(); }, raisesNullAccess) << "they go with the programme";
    EXPECT_THAT([&] { (void)shown.GetNciNr(); }, raisesNullAccess);
    EXPECT_THAT([&] { (void)shown.GetAbsoluteTime(); }, raisesNullAccess);
    EXPECT_THAT([] { (void)vxRovanComplexMove().GetFeedRate(); }, raisesNullAccess);
}

/// The NCI numbers on the way from there to an end, or to the first move that comes again.
template <class Step>
std::vector<std::uint32_t> Walk(vxRovanComplexMoveIterator move, Step step)
{
    std::vector<std::uint32_t> numbers;
    // The check for an empty list has to come before back(), which is undefined without elements.
    while (move.IsValid() && (numbers.empty() || numbers.back() != move->GetNciNr()))
    {
        numbers.push_back(move->GetNciNr());
        step(move);
    }
    return numbers;
}

TEST(vxRovanComplexMoveIterator, PassesOverSubMoves)
{
    using Numbers = std::vector<std::uint32_t>;
    const auto forward = [](vxRovanComplexMoveIterator& move) { move++; };
    const auto back = [](vxRovanComplexMoveIterator& move) { move--; };
    // In "mssmm" a step forward from 1 leads to 4. The first move of the programme counts even
    // when it is an s, so "ssmm" starts with 1. In "mss" nothing but sub-moves follow, so both
    // ways end at 1.
    const struct
    {
        const char* moves;
        Numbers forward;
        Numbers back;
    } cases[] = {{"mmm", {1, 2, 3}, {3, 2, 1}},
                 {"mssmm", {1, 4, 5}, {5, 4, 1}},
                 {"ssmm", {1, 3, 4}, {4, 3, 1}},
                 {"mss", {1}, {1}}};
    for (const auto& [moves, expectedForward, expectedBack] : cases)
    {
        const LoadedOperations loaded(moves);
        EXPECT_EQ(Walk(loaded.handle.GetTheFirstMove(), forward), expectedForward) << moves;
        EXPECT_EQ(Walk(loaded.handle.GetTheLastMove(), back), expectedBack) << moves;
    }
}

TEST(vxRovanComplexMoveIterator, StepsToWhatItReturns)
{
    const LoadedOperations loaded("mm");
    vxRovanComplexMoveIterator move = loaded.handle.GetTheFirstMove();
    // Although written as a postfix, the operator returns the iterator after the step, so callers
    // can't get the old position from it.
    EXPECT_EQ((move++)->GetNciNr(), 2) << "the new position";
    EXPECT_EQ(move, loaded.handle.GetTheLastMove());
    EXPECT_EQ((move--)->GetNciNr(), 1);
    // A step back from the first move gives an invalid iterator without an error, whereas a step
    // forward from the end raises one.
    EXPECT_FALSE((move--).IsValid());

    vxRovanComplexMoveIterator end = loaded.handle.GetTheLastNonEmptyOperation().GetComplexMoveListEnd();
    EXPECT_THAT([&] { (void)end->GetNciNr(); }, tests::Raises(0, u"Invalid core move iterator."));
    EXPECT_THAT([&] { end++; },
                tests::Raises(0, u"vxMemoryPoolList::const_iterator will run out of scope (operator ++)"));

    vxRovanComplexMoveIterator old = loaded.handle.GetTheFirstMove();
    // The iterator has already read its move here, so the checks after Clear() also show that it
    // doesn't answer from what it read before.
    EXPECT_EQ(old->GetNciNr(), 1);
    loaded.list->Clear();
    EXPECT_FALSE(old.IsValid());
    EXPECT_THAT([&] { (void)old->GetNciNr(); }, raisesNullAccess);
    EXPECT_THAT([&] { old++; }, raisesNullAccess);
    EXPECT_THAT([&] { end--; }, raisesNullAccess);
    EXPECT_THAT([&] { (void)old.GetAdditionalInfo(); }, raisesNullAccess);
}

TEST(vxRovanComplexMoveIterator, GathersTheMarksOfSubMoves)
{
    // Moves 2 and 3 are sub-moves that lead to move 4, so these three share 0x1 | 0x4 | 0x80 =
    // 0x85. Move 1 stands alone and keeps 0x100.
    const LoadedOperations loaded("mssm");
    for (const auto& [number, info] : {std::pair(1U, 0x100U), {2U, 0x1U}, {3U, 0x4U}, {4U, 0x80U}})
        loaded.GetMove(number).SetAdditionalInfo(info);
    for (const auto& [number, expected] : {std::pair(1U, 0x100), {2U, 0x85}, {3U, 0x85}, {4U, 0x85}})
    {
        // Stepping would pass over the sub-moves, so the iterator is placed on each move by its
        // number.
        const vxRovanComplexMoveIterator move(loaded.list->GetMoveByNciNumber(number).move,
                                              loaded.list->GetProgramme());
        EXPECT_EQ(move.GetAdditionalInfo(), expected) << number;
    }
}

} // namespace
