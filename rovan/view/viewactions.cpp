#include <rovan/view/viewactions.h>

#include <rovan/view/PictureHost.h>

#include <mmedia/actions/duZACommandBuilder.h>
#include <mmedia/arena/cameramoves.h>

#include <post/vxPostException.h>

#include <cadcam/values/vectors.h>

#include <platform/lasting.h>

namespace
{

using rovan::PictureHost;
using Point = cadcam::vxTPoint3d<double>;
using Hand = mmedia::ViewHand;

PictureHost::PixelPoint ToPixelPoint(const Hand::Position& position)
{
    return {static_cast<double>(position.x), static_cast<double>(position.y)};
}

/// At the end of a click, when the host may open something that needs the mouse, such as a menu. After a double click
/// the button is still down, and the mouse so belongs to the window.
bool IsClick(const Hand& hand)
{
    if (hand.IsDragging() || hand.IsButtonDown())
        return false;
    if (const auto& window = hand.GetView().GetWindow())
        window->ReleaseMouse();
    return true;
}

// Clicks

void PickStockPoint(Hand& hand, PictureHost& host)
{
    if (IsClick(hand))
        host.PickStockPoint(ToPixelPoint(hand.GetInput().GetButtonPosition()));
}

void HighlightObject(Hand& hand, PictureHost& host)
{
    if (IsClick(hand))
        host.HighlightObject();
}

void OpenContextMenu(Hand& hand, PictureHost& host)
{
    if (!IsClick(hand))
        return;
    const auto& window = hand.GetView().GetWindow();
    const platform::PixelPoint corner = window ? window->GetPosition() : platform::PixelPoint();
    const Hand::Position& position = hand.GetInput().GetButtonPosition();
    host.GraphicSceneContextMenu(ToPixelPoint({position.x + corner.x, position.y + corner.y}));
}

/// The host also hears of a click beside all toolpaths, by points that are nowhere.
void JumpToToolpath(Hand& hand, PictureHost& host)
{
    if (hand.IsDragging() || !host.IsToolpathEnabled())
        return;
    constexpr float lowest = std::numeric_limits<float>::lowest();
    constexpr PictureHost::Point nowhere{lowest, lowest, lowest};
    const Hand::Position& position = hand.GetInput().GetCurrentPosition();
    const auto edge = hand.GetView().PickEdge(position.x, position.y);
    host.PickToolpathPoint(edge ? edge->nearer : nowhere, edge ? edge->farther : nowhere);
    hand.GetView().Draw(true);
}

// Moving the tool

/// A place that the machine can't reach leaves it where it is, and the user sees that.
void MoveTool(PictureHost& host, Point tip, const PictureHost::Matrix& partMotion = {})
try
{
    tip.Transform(partMotion);
    host.MoveToolTo(PictureHost::Point(tip), host.GetToolAxisDirection());
}
catch (const post::vxPostException&)
{
}

// The view may follow an object that moves, so what is picked has to be brought back to the machine.

void TeleportTool(Hand& hand, PictureHost& host)
{
    if (hand.IsDragging())
        return;
    static_cast<void>(host.GetToolPosition()); // throws without a tool
    const Hand::Position& position = hand.GetInput().GetCurrentPosition();
    const mmedia::vxPickLine picked = hand.GetView().GetPickLine(position.x, position.y);
    if (picked.name.empty())
        return;
    PictureHost::Point surface = picked.line.GetEndPoint();
    surface.Transform(hand.GetView().GetSceneTransformation().GetInverse());
    MoveTool(host, Point(surface));
}

/// Where the user sees a plane that goes through the tip of the tool. Nothing when he looks along it.
std::optional<Point> PickOnPlane(Hand& hand, const Point& tip, const Point& normal)
{
    const Hand::Arena& view = hand.GetView();
    const mmedia::ProjectionState state =
        mmedia::GetProjectionState(view.GetCamera(), view.GetViewport(), view.GetSceneTransformation());
    const Hand::Position& position = hand.GetInput().GetCurrentPosition();
    const auto getPoint = [&](double depth)
    {
        const int row = view.GetWindowSize().height - position.y;
        return state.Unproject({static_cast<double>(position.x), static_cast<double>(row), depth});
    };
    const Point start = getPoint(0);
    const Point direction = getPoint(1) - start;
    const double slope = Dot(cadcam::GetNormalized(normal), direction);
    constexpr double Parallel = 1e-6; // of the line's length, which the camera's single precision leaves
    if (std::abs(slope) <= Parallel * GetLength(direction))
        return {};
    return start + Dot(cadcam::GetNormalized(normal), tip - start) / slope * direction;
}

/// The tool over the part as the user has seen that when he took hold. The machine may move the part instead of the
/// tool, and it would flee from the mouse.
struct HeldTool
{
    HeldTool(Hand& hand, PictureHost& host)
        : partMotion(host.GetPartMotion(PictureHost::Matrix(hand.GetView().GetSceneTransformation()),
                                        ToPixelPoint(hand.GetInput().GetStartPosition()),
                                        hand.IsButtonDown() && !hand.IsDragging())),
          tip(host.GetToolPosition()),
          axis(host.GetToolAxisDirection())
    {
        tip.Transform(partMotion.GetInverse());
        axis.Transform(partMotion.GetInverse(), true);
    }

    PictureHost::Matrix partMotion;
    Point tip;
    Point axis;
};

void MoveToolAcrossItsAxis(Hand& hand, PictureHost& host)
{
    const HeldTool tool(hand, host);
    if (const auto picked = PickOnPlane(hand, tool.tip, tool.axis))
        MoveTool(host, *picked, tool.partMotion);
}

/// Along the axis, up to where the mouse is nearest to it in an upright plane.
void MoveToolAlongItsAxis(Hand& hand, PictureHost& host)
{
    const HeldTool tool(hand, host);
    const Point axis = cadcam::GetNormalized(tool.axis);
    Point normal = Cross(axis, Point{0, 0, 1});
    if (GetLength(normal) < 1e-6)
        normal = Cross(axis, Point{0, 1, 0});
    if (const auto picked = PickOnPlane(hand, tool.tip, normal))
        MoveTool(host, tool.tip + Dot(*picked - tool.tip, axis) * axis, tool.partMotion);
}

struct MachineAction
{
    ViewAction action;
    void (*run)(Hand&, PictureHost&);
};

using enum ViewAction::Group;

constexpr MachineAction MachineActions[] = {
    {{u"Action_Pick_Stock_Point", u"PICKSTOCKPOINT", u"mMouse,NONE", Mouse, nullptr}, PickStockPoint},
    {{u"Action_Mouse_Position_ToolJump", u"MOUSEPOSITIONTOOLJUMP", u"dlMouse,NONE", Mouse, nullptr}, JumpToToolpath},
    {{u"Action_Tool_Reposition_On_Plane_Orthogonal_On_Its_Orientation",
      u"TOOLREPOSITIONONPLANEORTHOGONALONITSAXIS",
      u"lMouse,SC",
      Mouse,
      nullptr},
     MoveToolAcrossItsAxis},
    {{u"Action_Tool_Reposition_Along_Its_Axis", u"TOOLREPOSITIONALONGITSAXIS", u"rMouse,SC", Mouse, nullptr},
     MoveToolAlongItsAxis},
    {{u"Action_Tool_Teleport", u"TOOLTELEPORT", u"dlMouse,S", Mouse, nullptr}, TeleportTool},
    {{u"Action_Graphic_Scene_Context_Menu", u"GRAPHICSCENECONTEXTMENU", u"drMouse,NONE", Mouse, nullptr},
     OpenContextMenu},
    {{u"Action_Highlight_Object", u"HIGHLIGHTOBJECT", u"drMouse,C", Mouse, nullptr}, HighlightObject},
};

struct AllActions
{
    AllActions()
    {
        for (const ViewAction& action : mmedia::GetViewActions())
            list.push_back(action);
        for (const MachineAction& entry : MachineActions)
            list.push_back(entry.action);
    }
    std::vector<ViewAction> list;
};

} // namespace

const std::vector<ViewAction>& GetViewActions()
{
    return platform::GetLasting<AllActions>().list;
}

void AddMachineCommands(mmedia::duZACommandBuilder& commands, PictureHost& host)
{
    for (const MachineAction& entry : MachineActions)
        commands.AddCommand(entry.action.name, [run = entry.run, &host](Hand& hand) { run(hand, host); });
}
