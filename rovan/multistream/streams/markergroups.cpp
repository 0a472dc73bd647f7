/*
 * Turns groups of markers, at which streams meet, into a list for each stream in the order in
 * which it passes them. OrderMarkers checks the groups first, since the later steps rely on it.
 * Then each marker gets a place, and the groups are sorted so that none stands before one that
 * some stream reaches earlier. Where no such order exists, streams would wait for each other in a
 * ring, and the error names markers from it.
 */
#include <rovan/multistream/streams/markergroups.h>

#include <rovan/multistream/streams/operationnumbers.h>
#include <rovan/multistream/streams/streamerrors.h>

#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <optional>
#include <queue>

namespace
{

using Data = vxRovanOperationsSynchronizationData;
using Marker = Data::StreamPositionMarker;

/// A group with the places of its markers, of which each stream has at most one.
struct Group
{
    // Leads into the groups given to OrderMarkers, which must therefore outlive this one.
    const std::list<Marker>* markers;
    std::map<std::uint64_t, StreamMarker> places; ///< by stream
};
using Groups = std::vector<Group>;
using Indexes = std::vector<std::size_t>;

// Moves count from 1, so in an operation with 5 moves a marker can stand on 1 to 5.
void CheckMarker(const Marker& marker, vxRovanOperationFinder& finder)
{
    const auto& [number, move] = marker.position;
    if (move == 0)
        ThrowStreamError(codes::MarkerOnMoveZero);
    const StreamOperation& operation = finder.FindOperation(number);
    if (move > operation.GetMoveCount())
        ThrowStreamError(codes::MarkerBeyondOperation,
                         {misc::ToString(GetDisplayNumber(operation.GetInput().GetNumber())),
                          misc::ToString(move),
                          misc::ToString(operation.GetMoveCount())});
}

// Compares each pair of markers once. Afterwards no stream occurs twice in a group, so PlaceGroups
// can key the places by stream without losing one.
void CheckGroup(const std::list<Marker>& markers, vxRovanOperationFinder& finder)
{
    if (markers.size() < 2)
        ThrowStreamError(codes::MarkerWithoutPartner);
    for (auto marker = markers.begin(); marker != markers.end(); ++marker)
    {
        CheckMarker(*marker, finder);
        for (auto other = std::next(marker); other != markers.end(); ++other)
        {
            if (marker->stream == other->stream)
                ThrowStreamError(codes::MarkerGroupTwiceOnStream);
            if (marker->position.operation == other->position.operation)
                ThrowStreamError(codes::MarkerGroupTwiceOnOperation);
        }
    }
}

/// The place of the operation in the stream of the marker.
std::size_t FindOperationIndex(const Marker& marker, const StreamOperations& streams, vxRovanOperationFinder& finder)
{
    if (const auto stream = streams.find(marker.stream); stream != streams.end())
    {
        const std::vector<StreamOperation*>& operations = stream->second;
        // Comparing addresses works because the finder returns the same object whenever it is
        // asked for the same number, and the streams hold pointers to just those.
        const auto found = std::ranges::find(operations, &finder.FindOperation(marker.position.operation));
        if (found != operations.end())
            return static_cast<std::size_t>(found - operations.begin());
    }
    ThrowStreamError(codes::CantBuildAtOperation, {misc::ToString(GetDisplayNumber(marker.position.operation))});
}

Groups PlaceGroups(const Data::StreamsSyncMarkers& given, const StreamOperations& streams,
                   vxRovanOperationFinder& finder)
{
    Groups groups;
    for (const auto& [key, markers] : given)
    {
        Group& group = groups.emplace_back(Group{&markers, {}});
        for (const Marker& marker : markers)
            group.places.emplace(
                marker.stream,
                StreamMarker{0, markers.size(), FindOperationIndex(marker, streams, finder), marker.position.move});
    }
    return groups;
}

// Pairs compare by operation first and by move only within one: move 9 of operation 0 comes before
// move 2 of operation 1.
std::pair<std::size_t, std::uint64_t> GetPlace(const StreamMarker& marker)
{
    return {marker.operation, marker.move};
}

/// For each group those that a stream comes to next after it.
std::vector<Indexes> FindFollowers(const Groups& groups)
{
    std::map<std::uint64_t, std::map<std::pair<std::size_t, std::uint64_t>, Indexes>> byStream;
    for (std::size_t index = 0; index < groups.size(); ++index)
        for (const auto& [stream, marker] : groups[index].places)
            byStream[stream][GetPlace(marker)].push_back(index);

    // Linking neighbouring places is enough, as the rest follows through them. With groups 0 and 1
    // at one place and 2 at the next, both get 2 as follower, and neither has to precede the
    // other.
    std::vector<Indexes> followers(groups.size());
    for (const auto& [stream, places] : byStream)
        for (auto place = places.begin(), next = std::next(place); next != places.end(); place = next++)
            for (const std::size_t index : place->second)
                followers[index].insert(followers[index].end(), next->second.begin(), next->second.end());
    return followers;
}

/// The last marker of a group, with that of the other, on a stream that comes to the group first.
std::optional<std::pair<Marker, Marker>> FindOrderedPair(const Group& first, const Group& second)
{
    std::optional<std::pair<Marker, Marker>> found;
    for (const Marker& marker : *first.markers)
        for (const Marker& other : *second.markers)
            if (marker.stream == other.stream &&
                GetPlace(first.places.at(marker.stream)) < GetPlace(second.places.at(marker.stream)))
                found = {marker, other};
    return found;
}

/// @param before of which a stream comes to the group first
/// @param after of which another stream comes to the group last
[[noreturn]] void ThrowDeadlock(const Group& group, const Group& before, const Group& after)
{
    // Both orders must exist, or value() throws. They do for neighbours in a ring and for pairs
    // that ThrowDeadlockInRing has tested.
    const auto [first, next] = FindOrderedPair(group, before).value();
    const auto [previous, last] = FindOrderedPair(after, group).value();
    const auto getNumber = [](const Marker& marker)
    { return misc::ToString(GetDisplayNumber(marker.position.operation)); };
    const auto getMove = [](const Marker& marker) { return misc::ToString(marker.position.move); };
    ThrowStreamError(codes::MarkerDeadlock,
                     {getNumber(first),
                      getMove(first),
                      getNumber(last),
                      getMove(last),
                      getNumber(next),
                      getMove(next),
                      getNumber(previous),
                      getMove(previous)});
}

/// Groups of which each waits for the next, and the last for the first.
Indexes FindRing(const std::vector<Indexes>& followers, const Indexes& openPredecessors)
{
    // Whatever waits for a ring is left over as well, so the way leads backwards: there it can't leave what is left.
    std::vector<std::size_t> predecessor(followers.size());
    // A group that is left over has at least one predecessor that is left over too, so each of
    // them gets an entry here. Which one of several doesn't matter.
    for (std::size_t index = 0; index < followers.size(); ++index)
        if (openPredecessors[index] != 0)
            for (const std::size_t follower : followers[index])
                predecessor[follower] = index;

    std::size_t group =
        static_cast<std::size_t>(std::ranges::find_if(openPredecessors, [](std::size_t count) { return count != 0; }) -
                                 openPredecessors.begin());
    // The start may lie behind the ring. As many steps as there are groups surely lead into it:
    // with 1 and 2 in a ring and 0 behind 2, the way from 0 is 2, 1, 2.
    for (std::size_t step = 0; step < followers.size(); ++step)
        group = predecessor[group];

    Indexes ring;
    // The test for an empty ring lets the loop begin although member equals group. From 2 it
    // collects 2 and 1, which become 1, 2 when reversed.
    for (std::size_t member = group; ring.empty() || member != group; member = predecessor[member])
        ring.push_back(member);
    std::ranges::reverse(ring);
    std::ranges::rotate(ring, std::ranges::min_element(ring));
    return ring;
}

// Two groups that streams pass in opposite orders are reported alone, however long the ring is.
[[noreturn]] void ThrowDeadlockInRing(const Groups& groups, const Indexes& ring)
{
    for (const std::size_t one : ring)
        for (const std::size_t other : ring)
            if (one < other && FindOrderedPair(groups[one], groups[other]) &&
                FindOrderedPair(groups[other], groups[one]))
                ThrowDeadlock(groups[one], groups[other], groups[other]);
    // A ring has at least two members, since no group follows itself, so ring[1] exists.
    ThrowDeadlock(groups[ring.front()], groups[ring[1]], groups[ring.back()]);
}

/// As the streams come to them. Where that leaves it open, they stay in their order.
Groups SortGroups(const Groups& groups)
{
    const std::vector<Indexes> followers = FindFollowers(groups);
    // Counts entries, not distinct groups: where two streams lead from one group to the same next
    // one, that is counted twice here and taken off twice below.
    Indexes openPredecessors(groups.size());
    for (const Indexes& indexes : followers)
        for (const std::size_t index : indexes)
            ++openPredecessors[index];

    // The smallest index comes out first. If 0 has to follow 2 and nothing else is fixed, the
    // groups 0, 1, 2 are sorted as 1, 2, 0.
    std::priority_queue<std::size_t, Indexes, std::greater<>> ready;
    for (std::size_t index = 0; index < groups.size(); ++index)
        if (openPredecessors[index] == 0)
            ready.push(index);

    Groups sorted;
    while (!ready.empty())
    {
        const std::size_t index = ready.top();
        ready.pop();
        sorted.push_back(groups[index]);
        for (const std::size_t follower : followers[index])
            if (--openPredecessors[follower] == 0)
                ready.push(follower);
    }
    if (sorted.size() < groups.size())
        ThrowDeadlockInRing(groups, FindRing(followers, openPredecessors));
    return sorted;
}

/// Old programmes repeat their first group. Then all repetitions stand at the beginning.
void CheckDuplicates(const Groups& given, const Groups& sorted)
{
    if (sorted.empty())
        return;
    const std::list<Marker>& first = *sorted.front().markers;
    const auto isFirst = [&](const Group& group) { return *group.markers == first; };
    // Equal means the same markers in the same list order. A, A, B passes with a count of 2; A, B,
    // A doesn't, as its second group isn't A.
    const auto count = std::ranges::count_if(given, isFirst);
    if (count > 1 && !std::all_of(given.begin(), given.begin() + count, isFirst))
        ThrowStreamError(codes::DuplicatedMarkerGroup);
}

} // namespace

std::map<std::uint64_t, std::vector<StreamMarker>>
OrderMarkers(const Data::StreamsSyncMarkers& groups, const StreamOperations& streams, vxRovanOperationFinder& finder)
{
    for (const auto& [key, markers] : groups)
        CheckGroup(markers, finder);
    const Groups placed = PlaceGroups(groups, streams, finder);
    const Groups sorted = SortGroups(placed);
    CheckDuplicates(placed, sorted);

    std::map<std::uint64_t, std::vector<StreamMarker>> markersOfStreams;
    // Keys count up from the first given one, in sorted order: 3 and 8 become 3 and 4.
    std::uint64_t key = groups.empty() ? 0 : groups.begin()->first;
    for (const Group& group : sorted)
    {
        for (const auto& [stream, marker] : group.places)
            markersOfStreams[stream].push_back({key, marker.groupSize, marker.operation, marker.move});
        ++key;
    }
    return markersOfStreams;
}
