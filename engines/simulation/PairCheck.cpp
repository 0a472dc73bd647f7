/*
 * Keeps a collision checker in step with the nodes of a machine and reports which pairs touch or
 * come too close. Check first settles the options, the pairs and the units, then hands over
 * changed shapes and all positions, and only then runs the checker, which calls the Listener for
 * each finding. m_parts mirrors the checker's objects under the same ids, and notes which shape
 * each of them has. That way only shapes that have changed are handed over again.
 */
#include <engines/simulation/PairCheck.h>

#include <engines/collision/vxCollisionCheckHelper.h>
#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <utility>

namespace demsa
{

/// Gathers what a check finds.
class PairCheck::Listener final : public vxRovCollisionCheckerNotificationHandler
{
public:
    explicit Listener(const PairCheck& check) : m_check(check) {}

    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        Take(event, {});
    }
    void OnProximityEvent(const vxRovProximityEvent& event) override
    {
        Take(event,
             {.isCollision = false, .value = event.GetValue(), .threshold = static_cast<float>(event.GetThreshold())});
    }

    vxCollisionReport report;

private:
    void Take(const vxRovObjectInterferenceEvent& event, vxCollisionRecord record)
    {
        // The ids come back from the checker and must be in m_parts; at raises for one that isn't.
        record.firstNode = m_check.m_parts.at(event.GetFirstObjectId()).node->id;
        record.secondNode = m_check.m_parts.at(event.GetSecondObjectId()).node->id;
        record.firstParts = m_check.GetParts(event.GetFirstObjectId(), event.GetFirstObjectCollidingComponentId());
        record.secondParts = m_check.GetParts(event.GetSecondObjectId(), event.GetSecondObjectCollidingComponentId());
        // The checker may report the same pair of parts more than once; equal records are kept
        // once.
        if (std::ranges::find(report, record) == report.end())
            report.push_back(record);
    }

    const PairCheck& m_check;
};

// The listener keeps a reference to this object, so the check must stay at its address as long as
// the checker may call.
PairCheck::PairCheck() : m_checker(0, {}, false, true, 0, true, {}), m_listener(misc::MakeAutoPointer<Listener>(*this))
{
    m_checker.RegisterNotificationHandler(m_listener, true);
}

vxCollisionReport PairCheck::Check(const Pairs& pairs, const Nodes& nodes, const vxSimulationOptions& options)
{
    if (options.GetSafetyDistance() != m_checker.GetSafetyDistance())
    {
        m_checker.SetSafetyDistance(options.GetSafetyDistance()); // for pairs that are added from now on
        // Drops all pairs. As m_pairs is empty then, the comparison below adds the wanted ones
        // again, now with the new distance.
        TakePairs({}, nodes);
    }
    if (options.GetCollisionTolerance() != m_checker.GetCollisionDetectionTolerance())
        m_checker.SetCollisionDetectionTolerance(options.GetCollisionTolerance(), {});
    // A part shares ownership of its node, so a node that has left the machine still exists here;
    // only the lookup shows that it is gone.
    const auto isGone = [&](const auto& part) { return !nodes.contains(part.second.node->id); };
    if (pairs != m_pairs || std::ranges::any_of(m_parts, isGone))
        TakePairs(pairs, nodes);
    // The exchange stores the new units and returns the former ones for the comparison. On the
    // first check there are none, so finding any counts as a change, too.
    if (const auto units = FindUnits(); std::exchange(m_units, units) != units)
    {
        TakePairs({}, nodes); // the checker has all tools in the former ones
        // The parts were emptied just before, so they come back without a shape version, and the
        // loop below hands over each shape anew.
        TakePairs(pairs, nodes);
    }
    for (auto& [id, part] : m_parts)
    {
        TakeShape(id, part);
        m_checker.ObjectChanged(id, part.node->global);
    }
    // A check that raised may have left records behind, and a report that was moved out has no
    // defined content.
    m_listener->report.clear();
    m_checker.CheckCollision(false);
    return std::move(m_listener->report);
}

std::optional<measures::vxMeasurable::Units> PairCheck::FindUnits() const
{
    // The first mesh with triangles decides. Without one the former units stay, so that a machine
    // that is empty for a while causes no rebuild.
    for (const auto& [id, part] : m_parts)
        if (const Mesh& mesh = part.node->mesh; mesh && mesh->GetNumberOfTriangles() != 0)
            return mesh->GetUnits();
    return m_units;
}

void PairCheck::TakePairs(const Pairs& pairs, const Nodes& nodes)
{
    std::map<misc::vxstring, Part> parts;
    const auto take = [&](std::int32_t number)
    {
        const misc::vxstring id = misc::ToString(number);
        const auto before = m_parts.find(id);
        // A part that was there before is copied with its shape version, which spares handing its
        // shape over again. A node in several pairs gets one part.
        parts.try_emplace(id, before != m_parts.end() ? before->second : Part{nodes.at(number), {}, {}});
        return id;
    };
    std::vector<vxRovCollisionChecker::NamePair> known;
    for (const auto& [first, second] : pairs)
        if (nodes.contains(first) && nodes.contains(second))
            known.emplace_back(take(first), take(second));

    // Parts that stay lose only their pairs, the others go altogether. When the pairs (1, 2) and
    // (2, 3) become (2, 3) alone, 1 is removed, 2 and 3 keep their shapes, and one pair is added.
    for (const auto& [id, part] : m_parts)
        if (parts.contains(id))
            m_checker.RemoveCollisionPairsInvolvingGivenObject(id);
        else
            m_checker.RemoveObject(id);
    for (const auto& [first, second] : known)
        m_checker.AddCollisionPair(first, second);
    // Only now, as the loops above still need the former parts.
    m_parts = std::move(parts);
    m_pairs = pairs;
}

void PairCheck::TakeShape(const misc::vxstring& id, Part& part)
{
    const Node& node = *part.node;
    // Asking for the mesh executes the cuts that still wait, so the check sees the stock as cut so
    // far.
    const Mesh stock = node.stock != nullptr ? node.stock->GetMesh() : Mesh();
    // Two marks are needed: the version tells of a new tool or mesh, the pointer of a stock that
    // has been cut since.
    if (part.shapeVersion == node.shapeVersion && part.stock == stock)
        return;
    // An empty version equals none, so the next check tries again.
    part.shapeVersion.reset(); // should the checker raise
    // A tool without meshes of its own goes to the checker as it is, with the tolerance for
    // meshing it.
    if (node.tool && node.tool->partMeshes.empty())
        m_checker.AddObject(id, node.tool->tool, node.tool->meshTolerance);
    else if (node.tool)
        m_checker.AddObject(id, node.tool->partMeshes);
    else
        m_checker.AddObject(id, stock ? stock : node.mesh);
    part.shapeVersion = node.shapeVersion;
    part.stock = stock;
}

/// The checker puts the part of a tool behind its name and a blank.
std::uint32_t PairCheck::GetParts(const misc::vxstring& id, const misc::vxstring& component) const
{
    // For the id "12" the blank is at 2 and the name of the part starts at 3, which is size + 1. A
    // component no longer than the id names no part, and gives 0 like a tool that isn't to tell.
    if (component.size() <= id.size() || !m_parts.at(id).node->tellsOfComponents)
        return 0;
    return static_cast<std::uint32_t>(vxCollisionCheckHelper::GetToolPartSelector(component.Mid(id.size() + 1)));
}

} // namespace demsa
