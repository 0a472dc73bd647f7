#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/multistream/streams/Stream.h>

#include <span>
#include <vector>

/// Which stream moves an axis that several of them have. Only rotary axes that turn a stock can be shared.
class AxisUsage
{
public:
    using Operation = vxRovanCADCAMInputOperation;
    using Operations = vxRovanOperationsProgramme::Operations;

    /// @param operations of the whole programme
    /// @param axisNames of the moves that all streams make together
    /// @throws exceptions::vxRovanException 16 for an axis that the machine doesn't have
    AxisUsage(const rovan::vxRovanMachDef& definition, const Operations& operations, const Operation::Texts& axisNames);

    /// Finds out who moves what, unless that is settled for the present operation.
    /// @param output the present operation, which gets warnings of rotary axes that several streams move
    /// @throws exceptions::vxRovanException 5219 or 5220 for an axis that can't be shared
    void Update(std::span<Stream> streams, Operation& output);

    /// For the next operation.
    void Reset() noexcept;

    /// Whether another stream moves the axis.
    /// @param stream its place among the streams
    [[nodiscard]] bool IsExcluded(std::size_t stream, std::size_t axis) const noexcept
    {
        return m_isSettled && m_excluded[stream][axis];
    }

private:
    /// A rotary axis that several streams have, with their places.
    struct SharedAxis
    {
        std::size_t axis;
        std::vector<std::size_t> streams;
    };

    /// All on which the usage depends.
    struct StreamState
    {
        const StreamOperation* operation;
        bool hasAdvanced;

        bool operator==(const StreamState&) const = default;
    };

    void PassOverHeldStreams(std::span<Stream> streams) const;
    [[nodiscard]] bool HasChanged(std::span<const Stream> streams);
    [[nodiscard]] std::vector<SharedAxis> FindSharedAxes(std::span<const Stream> streams,
                                                         const Operation& output) const;
    [[nodiscard]] bool CanBeShared(std::size_t axis, const Operation& output) const;
    void GiveUpIdleAxis(SharedAxis& shared, std::span<const Stream> streams);
    void ChooseStream(std::size_t axis, std::span<const Stream> streams);
    void Exclude(std::size_t stream, std::size_t axis) { m_excluded[stream][axis] = true; }
    [[nodiscard]] std::size_t CountExcludingStreams() const;

    const rovan::vxRovanMachDef& m_definition;
    const Operations& m_operations;
    const Operation::Texts& m_axisNames;
    std::vector<rovan::mkdObjectType> m_types; ///< of the axes
    std::vector<std::size_t> m_byName;         ///< the axes in the order of their names
    std::vector<std::vector<bool>> m_excluded; ///< by stream and axis
    bool m_isSettled = false;
    std::vector<StreamState> m_states; ///< for which nothing was excluded
};
