#pragma once

#include <misc/core/vxAutoPointer.h>

class vxRovanShell;
class vxRovanProximityDetectionParameters;
class vxRovanStartUpParams;
namespace rovan
{
class vxDemsaPlugin;
}

/// The simulation engine for one simulation. It is off unless the host wants it.
[[nodiscard]] misc::vxAutoPointer<rovan::vxDemsaPlugin> MakeEngine(const vxRovanStartUpParams& params);

/// The distances within which near misses are told. One that is no number would switch them off without a word, so the
/// usual one takes its place.
[[nodiscard]] vxRovanProximityDetectionParameters GetSafetyDistances(const vxRovanStartUpParams& params);

/// Tells a new simulation what the host wants. Without a picture, that is all but the picture.
void ApplyStartUpParams(vxRovanShell& shell, const vxRovanStartUpParams& params);
