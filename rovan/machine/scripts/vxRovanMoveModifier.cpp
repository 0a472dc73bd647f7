/*
 * Lets a script change the axes of moves, and tells it when the machine is loaded and closed. The
 * constructor binds the script's functions to dictionaries that are kept. Each call fills these
 * with the host's values and runs the function; ProcessMove and OnMachineLoaded then read back
 * what the script has left there. Calls on one object share the dictionaries and must not overlap.
 */
#include <rovan/machine/scripts/vxRovanMoveModifier.h>

namespace rovan
{

using namespace vxRovanPythonHost;
using python::GetFunctions;

namespace
{

/// A method that takes itself and three more doesn't want to know of the next move.
bool TakesNext(const Reference& method)
{
    constexpr long WithoutNext = 4;
    // Python counts the object itself, so ProcessMove(self, programme, operation, move) has 4. A
    // callable without func_code leaves both references empty, and then counts as one that wants
    // the next move.
    const Reference code = FindAttribute(method.Get(), "func_code");
    const Reference count = FindAttribute(code.Get(), "co_argcount");
    return !count || GetFunctions().Int_AsLong(count.Get()) != WithoutNext;
}

} // namespace

// The two optional functions are looked up with FindAttribute and may stay empty. ProcessMove goes
// through GetAttribute, so a script without it can't be constructed.
vxRovanMoveModifier::vxRovanMoveModifier(const vxPreprocessorRecord& record)
    : MoveScript(record),
      m_machine(Take(GetFunctions().Dict_New())),
      m_onMachineLoaded(FindAttribute(GetScript(), "OnMachineLoaded"), {m_machine.Get()}),
      m_onClose(FindAttribute(GetScript(), "OnClose"), {m_machine.Get()}),
      m_blockKey(InternText("globalIndex")),
      m_nciKey(InternText("simulationIndex"))
{
    const Reference method = GetAttribute(GetScript(), "ProcessMove");
    m_takesNext = TakesNext(method);
    m_processMove =
        m_takesNext
            ? Function(method,
                       {GetProgramme(), m_operation.Get(), m_move.move.Get(), m_nextOperation.Get(), m_next.move.Get()})
            : Function(method, {GetProgramme(), m_operation.Get(), m_move.move.Get()});
    // With this the key is there from the start, and a script that reads it before the host has
    // told a count gets 0.
    SetGlobalMoveCount(0);
}

void vxRovanMoveModifier::SetGlobalMoveCount(std::size_t count)
{
    SetIntItem(GetProgramme(), InternText("globalMoveCount").Get(), static_cast<std::int64_t>(count));
}

void vxRovanMoveModifier::Tell(const MoveDictionary& dictionary, const Told& told) const
{
    SetIntItem(dictionary.move.Get(), m_blockKey.Get(), told.move.GetBlockNr());
    SetIntItem(dictionary.move.Get(), m_nciKey.Get(), told.move.GetNciNr());
    TellAxes(dictionary, told.places, told.move);
}

void vxRovanMoveModifier::ProcessMove(const Told& move, const Told& next)
{
    m_operation.Fill(move.operation);
    Tell(m_move, move);
    // A script that doesn't take the next move can't change it: its dictionaries are neither
    // filled nor read back.
    if (m_takesNext)
    {
        m_nextOperation.Fill(next.operation);
        Tell(m_next, next);
    }
    Call(m_processMove);
    TakeAxes(m_move.axisValues.Get(), move.places, move.move, move.move);
    if (m_takesNext) // for the programme's last move this is the same one, and counts
        TakeAxes(m_next.axisValues.Get(), next.places, next.move, next.move);
}

/// @returns the names by which the script knows the axes
std::vector<python::Reference> vxRovanMoveModifier::TellMachine(const Function& function, const AxisValues& values)
{
    std::vector<Reference> names;
    // Removes what the script may have added in an earlier call, as the dictionary is the same for
    // both functions.
    GetFunctions().Dict_Clear(m_machine.Get());
    for (const auto& [name, value] : values)
    {
        // The names keep the order of the values, so OnMachineLoaded can match them by index.
        names.push_back(InternText(name.ToAscii()));
        SetFloatItem(m_machine.Get(), names.back().Get(), static_cast<float>(value));
    }
    Call(function);
    return names;
}

void vxRovanMoveModifier::OnMachineLoaded(AxisValues& values)
{
    if (!m_onMachineLoaded.function)
        return;
    const std::vector<Reference> names = TellMachine(m_onMachineLoaded, values);
    // The script sees single precision, so the comparison is made in it as well. An axis at 0.1
    // that the script leaves alone compares equal and keeps its double, instead of becoming
    // 0.10000000149. An axis that the script has deleted makes GetFloatItem throw.
    for (std::size_t axis = 0; axis < values.size(); ++axis)
        if (const float value = GetFloatItem(m_machine.Get(), names[axis].Get());
            value != static_cast<float>(values[axis].second))
            values[axis].second = static_cast<double>(value);
}

void vxRovanMoveModifier::OnClose(const AxisValues& values)
{
    // What the script changes in the dictionary here is not read back.
    if (m_onClose.function)
        static_cast<void>(TellMachine(m_onClose, values));
}

} // namespace rovan
