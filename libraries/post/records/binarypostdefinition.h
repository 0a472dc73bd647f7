#pragma once

#include <post/machines/vxMachDef.h>
#include <post/vxGenericPostDef.h>

#include <cadcam/streams/LostData.h>

#include <misc/files/vxBinInputStream.h>

#include <vector>

namespace post
{

/// What old software has kept beside the file of a machine, in one with the extension "kvr".
struct ROVAN_API BinaryPostDefinition
{
    misc::vxAutoPointer<vxMachDef> machine = {};
    std::vector<misc::vxstring> axisNames = {}; ///< no more than the machine has
    vxGenericPostDef::DetectionMode detectionMode = vxGenericPostDef::DetectionMode::ManualMode;
    vxMachDynamics dynamics{};
    std::vector<cadcam::LostData> lostData = {};
};

/// @throws vxQuadrelException BinaryMarkerMissing for another kind of file
/// @throws vxcadcamException UnknownFileVersion for an unknown version
/// @throws vxPostException UnknownMachineType for a machine that can't be
[[nodiscard]] ROVAN_API BinaryPostDefinition ReadBinaryPostDefinition(misc::vxBinInputStream& stream);

} // namespace post
