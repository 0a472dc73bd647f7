#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/multistream/streams/Stream.h>

#include <span>
#include <vector>

/// Which stream moves an axis that several of them have at the same time. Only rotary axes that turn a stock can be
/// shared so.
class AxisUsage
{
public:
    using Operation = vxRovanCADCAMInputOperation;
    using Operations = vxRovanOperationsProgramme::Operations;

    /// @param operations of the whole programme
    /// @param axisNames of the moves that all streams make together
    /// @throws exceptions::vxRovanException 16 for an axis that the machine doesn't have
    AxisUsage(const rovan::vxRovanMachDef& definition, const Operations& operations, const Operation::Texts& axisNames);

    /// Finds out who moves what, whenever a stream has come to another operation, waits or goes on.
    /// @param output the present operation, which gets warnings of rotary axes that several streams move
    /// @throws exceptions::vxRovanException 5219 or 5220 for an axis that can't be shared
    void Update(std::span<const Stream> streams, Operation& output);

    /// Another operation begins, which needs its own warnings.
    void Reset() noexcept { m_states.clear(); }

    /// Whether another stream moves the axis.
    /// @param stream its place among the streams
    [[nodiscard]] bool IsExcluded(std::size_t stream, std::size_t axis) const noexcept
    {
        return m_excluded[stream][axis];
    }

private:
    /// All on which the usage depends.
    struct StreamState
    {
        explicit StreamState(const Stream& stream) noexcept
            : operation(&stream.GetOperation()), isMoving(stream.IsMoving()), holdsAxes(stream.HoldsAxes())
        {
        }

        bool operator==(const StreamState&) const = default;

        const StreamOperation* operation;
        bool isMoving;
        bool holdsAxes;
    };

    /// Streams by their places.
    using Users = std::vector<std::size_t>;

    [[nodiscard]] bool HasChanged(std::span<const Stream> streams);
    [[nodiscard]] std::vector<Users> FindUsers(std::span<const Stream> streams) const;
    void RequireSharedAxis(std::size_t axis, const Operation& output) const;
    [[nodiscard]] bool CanBeShared(std::size_t axis, const Operation& output) const;

    const rovan::vxRovanMachDef& m_definition;
    const Operations& m_operations;
    const Operation::Texts& m_axisNames;
    std::vector<rovan::mkdObjectType> m_types; ///< of the axes
    std::vector<std::size_t> m_byName;         ///< the axes in the order of their names
    std::vector<std::vector<bool>> m_excluded; ///< by stream and axis
    std::vector<StreamState> m_states;         ///< for which that holds
};
