/*
 * Plan picks moves, equipment and waiting groups from a seed, then works out by a simple
 * simulation when each move starts and ends. MakeProgramme hands the same moves to the builder,
 * and ListPositions turns the merged operations into one list of positions with absolute times.
 * ExpectPlan compares the two: axis positions and stops at the listed times, equipment and shared
 * axes in the middle between two positions. Where two streams would hold the shared slide at once,
 * the merge has to fail with a certain error instead.
 */
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <misc/messages/codes.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/multistream/merge/StreamProgramme.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>

// Merges random programmes, and holds the result against what each stream does when it runs by itself and only waits at
// its markers.

namespace
{

using Marker = vxRovanOperationsSynchronizationData::StreamPositionMarker;
using Markers = vxRovanOperationsSynchronizationData::StreamsSyncMarkers;

// Bounds both the streams that a Plan picks and those for which MakeMachine adds objects, so a
// plan can't name an axis or a chuck that the machine lacks.
constexpr std::size_t MaxStreams = 6;

/// In seconds. Moves that must take time get 10 microseconds where they have none.
constexpr double TimeTolerance = 1e-3;
// Values lie between 0 and 99, and the shortest time other than 0 is a quarter of a second, which
// gives 396. Feed rates reach only 40. Multiplied by TimeTolerance, it says how far an axis may be
// off when the time is slightly off: 0.396 units.
constexpr double FastestAxis = 99 / 0.25; ///< in units a second

/// What an operation needs beside the axis of its stream.
struct Equipment
{
    vxRovanOperationDefines::TurningSpindleMode spindle; ///< of the stream's own chuck
    bool keepsToolPoint;
    bool hasSlide;  ///< which all streams may use, but only one at a time
    bool hasRotary; ///< which several may use
};

/// On an axis of its own.
struct StreamPlan
{
    // MakeMoves fills in the fields up to the stop, MakeMarkers adds the groups, and Run sets
    // start and end.
    struct Move
    {
        std::int32_t operation;
        std::uint64_t number; ///< in the operation
        // May be 0 for the way to a next operation; GetDuration then takes the time from the feed
        // rate.
        float time;           ///< as the host gives it
        float feedRate;
        float value;
        bool isStop;                       ///< the programme stops after the move
        std::vector<std::uint64_t> groups; ///< for which the stream waits after the move
        double start = 0;                  ///< in seconds, as are the others
        double end = 0;
    };

    std::vector<Move> moves;
    std::map<std::int32_t, Equipment> equipment; ///< by operation

    /// On which the stream works then, or before it waits then.
    [[nodiscard]] const Move& GetMove(double time) const
    {
        // Starts never decrease, so the move before the first one that starts at this time or
        // later is the last that has started. With starts at 0, 0 and 1.5, a time of 1 gives the
        // second move, and a time of 0 gives the first. After the last start it stays with the
        // last move.
        const auto next = std::ranges::find_if(moves, [time](const Move& move) { return move.start >= time; });
        return next != moves.begin() ? *std::prev(next) : moves.front();
    }
    // False during a wait as well, because GetMove then gives the move before the wait, which has
    // already ended.
    [[nodiscard]] bool IsMoving(double time) const { return GetMove(time).end > time; }
    [[nodiscard]] bool HasEnded(double time) const { return moves.back().end <= time; }

    /// Whether the axis comes to the value at that time, or a moment before or after.
    [[nodiscard]] bool IsAt(double value, double time) const
    {
        // Tries each move in two ways: the axis stands at its end value until the next move
        // starts, or it is on the way there. No early failure is possible, since several moves can
        // touch the same moment.
        for (std::size_t index = 0; index < moves.size(); ++index)
        {
            const Move& move = moves[index];
            const bool isLast = index + 1 == moves.size();
            // The span between the end of this move and the start of the next, widened on both
            // sides. After the last move the axis stands for good.
            const bool stands =
                move.end - TimeTolerance < time && (isLast || time < moves[index + 1].start + TimeTolerance);
            if (stands && std::abs(value - move.value) < TimeTolerance * FastestAxis)
                return true;
            // The first move has no value to come from, and a move without duration would divide
            // by zero below. Both are covered by the check for standing still.
            if (index == 0 || move.start == move.end || time < move.start || time > move.end)
                continue;
            // From 20 at 1 s to 60 at 3 s, a time of 1.5 s gives a fraction of 0.25 and a value of
            // 30.
            const double fraction = (time - move.start) / (move.end - move.start);
            const double way = std::lerp(moves[index - 1].value, move.value, fraction);
            if (std::abs(value - way) < TimeTolerance * FastestAxis)
                return true;
        }
        return false;
    }
};

class Plan
{
public:
    // The order of the calls matters: markers are put on moves that exist, and Run needs the
    // groups that MakeMarkers writes into them.
    explicit Plan(unsigned seed) : m_random(seed), m_streams(Pick(1, MaxStreams))
    {
        MakeMoves();
        MakeMarkers();
        Run();
    }

    [[nodiscard]] const std::vector<StreamPlan>& GetStreams() const { return m_streams; }

    [[nodiscard]] vxRovanOperationsProgramme MakeProgramme() const
    {
        vxRovanOperationsProgramme::Operations operations;
        vxRovanOperationsSynchronizationData::Streams streams;
        for (std::size_t stream = 0; stream < m_streams.size(); ++stream)
        {
            // Ordered by operation number. Numbers rise along a stream, so this is also the order
            // in which the stream runs its operations.
            std::map<std::int32_t, std::vector<tests::TimedMove>> moves;
            std::map<std::int32_t, float> feedRates;
            for (const StreamPlan::Move& move : m_streams[stream].moves)
            {
                moves[move.operation].push_back({move.time, {move.value}});
                // emplace keeps the first entry, so the rate is that of the first move of the
                // operation, the only one on which GetDuration relies.
                feedRates.emplace(move.operation, move.feedRate);
            }
            for (auto& [number, timed] : moves)
            {
                std::vector<misc::vxstring> axes = {GetAxisName(stream)};
                const Equipment& equipment = m_streams[stream].equipment.at(number);
                // The order here fixes the order of the values: the stream's own axis first, then
                // the slide and the rotary axis as far as they are used.
                for (const auto& [axis, isUsed] :
                     {std::pair(Slide, equipment.hasSlide), std::pair(Rotary, equipment.hasRotary)})
                    if (isUsed)
                    {
                        axes.emplace_back(axis);
                        for (tests::TimedMove& move : timed) // the same value as that of the stream's own axis
                            move.values.push_back(move.values.front());
                    }
                operations.push_back(tests::MakeStreamOperation(number, axes, timed));
                operations.back().GetEnrichedPostedTP()->front().SetFeedRate(feedRates[number]);
                Equip(operations.back(), stream);
                streams[stream].push_back(number);
            }
        }
        return tests::MakeStreamProgramme(operations, streams, m_markers);
    }

    static constexpr const char16_t* Slide = u"Q";
    static constexpr const char16_t* Rotary = u"C";
    static misc::vxstring GetAxisName(std::size_t stream) { return u"X" + misc::ToString(stream); }

private:
    // Writes the source into the names and numbers, so that ExpectEquipment can read it back from
    // a merged operation. The tool carries the operation number, and part and workpiece alternate
    // with it: operation 102 of stream 1 gets T1, place1, part10 and workpiece10.
    void Equip(vxRovanCADCAMInputOperation& operation, std::size_t stream) const
    {
        const StreamPlan& plan = m_streams[stream];
        const Equipment& equipment = plan.equipment.at(operation.GetNumber());
        const misc::vxstring number = misc::ToString(stream);
        operation.SetTools(
            {cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"T" + number, operation.GetNumber())});
        operation.SetToolJobs({{u"T" + number, u"workpiece" + number + misc::ToString(operation.GetNumber() % 2)}});
        operation.SetMountings(
            {{u"place" + number, u"part" + number + misc::ToString(operation.GetNumber() % 2), false}});
        // No stock is named here, while ExpectEquipment looks for the mode under the name of the
        // stock, which the merge has to find through the workpiece.
        operation.SetStockTurningSpindleMode(u"", equipment.spindle);
        using Command = vxCLIFRTCPCommand;
        if (equipment.keepsToolPoint)
            operation.AddInitializationBlockCommand(misc::MakeAutoPointer<Command>(Command::Mode::On, false));
        // Stops are given by the number of the move in its operation, counted from 1, not by its
        // index in the stream.
        std::vector<std::uint32_t> stops;
        for (const StreamPlan::Move& move : plan.moves)
            if (move.operation == operation.GetNumber() && move.isStop)
                stops.push_back(static_cast<std::uint32_t>(move.number));
        operation.SetIndexedStopCommands(stops);
    }

    std::size_t Pick(std::size_t least, std::size_t most)
    {
        // Both ends are included. The standard leaves the algorithm of the distribution to the
        // library, so a seed gives the same programme again only with the same standard library.
        return std::uniform_int_distribution<std::size_t>(least, most)(m_random);
    }

    void MakeMoves()
    {
        for (std::size_t stream = 0; stream < m_streams.size(); ++stream)
            for (std::size_t operation = 0, count = Pick(1, 4); operation < count; ++operation)
            {
                // Stream 2 gets the operations 201 to 204 at most. With up to four operations for
                // each stream, the numbers are unique in the whole programme, and each one tells
                // its stream.
                m_streams[stream].equipment.emplace(static_cast<std::int32_t>(100 * stream + operation + 1),
                                                    MakeEquipment());
                for (std::uint64_t number = 1, last = Pick(2, 7); number <= last; ++number)
                {
                    std::vector<StreamPlan::Move>& moves = m_streams[stream].moves;
                    // The first move only says where the stream starts.
                    const float time = moves.empty() ? 0 : static_cast<float>(Pick(0, 9)) / 4;
                    // Times are quarters of a second from 0 to 2.25, feed rates 0 to 40 in steps
                    // of 10, and values whole numbers, which a float holds exactly. The first move
                    // of a stream never has a stop. Braces evaluate the picks from left to right,
                    // which keeps the sequence of random numbers fixed.
                    moves.push_back({static_cast<std::int32_t>(100 * stream + operation + 1),
                                     number,
                                     time,
                                     static_cast<float>(Pick(0, 4) * 10),
                                     static_cast<float>(Pick(0, 99)),
                                     !moves.empty() && Pick(0, 9) == 0,
                                     {}});
                }
            }
    }

    Equipment MakeEquipment()
    {
        using enum vxRovanOperationDefines::TurningSpindleMode;
        constexpr vxRovanOperationDefines::TurningSpindleMode Modes[] = {
            NotTurning, Turning, TurningClockwise, TurningCounterClockwise};
        // A quarter of the operations keep the tool point, a tenth use the slide and a third the
        // rotary axis, on average. Use of the slide by two streams at once makes the merge throw,
        // and then no positions are left to compare.
        return {Modes[Pick(0, 3)], Pick(0, 3) == 0, Pick(0, 9) == 0, Pick(0, 2) == 0};
    }

    /// Each stream comes to the groups in the same order, but their numbers don't tell it. Groups may share a place.
    void MakeMarkers()
    {
        // A single stream has nobody to wait for and gets no groups. The others get up to eight,
        // with the keys 5 to 12 at most.
        std::vector<std::uint64_t> keys(m_streams.size() < 2 ? 0 : Pick(0, 8));
        for (std::size_t index = 0; index < keys.size(); ++index)
            keys[index] = index + 5;
        // The map of markers sorts by key, so after the shuffle its order differs from the order
        // in which the streams come to the groups.
        std::ranges::shuffle(keys, m_random);

        // Index of the move at which each stream has its latest marker. It only grows while the
        // groups are made one after another, so no two streams can wait for each other crosswise,
        // and Run can finish.
        std::vector<std::size_t> reached(m_streams.size());
        for (const std::uint64_t key : keys)
        {
            std::vector<std::size_t> members(m_streams.size());
            for (std::size_t stream = 0; stream < members.size(); ++stream)
                members[stream] = stream;
            std::ranges::shuffle(members, m_random);
            // The front of a shuffled list is a random choice of members, at least two of them,
            // without repeats.
            members.resize(Pick(2, members.size()));

            std::list<Marker> markers;
            bool isNew = false;
            for (const std::size_t stream : members)
            {
                std::vector<StreamPlan::Move>& moves = m_streams[stream].moves;
                const std::size_t before = reached[stream];
                // Stays on the last move once it is there: with 12 moves, 9 and a step of 5 give
                // 11. A step of 0 puts several groups on one move.
                reached[stream] = std::min(before + Pick(0, 5), moves.size() - 1);
                isNew |= reached[stream] != before;
                const StreamPlan::Move& move = moves[reached[stream]];
                markers.push_back({stream, {move.operation, move.number}});
            }
            // Nothing has to be undone here, since none of the members has moved on in this case.
            if (!isNew && !m_markers.empty())
                continue; // it might repeat the first one, which isn't allowed
            // Done only for a group that is kept. Leave looks up each group of a move in
            // m_markers, so the two must agree.
            for (const std::size_t stream : members)
                m_streams[stream].moves[reached[stream]].groups.push_back(key);
            m_markers[key] = markers;
        }
    }

    void Run()
    {
        std::vector<std::size_t> next(m_streams.size());
        std::vector<double> times(m_streams.size());
        std::map<std::uint64_t, std::map<std::size_t, double>> arrivals;
        // In each round a stream goes on until it has to wait for one that hasn't arrived; the
        // rounds end when nobody has moved. The order of the streams doesn't affect the times,
        // because Leave takes the latest arrival only when the group is complete.
        for (bool hasMoved = true; hasMoved;)
        {
            hasMoved = false;
            for (std::size_t stream = 0; stream < m_streams.size(); ++stream)
            {
                std::vector<StreamPlan::Move>& moves = m_streams[stream].moves;
                while (next[stream] < moves.size())
                {
                    // Groups belong to the end of the move before, so they are checked before the
                    // next move starts. A stream that breaks off here is tried again in the next
                    // round.
                    if (next[stream] > 0 && !Leave(moves[next[stream] - 1], arrivals, times[stream]))
                        break;
                    StreamPlan::Move& move = moves[next[stream]++];
                    move.start = times[stream];
                    // The end of the move is also the time from which the stream goes on; a wait
                    // can only raise it before the next start.
                    move.end = times[stream] += GetDuration(moves, move);
                    for (const std::uint64_t group : move.groups)
                        arrivals[group][stream] = move.end;
                    hasMoved = true;
                }
            }
        }
        // A failure leaves only Run, not the constructor, but it also ends the loop over the seeds
        // in the test.
        for (std::size_t stream = 0; stream < m_streams.size(); ++stream)
            ASSERT_EQ(next[stream], m_streams[stream].moves.size()) << "the test makes programmes that can run";
    }

    /// The way to a next operation takes time even if the host gives none.
    static double GetDuration(const std::vector<StreamPlan::Move>& moves, const StreamPlan::Move& move)
    {
        // Only the first move of a later operation, with no time but a feed rate, is worked out
        // from the distance: from 20 to 60 at a rate of 20 takes 2 s. The move before is read
        // through the address, so the argument must be an element of the vector and not a copy.
        const bool isTimed = move.time != 0 || move.number != 1 || move.feedRate == 0 || &move == &moves.front();
        return isTimed ? move.time : std::abs(move.value - (&move)[-1].value) / move.feedRate;
    }

    /// Whether all are there for whom the stream waits, and when.
    bool Leave(const StreamPlan::Move& move, const std::map<std::uint64_t, std::map<std::size_t, double>>& arrivals,
               double& time) const
    {
        // The entry exists, because the stream has noted its own arrival at the end of the move.
        // If a later group is incomplete, the time may already be raised by an earlier one; that
        // does no harm, as the next try takes the same maximum again.
        for (const std::uint64_t group : move.groups)
        {
            if (arrivals.at(group).size() < m_markers.at(group).size())
                return false;
            for (const auto& [stream, arrival] : arrivals.at(group))
                time = std::max(time, arrival);
        }
        return true;
    }

    // Must stay before m_streams: members are initialized in the order of declaration, and the
    // number of streams is picked with this generator.
    std::mt19937 m_random;
    std::vector<StreamPlan> m_streams;
    Markers m_markers;
};

/// Where the machine comes to, with what it has there.
struct MergedPosition
{
    double time;
    // Points into the list given to ListPositions, as do the values, so a position is valid only
    // as long as that list.
    const vxRovanCADCAMInputOperation* operation;
    std::uint32_t number; ///< of the move in the operation
    std::span<const float> values;

    [[nodiscard]] float GetValue(const misc::vxstring& axis) const
    {
        // An operation without the axis gives 0, so callers can ask for a shared axis that no
        // stream uses.
        return operation->IsAxisAvailable(axis) ? values[operation->GetIndexForAxis(axis)] : 0;
    }
    [[nodiscard]] vxCLIFRTCPCommand::Mode GetRTCPMode() const
    {
        const auto& commands = operation->GetIndexedRTCPCommands();
        // The last command at or before the move is in force. With commands at 3 and 7, move 5 has
        // that of 3, and move 2 has none and counts as Off.
        const auto after = commands.upper_bound(number);
        return after != commands.begin() ? std::prev(after)->second.GetMode() : vxCLIFRTCPCommand::Mode::Off;
    }
};

std::vector<MergedPosition> ListPositions(const vxRovanMultiStreamOperationBuilder::Operations& operations)
{
    std::vector<MergedPosition> positions;
    // Runs on through all operations, while the number of the move starts again at 1 in each.
    double time = 0;
    for (const vxRovanCADCAMInputOperation& operation : operations)
        for (std::uint32_t number = 0; const vxEnrichedPostedMove& move : *operation.GetEnrichedPostedTP())
            positions.push_back({time += move.GetTime(), &operation, ++number, move.GetAxisValues()});
    return positions;
}

misc::vxAutoPointer<rovan::vxRovanMachDef> MakeMachine()
{
    const auto machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(tests::Metric, true);
    tests::AddObjects(*machine, "slide:Q turn:C ( stock:S )");
    // The names have to match those that Equip and GetAxisName make. Stream 2 gets the slide X2
    // with the tool T2, chuck2 with place2, and the parts part20 and part21, between which its
    // operations alternate.
    for (std::size_t stream = 0; stream < MaxStreams; ++stream)
    {
        const std::string number = std::to_string(stream);
        tests::AddObjects(*machine,
                          "slide:X" + number + " ( tool:T" + number + " ) spindle:chuck" + number + " ( adapter:place" +
                              number + " )");
        for (const std::string& part : {number + "0", number + "1"})
            tests::AddObjects(*machine, "workpiece:workpiece" + part + " stock:stock" + part, "part" + part);
    }
    return machine;
}

/// How long two streams use the slide at the same time; less than 0 when they keep apart.
double GetCommonTime(const StreamPlan& one, const StreamPlan& other)
{
    const auto holdsSlide = [](const StreamPlan& stream, const StreamPlan::Move& move)
    { return stream.equipment.at(move.operation).hasSlide; };
    // An operation keeps its axes from its second move until its end, also while it waits.
    const auto getEnd = [](const StreamPlan& stream, const StreamPlan::Move& move)
    {
        // Looks at the next element in the vector, so the moves must be passed by reference. The
        // first move of an operation holds the slide only until its end, a later one also through
        // the wait that follows it.
        const bool isLast = &move == &stream.moves.back() || (&move)[1].operation != move.operation;
        return isLast || move.number == 1 ? move.end : (&move)[1].start;
    };
    // Also the result if no operation of one of them uses the slide. Otherwise it is the earlier
    // end minus the later start, at its largest: 1 to 3 s and 2.5 to 4 s give 0.5, while 1 to 2 s
    // and 2.3 to 4 s give -0.3.
    double longest = -1;
    for (const StreamPlan::Move& move : one.moves)
        for (const StreamPlan::Move& otherMove : other.moves)
            if (holdsSlide(one, move) && holdsSlide(other, otherMove))
                longest = std::max(longest,
                                   std::min(getEnd(one, move), getEnd(other, otherMove)) -
                                       std::max(move.start, otherMove.start));
    return longest;
}

void ExpectWay(const StreamPlan& stream, const misc::vxstring& axis, const std::vector<MergedPosition>& positions)
{
    // First direction: no merged position may lie off the way of the stream, even where only other
    // streams have a move that ends.
    for (const MergedPosition& merged : positions)
        ASSERT_TRUE(stream.IsAt(merged.GetValue(axis), merged.time)) << merged.GetValue(axis) << " at " << merged.time;

    // Second direction: the end of each move must turn up among the merged positions, in order and
    // with exactly its value. The search goes on from the position found last and not behind it,
    // since moves without duration can share one.
    auto position = positions.begin();
    for (const StreamPlan::Move& move : stream.moves)
    {
        const auto isEnd = [&](const MergedPosition& merged)
        { return std::abs(merged.time - move.end) < TimeTolerance && merged.GetValue(axis) == move.value; };
        position = std::find_if(position, positions.end(), isEnd);
        ASSERT_NE(position, positions.end()) << "nowhere at the end of a move, at " << move.end;
    }
}

/// An axis goes with the only stream that moves it, and stays where none does.
void ExpectSharedAxis(const std::vector<StreamPlan>& streams, const misc::vxstring& axis, bool Equipment::* isUsed,
                      const MergedPosition& before, const MergedPosition& merged)
{
    // In the middle it is clear which moves are under way; at the positions themselves one move
    // ends just as another begins.
    const double time = (before.time + merged.time) / 2;
    std::vector<const StreamPlan::Move*> moves;
    for (const StreamPlan& stream : streams)
        if (stream.IsMoving(time) && stream.equipment.at(stream.GetMove(time).operation).*isUsed)
            moves.push_back(&stream.GetMove(time));
    const float value = merged.GetValue(axis);
    // The value is checked only if nobody moves the axis, or if a single stream does and its move
    // ends here. Several streams on the rotary axis, and positions in the middle of a move, are
    // left open.
    if (moves.empty())
    {
        EXPECT_EQ(value, before.GetValue(axis)) << axis.ToAscii() << " at " << merged.time;
    }
    else if (moves.size() == 1 && std::abs(moves.front()->end - merged.time) < TimeTolerance)
    {
        EXPECT_NEAR(value, moves.front()->value, TimeTolerance * FastestAxis)
            << axis.ToAscii() << " at " << merged.time;
    }
}

void ExpectEquipment(const StreamPlan& stream, const misc::vxstring& number, double time,
                     const vxRovanCADCAMInputOperation& operation)
{
    // Still the earlier operation while the stream waits after its last move, so tool, part and
    // spindle must not change before the wait is over.
    const std::int32_t source = stream.GetMove(time).operation;
    const Equipment& equipment = stream.equipment.at(source);
    const auto tool = std::ranges::find(operation.GetTools(), u"T" + number, &cadcam::vxEnrichedTool::GetName);
    ASSERT_NE(tool, operation.GetTools().end());
    EXPECT_EQ(tool->GetNumber(), source) << time;
    const auto mounting =
        std::ranges::find(operation.GetMountings(), u"place" + number, &vxRovanOperationDefines::Mounting::mountPoint);
    ASSERT_NE(mounting, operation.GetMountings().end());
    EXPECT_EQ(mounting->object, u"part" + number + misc::ToString(source % 2)) << time;
    // Tool and part are expected to stay after the end of the stream, but the mode of its spindle
    // is no longer checked then.
    if (!stream.HasEnded(time))
    {
        EXPECT_EQ(operation.GetStockTurningSpindleMode().at(u"stock" + number + misc::ToString(source % 2)),
                  equipment.spindle)
            << time;
    }
}

void ExpectStops(const std::vector<StreamPlan>& streams, const std::vector<MergedPosition>& positions)
{
    std::vector<double> expected;
    for (const StreamPlan& stream : streams)
        for (const StreamPlan::Move& move : stream.moves)
            if (move.isStop)
                expected.push_back(move.end);
    std::vector<double> stops;
    for (const MergedPosition& merged : positions)
        if (std::ranges::count(merged.operation->GetIndexedStopCommands(), merged.number) != 0)
            stops.push_back(merged.time);
    // Compared by time and in both directions, so no stop may be lost or added. Stops of several
    // streams at the same moment may share one merged stop.
    const auto isNear = [](double one, double other) { return std::abs(one - other) < TimeTolerance; };
    for (const double time : expected)
        EXPECT_TRUE(std::ranges::any_of(stops, [&](double stop) { return isNear(stop, time); })) << time;
    for (const double stop : stops)
        EXPECT_TRUE(std::ranges::any_of(expected, [&](double time) { return isNear(stop, time); })) << stop;
}

/// The simulation keeps the tip of the tool with the first job. Where it can't, it says so.
void ExpectToolPoint(const std::vector<StreamPlan>& streams, double time, const MergedPosition& merged)
{
    using Mode = vxCLIFRTCPCommand::Mode;
    std::vector<misc::vxstring> tools;
    for (std::size_t stream = 0; stream < streams.size(); ++stream)
        if (streams[stream].IsMoving(time) &&
            streams[stream].equipment.at(streams[stream].GetMove(time).operation).keepsToolPoint)
            tools.push_back(u"T" + misc::ToString(stream));
    // Off exactly if no stream that is moving asks for the tool point. A stream that waits doesn't
    // count.
    EXPECT_EQ(merged.GetRTCPMode() == Mode::Off, tools.empty()) << time;
    if (merged.GetRTCPMode() == Mode::On)
    {
        // Compares with a list of one, so On is wrong as soon as two moving streams ask for it,
        // and also if the tool isn't that of the first job. A mode other than On and Off passes
        // with one or more tools.
        EXPECT_EQ(tools, std::vector<misc::vxstring>{merged.operation->GetToolJobs().front().toolName}) << time;
    }
}

/// Nothing is cut on the way to the first move of an operation, so only streams that begin one may move there.
void ExpectStart(const std::vector<StreamPlan>& streams, const MergedPosition& before, const MergedPosition& merged)
{
    for (std::size_t stream = 0; stream < streams.size(); ++stream)
    {
        // The axis either keeps its value from the position before, or comes to the first move of
        // an operation that ends at this time.
        const float value = merged.GetValue(Plan::GetAxisName(stream));
        const auto isThere = [&](const StreamPlan::Move& move)
        { return move.number == 1 && move.value == value && std::abs(move.end - merged.time) < TimeTolerance; };
        EXPECT_TRUE(value == before.GetValue(Plan::GetAxisName(stream)) ||
                    std::ranges::any_of(streams[stream].moves, isThere))
            << stream << " at " << merged.time;
    }
}

void ExpectPlan(const std::vector<StreamPlan>& streams, const std::vector<MergedPosition>& positions)
{
    for (std::size_t stream = 0; stream < streams.size(); ++stream)
    {
        SCOPED_TRACE(stream);
        ExpectWay(streams[stream], Plan::GetAxisName(stream), positions);
    }
    ExpectStops(streams, positions);
    // Begins with the second position, as the checks look at the way from the one before.
    for (std::size_t index = 1; index < positions.size(); ++index)
    {
        const MergedPosition& merged = positions[index];
        // Comes before the check for short steps, because the way to a new operation has to be
        // right even if it takes no time.
        if (merged.number == 1)
            ExpectStart(streams, positions[index - 1], merged);
        const double time = (positions[index - 1].time + merged.time) / 2;
        // In a step of at least 2 ms, the middle is 1 ms or more away from both ends, so small
        // differences in time can't make it fall into a neighbouring move.
        if (merged.time - positions[index - 1].time < 2 * TimeTolerance)
            continue; // several moves may take no time there
        ExpectSharedAxis(streams, Plan::Slide, &Equipment::hasSlide, positions[index - 1], merged);
        ExpectSharedAxis(streams, Plan::Rotary, &Equipment::hasRotary, positions[index - 1], merged);
        for (std::size_t stream = 0; stream < streams.size(); ++stream)
            ExpectEquipment(streams[stream], misc::ToString(stream), time, *merged.operation);
        ExpectToolPoint(streams, time, merged);
    }
}

TEST(vxRovanMultiStreamOperationBuilder, DoesWhatAllStreamsDo)
{
    const auto machine = MakeMachine();
    // Ends with the first seed that fails, and the trace names that seed, so that Plan can make
    // the same programme again.
    for (unsigned seed = 0; seed < 1000 && !testing::Test::HasFailure(); ++seed)
    {
        SCOPED_TRACE(seed);
        const Plan plan(seed);
        const std::vector<StreamPlan>& streams = plan.GetStreams();
        double commonTime = -1;
        for (const StreamPlan& one : streams)
            for (const StreamPlan& other : streams)
                if (&one < &other)
                    commonTime = std::max(commonTime, GetCommonTime(one, other));

        const vxRovanOperationsProgramme programme = plan.MakeProgramme();
        vxRovanMultiStreamOperationBuilder builder(programme, machine, nullptr);
        try
        {
            const std::vector<MergedPosition> positions = ListPositions(builder.BuildMultiStreamOperations());
            // Together with the check in the handler, this leaves a narrow band: from 1 ms in
            // common the merge must have failed, and with a gap of 1 ms or more it must not. In
            // between, either outcome is accepted, since rounding can decide it.
            EXPECT_LT(commonTime, TimeTolerance) << "two streams have moved one slide";
            // One descriptor is expected for each merged move, counted over all merged operations.
            EXPECT_EQ(builder.GetMultiplexedMovesDescriptors().size(), positions.size());
            ExpectPlan(streams, positions);
        }
        catch (const misc::vxException& error)
        {
            // An error is right only if the streams really come together on the slide, and then
            // only with this one code, so another failure of the merge doesn't pass for it.
            EXPECT_GT(commonTime, -TimeTolerance) << error.GetMessageWithHistory().ToAscii();
            EXPECT_EQ(error.GetErrorCode(), codes::SharedTranslationAxis) << error.GetMessageWithHistory().ToAscii();
        }
    }
}

} // namespace
