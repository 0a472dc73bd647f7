#pragma once

#include "../simulate/Programme.h"
#include "EventList.h"
#include "ProgrammeText.h"
#include "ToolpathColours.h"

#include <map>
#include <string>

/// A machine in a window, with a programme that its user runs, stops and steps through. The machine is drawn and
/// handled by the component, in a part of the window that it is given.
class Viewer final : public vxRovanPluginNotificationHandler
{
public:
    Viewer();

    [[nodiscard]] GtkWidget* GetWindow() const noexcept { return m_window; }

    /// The window must be on the screen.
    void Load(const char* machine, const char* programme);

private:
    using Event = EventList::Event;

    void Start();

    // The window
    GtkWidget* BuildButtons();
    GtkWidget* BuildSpeeds();
    GtkWidget* BuildNearMisses();
    GtkWidget* BuildLists();

    // What happens in the simulation
    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnGougeReport(vxRovanDeviationReport& report) override;
    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& kind) override;
    void OnWarningMessage(const misc::vxWarningMessage& warning) override;
    void OnSimulationError(misc::vxException error) override;
    void OnChangedToolPathPosition() override;
    void OnBeginRestart() override;
    [[nodiscard]] Event Describe(EventList::Kind kind, const std::string& what, OperationIterator operation,
                                 MoveIterator move, double fraction = 1, double depth = 0) const;

    [[nodiscard]] bool IsDragging(MoveIterator move, double fraction) const;

    // What the user does
    void ChooseSpeed();
    void Run();
    void ReturnToProgramme();
    void Step(void (vxRovanFacade::*step)());
    void GoToSlider();
    void GoTo(const Event& event);
    void GoToContact(const Event& contact);
    void FollowTool(bool isOn);
    void Save();
    void Present();
    void SwitchFilm();
    [[nodiscard]] std::string AskForFile(const char* title, const char* name) const;

    static gboolean OnMessages(gint descriptor, GIOCondition condition, gpointer self);
    static gboolean OnFrame(gpointer self);
    void ShowPosition();
    [[nodiscard]] std::string WriteAxisValues() const;

    vxRovanFacade* m_simulation = nullptr;
    std::string m_machineFile;
    vxRovanSimulation m_job;                                         ///< as it was loaded
    vxRovanFacade::Units m_units = measures::vxUnitsFactory::Metric; ///< of the machine's file

    GtkWidget* const m_window = gtk_window_new(GTK_WINDOW_TOPLEVEL);
    GtkWidget* const m_picture = gtk_drawing_area_new();
    GtkWidget* const m_slider = gtk_scale_new_with_range(GTK_ORIENTATION_HORIZONTAL, 0, 1, 0.001);
    GtkWidget* const m_speeds = gtk_combo_box_text_new();
    GtkWidget* const m_nearMisses = gtk_combo_box_text_new();
    GtkWidget* const m_axes = gtk_label_new(nullptr);
    ToolpathColours m_toolpathColours;
    ProgrammeText m_programme;
    EventList m_events{[this](const Event& event) { GoTo(event); }};

    bool m_hasMoved = false;       ///< since its position was shown
    bool m_isSliderMoving = false; ///< by the simulation
    bool m_isIdle = false;         ///< nothing runs, and the simulation handles what the user does in the picture
    std::pair<std::uint32_t, double> m_shownPlace; ///< the move, and the share of it that is done
    /// Where the tool was last seen, while the picture goes along with it.
    std::optional<vxRovanFacade::Point> m_followed;
    bool m_stopsAtCrash = true;
    bool m_hasCrashed = false;         ///< since the programme was started anew
    std::optional<Event> m_firstCrash; ///< where the simulation is to go next
    bool m_isLookingBack = false;
    std::map<std::string, double> m_depths; ///< of the contacts that were met since it was emptied, looking back
};
