#pragma once

#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/operations/tooljobs/associations.h>

#include <optional>
#include <vector>

namespace tpgraphic
{

/// What a tool does in a move. Where several streams work side by side, each move is made of those of the streams.
class ToolMoves
{
public:
    /// Both live as long as this object.
    ToolMoves(const misc::vxstring& toolName, const rovan::vxRovanMachDef& machine)
        : m_toolName(toolName), m_machine(machine)
    {
    }

    [[nodiscard]] const vxEnrichedPostedMove& Find(const opCollection::vxRovanCoreMove& move)
    {
        const auto locations = move.GetReferenceStreamLocations();
        if (!locations)
            return move;
        m_next.clear();
        for (const opCollection::ReferenceStreamLocation& location : *locations)
            m_next.push_back(&*location.operation);
        if (m_next != m_operations)
        {
            m_stream = vxRovanToolAssociation::ChooseCandidate(m_toolName, m_machine, m_next);
            m_operations.swap(m_next);
        }
        return m_stream ? *(*locations)[*m_stream].move : move;
    }

private:
    using Operations = std::vector<const vxRovanCADCAMInputOperation*>;

    const misc::vxstring& m_toolName;
    const rovan::vxRovanMachDef& m_machine;
    Operations m_operations; ///< of the streams at the last move
    Operations m_next;
    std::optional<std::size_t> m_stream;
};

} // namespace tpgraphic
