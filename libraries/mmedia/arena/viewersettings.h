#pragma once

/// Views that the user keeps for later runs: one, and one more for each digit of the keyboard.
namespace mmedia
{

class vxOpenGLInteractiveArena;

/// Stores where the view is seen from, for the digit key that is held.
/// @throws misc::vxParamStorageException
void SaveViewerSettingsToRegistry(const vxOpenGLInteractiveArena& arena);

/// Shows the view that was stored for the digit key that is held; without one it only draws. Left and right, top and
/// bottom are then equally far from the middle.
/// @throws misc::vxParamStorageException when part of it is missing, misc::vxException "Unsupported model view matrix
/// values" when nothing could be seen with it; the view then stays as it is
void LoadViewerSettingsFromRegistry(vxOpenGLInteractiveArena& arena);

} // namespace mmedia
