#pragma once

#include <platform/export.h>

#include <cstdint>

class vxIProgressDialogHandler;

/// A long process that reports to whoever runs it.
class ROVAN_API vxIProgressProcess
{
public:
    /// @param handler null to run silently
    /// @returns 0; what goes wrong is thrown
    virtual std::int32_t Run(vxIProgressDialogHandler* handler) = 0;
    virtual ~vxIProgressProcess() = default;
};
