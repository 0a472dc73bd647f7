#pragma once

#include <rovan/report/vxRovanSimulationReport.h>

#include <misc/files/vxFileName.h>

namespace rovan
{

/// Reads the file of a report.
class ROVAN_API vxRovanSimulationReportXMLReader
{
public:
    using Report = misc::vxAutoPointer<vxRovanSimulationReport>;

    explicit vxRovanSimulationReportXMLReader(const misc::vxstring& path) : m_fileName(path, false) {}

    /// The file doesn't hold all: names of tools and codes of warnings are missing, and times are cut to tenths.
    /// @throws misc::vxException "Xml file not found." or "Corrupted Xml file."
    /// @throws exceptions::vxRovanException for words that no report has
    /// @throws misc::vxmiscException NoNumberInText
    [[nodiscard]] Report BuildSimulationReport() const;

    /// Reads how long a run took from a table of measurements: one column for each kind, one row for each run.
    /// @param row the run's name, without its folder; capitals and blanks don't count
    /// @returns a report with the running time -1 when there is no such file or row
    /// @throws misc::vxmiscException NoNumberInText
    [[nodiscard]] Report BuildTimingReportFromCSV(const misc::vxstring& path, const misc::vxstring& row) const;

private:
    misc::vxFileName m_fileName;
};

} // namespace rovan
