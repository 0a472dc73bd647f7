#include <rovan/simulationfile/vxRovanDeserializer.h>

#include <rovan/simulationfile/allrecords.h>

namespace
{

/// Files of some versions don't tell how texts and sizes are stored.
misc::BinaryFormat TakeFormat(misc::vxBIBasicTypes& reader, std::uint32_t version)
{
    misc::BinaryFormat format;
    if (version < 344)
        return format;
    const bool tellsOnlySizes = (version >= 431 && version <= 436) || (version >= 440 && version <= 442);
    if (!tellsOnlySizes)
        reader >> format.wideStrings;
    reader >> format.longSizes;
    return format;
}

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

template <class Record>
misc::vxBinInputStream& vxRovanDeserializer::operator>>(Record& record)
{
    (*m_reader)(record);
    return m_reader->GetBasicReader().GetStream();
}

template misc::vxBinInputStream& vxRovanDeserializer::operator>>(vxRovanSimulation&);
