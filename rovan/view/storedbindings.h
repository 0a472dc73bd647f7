#pragma once

#include <misc/input/vxActionKeyBinding.h>

/// The bindings of the picture in the user's settings: a text for each action that hosts list, empty for an unbound
/// one.
/// @param path of a section, such as Software\\CAM\\Keys
/// @returns false when the settings can't be written; they are then as they were
bool StoreBindings(const misc::BindingMap& bindings, const misc::vxstring& path);

/// Changes those that are found in the section or below it. What can't be read stays as it is.
void ReadStoredBindings(misc::BindingMap& bindings, const misc::vxstring& path);
