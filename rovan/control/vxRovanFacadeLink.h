#pragma once

#include <rovan/messages/vxIProgressProcess.h>

#include <memory>

/// How the simulation runs, pauses and stops itself: as if the host had asked, so that its state is checked and
/// follows.
///
/// The host's way in implements it. What it raises reaches the caller.
class vxRovanFacadeLink
{
public:
    virtual void PauseSimulation() = 0;
    /// @param pausesAtProgramStops whether moves that ask for a stop of the programme get one
    virtual void RunSimulation(bool pausesAtProgramStops) = 0;
    /// @param rewinds goes back to the first move
    virtual void StopSimulation(bool rewinds) = 0;

    /// Runs a long process in the host's own way, if it has one. It has ended when this returns.
    virtual void RunInternalProcess(vxIProgressProcess& process) { process.Run(nullptr); }

    /// Keeps the simulation for whoever works with it while handlers may end it. Null where nobody can.
    [[nodiscard]] virtual std::shared_ptr<const void> Hold() const { return {}; }

protected:
    ~vxRovanFacadeLink() = default;
};
