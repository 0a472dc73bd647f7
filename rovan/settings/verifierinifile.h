#pragma once

#include <misc/core/vxstring.h>

/// Tells the user when the verifier's user interface won't be able to save its settings. Only hosts that collect
/// message boxes hear of it: nobody else is to be stopped while the application starts.
/// @param path of a file that need not exist, nor its folder; without one there is nothing to tell
void ReportUnwritableVerifierIniFile(const misc::vxstring& path);
