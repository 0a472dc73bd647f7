/*
 * Reads a header and then any of the listed records from a binary stream. The constructor takes
 * the version and the storage format and builds a record reader from them, which the object keeps
 * for all later reads. Each operator call goes on where the last one ended, so records must be
 * asked for in the order in which they were written. The reader carries the version along, and the
 * record functions use it to leave out fields that an older file lacks.
 */
#include <rovan/simulationfile/vxRovanDeserializer.h>

#include <rovan/simulationfile/allrecords.h>

namespace
{

/// Files of some versions don't tell how texts and sizes are stored.
misc::BinaryFormat TakeFormat(misc::vxBIBasicTypes& reader, std::uint32_t version)
{
    misc::BinaryFormat format;
    // Before 344 the header ends with the version, so nothing more may be taken, and the defaults
    // of the format hold.
    if (version < 344)
        return format;
    // Files of 431 to 436 and of 440 to 442 have one flag instead of two. For version 435 only the
    // sizes are read and the texts keep their default, while for 437 both flags are read, texts
    // first.
    const bool tellsOnlySizes = (version >= 431 && version <= 436) || (version >= 440 && version <= 442);
    if (!tellsOnlySizes)
        reader >> format.wideStrings;
    reader >> format.longSizes;
    return format;
}

// The version has to come first, as it decides how many flags follow. This basic reader serves
// only the header; afterwards the stream stands at the first record, where the new record reader
// begins.
misc::vxAutoPointer<cadcam::RecordReader> TakeHeader(misc::vxBinInputStream& stream)
{
    misc::vxBIBasicTypes reader(stream);
    std::uint32_t version = 0;
    reader >> version;
    const misc::BinaryFormat format = TakeFormat(reader, version);
    return misc::MakeAutoPointer<cadcam::RecordReader>(stream, version, format);
}

} // namespace

vxRovanDeserializer::vxRovanDeserializer(misc::vxBinInputStream& stream) : m_reader(TakeHeader(stream)) {}

// Defined here and not in the header, so other source files can use it only for the types
// instantiated below. Another type compiles there but fails when linking.
template <class Record>
misc::vxBinInputStream& vxRovanDeserializer::operator>>(Record& record)
{
    ListRecord(*m_reader, record);
    // Returns the underlying stream and not the deserializer, so a second operator in the same
    // expression would apply to the stream.
    return m_reader->GetBasicReader().GetStream();
}

using Defines = vxRovanOperationDefines;
using Synchronization = vxRovanOperationsSynchronizationData;
using Format = vxRovanCADCAMInputOperation::MovePresentationFormat;
using Transforms = vxRovanCADCAMInputOperation::Transforms;
using OpKeeper = rovan::vxToolpathGraphicOpKeeper<float>;
using ToolPoints = std::map<misc::vxstring, const cadcam::vxTPoint3d<float>>;

// The list of types that can be read. It matches the one in vxRovanSerializer.cpp type for type; a
// new record needs a line in both, so that what can be written can also be read.
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(vxRovanSimulation&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(vxRovanCADCAMInputOperation&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Format::value_type&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(vxRovanToolParams&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Defines::Mounting&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Defines::ToolJob&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Defines::PostConfig&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Defines::SpindleInformation&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Defines::WorkCoordinatePoint&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Transforms::value_type&);
// Taken as a pointer and not as the data itself, since the record begins with a flag that tells
// whether there is any.
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(misc::vxAutoPointer<Synchronization>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Synchronization::StreamPositionMarker&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Synchronization::OperationPositionMarker&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Synchronization::SpindleSyncInfo&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(misc::vxAutoPointer<vxCLIFCommand>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(rovan::vxToolpathGraphicOpKeeper<float>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(NamedMesh&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(misc::vxAutoPointer<IndexedRTCPCommand>&);
// Naming the mapped types through their maps keeps these lines right when the containers in the
// synchronization data change.
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Synchronization::StreamsSyncMarkers::mapped_type&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(Synchronization::Streams::mapped_type&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(std::vector<cadcam::vxTPoint3d<float>>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(std::map<std::size_t, OpKeeper::vxColor>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(std::map<std::size_t, OpKeeper::FeedType>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(std::map<std::size_t, OpKeeper::MoveType>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(std::map<std::size_t, OpKeeper::ExtraObject>&);
template misc::vxBinInputStream&
vxRovanDeserializer::operator>>(std::map<std::size_t, OpKeeper::ObjectInterferenceType>&);
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(std::list<rovan::coloredPolyLine>&);
// The points in this map are const, so an entry can't be changed once it is there and has to be
// inserted complete.
template misc::vxBinInputStream& vxRovanDeserializer::operator>>(ToolPoints&);
