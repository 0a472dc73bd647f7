#include <rovan/toolpath/recording/maketoolpathgraphic.h>

#include <rovan/operations/store/vxRovanCoreOperation.h>

namespace tpgraphic
{
namespace
{

using Graphic = rovan::vxToolPathGraphic<float>;
using Keeper = Graphic::OpKeeper;

/// Enters a value where it changes. The way to a point belongs to the point before it.
template <class Value>
void Enter(std::map<std::size_t, Value>& runs, std::size_t move, Value value)
{
    const std::size_t point = move > 0 ? move - 1 : 0;
    if (!runs.empty() && std::prev(runs.end())->first == point)
        runs.erase(std::prev(runs.end())); // the first move only leads to where the second one begins
    if (runs.empty() || std::prev(runs.end())->second != value)
        runs.emplace_hint(runs.end(), point, value);
}

void EnterKinds(const RecordedOperation& recorded, bool isLast, const Keeper& keeper)
{
    for (const RecordedOperation::Run& run : recorded.runs)
    {
        Enter(*keeper.GetMoveMapPtr(), run.firstMove, run.type);
        Enter(*keeper.GetFeedMapPtr(), run.firstMove, run.feed);
    }
    if (!isLast && !recorded.points->empty()) // no move leads from one operation to the next
        (*keeper.GetFeedMapPtr())[recorded.points->size() - 1] = Keeper::FeedType::Undefined;
}

} // namespace

misc::vxAutoPointer<Graphic> MakeToolpathGraphic(const Recording& recording)
{
    auto graphic = misc::MakeAutoPointer<Graphic>(recording.units);
    graphic->GetOperationsVectorPtr()->reserve(recording.operations.size());
    for (const RecordedOperation& recorded : recording.operations)
    {
        Keeper keeper(!recorded.isIncluded);
        keeper.SetOperationNumber(recorded.operation->number);
        keeper.SetPoints(recorded.points);
        keeper.SetToolAx(recorded.toolEnds);
        keeper.SetColor(0, {}); // until it is coloured
        graphic->AddOperation(keeper);
        // Only now: there may be a million, and the graphic has a copy.
        EnterKinds(recorded, &recorded == &recording.operations.back(), *(graphic->GetOperationEnd() - 1));
    }
    return graphic;
}

} // namespace tpgraphic
