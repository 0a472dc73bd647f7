#pragma once

#include <string_view>

/// Where the settings name no others, these are the files of the verifier, which cuts the stocks, and of its user
/// interface.
namespace verifierfiles
{

inline constexpr std::u16string_view Library = u"vxVerifier.dll";
inline constexpr std::u16string_view UserInterface = u"vxVerifierGui.dll";
inline constexpr std::u16string_view UserInterfaceResources = u"vxVerifierGui_res.dll";

} // namespace verifierfiles
