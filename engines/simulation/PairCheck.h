#pragma once

#include <engines/collision/vxRovCollisionChecker.h>
#include <engines/simulation/Node.h>
#include <engines/simulation/vxCollisionReport.h>
#include <engines/simulation/vxSimulationOptions.h>

namespace demsa
{

/// Looks which parts of a machine touch. It keeps their shapes, which take their time, until they get others.
class PairCheck
{
public:
    using Pairs = std::set<std::pair<std::int32_t, std::int32_t>>; ///< by the numbers of their nodes
    using Nodes = std::map<std::int32_t, std::shared_ptr<Node>>;

    PairCheck();

    /// Pairs with nodes that there aren't are left out.
    /// @param nodes all that the machine has now
    [[nodiscard]] vxCollisionReport Check(const Pairs& pairs, const Nodes& nodes, const vxSimulationOptions& options);

private:
    class Listener;
    struct Part
    {
        std::shared_ptr<Node> node;
        std::optional<std::uint32_t> shapeVersion; ///< that the checker has
        Mesh stock;                                ///< the same for what tools have left of one
    };

    void TakePairs(const Pairs& pairs, const Nodes& nodes);
    void TakeShape(const misc::vxstring& id, Part& part);
    [[nodiscard]] std::optional<measures::vxMeasurable::Units> FindUnits() const;
    [[nodiscard]] std::uint32_t GetParts(const misc::vxstring& id, const misc::vxstring& component) const;

    vxRovCollisionChecker m_checker;
    misc::vxAutoPointer<Listener> m_listener;
    std::map<misc::vxstring, Part> m_parts;               ///< by their numbers, as the checker knows them
    Pairs m_pairs;                                        ///< that the checker has
    std::optional<measures::vxMeasurable::Units> m_units; ///< of the machine, which a job may change
};

} // namespace demsa
