/*
 * Gives out the operations of a programme, either merged over all streams or picked for one
 * stream. Both ways return the programme's own list when it has no synchronisation data, and
 * otherwise a reference to m_operations, so the builder has to live as long as that result is
 * used.
 */
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>

#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/multistream/merge/OutputLayout.h>
#include <rovan/multistream/merge/vxRovanMultiStreamMultiplexer.h>
#include <rovan/multistream/streams/operationnumbers.h>
#include <rovan/multistream/streams/streamerrors.h>

#include <misc/messages/codes.h>

#include <algorithm>

using Builder = vxRovanMultiStreamOperationBuilder;

const Builder::Operations& Builder::BuildMultiStreamOperations()
{
    Announce();
    // No descriptors are made on this path, so GetMultiplexedMovesDescriptors stays empty.
    if (m_programme.GetSynchronizationData().IsNull())
        return m_programme.GetOperations();
    vxRovanMultiStreamMultiplexer multiplexer(m_programme, m_definition, m_progress, m_operations, m_descriptors);
    rovan::WriteToLog(u"vxRovanMultiStreamOperationBuilder::BuildProgram");
    multiplexer.Run();
    return m_operations;
}

const Builder::Operations& Builder::BuildOperationsFromStream(std::uint64_t stream, AxisValues& startValues)
{
    Announce();
    if (m_programme.GetSynchronizationData().IsNull())
        return m_programme.GetOperations();
    rovan::WriteToLog(u"vxRovanMultiStreamOperationBuilder::BuildProgram");
    const auto& streams = m_programme.GetSynchronizationData()->GetStreams();
    const auto found = streams.find(stream);
    if (found == streams.end())
        ThrowStreamError(codes::StreamSynchronisationFailed);

    const Operations& given = m_programme.GetOperations();
    // The order is that of the numbers held for the stream, not that of the programme. A number
    // without an operation is skipped silently.
    for (const std::int32_t number : found->second)
    {
        const auto operation = std::ranges::find(given, number, &GetOperationNumber);
        if (operation != given.end())
            m_operations.push_back(*operation);
    }

    // Operations of other streams count too, because their axes also need a value while this
    // stream runs alone.
    OutputLayout layout;
    for (const vxRovanCADCAMInputOperation& operation : given)
        layout.Add(operation);
    // Names and values share one index. The pairs are appended behind whatever startValues already
    // holds.
    for (std::size_t axis = 0; axis < layout.GetAxisNames().size(); ++axis)
        startValues.emplace_back(layout.GetAxisNames()[axis], layout.GetStartValues()[axis]);
    return m_operations;
}

void Builder::Announce() const
{
    rovan::WriteToLog(u"vxRovanMultiStreamOperationBuilder::BuildMultyStreamOperations");
    if (m_progress != nullptr)
        m_progress->SetCaption(rovan::Messages::GetMsg(u"vxRovan", codes::vxRovan::BuildingMultiStreamProgramme));
}
