#pragma once

/// A simulation with a picture, or without.
class RenderedSimulation
{
public:
    /// Says whether the picture follows each change, or changes wait.
    /// @param keepsWaiting leaves those that wait for later
    /// @param isForced shows those that wait all the same
    /// @returns how it was before; false without a picture
    virtual bool SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced) = 0;

protected:
    ~RenderedSimulation() = default;
};
