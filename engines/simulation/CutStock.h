#pragma once

#include <engines/simulation/vxSimulationTool.h>
#include <engines/verifier/vxRovanVerifier.h>

#include <memory>
#include <optional>
#include <set>

namespace demsa
{

/// What tools have left of a stock. Nothing is prepared before the first cut, and cuts wait until somebody wants to
/// know what they leave.
class CutStock
{
public:
    using Mesh = vxRovanVerifier::Mesh;

    /// The line about which the stock turns, in its own coordinates.
    struct Spindle
    {
        std::uint32_t axis = 2; ///< along which of its coordinates: 0 for x, 1 for y, 2 for z
        vxRovanVerifier::Point centre;
    };
    /// Parts of a tool, by the number of its node, that have touched material which they can't cut.
    using Contacts = std::set<std::pair<std::int32_t, std::uint32_t>>;

    explicit CutStock(Mesh uncut) : m_uncut(std::move(uncut)) {}

    /// @param from, to as seen from the stock
    /// @param spindle that turns it meanwhile; null for none
    /// @throws misc::vxException once when the stock can't be cut. It counts as whole from then on.
    void Cut(std::int32_t toolNode, const vxSimulationTool& tool, const vxRigidFrame& from, const vxRigidFrame& to,
             const Spindle* spindle);

    /// Those since the last call. Raises as Cut does, as does GetMesh.
    [[nodiscard]] Contacts TakeContacts();
    [[nodiscard]] const Mesh& GetMesh();
    [[nodiscard]] const Mesh& GetUncutMesh() const noexcept { return m_uncut; }

    /// It is whole again.
    void Reset();

private:
    struct KnownTool
    {
        std::int32_t node;
        vxSimulationTool tool;
    };

    template <class Work>
    void OrGiveUp(const Work& work);
    void SetCurrentTool(std::int32_t node, const vxSimulationTool& tool);
    void Execute();

    Mesh m_uncut;
    Mesh m_mesh; ///< null when it is to be asked for
    std::unique_ptr<vxRovanVerifier> m_verifier;
    std::vector<KnownTool> m_tools; ///< as the verifier has them
    std::size_t m_waitingCount = 0;
    Contacts m_contacts;
    bool m_hasFailed = false;
};

} // namespace demsa
