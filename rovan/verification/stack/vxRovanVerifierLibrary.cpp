/*
 * Makes verifiers, either with the function linked into this component or with one from a shared
 * library whose path is set at run time. The path lies in one setting behind a mutex;
 * CreateVerifier takes a copy of it and decides by the file name which source is meant. Another
 * library must show the same version as ours before it makes anything. What it makes is held
 * together with that library's own free function, so that memory goes back to where it came from.
 */
#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/verification/verifierfiles.h>

#include <engines/verifier/vxKervaDecorator.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>

#include <platform/lasting.h>
#include <platform/module.h>
#include <platform/process.h>

#include <memory>
#include <mutex>
#include <system_error>

namespace
{

struct Setting
{
    std::mutex mutex;
    misc::vxstring path;
};

Setting& GetSetting()
{
    return platform::GetLasting<Setting>();
}

/// Nothing is looked for where the system would: somebody else may have put a library there.
misc::vxstring GetFullPath(const misc::vxstring& path)
{
    return misc::IsAbsolutePath(path) ? path : platform::GetLibraryFolder() + path;
}

// The library knows the function only by its name, so nothing checks its type here. It comes from
// our own declaration, which the library has to share.
template <class Function>
Function* Find(const misc::vxstring& library, const char* name)
{
    void* const function = platform::LoadFunction(library, name);
    if (function == nullptr)
        throw exceptions::vxRovanException(0, u"Verification: Could not retrieve verifier interface");
    return reinterpret_cast<Function*>(function);
}

/// A verifier that its library gets back in the end.
class LentVerifier final : public vxKervaDecorator
{
public:
    using Owner = std::unique_ptr<vxRovanVerifier, decltype(&FreeVerifier)>;

    // The base only borrows the verifier, while m_owner frees it. Bases are initialised first, so
    // get() is read before the move leaves the parameter null.
    explicit LentVerifier(Owner verifier) : vxKervaDecorator(misc::Borrow(verifier.get())), m_owner(std::move(verifier))
    {
    }

private:
    Owner m_owner;
};

misc::vxAutoPointer<vxRovanVerifier> CreateFrom(const misc::vxstring& library)
{
    try
    {
        auto* const getVersion = Find<decltype(GetVerifierVersion)>(library, "GetVerifierVersion");
        auto* const create = Find<decltype(CreateVerifier)>(library, "CreateVerifier");
        auto* const free = Find<decltype(FreeVerifier)>(library, "FreeVerifier");
        // Compared before create is called, as an object from a library built otherwise might be
        // laid out differently.
        if (getVersion() != GetVerifierVersion())
            throw exceptions::vxRovanException(0, u"Verification: Verifier built with different compiler or settings");
        return misc::MakeAutoPointer<LentVerifier>(LentVerifier::Owner(create(), free));
    }
    catch (const std::system_error& error)
    {
        throw exceptions::vxRovanException(0, misc::vxstring(u"Verification: Could not load dll\n") + error.what());
    }
}

} // namespace

void vxRovanVerifierLibrary::SetPath(const misc::vxstring& path)
{
    const std::scoped_lock lock(GetSetting().mutex);
    GetSetting().path = path;
}

misc::vxstring vxRovanVerifierLibrary::GetPath()
{
    // The returned copy is complete before the lock is released, so callers can read it while
    // another thread sets a new path.
    const std::scoped_lock lock(GetSetting().mutex);
    return GetSetting().path;
}

misc::vxstring vxRovanVerifierLibrary::GetFolder()
{
    const misc::vxstring path = GetPath();
    return path.empty() ? path : misc::vxFileName(GetFullPath(path), false).GetFolder();
}

misc::vxAutoPointer<vxRovanVerifier> vxRovanVerifierLibrary::CreateVerifier()
{
    const misc::vxstring path = GetPath();
    // Only the file name is compared: our library's name with any folder before it still leads to
    // our own function, and nothing is loaded.
    const bool isOurs = path.empty() || misc::vxFileName(path, false).GetFileName() == verifierfiles::Library;
    return isOurs ? misc::vxAutoPointer<vxRovanVerifier>(::CreateVerifier()) : CreateFrom(GetFullPath(path));
}
