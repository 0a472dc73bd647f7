/*
 * Loads libraries with dlopen and finds their functions by name. No handle is closed here, so
 * functions once found stay usable.
 */
#include <platform/module.h>

#include <platform/path.h>
#include <platform/systemerror.h>

#include <dlfcn.h>

namespace platform
{

void* LoadFunction(std::u16string_view path, const char* name)
{
    // RTLD_NOW makes a library with unresolved functions fail here, not at some later call.
    void* const library = dlopen(ToSystemPath(path).c_str(), RTLD_NOW | RTLD_LOCAL);
    if (library == nullptr)
        ThrowError(ELIBACC, dlerror());
    return dlsym(library, name);
}

SystemLibrary::SystemLibrary(const std::string& name, Reach reach) noexcept
    : m_handle(dlopen(name.c_str(), RTLD_NOW | (reach == Reach::AllLibraries ? RTLD_GLOBAL : RTLD_LOCAL)))
{
}

// A null name stands for the program itself.
SystemLibrary::SystemLibrary() noexcept : m_handle(dlopen(nullptr, RTLD_NOW)) {}

void* SystemLibrary::FindFunction(const char* name) const noexcept
{
    return m_handle != nullptr ? dlsym(m_handle, name) : nullptr;
}

} // namespace platform
