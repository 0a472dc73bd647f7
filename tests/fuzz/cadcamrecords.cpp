#include <cadcam/streams/curverecords.h>
#include <cadcam/streams/meshrecords.h>
#include <cadcam/streams/shaperecords.h>
#include <cadcam/streams/toolpathrecords.h>
#include <cadcam/streams/toolrecords.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <cstdlib>
#include <sstream>

namespace
{

using Tool = misc::vxAutoPointer<cadcam::vxTool>;

template <class T>
std::string ToBytes(const T& record)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    cadcam::RecordWriter writer(stream);
    writer(record);
    return bytes.str();
}

/// Whatever could be read can be saved and read again, unless it has values that are no numbers.
void CheckRoundTrip(const Tool& tool)
{
    if (!tool || !(*tool == *tool->Copy()))
        return;
    std::istringstream bytes(ToBytes(tool));
    misc::vxStdInputStream stream(&bytes);
    try
    {
        if (cadcam::RecordReader(stream).Take<Tool>()->GetKindIndex() == tool->GetKindIndex())
            return;
    }
    catch (const misc::vxException&)
    {
    }
    std::abort();
}

/// A toolpath that could be read can be gone through and saved.
void CheckToolpath(const cadcam::vxToolPath& toolpath)
{
    std::size_t count = 0;
    for (const auto& move : toolpath)
        count += move.IsNull() ? 0 : 1;
    if (count != toolpath.GetMoveCount())
        std::abort();
    ToBytes(toolpath);
}

template <class T>
void Skip(cadcam::RecordReader& reader)
{
    static_cast<void>(reader.Take<T>());
}

/// Reads records until the bytes end. Each is announced by a byte that tells its type.
[[noreturn]] void ReadRecords(cadcam::RecordReader& reader)
{
    while (true)
    {
        switch (reader.Take<unsigned char>() % 6)
        {
        case 0:
            Skip<misc::vxAutoPointer<cadcam::vxTMesh<float>>>(reader);
            break;
        case 1:
            Skip<misc::vxAutoPointer<cadcam::vx2dGeometry<float>>>(reader);
            break;
        case 2:
            Skip<misc::vxAutoPointer<cadcam::vx3dShape<double>>>(reader);
            break;
        case 5:
            CheckToolpath(reader.Take<cadcam::vxToolPath>());
            break;
        default:
            CheckRoundTrip(reader.Take<Tool>());
        }
    }
}

} // namespace

/// The input begins with the version of the file.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    std::istringstream bytes(std::string(reinterpret_cast<const char*>(data), size));
    misc::vxStdInputStream stream(&bytes);
    try
    {
        unsigned version = 0;
        misc::vxBIBasicTypes(stream) >> version;
        cadcam::RecordReader reader(stream, version);
        ReadRecords(reader);
    }
    catch (const misc::vxException&)
    {
        return 0;
    }
}
