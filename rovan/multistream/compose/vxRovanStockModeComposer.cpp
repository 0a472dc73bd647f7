/*
 * Works out one turning mode per stock from operations that run side by side. AddInputOperation
 * takes one part at a time: an operation that hasn't begun just leaves its modes aside, while
 * others are merged into m_modes and then compared with a state kept from an earlier part, which
 * may overrule the merged mode. m_known, m_worked and m_modes carry over from part to part, so the
 * order of the calls matters. GetModes fills gaps from the modes laid aside.
 */
#include <rovan/multistream/compose/vxRovanStockModeComposer.h>

#include <rovan/machine/query/carriers.h>
#include <rovan/machine/query/names.h>
#include <rovan/multistream/compose/mountedworkpiece.h>

using namespace vxEnrichedPostedMoveN;
using Operation = vxRovanCADCAMInputOperation;

void vxRovanStockModeComposer::AddInputOperation(const StreamPart& part)
{
    if (part.hasEnded)
        return;
    const Modes modes = NameStocks(*part.operation);
    if (!part.hasAdvanced)
    {
        // insert keeps what is there, so of two waiting operations that name the same stock the
        // first one counts.
        m_waitingModes.insert(modes.begin(), modes.end());
        return;
    }
    const StockState state = MakeStockState(part, modes);
    const bool isUndefinedMove = state.firstMove == TYPE_UNDEFINED;
    // Looked up before this state goes into m_known, or else it could be compared with itself.
    const StockState* const known = FindKnownState(state.workpiece);
    // Merging comes first, because the transitions correct the entries that it leaves in m_modes.
    MergeOperationModes(modes, GetStockName(state.workpiece), isUndefinedMove);
    if (known != nullptr && (isUndefinedMove || known->firstMove == TYPE_UNDEFINED))
        ApplyUndefinedMoveTransition(*known, state);
    else if (known != nullptr)
        ApplyMoveTypeTransition(*known, state);
    // emplace doesn't replace, so later operations are compared with the first state of their
    // workpiece.
    m_known.emplace(state.workpiece, state);
}

vxRovanStockModeComposer::Modes vxRovanStockModeComposer::GetModes() const
{
    Modes modes = m_modes;
    // A waiting operation can't speak for a stock that another one works on, even if that one gave
    // no mode for it; the stock is then missing from the result.
    for (const auto& [stock, mode] : m_waitingModes)
        if (!m_worked.contains(stock))
            modes.emplace(stock, mode);
    return modes;
}

/// Hosts leave the name out where it is clear which stock they mean.
vxRovanStockModeComposer::Modes vxRovanStockModeComposer::NameStocks(const Operation& operation) const
{
    Modes modes = operation.GetStockTurningSpindleMode();
    modes.erase(misc::vxstring());
    // A mode given under the name of the stock stays, since emplace doesn't replace it; a nameless
    // spindle just fills a gap.
    for (const Operation::Defines::SpindleInformation& spindle : operation.GetSpindleInformation())
        if (spindle.GetId().empty() && spindle.GetType() == Operation::Defines::TurningSpindleType::Stock)
            for (const misc::vxstring& stock : FindStocks(operation))
                modes.emplace(stock, spindle.GetMode());
    return modes;
}

/// On which the operation works. Without tool jobs, it is the only one that there is.
std::vector<misc::vxstring> vxRovanStockModeComposer::FindStocks(const Operation& operation) const
{
    std::vector<misc::vxstring> stocks;
    for (const Operation::Defines::ToolJob& job : operation.GetToolJobs())
        stocks.push_back(GetStockName(FindWorkpiece(job.objectName, operation.GetMountings())));
    if (!stocks.empty())
        return stocks;
    for (const Operation::Defines::Mounting& mounting : operation.GetMountings())
        if (const misc::vxstring stock = m_definition.GetStockName(mounting.object); !stock.empty())
            stocks.push_back(stock);
    if (stocks.empty())
        stocks = rovan::vxRovanMachDefHelper::CollectNamesOfKind(m_definition.GetNameMap(),
                                                                 rovan::mkdObjectType::StockGeometry);
    // With two candidates it is unclear which one is meant, so neither is taken.
    return stocks.size() == 1 ? stocks : std::vector<misc::vxstring>();
}

/// The object of a tool job, or the mounted workpiece where that is a place of the machine.
misc::vxstring vxRovanStockModeComposer::FindWorkpiece(const misc::vxstring& name,
                                                       const Operation::Mountings& mountings) const
{
    const misc::vxstring mounted =
        m_definition.FindOwnerName(name).empty() ? FindMountedWorkpiece(m_definition, mountings) : misc::vxstring();
    return mounted.empty() ? name : mounted;
}

StockState vxRovanStockModeComposer::MakeStockState(const StreamPart& part, const Modes& modes) const
{
    const Operation& operation = *part.operation;
    StockState state;
    // front() needs an operation with at least one move.
    state.firstMove = operation.GetEnrichedPostedTP()->front().GetMoveType();
    if (operation.GetToolJobs().empty())
        return state;
    state.workpiece = FindWorkpiece(operation.GetToolJobs().front().objectName, operation.GetMountings());
    if (const auto mode = modes.find(GetStockName(state.workpiece)); mode != modes.end())
        state.mode = mode->second;
    return state;
}

/// The state to which another one of that workpiece is compared, or else one of any workpiece.
const StockState* vxRovanStockModeComposer::FindKnownState(const misc::vxstring& workpiece) const
{
    if (m_known.empty())
        return nullptr;
    if (const auto same = m_known.find(workpiece); same != m_known.end() && same->second.mode != Mode::Undefined)
        return &same->second;
    // The map is sorted by name, so this skips the entry without a workpiece. With entries for "",
    // A and B, a search for C finds A; the nameless entry is the last resort.
    const auto named = m_known.upper_bound(misc::vxstring());
    return named != m_known.end() ? &named->second : &m_known.begin()->second;
}

/// Empty when there is none.
misc::vxstring vxRovanStockModeComposer::GetStockName(const misc::vxstring& workpiece) const
{
    return m_definition.ContainsObject(workpiece) ? rovan::vxRovanMachDefHelper::FindStockName(m_definition, workpiece)
                                                  : misc::vxstring();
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

/// No stock stands still because an operation says so that has nothing to do with it.
/// @param ownStock on which the operation works
/// @param isUndefinedMove whether the operation begins with a move of which the host doesn't say what it is for
void vxRovanStockModeComposer::MergeOperationModes(const Modes& modes, const misc::vxstring& ownStock,
                                                   bool isUndefinedMove)
{
    // Taken before the loop, which may change the size. True for an undefined move when exactly
    // one mode is known, and for another move when there are none or several.
    const bool isReplaced = (m_modes.size() == 1) == isUndefinedMove;
    for (const auto& [stock, mode] : modes)
    {
        const auto [known, isNew] = m_modes.emplace(stock, mode);
        const bool isOwn = stock == ownStock && m_worked.insert(stock).second;
        const bool isForeign = !isOwn && m_worked.contains(stock);
        // The first operation that works on a stock sets its mode, and later ones don't change it
        // here. Where nobody works on the stock yet, a turning mode replaces one that doesn't
        // turn, and with isReplaced also one that does.
        if (isOwn || (!isNew && !isForeign && StockState::IsTurning(mode) &&
                      (isReplaced || !StockState::IsTurning(known->second))))
            known->second = mode;
    }
    // Not before the loop, where isOwn relies on the stock being new to the set. It counts as
    // worked on even if the modes don't name it.
    m_worked.insert(ownStock);
}

void vxRovanStockModeComposer::ApplyUndefinedMoveTransition(const StockState& first, const StockState& second)
{
    if (first.workpiece != second.workpiece || (!first.IsTurning() && !second.IsTurning()))
        return;
    // The earlier state has priority if it turns: when the first stands still and the second
    // turns, the stock turns as in the second.
    if (const auto mode = m_modes.find(GetStockName(first.workpiece)); mode != m_modes.end())
        mode->second = first.IsTurning() ? first.mode : second.mode;
}

void vxRovanStockModeComposer::ApplyMoveTypeTransition(const StockState& first, const StockState& second)
{
    // One of the two may lack a workpiece and is then compared as if it had that of the other.
    const misc::vxstring& workpiece = first.workpiece.empty() ? second.workpiece : first.workpiece;
    if (workpiece.empty() || (!second.workpiece.empty() && second.workpiece != workpiece))
        return;
    const misc::vxstring stock = GetStockName(workpiece);
    if (stock.empty())
        return;

    const Mode previous = GetPreviousMode(stock);
    if (const auto mode = m_modes.find(stock); mode != m_modes.end())
        mode->second = CombineStockModes(first, second, previous);
    // Runs after the combination, whose result it tests. It may add a stock that m_modes lacks,
    // but replaces an existing mode only if that is NotTurning.
    if (const Mode decided = ContinueStockMode(first, second, previous); decided != Mode::Undefined)
        if (Mode& mode = m_modes.emplace(stock, decided).first->second; mode == Mode::NotTurning)
            mode = decided;
}
