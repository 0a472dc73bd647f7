/*
 * Reads a presentation parameters file in two steps: the constructor takes the header and sets up
 * a record reader with its version and format, then the extraction operator fills the parameters
 * through that reader.
 */
#include <rovan/presentation/vxRovanPresentationParamsBinInput.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/presentation/paramsrecord.h>

namespace
{

/// Some versions don't tell how texts and sizes are stored.
misc::vxAutoPointer<cadcam::RecordReader> TakeHeader(misc::vxBinInputStream& stream)
{
    misc::vxBIBasicTypes reader(stream);
    std::uint32_t marker = 0;
    // The marker comes first, so another kind of file is refused before its version is looked at.
    reader >> marker;
    if (marker != PresentationMarker)
        throw exceptions::vxRovanException(0, u"Invalid file, Rovan presentation parameters marker not found.");
    std::uint32_t version = 0;
    reader >> version;
    misc::BinaryFormat format;
    // Versions 431 to 436 have the second flag alone, 430 and 437 have both, and 343 has none; a
    // missing flag keeps the default of BinaryFormat.
    if (version >= 344 && (version < 431 || version > 436))
        reader >> format.wideStrings;
    if (version >= 344)
        reader >> format.longSizes;
    return misc::MakeAutoPointer<cadcam::RecordReader>(stream, version, format);
}

} // namespace

vxRovanPresentationParamsBinInput::vxRovanPresentationParamsBinInput(misc::vxBinInputStream& stream)
    : m_reader(TakeHeader(stream))
{
}

misc::vxBinInputStream& vxRovanPresentationParamsBinInput::operator>>(vxRovanPresentationParams& params)
{
    Read(*m_reader, params);
    return m_reader->GetBasicReader().GetStream();
}
