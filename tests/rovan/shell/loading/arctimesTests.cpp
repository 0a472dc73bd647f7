/*
 * Checks that shell::CorrectArcTimes shares out the time the host gives for an arc among the moves
 * of that arc. Each case becomes a toolpath whose arc moves carry the total as an attribute, and
 * the corrected times are compared with those expected. The copying call runs before the one that
 * works in place, because the second overwrites the input that the first must leave alone.
 */
#include <rovan/shell/loading/arctimes.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace
{

enum class Kind
{
    Straight,
    Piece, ///< of an arc that goes on
    End    ///< of an arc
};

struct Move
{
    Kind kind;
    float time;
};

struct Case
{
    friend std::ostream& operator<<(std::ostream& out, const Case& test) { return out << test.name; }

    const char* name;
    float total; ///< what the host says of each arc
    std::vector<Move> moves;
    std::vector<float> times;
};

vxRovanCADCAMInputOperation::Toolpath MakeToolpath(const Case& test)
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (const Move& given : test.moves)
    {
        vxEnrichedPostedMove move(1);
        move.SetTime(given.time);
        if (given.kind != Kind::Straight)
        {
            const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
            arc->SetSubMove(given.kind == Kind::Piece);
            arc->SetTotalTime(test.total);
            move.AddAttribute(arc);
        }
        toolpath->push_back(move);
    }
    return toolpath;
}

std::vector<float> GetTimes(const cadcam::vxEnrichedPostedTP& toolpath)
{
    std::vector<float> times;
    for (const vxEnrichedPostedMove& move : toolpath)
        times.push_back(move.GetTime());
    return times;
}

class ArcTimes : public testing::TestWithParam<Case>
{
};

TEST_P(ArcTimes, AddUpToThatOfTheArc)
{
    const auto given = MakeToolpath(GetParam());
    const std::vector<float> before = GetTimes(*given);
    EXPECT_EQ(GetTimes(*shell::CorrectArcTimes(given, false)), GetParam().times);
    EXPECT_EQ(GetTimes(*given), before); // it is the host's
    EXPECT_EQ(shell::CorrectArcTimes(given, true), given);
    EXPECT_EQ(GetTimes(*given), GetParam().times);
}

using enum Kind;

// The difference is spread evenly, not in proportion: TooShort lacks 6 - 3 = 3, so each of three
// moves gets 1 more. PieceWouldLoseItsTime has 4 too many, so 2 less each; the piece of 1 would
// drop below zero and keeps its time, while the end goes from 6 to 4. The first move of a toolpath
// is counted but not changed, and a straight move breaks off an arc that has no end yet.
INSTANTIATE_TEST_SUITE_P(
    Cases, ArcTimes,
    testing::Values(
        Case{"Right", 3, {{Straight, 9}, {Piece, 1}, {Piece, 1}, {End, 1}}, {9, 1, 1, 1}},
        Case{"TooShort", 6, {{Straight, 9}, {Piece, 1}, {Piece, 1}, {End, 1}, {Straight, 9}}, {9, 2, 2, 2, 9}},
        Case{"TwoInARow", 4, {{Straight, 9}, {Piece, 1}, {End, 1}, {Piece, 3}, {End, 3}}, {9, 2, 2, 2, 2}},
        Case{"PieceWouldLoseItsTime", 3, {{Straight, 9}, {Piece, 1}, {End, 6}}, {9, 1, 4}},
        Case{"FirstMoveOnlyCounts", 6, {{Piece, 2}, {Piece, 1}, {End, 1}}, {2, 2, 2}},
        Case{"EndsAtFirstMove", 6, {{End, 1}, {Straight, 1}}, {1, 1}},
        Case{"NothingSaid", 0, {{Straight, 9}, {Piece, 1}, {End, 1}}, {9, 1, 1}},
        Case{"Unfinished", 6, {{Straight, 9}, {Piece, 1}, {Straight, 1}, {End, 6}}, {9, 1, 1, 6}}),
    [](const auto& test) { return std::string(test.param.name); });

} // namespace
