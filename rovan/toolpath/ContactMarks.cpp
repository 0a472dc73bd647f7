#include <rovan/toolpath/ContactMarks.h>

#include <rovan/toolpath/data/runs.h>

namespace tpgraphic
{

namespace
{

using enum ContactMarks::Mark;

/// Whoever asks takes both kinds of unchecked moves for the same.
int GetWeight(ContactMarks::Mark mark)
{
    switch (mark)
    {
    case Collision:
        return 3;
    case Proximity:
        return 2;
    case Free:
        return 1;
    default:
        return 0;
    }
}

} // namespace

ContactMarks::ContactMarks(const opCollection::vxRovanOperationListImpl& programme,
                           std::span<const std::size_t> operations)
{
    for (const std::size_t index : operations)
    {
        const Operation operation{programme.GetOperations().at(index)->moves.size(),
                                  misc::MakeAutoPointer<Runs::element_type>()};
        Clear(operation);
        m_operations.emplace(index, operation);
    }
}

/// There always is an entry for the last point, so that each of them can be marked.
void ContactMarks::Clear(const Operation& operation)
{
    operation.runs->clear();
    operation.runs->emplace(0, Unchecked);
    if (operation.moveCount > 0)
        operation.runs->emplace(operation.moveCount - 1, Unchecked);
}

void ContactMarks::Clear()
{
    for (const auto& [index, operation] : m_operations)
        Clear(operation);
}

void ContactMarks::ShowIn(Graphic& graphic)
{
    for (auto& [index, operation] : m_operations)
    {
        if (index >= graphic.GetOperationsVectorPtr()->size())
            continue;
        Graphic::OpKeeper& keeper = graphic.GetOperationByIndex(index);
        if (keeper.GetPointsPtr()->size() != operation.moveCount)
            continue; // it couldn't be worked out
        const Runs& shown = keeper.GetObjectInterferenceMapPtr();
        if (shown == operation.runs)
            continue;
        *shown = *operation.runs;
        operation.runs = shown;
    }
}

ContactMarks::Mark ContactMarks::Get(const ToolpathPlace& move) const
{
    const auto operation = m_operations.find(move.operation);
    return operation != m_operations.end() && move.point > 0
               ? rovan::runs::Get(*operation->second.runs, move.point - 1, Unchecked)
               : Unchecked;
}

bool ContactMarks::Set(const ToolpathPlace& move, Mark mark)
{
    const auto operation = m_operations.find(move.operation);
    if (operation == m_operations.end() || move.point == 0 || move.point >= operation->second.moveCount)
        return false;
    auto& runs = *operation->second.runs;
    if (GetWeight(mark) <= GetWeight(rovan::runs::Get(runs, move.point - 1, Unchecked)))
        return false;
    return rovan::runs::Mark(runs, move.point - 1, mark, Unchecked);
}

} // namespace tpgraphic
