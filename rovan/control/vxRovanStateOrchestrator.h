#pragma once

#include <rovan/control/vxRovanState.h>

namespace statemachines
{

/// Holds the state of the simulation. Operations of hosts go through a StateChange.
class vxRovanStateOrchestrator
{
public:
    [[nodiscard]] const vxRovanState* GetCurrentState() const noexcept { return m_current; }

    /// The state that the next CommitStateSwap brings. It drops the one that waited before; the present state leaves
    /// none waiting.
    void SwapState(const vxRovanState* next) noexcept { m_pending = next == m_current ? nullptr : next; }
    void CommitStateSwap() noexcept
    {
        if (m_pending != nullptr)
            SetCurrentState(m_pending);
    }
    void RollBackStateSwap() noexcept { m_pending = nullptr; }

    /// The state changes at once. A state that waited is dropped.
    void SetCurrentState(const vxRovanState* state) noexcept
    {
        m_current = state;
        m_pending = nullptr;
    }

private:
    const vxRovanState* m_current = vxRovanState::GetFirst();
    const vxRovanState* m_pending = nullptr;
};

} // namespace statemachines
