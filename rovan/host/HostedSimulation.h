#pragma once

#include <rovan/control/StateChange.h>
#include <rovan/control/vxRovanMachDefGUIController.h>
#include <rovan/host/HostLog.h>
#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/toolpath/vxToolpathCoreManager.h>
#include <rovan/tools/vxRovanToolsHandler.h>
#include <rovan/view/PictureHost.h>
#include <rovan/view/vxRovanGLKeyMappingService.h>
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <functional>

class vxIProgressProcessRunner;

/// The simulation that a host has, from vxRovanFacade::Create to Destroy, with its log, its clock, and how far it has
/// come.
///
/// A handler may destroy it. So whoever works with it keeps a share meanwhile: the facade for each call, and this
/// object for each tick.
class HostedSimulation final : public vxRovanFacadeLink,
                               public rovan::PictureHost,
                               private DrivenSimulation,
                               private tpgraphic::ToolpathScene,
                               public std::enable_shared_from_this<HostedSimulation>
{
    rovanGuiController::vxRovanMachDefGUIController m_guiController; ///< outlives what it drives
    std::shared_ptr<MachinePicture> m_picture;                       ///< the same; frames keep a share

public:
    /// Belongs to the calling thread.
    /// @param window of the host, for the picture; 0 for none
    /// @param drawsInHostContext the host draws the picture with the rest of what it shows
    /// @throws mmedia::vxServiceInitializationException when there can be no such picture
    HostedSimulation(const vxRovanStartUpParams& params, std::uint32_t window, bool drawsInHostContext);
    ~HostedSimulation();

    /// The host has no simulation any more. Tells the handlers, who hear nothing afterwards. May be called again.
    void End();

    /// How far it has come. The simulation itself ends and interrupts runs, too.
    [[nodiscard]] statemachines::vxRovanStateOrchestrator& GetStates();
    /// @throws exceptions::vxRovanStateException when the host can't do this now
    void Require(statemachines::StateOperation operation);

    /// Changes what is loaded. A run that stands at its end doesn't hinder that. Handlers may load, unload, run or
    /// destroy meanwhile, so how far the simulation has come then follows from what there is in the end.
    /// @throws exceptions::vxRovanStateException when the host can't do this now; else what the work raises
    template <class Work>
    void ChangeLoaded(statemachines::StateOperation operation, const Work& work)
    {
        StopAtEnd();
        const statemachines::vxRovanState* const before = GetStates().GetCurrentState();
        const statemachines::vxRovanState* const next = before->Ask(operation);
        const shell::Scope end([&](bool isFailing) { FollowLoaded(isFailing ? before : next, isFailing); });
        work();
    }

    /// What the host has wanted at the start.
    [[nodiscard]] const vxRovanStartUpParams& GetStartUpParams() const noexcept { return m_params; }

    // How the simulation runs: for the host, and for the simulation itself.

    void RunSimulation(bool pausesAtProgramStops) override;
    void PauseSimulation() override;
    void StopSimulation(bool rewinds) override;
    void RunInternalProcess(vxIProgressProcess& process) override;
    [[nodiscard]] std::shared_ptr<const void> Hold() const override { return shared_from_this(); }
    void RestartSimulation();

    /// Whoever draws it; null while there is none.
    [[nodiscard]] MachinePicture* GetMachinePicture() const noexcept { return m_picture.get(); }
    /// The picture that is all ours; null while there is none.
    [[nodiscard]] vxRovanOwnContextGraphRepresentation* GetPicture() const noexcept
    {
        return dynamic_cast<vxRovanOwnContextGraphRepresentation*>(m_picture.get());
    }
    /// The one that there is, or a new one that nobody sees.
    /// @throws exceptions::vxRovanException NotAvailable when the host draws the picture
    [[nodiscard]] vxRovanOwnContextGraphRepresentation& NeedPicture();
    /// Begins one in a window.
    /// @throws exceptions::vxRovanException when there is one
    void OpenPicture(std::uint32_t window);
    /// The host draws the picture in the context that is current, if it doesn't leave that to us.
    /// @throws exceptions::vxRovanException when there is a picture of our own
    /// @throws mmedia::vxServiceInitializationException when no context is current
    void UseHostContext();

    /// @param look of the pictures that the tool may want
    void ExecuteExternalTool(const misc::vxstring& group, const misc::vxstring& tool, const misc::vxstring& saveAs,
                             const vxRovanStartUpParams& look, vxIProgressDialogHandler* progress);

    /// Works the toolpaths out if they are to be seen and the host has asked for any, also for an earlier job.
    void FollowToolpaths();
    /// Whether they are ever worked out unless somebody asks for their colours.
    static inline bool worksOutToolpaths = true;

    // What the user does in the picture, or the host for him.

    void PickStockPoint(const PixelPoint& position) override;
    void GraphicSceneContextMenu(const PixelPoint& position) override;
    void HighlightObject() override;
    [[nodiscard]] bool IsToolpathEnabled() override;
    void PickToolpathPoint(const Point& first, const Point& second) override;

    vxRovanShell shell;
    vxRovanMDef machineTree{&shell.GetEditedSimulation()};
    std::vector<misc::vxstring> machineCompanions;     ///< what its stream has named in GetAuxiliaryList
    std::function<void()> lookOfFirstPicture;          ///< how it is to look when it begins; may be empty
    vxIProgressProcessRunner* processRunner = nullptr; ///< the host's own; may be null
    externalTools::vxRovanToolsHandler externalTools;

    // Kept for the picture, whether there is one or not

    const misc::vxAutoPointer<tpgraphic::vxToolpathCoreManager> toolpaths;
    const misc::vxAutoPointer<misc::vxKeyMappingService> keyMapping = vxRovanGLKeyMappingService::Create();

private:
    [[nodiscard]] std::unique_ptr<vxRovanOwnContextGraphRepresentation> MakePicture(std::uint32_t window);

    /// Whether it runs, pauses or does neither.
    [[nodiscard]] const statemachines::vxRovanState* GetStateOfJob() const;
    /// The last step of a run tells that it is done before the run stops.
    void StopAtEnd();
    /// @param state the one without a job, if there is a machine
    void FollowLoaded(const statemachines::vxRovanState* state, bool isFailing);

    template <class Work>
    void ChangeStatus(statemachines::StateOperation operation, const Work& work);

    void Tick() override;
    [[nodiscard]] cadcam::vxTPoint3d<float> GetToolPosition() const override;
    [[nodiscard]] cadcam::vxTPoint3d<float> GetToolAxisDirection() const override;
    void MoveToolTo(const cadcam::vxTPoint3d<float>& tip, const cadcam::vxTPoint3d<float>& direction) override;
    [[nodiscard]] Matrix GetPartMotion(const Matrix& picture, const PixelPoint& start, bool isPress) override;

    // What toolpaths have to do with

    [[nodiscard]] const rovan::vxRovanMachDef* GetMachine() const override;
    [[nodiscard]] bool HasPicture() const override { return m_picture != nullptr; }
    [[nodiscard]] bool AreToolpathsShown() const override;
    [[nodiscard]] bool AreToolpathsHighlighted() const override;
    [[nodiscard]] bool HasStocks() const override;
    [[nodiscard]] vxRovanShell::Metrics GetMetrics() const override;
    void UpdateObject(const rovan::mkdKinematicObject& object) override;
    void RedrawToolpaths() override;
    void GoToMove(std::uint32_t nciNr) override;

    const vxRovanStartUpParams m_params;
    statemachines::vxRovanStateOrchestrator m_states;
    bool m_isEnding = false;
    std::uint64_t m_stepCount = 0;       ///< since the run has begun or gone on
    bool m_pausesAtProgramStops = false; ///< in the last run
    Matrix m_seenPart;                   ///< where the user saw the part when he took hold of the tool
    PixelPoint m_startOfDrag;
    std::optional<HostLog> m_log;
};
