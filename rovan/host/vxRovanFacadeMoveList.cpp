/*
 * Gives the host the move list as text: columns for an operation, a row for a move, and the
 * precision of the numbers. An operation iterator is first resolved to its record by GetRecord,
 * and the move list information of the shell's view or its class then does the formatting.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>

namespace
{

const opCollection::vxRovanCoreOperation& GetRecord(const vxRovanFacade::OperationIterator& operation)
{
    try
    {
        // Resolving may throw; the error is wrapped so that the host gets one message for any
        // unusable iterator, with the cause kept inside.
        return operation.GetRecord();
    }
    catch (const misc::vxException& error) // at the end of the list, or of another job
    {
        throw misc::vxException(0, u"Invalid core operation iterator", &error);
    }
}

} // namespace

void vxRovanFacade::GetMoveListColumns(std::vector<misc::vxstring>& columns, OperationIterator operation)
{
    columns = GetSimulation()->shell.GetView().GetMoveListInformation().GetColumns(GetRecord(operation));
}

std::size_t vxRovanFacade::GetMoveListCommentColumns(OperationIterator operation)
{
    const auto simulation = GetSimulation();
    // An empty job has no record to resolve, and GetRecord would throw where the answer is simply
    // 0.
    if (simulation->shell.GetOperations().Empty())
        return 0;
    std::vector<misc::vxstring> axes;
    for (const vxRovanAxis& axis : simulation->shell.GetAvailableAxes())
        axes.push_back(axis.GetAxisName());
    return vxRovanMoveListInformation::GetCommentColumnCount(GetRecord(operation), axes);
}

void vxRovanFacade::GetMoveListTextRow(std::vector<misc::vxstring>& row, OperationIterator operation, MoveIterator move,
                                       bool isFull)
{
    const auto simulation = GetSimulation();
    const opCollection::vxRovanCoreOperation& record = GetRecord(operation);
    // The operation has been resolved by now, so if both iterators are bad, the operation is the
    // one reported.
    if (!move.IsValid())
        throw misc::vxException(0, u"Invalid core move iterator");
    row = simulation->shell.GetView().GetMoveListInformation().GetTextRow(record, move.GetPosition(), isFull);
}

void vxRovanFacade::SetMoveListTextPrecision(unsigned short precision)
{
    const auto simulation = GetSimulation();
    simulation->shell.GetView().GetMoveListInformation().SetPrecision(precision);
    simulation->shell.GetView().FlushGraphUpdates(); // the picture may have the list, too
}
