#pragma once

#include <rovan/control/RenderedSimulation.h>
#include <rovan/messages/LogErrors.h>

/// While it lives, changes of the picture wait. Of several, the outermost shows them in the end, unless an exception
/// passes: then nothing is drawn, and they wait on.
class vxRovanAutomaticRenderingGuard
{
public:
    /// @param keepsWaiting leaves the changes for later
    vxRovanAutomaticRenderingGuard(RenderedSimulation& simulation, bool keepsWaiting)
        : m_simulation(simulation),
          m_keepsWaiting(keepsWaiting),
          m_before(simulation.SetAutomaticRendering(false, keepsWaiting, false))
    {
    }
    vxRovanAutomaticRenderingGuard(const vxRovanAutomaticRenderingGuard&) = delete;
    vxRovanAutomaticRenderingGuard& operator=(const vxRovanAutomaticRenderingGuard&) = delete;
    ~vxRovanAutomaticRenderingGuard()
    {
        const bool isFailing = std::uncaught_exceptions() != m_exceptions;
        rovan::LogErrors([&] { m_simulation.SetAutomaticRendering(m_before, m_keepsWaiting || isFailing, false); });
    }

private:
    RenderedSimulation& m_simulation;
    bool m_keepsWaiting;
    bool m_before;
    int m_exceptions = std::uncaught_exceptions();
};
