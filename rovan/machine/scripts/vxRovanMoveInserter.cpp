/*
 * Asks a script's GetNewMoves which moves to add beside one of the host's, and turns the answer
 * into move data. The call's arguments are bound once, in the constructor, to dictionaries that
 * live as long as the object. GetNewMoves refills these, makes the call and reads the moves and
 * their direction from the dictionary that comes back. As the dictionaries are shared between
 * calls, two calls on one object must not overlap.
 */
#include <rovan/machine/scripts/vxRovanMoveInserter.h>

#include <rovan/errors/vxRovanException.h>

#include <cstdio>

namespace rovan
{

using namespace vxRovanPythonHost;
using python::GetFunctions;

// The dictionaries are declared before m_getNewMoves in the class, so they exist when the
// arguments are bound. Another order of the members would break that.
vxRovanMoveInserter::vxRovanMoveInserter(const vxPreprocessorRecord& record)
    : MoveScript(record),
      m_getNewMoves(GetAttribute(GetScript(), "GetNewMoves"),
                    {GetProgramme(), m_operation.Get(), m_move.move.Get(), m_next.move.Get()}),
      m_indexKey(InternText("relativeIndex")),
      m_timeKey(InternText("time")),
      m_newMovesKey(InternText("newMovesList"))
{
}

void vxRovanMoveInserter::Tell(const MoveDictionary& dictionary, const Places& places, const Move& move,
                               std::size_t index) const
{
    SetIntItem(dictionary.move.Get(), m_indexKey.Get(), static_cast<std::int64_t>(index));
    SetFloatItem(dictionary.move.Get(), m_timeKey.Get(), move.GetTime());
    TellAxes(dictionary, places, move);
    // Stored anew for each call, so the script gets the host's dictionary even if it has put
    // something else under this key.
    SetItem(dictionary.move.Get(), dictionary.axisValueKey.Get(), dictionary.axisValues.Get());
}

vxRovanNewMoves vxRovanMoveInserter::GetNewMoves(const ScriptedOperation& operation, const Places& places,
                                                 const Move& move, const Places& nextPlaces, const Move& next,
                                                 std::size_t index)
{
    m_operation.Fill(operation);
    Tell(m_move, places, move, index);
    Tell(m_next, nextPlaces, next, index);
    const Reference answer = Call(m_getNewMoves);

    // The list is only borrowed from the answer, which therefore has to outlive the loop below.
    Object* const list = GetFunctions().Dict_GetItem(answer.Get(), m_newMovesKey.Get()); // null also for no dictionary
    const std::ptrdiff_t count = list != nullptr ? GetFunctions().Sequence_Size(list) : 0;
    // Something that isn't a sequence gives -1 and leaves an error pending.
    if (count < 0)
        RaisePythonError();
    vxRovanNewMoves result;
    if (count == 0)
        return result;
    result.areForward = AreForward(answer.Get());
    for (std::ptrdiff_t number = 0; number < count; ++number)
    {
        const Reference entry = Take(GetFunctions().Sequence_GetItem(list, number));
        Object* const axisValues = GetFunctions().Dict_GetItem(entry.Get(), m_move.axisValueKey.Get());
        if (axisValues == nullptr)
            throw exceptions::vxRovanException(0, u"A script's new move has no \"axisValue\"");
        // The new move starts as a copy of the host's, and the script's axes are then laid over
        // it.
        TakeAxes(axisValues, places, move, result.moves.emplace_back(move));
    }
    return result;
}

/// Numbers may come as texts.
bool vxRovanMoveInserter::AreForward(Object* answer)
{
    const python::Functions& python = GetFunctions();
    Object* const direction = python.Dict_GetItemString(answer, "forwardInsertion");
    if (direction == nullptr)
        return true;
    // Python's True and False are integers too and take this way.
    if (python.Object_IsInstance(direction, python.IntType) == 1 ||
        python.Object_IsInstance(direction, python.LongType) == 1)
    {
        const long number = python.Int_AsLong(direction);
        // -1 marks an error but is also a valid number. Without a pending error RaisePythonError
        // returns, and a real -1 ends as false.
        if (number == -1)
            RaisePythonError();
        return number == 1;
    }
    const char* const text = python.String_AsString(direction);
    if (text == nullptr)
        RaisePythonError();
    // Stays 1 when the text has no number: "0" and "2" give false, "1" gives true, and so does
    // "yes".
    int number = 1;
    static_cast<void>(std::sscanf(text, "%d", &number));
    return number == 1;
}

} // namespace rovan
