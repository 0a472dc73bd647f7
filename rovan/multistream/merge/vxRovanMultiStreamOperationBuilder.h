#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <utility>
#include <vector>

/// Turns a programme whose operations run side by side into one sequence that can be stepped through: its moves carry
/// the axis values of all streams.
///
/// The programme is only read, and must outlive the result. A builder is good for one call.
class ROVAN_API vxRovanMultiStreamOperationBuilder
{
public:
    using Operations = vxRovanOperationsProgramme::Operations;
    using ReferenceStreamLocation = opCollection::ReferenceStreamLocation;
    using MultiplexedMoveDescriptor = opCollection::MultiplexedMoveDescriptor;
    using AxisValues = std::vector<std::pair<misc::vxstring, double>>;

    /// @param progress may be null
    vxRovanMultiStreamOperationBuilder(const vxRovanOperationsProgramme& programme,
                                       const misc::vxAutoPointer<rovan::vxRovanMachDef>& definition,
                                       vxIProgressDialogHandler* progress)
        : m_programme(programme), m_definition(definition), m_progress(progress)
    {
    }

    /// All streams together. A programme without synchronisation data stays as it is.
    /// @throws exceptions::vxRovanException 5205 to 5221 for streams that can't run together
    const Operations& BuildMultiStreamOperations();

    /// The operations of one stream. Their toolpaths are those of the programme, so nobody may consume them.
    /// @param startValues gets all axes of the programme with the values at which they stand while the stream runs
    /// @throws exceptions::vxRovanException 5205 for a stream that isn't there
    const Operations& BuildOperationsFromStream(std::uint64_t stream, AxisValues& startValues);

    /// Of all moves that BuildMultiStreamOperations has made, in their order.
    [[nodiscard]] const std::vector<MultiplexedMoveDescriptor>& GetMultiplexedMovesDescriptors() const noexcept
    {
        return m_descriptors;
    }
    /// The same without a copy. The builder has none afterwards.
    [[nodiscard]] std::vector<MultiplexedMoveDescriptor> TakeMultiplexedMovesDescriptors() noexcept
    {
        return std::move(m_descriptors);
    }

private:
    void Announce() const;

    const vxRovanOperationsProgramme& m_programme;
    misc::vxAutoPointer<rovan::vxRovanMachDef> m_definition;
    vxIProgressDialogHandler* m_progress;
    Operations m_operations;
    std::vector<MultiplexedMoveDescriptor> m_descriptors;
};
