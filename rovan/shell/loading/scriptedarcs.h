#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/shell/core/Programme.h>

namespace shell
{

/// The arcs of a programme whose moves are about to be changed by scripts, which don't know of arcs.
class ScriptedArcs
{
public:
    /// Both must live as long as this object.
    ScriptedArcs(const rovan::vxRovanMachDef& machine, const Programme& programme);

    /// Takes each arc along that fits where the host has its ends, when both ends have gone the same way. Others were
    /// meant for what the scripts make of the moves.
    void Follow() const;

private:
    using Operation = Programme::Operation;

    struct Arc
    {
        Operation* operation;
        std::size_t move;
        std::vector<float> start; ///< axis values, as the host has them
        std::vector<float> end;
    };

    [[nodiscard]] static bool HasChanged(const Arc& arc);

    const rovan::vxRovanMachDef& m_machine;
    const Programme& m_programme;
    std::vector<Arc> m_arcs;
};

} // namespace shell
