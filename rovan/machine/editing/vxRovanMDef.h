#pragma once

#include <rovan/machine/editing/vxRovanMDefEvents.h>
#include <rovan/machine/editing/vxRovanMDefNode.h>
#include <rovan/machine/model/vxRovanMachDef.h>

#include <misc/core/vxColor.h>

#include <functional>
#include <memory>

class EditedSimulation;
class vxRovanMDefNodeHighlighter;

/// The machine of the simulation as a tree that hosts can look at and change.
///
/// A part is told by a record with its name and, for one of a magazine, the magazine's. What is changed here is
/// simulated at once and saved with the machine. A change that fails leaves the machine as it was.
///
/// A loaded job is taken off the machine when it can't go on with it: when axes or magazines change, when parts get
/// other names, and when what it may need is removed. vxRovanFacade::EditMachineDefinition does so from the start.
///
/// Errors are rovan::vxRovanMachDefSemanticException with the name in question, 10 for an unknown part, 48 for a name
/// that is taken and 176 for an unknown magazine, and misc::vxException "Accessing VX_NULL pointer" as long as no
/// machine is loaded.
class ROVAN_API vxRovanMDef
{
public:
    using Names = std::vector<misc::vxstring>;

    /// @param simulation must live as long as this object
    explicit vxRovanMDef(EditedSimulation* simulation);
    /// The copy edits the same machine, and can take back what this one has highlighted.
    vxRovanMDef(const vxRovanMDef& other);
    const vxRovanMDef& operator=(const vxRovanMDef& other);
    virtual ~vxRovanMDef();

    /// Neither does anything yet.
    void AddEventHandler(misc::vxAutoPointer<vxRovanMDefEvents> handler);
    void RemoveEventHandler(misc::vxAutoPointer<vxRovanMDefEvents> handler);

    // The tree

    /// Adds records that the caller frees with vxRovanMDefNode::Free. A default record stands for the top of the tree.
    void GetChildren(const vxRovanMDefNode& node, std::vector<vxRovanMDefNode*>& children);

    /// Fills a record that has a name, and finds out its type unless that is one of those without an object.
    void GetNodeData(vxRovanMDefNode& node);

    /// Applies what differs. The record must have the type that GetNodeData gives. When the part is renamed, which a
    /// taken name prevents, the record's name follows.
    void SetNodeData(const vxRovanMDefNode& node);

    /// Adds what the record says, and fills it as GetNodeData does. What is added to a mount adapter counts as mounted:
    /// it is simulated, but not saved.
    void AddNode(const vxRovanMDefNode& parent, vxRovanMDefNode& node);
    /// Also removes all that the part carries.
    void RemoveNode(const vxRovanMDefNode& node);
    bool IsCanDelete(const vxRovanMDefNode& node);

    // Names of the machine's own parts, in the order of their characters. They are added to those that are there.

    void GetFixtures(Names& names);
    /// All that has a shape.
    void GetGeometries(Names& names);
    void GetHeadAdapters(Names& names);
    void GetInitialStocks(Names& names);
    void GetStocks(Names& names);
    void GetToolpath(Names& names);
    void GetTools(Names& names);
    void GetWireEDMHeads(Names& names);
    void GetWorkpieces(Names& names);
    void GetCollisionDetection(Names& names);
    /// Those with "mh_" in their names.
    void GetMachineHousing(Names& names);

    /// @param isEdited whether it is the machine that is simulated and edited, or else the one without what a job has
    /// done to it
    misc::vxAutoPointer<rovan::vxRovanMachDef> GetCoreMachDef(bool isEdited);

    [[nodiscard]] rovan::vxMapValue::dicts GetObjectType(const misc::vxstring& name) const;
    /// The part of a tool that has this name in collisions.
    [[nodiscard]] rovan::vxMapValue::toolComponents GetToolComponentType(const misc::vxstring& name) const;

    // How parts are shown in the view that the user works with. Records follow; parts of magazines aren't shown.

    void SetVisibility(vxRovanMDefNode& node, bool isVisible);
    void ToggleVisibility(vxRovanMDefNode& node);
    void SetTransparency(vxRovanMDefNode& node, bool isTransparent);
    void ToggleTransparency(vxRovanMDefNode& node);
    /// Shows the part as transparent as it was defined. The record stays.
    void ResetTransparency(vxRovanMDefNode& node);

    /// Whether any part is visible. Both questions leave out those parts that can't be seen at all.
    bool CheckIfMachineHousingIsPartiallyVisible();
    /// Whether no visible part is opaque.
    bool CheckIfMachineHousingIsCompletelyTransparent();

    /// Colours a part, marks an axis, or colours the two groups of a collision check. When the user turns to another
    /// view, nothing stands out any more.
    void Highlight(const vxRovanMDefNode& node, bool showsTriad, misc::vxColor color);
    /// @param isShown whether the picture shows it at once
    void Unhighlight(const vxRovanMDefNode& node, bool isShown);
    void UnhighlightAll(bool isShown);

private:
    [[nodiscard]] rovan::vxRovanMachDef& GetMachine() const;
    void ListenToViews();

    EditedSimulation* m_simulation;
    std::unique_ptr<vxRovanMDefNodeHighlighter> m_highlighter;
    std::shared_ptr<const std::function<void()>> m_onViewChange;
};
