/*
 * Moves two random bodies about and checks that the answers of a PairWatch don't depend on what it
 * was asked before. The first test keeps one watch for 100 steps and compares it with a watch made
 * anew for each question, which gets the bodies the other way round. The second puts 20 stages
 * into one way and compares its single answer with those for the stages asked one by one. Each
 * round draws from one generator seeded by its number, so a failing seed can be run again by
 * itself.
 */
#include "../Judge.h"
#include "../Rounds.h"

#include <engines/collision/core/Body.h>
#include <engines/collision/core/PairWatch.h>
#include <engines/collision/core/Tree.h>

#include <gtest/gtest.h>

namespace
{

using collision::PairAnswer;
using collision::PairWatch;
using collision::Pose;
using collision::Way;

/// Moves on in steps of one size, now and then with a leap, or in two stages, or not at all.
void MoveOn(Way& way, const collision::Tree& tree, shapes::Random& random, double size)
{
    const auto getNext = [&](double step)
    {
        Pose next = way.GetPose();
        const Pose change = shapes::GetRandomPose(random, step, step);
        // Only the rotation of the combination is used; the position gets its own step below.
        next.rotation = Combine(change, next).rotation;
        // With shifts of at most s, a coordinate within 50 s stays there, as 0.98 * 50 s + s is 50
        // s again.
        next.position = 0.98 * next.position + change.position; // stays around
        return next;
    };
    // Of the 16 values, 0 leaps, 1 to 3 leave the way as it is, 4 to 15 move in stage 0, and 14
    // and 15 add a move in stage 1.
    const auto choice = random() % 16;
    if (choice == 0)
        way.Place(getNext(1), tree.GetBall());
    if (choice > 3)
        way.Move(way.GetPose(), getNext(size), 0, tree.GetBall());
    if (choice > 13)
        way.Move(way.GetPose(), getNext(size), 1, tree.GetBall());
}

TEST(PairWatchTests, AnswersDontDependOnMemory)
{
    const tests::Rounds rounds(150);
    std::array<unsigned, 3> counts{};
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        shapes::Random random(seed);
        const collision::Body first(shapes::MakeRandom(random));
        const collision::Body second(shapes::MakeRandom(random));
        // The exponent is drawn evenly, so small steps of about 0.001 come as often as large ones
        // of about 0.3.
        const double size = std::pow(10, shapes::GetRandom(random, -3, -0.5));
        const std::vector<double> depths = random() % 4 != 0 ? std::vector{0.0} : std::vector{0.01, 0.05, 0.2};
        const collision::PairQuestion question = {depths, random() % 2 == 0 ? 0 : 0.1, random() % 2 == 0};
        Way firstWay;
        Way secondWay;
        secondWay.Place(shapes::GetRandomPose(random, 3, 2), second.GetTree().GetBall());
        PairWatch watch;
        for (int step = 0; step < 100; ++step)
        {
            MoveOn(firstWay, first.GetTree(), random, size);
            MoveOn(secondWay, second.GetTree(), random, size);
            const PairAnswer answer = watch.Ask(first.GetTree(), firstWay, second.GetTree(), secondWay, question);
            const PairAnswer fresh = PairWatch().Ask(second.GetTree(), secondWay, first.GetTree(), firstWay, question);
            ASSERT_EQ(answer.isColliding, fresh.isColliding) << step;
            ASSERT_EQ(answer.exceededDepths, fresh.exceededDepths) << step;
            ASSERT_EQ(answer.isNear, fresh.isNear) << step;
            ++counts[answer.isColliding ? 0 : answer.isNear ? 1 : 2];
            // Has to wait until both watches were asked, as they must judge the same movement. The
            // next step goes on from the pose that the way still gives.
            firstWay.Forget();
            secondWay.Forget();
        }
    }
    // Equal answers prove little if bodies never meet or never part. With 150 seeds there are
    // 15000 answers, and each kind has to come up more than 450 times.
    for (const unsigned count : counts)
        EXPECT_GT(count, (rounds.last - rounds.first) * 3);
}

/// Bodies that are far apart for a part of a long way needn't be looked at there; but they may be put elsewhere, too.
TEST(PairWatchTests, LongWaysTellWhatTheirPartsDo)
{
    constexpr std::size_t stageCount = 20;
    const tests::Rounds rounds(300);
    std::array<unsigned, 3> counts{};
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        shapes::Random random(seed);
        const std::array<collision::Body, 2> bodies = {collision::Body(shapes::MakeRandom(random)),
                                                       collision::Body(shapes::MakeRandom(random))};
        const std::array<double, 3> depths = {0, 0.05, 0.2};
        const collision::PairQuestion question = {depths, random() % 2 == 0 ? 0 : 0.1, true};
        const double size = std::pow(10, shapes::GetRandom(random, -3, -0.5));
        const auto ask = [&](const std::array<Way, 2>& ways)
        { return PairWatch().Ask(bodies[0].GetTree(), ways[0], bodies[1].GetTree(), ways[1], question); };
        std::array<Way, 2> whole;
        std::array<Way, 2> part;
        PairAnswer parts;
        for (std::size_t stage = 0; stage < stageCount; ++stage)
        {
            for (std::size_t i = 0; i < 2; ++i)
            {
                const collision::Ball& reach = bodies[i].GetTree().GetBall();
                // In stage 0 the second body is always put elsewhere, since both ways start at the
                // same pose.
                const bool isPutElsewhere = (stage == 0 && i == 1) || random() % 16 == 0;
                const Pose from = isPutElsewhere ? shapes::GetRandomPose(random, 3, 3) : part[i].GetPose();
                Pose to = from;
                const Pose change = shapes::GetRandomPose(random, size, size);
                to.rotation = Combine(change, to).rotation;
                to.position = to.position + change.position;
                // The whole way gathers the movement under its stage number, while the part only
                // ever holds one stage, as stage 0.
                whole[i].Move(from, to, stage, reach);
                part[i].Move(from, to, 0, reach);
            }
            const PairAnswer answer = ask(part);
            parts.isColliding |= answer.isColliding;
            parts.isNear |= answer.isNear;
            // The deepest stage counts: 1 exceeded depth in one stage and 3 in another make 3 for
            // the whole way.
            parts.exceededDepths = std::max(parts.exceededDepths, answer.exceededDepths);
            for (Way& way : part)
                way.Forget();
        }
        const PairAnswer answer = ask(whole);
        EXPECT_EQ(answer.isColliding, parts.isColliding);
        EXPECT_EQ(answer.exceededDepths, parts.exceededDepths);
        // A collision anywhere outranks nearness. If the bodies are near in stage 4 and collide in
        // stage 9, the parts have both flags set, but the whole way must only report the
        // collision.
        EXPECT_EQ(answer.isNear, parts.isNear && !parts.isColliding);
        ++counts[answer.isColliding ? 0 : answer.isNear ? 1 : 2];
    }
    for (const unsigned count : counts)
        EXPECT_GT(count, 3U);
}

} // namespace
