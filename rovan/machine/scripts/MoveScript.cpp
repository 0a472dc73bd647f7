/*
 * Loads a Python script and carries axis values between moves and the script's dictionaries. The
 * constructor runs the file, fetches the named instance, checks version and type and reads the
 * axes, so an object exists only for a script that has passed all this. Around a call, TellAxes
 * writes a move's values into a lasting dictionary, Call runs a prepared Function, and TakeAxes
 * reads back what differs. The axis names, their keys and the Places share one order, so an index
 * into one fits the others.
 */
#include <rovan/machine/scripts/MoveScript.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/kinematics/axisvaluefaults.h>

#include <misc/core/ValueScope.h>
#include <misc/files/vxFileName.h>
#include <misc/messages/codes.h>

namespace rovan
{

using namespace vxRovanPythonHost;
using exceptions::vxRovanException;
using python::GetFunctions;

MoveScript::MoveDictionary::MoveDictionary()
    : move(Take(GetFunctions().Dict_New())),
      axisValues(Take(GetFunctions().Dict_New())),
      axisValueKey(InternText("axisValue"))
{
    // The values hang inside the move's dictionary and both are held here, so new values reach the
    // script without building either again.
    SetItem(move.Get(), axisValueKey.Get(), axisValues.Get());
}

MoveScript::MoveScript(const vxPreprocessorRecord& record)
    : m_module(
          LoadModule("preprocessor_" + misc::vxFileName(record.fileName, false).GetName().ToAscii(), record.fileName)),
      m_programme(Take(GetFunctions().Dict_New()))
{
    Object* const script = GetFunctions().Dict_GetItemString(GetFunctions().Module_GetDict(m_module.Get()),
                                                             record.instance.ToAscii().c_str());
    if (script == nullptr)
        throw vxRovanException(codes::NoScriptInstance, u"Could not retrieve Python script instance object");
    // Dict_GetItemString only lends the object, so this takes a share of its own.
    m_script = Reference::Share(script);
    CheckKind();
    ReadAxes();
    SetUnits(measures::vxUnitsFactory::Metric);
}

void MoveScript::CheckKind() const
{
    // Int_AsLong reports a failure, such as a VERSION that is no number, as -1.
    const long version = GetFunctions().Int_AsLong(GetAttribute(GetScript(), "VERSION").Get());
    if (version == -1)
        RaisePythonError();
    if (version != 1)
        throw vxRovanException(0, u"Unsupported preprocessor version");
    if (GetText(GetAttribute(GetScript(), "TYPE").Get()) != u"move")
        throw vxRovanException(0, u"Unsupported preprocessor type");
}

void MoveScript::ReadAxes()
{
    const Reference axes = GetAttribute(GetScript(), "AXIS");
    const std::ptrdiff_t count = GetFunctions().Sequence_Size(axes.Get());
    if (count < 0)
        RaisePythonError();
    for (std::ptrdiff_t index = 0; index < count; ++index)
    {
        m_axes.push_back(GetText(Take(GetFunctions().Sequence_GetItem(axes.Get(), index)).Get()));
        // The keys are made once here, so that no text has to be built for each move.
        m_axisKeys.push_back(InternText(m_axes.back().ToAscii()));
    }
}

// The result follows the script's order, not that of the names: a script with axes B and X gets 2
// and 0 from the names X, Y, B.
MoveScript::Places MoveScript::FindAxes(const opCollection::AxisNames& names) const
{
    Places places;
    for (const misc::vxstring& axis : m_axes)
    {
        const std::optional<std::size_t> place = names.Find(axis);
        if (!place)
            throw vxRovanException(0, u"Axis required by preprocessor not found (" + axis + u")");
        places.push_back(*place);
    }
    return places;
}

void MoveScript::SetUnits(Units units)
{
    // Other units leave the entry as it was, which is metric after construction.
    if (units == measures::vxUnitsFactory::Metric || units == measures::vxUnitsFactory::Inch)
        SetItem(GetProgramme(),
                InternText("units").Get(),
                NewText(units == measures::vxUnitsFactory::Metric ? u"metric" : u"inch").Get());
}

void MoveScript::TellAxes(const MoveDictionary& dictionary, const Places& places, const Move& move) const
{
    Refill(dictionary.axisValues.Get(),
           places.size(),
           [&]
           {
               for (std::size_t axis = 0; axis < places.size(); ++axis)
                   SetFloatItem(dictionary.axisValues.Get(), m_axisKeys[axis].Get(), move.GetAxisValue(places[axis]));
           });
}

// Values are taken one at a time, so when one is refused, those of the axes before it are already
// in the move.
void MoveScript::TakeAxes(Object* axisValues, const Places& places, const Move& told, Move& move) const
{
    for (std::size_t axis = 0; axis < places.size(); ++axis)
    {
        const float value = GetFloatItem(axisValues, m_axisKeys[axis].Get());
        // A float comes back from Python's double unchanged, so equal means untouched, and the
        // move keeps its own value even where that differs from the one told. NaN equals nothing
        // and therefore gets to the check below.
        if (value == told.GetAxisValue(places[axis]))
            continue;
        if (const misc::vxstring fault = FindAxisValueFault(value); !fault.empty())
            throw vxRovanException(0, fault + u" after a script has worked on it: " + m_axes[axis]);
        move.SetAxisValue(places[axis], value);
    }
}

/// A method would join its object to the arguments anew for each call.
MoveScript::Function::Function(const Reference& method, std::initializer_list<Object*> arguments)
{
    if (!method)
        return;
    // A bound method of Python 2 is split: for object s and argument d, this keeps the plain
    // function and the tuple (s, d). Anything else, such as an unbound method, whose im_self is
    // None, is called as it is with the given arguments alone.
    std::vector<Object*> all(arguments);
    function = FindAttribute(method.Get(), "im_func");
    const Reference self = FindAttribute(method.Get(), "im_self");
    if (function && self && self.Get() != GetFunctions().None)
        all.insert(all.begin(), self.Get());
    else
        function = Reference::Share(method.Get());
    this->arguments = NewTuple(all, Reference::Share);
}

/// Who is asked meanwhile whether the script shall be stopped may do anything, also what needs this script.
MoveScript::Reference MoveScript::Call(const Function& function)
{
    // Calls share their dictionaries, so a second one would overwrite what the running one still
    // reads.
    if (m_isAtWork)
        throw vxRovanException(0, u"A script of the machine is still at work.");
    const misc::ValueScope work(m_isAtWork, true);
    // An empty Function must not get here, as Object_Call needs something to call.
    return Take(GetFunctions().Object_Call(function.function.Get(), function.arguments.Get(), nullptr));
}

} // namespace rovan
