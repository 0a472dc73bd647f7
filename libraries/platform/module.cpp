#include <platform/module.h>

#include <platform/path.h>
#include <platform/systemerror.h>

#include <dlfcn.h>

namespace platform
{

void* LoadFunction(std::u16string_view path, const char* name)
{
    void* const library = dlopen(ToSystemPath(path).c_str(), RTLD_NOW | RTLD_LOCAL);
    if (library == nullptr)
        ThrowError(ELIBACC, dlerror());
    return dlsym(library, name);
}

} // namespace platform
