#pragma once

#include <rovan/settings/IniSetting.h>

#include <array>

/// Settings of the application whose keys depend on each other, or that older files write differently.
namespace inirules
{

[[nodiscard]] IniSetting MakeDisplayUnits();

/// Discrete, dynamic or interpolated; files without "CollisionDetectionMode" have a switch for the second of them.
[[nodiscard]] IniSetting MakeCollisionMode();

/// Target and STL tolerance and the target's offset. Older files have one tolerance of the check and two of the target.
[[nodiscard]] IniSetting MakeTolerances();

/// Files without "bgtype" only say whether there is a gradient.
[[nodiscard]] IniSetting MakeBackgroundType();
[[nodiscard]] IniSetting MakeGradient();

/// A colour with a key for each component, which can have any value.
using ColorKeys = std::array<const char16_t*, 3>;
using ColorGetter = const misc::vxColor& (rovan::SharedSettings::*)() const;
using ColorSetter = void (rovan::SharedSettings::*)(const misc::vxColor&);
[[nodiscard]] IniSetting MakeColor(const ColorKeys& keys, ColorGetter get, ColorSetter set);

/// The colours of x, y and z, which have no entries while they are red, green and blue.
[[nodiscard]] IniSetting MakeCrossColors();

/// The cube is shown where the cross is, unless it has an entry.
[[nodiscard]] IniSetting MakeCrossCube();

/// The library of texts. The usual one, in the program's folder, needs no entry.
[[nodiscard]] IniSetting MakeResources(IniSetting file);

/// Written with its full path.
[[nodiscard]] IniSetting MakeLayoutFile();

/// Without an engine there is no entry.
[[nodiscard]] IniSetting MakeCoreEngine();

} // namespace inirules
