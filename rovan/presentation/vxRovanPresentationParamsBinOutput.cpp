/*
 * Writes marker, newest version and both format flags, then the record, in the order in which the
 * input class takes them.
 */
#include <rovan/presentation/vxRovanPresentationParamsBinOutput.h>

#include <rovan/presentation/paramsrecord.h>

misc::vxBinOutputStream& vxRovanPresentationParamsBinOutput::operator<<(const vxRovanPresentationParams& params)
{
    const misc::BinaryFormat format;
    cadcam::RecordWriter writer(*m_stream);
    writer(PresentationMarker, cadcam::NewestStreamVersion, format.wideStrings, format.longSizes);
    Write(writer, params);
    return *m_stream;
}
