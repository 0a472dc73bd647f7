/*
 * Finds the transform that carries an object's whole setup, and lists the meshes, stocks or solids
 * that go with it. The search climbs from the object towards the root, notes candidates on the way
 * and picks one by a fixed order of preference. Its state belongs to a single climb, so each
 * lookup makes a new search. The root node holds no object, so climbs end where a node has no
 * value. Walks downwards use GetNext, bounded by the node they started from.
 */
#include <rovan/machine/query/carriers.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/query/kinds.h>

#include <algorithm>

namespace rovan::vxRovanMachDefHelper
{
namespace
{

using Node = mkdKinematicTree::Node;
using Object = vxRovanMachDef::Object;

constexpr mkdObjectTypes SetupKinds = mkdObjectType::Fixture | mkdObjectType::InitialStock |
                                      mkdObjectType::ToolpathGeometry | mkdObjectType::StockGeometry |
                                      mkdObjectType::WorkPiece;

mkdObjectTypes GetSetupKindsOn(const Node& node)
{
    // Looks at direct children only, so a kind deeper in the branch isn't seen. Two children of
    // one kind count once.
    mkdObjectTypes kinds;
    for (const auto& child : node.GetChildren())
        if (const mkdObjectType type = child->GetValue()->GetType(); SetupKinds.Contains(type))
            kinds = kinds | type;
    return kinds;
}

bool IsWorkpieceSpindle(const mkdKinematicObject& object)
{
    const auto* const set = dynamic_cast<const mkdRevolvingSet*>(&object);
    return set != nullptr && set->IsWorkpieceSpindle();
}

/// Climbs from an object to the top. A setup has one workpiece, one stock and so on: where a side branch brings a kind
/// that was met before, another setup begins. What a side branch brings for the first time still belongs to the first.
class CarrierSearch
{
public:
    explicit CarrierSearch(bool stopsAtStation) : m_stopsAtStation(stopsAtStation) {}

    /// Null when there is none.
    const Node* Find(const Node& start)
    {
        // Begins at the parent, so the object never counts as its own carrier. Nodes that aren't
        // transforms, such as mount adapters, are passed without being noted.
        for (const Node* node = start.GetParent(); node->GetValue(); node = node->GetParent())
            if (TransformKinds.Contains(node->GetValue()->GetType()) && !Climb(*node))
                break;
        // A station outranks the rest because what lies above it moves other setups as well.
        for (const Node* carrier : {m_station, m_spindle, m_rotary, m_linear, m_top})
            if (carrier != nullptr)
                return carrier;
        return nullptr;
    }

private:
    /// False when there is no need to go higher.
    bool Climb(const Node& node)
    {
        const mkdKinematicObject& object = *node.GetValue();
        const bool isSpindle = IsWorkpieceSpindle(object);
        if (isSpindle)
            m_spindle = &node;
        else if (object.GetType() == mkdObjectType::RotationalAxis && m_rotary == nullptr)
            m_rotary = &node;
        else if (object.GetType() == mkdObjectType::TranslationalAxis && m_linear == nullptr)
            m_linear = &node;
        // Must run after the node is noted, since it may drop that note again, and before
        // m_previous moves on, since it needs the transform below.
        Examine(node);
        m_previous = &node;
        return !isSpindle && !(m_stopsAtStation && m_station != nullptr);
    }

    void Examine(const Node& node)
    {
        if (m_top == nullptr)
        {
            m_top = &node;
            m_kindsToCome = m_kindsToCome - GetSetupKindsOn(node);
            return;
        }
        for (const auto& branch : node.GetChildren())
        {
            const mkdObjectTypes kinds = GetSetupKindsOn(*branch);
            if (branch.get() == m_previous || kinds.IsEmpty())
                continue;
            // Axes noted so far, this node included, no longer count, as the setup reaches beyond
            // the lower ones. An axis met higher up is noted anew.
            m_rotary = m_linear = nullptr;
            // Suppose the first transform held a workpiece, so that this kind is no longer to
            // come. A side branch with a fixture and a workpiece then leaves WorkPiece here and
            // begins another setup, while one with just a further fixture leaves nothing and joins
            // this one.
            if (!(kinds - mkdObjectType::Fixture - m_kindsToCome).IsEmpty())
            {
                // Without m_stopsAtStation the climb goes on, and a higher meeting place
                // overwrites this one.
                m_station = m_previous;
                m_spindle = nullptr;
                return;
            }
            m_kindsToCome = m_kindsToCome - kinds;
            m_top = &node;
        }
    }

    bool m_stopsAtStation;
    mkdObjectTypes m_kindsToCome = SetupKinds;
    const Node* m_previous = nullptr;
    const Node* m_station = nullptr; ///< just below the place where setups meet
    const Node* m_spindle = nullptr;
    const Node* m_rotary = nullptr;
    const Node* m_linear = nullptr;
    const Node* m_top = nullptr;
};

const Node* SearchCarrier(const vxRovanMachDef& definition, const misc::vxstring& name, bool stopsAtStation = false)
{
    if (!definition.ContainsObjectInTree(name, {}))
        return nullptr;
    return CarrierSearch(stopsAtStation).Find(*definition.GetObjectNode(name));
}

Object GetObjectOf(const Node* node)
{
    return node != nullptr ? node->GetValue() : Object();
}

bool HasTriangles(const mkdKinematicObject& object)
{
    // The cast to a reference throws std::bad_cast for other classes, so the kind must be tested
    // first.
    return dynamic_cast<const mkdPolygonalGeometry&>(object).GetMesh()->GetBoundingBox().IsInitialized();
}

} // namespace

Object FindCarrier(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    return GetObjectOf(SearchCarrier(definition, name));
}

Object FindNearestCarrier(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    return GetObjectOf(SearchCarrier(definition, name, true));
}

std::vector<misc::vxstring> GetCarrierMeshNames(const vxRovanMachDef& definition, const misc::vxstring& name,
                                                bool anySolid)
{
    const Node* carrier = SearchCarrier(definition, name);
    // The search starts above the object, so a workpiece spindle has to be put in here to stand
    // for its own load.
    if (definition.ContainsObjectInTree(name, {}) && IsWorkpieceSpindle(*definition.GetObjectNode(name)->GetValue()))
        carrier = &*definition.GetObjectNode(name);
    if (carrier == nullptr)
        return {};
    const mkdObjectTypes kinds = anySolid || carrier->GetValue()->GetType() == mkdObjectType::RevolvingSet
                                     ? SolidKinds - mkdObjectType::StockGeometry
                                     : mkdObjectTypes(mkdObjectType::Fixture);
    std::vector<misc::vxstring> names;
    for (const Node* node = carrier->GetNext(*carrier); node != nullptr; node = node->GetNext(*carrier))
        if (kinds.Contains(node->GetValue()->GetType()) && HasTriangles(*node->GetValue()))
            names.push_back(node->GetValue()->GetName());
    return names;
}

misc::vxstring FindStockName(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    const misc::vxstring treeName = definition.FindOwnerName(name);
    Node* carrier = definition.GetObjectNode(name, treeName)->GetParent();
    if (!carrier->GetValue())
        return definition.GetStockName(treeName);
    const auto hasCarrierBelowAxis = [](const Node& node)
    { return node.GetParent()->GetValue() && !IsAxis(*node.GetParent()->GetValue()); };
    // Stops below the nearest axis or at a top-level object. If an axis carries T1, T1 carries T2
    // and T2 the object, this goes from T2 to T1 and stays there. An axis that is the direct
    // parent is kept itself.
    while (!IsAxis(*carrier->GetValue()) && hasCarrierBelowAxis(*carrier))
        carrier = carrier->GetParent();
    for (const Node* node = carrier->GetNext(*carrier); node != nullptr; node = node->GetNext(*carrier))
        if (node->GetValue()->GetType() == mkdObjectType::StockGeometry)
            return node->GetValue()->GetName();
    return {};
}

std::vector<misc::vxstring> GetSolidNamesByBranch(const vxRovanMachDef& definition, const misc::vxstring& treeName)
{
    std::vector<misc::vxstring> names;
    for (const auto& branch : definition.GetTree(treeName).GetRoot().GetChildren())
    {
        const auto first = static_cast<std::ptrdiff_t>(names.size());
        for (const Node* node = branch.get(); node != nullptr; node = node->GetNext(*branch))
            if (IsSolidKind(*node->GetValue()))
                names.push_back(node->GetValue()->GetName());
        // Sorts this branch's part alone, so the branches stay in tree order. An offset is kept
        // because push_back may invalidate iterators.
        std::ranges::sort(names.begin() + first, names.end());
    }
    return names;
}

} // namespace rovan::vxRovanMachDefHelper
