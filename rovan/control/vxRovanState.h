#pragma once

#include <rovan/control/StateOperation.h>

namespace statemachines
{

/// How far the simulation has come: from nothing over a machine and operations to a run. It decides what a host may do.
///
/// There is one object for each state, which never goes, so their addresses tell them apart.
class vxRovanState
{
public:
    /// Before the simulation is created, and after its end.
    [[nodiscard]] static const vxRovanState* GetFirst();

    vxRovanState(const vxRovanState&) = delete;
    vxRovanState& operator=(const vxRovanState&) = delete;

    /// Where the operation leads: to this same state, when it changes nothing.
    /// @throws exceptions::vxRovanStateException when it can't be done in this state
    [[nodiscard]] const vxRovanState* Ask(StateOperation operation) const;

    /// In manual mode the host moves the axes itself.
    [[nodiscard]] bool IsInManualMode() const noexcept { return m_stateBelow != nullptr; }
    /// Whether a job is loaded that runs, is paused or can run.
    [[nodiscard]] bool HasJob() const noexcept;

private:
    friend struct States;
    enum class Kind;

    constexpr explicit vxRovanState(Kind kind, const vxRovanState* stateBelow = nullptr) noexcept
        : m_kind(kind), m_stateBelow(stateBelow)
    {
    }

    Kind m_kind;
    const vxRovanState* m_stateBelow; ///< the one that manual mode was entered from, and leads back to
};

} // namespace statemachines
