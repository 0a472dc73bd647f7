#include <rovan/multistream/compose/vxRovanStockModeComposer.h>

#include <rovan/multistream/compose/mountedworkpiece.h>

using namespace vxEnrichedPostedMoveN;

void vxRovanStockModeComposer::AddInputOperation(const StreamPart& part)
{
    const StockState state = MakeStockState(part);
    const bool isUndefinedMove = state.firstMove == TYPE_UNDEFINED;
    const StockState* const known = FindKnownState(state.workpiece);
    const bool wasUndefinedMove = known != nullptr && known->firstMove == TYPE_UNDEFINED;
    if (part.hasAdvanced)
        MergeOperationModes(part.operation->GetStockTurningSpindleMode(), isUndefinedMove, wasUndefinedMove);
    if (known != nullptr && isUndefinedMove == wasUndefinedMove)
    {
        if (isUndefinedMove)
            ApplyUndefinedMoveTransition(*known, state);
        else
            ApplyMoveTypeTransition(*known, state);
    }
    m_known.emplace(state.workpiece, state);
}

StockState vxRovanStockModeComposer::MakeStockState(const StreamPart& part) const
{
    const vxRovanCADCAMInputOperation& operation = *part.operation;
    StockState state;
    state.firstMove = operation.GetEnrichedPostedTP()->front().GetMoveType();
    state.hasAdvanced = part.hasAdvanced;
    if (operation.GetToolJobs().empty())
        return state;

    state.workpiece = operation.GetToolJobs().front().objectName;
    if (m_definition.FindOwnerName(state.workpiece).empty())
        if (misc::vxstring mounted = FindMountedWorkpiece(m_definition, operation.GetMountings()); !mounted.empty())
            state.workpiece = mounted;
    if (m_definition.ContainsObject(state.workpiece))
    {
        const Modes& modes = operation.GetStockTurningSpindleMode();
        if (const auto mode = modes.find(GetStockName(state.workpiece)); mode != modes.end())
            state.mode = mode->second;
    }
    return state;
}

/// The state to which another one of that workpiece is compared, or else one of any workpiece.
const StockState* vxRovanStockModeComposer::FindKnownState(const misc::vxstring& workpiece) const
{
    if (m_known.empty())
        return nullptr;
    if (const auto same = m_known.find(workpiece); same != m_known.end() && same->second.mode != Mode::Undefined)
        return &same->second;
    const auto named = m_known.upper_bound(misc::vxstring());
    return named != m_known.end() ? &named->second : &m_known.begin()->second;
}

misc::vxstring vxRovanStockModeComposer::GetStockName(const misc::vxstring& workpiece) const
{
    return m_definition.GetStockName(m_definition.FindOwnerName(workpiece));
}

/// How the stock turned in the last complete operation. The very first one doesn't count.
StockState::Mode vxRovanStockModeComposer::GetPreviousMode(const misc::vxstring& stock) const
{
    if (m_done.size() < 2)
        return Mode::Undefined;
    const Modes& modes = m_done.back().GetStockTurningSpindleMode();
    const auto mode = modes.find(stock);
    return mode != modes.end() ? mode->second : Mode::Undefined;
}

/// @param isUndefinedMove whether the operation begins with a move of which the host doesn't say what it is for
/// @param wasUndefinedMove the same of the one to which it is compared
void vxRovanStockModeComposer::MergeOperationModes(const Modes& modes, bool isUndefinedMove, bool wasUndefinedMove)
{
    if (m_modes.size() > 1 && !wasUndefinedMove)
        return;
    const bool isReplaced = (m_modes.size() == 1) == isUndefinedMove;
    for (const auto& [stock, mode] : modes)
        if (!m_modes.emplace(stock, mode).second && isReplaced)
            m_modes[stock] = mode;
}

void vxRovanStockModeComposer::ApplyUndefinedMoveTransition(const StockState& first, const StockState& second)
{
    if (first.workpiece != second.workpiece || (!first.IsTurning() && !second.IsTurning()))
        return;
    if (const auto mode = m_modes.find(GetStockName(first.workpiece)); mode != m_modes.end())
        mode->second = first.IsTurning() ? first.mode : second.mode;
}

void vxRovanStockModeComposer::ApplyMoveTypeTransition(const StockState& first, const StockState& second)
{
    const misc::vxstring& workpiece = first.workpiece.empty() ? second.workpiece : first.workpiece;
    if (workpiece.empty() || (!second.workpiece.empty() && second.workpiece != workpiece))
        return;
    const misc::vxstring stock = GetStockName(workpiece);
    if (stock.empty())
        return;

    const Mode previous = GetPreviousMode(stock);
    if (const auto mode = m_modes.find(stock); mode != m_modes.end())
        mode->second = CombineStockModes(first, second, previous);
    if (const Mode decided = ContinueStockMode(first, second, previous); decided != Mode::Undefined)
        if (Mode& mode = m_modes.emplace(stock, decided).first->second; mode == Mode::NotTurning)
            mode = decided;
}
