#pragma once

#include <rovan/shell/material/Equipment.h>

namespace shell
{

/// Finds out where jaws close on a part, and keeps in mind who holds what.
class Clamping
{
public:
    using Names = std::vector<misc::vxstring>;

    Clamping(Core& core, Motion& motion) : m_core(core), m_motion(motion) {}

    // For the move after the current one: see rovan::VerifiedSimulation.

    void ComputeClampingPositions(bool clamps);
    void EvaluateNextMoveClamping();
    void ClearClampRecords();
    void PropagateClampRecords();

    /// The axes that could move jaws in this move.
    [[nodiscard]] Names CollectJawAxes(const Core::Operation& operation, const Core::Move& move) const;

    void AddClampHolder(const misc::vxstring& component, const misc::vxstring& holder);
    /// What nobody holds then is released.
    void ReleaseClampHolder(const misc::vxstring& holder);
    [[nodiscard]] const std::map<misc::vxstring, Names>& GetHolders() const noexcept { return m_holders; }
    /// Those that wait to be cut off.
    [[nodiscard]] Names& GetReleasedComponents() noexcept { return m_released; }

    /// The programme has gone.
    void Forget();
    /// The simulation starts again; who holds what in later moves stays known. After the jump to the first move.
    void Rewind();

private:
    Core& m_core;
    Motion& m_motion;
    std::map<misc::vxstring, Names> m_holders; ///< by what they hold
    Names m_released;
};

} // namespace shell
