/*
 * Loads scripts as Python modules and wraps the interpreter's C functions for the code that talks
 * to them. Two habits run through it: a new object goes through Take into a Reference, and a
 * pending Python error becomes an exception in RaisePythonError. FindAttribute and FindText are
 * for what may be absent, and clear the error instead. RaisePythonError uses both to describe
 * where a script failed.
 */
#include <rovan/machine/scripts/vxRovanPythonHost.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>
#include <misc/files/vxStdInputStream.h>

namespace rovan::vxRovanPythonHost
{
namespace
{

using exceptions::vxRovanException;
using python::GetFunctions;

std::string ReadSource(const misc::vxstring& path)
{
    std::string source;
    // Names the step that is under way, so the one handler below can tell opening from reading.
    const char16_t* failure = u"Failed to read preprocessor source code";
    try
    {
        misc::vxStdInputStream file(path);
        failure = u"Failed to get preprocessor source code size";
        source.resize(file.GetLength());
        std::size_t count = source.size();
        if (count != 0)
            file.Read(source.data(), count);
        // Thrown inside the try block, so a short read is reported like the other failures and no
        // part of a script is run.
        if (count != source.size())
            throw misc::vxException(0, failure);
    }
    catch (const misc::vxException& error)
    {
        throw vxRovanException(0, misc::vxstring(failure), &error);
    }
    if (source.empty())
        throw vxRovanException(0, u"Preprocessor source code file is empty");
    // Turns Windows line ends into "\n". In "a\r\nb" the match is at 1; erasing gives "a\nb", and
    // the search goes on at 2, behind the line end.
    for (std::size_t end = 0; (end = source.find("\r\n", end)) != std::string::npos; ++end)
        source.erase(end, 1);
    return source;
}

// Clears whichever error is pending, also one from before. RaisePythonError therefore calls it
// after it has fetched its own.
misc::vxstring FindText(Object* object, const char* name)
{
    const Reference attribute = FindAttribute(object, name);
    const char* const text = attribute ? GetFunctions().String_AsString(attribute.Get()) : nullptr;
    GetFunctions().Err_Clear();
    return text;
}

/// The line of the script itself, also when it fails in something that it calls.
misc::vxstring DescribePlace(Object* traceback)
{
    misc::vxstring file;
    long line = 0;
    // The entries run from the outermost call to the innermost, and None follows the last one.
    for (Reference entry = Reference::Share(traceback); entry && entry.Get() != GetFunctions().None;
         entry = FindAttribute(entry.Get(), "tb_next"))
    {
        const Reference frame = FindAttribute(entry.Get(), "tb_frame");
        const misc::vxstring place = FindText(FindAttribute(frame.Get(), "f_code").Get(), "co_filename");
        if (!file.empty() && place != file)
            continue;
        file = place;
        line = GetFunctions().Int_AsLong(FindAttribute(entry.Get(), "tb_lineno").Get());
    }
    return u" in line " + misc::ToString(line) + u" of " + misc::vxFileName(file, false).GetFileName();
}

} // namespace

Reference LoadModule(const std::string& name, const misc::vxstring& path)
{
    constexpr int WholeFile = 257; // what it is parsed as
    const std::string source = ReadSource(path);
    // This name becomes the code's co_filename, which DescribePlace reads for its message.
    const std::string file = misc::GetShownPath(path).ToAscii();
    const Reference code = Take(GetFunctions().CompileStringFlags(source.c_str(), file.c_str(), WholeFile, nullptr));
    return Take(GetFunctions().Import_ExecCodeModuleEx(name.c_str(), code.Get(), file.c_str()));
}

void RaisePythonError()
{
    const python::Functions& python = GetFunctions();
    Object* pending[3] = {};
    python.Err_Fetch(&pending[0], &pending[1], &pending[2]);
    // The value may still be a bare text or missing here. This makes an exception object of it and
    // may replace the pointers, so the references take them over afterwards.
    python.Err_NormalizeException(&pending[0], &pending[1], &pending[2]);
    const Reference kind(pending[0]);
    const Reference value(pending[1]);
    const Reference traceback(pending[2]);
    // Callers rely on this return where a result such as -1 may be an error or a real value.
    if (!kind)
        return;
    const Reference text(value ? python.Object_Str(value.Get()) : nullptr);
    const char* const characters = text ? python.String_AsString(text.Get()) : nullptr;
    // Object_Str runs the exception's own code and can fail itself. That second error is dropped
    // here, and the message falls back to the general one.
    python.Err_Clear();

    misc::vxstring place = FindText(kind.Get(), "__name__");
    if (traceback)
        place += DescribePlace(traceback.Get());
    const misc::vxException cause(0, place);
    throw vxRovanException(0,
                           characters != nullptr ? u"Python exception: " + misc::vxstring(characters)
                                                 : u"Exception in Python code",
                           &cause);
}

Reference NewText(const misc::vxstring& text)
{
    return Take(GetFunctions().String_FromString(text.ToAscii().c_str()));
}

// Equal interned texts are one object, so a lookup can mostly end at comparing pointers.
Reference InternText(const std::string& text)
{
    return Take(GetFunctions().String_InternFromString(text.c_str()));
}

misc::vxstring GetText(Object* text)
{
    const char* const characters = GetFunctions().String_AsString(text);
    if (characters == nullptr)
        RaisePythonError();
    return characters;
}

Reference GetAttribute(Object* object, const char* name)
{
    return Take(GetFunctions().Object_GetAttrString(object, name));
}

Reference FindAttribute(Object* object, const char* name)
{
    // A null object is allowed, so that lookups can be chained without a test after each one.
    Reference attribute(object != nullptr ? GetFunctions().Object_GetAttrString(object, name) : nullptr);
    GetFunctions().Err_Clear();
    return attribute;
}

void SetIntItem(Object* dictionary, Object* key, std::int64_t value)
{
    Object* const number = GetFunctions().Int_FromLong(value);
    SetItem(dictionary, key, number);
    // The dictionary has taken its own share by now. Without this line the number would never be
    // freed.
    GetFunctions().DecRef(number);
}

void SetFloatItem(Object* dictionary, Object* key, float value)
{
    Object* const number = GetFunctions().Float_FromDouble(static_cast<double>(value));
    SetItem(dictionary, key, number);
    GetFunctions().DecRef(number);
}

float GetFloatItem(Object* dictionary, Object* key)
{
    Object* const item = GetFunctions().Dict_GetItem(dictionary, key);
    // Dict_GetItem reports no error for a missing key, so one is made here and takes the usual way
    // through RaisePythonError.
    if (item == nullptr)
        GetFunctions().Err_SetString(*GetFunctions().KeyError,
                                     ("There is no value for " + GetText(key).ToAscii()).c_str());
    const double value = item != nullptr ? GetFunctions().Float_AsDouble(item) : -1;
    // An axis may really stand at -1; the value alone proves nothing until an error is pending as
    // well.
    if (value == -1 && GetFunctions().Err_Occurred() != nullptr)
        RaisePythonError();
    return static_cast<float>(value);
}

} // namespace rovan::vxRovanPythonHost
