#pragma once

/// A piece of work that a vxMTCommandPool does on some thread.
class vxMTCommand
{
public:
    static constexpr int NoGroup = -1;

    virtual ~vxMTCommand() = default;

    /// Commands of one group run one after another, in the order in which they were added.
    [[nodiscard]] virtual int GetGroup() const { return NoGroup; }

    /// To raise is to fail, which stops the pool. A command never waits for the thread that waits for the pool.
    virtual void Execute() = 0;
};
