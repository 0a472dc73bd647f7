#pragma once

#include <rovan/report/vxRovanSimulationReport.h>

#include <misc/files/vxFileName.h>

namespace rovan
{

/// Writes a report into an XML file, which vxRovanSimulationReportXMLReader reads.
class vxRovanSimulationReportXMLWriter
{
public:
    /// @param report must live as long as this object
    vxRovanSimulationReportXMLWriter(const misc::vxstring& path, const vxRovanSimulationReport& report)
        : m_report(report), m_fileName(path, false)
    {
    }

    /// Serves those who have much to do before they write.
    /// @throws vxMachineSimulatorException XmlUtilities when the folder of the file isn't there
    static void RequireFolder(const misc::vxstring& path);

    /// Replaces the file whole or leaves the old one.
    /// @throws vxMachineSimulatorException XmlUtilities when the file can't be made
    void Write() const;

private:
    const vxRovanSimulationReport& m_report;
    misc::vxFileName m_fileName;
};

} // namespace rovan
