/*
 * Keeps a mark for each move of chosen operations, as runs of equal marks, and lets a graphic
 * display them. Set only raises a mark to a graver one, and Get looks it up. Contact-free moves
 * that follow each other are first gathered in m_passed and written into the runs together, so
 * whoever uses the runs directly must call MarkPassed before. After ShowIn an operation shares its
 * runs with the graphic, and later marks go straight into what is displayed.
 */
#include <rovan/toolpath/ContactMarks.h>

#include <rovan/toolpath/data/runs.h>

#include <utility>

namespace tpgraphic
{

namespace
{

using enum ContactMarks::Mark;

/// Whoever asks takes both kinds of unchecked moves for the same.
int GetWeight(ContactMarks::Mark mark)
{
    // A higher weight wins in Set: a collision replaces a proximity, but not the other way round.
    // Marks that aren't listed count as unchecked.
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
        // An index outside the programme raises std::out_of_range through at. An index given twice
        // keeps its first entry, as emplace doesn't replace.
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
    // With a single point this is key 0 again, and emplace leaves the entry from above alone.
    if (operation.moveCount > 0)
        operation.runs->emplace(operation.moveCount - 1, Unchecked);
}

void ContactMarks::Clear()
{
    // Moves not yet written are dropped too, or the next MarkPassed would bring them back. Runs
    // that are shared with a graphic are cleared there as well.
    m_passed = {};
    for (const auto& [index, operation] : m_operations)
        Clear(operation);
}

void ContactMarks::ShowIn(Graphic& graphic)
{
    // The copy below takes only what is in the runs, so the gathered moves have to be written
    // first.
    MarkPassed();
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
        // From here on both use the graphic's own map. The comparison above finds this on the next
        // call and spares the copy, while another graphic gets the marks anew.
        operation.runs = shown;
        operation.isShown = true;
    }
}

ContactMarks::Mark ContactMarks::Get(const ToolpathPlace& move) const
{
    const auto operation = m_operations.find(move.operation);
    if (operation == m_operations.end() || move.point == 0)
        return Unchecked;
    // A move is named by the point where it ends, and its mark is kept under the point before: the
    // move to point 1 has index 0. Point 0 ends no move.
    const std::size_t index = move.point - 1;
    // Gathered moves aren't in the runs yet, so they are answered from m_passed.
    if (move.operation == m_passed.operation && index >= m_passed.begin && index < m_passed.end)
        return Free;
    return rovan::runs::Get(*operation->second.runs, index, Unchecked);
}

bool ContactMarks::Set(const ToolpathPlace& move, Mark mark)
{
    // The quick way for a move that continues a stretch without contacts. It needs no look at the
    // runs, since the stretch was chosen to be unchecked up to its limit.
    if (mark == Free && Pass(move))
        return true;
    MarkPassed();
    const auto operation = m_operations.find(move.operation);
    if (operation == m_operations.end() || move.point == 0 || move.point >= operation->second.moveCount)
        return false;
    auto& runs = *operation->second.runs;
    const std::size_t index = move.point - 1;
    if (GetWeight(mark) <= GetWeight(rovan::runs::Get(runs, index, Unchecked)))
        return false;
    if (!rovan::runs::Mark(runs, index, mark, Unchecked))
        return false;
    // Opens a new stretch behind this move if the next one is unchecked, with the start of the
    // following run as its limit. With 10 points, all unchecked, marking point 3 sets index 2; the
    // stretch begins and ends at 3 with limit 9. Point 4 then moves its end to 4, and it can grow
    // up to point 9. Runs that are shown get no stretch, so that their marks are visible at once.
    if (const auto next = runs.upper_bound(index + 1);
        !operation->second.isShown && next != runs.end() && rovan::runs::Get(runs, index + 1, Unchecked) == Unchecked)
        m_passed = {move.operation, index + 1, index + 1, next->first};
    return true;
}

/// Notes the move if it goes on where the last one without contacts has ended.
bool ContactMarks::Pass(const ToolpathPlace& move) noexcept
{
    // The end is exclusive, so the next move has index end and point end + 1. At the limit the
    // stretch stops, because other marks may begin there.
    if (move.operation != m_passed.operation || move.point != m_passed.end + 1 || m_passed.end >= m_passed.last)
        return false;
    ++m_passed.end;
    return true;
}

void ContactMarks::MarkPassed()
{
    // The exchange empties m_passed in the same step, so a stretch is written only once. An empty
    // stretch has equal begin and end and leaves the runs alone.
    const auto [operation, begin, end, last] = std::exchange(m_passed, {});
    if (begin < end)
        rovan::runs::Mark(*m_operations.at(operation).runs, begin, end, Free, Unchecked);
}

} // namespace tpgraphic
