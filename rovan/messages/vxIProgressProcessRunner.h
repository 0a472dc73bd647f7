#pragma once

#include <rovan/messages/vxIProgressProcess.h>

/// Runs long processes in the host's own way, for instance while it shows a dialog.
class ROVAN_API vxIProgressProcessRunner
{
public:
    /// Runs on the calling thread.
    /// @param handler may be null
    /// @returns what the process does
    virtual std::int32_t Run(vxIProgressProcess* process, vxIProgressDialogHandler* handler) = 0;
    virtual ~vxIProgressProcessRunner() = default;
};
