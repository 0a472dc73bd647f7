/*
 * Binds Python 2.7 at run time and starts it when a caller first needs it. StartInterpreter builds
 * one static Interpreter, which finds a library, resolves the C functions from it, starts Python
 * or joins the one that the host already runs, and at the end publishes the table through running.
 * GetFunctions reads that pointer first and comes here while it is null. A failure on the way
 * throws before the pointer is set, so a later call tries again.
 */
#include <rovan/machine/scripts/pythonfunctions.h>

#include <rovan/errors/vxRovanException.h>

#include <string_view>

namespace rovan::python
{
namespace
{

using exceptions::vxRovanException;

constexpr const char* Library = "libpython2.7.so.1.0";

/// A process has room for one Python. The host's own may be a part of its program.
platform::SystemLibrary FindLibrary()
{
    const platform::SystemLibrary program = platform::SystemLibrary::GetProgram();
    const auto getVersion = reinterpret_cast<const char* (*)()>(program.FindFunction("Py_GetVersion"));
    // A program that exports this function has a Python in it, whether or not it has started it
    // yet. Its symbols are used then, since a second copy would bring a second set of interpreter
    // globals.
    if (getVersion != nullptr)
    {
        const std::string_view version = getVersion();
        // The version text begins with the number and a space, as in "2.7.18 (default". A text
        // like "3.9.2 (default" fails this test, and the message cuts it at the first space to
        // "3.9.2".
        if (!version.starts_with("2.7."))
            throw vxRovanException(0,
                                   u"The machine's scripts need Python 2.7, which can't run beside this program's own "
                                   u"Python " +
                                       misc::vxstring(std::string(version.substr(0, version.find(' ')))) + u".");
        return program;
    }
    // Extension modules look up the interpreter's symbols in the whole process, and a private load
    // would hide these from them.
    platform::SystemLibrary library(Library, platform::SystemLibrary::Reach::AllLibraries); // for Python's own modules
    if (!library)
        throw vxRovanException(0,
                               u"The machine's scripts need Python 2.7, and " + misc::vxstring(Library) +
                                   u" isn't there. On Debian it comes with the package libpython2.7 of Debian 11, "
                                   u"which also fits later ones. No other version of Python can take its place.");
    return library;
}

/// The interpreter. Whoever has started it also ends it.
class Interpreter
{
public:
    Interpreter() : functions(FindLibrary())
    {
        if (functions.IsInitialized() == 0)
            Start();
        else
            functions.Eval_InitThreads(); // nothing, if the host has done it
        // Set last: a thread that reads a pointer other than null must find the table filled and
        // the interpreter ready.
        running = &functions;
    }

    Interpreter(const Interpreter&) = delete;
    Interpreter& operator=(const Interpreter&) = delete;

    ~Interpreter()
    {
        // Cleared first, so IsRunning already says no while the interpreter is being taken down.
        running = nullptr;
        // The host's interpreter stays up, and one that somebody else has already ended isn't
        // ended twice.
        if (!m_isOwn || functions.IsInitialized() == 0)
            return;
        // Finalize needs the interpreter lock, which Start gave up. The state isn't released
        // afterwards, because Finalize destroys it.
        static_cast<void>(functions.GILState_Ensure());
        functions.Finalize();
    }

    const Functions functions;

private:
    /// Signals stay the host's: a user may end its program while a script runs.
    void Start()
    {
        *functions.NoSiteFlag = 1;
        *functions.OptimizeFlag = 1;
        *functions.TabcheckFlag = 2;
        *functions.DivisionWarningFlag = 2;
        *functions.IgnoreEnvironmentFlag = 1;
        // Python reads the flags above while it initializes, so they would come too late after
        // this line. Among other things they keep the site module and Python's environment
        // variables out of the scripts' way.
        functions.InitializeEx(0);
        functions.Eval_InitThreads();
        functions.Eval_SaveThread(); // or scripts on other threads would wait for this one for ever
        m_isOwn = true;
    }

    bool m_isOwn = false;
};

} // namespace

// Resolves each name or throws, so a caller needs no test for null before it uses a member. A
// member added to the struct needs its line here, or it stays uninitialized.
Functions::Functions(const platform::SystemLibrary& library)
{
    const auto find = [&library](const char* name)
    {
        void* const address = library.FindFunction(name);
        if (address == nullptr)
            throw vxRovanException(0, u"Python 2.7 lacks " + misc::vxstring(name) + u".");
        // Symbol turns into whatever pointer type the member on the left has. The compiler
        // therefore can't check a signature against the library, and the header has to match
        // Python's own declaration.
        return Symbol{address};
    };

    IsInitialized = find("Py_IsInitialized");
    InitializeEx = find("Py_InitializeEx");
    Finalize = find("Py_Finalize");
    NoSiteFlag = find("Py_NoSiteFlag");
    OptimizeFlag = find("Py_OptimizeFlag");
    TabcheckFlag = find("Py_TabcheckFlag");
    DivisionWarningFlag = find("Py_DivisionWarningFlag");
    IgnoreEnvironmentFlag = find("Py_IgnoreEnvironmentFlag");

    Eval_InitThreads = find("PyEval_InitThreads");
    Eval_SaveThread = find("PyEval_SaveThread");
    Eval_RestoreThread = find("PyEval_RestoreThread");
    Eval_SetTrace = find("PyEval_SetTrace");
    GILState_Ensure = find("PyGILState_Ensure");
    GILState_Release = find("PyGILState_Release");
    ThreadState_Get = find("PyThreadState_Get");
    ThreadState_Swap = find("PyThreadState_Swap");

    IncRef = find("Py_IncRef");
    DecRef = find("Py_DecRef");

    CompileStringFlags = find("Py_CompileStringFlags");
    Import_ExecCodeModuleEx = find("PyImport_ExecCodeModuleEx");
    Module_GetDict = find("PyModule_GetDict");

    Dict_New = find("PyDict_New");
    Dict_GetItem = find("PyDict_GetItem");
    Dict_GetItemString = find("PyDict_GetItemString");
    Dict_Size = find("PyDict_Size");
    Dict_SetItem = find("PyDict_SetItem");
    Dict_Clear = find("PyDict_Clear");
    Tuple_New = find("PyTuple_New");
    Tuple_SetItem = find("PyTuple_SetItem");
    Sequence_Size = find("PySequence_Size");
    Sequence_GetItem = find("PySequence_GetItem");

    Object_GetAttrString = find("PyObject_GetAttrString");
    Object_Call = find("PyObject_Call");
    Object_Str = find("PyObject_Str");
    Object_IsInstance = find("PyObject_IsInstance");

    Int_FromLong = find("PyInt_FromLong");
    Int_AsLong = find("PyInt_AsLong");
    Float_FromDouble = find("PyFloat_FromDouble");
    Float_AsDouble = find("PyFloat_AsDouble");
    String_FromString = find("PyString_FromString");
    String_InternFromString = find("PyString_InternFromString");
    String_AsString = find("PyString_AsString");

    Err_Occurred = find("PyErr_Occurred");
    Err_Fetch = find("PyErr_Fetch");
    Err_NormalizeException = find("PyErr_NormalizeException");
    Err_Clear = find("PyErr_Clear");
    Err_SetString = find("PyErr_SetString");

    // These three are the objects themselves, so their address is the Object pointer. The two
    // exceptions after them are variables that hold a pointer, and have to be dereferenced before
    // use.
    None = find("_Py_NoneStruct");
    IntType = find("PyInt_Type");
    LongType = find("PyLong_Type");
    KeyError = find("PyExc_KeyError");
    KeyboardInterrupt = find("PyExc_KeyboardInterrupt");
}

const Functions& StartInterpreter()
{
    // Concurrent first calls wait until one of them has built it. It is destroyed at the normal
    // end of the process.
    static const Interpreter interpreter;
    return interpreter.functions;
}

} // namespace rovan::python
