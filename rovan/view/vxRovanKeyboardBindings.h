/*
 * Gives each action of the picture that a key can start a getter and a setter of its own. Both go
 * to the Get and Set of the base class with the same action name as a string, and the class has no
 * fields of its own. That string is the only link between a method and its action, so a misspelt
 * one would still compile. Method names and action names often differ, and a search for one may
 * miss the other. The static functions at the end stand apart: they translate between names and
 * numbers for whoever fills in a binding.
 */
#pragma once

#include <rovan/view/ActionBindings.h>

/// The keys for the picture, as hosts read and change them.
class ROVAN_API vxRovanKeyboardBindings : public rovan::ActionBindings
{
public:
    // The getters hand out a const reference, so a host changes a binding by copying it, altering
    // the copy and passing that to the setter with the matching name.
    [[nodiscard]] const Binding& GetZoomInBinding() const { return Get(u"Action_Zoom_In"); }
    void SetZoomInBinding(const Binding& binding) { Set(u"Action_Zoom_In", binding); }
    [[nodiscard]] const Binding& GetZoomOutBinding() const { return Get(u"Action_Zoom_Out"); }
    void SetZoomOutBinding(const Binding& binding) { Set(u"Action_Zoom_Out", binding); }
    // The action has Mouse in its name although a key starts it. The class for the mouse has
    // methods with these same names, but its actions end in _M, so the two kinds of binding stay
    // apart.
    [[nodiscard]] const Binding& GetPositionZoomInBinding() const { return Get(u"Action_Mouse_Position_Zoom_In"); }
    void SetPositionZoomInBinding(const Binding& binding) { Set(u"Action_Mouse_Position_Zoom_In", binding); }
    [[nodiscard]] const Binding& GetPositionZoomOutBinding() const { return Get(u"Action_Mouse_Position_Zoom_Out"); }
    void SetPositionZoomOutBinding(const Binding& binding) { Set(u"Action_Mouse_Position_Zoom_Out", binding); }
    [[nodiscard]] const Binding& GetFitToScreenBinding() const { return Get(u"Action_Fit"); }
    void SetFitToScreenBinding(const Binding& binding) { Set(u"Action_Fit", binding); }
    // The four Pane methods belong to actions whose names say Move; look for the latter when
    // tracing what a key does.
    [[nodiscard]] const Binding& GetPaneUpBinding() const { return Get(u"Action_Move_Up"); }
    void SetPaneUpBinding(const Binding& binding) { Set(u"Action_Move_Up", binding); }
    [[nodiscard]] const Binding& GetPaneDownBinding() const { return Get(u"Action_Move_Down"); }
    void SetPaneDownBinding(const Binding& binding) { Set(u"Action_Move_Down", binding); }
    [[nodiscard]] const Binding& GetPaneLeftBinding() const { return Get(u"Action_Move_Left"); }
    void SetPaneLeftBinding(const Binding& binding) { Set(u"Action_Move_Left", binding); }
    [[nodiscard]] const Binding& GetPaneRightBinding() const { return Get(u"Action_Move_Right"); }
    void SetPaneRightBinding(const Binding& binding) { Set(u"Action_Move_Right", binding); }
    // Left and right are the horizontal rotations, up and down the vertical ones, and the action
    // names carry that word while the method names don't.
    [[nodiscard]] const Binding& GetCenterRotateLeftBinding() const { return Get(u"Action_Horizontal_Rotate_Left"); }
    void SetCenterRotateLeftBinding(const Binding& binding) { Set(u"Action_Horizontal_Rotate_Left", binding); }
    [[nodiscard]] const Binding& GetCenterRotateRightBinding() const { return Get(u"Action_Horizontal_Rotate_Right"); }
    void SetCenterRotateRightBinding(const Binding& binding) { Set(u"Action_Horizontal_Rotate_Right", binding); }
    [[nodiscard]] const Binding& GetCenterRotateUpBinding() const { return Get(u"Action_Vertical_Rotate_Up"); }
    void SetCenterRotateUpBinding(const Binding& binding) { Set(u"Action_Vertical_Rotate_Up", binding); }
    [[nodiscard]] const Binding& GetCenterRotateDownBinding() const { return Get(u"Action_Vertical_Rotate_Down"); }
    void SetCenterRotateDownBinding(const Binding& binding) { Set(u"Action_Vertical_Rotate_Down", binding); }
    // Clockwise is stored as the orbital rotation to the right and counterclockwise as the one to
    // the left. Exchanging the two strings in one method only would make a host read back another
    // binding than it has set.
    [[nodiscard]] const Binding& GetCenterRotateCWBinding() const { return Get(u"Action_Orbital_Rotate_Right"); }
    void SetCenterRotateCWBinding(const Binding& binding) { Set(u"Action_Orbital_Rotate_Right", binding); }
    [[nodiscard]] const Binding& GetCenterRotateCCWBinding() const { return Get(u"Action_Orbital_Rotate_Left"); }
    void SetCenterRotateCCWBinding(const Binding& binding) { Set(u"Action_Orbital_Rotate_Left", binding); }
    [[nodiscard]] const Binding& GetViewFrontBinding() const { return Get(u"Action_FrontView"); }
    void SetViewFrontBinding(const Binding& binding) { Set(u"Action_FrontView", binding); }
    [[nodiscard]] const Binding& GetViewBackBinding() const { return Get(u"Action_BackView"); }
    void SetViewBackBinding(const Binding& binding) { Set(u"Action_BackView", binding); }
    [[nodiscard]] const Binding& GetViewLeftBinding() const { return Get(u"Action_LeftView"); }
    void SetViewLeftBinding(const Binding& binding) { Set(u"Action_LeftView", binding); }
    [[nodiscard]] const Binding& GetViewRightBinding() const { return Get(u"Action_RightView"); }
    void SetViewRightBinding(const Binding& binding) { Set(u"Action_RightView", binding); }
    [[nodiscard]] const Binding& GetViewTopBinding() const { return Get(u"Action_TopView"); }
    void SetViewTopBinding(const Binding& binding) { Set(u"Action_TopView", binding); }
    [[nodiscard]] const Binding& GetViewBottomBinding() const { return Get(u"Action_BottomView"); }
    void SetViewBottomBinding(const Binding& binding) { Set(u"Action_BottomView", binding); }
    [[nodiscard]] const Binding& GetViewIsoBinding() const { return Get(u"Action_IsometricView"); }
    void SetViewIsoBinding(const Binding& binding) { Set(u"Action_IsometricView", binding); }
    // Rotations by a quarter turn are actions of their own, not the ordinary rotations with
    // another step, so they need their own keys.
    [[nodiscard]] const Binding& GetCenterRotateLeft90Binding() const { return Get(u"Action_Rotate_Ninety_Left"); }
    void SetCenterRotateLeft90Binding(const Binding& binding) { Set(u"Action_Rotate_Ninety_Left", binding); }
    [[nodiscard]] const Binding& GetCenterRotateRight90Binding() const { return Get(u"Action_Rotate_Ninety_Right"); }
    void SetCenterRotateRight90Binding(const Binding& binding) { Set(u"Action_Rotate_Ninety_Right", binding); }
    [[nodiscard]] const Binding& GetCenterRotateUp90Binding() const { return Get(u"Action_Rotate_Ninety_Up"); }
    void SetCenterRotateUp90Binding(const Binding& binding) { Set(u"Action_Rotate_Ninety_Up", binding); }
    [[nodiscard]] const Binding& GetCenterRotateDown90Binding() const { return Get(u"Action_Rotate_Ninety_Down"); }
    void SetCenterRotateDown90Binding(const Binding& binding) { Set(u"Action_Rotate_Ninety_Down", binding); }
    [[nodiscard]] const Binding& GetPreviousViewBinding() const { return Get(u"Action_Previous_View"); }
    void SetPreviousViewBinding(const Binding& binding) { Set(u"Action_Previous_View", binding); }

    // Keys by their names, and modifiers as in "SCA" for Shift, Control and Alt. Without such a name they are 0 or
    // empty.

    [[nodiscard]] static unsigned short GetKeyCode(const misc::vxstring& name);
    // Goes the other way from GetKeyCode. That one gives 0 for a name it doesn't know, so a host
    // should test for 0 before it puts the code into a binding.
    [[nodiscard]] static misc::vxstring GetKeyName(const unsigned short& code);
    // Takes the whole combination at once: "SCA" gives one mask for all three modifiers, with no
    // need to ask letter by letter.
    [[nodiscard]] static unsigned short GetModifierCode(const misc::vxstring& name);
    // Expects a mask like the one from GetModifierCode, not the code of a key, though both have
    // the same type and the compiler can't tell them apart.
    [[nodiscard]] static misc::vxstring GetModifierName(const unsigned short& mask);
};
