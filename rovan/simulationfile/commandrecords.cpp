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
