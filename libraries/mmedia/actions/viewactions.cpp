/*
 * Turns keys, mouse drags, the wheel and the 3D mouse into changes of a view. The table at the end
 * ties each action's name and default binding to a plain function, and GetViewActions hands that
 * table out. Such a function gets nothing but the ViewHand, so fixed amounts like percents and
 * angles are template arguments. Drag builds one function out of three, for the press, the moves
 * and the release. What changes the view mostly records it first, so that the user can come back;
 * drags built with Drag do so at their first real move.
 */
#include <mmedia/actions/viewactions.h>

#include <mmedia/actions/ViewHand.h>
#include <mmedia/arena/pictures.h>
#include <mmedia/arena/viewersettings.h>

#include <misc/numbers/angles.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace mmedia
{

namespace
{

using Arena = ViewHand::Arena;
using Point = vxOpenGLScene::Point;
using WindowPoint = Arena::WindowPoint;

WindowPoint ToWindowPoint(const ViewHand::Position& position)
{
    return {static_cast<float>(position.x), static_cast<float>(position.y)};
}

// Keys, and whatever acts at once

/// Percent of what is visible: less than 100 magnifies.
template <int percent>
void Zoom(ViewHand& hand)
{
    // Recorded before anything changes, or the user would come back to the view that is already
    // zoomed.
    hand.RecordView();
    hand.GetView().HideCenterMarkerAndDraw();
    // Zoom<80> passes 0.8 and Zoom<125> passes 1.25. As 0.8 * 1.25 = 1, one step in and one step
    // out cancel each other.
    hand.GetView().Zoom(percent / 100.0F, true);
}

/// Nothing while the mouse is elsewhere.
template <int percent>
void ZoomAtMouse(ViewHand& hand)
{
    if (hand.GetHoveredView() == nullptr)
        return;
    hand.RecordView();
    hand.GetView().HideCenterMarkerAndDraw();
    hand.GetView().ZoomAtWindowPoint(ToWindowPoint(hand.GetInput().GetCurrentPosition()), percent / 100.0F);
}

void Fit(ViewHand& hand)
{
    hand.RecordView();
    hand.GetView().FitToScene(true);
}

/// Pixels by which the viewer moves to the right and up.
template <int right, int up>
void Move(ViewHand& hand)
{
    hand.RecordView();
    // The viewer goes against the picture: MOVEUP is Move<0, -4>, so the viewer sinks by 4 pixels
    // and the scene seems to rise.
    hand.GetView().Pan({right, up}, true, true);
}

/// Degrees about the axes of the screen, as the arena's RotateView.
template <int aboutSide, int aboutUp, int aboutView>
void Turn(ViewHand& hand)
{
    Arena& view = hand.GetView();
    hand.RecordView();
    // The centre is set before the marker shows and the view turns, so that both use the same one.
    view.ResetRotationCenterToScene();
    view.ShowRotationCenterMarker();
    view.RotateView(aboutSide, aboutUp, aboutView);
}

// Unlike Turn, this keeps the present rotation centre and shows no marker. The keys turn about the
// side or up axis and leave out the last angle; the 3D mouse gives only that one.
template <int aboutSide, int aboutUp, int aboutView = 0>
void TurnQuarter(ViewHand& hand)
{
    hand.RecordView();
    hand.GetView().RotateView(aboutSide, aboutUp, aboutView);
}

// The face is a template argument because the table and the buttons of the 3D mouse hold bare
// function pointers, which can't carry a value.
template <vxViewCube::Face face>
void LookAtFace(ViewHand& hand)
{
    const vxViewCube::View wanted = vxViewCube::GetFaceView(face);
    hand.RecordView();
    hand.GetView().LookAlongDirection(wanted.direction, wanted.up, true);
}

// The second vector is perpendicular to the first, as 1 * -1 + -1 * 1 + 1 * 2 = 0, and its
// positive z makes the z axis point upwards in the picture. Keep both properties when changing
// either vector.
void LookAtCorner(ViewHand& hand)
{
    hand.RecordView();
    hand.GetView().LookAlongDirection({1, -1, 1}, {-1, 1, 2}, true);
}

// Records nothing: that would put the very view the user wants to leave into the history.
void ShowPreviousView(ViewHand& hand)
{
    hand.GetView().GetViewHistory().PreviousView();
    hand.GetView().Draw(true);
}

// Fits a function that takes a view into the table, which wants one that takes the hand. Without a
// focused view GetView throws, and the function isn't called.
template <auto function>
void CallWithView(ViewHand& hand)
{
    function(hand.GetView());
}

// Drags

/// What happens when the button goes down, while the mouse moves, and when the button comes up.
template <auto press, auto move, auto release>
void Drag(ViewHand& hand)
{
    // Asked first, because the button is down during a drag too: the other way round each move
    // would count as a new press.
    if (hand.IsDragging())
        return move(hand);
    // Neither a drag nor a button that is down: this is the release. Its function gets just the
    // view, as there is no more movement to evaluate.
    if (!hand.IsButtonDown())
        return release(hand.GetView());
    // Makes the first move that changes something record the view. The press functions record
    // nothing themselves, so a click without a move leaves the history alone.
    hand.BeginDrag();
    press(hand);
}

// Also stands in the table for a button of the 3D mouse that comes up. A null pointer there would
// mean that the application brings the command.
void DoNothing(ViewHand&) {}
void LeaveView(Arena&) {}
// Takes away the marker that the moves of a turning drag have shown.
void HideMarker(Arena& view)
{
    view.HideCenterMarkerAndDraw();
}

/// In pixels to the right and down.
ViewHand::Position GetMove(ViewHand& hand)
{
    // Measures one step, not the whole drag, so the steps that the handlers apply add up. From
    // (100, 50) to (103, 46) gives (3, -4): three pixels to the right and four up.
    const ViewHand::Position& from = hand.GetInput().GetLastPosition();
    const ViewHand::Position& to = hand.GetInput().GetCurrentPosition();
    return {to.x - from.x, to.y - from.y};
}

void DragView(ViewHand& hand)
{
    const ViewHand::Position move = GetMove(hand);
    // Left before recording, or a drag that hasn't moved yet would already record a view.
    if (move == ViewHand::Position())
        return;
    hand.RecordViewOfDrag();
    // The picture follows the mouse, so the viewer goes the other way. A move of (3, -4) pans by
    // (-3, -4): three to the left and four down. Only x changes its sign, since y counts downwards
    // in the window but upwards in Pan.
    hand.GetView().Pan({static_cast<float>(-move.x), static_cast<float>(move.y)}, true, true);
}

/// Downwards it shrinks. However far the mouse moves at once, it never magnifies more than ten times.
float GetZoomOfMove(ViewHand& hand)
{
    constexpr float PartOfPixel = 0.005F;
    constexpr float SmallestFactor = 0.1F;
    // 20 pixels down give 1.1 and 20 up give 0.9. From 180 pixels up the limit of 0.1 holds;
    // without it the factor would be zero at 200 and negative beyond.
    return std::max(1 + PartOfPixel * static_cast<float>(GetMove(hand).y), SmallestFactor);
}

void DragZoom(ViewHand& hand)
{
    // Only the height counts: a move straight to the side neither zooms nor records.
    if (GetMove(hand).y == 0)
        return;
    hand.RecordViewOfDrag();
    hand.GetView().HideCenterMarkerAndDraw();
    hand.GetView().Zoom(GetZoomOfMove(hand), true);
}

/// The whole window stands for a whole turn.
void DragTurn(ViewHand& hand)
{
    const ViewHand::Position move = GetMove(hand);
    if (move == ViewHand::Position())
        return;
    Arena& view = hand.GetView();
    // In a window 800 pixels wide, 200 pixels make 360 * 200 / 800 = 90 degrees. A size of zero
    // counts as one pixel, which avoids a division by zero.
    const auto getAngle = [](std::int32_t pixels, std::int32_t size)
    { return 360 * static_cast<float>(pixels) / static_cast<float>(std::max(size, 1)); };
    hand.RecordViewOfDrag();
    view.ShowRotationCenterMarker();
    // The signs match those of the arrow keys: down and left give positive angles, as in Turn<2,
    // 0, 0> and Turn<0, 2, 0>.
    view.RotateView(getAngle(move.y, view.GetWindowSize().height), getAngle(-move.x, view.GetWindowSize().width), 0);
}

// The horizon is locked for each single move and not for the whole drag, so no lock is left over
// if the release never comes.
void DragTurnWithHorizon(ViewHand& hand)
{
    class Lock
    {
    public:
        // The former state is read in the initializer list, before the body overwrites it.
        explicit Lock(Arena& view) : m_view(view), m_wasLocked(view.IsLockHorizon()) { view.SetLockHorizon(true); }
        // Restores the setting also when the turn throws, and keeps a lock that was on before.
        ~Lock() { m_view.SetLockHorizon(m_wasLocked); }
        Lock(const Lock&) = delete;
        Lock& operator=(const Lock&) = delete;

    private:
        Arena& m_view;
        const bool m_wasLocked;
    };
    // Needs its name: a temporary object would be gone, and the lock with it, before DragTurn
    // runs.
    const Lock lock(hand.GetView());
    DragTurn(hand);
}

/// Where the mouse touches a ball that fills the window: to the right, up and towards the viewer.
Point GetPointOnBall(const ViewHand::Position& position, const WindowSize& window)
{
    const float middleX = 0.5F * static_cast<float>(window.width);
    const float middleY = 0.5F * static_cast<float>(window.height);
    const float radius = std::min(middleX, middleY);
    const float x = static_cast<float>(position.x) - middleX;
    const float y = static_cast<float>(position.y) - middleY;
    // The distance from the middle becomes an angle, from 0 there to 90 degrees at the rim. In a
    // window of 800 by 600 the radius is 300; the mouse at (400, 150) is 150 away, which makes 45
    // degrees and the point (0, 150, 212).
    const double angle = 90 * misc::RadiansPerDegree * std::hypot(x, y) / radius;
    // The y is negated because the window counts downwards. Just outside the rim the cosine is
    // negative, and the point stays in the plane of the screen.
    return {x, -y, std::max(0.0F, radius * static_cast<float>(std::cos(angle)))};
}

/// The view turns twice as far as the ball.
void DragBall(ViewHand& hand)
{
    Arena& view = hand.GetView();
    const WindowSize window = view.GetWindowSize();
    // The radius would be zero, and GetPointOnBall divides by it.
    if (window.width <= 0 || window.height <= 0)
        return;
    const Point from = GetPointOnBall(hand.GetInput().GetLastPosition(), window);
    const Point to = GetPointOnBall(hand.GetInput().GetCurrentPosition(), window);
    const Point axis = Cross(from, to);
    const float length = GetLength(axis);
    // The points coincide or lie on one line through the middle of the ball, so there is no axis
    // to turn about, and its length couldn't be divided by.
    if (length == 0)
        return;
    // The lengths of both points cancel out in the quotient, so they needn't be equal or 1.
    const double angle = std::atan2(length, Dot(from, to)) * misc::DegreesPerRadian;
    hand.RecordViewOfDrag();
    view.ShowRotationCenterMarker();
    // The axis is brought to length 1. From the middle of the ball to its rim are 90 degrees,
    // which turn the view by 180.
    view.RotateAboutViewAxis(1 / length * axis, 2 * angle);
}

void TurnAboutViewCenter(ViewHand& hand)
{
    hand.GetView().SetRotationCenterToViewCenter();
}

void TurnAboutScene(ViewHand& hand)
{
    hand.GetView().ResetRotationCenterToScene();
}

void TurnAboutSceneWithHorizon(ViewHand& hand)
{
    hand.GetView().ResetRotationCenterToScene();
    hand.GetView().AlignUpToNearestAxis();
}

// Runs at the release, because the moves between still need the axis that the press has aligned
// to.
void ForgetHorizon(Arena& view)
{
    view.HideCenterMarkerAndDraw();
    view.ClearAlignAxis();
}

void TurnAboutMouse(ViewHand& hand)
{
    Arena* const view = hand.GetHoveredView();
    // The centre stays where it was, and the moves that follow turn about that.
    if (view == nullptr)
        return;
    const ViewHand::Position& position = hand.GetInput().GetCurrentPosition();
    view->HideCenterMarkerAndDraw();
    view->SetRotationCenterAtPoint(position.x, position.y);
}

/// Keeps what lies under the mouse, both for the wheel and for a drag that began there.
template <bool isInverted>
void ZoomAtPlace(ViewHand& hand)
{
    constexpr float FactorOfNotch = 1.2F;
    const vxScreenUserInputEvent& input = hand.GetInput();
    if (hand.IsDragging() && hand.IsButtonDown())
    {
        hand.RecordView();
        // The fixed point is where the button went down, not where the mouse is now, so the zoom
        // doesn't wander with the mouse.
        hand.GetView().ZoomAtWindowPoint(ToWindowPoint(input.GetButtonPosition()), GetZoomOfMove(hand));
        return;
    }
    // A delta of 1 makes 1.2, which shows more. A delta of -1 makes -1.2 and below -1 / -1.2 =
    // 0.83, which magnifies by as much. Inverting swaps the two.
    const float steps = FactorOfNotch * static_cast<float>(isInverted ? -input.GetWheelDelta() : input.GetWheelDelta());
    Arena* const view = hand.GetHoveredView();
    // Without this check a delta of zero would reach the division below.
    if (steps == 0 || view == nullptr)
        return;
    // The wheel acts on the view under the mouse, which needn't be the focused one, so the record
    // goes into the history of that view.
    view->GetViewHistory().RecordView();
    view->ZoomAtWindowPoint(ToWindowPoint(input.GetCurrentPosition()), steps > 0 ? steps : -1 / steps);
}

/// A drag to the side gives the view a swing, which it keeps after the release.
void Swing(ViewHand& hand)
{
    constexpr double DegreesPerPixel = 0.5;
    Arena& view = hand.GetView();
    view.EnableContinuousRotation(true);
    if (hand.IsDragging())
    {
        // A step without sideways movement keeps the swing as it is, so the last one that had some
        // decides: 10 pixels to the right set 5, and 10 to the left -5.
        if (const std::int32_t pixels = GetMove(hand).x; pixels != 0)
        {
            view.SetContinuousRotationParameter(DegreesPerPixel * pixels);
            view.ShowRotationCenterMarker();
        }
    }
    else if (hand.IsButtonDown())
    {
        // This action doesn't go through Drag, so it records at the press, before the view is
        // aligned. At the release neither branch runs, and the swing goes on.
        hand.RecordView();
        view.ResetRotationCenterToScene();
        view.AlignUpToNearestAxisIfNeeded();
    }
}

using enum ViewAction::Group;
using enum vxViewCube::Face;

// The 3D mouse

void MoveBySpaceMouse(ViewHand& hand)
{
    // Serves shift and turn alike. The steps are passed on unscaled, in the order of the device's
    // axes.
    const auto toPoint = [](const vxScreenUserInputEvent::SpaceMouseSteps& steps)
    { return Point{static_cast<float>(steps[0]), static_cast<float>(steps[1]), static_cast<float>(steps[2])}; };
    const vxScreenUserInputEvent& input = hand.GetInput();
    hand.RecordView();
    hand.GetView().Manipulate(toPoint(input.Get3dMouseTranslation()), toPoint(input.Get3dMouseRotation()));
}

/// A point that the user has picked stays where it is.
void LeaveSpaceMouse(ViewHand& hand)
{
    if (hand.GetView().GetRotationCenter().isPinned)
        return;
    hand.RecordView();
    hand.GetView().SetRotationCenterToViewCenter();
}

/// By the numbers that the buttons have on all devices. Others do nothing.
void PressSpaceMouse(ViewHand& hand)
{
    constexpr std::pair<std::int32_t, void (*)(ViewHand&)> Buttons[] = {
        {3, LookAtFace<Top>},
        {4, LookAtFace<Left>},
        {5, LookAtFace<Right>},
        {6, LookAtFace<Front>},
        {7, LookAtFace<Bottom>},
        {8, LookAtFace<Back>},
        {9, TurnQuarter<0, 0, -90>},
        {10, TurnQuarter<0, 0, 90>},
        {11, LookAtCorner},
        {12, LookAtCorner},
        {31, Fit},
    };
    // Each number stands in the list once, so at most one function runs.
    for (const auto& [button, run] : Buttons)
        if (button == hand.GetInput().Get3dMouseButton())
            run(hand);
}

// The fields stand in the order of ViewAction. Keywords occur in key-map files, so files that
// exist wouldn't match a renamed one. Where the function is null, duZACommandBuilder registers
// nothing; a command there would make the application's own fail with ActionHasCommand.
constexpr ViewAction Actions[] = {
    {u"Action_Zoom_In", u"ZOOMIN", u"Z,NONE", Keyboard, Zoom<80>},
    {u"Action_Zoom_Out", u"ZOOMOUT", u"Z,S", Keyboard, Zoom<125>},
    {u"Action_Mouse_Position_Zoom_In", u"MOUSEPOSITIONZOOMIN", u"X,NONE", Keyboard, ZoomAtMouse<80>},
    {u"Action_Mouse_Position_Zoom_Out", u"MOUSEPOSITIONZOOMOUT", u"X,S", Keyboard, ZoomAtMouse<125>},
    {u"Action_Fit", u"FIT", u"F,NONE", Keyboard, Fit},
    {u"Action_Move_Up", u"MOVEUP", u"UpArrw,C", Keyboard, Move<0, -4>},
    {u"Action_Move_Down", u"MOVEDOWN", u"DnArrw,C", Keyboard, Move<0, 4>},
    {u"Action_Move_Left", u"MOVELEFT", u"LftArrw,C", Keyboard, Move<4, 0>},
    {u"Action_Move_Right", u"MOVERIGHT", u"RtArrw,C", Keyboard, Move<-4, 0>},
    {u"Action_Vertical_Rotate_Up", u"VERTICALROTATEUP", u"UpArrw,NONE", Keyboard, Turn<-2, 0, 0>},
    {u"Action_Vertical_Rotate_Down", u"VERTICALROTATEDOWN", u"DnArrw,NONE", Keyboard, Turn<2, 0, 0>},
    {u"Action_Horizontal_Rotate_Left", u"HORIZONTALROTATELEFT", u"LftArrw,NONE", Keyboard, Turn<0, 2, 0>},
    {u"Action_Horizontal_Rotate_Right", u"HORIZONTALROTATERIGHT", u"RtArrw,NONE", Keyboard, Turn<0, -2, 0>},
    {u"Action_Orbital_Rotate_Left", u"ORBITALROTATELEFT", u"LftArrw,A", Keyboard, Turn<0, 0, 2>},
    {u"Action_Orbital_Rotate_Right", u"ORBITALROTATERIGHT", u"RtArrw,A", Keyboard, Turn<0, 0, -2>},
    {u"Action_FrontView", u"FRONTVIEW", u"1,C", Keyboard, LookAtFace<Front>},
    {u"Action_BackView", u"BACKVIEW", u"2,C", Keyboard, LookAtFace<Back>},
    {u"Action_TopView", u"TOPVIEW", u"5,C", Keyboard, LookAtFace<Top>},
    {u"Action_BottomView", u"BOTTOMVIEW", u"6,C", Keyboard, LookAtFace<Bottom>},
    {u"Action_LeftView", u"LEFTVIEW", u"3,C", Keyboard, LookAtFace<Left>},
    {u"Action_RightView", u"RIGHTVIEW", u"4,C", Keyboard, LookAtFace<Right>},
    {u"Action_IsometricView", u"ISOMETRICVIEW", u"7,C", Keyboard, LookAtCorner},
    {u"Action_Rotate_Ninety_Left", u"ROTATENIGHTYLEFT", u"LftArrw,S", Keyboard, TurnQuarter<0, 90>},
    {u"Action_Rotate_Ninety_Right", u"ROTATENIGHTYRIGHT", u"RtArrw,S", Keyboard, TurnQuarter<0, -90>},
    {u"Action_Rotate_Ninety_Up", u"ROTATENIGHTYUP", u"UpArrw,S", Keyboard, TurnQuarter<90, 0>},
    {u"Action_Rotate_Ninety_Down", u"ROTATENIGHTYDOWN", u"DnArrw,S", Keyboard, TurnQuarter<-90, 0>},
    {u"Action_Previous_View", u"PREVIOUSVIEW", u"Z,C", Keyboard, ShowPreviousView},
    {u"Action_Mouse_Move", u"MOUSEMOVE", u"rMouse,NONE", Mouse, Drag<DoNothing, DragView, LeaveView>},
    {u"Action_Lock_Horizon_Rotate",
     u"LOCKHORIZONROTATION",
     u"rMouse,A",
     Mouse,
     Drag<TurnAboutSceneWithHorizon, DragTurnWithHorizon, ForgetHorizon>},
    {u"Action_Continuous_Rotate", u"CONTINUOUSROTATION", u"rMouse,CA", Mouse, Swing},
    {u"Action_Mouse_Rotate", u"MOUSEROTATE", u"lMouse,A", Mouse, Drag<TurnAboutViewCenter, DragTurn, HideMarker>},
    {u"Action_Mouse_Zoom", u"MOUSEZOOM", u"lMouse,S", Mouse, Drag<DoNothing, DragZoom, HideMarker>},
    {u"Action_Mouse_Position_Zoom", u"MOUSEPOSITIONZOOM", u"wMouse,NONE", Mouse, ZoomAtPlace<false>},
    {u"Action_Mouse_Position_Zoom_Invert", u"MOUSEPOSITIONZOOMINVERT", u"wMouse,S", Mouse, ZoomAtPlace<true>},
    {u"Action_Mouse_Position_Zoom_In_M", u"MOUSEPOSITIONZOOMINM", u"lMouse,C", Mouse, ZoomAtMouse<80>},
    {u"Action_Mouse_Position_Zoom_Out_M", u"MOUSEPOSITIONZOOMOUTM", u"lMouse,SA", Mouse, ZoomAtMouse<125>},
    {u"Action_Pick_Rotational_Center", u"MOUSEPICKROTATIONALCENTER", u"", Other, nullptr},
    {u"Action_Release_Rotational_Center", u"MOUSERELEASEROTATIONALCENTER", u"", Other, nullptr},
    {u"Action_Mouse_Rotate_Sphere",
     u"MOUSEROTATESPHERE",
     u"rMouse,C",
     Mouse,
     Drag<TurnAboutScene, DragBall, HideMarker>},
    {u"Action_Mouse_Rotate_Pos", u"MOUSEROTATEPOS", u"lMouse,NONE", Mouse, Drag<TurnAboutMouse, DragTurn, HideMarker>},
    {u"Action_SpaceBall_Move", u"SPACEBALLMOVE", u"SbMove,NONE", Other, MoveBySpaceMouse},
    {u"Action_SpaceBall_Zero", u"SPACEBALLZERO", u"SbZero,NONE", Other, LeaveSpaceMouse},
    {u"Action_SpaceBall_Button_Down", u"SPACEBALLBUTTONDOWN", u"SbButtDwn,NONE", Other, PressSpaceMouse},
    {u"Action_SpaceBall_Button_Up", u"SPACEBALLBUTTONUP", u"SbButtUp,NONE", Other, DoNothing},
    {u"Action_Screen_Save", u"SCREENSAVE", u"S,SCA", Other, CallWithView<SaveScreenshot>},
    {u"Action_Save_Viewer", u"SAVEVIEWER", u"S,SC", Other, CallWithView<SaveViewerSettingsToRegistry>},
    {u"Action_Load_Viewer", u"LOADVIEWER", u"L,SC", Other, CallWithView<LoadViewerSettingsFromRegistry>},
};

} // namespace

// The table is a constant that lives as long as the program, so the span and the pointers in it
// may be kept.
std::span<const ViewAction> GetViewActions() noexcept
{
    return Actions;
}

} // namespace mmedia
