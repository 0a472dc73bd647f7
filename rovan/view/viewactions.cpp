#include <rovan/view/viewactions.h>

namespace
{

using enum ViewAction::Group;

constexpr ViewAction Actions[] = {
    {u"Action_Zoom_In", u"ZOOMIN", u"Z,NONE", Keyboard},
    {u"Action_Zoom_Out", u"ZOOMOUT", u"Z,S", Keyboard},
    {u"Action_Mouse_Position_Zoom_In", u"MOUSEPOSITIONZOOMIN", u"X,NONE", Keyboard},
    {u"Action_Mouse_Position_Zoom_Out", u"MOUSEPOSITIONZOOMOUT", u"X,S", Keyboard},
    {u"Action_Fit", u"FIT", u"F,NONE", Keyboard},
    {u"Action_Move_Up", u"MOVEUP", u"UpArrw,C", Keyboard},
    {u"Action_Move_Down", u"MOVEDOWN", u"DnArrw,C", Keyboard},
    {u"Action_Move_Left", u"MOVELEFT", u"LftArrw,C", Keyboard},
    {u"Action_Move_Right", u"MOVERIGHT", u"RtArrw,C", Keyboard},
    {u"Action_Vertical_Rotate_Up", u"VERTICALROTATEUP", u"UpArrw,NONE", Keyboard},
    {u"Action_Vertical_Rotate_Down", u"VERTICALROTATEDOWN", u"DnArrw,NONE", Keyboard},
    {u"Action_Horizontal_Rotate_Left", u"HORIZONTALROTATELEFT", u"LftArrw,NONE", Keyboard},
    {u"Action_Horizontal_Rotate_Right", u"HORIZONTALROTATERIGHT", u"RtArrw,NONE", Keyboard},
    {u"Action_Orbital_Rotate_Left", u"ORBITALROTATELEFT", u"LftArrw,A", Keyboard},
    {u"Action_Orbital_Rotate_Right", u"ORBITALROTATERIGHT", u"RtArrw,A", Keyboard},
    {u"Action_FrontView", u"FRONTVIEW", u"1,C", Keyboard},
    {u"Action_BackView", u"BACKVIEW", u"2,C", Keyboard},
    {u"Action_TopView", u"TOPVIEW", u"5,C", Keyboard},
    {u"Action_BottomView", u"BOTTOMVIEW", u"6,C", Keyboard},
    {u"Action_LeftView", u"LEFTVIEW", u"3,C", Keyboard},
    {u"Action_RightView", u"RIGHTVIEW", u"4,C", Keyboard},
    {u"Action_IsometricView", u"ISOMETRICVIEW", u"7,C", Keyboard},
    {u"Action_Rotate_Ninety_Left", u"ROTATENIGHTYLEFT", u"LftArrw,S", Keyboard},
    {u"Action_Rotate_Ninety_Right", u"ROTATENIGHTYRIGHT", u"RtArrw,S", Keyboard},
    {u"Action_Rotate_Ninety_Up", u"ROTATENIGHTYUP", u"UpArrw,S", Keyboard},
    {u"Action_Rotate_Ninety_Down", u"ROTATENIGHTYDOWN", u"DnArrw,S", Keyboard},
    {u"Action_Previous_View", u"PREVIOUSVIEW", u"Z,C", Keyboard},
    {u"Action_Mouse_Move", u"MOUSEMOVE", u"rMouse,NONE", Mouse},
    {u"Action_Lock_Horizon_Rotate", u"LOCKHORIZONROTATION", u"rMouse,A", Mouse},
    {u"Action_Continuous_Rotate", u"CONTINUOUSROTATION", u"rMouse,CA", Mouse},
    {u"Action_Mouse_Rotate", u"MOUSEROTATE", u"lMouse,A", Mouse},
    {u"Action_Mouse_Zoom", u"MOUSEZOOM", u"lMouse,S", Mouse},
    {u"Action_Mouse_Position_Zoom", u"MOUSEPOSITIONZOOM", u"wMouse,NONE", Mouse},
    {u"Action_Mouse_Position_Zoom_Invert", u"MOUSEPOSITIONZOOMINVERT", u"wMouse,S", Mouse},
    {u"Action_Mouse_Position_Zoom_In_M", u"MOUSEPOSITIONZOOMINM", u"lMouse,C", Mouse},
    {u"Action_Mouse_Position_Zoom_Out_M", u"MOUSEPOSITIONZOOMOUTM", u"lMouse,SA", Mouse},
    {u"Action_Pick_Rotational_Center", u"MOUSEPICKROTATIONALCENTER", u"", Other},
    {u"Action_Release_Rotational_Center", u"MOUSERELEASEROTATIONALCENTER", u"", Other},
    {u"Action_Mouse_Rotate_Sphere", u"MOUSEROTATESPHERE", u"rMouse,C", Mouse},
    {u"Action_Mouse_Rotate_Pos", u"MOUSEROTATEPOS", u"lMouse,NONE", Mouse},
    {u"Action_SpaceBall_Move", u"SPACEBALLMOVE", u"SbMove,NONE", Other},
    {u"Action_SpaceBall_Zero", u"SPACEBALLZERO", u"SbZero,NONE", Other},
    {u"Action_SpaceBall_Button_Down", u"SPACEBALLBUTTONDOWN", u"SbButtDwn,NONE", Other},
    {u"Action_SpaceBall_Button_Up", u"SPACEBALLBUTTONUP", u"SbButtUp,NONE", Other},
    {u"Action_Mouse_Position_ToolJump", u"MOUSEPOSITIONTOOLJUMP", u"dlMouse,NONE", Mouse},
    {u"Action_Screen_Save", u"SCREENSAVE", u"S,SCA", Other},
    {u"Action_Save_Viewer", u"SAVEVIEWER", u"S,SC", Other},
    {u"Action_Load_Viewer", u"LOADVIEWER", u"L,SC", Other},
    {u"Action_Pick_Stock_Point", u"PICKSTOCKPOINT", u"mMouse,NONE", Mouse},
    {u"Action_Tool_Reposition_On_Plane_Orthogonal_On_Its_Orientation",
     u"TOOLREPOSITIONONPLANEORTHOGONALONITSAXIS",
     u"lMouse,SC",
     Mouse},
    {u"Action_Tool_Reposition_Along_Its_Axis", u"TOOLREPOSITIONALONGITSAXIS", u"rMouse,SC", Mouse},
    {u"Action_Tool_Teleport", u"TOOLTELEPORT", u"dlMouse,S", Mouse},
    {u"Action_Graphic_Scene_Context_Menu", u"GRAPHICSCENECONTEXTMENU", u"drMouse,NONE", Mouse},
    {u"Action_Highlight_Object", u"HIGHLIGHTOBJECT", u"drMouse,C", Mouse},
};

} // namespace

std::span<const ViewAction> GetViewActions() noexcept
{
    return Actions;
}
