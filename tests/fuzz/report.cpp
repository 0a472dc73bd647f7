/*
 * Puts arbitrary bytes into a temporary file, reads them as a simulation report, writes that
 * report to the same path and reads it again. The path is made once and serves all inputs.
 */
#include <rovan/report/vxRovanSimulationReportXMLReader.h>
#include <rovan/report/vxRovanSimulationReportXMLWriter.h>

#include <misc/files/filesystem.h>

#include <platform/file.h>

/// What can be read can be written, and read again.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size)
{
    static const misc::vxstring path = misc::CreateUniqueTempFile(u"xml");
    {
        platform::File file(path, platform::File::Access::Write);
        file.Write(data, size);
        // Closed before the reader opens the path, so that the bytes have arrived.
        file.Close();
    }
    const rovan::vxRovanSimulationReportXMLReader reader(path);
    misc::vxAutoPointer<vxRovanSimulationReport> report;
    try
    {
        report = reader.BuildSimulationReport();
    }
    catch (const misc::vxException&)
    {
        return 0;
    }
    rovan::vxRovanSimulationReportXMLWriter(path, *report).Write();
    // Outside the try, so a refusal of what the writer produced ends the run as a failure.
    static_cast<void>(reader.BuildSimulationReport());
    return 0;
}
