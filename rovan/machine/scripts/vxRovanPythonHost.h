#pragma once

#include <rovan/machine/scripts/Reference.h>

#include <misc/core/vxstring.h>

/// The way between the simulation and its scripts. All of it needs a python::Lock.
namespace rovan::vxRovanPythonHost
{

using python::Object;
using python::Reference;

/// Reads the file and carries it out. A module of this name that is there already goes on with its variables.
/// @throws exceptions::vxRovanException for what can't be read, and as RaisePythonError does
[[nodiscard]] Reference LoadModule(const std::string& name, const misc::vxstring& path);

/// Nothing, when there is no error. Else the interpreter forgets it.
/// @throws exceptions::vxRovanException "Python exception: " and its text. The history tells of its kind and its line
void RaisePythonError();

/// For what the interpreter has made, or failed to make.
[[nodiscard]] inline Reference Take(Object* made)
{
    if (made == nullptr)
        RaisePythonError();
    return Reference(made);
}

[[nodiscard]] Reference NewText(const misc::vxstring& text);
/// @param make gives the object for each value
template <class Values, class Make>
[[nodiscard]] Reference NewTuple(const Values& values, const Make& make)
{
    Reference tuple = Take(python::GetFunctions().Tuple_New(static_cast<std::ptrdiff_t>(std::size(values))));
    for (std::ptrdiff_t index = 0; const auto& value : values)
        python::GetFunctions().Tuple_SetItem(tuple.Get(), index++, Reference(make(value)).Release());
    return tuple;
}
/// For the keys of dictionaries, which are found faster.
[[nodiscard]] Reference InternText(const std::string& text);
[[nodiscard]] misc::vxstring GetText(Object* text);
[[nodiscard]] Reference GetAttribute(Object* object, const char* name);
/// Empty when there is none, or no object.
[[nodiscard]] Reference FindAttribute(Object* object, const char* name);

/// Keeps a share of the value.
inline void SetItem(Object* dictionary, Object* key, Object* value)
{
    if (value == nullptr || python::GetFunctions().Dict_SetItem(dictionary, key, value) != 0)
        RaisePythonError();
}
void SetIntItem(Object* dictionary, Object* key, std::int64_t value);
void SetFloatItem(Object* dictionary, Object* key, float value);

/// Has the dictionary hold what the function stores in it, and nothing else. That is faster than to empty it each time.
template <class Store>
void Refill(Object* dictionary, std::size_t count, const Store& store)
{
    store();
    if (python::GetFunctions().Dict_Size(dictionary) == static_cast<std::ptrdiff_t>(count))
        return;
    python::GetFunctions().Dict_Clear(dictionary);
    store();
}

/// In single precision, as the moves of the simulation have it.
[[nodiscard]] float GetFloatItem(Object* dictionary, Object* key);

} // namespace rovan::vxRovanPythonHost
