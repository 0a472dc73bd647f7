#pragma once

#include <rovan/control/RenderedSimulation.h>

/// While it lives, changes of the picture wait. Of several, the outermost shows them in the end.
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
    ~vxRovanAutomaticRenderingGuard() { m_simulation.SetAutomaticRendering(m_before, m_keepsWaiting, false); }

private:
    RenderedSimulation& m_simulation;
    bool m_keepsWaiting;
    bool m_before;
};
