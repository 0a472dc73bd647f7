/*
 * Reads arbitrary bytes as a job setup archive, then packs the same bytes into a well-formed
 * archive and reads that too. The second pass gets beyond the archive format, to a manifest parser
 * that random bytes would rarely reach.
 */
#include <engines/jobsetup/JobSetupFileReader.h>
#include <engines/jobsetup/manifest.h>

#include <misc/core/vxException.h>
#include <misc/files/vxStdOutputStream.h>
#include <misc/pack/ZipWriter.h>

#include <exception>
#include <sstream>

namespace
{

void Read(std::string_view archive)
{
    try
    {
        static_cast<void>(vxJobSetup::JobSetupFileReader::Read(archive));
    }
    catch (const misc::vxException&)
    {
        return; // damaged, and so reported
    }
}

std::string Pack(std::string_view manifest)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    pack::ZipWriter writer(stream);
    writer.Add(u"manifest.txt", manifest);
    // A ZIP archive ends with its directory, so the bytes are complete only after this call.
    writer.Finish();
    return bytes.str();
}

} // namespace

/// Takes the bytes for a whole file, and for its manifest.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string_view bytes(reinterpret_cast<const char*>(data), size);
    Read(bytes);
    Read(Pack(bytes));
    return 0;
}
