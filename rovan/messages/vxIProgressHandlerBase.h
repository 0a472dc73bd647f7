#pragma once

#include <platform/export.h>

#include <cstdint>

/// How a long process reports to whoever waits for it, and learns that he no longer does.
class ROVAN_API vxIProgressHandlerBase
{
public:
    [[nodiscard]] virtual bool IsAborted() = 0;
    virtual void SetAborted(bool isAborted) = 0;

    /// How many steps there are from the start to the end.
    virtual void SetStepCount(std::uint32_t count) = 0;
    virtual std::uint32_t SetPos(std::uint32_t step) = 0;

    /// Goes on by this many steps. The answer spaces the calls: below 500 they may come less often, from 1500 on they
    /// should come more often.
    virtual std::uint32_t StepIt(std::uint32_t count) = 0;
    virtual void Reset() = 0;
    virtual ~vxIProgressHandlerBase() = default;
};
