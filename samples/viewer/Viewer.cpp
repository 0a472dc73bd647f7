#include "Viewer.h"

#include "../simulate/Gouges.h"
#include "../simulate/Pictures.h"
#include "widgets.h"

#include <rovan/messages/vxRovanUtils.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>

#include <misc/messages/vxLocaleDecorator.h>

#include <platform/messagebox.h>
#include <platform/messages.h>

#include <gdk/gdkx.h>
#include <glib-unix.h>

#include <array>
#include <cstdio>

namespace
{

constexpr auto Metric = measures::vxUnitsFactory::Metric;

/// Has warnings in the list, where nobody needs to click them away. Questions are asked as ever.
class ListedWarnings final : public interact::vxLocaleDecorator
{
public:
    using vxLocaleDecorator::vxLocaleDecorator;

    int MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type) override
    {
        const bool isQuestion = (type & platform::ButtonMask) != platform::ButtonsOk;
        return isQuestion ? vxLocaleDecorator::MsgBox(text, caption, type) : platform::AnswerOk; // it is in the log
    }
};

/// Looks for collisions all the way of each move, and tells which part of a tool it was.
/// @param nearMiss from which distance on, in the units of the machine's file; 0 for none
vxRovanStartUpParams ChooseSettings(double nearMiss)
{
    vxRovanStartUpParams settings;
    settings.SetLocalizationHandler(misc::MakeAutoPointer<ListedWarnings>(settings.GetLocalizationHandler()));
    vxRovanCollisionDetectionParameters checks;
    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    checks.SetObjectComponentsCollisionDetailsComputingEnabled(true);
    settings.SetCollisionDetectionParameters(checks);
    settings.SetCollControlEnabled(true);
    vxRovanProximityDetectionParameters distances;
    distances.SetThreshold(nearMiss);
    settings.SetToolPartsSafetyDistances(distances);
    settings.SetProximityDetectionEnabled(nearMiss != 0);
    settings.SetSimulationMetrics(rovan::SharedSettings::TimeBased); // as fast as the machine, and evenly
    settings.SetBgType(mmedia::vxOpenGLBackgroundImage::Color);
    settings.SetBgColor({0.94F, 0.95F, 0.97F});
    return settings;
}

struct Speed
{
    const char* name;
    short number; ///< for the simulation
};

constexpr std::array Speeds = {Speed{"speed 1/10", -7},
                               Speed{"speed 1/2", -2},
                               Speed{"real speed", 0},
                               Speed{"speed x 2", 1},
                               Speed{"speed x 4", 2},
                               Speed{"speed x 16", 4},
                               Speed{"speed x 64", 6}};
constexpr int RealSpeed = 2; // its place among them

constexpr std::array NearMisses = {0.0, 0.5, 1.0, 2.0, 5.0, 10.0}; // in mm
constexpr int UsualNearMiss = 4;

/// The component that touches is the object itself or, of a tool, a part.
std::string Name(const misc::vxstring& object, const misc::vxstring& component)
{
    constexpr std::pair<const char*, const char*> ToolParts[] = {
        {"Flute Part", "cutting part"}, {"Shaft Part", "shank"}, {"Arbor Part", "arbor"}, {"Holder Part", "holder"}};
    for (const auto& [id, name] : ToolParts)
        if (component.ToAscii().find(id) != std::string::npos)
            return name + (" of " + object.ToAscii());
    return object.ToAscii();
}

/// While it lives, contacts don't come into the list: a run has told of them, or nobody wants to know.
class LookingBack
{
public:
    explicit LookingBack(bool& isLookingBack) : m_isLookingBack(isLookingBack) { m_isLookingBack = true; }
    ~LookingBack() { m_isLookingBack = false; }
    LookingBack(const LookingBack&) = delete;
    LookingBack& operator=(const LookingBack&) = delete;

private:
    bool& m_isLookingBack;
};

/// While it lives, a message tells what takes so long, and other buttons do nothing.
class WaitMessage
{
public:
    WaitMessage(GtkWidget* window, const char* text)
        : m_message(gtk_message_dialog_new(GTK_WINDOW(window), GTK_DIALOG_MODAL, GTK_MESSAGE_INFO, GTK_BUTTONS_NONE,
                                           "%s", text))
    {
        g_signal_connect(m_message, "delete-event", G_CALLBACK(gtk_true), nullptr); // the user can't close it
        gtk_widget_show_now(m_message);
        HandleEvents(); // or a dialogue that the user has just closed would stay on the screen
    }
    ~WaitMessage()
    {
        HandleEvents(); // what he has clicked meanwhile does nothing as long as the message is there
        gtk_widget_destroy(m_message);
    }
    WaitMessage(const WaitMessage&) = delete;
    WaitMessage& operator=(const WaitMessage&) = delete;

private:
    static void HandleEvents()
    {
        while (gtk_events_pending() != FALSE)
            gtk_main_iteration();
    }

    GtkWidget* m_message;
};

} // namespace

Viewer::Viewer()
{
    gtk_window_set_default_size(GTK_WINDOW(m_window), 1280, 800);
    gtk_window_set_title(GTK_WINDOW(m_window), "Machine viewer");
    // The window stays until the end, since the simulation shows itself there.
    g_signal_connect(m_window,
                     "delete-event",
                     G_CALLBACK(+[]
                                {
                                    gtk_main_quit();
                                    return TRUE;
                                }),
                     nullptr);

    GtkWidget* const panes = gtk_paned_new(GTK_ORIENTATION_HORIZONTAL);
    gtk_paned_pack1(GTK_PANED(panes), m_picture, TRUE, FALSE);
    gtk_paned_pack2(GTK_PANED(panes), BuildLists(), FALSE, FALSE);
    GtkWidget* const all = gtk_box_new(GTK_ORIENTATION_VERTICAL, 4);
    gtk_box_pack_start(GTK_BOX(all), panes, TRUE, TRUE, 0);
    gtk_box_pack_start(GTK_BOX(all), BuildButtons(), FALSE, FALSE, 4);
    gtk_container_add(GTK_CONTAINER(m_window), all);
    gtk_widget_show_all(m_window);
}

GtkWidget* Viewer::BuildButtons()
{
    GtkWidget* const buttons = gtk_box_new(GTK_ORIENTATION_HORIZONTAL, 4);
    AddButton(buttons, "Run", [this] { Run(); });
    AddButton(buttons, "Pause", [this] { m_simulation->PauseSimulation(); });
    AddButton(buttons, "Back", [this] { Step(&vxRovanFacade::GoToPrevMove); });
    AddButton(buttons, "Step", [this] { Step(&vxRovanFacade::GoToNextMove); });
    AddButton(buttons, "Restart", [this] { m_simulation->RestartSimulation(); });
    gtk_box_pack_start(GTK_BOX(buttons), BuildSpeeds(), FALSE, FALSE, 0);
    gtk_scale_set_draw_value(GTK_SCALE(m_slider), FALSE);
    gtk_box_pack_start(GTK_BOX(buttons), m_slider, TRUE, TRUE, 8);
    Connect(m_slider, "value-changed", [this] { GoToSlider(); });
    AddSwitch(buttons, "Stop at the first crash", m_stopsAtCrash, [this] { m_stopsAtCrash = !m_stopsAtCrash; });
    AddSwitch(buttons, "Follow the tool", false, [this] { FollowTool(!m_followed); });
    AddButton(buttons, "Fit", [this] { m_simulation->GetViewService().FitToScreen(); });
    AddButton(buttons, "Save", [this] { Save(); });
    AddButton(buttons, "Present", [this] { Present(); });
    AddButton(buttons, "Film", [this] { SwitchFilm(); });
    return buttons;
}

GtkWidget* Viewer::BuildSpeeds()
{
    for (const Speed& speed : Speeds)
        gtk_combo_box_text_append_text(GTK_COMBO_BOX_TEXT(m_speeds), speed.name);
    gtk_combo_box_set_active(GTK_COMBO_BOX(m_speeds), RealSpeed);
    Connect(m_speeds, "changed", [this] { ChooseSpeed(); });
    return m_speeds;
}

GtkWidget* Viewer::BuildNearMisses()
{
    for (const double distance : NearMisses)
    {
        std::array<char, 64> text{};
        std::snprintf(text.data(),
                      text.size(),
                      distance == 0 ? "Near misses: ignored" : "Near misses: closer than %g mm",
                      distance);
        gtk_combo_box_text_append_text(GTK_COMBO_BOX_TEXT(m_nearMisses), text.data());
    }
    gtk_combo_box_set_active(GTK_COMBO_BOX(m_nearMisses), UsualNearMiss);
    Connect(m_nearMisses, "changed", [this] { Start(); });
    return m_nearMisses;
}

/// Where the axes stand, what the toolpath shows, the programme, and what goes wrong.
GtkWidget* Viewer::BuildLists()
{
    GtkWidget* const lists = gtk_box_new(GTK_ORIENTATION_VERTICAL, 8);
    gtk_widget_set_size_request(lists, 380, -1);
    gtk_label_set_xalign(GTK_LABEL(m_axes), 0);
    PangoAttrList* const evenLetters = pango_attr_list_new();
    pango_attr_list_insert(evenLetters, pango_attr_family_new("monospace"));
    gtk_label_set_attributes(GTK_LABEL(m_axes), evenLetters);
    pango_attr_list_unref(evenLetters);
    gtk_box_pack_start(GTK_BOX(lists), m_axes, FALSE, FALSE, 0);
    gtk_box_pack_start(GTK_BOX(lists), m_toolpathColours.GetWidget(), FALSE, FALSE, 0);
    gtk_box_pack_start(GTK_BOX(lists), MakeScrollable(m_programme.GetWidget()), TRUE, TRUE, 0);
    gtk_box_pack_start(GTK_BOX(lists), BuildNearMisses(), FALSE, FALSE, 0);
    gtk_box_pack_start(GTK_BOX(lists), MakeScrollable(m_events.GetWidget()), TRUE, TRUE, 0);
    return lists;
}

void Viewer::Load(const char* machine, const char* programme)
{
    m_machineFile = machine;
    m_job = ReadJob(programme, machine);
    Start();
    m_programme.Show(programme, m_simulation->GetOperations());

    // The simulation, and all that its user does in the picture, goes on whenever this can be read.
    g_unix_fd_add_full(G_PRIORITY_DEFAULT_IDLE, platform::GetMessageDescriptor(), G_IO_IN, OnMessages, this, nullptr);
    constexpr guint FrameInterval = 40; // in milliseconds
    g_timeout_add(FrameInterval, OnFrame, this);
}

/// Also when the user has chosen another distance for near misses, which the simulation takes only at its start.
void Viewer::Start()
{
    const bool isFollowing = std::exchange(m_followed, {}).has_value();
    m_hasCrashed = false;
    m_events.Forget([](const Event&) { return true; });
    vxRovanFacade::Destroy();
    GdkWindow* const picture = gtk_widget_get_window(m_picture);
    gdk_window_ensure_native(picture);
    gdk_display_sync(gdk_window_get_display(picture));
    const double nearMiss =
        NearMisses.at(static_cast<std::size_t>(gtk_combo_box_get_active(GTK_COMBO_BOX(m_nearMisses))));
    m_simulation = vxRovanFacade::Create(static_cast<vxRovanFacade::Window>(gdk_x11_window_get_xid(picture)),
                                         ChooseSettings(m_units == Metric ? nearMiss : nearMiss / 25.4),
                                         0);
    m_simulation->RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(this));
    m_simulation->EnableVerification(true); // the stock is cut along
    m_simulation->LoadMachineDefinition(m_machineFile, nullptr);
    m_units = m_simulation->GetCurrentMachineDefinitionUnits();
    m_simulation->LoadSimulation(m_job, nullptr, {});
    ChooseSpeed();
    m_toolpathColours.Show(*m_simulation);
    m_simulation->GetViewService().FitToScreen();
    if (isFollowing)
        FollowTool(true);
}

gboolean Viewer::OnMessages(gint, GIOCondition, gpointer self)
{
    Viewer& viewer = *static_cast<Viewer*>(self);
    Try(viewer.m_window,
        [&]
        {
            viewer.m_isIdle = viewer.m_simulation->GetSimulationStatus() != vxRovanSimulationStatus::Running;
            platform::HandleMessages();
            if (const auto crash = std::exchange(viewer.m_firstCrash, {}))
                viewer.GoTo(*crash);
        });
    viewer.m_isIdle = false;
    return G_SOURCE_CONTINUE;
}

// What happens in the simulation

/// A contact before there is a programme has no place in it.
Viewer::Event Viewer::Describe(EventList::Kind kind, const std::string& what, OperationIterator operation,
                               MoveIterator move, double fraction, double depth) const
{
    if (m_simulation->IsMoveListEmpty())
        return {kind, what, {}};
    return {kind,
            "operation " + std::to_string(operation->GetOperationNumber()) + ", move " +
                std::to_string(move->GetBlockNr()) + ": " + what,
            EventList::Place{operation, move, fraction, depth}};
}

/// The programme stays where it is while the user drags the tool in the picture. What that touches is red there, and
/// tells nothing of the programme.
bool Viewer::IsDragging(MoveIterator move, double fraction) const
{
    return m_isIdle && move.IsValid() && m_shownPlace == std::pair(move->GetBlockNr(), fraction);
}

void Viewer::OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                              const double& fraction)
{
    if (IsDragging(move, fraction))
        return;
    const std::string what = Name(event.GetFirstObjectId(), event.GetFirstObjectCollidingComponentId()) + " hits " +
                             Name(event.GetSecondObjectId(), event.GetSecondObjectCollidingComponentId());
    const double depth = event.GetLeftMargin();
    const Event crash = Describe(EventList::Kind::Crash, what, operation, move, fraction, depth);
    if (m_isLookingBack)
    {
        m_depths[crash.text] = depth;
        return;
    }
    m_events.Add(crash);
    if (m_simulation->GetSimulationStatus() != vxRovanSimulationStatus::Running || std::exchange(m_hasCrashed, true) ||
        !m_stopsAtCrash)
        return;
    m_simulation->PauseSimulation();
    m_firstCrash = crash;
}

void Viewer::OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                              const double& fraction)
{
    if (IsDragging(move, fraction))
        return;
    const std::string what = Name(event.GetFirstObjectId(), event.GetFirstObjectCollidingComponentId()) +
                             " comes close to " +
                             Name(event.GetSecondObjectId(), event.GetSecondObjectCollidingComponentId());
    const Event nearMiss = Describe(EventList::Kind::NearMiss, what, operation, move, fraction);
    if (m_isLookingBack)
        m_depths[nearMiss.text] = 0;
    else
        m_events.Add(nearMiss);
}

/// Comes at the end of the programme, and tells of all that was cut since its start.
void Viewer::OnGougeReport(vxRovanDeviationReport& report)
{
    m_events.Forget([](const Event& event) { return event.kind == EventList::Kind::Gouge; });
    for (const Gouge& gouge : ListGouges(*m_simulation, report))
        m_events.Add(Describe(EventList::Kind::Gouge, gouge.text, gouge.operation, gouge.move));
}

void Viewer::OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/)
{
    m_events.Add(Describe(EventList::Kind::Limit,
                          "axis " + axis.ToAscii() + " can't go there",
                          m_simulation->GetCurrentOperation(),
                          m_simulation->GetCurrentMove()));
}

void Viewer::OnWarningMessage(const misc::vxWarningMessage& warning)
{
    constexpr std::uint64_t Pick = 1300; // of a point on the toolpath, to which the simulation goes
    const misc::vxstring boxPrefix = vxRovanUtils::GetDefaultMessageBoxLogPrefix();
    if (warning.kind == 0 && warning.message.View().starts_with(boxPrefix)) // other lines of the log aren't for users
        m_events.Add({EventList::Kind::Warning, warning.message.Mid(boxPrefix.size()).ToAscii(), {}});
    else if (warning.kind != 0 && warning.kind != Pick)
        m_events.Add({EventList::Kind::Warning, warning.message.ToAscii(), {}});
}

void Viewer::OnSimulationError(misc::vxException error)
{
    m_events.Add({EventList::Kind::Error, error.GetMessageWithHistory().ToAscii(), {}});
    m_simulation->PauseSimulation();
}

void Viewer::OnBeginRestart()
{
    m_events.Forget([](const Event& event) { return event.place.has_value(); });
    m_hasCrashed = false;
}

// What the user sees

gboolean Viewer::OnFrame(gpointer self)
{
    Viewer& viewer = *static_cast<Viewer*>(self);
    if (std::exchange(viewer.m_hasMoved, false))
        Try(viewer.m_window, [&] { viewer.ShowPosition(); });
    return G_SOURCE_CONTINUE;
}

std::string Viewer::WriteAxisValues() const
{
    constexpr int AxesInLine = 3;
    std::string values;
    for (int count = 0; const vxRovanAxis& axis : m_simulation->GetAvailableAxes())
    {
        std::array<char, 64> text{};
        const std::string name = axis.GetAxisName().ToAscii();
        std::snprintf(text.data(), text.size(), "%-3s%9.3f  ", name.c_str(), m_simulation->GetAxisValue(name.c_str()));
        values += (count != 0 && count % AxesInLine == 0 ? "\n" : "") + std::string(text.data());
        ++count;
    }
    return values;
}

void Viewer::ShowPosition()
{
    double fraction = 1;
    const MoveIterator move = m_simulation->GetCurrentMove(fraction);
    m_shownPlace = {move->GetBlockNr(), fraction};
    m_programme.Mark(move->GetBlockNr());

    gtk_label_set_text(GTK_LABEL(m_axes), WriteAxisValues().c_str());

    m_isSliderMoving = true;
    gtk_range_set_value(GTK_RANGE(m_slider), m_simulation->GetSimulationProgression(*move, fraction));
    m_isSliderMoving = false;
}

// What the user does

void Viewer::ChooseSpeed()
{
    const int chosen = gtk_combo_box_get_active(GTK_COMBO_BOX(m_speeds));
    m_simulation->SetSimulationSpeed(Speeds.at(static_cast<std::size_t>(chosen)).number);
}

void Viewer::Run()
{
    if (m_simulation->GetSimulationStatus() != vxRovanSimulationStatus::Running)
        ReturnToProgramme();
    m_simulation->RunSimulation(true);
}

/// The user may have taken the tool elsewhere. The way back is none of the next move, where it would tell of crashes.
void Viewer::ReturnToProgramme()
{
    const LookingBack silence(m_isLookingBack);
    double fraction = 1;
    const MoveIterator move = m_simulation->GetCurrentMove(fraction);
    m_simulation->SetCurrentMoveBySimulationProgression(m_simulation->GetSimulationProgression(*move, fraction));
}

void Viewer::Step(void (vxRovanFacade::*step)())
{
    m_simulation->PauseSimulation();
    ReturnToProgramme();
    (m_simulation->*step)();
}

void Viewer::GoToSlider()
{
    if (m_isSliderMoving)
        return;
    m_simulation->PauseSimulation();
    m_simulation->SetCurrentMoveBySimulationProgression(gtk_range_get_value(GTK_RANGE(m_slider)));
}

void Viewer::GoTo(const Event& event)
{
    if (!event.place)
        return;
    m_simulation->PauseSimulation();
    if (event.kind == EventList::Kind::Crash || event.kind == EventList::Kind::NearMiss)
        GoToContact(event);
    else
        m_simulation->SetCurrentMove(event.place->operation, event.place->move);
}

/// A contact is told at the end of its move, but has begun on the way there. The way up to a place within the move is
/// looked at like any other. So halving it again and again leads to where the contact gets as deep as it was told.
void Viewer::GoToContact(const Event& contact)
{
    const auto& [operation, move, fraction, depth] = *contact.place;
    const auto touchesAt = [&](double part)
    {
        m_depths.clear();
        m_simulation->SetCurrentMoveBySimulationProgression(m_simulation->GetSimulationProgression(*move, part));
        const auto told = m_depths.find(contact.text);
        return told != m_depths.end() && told->second >= depth;
    };
    const auto find = [&]
    {
        m_simulation->SetCurrentMove(operation, move);
        if (move->GetBlockNr() == operation->GetComplexMoveListBegin()->GetBlockNr())
        {
            // The first move of an operation has no places on its way. What it hits is red once it has been made again.
            m_simulation->GoToPrevMove();
            if (m_simulation->GetCurrentMove()->GetBlockNr() != move->GetBlockNr()) // else the programme begins with it
                m_simulation->GoToNextMove();
            return;
        }
        double free = 0;
        double touching = fraction;
        for (int halvings = 0; halvings < 12; ++halvings)
        {
            const double middle = (free + touching) / 2;
            (touchesAt(middle) ? touching : free) = middle;
        }
        touchesAt(touching);
    };

    const LookingBack silence(m_isLookingBack);
    const bool isDrawing = m_simulation->SetAutomaticRenderingScene(false, false, false);
    const auto draw = [&] { m_simulation->SetAutomaticRenderingScene(isDrawing, false, true); };
    try
    {
        find();
    }
    catch (...)
    {
        draw(); // else the picture would stay as it is from now on
        throw;
    }
    draw();
}

/// @returns an empty name when the user doesn't want to
std::string Viewer::AskForFile(const char* title, const char* name) const
{
    GtkFileChooserNative* const dialog =
        gtk_file_chooser_native_new(title, GTK_WINDOW(m_window), GTK_FILE_CHOOSER_ACTION_SAVE, nullptr, nullptr);
    gtk_file_chooser_set_do_overwrite_confirmation(GTK_FILE_CHOOSER(dialog), TRUE);
    gtk_file_chooser_set_current_name(GTK_FILE_CHOOSER(dialog), name);
    std::string file;
    if (gtk_native_dialog_run(GTK_NATIVE_DIALOG(dialog)) == GTK_RESPONSE_ACCEPT)
    {
        char* const chosen = gtk_file_chooser_get_filename(GTK_FILE_CHOOSER(dialog));
        file = chosen;
        g_free(chosen);
    }
    g_object_unref(dialog);
    return file;
}

void Viewer::Save()
{
    if (const std::string file = AskForFile("Save the job without its machine", "job.sim"); !file.empty())
        vxRovanSerializationServices::SaveSimulationObject(m_job, file);
}

/// For somebody who has none of this software.
void Viewer::Present()
{
    m_simulation->PauseSimulation(); // where the user has seen what he wants to show
    const std::string file = AskForFile("Save a program that shows all this", "presentation");
    if (file.empty())
        return;
    const WaitMessage message(m_window, "Writing the presentation...");
    m_simulation->SaveAsExe(file, false, {});
}

/// Records what the picture shows until it is called again.
void Viewer::SwitchFilm()
{
    constexpr unsigned int FramesPerSecond = 25;
    constexpr unsigned int AnyPlayer = 0xFFFFFFFF; // takes its format
    vxIRovanViewService& view = m_simulation->GetViewService();
    if (view.CaptureInProgress())
        view.EndVideoCapture();
    else if (const std::string file = AskForFile("Record a film", "machine.mp4"); !file.empty())
        view.StartVideoCapture(file, FramesPerSecond, AnyPlayer);
}

/// Shows the tool and all that it may hit around it, from where the user looks at the machine. Or it shows all again.
void Viewer::FollowTool(bool isOn)
{
    constexpr float Surroundings = 2; // as many times the tool and the part
    m_followed.reset();
    if (isOn)
        m_followed = FindToolTip(*m_simulation);
    vxIRovanViewService& view = m_simulation->GetViewService();
    const unsigned int animation = view.GetAnimationLength();
    view.SetAnimationLength(0);
    const bool isDrawing = m_simulation->SetAutomaticRenderingScene(false, false, false); // but only the result
    if (isOn)
    {
        vxRovanView camera = view.GetCurrentView();
        const auto toolpath = view.GetObjectGroupVisualState(ObjectGroupType::Toolpath);
        view.SetObjectGroupVisualState(ObjectGroupType::Toolpath, ObjectGroupVisualState::Hidden); // it leads far away
        view.EnableToolFocus(true);
        const vxRovanView tool = view.GetCurrentView();
        view.EnableToolFocus(false); // since it would turn with the tool
        view.SetObjectGroupVisualState(ObjectGroupType::Toolpath, toolpath);
        camera.SetViewPoint(*m_followed + (camera.GetViewPoint() - camera.GetSceneCenter()));
        camera.SetSceneCenter(*m_followed);
        view.SetCurrentView(camera);
        view.SetZoom(Surroundings * (tool.GetOrthoRight() - tool.GetOrthoLeft()));
    }
    view.EnableGeometries(true, isOn); // seen through
    view.EnableMachineHousing(!isOn, false, false);
    m_simulation->SetAutomaticRenderingScene(isDrawing, false, true);
    view.SetAnimationLength(animation);
    if (!isOn)
        view.FitToScreen();
}

/// The picture goes along with the tool that it follows.
void Viewer::OnChangedToolPathPosition()
{
    m_hasMoved = true;
    if (!m_followed || m_simulation->GetCurrentOperation()->GetToolsCount() == 0)
        return;
    const vxRovanFacade::Point tip = FindToolTip(*m_simulation);
    const vxRovanFacade::Point way = tip - *std::exchange(m_followed, tip);
    vxIRovanViewService& view = m_simulation->GetViewService();
    vxRovanView camera = view.GetCurrentView();
    camera.SetViewPoint(camera.GetViewPoint() + way);
    camera.SetSceneCenter(camera.GetSceneCenter() + way);
    const bool isDrawing = m_simulation->SetAutomaticRenderingScene(false, false, false); // which comes after this
    view.SetCurrentView(camera);
    m_simulation->SetAutomaticRenderingScene(isDrawing, true, false);
}
