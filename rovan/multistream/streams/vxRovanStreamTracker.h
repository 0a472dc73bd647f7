#pragma once

#include <rovan/multistream/streams/Stream.h>
#include <rovan/multistream/streams/StreamPart.h>
#include <rovan/multistream/streams/vxRovanOperationFinder.h>
#include <rovan/operations/input/vxRovanOperationsSynchronizationData.h>

/// Where all streams of a programme stand, and who waits for whom.
class vxRovanStreamTracker
{
public:
    /// Streams without moves are left out, and so are operations without moves.
    /// @param finder must outlive the tracker
    /// @throws exceptions::vxRovanException 5206 for an operation that isn't there, and for markers what OrderMarkers
    /// does
    vxRovanStreamTracker(const vxRovanOperationsSynchronizationData& data, vxRovanOperationFinder& finder);

    /// The streams have the order of their numbers.
    [[nodiscard]] std::span<Stream> GetStreams() noexcept { return m_streams; }
    [[nodiscard]] std::span<const Stream> GetStreams() const noexcept { return m_streams; }

    /// In which some move of a stream ends; Stream::Unlimited when none is on its way.
    [[nodiscard]] double GetSmallestTimeLeft() const noexcept;
    [[nodiscard]] bool AreAllFinished() const noexcept;

    /// Stream::Step for one of the streams.
    void Step(Stream& stream);

    /// Whether all streams of some group wait at its markers.
    [[nodiscard]] bool HasReleasableMarkerGroup() const noexcept { return !m_completeGroups.empty(); }
    /// Lets them go on.
    void ReleaseMarkerGroups();

    /// Tells on which operations the streams have worked in the last step.
    [[nodiscard]] std::vector<StreamPart> GetParts() const;
    /// Whether some stream waits before its work, without the parts that it needs.
    [[nodiscard]] bool HaveToWaitForParts() const;
    /// The merged operation is complete.
    /// @param parts of which it is made
    void EndMergedOperation(StreamParts parts);

    /// The text is for the user: `20 (20) on move 3 and 50 (50) on move 1`.
    [[nodiscard]] misc::vxstring DescribePositions() const;

private:
    void FindCompleteGroups();

    std::vector<Stream> m_streams;
    std::set<std::uint64_t> m_completeGroups;
};
