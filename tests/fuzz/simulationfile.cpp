/*
 * Reads arbitrary bytes as a simulation and writes what was accepted to memory. The written bytes
 * are neither compared nor read back, so only a crash or an unexpected exception makes the run
 * fail.
 */
#include <rovan/simulationfile/vxRovanDeserializer.h>
#include <rovan/simulationfile/vxRovanSerializer.h>

#include <rovan/operations/input/vxRovanSimulation.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <cstdlib>
#include <sstream>

namespace
{

vxRovanSimulation Read(const std::string& file)
{
    // Declared before the stream that is given its address, and so destroyed after it.
    std::istringstream bytes(file);
    misc::vxStdInputStream stream(&bytes);
    vxRovanSimulation simulation;
    vxRovanDeserializer(stream) >> simulation;
    return simulation;
}

std::string Write(const vxRovanSimulation& simulation)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    // The serializer is gone at the end of this statement, before the bytes are copied out.
    vxRovanSerializer(stream) << simulation;
    return bytes.str();
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    try
    {
        Write(Read(std::string(reinterpret_cast<const char*>(data), size)));
    }
    catch (const misc::vxException&)
    {
        return 0;
    }
    return 0;
}
