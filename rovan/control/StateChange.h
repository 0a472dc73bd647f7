#pragma once

#include <rovan/control/vxRovanStateOrchestrator.h>

namespace statemachines
{

/// One operation of the host:
///
///     StateChange change(states, StateOperation::RunSimulation); // throws when it can't be done now
///     ... do it ...
///     change.Commit();
///
/// Without Commit, as when the work throws, the state stays. The work may call handlers, whose own operations come and
/// go meanwhile. They are judged by the state that holds then: so what tells them of a new state commits it before.
class StateChange
{
public:
    StateChange(vxRovanStateOrchestrator& states, StateOperation operation)
        : m_states(states), m_next(states.GetCurrentState()->Ask(operation))
    {
        if (m_next == states.GetCurrentState())
            m_next = nullptr;
    }
    StateChange(const StateChange&) = delete;
    StateChange& operator=(const StateChange&) = delete;

    /// Changes nothing when the operation doesn't lead to another state, whatever has become of the state meanwhile.
    void Commit() noexcept
    {
        if (m_next != nullptr)
            m_states.SetCurrentState(m_next);
    }

private:
    vxRovanStateOrchestrator& m_states;
    const vxRovanState* m_next; ///< null to stay
};

} // namespace statemachines
