#pragma once

#include <engines/verifier/vxRovanVerifier.h>

/// Where verifiers come from. Any thread may call it.
namespace vxRovanVerifierLibrary
{

/// @param path of a shared library that defines CreateVerifier, FreeVerifier and GetVerifierVersion as engines/verifier
/// declares them. Without a folder it lies beside this component. With no path, or the name in verifierfiles::Library,
/// verifiers are our own.
void SetPath(const misc::vxstring& path);
[[nodiscard]] misc::vxstring GetPath();
/// The folder in which that library lies; empty with no path.
[[nodiscard]] misc::vxstring GetFolder();

/// @throws exceptions::vxRovanException when the library can't be loaded, or was built for another version
[[nodiscard]] misc::vxAutoPointer<vxRovanVerifier> CreateVerifier();

} // namespace vxRovanVerifierLibrary
