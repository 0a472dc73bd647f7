#pragma once

#include <engines/verifier/ColorScheme.h>

#include <map>

namespace verifier
{

/// The colours of each draw mode that has some of its own, as they are before anybody changes them.
[[nodiscard]] std::map<std::uint32_t, VerifierUtil::ColorScheme> MakeColorSchemes();

}
