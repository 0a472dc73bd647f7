#pragma once

#include <rovan/multistream/streams/SpindleSynchronization.h>
#include <rovan/multistream/streams/StreamPart.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

/// Gives an operation that several streams make together all but its axes and moves: the tools, places, mountings,
/// stocks and texts of the operations on which the streams work.
///
/// Lives as long as one programme is built.
class vxRovanOperationComposer
{
public:
    using Operation = vxRovanCADCAMInputOperation;
    using Operations = vxRovanOperationsProgramme::Operations;

    /// All that is referred to must outlive the composer.
    /// @param streams the operations of each stream
    /// @param spindles as they stand when Compose is called
    /// @param initialTransforms for what the operations of the moment don't place
    /// @param done the operations that are complete. Where the others don't say how a stock turns, the last one counts
    vxRovanOperationComposer(const rovan::vxRovanMachDef& definition,
                             const vxRovanOperationsSynchronizationData::Streams& streams,
                             const SpindleSynchronization& spindles, const Operation::Transforms& initialTransforms,
                             const Operations& done) noexcept
        : m_definition(definition),
          m_streams(streams),
          m_spindles(spindles),
          m_initialTransforms(initialTransforms),
          m_done(done)
    {
    }

    /// @param operation has its axes and moves. It is the same one for the whole programme: from one time to the next
    /// it keeps its mountings and stocks, and it brings the warnings that were found meanwhile
    void Compose(Operation& operation, std::int32_t number, StreamParts parts) const;

    /// What a progress display says of it: the numbers of the operations that it is made of.
    [[nodiscard]] static misc::vxstring GetProgressText(StreamParts parts);

private:
    const rovan::vxRovanMachDef& m_definition;
    const vxRovanOperationsSynchronizationData::Streams& m_streams;
    const SpindleSynchronization& m_spindles;
    const Operation::Transforms& m_initialTransforms;
    const Operations& m_done;
};
