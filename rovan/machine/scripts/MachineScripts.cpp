/*
 * Runs a machine's Python scripts over a programme, with one loop for each kind. Inserters see the
 * host's posted moves one by one, and what they make is spliced into the same toolpath, with a
 * record of how each host move has grown. Modifiers work on the moves of an operation list where
 * they stand. Both kinds are told a move together with the next one that has axis values, across
 * the borders of operations, and the last such move is its own next. Objects of the interpreter
 * must come and go within a lock, so a lock is declared before anything that holds them.
 */
#include <rovan/machine/scripts/MachineScripts.h>

#include <rovan/machine/scripts/ScriptWatch.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <misc/files/filesystem.h>

#include <tuple>

namespace rovan
{
namespace
{

/// Errors name the script, also when that hasn't got far enough to have lines.
template <class Script>
std::unique_ptr<Script> MakeScript(const vxPreprocessorRecord& record, std::set<misc::vxstring>& axes)
{
    try
    {
        auto script = std::make_unique<Script>(record);
        // Several scripts may name the same axis, and the set keeps it once. A script that fails
        // to load adds nothing, as it throws before this.
        axes.insert(script->GetAxes().begin(), script->GetAxes().end());
        return script;
    }
    catch (misc::vxException& error)
    {
        error.AddToHistory({{0, u"The machine's script " + misc::GetShownPath(record.fileName)}});
        throw;
    }
}

/// An operation as its scripts know it.
struct KnownOperation
{
    // The places run parallel to the scripts: entry 1 serves script 1. FindAxes throws for a
    // missing axis, so building these for the whole programme first makes it fail before any move
    // has been touched.
    template <class Scripts>
    KnownOperation(const opCollection::vxRovanCoreOperation& operation, std::size_t moveCount, const Scripts& scripts)
        : told(operation, moveCount)
    {
        for (const auto& script : scripts)
            places.push_back(script->FindAxes(operation.axisNames));
    }

    ScriptedOperation told;
    std::vector<MoveScript::Places> places; ///< of the axes of each script
};

/// An arc leads to its end only once.
void RemoveArc(opCollection::vxRovanComplexMoveData& move)
{
    // This is a copy, which is written back only when an arc was in it.
    opCollection::MoveAttributes attributes = move.GetExtendedAttributes();
    if (std::erase_if(attributes, [](const auto& each) { return dynamic_cast<const vxArcAttribute*>(each.Get()); }) > 0)
        move.SetAttributes(attributes);
}

// The arc stays with the first move of the group, since that is the one reached from the move
// before. With new moves behind, the host's move is first and all new ones lose theirs. With new
// moves in front, number 0 keeps its arc, while the others and the host's move lose theirs.
void Insert(cadcam::vxEnrichedPostedTP& moves, cadcam::vxEnrichedPostedTP::iterator move, vxRovanNewMoves& made)
{
    const auto behind = std::next(move);
    for (std::size_t number = 0; number < made.moves.size(); ++number)
    {
        if (made.areForward || number > 0)
            RemoveArc(made.moves[number]);
        // Inserting before the same iterator each time keeps their order: new moves a and b give
        // either host, a, b or a, b, host.
        moves.insert(made.areForward ? behind : move, made.moves[number]);
    }
    if (!made.areForward)
        RemoveArc(*move);
}

/// The next one that has axis values, with its operation.
auto FindMove(const std::vector<MachineScripts::Posted>& programme, std::size_t operation,
              cadcam::vxEnrichedPostedTP::iterator move)
{
    // Toolpaths that are empty or have no axis values are passed over. When nothing is left, the
    // operation returned equals programme.size() and the iterator is an end that must not be
    // dereferenced.
    for (;; move = programme[operation].toolpath->begin())
    {
        for (; move != programme[operation].toolpath->end(); ++move)
            if (move->GetAxisCount() != 0)
                return std::pair(operation, move);
        if (++operation == programme.size())
            return std::pair(operation, move);
    }
}

} // namespace

MachineScripts::MachineScripts(const std::vector<vxPreprocessorRecord>& records)
    : MachineScripts() // so that those that are there go properly when another one fails
{
    // This comes before the lock, so that a machine without scripts needs no interpreter.
    if (records.empty())
        return;
    const ScriptWatch::Lock lock;
    // Whatever isn't an inserter is loaded as a modifier.
    for (const vxPreprocessorRecord& record : records)
        if (record.type == vxPreprocessorRecord::Inserter)
            m_inserters.push_back(MakeScript<vxRovanMoveInserter>(record, m_inserterAxes));
        else
            m_modifiers.push_back(MakeScript<vxRovanMoveModifier>(record, m_modifierAxes));
}

MachineScripts::~MachineScripts()
{
    if ((!HaveInserters() && !HaveModifiers()) || !python::IsRunning())
        return;
    const python::Lock lock;
    // Left to themselves, the members would go after this body, when the lock has already been
    // released.
    m_inserters.clear();
    m_modifiers.clear();
}

void MachineScripts::SetUnits(Units units)
{
    const python::Lock lock;
    for (const auto& inserter : m_inserters)
        inserter->SetUnits(units);
    for (const auto& modifier : m_modifiers)
        modifier->SetUnits(units);
}

std::vector<std::vector<MachineScripts::Group>> MachineScripts::InsertMoves(std::vector<Posted>& programme)
{
    const ScriptWatch::Lock lock;
    std::vector<KnownOperation> known;
    // The size is taken before anything is inserted, so the scripts are told the number of the
    // host's own moves.
    for (const Posted& posted : programme)
        known.emplace_back(posted.operation, posted.toolpath->size(), m_inserters);

    std::vector<std::vector<Group>> groups(programme.size());
    for (std::size_t operation = 0; operation < programme.size(); ++operation)
    {
        cadcam::vxEnrichedPostedTP& moves = *programme[operation].toolpath;
        for (auto move = moves.begin(); move != moves.end();)
        {
            // Taken before the insertion, so that the loop goes on behind the new moves and
            // doesn't offer them to the inserters. This relies on iterators that stay valid when
            // moves are inserted.
            const auto following = std::next(move);
            auto [nextOperation, next] = FindMove(programme, operation, following);
            if (nextOperation == programme.size())
                std::tie(nextOperation, next) = std::pair(operation, move);
            vxRovanNewMoves made;
            for (std::size_t script = 0; script < m_inserters.size() && move->GetAxisCount() != 0; ++script)
            {
                // The number of groups so far is the index of the host's move in its operation,
                // from 0, without counting new moves.
                made = m_inserters[script]->GetNewMoves(known[operation].told,
                                                        known[operation].places[script],
                                                        *move,
                                                        known[nextOperation].places[script],
                                                        *next,
                                                        groups[operation].size());
                if (!made.moves.empty())
                    break;
            }
            // Two new moves behind the host's give size 3 and place 0, two in front give size 3
            // and place 2. Where nothing was made, it is 1 and 0 either way.
            groups[operation].push_back({made.moves.size() + 1, made.areForward ? 0 : made.moves.size()});
            Insert(moves, move, made);
            move = following;
        }
    }
    return groups;
}

void MachineScripts::ChangeMoves(const opCollection::vxRovanOperationListImpl& operations)
{
    using opCollection::MovePlace;
    const ScriptWatch::Lock lock;
    std::vector<KnownOperation> known;
    for (const auto& operation : operations.GetOperations())
        known.emplace_back(*operation, operation->moves.size(), m_modifiers);
    for (const auto& modifier : m_modifiers)
        modifier->SetGlobalMoveCount(operations.GetTotalMoveEntryCount());

    const auto goOn = [&operations](MovePlace& place)
    {
        while (operations.StepMove(place, opCollection::Direction::Forward))
            if (place.move->GetAxisCount() != 0)
                return true;
        return false;
    };
    const auto tell = [&known](const MovePlace& place, std::size_t script)
    {
        // The vector was filled in the order of GetOperations and is read by the operation's
        // index, so the two have to agree.
        const KnownOperation& operation = known[place.operation->index];
        return vxRovanMoveModifier::Told{operation.told, operation.places[script], *place.move};
    };
    opCollection::vxRovanCoreOperation* const first = operations.GetOperationAt(0);
    MovePlace place{first, first->moves.begin()};
    for (bool isThere = place.move->GetAxisCount() != 0 || goOn(place); isThere;)
    {
        // The next move is looked up before the modifiers run, so they hear of it before they have
        // worked on it.
        MovePlace next = place;
        isThere = goOn(next);
        if (!isThere)
            next = place;
        // Both moves are told anew for each script, because every script has its own places. The
        // second modifier finds what the first has left.
        for (std::size_t script = 0; script < m_modifiers.size(); ++script)
            m_modifiers[script]->ProcessMove(tell(place, script), tell(next, script));
        place = next;
    }
}

void MachineScripts::ChangeMove(const opCollection::AxisNames& axes, opCollection::vxRovanCoreMove& move)
{
    if (!HaveModifiers())
        return;
    const ScriptWatch::Lock lock;
    // It stands behind the lock, so that its objects go before the lock does.
    const ScriptedOperation none;
    for (const auto& modifier : m_modifiers)
    {
        // The axes come from the caller and may differ each time, so the places can't be kept. The
        // move also serves as its own next one.
        const MoveScript::Places places = modifier->FindAxes(axes);
        modifier->ProcessMove({none, places, move}, {none, places, move});
    }
}

void MachineScripts::OnMachineLoaded(AxisValues& values)
{
    if (!HaveModifiers())
        return;
    const ScriptWatch::Lock lock;
    for (const auto& modifier : m_modifiers)
        modifier->OnMachineLoaded(values);
}

void MachineScripts::OnClose(const AxisValues& values)
{
    if (!HaveModifiers())
        return;
    const ScriptWatch::Lock lock;
    for (const auto& modifier : m_modifiers)
        modifier->OnClose(values);
}

} // namespace rovan
