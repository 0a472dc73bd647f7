#pragma once

#include <rovan/settings/IniSetting.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <span>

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

// Colours with a key for each component, which can have any value
[[nodiscard]] IniSetting MakeBackgroundColor();
[[nodiscard]] IniSetting MakeTextColor();

/// The colours of x, y and z, which have no entries while they are red, green and blue.
[[nodiscard]] IniSetting MakeCrossColors();

/// The cube is shown where the cross is, unless it has an entry.
[[nodiscard]] IniSetting MakeCrossCube();

/// The library of texts. The usual one, in the program's folder, needs no entry.
[[nodiscard]] IniSetting MakeResources();

/// Written with its full path.
[[nodiscard]] IniSetting MakeLayoutFile();

/// Without an engine there is no entry.
[[nodiscard]] IniSetting MakeCoreEngine();

/// One after the other.
[[nodiscard]] IniSetting Join(std::span<const IniSetting> settings);

// Of the points that interpolated checks look at. Their signs don't count.
[[nodiscard]] double GetMaxDistance(const vxRovanCollisionDetectionParameters& collisions);
void SetMaxDistance(vxRovanCollisionDetectionParameters& collisions, double distance);
[[nodiscard]] double GetMaxAngleChange(const vxRovanCollisionDetectionParameters& collisions);
void SetMaxAngleChange(vxRovanCollisionDetectionParameters& collisions, double angle);

} // namespace inirules
