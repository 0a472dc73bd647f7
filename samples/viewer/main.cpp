// Shows a machine in a window and lets its user run, stop and step a programme. The list tells what goes wrong; a click
// on a line goes there. The machine is drawn and handled by the component, in a part of the window that it is given.

#include "../simulate/Programme.h"

#include <rovan/host/vxRovanFacade.h>

#include <platform/messages.h>

#include <gdk/gdkx.h>
#include <glib-unix.h>
#include <gtk/gtk.h>

#include <functional>
#include <set>
#include <string>
#include <vector>

namespace
{

/// GTK passes no exception on, so each call from it ends here.
void Try(GtkWidget* window, const std::function<void()>& action)
{
    std::string error;
    try
    {
        action();
        return;
    }
    catch (const misc::vxException& exception)
    {
        error = exception.GetMessageWithHistory().ToAscii();
    }
    catch (const std::exception& exception)
    {
        error = exception.what();
    }
    GtkWidget* const dialog = gtk_message_dialog_new(
        GTK_WINDOW(window), GTK_DIALOG_MODAL, GTK_MESSAGE_ERROR, GTK_BUTTONS_CLOSE, "%s", error.c_str());
    gtk_dialog_run(GTK_DIALOG(dialog));
    gtk_widget_destroy(dialog);
}

class Viewer final : public vxRovanPluginNotificationHandler
{
public:
    Viewer()
    {
        gtk_window_set_default_size(GTK_WINDOW(m_window), 1200, 800);
        gtk_window_set_title(GTK_WINDOW(m_window), "Machine viewer");
        g_signal_connect(m_window, "destroy", G_CALLBACK(gtk_main_quit), nullptr);

        GtkWidget* const buttons = gtk_box_new(GTK_ORIENTATION_HORIZONTAL, 4);
        AddButton(buttons, "Run", [this] { m_simulation->RunSimulation(true); });
        AddButton(buttons, "Pause", [this] { m_simulation->PauseSimulation(); });
        AddButton(buttons, "Back", [this] { m_simulation->GoToPrevMove(); });
        AddButton(buttons, "Step", [this] { m_simulation->GoToNextMove(); });
        AddButton(buttons, "Restart", [this] { m_simulation->RestartSimulation(); });
        AddButton(buttons, "Fit", [this] { m_simulation->GetViewService().FitToScreen(); });
        AddButton(buttons, "Tool", [this] { SwitchToolFocus(); });
        gtk_scale_set_draw_value(GTK_SCALE(m_slider), FALSE);
        gtk_box_pack_start(GTK_BOX(buttons), m_slider, TRUE, TRUE, 8);
        Connect(m_slider, "value-changed", [this] { GoToSlider(); });

        GtkWidget* const scrolled = gtk_scrolled_window_new(nullptr, nullptr);
        gtk_container_add(GTK_CONTAINER(scrolled), m_events);
        gtk_widget_set_size_request(scrolled, 320, -1);
        g_signal_connect(m_events, "row-activated", G_CALLBACK(OnRowActivated), this);
        gtk_list_box_set_activate_on_single_click(GTK_LIST_BOX(m_events), TRUE);

        GtkWidget* const panes = gtk_paned_new(GTK_ORIENTATION_HORIZONTAL);
        gtk_paned_pack1(GTK_PANED(panes), m_picture, TRUE, FALSE);
        gtk_paned_pack2(GTK_PANED(panes), scrolled, FALSE, FALSE);
        GtkWidget* const all = gtk_box_new(GTK_ORIENTATION_VERTICAL, 4);
        gtk_box_pack_start(GTK_BOX(all), panes, TRUE, TRUE, 0);
        gtk_box_pack_start(GTK_BOX(all), buttons, FALSE, FALSE, 4);
        gtk_container_add(GTK_CONTAINER(m_window), all);
        gtk_widget_show_all(m_window);
    }

    /// The window must be on the screen.
    void Load(const char* machineFile, const char* programmeFile)
    {
        GdkWindow* const picture = gtk_widget_get_window(m_picture);
        gdk_window_ensure_native(picture);
        gdk_display_sync(gdk_window_get_display(picture));

        vxRovanStartUpParams settings;
        vxRovanCollisionDetectionParameters checks;
        checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
        settings.SetCollisionDetectionParameters(checks);
        settings.SetCollControlEnabled(true);
        settings.SetBgType(mmedia::vxOpenGLBackgroundImage::Color);
        settings.SetBgColor({0.94F, 0.95F, 0.97F});
        m_simulation =
            vxRovanFacade::Create(static_cast<vxRovanFacade::Window>(gdk_x11_window_get_xid(picture)), settings, 0);
        m_simulation->RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(this));
        m_simulation->EnableVerification(true); // the stock is cut along
        m_simulation->LoadMachineDefinition(machineFile, nullptr);
        m_simulation->LoadOperations(
            ReadProgramme(programmeFile, machineFile), measures::vxUnitsFactory::Metric, nullptr, nullptr);
        m_simulation->GetViewService().FitToScreen();

        // The simulation, and all that its user does in the picture, goes on whenever this can be read.
        g_unix_fd_add_full(
            G_PRIORITY_DEFAULT_IDLE, platform::GetMessageDescriptor(), G_IO_IN, OnMessages, this, nullptr);
    }

    [[nodiscard]] GtkWidget* GetWindow() const noexcept { return m_window; }

    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& /*fraction*/) override
    {
        AddEvent(operation, move, event.GetFirstObjectId().ToAscii() + " hits " + event.GetSecondObjectId().ToAscii());
    }
    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/) override
    {
        AddEvent(m_simulation->GetCurrentOperation(),
                 m_simulation->GetCurrentMove(),
                 "axis " + axis.ToAscii() + " can't go there");
    }
    void OnChangedToolPathPosition() override { MoveSlider(); }

private:
    struct Event
    {
        OperationIterator operation;
        MoveIterator move;
    };

    void Connect(GtkWidget* widget, const char* signal, std::function<void()> action)
    {
        struct Action
        {
            GtkWidget* window;
            std::function<void()> action;
        };
        g_signal_connect_data(
            widget,
            signal,
            G_CALLBACK(+[](GtkWidget*, gpointer data)
                       { Try(static_cast<Action*>(data)->window, static_cast<Action*>(data)->action); }),
            new Action{m_window, std::move(action)},
            [](gpointer data, GClosure*) { delete static_cast<Action*>(data); },
            GConnectFlags{});
    }

    void AddButton(GtkWidget* box, const char* text, std::function<void()> action)
    {
        GtkWidget* const button = gtk_button_new_with_label(text);
        gtk_box_pack_start(GTK_BOX(box), button, FALSE, FALSE, 0);
        Connect(button, "clicked", std::move(action));
    }

    void AddEvent(OperationIterator operation, MoveIterator move, const std::string& what)
    {
        const std::string text = "operation " + std::to_string(operation->GetOperationNumber()) + ", move " +
                                 std::to_string(move->GetBlockNr()) + ": " + what;
        if (!m_texts.insert(text).second)
            return; // the simulation comes by a second time
        m_places.push_back({operation, move});
        GtkWidget* const label = gtk_label_new(text.c_str());
        gtk_label_set_xalign(GTK_LABEL(label), 0);
        gtk_container_add(GTK_CONTAINER(m_events), label);
        gtk_widget_show_all(m_events);
    }

    static void OnRowActivated(GtkListBox*, GtkListBoxRow* row, gpointer viewer)
    {
        auto& self = *static_cast<Viewer*>(viewer);
        Try(self.m_window,
            [&]
            {
                const Event event = self.m_places.at(static_cast<std::size_t>(gtk_list_box_row_get_index(row)));
                self.m_simulation->PauseSimulation();
                self.m_simulation->SetCurrentMove(event.operation, event.move);
            });
    }

    static gboolean OnMessages(gint, GIOCondition, gpointer viewer)
    {
        Try(static_cast<Viewer*>(viewer)->m_window, [] { platform::HandleMessages(); });
        return G_SOURCE_CONTINUE;
    }

    /// The picture goes along with the tool, without the machine around it, or shows all again.
    void SwitchToolFocus()
    {
        vxIRovanViewService& view = m_simulation->GetViewService();
        view.EnableToolFocus(!view.IsToolFocusEnabled());
    }

    void GoToSlider()
    {
        if (m_isSliderMoving || m_simulation == nullptr)
            return;
        m_simulation->PauseSimulation();
        m_simulation->SetCurrentMoveBySimulationProgression(gtk_range_get_value(GTK_RANGE(m_slider)));
    }

    void MoveSlider()
    {
        m_isSliderMoving = true;
        gtk_range_set_value(GTK_RANGE(m_slider),
                            m_simulation->GetSimulationProgression(*m_simulation->GetCurrentMove(), 1));
        m_isSliderMoving = false;
    }

    GtkWidget* m_window = gtk_window_new(GTK_WINDOW_TOPLEVEL);
    GtkWidget* m_picture = gtk_drawing_area_new();
    GtkWidget* m_events = gtk_list_box_new();
    GtkWidget* m_slider = gtk_scale_new_with_range(GTK_ORIENTATION_HORIZONTAL, 0, 1, 0.001);
    bool m_isSliderMoving = false; ///< by the simulation
    std::vector<Event> m_places;   ///< of the lines in the list
    std::set<std::string> m_texts;
    vxRovanFacade* m_simulation = nullptr;
};

} // namespace

int main(int argc, char** argv)
{
    gdk_set_allowed_backends("x11"); // only there can one program draw in a part of another's window
    if (!gtk_init_check(&argc, &argv) || argc != 3)
    {
        std::fprintf(stderr, "usage: viewer machine.xml programme.txt, on an X11 screen\n");
        return 2;
    }
    Viewer viewer;
    Try(viewer.GetWindow(), [&] { viewer.Load(argv[1], argv[2]); });
    gtk_main();
    vxRovanFacade::Destroy();
    return 0;
}
