/*
 * Tracks streams that wait for each other at markers, and decides when their parts can be mounted.
 * The constructor collects the operations, orders the markers and builds the streams from both;
 * the finder owns the operations whose pointers the streams get. Step and ReleaseMarkerGroups keep
 * m_completeGroups up to date, so streams have to be moved through them and not directly. GetParts
 * describes a merged operation, and its result goes back to EndMergedOperation.
 */
#include <rovan/multistream/streams/vxRovanStreamTracker.h>

#include <rovan/multistream/streams/markergroups.h>
#include <rovan/multistream/streams/operationnumbers.h>

#include <misc/core/numbertext.h>

#include <algorithm>

namespace
{

/// A programme of single moves just puts the machine somewhere.
bool IsSingleStep(const StreamOperations& streams)
{
    return std::ranges::all_of(streams,
                               [](const auto& stream)
                               { return stream.second.size() == 1 && stream.second.front()->GetMoveCount() == 1; });
}

using Mounting = vxRovanOperationDefines::Mounting;

/// Whether the operation mounts another part there, or takes one from there to another place.
bool NeedsMountPoint(const vxRovanCADCAMInputOperation& operation, const Mounting& mounting)
{
    return std::ranges::any_of(operation.GetMountings(),
                               [&](const Mounting& other)
                               {
                                   return other.stockSource == mounting.mountPoint ||
                                          (other.mountPoint == mounting.mountPoint && other.object != mounting.object);
                               });
}

/// Whether another stream has yet to take a part from there.
bool IsTakenFrom(const Stream& stream, const Mounting& mounting)
{
    const auto takes = [&](const StreamOperation* operation)
    {
        return std::ranges::find(operation->GetInput().GetMountings(), mounting.mountPoint, &Mounting::stockSource) !=
               operation->GetInput().GetMountings().end();
    };
    return std::ranges::any_of(stream.GetComing(), takes);
}

/// A stream that waits before its work already has its parts, unless they still are elsewhere, or others need the place
/// until it goes on.
bool HasToWaitForParts(std::span<const Stream> streams, const Stream& stream)
{
    if (!stream.IsHeldBack())
        return false;
    const auto hasToWait = [&](const Mounting& mounting)
    {
        const auto isInTheWay = [&](const Stream& other)
        {
            if (&other == &stream || other.HadEnded())
                return false;
            // Of two held back streams that need the same place for different objects, only the
            // later one waits, otherwise they would wait for each other. Comparing addresses gives
            // their order, as both lie in one array.
            const bool isBefore = !other.IsHeldBack() || &other < &stream;
            return IsTakenFrom(other, mounting) || (isBefore && NeedsMountPoint(other.GetSource(), mounting));
        };
        // A mounting that transfers stock or names a source waits without a look at the other
        // streams.
        return mounting.transfersStock || !mounting.stockSource.empty() || std::ranges::any_of(streams, isInTheWay);
    };
    return std::ranges::any_of(stream.GetSource().GetMountings(), hasToWait);
}

// Each number is looked up before its moves are counted, so an unknown one throws. An operation
// without moves creates no entry, which leaves out a stream that has no others.
StreamOperations FindOperations(const vxRovanOperationsSynchronizationData::Streams& given,
                                vxRovanOperationFinder& finder)
{
    StreamOperations streams;
    for (const auto& [id, numbers] : given)
        for (const std::int32_t number : numbers)
            if (StreamOperation& operation = finder.FindOperation(number); operation.GetMoveCount() != 0)
                streams[id].push_back(&operation);

    if (!IsSingleStep(streams))
        for (const auto& [id, operations] : streams)
            for (StreamOperation* const operation : operations)
                operation->SplitSingleMove();
    return streams;
}

} // namespace

vxRovanStreamTracker::vxRovanStreamTracker(const vxRovanOperationsSynchronizationData& data,
                                           vxRovanOperationFinder& finder)
{
    const StreamOperations streams = FindOperations(data.GetStreams(), finder);
    // Searches only what has been found so far, because FindOperation would throw for a number
    // that doesn't exist.
    for (const auto& [number, info] : data.GetSpindleSyncInfos())
        if (const auto found = finder.GetFound().find(number); found != finder.GetFound().end())
            found->second.SetSpindleSyncInfo(&info);
    // Streams without markers have no entry here; markers[id] below gives them an empty list.
    auto markers = OrderMarkers(data.GetStreamsSyncMarkers(), streams, finder);
    m_streams.reserve(streams.size());
    for (const auto& [id, operations] : streams)
        m_streams.emplace_back(id, operations, std::move(markers[id]));
    FindCompleteGroups();
}

double vxRovanStreamTracker::GetSmallestTimeLeft() const noexcept
{
    double smallest = Stream::Unlimited;
    for (const Stream& stream : m_streams)
        if (!stream.IsFinished())
            smallest = std::min(smallest, stream.GetTimeLeft());
    return smallest;
}

bool vxRovanStreamTracker::AreAllFinished() const noexcept
{
    return std::ranges::all_of(m_streams, &Stream::IsFinished);
}

void vxRovanStreamTracker::Step(Stream& stream)
{
    stream.Step();
    // A group can only become complete when a stream arrives at a marker, so otherwise the set
    // stays right without a new count.
    if (stream.IsWaiting())
        FindCompleteGroups();
}

void vxRovanStreamTracker::ReleaseMarkerGroups()
{
    // The set must not change before each waiting stream has been given it. A count in between
    // could drop a group that a later stream still waits for.
    for (Stream& stream : m_streams)
        if (stream.IsWaiting())
            stream.Release(m_completeGroups);
    FindCompleteGroups();
}

std::vector<StreamPart> vxRovanStreamTracker::GetParts() const
{
    std::vector<StreamPart> parts;
    // The parts have the order of m_streams, as EndMergedOperation pairs them with the streams by
    // index.
    for (const Stream& stream : m_streams)
        parts.push_back({.stream = stream.GetId(),
                         .operation = &stream.GetSource(),
                         .hasAdvanced = !stream.HadEnded() && !stream.HasWaitedAtStart(),
                         .hasEnded = stream.HadEnded(),
                         .mounts = stream.HasToMount() && !HasToWaitForParts(m_streams, stream)});
    return parts;
}

bool vxRovanStreamTracker::HaveToWaitForParts() const
{
    // True when GetParts leaves mounts false for a stream that has to mount.
    return std::ranges::any_of(m_streams,
                               [this](const Stream& stream)
                               { return stream.HasToMount() && HasToWaitForParts(m_streams, stream); });
}

void vxRovanStreamTracker::EndMergedOperation(StreamParts parts)
{
    for (std::size_t index = 0; index < m_streams.size(); ++index)
        m_streams[index].EndMergedOperation(parts[index].mounts);
}

misc::vxstring vxRovanStreamTracker::DescribePositions() const
{
    misc::vxstring text;
    for (const Stream& stream : m_streams)
    {
        // Split operations show how the numbers differ: -20000 is followed by 2 in brackets.
        const std::int32_t number = GetOperationNumber(stream.GetOperation().GetInput());
        if (!text.empty())
            text += u" and ";
        text += misc::ToString(number) + u" (" + misc::ToString(GetDisplayNumber(number)) + u") on move " +
                misc::ToString(stream.GetMove().number);
    }
    return text;
}

void vxRovanStreamTracker::FindCompleteGroups()
{
    m_completeGroups.clear();
    std::map<std::uint64_t, std::size_t> arrived;
    // The markers of a group are on different streams, so it is complete when as many streams wait
    // at it as it has markers: with 3 markers, two waiting streams aren't enough. A stream that
    // stands at markers of several groups counts for each of them.
    for (const Stream& stream : m_streams)
        if (stream.IsWaiting())
            for (const StreamMarker& marker : stream.GetMarkersHere())
                if (++arrived[marker.group] == marker.groupSize)
                    m_completeGroups.insert(marker.group);
}
