#pragma once

#include <platform/module.h>

#include <atomic>
#include <cstddef>

/// Python 2.7, as far as the scripts of machines need it. It is loaded when the first machine wants it, so nothing has
/// to be there to build or to use the component without scripts.
namespace rovan::python
{

// What they hold is Python's own affair.
struct Object;
struct Thread;
struct Frame;

/// A function or variable of the interpreter.
struct Symbol
{
    template <class Type>
    operator Type*() const noexcept
    {
        return reinterpret_cast<Type*>(address);
    }

    void* address;
};

/// The interpreter's C functions, by the names that they have there without the leading "Py".
struct Functions
{
    using Trace = int(Object* argument, Frame* frame, int event, Object* value);

    /// @throws exceptions::vxRovanException when something is missing
    explicit Functions(const platform::SystemLibrary& library);

    int (*IsInitialized)();
    void (*InitializeEx)(int takesSignals);
    void (*Finalize)();
    int* NoSiteFlag;
    int* OptimizeFlag;
    int* TabcheckFlag;
    int* DivisionWarningFlag;
    int* IgnoreEnvironmentFlag;

    void (*Eval_InitThreads)();
    Thread* (*Eval_SaveThread)();
    void (*Eval_RestoreThread)(Thread*);
    void (*Eval_SetTrace)(Trace*, Object*);
    int (*GILState_Ensure)();
    void (*GILState_Release)(int);
    Thread* (*ThreadState_Get)();
    Thread* (*ThreadState_Swap)(Thread*);

    void (*IncRef)(Object*);
    void (*DecRef)(Object*);

    Object* (*CompileStringFlags)(const char* source, const char* file, int start, void* flags);
    Object* (*Import_ExecCodeModuleEx)(const char* name, Object* code, const char* file);
    Object* (*Module_GetDict)(Object*);

    Object* (*Dict_New)();
    Object* (*Dict_GetItem)(Object* dictionary, Object* key);
    std::ptrdiff_t (*Dict_Size)(Object*);
    Object* (*Dict_GetItemString)(Object* dictionary, const char* key);
    int (*Dict_SetItem)(Object* dictionary, Object* key, Object* value);
    void (*Dict_Clear)(Object*);
    Object* (*Tuple_New)(std::ptrdiff_t size);
    int (*Tuple_SetItem)(Object* tuple, std::ptrdiff_t index, Object* given);
    std::ptrdiff_t (*Sequence_Size)(Object*);
    Object* (*Sequence_GetItem)(Object*, std::ptrdiff_t index);

    Object* (*Object_GetAttrString)(Object*, const char* name);
    Object* (*Object_Call)(Object* function, Object* arguments, Object* named);
    Object* (*Object_Str)(Object*);
    int (*Object_IsInstance)(Object*, Object* type);

    Object* (*Int_FromLong)(long);
    long (*Int_AsLong)(Object*);
    Object* (*Float_FromDouble)(double);
    double (*Float_AsDouble)(Object*);
    Object* (*String_FromString)(const char*);
    Object* (*String_InternFromString)(const char*);
    char* (*String_AsString)(Object*);

    Object* (*Err_Occurred)();
    void (*Err_Fetch)(Object** type, Object** value, Object** traceback);
    void (*Err_NormalizeException)(Object** type, Object** value, Object** traceback);
    void (*Err_Clear)();
    void (*Err_SetString)(Object* type, const char* text);

    Object* None;
    Object* IntType;
    Object* LongType;
    Object** KeyError;
    Object** KeyboardInterrupt;
};

/// Null while nobody has needed the interpreter, and from the end of the process on.
inline std::atomic<const Functions*> running = nullptr;

/// @throws exceptions::vxRovanException that tells what is missing, and how to get it
const Functions& StartInterpreter();

/// Also starts the interpreter, unless the host runs it already. Throws as StartInterpreter.
[[nodiscard]] inline const Functions& GetFunctions()
{
    const Functions* const functions = running.load(std::memory_order_acquire);
    return functions != nullptr ? *functions : StartInterpreter();
}

[[nodiscard]] inline bool IsRunning() noexcept
{
    return running.load(std::memory_order_relaxed) != nullptr;
}

} // namespace rovan::python
