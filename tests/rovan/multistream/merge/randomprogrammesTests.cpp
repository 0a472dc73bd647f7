#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>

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

constexpr std::size_t MaxStreams = 6;

/// In seconds. Moves that must take time get 10 microseconds where they have none.
constexpr double TimeTolerance = 1e-3;
constexpr double FastestAxis = 99 / 0.25; ///< in units a second

/// On an axis of its own.
struct StreamPlan
{
    struct Move
    {
        std::int32_t operation;
        std::uint64_t number; ///< in the operation
        float time;           ///< as the host gives it
        float feedRate;
        float value;
        std::vector<std::uint64_t> groups; ///< for which the stream waits after the move
        double start = 0;                  ///< in seconds, as are the others
        double end = 0;
    };

    std::vector<Move> moves;

    /// Whether the axis comes to the value at that time, or a moment before or after.
    [[nodiscard]] bool IsAt(double value, double time) const
    {
        for (std::size_t index = 0; index < moves.size(); ++index)
        {
            const Move& move = moves[index];
            const bool isLast = index + 1 == moves.size();
            const bool stands =
                move.end - TimeTolerance < time && (isLast || time < moves[index + 1].start + TimeTolerance);
            if (stands && std::abs(value - move.value) < TimeTolerance * FastestAxis)
                return true;
            if (index == 0 || move.start == move.end || time < move.start || time > move.end)
                continue;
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
            std::map<std::int32_t, std::vector<tests::TimedMove>> moves;
            std::map<std::int32_t, float> feedRates;
            for (const StreamPlan::Move& move : m_streams[stream].moves)
            {
                moves[move.operation].push_back({move.time, {move.value}});
                feedRates.emplace(move.operation, move.feedRate);
            }
            for (const auto& [number, timed] : moves)
            {
                operations.push_back(tests::MakeStreamOperation(number, {GetAxisName(stream)}, timed));
                operations.back().GetEnrichedPostedTP()->front().SetFeedRate(feedRates[number]);
                streams[stream].push_back(number);
            }
        }
        return tests::MakeStreamProgramme(operations, streams, m_markers);
    }

    static misc::vxstring GetAxisName(std::size_t stream) { return u"X" + misc::ToString(stream); }

private:
    std::size_t Pick(std::size_t least, std::size_t most)
    {
        return std::uniform_int_distribution<std::size_t>(least, most)(m_random);
    }

    void MakeMoves()
    {
        for (std::size_t stream = 0; stream < m_streams.size(); ++stream)
            for (std::size_t operation = 0, count = Pick(1, 4); operation < count; ++operation)
                for (std::uint64_t number = 1, last = Pick(2, 7); number <= last; ++number)
                {
                    std::vector<StreamPlan::Move>& moves = m_streams[stream].moves;
                    // The first move only says where the stream starts.
                    const float time = moves.empty() ? 0 : static_cast<float>(Pick(0, 9)) / 4;
                    moves.push_back({static_cast<std::int32_t>(100 * stream + operation + 1),
                                     number,
                                     time,
                                     static_cast<float>(Pick(0, 4) * 10),
                                     static_cast<float>(Pick(0, 99)),
                                     {}});
                }
    }

    /// Each stream comes to the groups in the same order, but their numbers don't tell it. Groups may share a place.
    void MakeMarkers()
    {
        std::vector<std::uint64_t> keys(m_streams.size() < 2 ? 0 : Pick(0, 8));
        for (std::size_t index = 0; index < keys.size(); ++index)
            keys[index] = index + 5;
        std::ranges::shuffle(keys, m_random);

        std::vector<std::size_t> reached(m_streams.size());
        for (const std::uint64_t key : keys)
        {
            std::vector<std::size_t> members(m_streams.size());
            for (std::size_t stream = 0; stream < members.size(); ++stream)
                members[stream] = stream;
            std::ranges::shuffle(members, m_random);
            members.resize(Pick(2, members.size()));

            std::list<Marker> markers;
            bool isNew = false;
            for (const std::size_t stream : members)
            {
                std::vector<StreamPlan::Move>& moves = m_streams[stream].moves;
                const std::size_t before = reached[stream];
                reached[stream] = std::min(before + Pick(0, 5), moves.size() - 1);
                isNew |= reached[stream] != before;
                const StreamPlan::Move& move = moves[reached[stream]];
                markers.push_back({stream, {move.operation, move.number}});
            }
            if (!isNew && !m_markers.empty())
                continue; // it might repeat the first one, which isn't allowed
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
        for (bool hasMoved = true; hasMoved;)
        {
            hasMoved = false;
            for (std::size_t stream = 0; stream < m_streams.size(); ++stream)
            {
                std::vector<StreamPlan::Move>& moves = m_streams[stream].moves;
                while (next[stream] < moves.size())
                {
                    if (next[stream] > 0 && !Leave(moves[next[stream] - 1], arrivals, times[stream]))
                        break;
                    StreamPlan::Move& move = moves[next[stream]++];
                    move.start = times[stream];
                    move.end = times[stream] += GetDuration(moves, move);
                    for (const std::uint64_t group : move.groups)
                        arrivals[group][stream] = move.end;
                    hasMoved = true;
                }
            }
        }
        for (std::size_t stream = 0; stream < m_streams.size(); ++stream)
            ASSERT_EQ(next[stream], m_streams[stream].moves.size()) << "the test makes programmes that can run";
    }

    /// The way to a next operation takes time even if the host gives none.
    static double GetDuration(const std::vector<StreamPlan::Move>& moves, const StreamPlan::Move& move)
    {
        const bool isTimed = move.time != 0 || move.number != 1 || move.feedRate == 0 || &move == &moves.front();
        return isTimed ? move.time : std::abs(move.value - (&move)[-1].value) / move.feedRate;
    }

    /// Whether all are there for whom the stream waits, and when.
    bool Leave(const StreamPlan::Move& move, const std::map<std::uint64_t, std::map<std::size_t, double>>& arrivals,
               double& time) const
    {
        for (const std::uint64_t group : move.groups)
        {
            if (arrivals.at(group).size() < m_markers.at(group).size())
                return false;
            for (const auto& [stream, arrival] : arrivals.at(group))
                time = std::max(time, arrival);
        }
        return true;
    }

    std::mt19937 m_random;
    std::vector<StreamPlan> m_streams;
    Markers m_markers;
};

/// One value for each stream.
struct MergedPosition
{
    double time;
    std::vector<float> values;
};

std::vector<MergedPosition> Merge(const vxRovanOperationsProgramme& programme,
                                  const misc::vxAutoPointer<rovan::vxRovanMachDef>& machine, std::size_t streamCount)
{
    vxRovanMultiStreamOperationBuilder builder(programme, machine, nullptr);
    std::vector<MergedPosition> positions;
    double time = 0;
    for (const vxRovanCADCAMInputOperation& operation : builder.BuildMultiStreamOperations())
        for (const vxEnrichedPostedMove& move : *operation.GetEnrichedPostedTP())
        {
            time += move.GetTime();
            MergedPosition& position = positions.emplace_back(MergedPosition{time, {}});
            for (std::size_t stream = 0; stream < streamCount; ++stream)
                position.values.push_back(move.GetAxisValue(operation.GetIndexForAxis(Plan::GetAxisName(stream))));
        }
    EXPECT_EQ(builder.GetMultiplexedMovesDescriptors().size(), positions.size());
    return positions;
}

TEST(vxRovanMultiStreamOperationBuilder, KeepsTheTimesOfAllStreams)
{
    const auto machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(tests::Metric, true);
    for (std::size_t stream = 0; stream < MaxStreams; ++stream)
        tests::AddObjects(*machine,
                          "slide:" + Plan::GetAxisName(stream).ToAscii() + " ( tool:T" + std::to_string(stream) + " )");

    for (unsigned seed = 0; seed < 1000; ++seed)
    {
        SCOPED_TRACE(seed);
        const Plan plan(seed);
        const std::vector<StreamPlan>& streams = plan.GetStreams();
        const std::vector<MergedPosition> positions = Merge(plan.MakeProgramme(), machine, streams.size());

        for (std::size_t stream = 0; stream < streams.size(); ++stream)
        {
            SCOPED_TRACE(stream);
            for (const auto& [time, values] : positions)
                ASSERT_TRUE(streams[stream].IsAt(values[stream], time)) << values[stream] << " at " << time;

            auto position = positions.begin();
            for (const StreamPlan::Move& move : streams[stream].moves)
            {
                position = std::find_if(position,
                                        positions.end(),
                                        [&](const MergedPosition& merged)
                                        {
                                            return std::abs(merged.time - move.end) < TimeTolerance &&
                                                   merged.values[stream] == move.value;
                                        });
                ASSERT_NE(position, positions.end()) << "nowhere at the end of a move, at " << move.end;
            }
        }
    }
}

} // namespace
