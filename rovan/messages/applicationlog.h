#pragma once

#include <misc/messages/vxLogger.h>

/// The log that the host reads. There is one while the application runs.
namespace rovan
{

/// Empty for the time without an application.
void SetApplicationLogger(const misc::vxAutoPointer<misc::vxLogger>& logger);
[[nodiscard]] misc::vxAutoPointer<misc::vxLogger> GetApplicationLogger();

/// Adds a line, if there is a log.
void WriteToLog(const misc::vxstring& line);

} // namespace rovan
