#pragma once

#include <rovan/multistream/streams/Stream.h>
#include <rovan/multistream/streams/vxRovanOperationFinder.h>
#include <rovan/operations/input/vxRovanOperationsSynchronizationData.h>

/// The operations of each stream, by its number.
using StreamOperations = std::map<std::uint64_t, std::vector<StreamOperation*>>;

/// Refuses markers at which streams can't meet, and gives each stream its own in the order in which it comes to them.
/// @throws exceptions::vxRovanException 5206, 5207, 5211, 5215 to 5218 and 5221 for markers that can't be
[[nodiscard]] std::map<std::uint64_t, std::vector<StreamMarker>>
OrderMarkers(const vxRovanOperationsSynchronizationData::StreamsSyncMarkers& groups, const StreamOperations& streams,
             vxRovanOperationFinder& finder);
