#include <rovan/simulationfile/vxRovanSerializer.h>

#include <rovan/simulationfile/allrecords.h>

vxRovanSerializer::vxRovanSerializer(misc::vxBinOutputStream& stream)
    : m_writer(misc::MakeAutoPointer<cadcam::RecordWriter>(stream))
{
    const misc::BinaryFormat format;
    (*m_writer)(cadcam::NewestStreamVersion, format.wideStrings, format.longSizes);
}

template <class Record>
misc::vxBinOutputStream& vxRovanSerializer::operator<<(const Record& record)
{
    (*m_writer)(record);
    return m_writer->GetStream();
}

template misc::vxBinOutputStream& vxRovanSerializer::operator<<(const vxRovanSimulation&);
