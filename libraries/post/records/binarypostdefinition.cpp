#include <post/records/binarypostdefinition.h>

#include <post/records/settingrecords.h>
#include <post/vxQuadrelException.h>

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
    misc::BinaryFormat format{.wideStrings = tellsOfStrings && takeFlag(), .longSizes = version >= 51 && takeFlag()};
    format.wideStrings |= version >= 429 && version <= 436;
    return format;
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
    cadcam::RecordReader reader(stream, version, TakeFormat(header, version));

    BinaryPostDefinition definition;
    reader(definition.machine, definition.axisNames);
    reader.Since(144, definition.detectionMode);
    reader(definition.dynamics);
    const std::size_t axisCount = 3 + definition.machine->GetRotaryAxes().size();
    definition.axisNames.resize(std::min(axisCount, definition.axisNames.size()));
    definition.lostData = reader.GetLostData();
    return definition;
}

} // namespace post
