#pragma once

#include <misc/core/Given.h>
#include <misc/core/vxstring.h>

#include <cstdint>
#include <list>
#include <utility>

/// How the operations of a vxCLIFOperationsProgramme run side by side. The order of streams and groups counts.
class ROVAN_API vxCLIFOperationsSynchronizationData
{
public:
    /// Number and text together name a move of an operation.
    struct ROVAN_API MovePosition
    {
        bool operator==(const MovePosition&) const = default;

        std::int32_t moveNumber = 0;
        misc::vxstring moveText;
    };

    /// The number of each stream, and its operations in their order.
    using Streams = std::list<std::pair<std::uint64_t, std::list<std::int32_t>>>;
    /// Groups of places at which streams wait for each other: the stream, then the operation and its move.
    using StreamsSyncMarkers = std::list<std::list<std::pair<std::uint64_t, std::pair<std::int32_t, MovePosition>>>>;

    vxCLIFOperationsSynchronizationData(const Streams& streams, const StreamsSyncMarkers& markers)
        : m_streams(streams), m_markers(markers)
    {
    }

    [[nodiscard]] const Streams& GetStreams() const noexcept { return m_streams; }
    [[nodiscard]] const StreamsSyncMarkers& GetStreamsSyncMarkers() const noexcept { return m_markers; }

    bool operator==(const vxCLIFOperationsSynchronizationData&) const = default;

private:
    misc::Given<Streams> m_streams;
    misc::Given<StreamsSyncMarkers> m_markers;
};
