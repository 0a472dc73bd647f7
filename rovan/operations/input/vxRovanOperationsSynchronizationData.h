#pragma once

#include <rovan/operations/input/vxRovanOperationDefines.h>

#include <misc/core/Given.h>

#include <cstdint>
#include <list>
#include <map>

/// How operations run side by side on a machine that works with several tools at once.
///
/// An operation is named by its unique number or, where that is 0 or -1, by its number.
class ROVAN_API vxRovanOperationsSynchronizationData
{
public:
    struct OperationPositionMarker
    {
        bool operator==(const OperationPositionMarker&) const = default;

        std::int32_t operation = 0;
        std::uint64_t move = 0; ///< counted from 1 in the operation
    };

    struct StreamPositionMarker
    {
        bool operator==(const StreamPositionMarker&) const = default;

        std::uint64_t stream = 0;
        OperationPositionMarker position;
    };

    /// A spindle follows another one.
    struct ROVAN_API SpindleSyncInfo
    {
        static constexpr std::int32_t Start = 2; ///< a mode
        static constexpr std::int32_t End = 3;   ///< a mode

        bool operator==(const SpindleSyncInfo&) const = default;

        std::int32_t id = -1;
        std::int32_t mode = 0;
        misc::vxstring masterAxis;
        misc::vxstring slaveAxis;
        float offset = 0;         ///< of the slave axis from the master axis
        bool isSuspended = false; ///< while this or the next one is set, the slave axis stays
        bool isSwitching = false;
        misc::vxstring slaveObject;   ///< what the slave spindle takes over: a part (sub-definition) of the machine
        bool hasTwoStocks = false;    ///< whether each spindle turns a stock of its own
        float hostValue = 0;          ///< a number of the host's own
        std::int32_t spindleMode = 2; ///< a vxRovanOperationDefines::TurningSpindleMode, for two stocks
    };

    /// The operations of each stream in their order, by the stream's number from 0. For the facade, which selects one
    /// of them, 0 stands for all together and 1 for the first.
    using Streams = std::map<std::uint64_t, std::list<std::int32_t>>;
    /// Groups of places at which streams wait for each other, by the group's number.
    using StreamsSyncMarkers = std::map<std::uint64_t, std::list<StreamPositionMarker>>;
    /// Spindles by operation.
    using SpindleSyncInfos = std::map<std::int32_t, SpindleSyncInfo>;

    vxRovanOperationsSynchronizationData(const Streams& streams, const StreamsSyncMarkers& markers,
                                         const SpindleSyncInfos& spindles = {})
        : m_streams(streams), m_markers(markers), m_spindles(spindles)
    {
    }

    [[nodiscard]] const Streams& GetStreams() const noexcept { return m_streams; }
    [[nodiscard]] const StreamsSyncMarkers& GetStreamsSyncMarkers() const noexcept { return m_markers; }
    [[nodiscard]] const SpindleSyncInfos& GetSpindleSyncInfos() const noexcept { return m_spindles; }

    /// A record equals itself, also with a number that isn't one.
    bool operator==(const vxRovanOperationsSynchronizationData& other) const
    {
        return this == &other ||
               (m_streams == other.m_streams && m_markers == other.m_markers && m_spindles == other.m_spindles);
    }

private:
    misc::Given<Streams> m_streams;
    misc::Given<StreamsSyncMarkers> m_markers;
    misc::Given<SpindleSyncInfos> m_spindles;
};
