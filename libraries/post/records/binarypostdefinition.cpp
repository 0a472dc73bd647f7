/*
 * Reads what old software kept about a machine from a binary stream. The marker comes first, then
 * the version, then up to two flags for the layout of strings and sizes. Only after these can a
 * RecordReader take the machine, the axis names, the detection mode and the dynamics.
 */
#include <post/records/binarypostdefinition.h>

#include <post/records/settingrecords.h>
#include <post/vxQuadrelException.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/streams/codes.h>
#include <cadcam/streams/streamversion.h>

#include <misc/core/numbertext.h>

#include <algorithm>

namespace post
{
namespace
{

constexpr std::uint32_t BinaryMarkerMissing = 5302;

/// Only some versions tell.
misc::BinaryFormat TakeFormat(misc::vxBIBasicTypes& header, std::uint32_t version)
{
    const auto takeFlag = [&header]
    {
        bool flag = false;
        header >> flag;
        return flag;
    };
    const bool tellsOfStrings = version >= 19 && (version <= 431 || version >= 437);
    // Each flag is taken from the stream only if the version has it, and the one for strings comes
    // first. Version 30 has just that one, 440 has both, and 434 has only the one for sizes, its
    // strings being wide anyway.
    misc::BinaryFormat format{.wideStrings = tellsOfStrings && takeFlag(), .longSizes = version >= 51 && takeFlag()};
    format.wideStrings |= version >= 429 && version <= 436;
    return format;
}

void CheckVersion(std::uint32_t version)
{
    if (version >= cadcam::OldestStreamVersion && version <= cadcam::NewestStreamVersion)
        return;
    vxcadcamException error(cadcam::codes::UnknownFileVersion);
    error.SetMessage(error.GetMessage() +
                     u"\nbinary log file version doesn't match logger supported versions.\nVersion read: " +
                     misc::ToString(version) + u", version known: " + misc::ToString(cadcam::OldestStreamVersion) +
                     u" to " + misc::ToString(cadcam::NewestStreamVersion) + u". Cannot process this file.");
    throw error;
}

} // namespace

BinaryPostDefinition ReadBinaryPostDefinition(misc::vxBinInputStream& stream)
{
    constexpr std::uint32_t Marker = 0x2052564B; // "KVR "
    misc::vxBIBasicTypes header(stream, {});
    std::uint32_t marker = 0;
    std::uint32_t version = 0;
    header >> marker;
    if (marker != Marker)
        throw vxQuadrelException(BinaryMarkerMissing);
    header >> version;
    const misc::BinaryFormat format = TakeFormat(header, version);
    CheckVersion(version);
    cadcam::RecordReader reader(stream, version, format);

    BinaryPostDefinition definition;
    reader(definition.machine, definition.axisNames);
    reader.Since(144, definition.detectionMode);
    reader(definition.dynamics);
    const std::size_t axisCount = 3 + definition.machine->GetRotaryAxes().size();
    // Three linear axes are counted besides the rotary ones. With two rotary axes, seven names are
    // cut to five, while four stay four.
    definition.axisNames.resize(std::min(axisCount, definition.axisNames.size()));
    // Reading the machine may add to this list, so it is copied last.
    definition.lostData = reader.GetLostData();
    return definition;
}

} // namespace post
