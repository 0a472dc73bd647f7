#pragma once

#include <rovan/engine/vxDemsaMkdObjectConverter.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/vxMachineKinematicsProcessorPlugin.h>

#include <map>
#include <set>

namespace rovan
{

/// Keeps the tree of the simulation engine as that of the machine is. It hears of objects that come and go. Whatever
/// else becomes of them is told in one go by Synchronize, so nobody need speak of tools, shapes and names.
///
/// An object without a node of its own may carry others: they are carried by the next one that has a node.
class vxDemsaKinematicTreeAdapter final : public vxMachineKinematicsProcessorPlugin
{
public:
    using Object = mkdKinematicObject;
    using Node = demsa::vxMachineItemNode;

    explicit vxDemsaKinematicTreeAdapter(demsa::vxEngine& engine)
        : m_engine(engine), m_converter(engine.GetNodeFactory())
    {
    }

    /// Has the engine know the machine as it stands now.
    void Synchronize();

    /// Invalid for what the engine has no node of.
    [[nodiscard]] Node GetNode(const Object& object) const;
    [[nodiscard]] Node FindNodeByName(const misc::vxstring& name) const { return m_engine.FindNodeByName(name); }
    [[nodiscard]] Node FindNodeById(std::int32_t id) const { return m_engine.FindNodeById(id); }
    /// @throws misc::vxException for a node that isn't of this machine, or has another name than its object
    [[nodiscard]] const Object& FindKinematicObject(const Node& node) const;
    /// The first one from there downwards; invalid when there is none.
    [[nodiscard]] static Node FindWireGuideNode(const Node& node);

    /// See vxDemsaMkdObjectConverter.
    void SetCuttingDisabled(bool isDisabled);
    void SetToolComponentCollisionDetection(bool isOn);
    /// Stocks that come again are whole then, too.
    void ForgetCuts() { m_removedStocks.clear(); }
    /// Shows edges in the engine's own picture.
    void SetEdgesDisplay(bool areShown, float size);

    [[nodiscard]] bool HearsOfEachObject() const override { return false; }
    void OnObjectAdded(Object* object, Object* parent) override;
    void OnObjectRemoved(Object* object) override;
    void OnClear() override;

private:
    /// What the engine is told anew when it has changed.
    struct Shape
    {
        Object::Units units = {}; ///< a mesh stays the same object in others
        mkdPolygonalGeometry::Mesh mesh;
        mkdHeldTool::Tool tool;
        bool isExcluded = false;
        bool usesPartMeshes = false;
        demsa::Point direction; ///< of an axis, as the next
        demsa::Point centre;

        bool operator==(const Shape&) const = default;
    };
    struct Mirrored
    {
        const Object* object;
        const Object* parent; ///< null for what stands on the ground
        Node node;            ///< may be invalid
        Shape shape;
    };

    [[nodiscard]] static Shape GetShape(const Object& object);
    [[nodiscard]] Mirrored* Find(const Object* object);
    void UpdateObject(Mirrored& mirrored);
    void UpdateAll();
    void AttachToParent(const Mirrored& mirrored);
    [[nodiscard]] bool GuidesWire(const Object& object) const;
    void PairWireGuides();

    demsa::vxEngine& m_engine;
    vxDemsaMkdObjectConverter m_converter;
    std::vector<Mirrored> m_objects; ///< each after what carries it
    /// Parts that are mounted elsewhere go and come again, with what has been cut of them.
    std::map<misc::vxstring, Node> m_removedStocks;
};

} // namespace rovan
