/*
 * Gives each action that a mouse button or the wheel can start a getter and a setter, which pass
 * one fixed action name to Get and Set of the base class. No state is held here. Since the name is
 * the whole link to the action, the string in a getter must stay the same as the one in its
 * setter, or a host would read something other than what it wrote. Some methods lack the ending
 * Binding, but they work in the same way.
 */
#pragma once

#include <rovan/view/ActionBindings.h>

/// What mouse buttons and the wheel do in the picture, as hosts read and change it.
class ROVAN_API vxRovanMouseBindings : public rovan::ActionBindings
{
public:
    // Pane stands for the action called Move, as it does for the keys.
    [[nodiscard]] const Binding& GetPaneBinding() const { return Get(u"Action_Mouse_Move"); }
    void SetPaneBinding(const Binding& binding) { Set(u"Action_Mouse_Move", binding); }
    [[nodiscard]] const Binding& GetRotateBinding() const { return Get(u"Action_Mouse_Rotate"); }
    void SetRotateBinding(const Binding& binding) { Set(u"Action_Mouse_Rotate", binding); }
    [[nodiscard]] const Binding& GetLockHorizonRotateBinding() const { return Get(u"Action_Lock_Horizon_Rotate"); }
    void SetLockHorizonRotateBinding(const Binding& binding) { Set(u"Action_Lock_Horizon_Rotate", binding); }
    [[nodiscard]] const Binding& GetContinuousRotateBinding() const { return Get(u"Action_Continuous_Rotate"); }
    void SetContinuousRotateBinding(const Binding& binding) { Set(u"Action_Continuous_Rotate", binding); }
    // One of several rotations, each with an action of its own, so that a host can bind them to
    // different buttons or leave them as they are.
    [[nodiscard]] const Binding& GetRotateSphere() const { return Get(u"Action_Mouse_Rotate_Sphere"); }
    void SetRotateSphere(const Binding& binding) { Set(u"Action_Mouse_Rotate_Sphere", binding); }
    [[nodiscard]] const Binding& GetZoomBinding() const { return Get(u"Action_Mouse_Zoom"); }
    void SetZoomBinding(const Binding& binding) { Set(u"Action_Mouse_Zoom", binding); }
    [[nodiscard]] const Binding& GetPositionZoomBinding() const { return Get(u"Action_Mouse_Position_Zoom"); }
    void SetPositionZoomBinding(const Binding& binding) { Set(u"Action_Mouse_Position_Zoom", binding); }
    // Separate from the plain zoom at the position: setting one doesn't touch the other.
    [[nodiscard]] const Binding& GetPositionZoomInvertBinding() const
    {
        return Get(u"Action_Mouse_Position_Zoom_Invert");
    }
    void SetPositionZoomInvertBinding(const Binding& binding) { Set(u"Action_Mouse_Position_Zoom_Invert", binding); }
    // The ending _M keeps this action apart from the one without it, which the class for the
    // keyboard uses under the same method name. Dropping the ending would make both refer to one
    // action name.
    [[nodiscard]] const Binding& GetPositionZoomInBinding() const { return Get(u"Action_Mouse_Position_Zoom_In_M"); }
    void SetPositionZoomInBinding(const Binding& binding) { Set(u"Action_Mouse_Position_Zoom_In_M", binding); }
    [[nodiscard]] const Binding& GetPositionZoomOutBinding() const { return Get(u"Action_Mouse_Position_Zoom_Out_M"); }
    void SetPositionZoomOutBinding(const Binding& binding) { Set(u"Action_Mouse_Position_Zoom_Out_M", binding); }
    // The action name says Pos where the method says cursor.
    [[nodiscard]] const Binding& GetRotateAroundCursor() const { return Get(u"Action_Mouse_Rotate_Pos"); }
    void SetRotateAroundCursor(const Binding& binding) { Set(u"Action_Mouse_Rotate_Pos", binding); }
    [[nodiscard]] const Binding& GetPickStockPoint() const { return Get(u"Action_Pick_Stock_Point"); }
    void SetPickStockPoint(const Binding& binding) { Set(u"Action_Pick_Stock_Point", binding); }
    [[nodiscard]] const Binding& GetToolJump() const { return Get(u"Action_Mouse_Position_ToolJump"); }
    void SetToolJump(const Binding& binding) { Set(u"Action_Mouse_Position_ToolJump", binding); }
    // Too long for one line, but otherwise like the rest. The two repositionings and the teleport
    // are three actions, so binding one leaves the others alone.
    [[nodiscard]] const Binding& GetToolRepositionOnPlaneOrthogonalOnItsOrientation() const
    {
        return Get(u"Action_Tool_Reposition_On_Plane_Orthogonal_On_Its_Orientation");
    }
    void SetToolRepositionOnPlaneOrthogonalOnItsOrientation(const Binding& binding)
    {
        Set(u"Action_Tool_Reposition_On_Plane_Orthogonal_On_Its_Orientation", binding);
    }
    [[nodiscard]] const Binding& GetToolRepositionAlongItsAxis() const
    {
        return Get(u"Action_Tool_Reposition_Along_Its_Axis");
    }
    void SetToolRepositionAlongItsAxis(const Binding& binding)
    {
        Set(u"Action_Tool_Reposition_Along_Its_Axis", binding);
    }
    [[nodiscard]] const Binding& GetToolTeleport() const { return Get(u"Action_Tool_Teleport"); }
    void SetToolTeleport(const Binding& binding) { Set(u"Action_Tool_Teleport", binding); }
    // The context menu is bound like any other action, so a host can move it to another button.
    [[nodiscard]] const Binding& GetGraphicSceneContextMenu() const
    {
        return Get(u"Action_Graphic_Scene_Context_Menu");
    }
    void SetGraphicSceneContextMenu(const Binding& binding) { Set(u"Action_Graphic_Scene_Context_Menu", binding); }
    [[nodiscard]] const Binding& GetHighlightObject() const { return Get(u"Action_Highlight_Object"); }
    void SetHighlightObject(const Binding& binding) { Set(u"Action_Highlight_Object", binding); }
};
