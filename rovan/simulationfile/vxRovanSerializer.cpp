/*
 * Writes a header and then any of the listed records to a binary stream, as the counterpart of
 * vxRovanDeserializer. The constructor makes a record writer, which the object keeps, and sends
 * the header through it at once, so the header precedes every record. Each operator call then
 * appends one record through the same writer. Nothing in this class marks which record follows, so
 * whoever reads must ask for the same types in the same order.
 */
#include <rovan/simulationfile/vxRovanSerializer.h>

#include <rovan/simulationfile/allrecords.h>

vxRovanSerializer::vxRovanSerializer(misc::vxBinOutputStream& stream)
    : m_writer(misc::MakeAutoPointer<cadcam::RecordWriter>(stream))
{
    // The header consists of the version and two flags, in the order in which TakeHeader and
    // TakeFormat take them. The version has to be a 32-bit number, since the reader takes that
    // many bits, and must lie outside the ranges for which TakeFormat expects fewer flags. The
    // flags come from a default format, so they tell the truth only as long as the writer stores
    // texts and sizes in that way.
    const misc::BinaryFormat format;
    (*m_writer)(cadcam::NewestStreamVersion, format.wideStrings, format.longSizes);
}

// Defined here and not in the header, so other source files can use it only for the types
// instantiated below. The record is const and the field lists are shared with reading, which is
// why those lists accept const and changeable records alike.
template <class Record>
misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Record& record)
{
    ListRecord(*m_writer, record);
    // Gives back the plain stream: a further operator in the same expression would write to it
    // directly, without the record functions.
    return m_writer->GetStream();
}

using Defines = vxRovanOperationDefines;
using Synchronization = vxRovanOperationsSynchronizationData;
using Format = vxRovanCADCAMInputOperation::MovePresentationFormat;
using Transforms = vxRovanCADCAMInputOperation::Transforms;
using OpKeeper = rovan::vxToolpathGraphicOpKeeper<float>;
using ToolPoints = std::map<misc::vxstring, const cadcam::vxTPoint3d<float>>;

// The list of types that can be written on their own. Keep it equal to the one in
// vxRovanDeserializer.cpp, since a type that is only here could be stored but not read back.
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const vxRovanSimulation&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const vxRovanCADCAMInputOperation&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Format::value_type&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const vxRovanToolParams&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Defines::Mounting&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Defines::ToolJob&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Defines::PostConfig&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Defines::SpindleInformation&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Defines::WorkCoordinatePoint&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Transforms::value_type&);
// A null pointer is a valid record here: it is written as a false flag with nothing behind it.
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const misc::vxAutoPointer<Synchronization>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Synchronization::StreamPositionMarker&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Synchronization::OperationPositionMarker&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Synchronization::SpindleSyncInfo&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const misc::vxAutoPointer<vxCLIFCommand>&);
template misc::vxBinOutputStream&
vxRovanSerializer::operator<<(const misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const rovan::vxToolpathGraphicOpKeeper<float>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const NamedMesh&);
// One command with its move, in the same form in which an operation stores its list of them.
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const misc::vxAutoPointer<IndexedRTCPCommand>&);
template misc::vxBinOutputStream&
vxRovanSerializer::operator<<(const Synchronization::StreamsSyncMarkers::mapped_type&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Synchronization::Streams::mapped_type&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const std::vector<cadcam::vxTPoint3d<float>>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const std::map<std::size_t, OpKeeper::vxColor>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const std::map<std::size_t, OpKeeper::FeedType>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const std::map<std::size_t, OpKeeper::MoveType>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const std::map<std::size_t, OpKeeper::ExtraObject>&);
template misc::vxBinOutputStream&
vxRovanSerializer::operator<<(const std::map<std::size_t, OpKeeper::ObjectInterferenceType>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const std::list<rovan::coloredPolyLine>&);
template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const ToolPoints&);
