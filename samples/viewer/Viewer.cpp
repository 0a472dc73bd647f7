#include "Viewer.h"

#include "widgets.h"

#include <rovan/simulationfile/vxRovanSerializationServices.h>

#include <platform/messages.h>

#include <gdk/gdkx.h>
#include <glib-unix.h>

#include <array>
#include <cstdio>
#include <string_view>

namespace
{

/// Looks for collisions all the way of each move, and tells which part of a tool it was.
vxRovanStartUpParams ChooseSettings()
{
    vxRovanStartUpParams settings;
    vxRovanCollisionDetectionParameters checks;
    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    checks.SetObjectComponentsCollisionDetailsComputingEnabled(true);
    settings.SetCollisionDetectionParameters(checks);
    settings.SetCollControlEnabled(true);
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

} // namespace

Viewer::Viewer()
{
    gtk_window_set_default_size(GTK_WINDOW(m_window), 1280, 800);
    gtk_window_set_title(GTK_WINDOW(m_window), "Machine viewer");
    g_signal_connect(m_window, "destroy", G_CALLBACK(gtk_main_quit), nullptr);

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
    AddButton(buttons, "Run", [this] { m_simulation->RunSimulation(true); });
    AddButton(buttons, "Pause", [this] { m_simulation->PauseSimulation(); });
    AddButton(buttons, "Back", [this] { m_simulation->GoToPrevMove(); });
    AddButton(buttons, "Step", [this] { m_simulation->GoToNextMove(); });
    AddButton(buttons, "Restart", [this] { m_simulation->RestartSimulation(); });
    gtk_box_pack_start(GTK_BOX(buttons), BuildSpeeds(), FALSE, FALSE, 0);
    gtk_scale_set_draw_value(GTK_SCALE(m_slider), FALSE);
    gtk_box_pack_start(GTK_BOX(buttons), m_slider, TRUE, TRUE, 8);
    Connect(m_slider, "value-changed", [this] { GoToSlider(); });
    AddSwitch(buttons, "Stop at the first crash", m_stopsAtCrash, [this] { m_stopsAtCrash = !m_stopsAtCrash; });
    AddSwitch(buttons,
              "Follow the tool",
              false,
              [this] { FollowTool(!m_simulation->GetViewService().IsToolFocusEnabled()); });
    AddButton(buttons, "Fit", [this] { m_simulation->GetViewService().FitToScreen(); });
    AddButton(buttons, "Save", [this] { Save(); });
    AddButton(buttons, "Present", [this] { Present(); });
    AddButton(buttons, "Film", [this] { SwitchFilm(); });
    return buttons;
}

GtkWidget* Viewer::BuildSpeeds()
{
    GtkWidget* const speeds = gtk_combo_box_text_new();
    for (const Speed& speed : Speeds)
        gtk_combo_box_text_append_text(GTK_COMBO_BOX_TEXT(speeds), speed.name);
    gtk_combo_box_set_active(GTK_COMBO_BOX(speeds), RealSpeed);
    Connect(speeds,
            "changed",
            [this, speeds]
            {
                const int chosen = gtk_combo_box_get_active(GTK_COMBO_BOX(speeds));
                m_simulation->SetSimulationSpeed(Speeds.at(static_cast<std::size_t>(chosen)).number);
            });
    return speeds;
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
    gtk_box_pack_start(GTK_BOX(lists), MakeScrollable(m_events.GetWidget()), TRUE, TRUE, 0);
    return lists;
}

void Viewer::Load(const char* machine, const char* programme)
{
    GdkWindow* const picture = gtk_widget_get_window(m_picture);
    gdk_window_ensure_native(picture);
    gdk_display_sync(gdk_window_get_display(picture));
    m_simulation =
        vxRovanFacade::Create(static_cast<vxRovanFacade::Window>(gdk_x11_window_get_xid(picture)), ChooseSettings(), 0);
    m_simulation->RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(this));
    m_simulation->EnableVerification(true); // the stock is cut along
    m_simulation->LoadMachineDefinition(machine, nullptr);
    m_job = ReadJob(programme, machine);
    m_simulation->LoadSimulation(m_job, nullptr, {});
    m_toolpathColours.Show(*m_simulation);
    m_simulation->GetViewService().FitToScreen();
    if (std::string_view(programme).ends_with(".sim"))
        m_programme.Show(m_simulation->GetOperations());
    else
        m_programme.Show(programme);

    // The simulation, and all that its user does in the picture, goes on whenever this can be read.
    g_unix_fd_add_full(G_PRIORITY_DEFAULT_IDLE, platform::GetMessageDescriptor(), G_IO_IN, OnMessages, this, nullptr);
    constexpr guint FrameInterval = 40; // in milliseconds
    g_timeout_add(FrameInterval, OnFrame, this);
}

gboolean Viewer::OnMessages(gint, GIOCondition, gpointer self)
{
    Viewer& viewer = *static_cast<Viewer*>(self);
    Try(viewer.m_window,
        [&]
        {
            platform::HandleMessages();
            if (const auto crash = std::exchange(viewer.m_firstCrash, {}))
                viewer.GoToContact(*crash);
        });
    return G_SOURCE_CONTINUE;
}

// What happens in the simulation

/// A contact before there is a programme has no place in it.
Viewer::Event Viewer::Describe(const std::string& what, OperationIterator operation, MoveIterator move, double fraction,
                               double depth) const
{
    if (m_simulation->IsMoveListEmpty())
        return {what, {}};
    return {"operation " + std::to_string(operation->GetOperationNumber()) + ", move " +
                std::to_string(move->GetBlockNr()) + ": " + what,
            EventList::Place{operation, move, fraction, depth}};
}

void Viewer::OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                              const double& fraction)
{
    const std::string what = Name(event.GetFirstObjectId(), event.GetFirstObjectCollidingComponentId()) + " hits " +
                             Name(event.GetSecondObjectId(), event.GetSecondObjectCollidingComponentId());
    const double depth = event.GetLeftMargin();
    const Event crash = Describe(what, operation, move, fraction, depth);
    m_depths[crash.text] = depth;
    m_events.Add(crash);
    if (m_simulation->GetSimulationStatus() != vxRovanSimulationStatus::Running || std::exchange(m_hasCrashed, true) ||
        !m_stopsAtCrash)
        return;
    m_simulation->PauseSimulation();
    m_firstCrash = crash;
}

void Viewer::OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/)
{
    m_events.Add(Describe("axis " + axis.ToAscii() + " can't go there",
                          m_simulation->GetCurrentOperation(),
                          m_simulation->GetCurrentMove()));
}

void Viewer::OnWarningMessage(const misc::vxWarningMessage& warning)
{
    constexpr std::uint64_t Pick = 1300;           // of a point on the toolpath, to which the simulation goes
    if (warning.kind != 0 && warning.kind != Pick) // 0 is a line of the log
        m_events.Add({"Warning: " + warning.message.ToAscii(), {}});
}

void Viewer::OnSimulationError(misc::vxException error)
{
    m_events.Add({"Error: " + error.GetMessageWithHistory().ToAscii(), {}});
    m_simulation->PauseSimulation();
}

void Viewer::OnBeginRestart()
{
    m_events.ForgetRun();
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
    m_programme.Mark(move->GetBlockNr());

    gtk_label_set_text(GTK_LABEL(m_axes), WriteAxisValues().c_str());

    m_isSliderMoving = true;
    gtk_range_set_value(GTK_RANGE(m_slider), m_simulation->GetSimulationProgression(*move, fraction));
    m_isSliderMoving = false;
}

// What the user does

void Viewer::GoToSlider()
{
    if (m_isSliderMoving)
        return;
    m_simulation->PauseSimulation();
    m_simulation->SetCurrentMoveBySimulationProgression(gtk_range_get_value(GTK_RANGE(m_slider)));
}

/// A contact is told at the end of its move, but has begun on the way there. The way up to a place within the move is
/// looked at like any other. So halving it again and again leads to where the contact gets as deep as it was told.
void Viewer::GoToContact(const Event& contact)
{
    if (!contact.place)
        return;
    const auto& [operation, move, fraction, depth] = *contact.place;
    const auto touchesAt = [&](double part)
    {
        m_depths.clear();
        m_simulation->SetCurrentMoveBySimulationProgression(m_simulation->GetSimulationProgression(*move, part));
        const auto told = m_depths.find(contact.text);
        return told != m_depths.end() && told->second >= depth;
    };
    m_simulation->PauseSimulation();
    const std::uint32_t number = move->GetBlockNr();
    if (number == operation->GetComplexMoveListBegin()->GetBlockNr() &&
        number == m_simulation->GetCurrentMove()->GetBlockNr())
    {
        // The first move of an operation has no places on its way, so what has hit there stays red.
        m_simulation->GetViewService().RenderScene();
        return;
    }
    const bool isDrawing = m_simulation->SetAutomaticRenderingScene(false, false, false);
    m_simulation->SetCurrentMove(operation, move);
    double free = 0;
    double touching = fraction;
    for (int halvings = 0; halvings < 12; ++halvings)
    {
        const double middle = (free + touching) / 2;
        (touchesAt(middle) ? touching : free) = middle;
    }
    touchesAt(touching);
    m_simulation->SetAutomaticRenderingScene(isDrawing, false, true);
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
    if (const std::string file = AskForFile("Save a program that shows all this", "presentation"); !file.empty())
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

/// The picture goes along with the tool, with all that it may hit around it. Or it shows all again.
void Viewer::FollowTool(bool isOn)
{
    constexpr float Surroundings = 2; // times what would be seen
    vxIRovanViewService& view = m_simulation->GetViewService();
    view.EnableToolFocus(isOn);
    view.EnableGeometries(true, isOn); // seen through
    view.EnableMachineHousing(!isOn, false, false);
    view.EnableFixture(true, false);
    if (!isOn)
        return;
    const vxRovanView camera = view.GetCurrentView();
    view.SetZoom(Surroundings * (camera.GetOrthoRight() - camera.GetOrthoLeft()));
}
