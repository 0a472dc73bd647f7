#include <engines/verifier/Verifier.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/pack/Deflater.h>

#include <cmath>
#include <cstdlib>
#include <sstream>

namespace
{

void CheckMesh(const cadcam::vxTMesh<float>& mesh)
{
    for (const auto& triangle : mesh.GetTriangles())
        for (const std::uint32_t point : triangle.points)
            if (point >= mesh.GetPoints().size())
                std::abort();
}

} // namespace

/// Whatever file is taken for a stock can be shown, or says why not. The checksum, which would stop most, is added
/// here.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::uint32_t checksum = pack::GetChecksum(data, size);
    std::string file(reinterpret_cast<const char*>(data), size);
    file.append(reinterpret_cast<const char*>(&checksum), sizeof checksum);
    std::istringstream bytes(file);
    misc::vxStdInputStream stream(&bytes);
    verifier::Verifier verifier;
    try
    {
        verifier.Load(stream);
    }
    catch (const misc::vxException&)
    {
        if (verifier.HasStock())
            std::abort();
        return 0;
    }
    try
    {
        CheckMesh(*verifier.GetStockMesh({}, 0, false));
        static_cast<void>(verifier.GetNumberOfChunks());
    }
    catch (const misc::vxException&)
    {
    }
    return 0;
}
