#pragma once

#include <engines/jobsetup/JobSetup.h>

namespace vxJobSetup
{

/// Writes a job set-up as a zip archive for the machinist: a manifest that tells what to mount where, and the shapes of
/// all that in STL files. JobSetupFileReader reads it.
class ROVAN_API JobSetupFileWriter
{
public:
    /// @param jobSetup not null
    explicit JobSetupFileWriter(misc::vxAutoPointer<JobSetup> jobSetup) : m_jobSetup(std::move(jobSetup)) {}

    /// Replaces the file whole or leaves the old one.
    /// @throws vxmiscException CantWrite
    /// @throws misc::vxException for a thing that is mounted in two places
    void WriteToFile(const misc::vxstring& path) const;

private:
    misc::vxAutoPointer<JobSetup> m_jobSetup;
};

} // namespace vxJobSetup
