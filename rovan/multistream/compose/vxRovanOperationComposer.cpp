/*
 * Composes the common operation by feeding the parts one by one to three collectors for records,
 * mountings and stock modes, and then writing their results in a fixed order. The mountings that
 * the operation still has from the last call are the starting point, so successive calls build on
 * one another. Compose needs at least one part.
 */
#include <rovan/multistream/compose/vxRovanOperationComposer.h>

#include <rovan/messages/vxRovanResource.h>
#include <rovan/multistream/compose/MergedRecords.h>
#include <rovan/multistream/compose/completestockmodes.h>
#include <rovan/multistream/compose/composetooljobs.h>
#include <rovan/multistream/compose/vxRovanStockModeComposer.h>
#include <rovan/multistream/compose/warnofturningstocks.h>
#include <rovan/multistream/streams/operationnumbers.h>

#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

#include <algorithm>

void vxRovanOperationComposer::Compose(Operation& operation, std::int32_t number, StreamParts parts) const
{
    MergedRecords records(m_definition, m_streams, m_initialTransforms, operation.GetWarningMessages());
    MergedMountings mountings(operation.GetMountings());
    vxRovanStockModeComposer stocks(m_definition, m_done);
    for (std::size_t count = 1; count <= parts.size(); ++count)
    {
        // Passes all parts up to this one, since the records need the earlier ones for comparison.
        records.Add(parts.first(count));
        mountings.Add(parts[count - 1]);
        stocks.AddInputOperation(parts[count - 1]);
    }

    operation.SetNumber(number);
    operation.SetUniqueNumber(parts.front().operation->GetUniqueNumber());
    operation.SetParentNumber(parts.front().operation->GetParentNumber());
    operation.SetComment(JoinComments(parts));
    records.WriteTo(operation);
    // Must come before SetMountings, because it may mount another part for the slave spindle.
    operation.SetStockTurningSpindleMode(CompleteStockModes(stocks.GetModes(), mountings, m_definition, m_spindles));
    operation.SetMountings(mountings.Get());
    // Finds the tools and mountings in the operation, so both must be set by now.
    operation.SetToolJobs(ComposeToolJobs(parts, operation, m_definition));
    WarnOfTurningStocks(operation, m_definition);
}

misc::vxstring vxRovanOperationComposer::GetProgressText(StreamParts parts)
{
    const auto getText = [](std::uint32_t number) { return rovan::Messages::GetMsg(u"vxRovan", number); };
    misc::vxstring text = getText(codes::vxRovan::BuildingOperation);
    for (const StreamPart& part : parts)
    {
        if (&part != &parts.front())
            text += getText(codes::vxRovan::StreamSeparator);
        text += misc::ToString(GetDisplayNumber(*part.operation));
    }
    return text;
}
