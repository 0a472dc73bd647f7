/*
 * Carries commands between streams and memory through the binary serializers of the commands. An
 * indexed command is the index of its move followed by an ordinary command, so its reader builds
 * on the general one and then narrows the kind.
 */
#include <rovan/simulationfile/commandrecords.h>

#include <rovan/clif/vxCLIFCommandsBinaryDeserializer.h>
#include <rovan/clif/vxCLIFCommandsBinarySerializer.h>

void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<vxCLIFCommand>& command)
{
    vxCLIFCommandsBinarySerializer(writer.GetStream()).Write(*command);
}

void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<vxCLIFCommand>& command)
{
    misc::vxBinInputStream& stream = reader.GetBasicReader().GetStream();
    command = vxCLIFCommandsBinaryDeserializer(stream, reader.GetVersion(), reader.GetFormat()).Read();
}

void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<IndexedRTCPCommand>& command)
{
    // A fixed width keeps the file the same wherever size_t has another size.
    writer(std::uint64_t{command->first});
    vxCLIFCommandsBinarySerializer(writer.GetStream()).Write(command->second);
}

void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<IndexedRTCPCommand>& command)
{
    const auto move = reader.Take<std::size_t>();
    const auto read = reader.Take<misc::vxAutoPointer<vxCLIFCommand>>();
    // The cast below is only valid for this kind, so the check has to come before it.
    if (read->GetKind() != vxCLIFCommandKind::RTCP)
        throw misc::vxException(0, u"Unsupported vxCLIFCommand found in the binary file");
    command = misc::MakeAutoPointer<IndexedRTCPCommand>(move, static_cast<const vxCLIFRTCPCommand&>(*read));
}
