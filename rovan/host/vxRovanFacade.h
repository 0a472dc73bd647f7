#pragma once

#include <rovan/clif/vxCLIFRTCPCommand.h>
#include <rovan/host/vxIRovanViewService.h>
#include <rovan/notify/vxRovanPluginNotificationHandler.h>
#include <rovan/operations/input/vxRovanAxis.h>
#include <rovan/operations/input/vxRovanSimulation.h>
#include <rovan/operations/store/vxRovanOperationList.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

#include <cadcam/values/BoundingBox.h>

#include <misc/files/vxFileName.h>

#include <memory>
#include <set>

class LoadStages;
class vxIMachineStream;
class vxIProgressDialogHandler;
class vxIProgressProcess;
class vxIProgressProcessRunner;
class vxRovanMDef;
class vxRovanShell;
class vxRovanSimulationReport;
class vxRovanToolpathGraphicIf;

namespace externalTools
{
class externalToolConfig;
}
namespace misc
{
class vxLogger;
}
namespace rovan
{
class vxIRovanVerification;
}
namespace statemachines
{
enum class StateOperation;
}
namespace tpgraphic
{
class vxToolpathBaseManager;
class vxToolpathPostHelper;
}
namespace vxJobSetup
{
class JobSetup;
}

/// The simulation of a machine, for the program that uses it. There is one at a time.
///
///     vxRovanStartUpParams params;
///     vxRovanCollisionDetectionParameters checks;
///     checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic); // all the way, not only where moves end
///     params.SetCollisionDetectionParameters(checks);
///     vxRovanFacade& rovan = *vxRovanFacade::Create(0, params, 0);
///     rovan.RegisterNotificationHandler(listener);
///     rovan.LoadMachineDefinition(u"/machines/mill.xml", nullptr);
///     rovan.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr);
///     rovan.RunSimulation(true);
///     while (rovan.GetSimulationStatus() == vxRovanSimulationStatus::Running)
///     {
///         platform::WaitForMessages();
///         platform::HandleMessages();
///     }
///     vxRovanFacade::Destroy();
///
/// All calls are made on the thread that has created it, which also has to handle its messages: platform/messages.h
/// tells how. A notification handler may call everything, too.
///
/// What can be done depends on how far the simulation has come. What can't be done now raises
/// exceptions::vxRovanStateException, and nothing has changed. Before Create and after Destroy all calls raise
/// exceptions::vxRovanException 118, unless they say else. Those that this version doesn't have yet raise 221.
class ROVAN_API vxRovanFacade
{
public:
    using Units = measures::vxUnitsFactory::Units;
    using Metrics = rovan::SimulationMetrics::vxSimulationMetrics;
    using Operations = vxRovanOperationsProgramme::Operations;
    using ToolpathGraphic = vxRovanSimulation::ToolpathGraphic;
    using NamedMeshes = vxRovanSimulation::NamedMeshes;
    using OperationIterator = opCollection::vxRovanOperationIterator;
    using MoveIterator = opCollection::vxRovanComplexMoveIterator;
    using Handler = misc::vxAutoPointer<vxRovanPluginNotificationHandler>;
    using Point = cadcam::vxTPoint3d<float>;
    using RTCPSetting = std::pair<vxCLIFRTCPCommand, vxCLIFRTCPCommandStatus>;
    /// The number of an X11 window; 0 for none.
    using Window = std::uint32_t;
    /// An OpenGL context of the host; null for none.
    using RenderingContext = void*;

    /// Hears of the facade before the presentation is loaded into it.
    class ROVAN_API vxRovanFacadeLoadNotifier
    {
    public:
        virtual void OnFacadeCreated(vxRovanFacade* facade) = 0;
        virtual ~vxRovanFacadeLoadNotifier() = default;
    };

    /// May be added up.
    enum SimulationLoadingProcessFlags : std::uint32_t
    {
        LoadsPresentation = 1, ///< changes nothing here
        KeepsMaterial = 2      ///< the stock stays as it has been cut
    };

    /// What is kept of a whole run. Empty names are for what isn't.
    struct ROVAN_API ReportCreatorParametrization
    {
        misc::vxstring reportPath;
        /// For what is left of the stocks: "part.stl" for meshes, "part.wp" for files that LoadStock of the
        /// verification takes back. Other endings save nothing. With several stocks, their numbers from 1 follow the
        /// name.
        misc::vxstring stockPath;
        float tolerance = 0; ///< how far meshes may run from the surface for the sake of fewer triangles
    };

    // From its start to its end

    /// @param window to be filled with the picture of the machine. Without one, the view service still saves pictures
    /// @param verifierWindow stays empty: stocks are in the picture of the machine
    /// @throws exceptions::vxRovanStateException when there is a simulation already, which stays as it is;
    /// mmedia::vxServiceInitializationException when there can be no picture in the window. After any error there is as
    /// much as before.
    static vxRovanFacade* Create(Window window, const vxRovanStartUpParams& params, Window verifierWindow);
    /// The same for a host that has the machine drawn into its own picture, by RenderScene of the view service.
    /// @param context must be current now, and whenever the simulation loads or runs; null for no picture
    /// @param window stays empty, as above
    static vxRovanFacade* Create(const vxRovanStartUpParams& params, RenderingContext context, Window window);
    /// Shows a job that somebody has made a presentation of. In the folder of its parameters lie its machine, whose
    /// scripts don't run, and its job, "simulation.bin".
    /// @param presentation its parameters
    /// @param notifier may be null
    /// @param params those of ReadPresentationParamsBinFile, or others
    /// @throws misc::vxException for a damaged presentation. There is no simulation then.
    static vxRovanFacade* CreatePresentationFacade(Window window, misc::vxFileName& presentation, Window verifierWindow,
                                                   vxRovanFacadeLoadNotifier* notifier,
                                                   const vxRovanStartUpParams& params,
                                                   vxIProgressDialogHandler* progress);
    /// Possible at any time: also while the simulation runs, and from within a notification, after which no other one
    /// comes. Does nothing when there is no simulation.
    static void Destroy();

    vxRovanFacade(const vxRovanFacade&) = delete;
    vxRovanFacade& operator=(const vxRovanFacade&) = delete;

    /// What is written here goes to OnLog of all handlers. Any thread may write; what others than that of the
    /// simulation have written comes when that handles its messages.
    /// @throws misc::vxException without a simulation
    [[nodiscard]] static misc::vxLogger& Log();
    /// Null without a simulation.
    [[nodiscard]] static misc::vxAutoPointer<misc::vxLogger> GetLogger();

    // Whether the ways of the tools are worked out when they are to be drawn, now and in later simulations. They are
    // as long as nobody says else.

    static void ActivateToolpathGraphic();
    static void DeactivateToolpathGraphic();

    [[nodiscard]] vxIRovanViewService& GetViewService();
    /// The machine as a tree, to be looked at and changed. Null without a simulation.
    [[nodiscard]] vxRovanMDef* GetMDef();
    /// How toolpaths are coloured, and what colours they have. Null without a simulation.
    [[nodiscard]] const misc::vxAutoPointer<tpgraphic::vxToolpathBaseManager>& GetToolpathManager() const
    {
        return m_toolpathManager;
    }
    [[nodiscard]] misc::vxAutoPointer<interact::vxLocaleIntf> GetLocalizationHandler() const;
    /// Always null.
    [[nodiscard]] const misc::vxAutoPointer<misc::vxException>& GetUnprocessedExceptions()
    {
        return m_unprocessedExceptions;
    }
    /// Always empty; see GetCurrentRTCPModeSetting.
    [[nodiscard]] const std::list<RTCPSetting>& GetCurrentRTCPParametrization() const { return m_rtcpParametrization; }

    // The machine. Progress handlers may be null everywhere.

    /// @throws misc::vxException with a text for the user when the machine can't be loaded; there is none then
    void LoadMachineDefinition(const misc::vxstring& path, vxIProgressDialogHandler* progress);
    /// @param stream isn't kept
    /// @returns true
    bool LoadMachineDefinition(vxIMachineStream* stream, vxIProgressDialogHandler* progress);
    /// An empty machine, to be edited.
    void NewMachineDefinition();
    /// While the machine is edited there is no job. Stops a run.
    void EditMachineDefinition(bool edits);
    /// @throws exceptions::vxFileAccessException when the file can't be written; it is then as it was
    void SaveMachineDefinition(const misc::vxstring& path);

    // Jobs. A load that fails leaves none.

    /// @param toolpath to be drawn; may be null
    void LoadOperations(const Operations& operations, Units units, const ToolpathGraphic& toolpath,
                        vxIProgressDialogHandler* progress);
    /// The operations have the units of GetDisplayUnitSystem.
    void LoadOperations(const Operations& operations, const ToolpathGraphic& toolpath,
                        vxIProgressDialogHandler* progress);
    void LoadOperationsProgramme(const vxRovanOperationsProgramme& programme, vxIProgressDialogHandler* progress);
    /// Takes the moves out of the programme, so that memory holds them once. It can't be loaded again.
    void LoadOperationsProgrammeConsumingInputForMemoryOccupancyMinimization(vxRovanOperationsProgramme& programme,
                                                                             vxIProgressDialogHandler* progress);
    void LoadSimulation(const vxRovanSimulation& simulation, vxIProgressDialogHandler* progress,
                        SimulationLoadingProcessFlags flags);
    void LoadSimulationConsumingInputForMemoryOccupancyMinimization(vxRovanSimulation& simulation,
                                                                    vxIProgressDialogHandler* progress,
                                                                    SimulationLoadingProcessFlags flags);
    void UnloadSimulation();

    /// Other shapes for these parts of the machine, by their names. A loaded job goes back to its first move. Does
    /// nothing without a machine.
    void UpdateCuttingMaterial(const NamedMeshes& workpieces, const NamedMeshes& stocks, const NamedMeshes& fixtures);

    // What the machinist has to mount before a job starts: its stocks and all its tools. The simulation goes to its
    // start first.

    /// engines/jobsetup/JobSetup.h tells what it holds.
    /// @throws misc::vxException "Accessing VX_NULL pointer" without a machine, as below
    [[nodiscard]] misc::vxAutoPointer<vxJobSetup::JobSetup> GetNewJobSetup();
    /// Into a zip archive with a manifest that people can read. vxJobSetup::JobSetupFileReader reads it, too.
    /// @param path gets the ending "zip" when it has none
    /// @param second the name of the NC file, for the machinist
    /// @throws vxmiscException CantWrite when the file can't be written; it is then as it was
    void WriteJobSetupToFile(const misc::vxstring& path, const misc::vxstring& second,
                             vxIProgressDialogHandler* progress);
    /// How a presentation wants the component to start.
    /// @returns false without such a file
    /// @throws misc::vxException for a damaged one
    static bool ReadPresentationParamsBinFile(const misc::vxstring& path, vxRovanStartUpParams& params);
    /// Writes one program that shows the loaded job, on its machine, to somebody who has none of this software. It
    /// looks as it does now, and goes from the beginning. An old file stays until the new one is whole.
    /// @param includesRuntime takes the compiler's libraries along, too. Computers with OpenGL have them, and newer
    /// ones there may need newer ones.
    /// @param title of its window; the name of the file when it is empty
    /// @throws exceptions::vxRovanException 55 when the folder "rovan-presentation" is missing beside the library
    void SaveAsExe(const misc::vxstring& path, bool includesRuntime, misc::vxstring title);

    // Running. Each change is told to the handlers.

    /// Does nothing without a job.
    /// @param pausesAtProgramStops whether moves that ask for a stop of the programme get one
    void RunSimulation(bool pausesAtProgramStops);
    /// When it doesn't run, a long step ends.
    void PauseSimulation();
    /// @param rewinds goes back to the first move
    void StopSimulation(bool rewinds);
    /// All is as after the load, but stocks are whole, also those that KeepsMaterial has kept. A run begins anew.
    void RestartSimulation();
    /// A step more or less goes twice or half as fast; 0 is the ordinary speed.
    void SetSimulationSpeed(short speed);
    /// A run goes on with them.
    void SetSimulationMetrics(Metrics metrics);
    /// @param stream from 1, or 0 for all together
    void ChangeSelectedStream(int stream);

    // Stepping. Nothing happens where there is no further move.

    void GoNStepsFw(int count);
    void GoNStepsBk(int count);
    void GoToNextMove();
    void GoToPrevMove();
    void GoToNextOperation();
    void GoToPrevOperation();

    // Only while the simulation is stopped.

    [[nodiscard]] bool IsNextMoveAvailable() const;
    [[nodiscard]] bool IsPrevMoveAvailable() const;
    [[nodiscard]] bool IsNextOpAvailable() const;
    [[nodiscard]] bool IsPrevOpAvailable() const;

    // Jumps. Stocks are cut also by the moves in between, but nobody hears of what these touch: only a run tells.

    void SetCurrentMove(const OperationIterator& operation, const MoveIterator& move);
    /// @param position in seconds from the start; only while the simulation runs by time
    void SetCurrentMove(float position);
    /// @param progression from 0 to 1
    void SetCurrentMoveBySimulationProgression(double progression);
    void SetCurrentOperation(const OperationIterator& operation);

    // Moving the axes without a job

    /// In manual mode the host moves the axes itself, and nothing else does.
    void SetManualMode(bool isManual);
    [[nodiscard]] bool IsInManualMode() const;
    /// @throws exceptions::vxRovanConfigMismatchException when there is no such axis, or it doesn't take the value
    /// @param isAlone whether the machine's scripts are left out, which may let other axes follow
    void SetAxisValue(double value, const misc::vxstring& axis, const bool& isAlone);
    /// @throws exceptions::vxRovanConfigMismatchException when there is no such axis
    [[nodiscard]] double GetAxisValue(const misc::vxstring& axis) const;
    /// Does a move that isn't in the job. It has a value for each axis of the current operation.
    void ApplyMove(const vxEnrichedPostedMove& move);

    // Reports: see <rovan/report/vxRovanSimulationReport.h>

    /// Simulates the whole job while the caller waits, whatever stops it asks for. Meanwhile handlers hear nothing;
    /// afterwards they hear OnReportCreated, and the simulation stands still where it stood before.
    /// @param progress may be null. When it aborts the run, the report ends there and its running time is 0.
    /// @throws exceptions::vxRovanException when there is no job
    [[nodiscard]] misc::vxAutoPointer<vxRovanSimulationReport>
    SimulateAllAndCreateReport(vxIProgressDialogHandler* progress);
    /// The same, into a file that rovan::vxRovanSimulationReportXMLReader reads. Afterwards the simulation stands at
    /// the start of the job. When only the stocks are wanted, nobody looks for collisions of the machine meanwhile.
    /// @throws rovan::vxMachineSimulatorException when the file can't be written; the report is the last one then
    /// @throws misc::vxException when stocks are wanted that can't be cut or saved
    void SimulateAllAndWriteReport(const ReportCreatorParametrization& parametrization,
                                   vxIProgressDialogHandler* progress);
    void SimulateAllAndWriteReport(const misc::vxstring& path, vxIProgressDialogHandler* progress);
    /// Null without one.
    [[nodiscard]] misc::vxAutoPointer<vxRovanSimulationReport> GetLastSimulationReport() const;
    /// Writes into the report how long the simulation took for what.
    void UpdateSimulationReport(vxRovanSimulationReport& report);
    /// Asks all handlers where too much or too little was cut.
    void MakeGougeReport();

    // Whoever wants to be told. Who is registered twice hears everything twice.

    void RegisterNotificationHandler(const Handler& handler);
    void RemoveNotificationHandler(const Handler& handler);

    /// @returns what the process does
    int RunProcess(vxIProgressProcess* process, vxIProgressDialogHandler* progress);
    /// Runs the simulation's own long processes from now on; null for none.
    /// @returns the one before
    vxIProgressProcessRunner* SetProcessRunner(vxIProgressProcessRunner* runner);

    // Programs that lie in the folder "tools" beside the host's own. rovan/tools/vxRovanToolsHandler.h tells how they
    // are described there, and what they can be told of the simulation.

    /// Waits for the end of those that ask for that. That one can't be started, or isn't there, is only told to OnLog.
    /// @param saveAs for tools that write a file of the host's choice; any text
    void ExecuteExternalTool(const misc::vxstring& group, const misc::vxstring& tool, const misc::vxstring& saveAs,
                             vxIProgressDialogHandler* progress) const;
    [[nodiscard]] const externalTools::externalToolConfig&
    GetExternalToolConfiguration(const misc::vxstring& group, const misc::vxstring& tool) const;
    /// Their groups and names, until Destroy.
    [[nodiscard]] const std::set<std::pair<misc::vxstring, misc::vxstring>>& GetExternalTools() const;
    [[nodiscard]] bool IsExternalToolAvailable(const misc::vxstring& group, const misc::vxstring& tool) const;

    // Checks. Lengths are in the unit in which the machine has come, and stay the same length in other units.

    /// How deep a contact may be before it is one.
    [[nodiscard]] double ComputeCollDetTolerance() const;
    [[nodiscard]] double GetTargetTolerance() const;
    [[nodiscard]] double GetTargetOffset() const;
    [[nodiscard]] double GetSTLTolerance() const;
    [[nodiscard]] const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const;
    /// @throws misc::vxException when they switch checks on or off altogether, or change the distances of the
    /// interpolated mode. Then nothing changes.
    void SetCollisionDetectionParameters(const vxRovanCollisionDetectionParameters& parameters);
    void EnableCollisionColor(bool isEnabled);
    /// Whether the simulation was created with checks, or has had them switched on since.
    [[nodiscard]] bool IsCollisionControlEngineEnabled();
    void SetCollisionControlEnabled(bool isEnabled);
    [[nodiscard]] bool IsCollisionControlEnabled();
    /// Whether moves are followed by checks.
    /// @returns how it was before
    bool EnableCollisionCheckEngineCalls(bool isEnabled);
    [[nodiscard]] bool IsProximityDetectionEnabled() const;
    [[nodiscard]] const vxRovanProximityDetectionParameters& GetToolPartsSafetyDistances() const;

    // Cutting the stock

    /// @returns how it was before; false without a simulation
    bool EnableVerification(bool isEnabled);
    [[nodiscard]] bool IsVerifierEnabled() const;
    [[nodiscard]] bool IsVerifierAvailable() const;
    [[nodiscard]] bool IsVerifierPluginAvailable() const;
    /// Null without one.
    [[nodiscard]] rovan::vxIRovanVerification* GetVerificationService();
    [[nodiscard]] misc::vxstring GetVerifierGUIFileName() const;
    void PickStockPoint(const cadcam::vxTPoint2d<double>& position);

    // The ways of the tools

    void EnableToolpath(bool isEnabled);
    [[nodiscard]] bool IsToolpathEnabled() const;
    /// Whether they are to be seen, and have been worked out.
    [[nodiscard]] bool IsToolpathDisplayed() const;
    [[nodiscard]] bool IsDynamicToolpathEnable() const;
    [[nodiscard]] misc::vxAutoPointer<vxRovanToolpathGraphicIf> GetToolpathGraphicInterface() const;

    // When the scene is drawn

    [[nodiscard]] bool GetAutomaticRenderingScene() const;
    /// @param keepsPending leaves changes that wait for later
    /// @param rendersNow draws also when nothing has changed
    /// @returns how it was before
    bool SetAutomaticRenderingScene(bool isEnabled, bool keepsPending, bool rendersNow);
    /// Keeps the picture as it is, until it is released. Nothing while the scene isn't drawn automatically, but for
    /// releasing it.
    void SetRenderLock(bool isLocked);
    [[nodiscard]] bool IsShowSimulationModeDisplay() const;
    void ShowSimulationModeDisplay(bool isShown);
    /// Empty without a picture.
    [[nodiscard]] cadcam::vx3dBoundingBox<float> GetCurrentSceneBoundingBox() const;
    /// Four small pictures of the view for the host's own documents. Raises 221 when the host draws it.
    [[nodiscard]] std::string GetPreviewData();

    // The loaded machine

    /// Without a machine those that the host wants, or else metric ones.
    [[nodiscard]] Units GetCurrentMachineDefinitionUnits() const;
    /// Those that the host wants, or else those of the machine.
    [[nodiscard]] Units GetDisplayUnitSystem() const;
    [[nodiscard]] bool GetDisableMachineConfig() const;
    [[nodiscard]] const misc::vxstring& GetMachineFileName() const;
    [[nodiscard]] bool IsMachineInEditMode();
    /// Linear axes come first.
    [[nodiscard]] std::list<vxRovanAxis> GetAvailableAxes() const;

    // Texts. They may be asked for at any time.

    /// The caption of the host's window; nothing here uses it.
    [[nodiscard]] misc::vxstring GetCaption() const;
    void SetCaption(misc::vxstring caption);
    /// The text is in the user's language.
    [[nodiscard]] misc::vxstring GetResourceMessage(std::uint32_t number, misc::vxstring section) const;

    // What the user does in the host's window, for all handlers

    void PickToolpathPoint(const Point& first, const Point& second);
    void PickToolpahtPoint(const Point& point);
    void GraphicSceneContextMenu(const cadcam::vxTPoint2d<double>& position);
    void HighlightObject();

    // The job. Iterators hold until it is unloaded.

    [[nodiscard]] opCollection::vxRovanOperationList& GetOperations();
    [[nodiscard]] const opCollection::vxRovanOperationList& GetOperations() const;
    [[nodiscard]] OperationIterator GetOperationsBegin();
    [[nodiscard]] OperationIterator GetOperationsEnd();
    [[nodiscard]] bool IsMoveListEmpty() const;
    [[nodiscard]] misc::vxAutoPointer<opCollection::vxRovanComplexMove> GetTheFirstMove();
    [[nodiscard]] misc::vxAutoPointer<opCollection::vxRovanComplexMove> GetTheLastMove();

    // Where the simulation stands

    [[nodiscard]] OperationIterator GetCurrentOperation();
    /// @param fraction how much of it is done, from 0 to 1
    [[nodiscard]] MoveIterator GetCurrentMove(double& fraction) const;
    [[nodiscard]] MoveIterator GetCurrentMove() const;
    /// Null where the programme has set none.
    [[nodiscard]] misc::vxAutoPointer<RTCPSetting> GetCurrentRTCPModeSetting() const;

    // Streams, which run side by side

    /// 0 for all together, below 0 for a job without streams.
    [[nodiscard]] int GetSelectedStream() const;
    [[nodiscard]] int GetStreamsCount() const;
    /// @param stream from 1
    [[nodiscard]] bool IsStreamValid(int stream) const;

    // How it runs, and how far

    [[nodiscard]] vxRovanSimulationStatus GetSimulationStatus();
    [[nodiscard]] Metrics GetSimulationMetrics() const;
    /// @throws misc::vxException "Accessing VX_NULL pointer" without a job
    [[nodiscard]] double GetSimulationLength() const;
    /// How far the simulation has come where this part of the move is done: from 0 to 1.
    [[nodiscard]] double GetSimulationProgression(const opCollection::vxRovanComplexMove& move, double fraction) const;
    [[nodiscard]] double GetSimulationProgression(const opCollection::vxRovanComplexMove& move, double fraction,
                                                  Metrics metrics) const;
    /// Whether the lengths of the moves have been worked out.
    [[nodiscard]] bool HasLengthModeInfo() const;
    [[nodiscard]] bool HasValidTimeBasedInfo() const;
    [[nodiscard]] bool ContainsPartiallyInvalidTimeBasedInfo() const { return false; }

    // Where the tool is. They are 0 without a tool or a workpiece, unless they say else.

    /// Of several tools, that of the first one by name. The point has the machine's coordinates.
    /// @throws exceptions::vxRovanException when the machine holds no tool
    [[nodiscard]] Point GetToolTip() const;
    [[nodiscard]] Point GetToolTipInWorkpieceCoordinates();
    [[nodiscard]] Point GetToolCenterInWorkpieceCoordinates();
    /// Along the workpiece's z axis, from its origin to that of the tool.
    [[nodiscard]] float GetToolTipToWorkpieceHeight() const;

    // The moves of an operation as a list for the user. Its texts are in his language.

    /// The titles.
    void GetMoveListColumns(std::vector<misc::vxstring>& columns, OperationIterator operation);
    /// How many of them stand above texts; they come first.
    [[nodiscard]] std::size_t GetMoveListCommentColumns(OperationIterator operation);
    /// @param isFull begins with eight more texts, on what the move is
    void GetMoveListTextRow(std::vector<misc::vxstring>& row, OperationIterator operation, MoveIterator move,
                            bool isFull);
    /// @param precision the number of decimals
    void SetMoveListTextPrecision(unsigned short precision);

    // How toolpaths are coloured. Changes are told to the handlers.

    /// A copy.
    [[nodiscard]] misc::vxAutoPointer<tpgraphic::vxToolpathColorScheme>
    GetToolpathColorScheme(tpgraphic::vxToolpathColorScheme::ToolpathDrawModes mode);
    void SetToolColorScheme(const tpgraphic::vxToolpathColorScheme& scheme);
    void SetToolColorScheme(misc::vxAutoPointer<tpgraphic::vxToolpathColorScheme> scheme);
    void SetOperationColorScheme(const tpgraphic::vxToolpathColorScheme& scheme);
    void SetOperationColorScheme(misc::vxAutoPointer<tpgraphic::vxToolpathColorScheme> scheme);
    /// Fits the colours of operations to those that are loaded.
    void UpdateToolPathColorScheme();

private:
    friend struct FacadeSlot;

    vxRovanFacade() = default;
    virtual ~vxRovanFacade() = default;

    static vxRovanFacade* Start(const vxRovanStartUpParams& params, Window window, bool drawsInHostContext);

    /// @param function for the log
    /// @param work takes the simulation, and is done while nobody looks for collisions
    template <class Work>
    void Load(const char16_t* function, LoadStages&& stages, vxIProgressDialogHandler* progress, const Work& work);
    void LoadProgramme(const vxRovanOperationsProgramme& programme, vxIProgressDialogHandler* progress,
                       bool consumesInput);
    void LoadWhole(const vxRovanSimulation& whole, vxIProgressDialogHandler* progress,
                   SimulationLoadingProcessFlags flags, bool consumesInput);

    /// Whoever works with it keeps this share: a handler may call Destroy.
    /// @throws exceptions::vxRovanException 118 when there is none
    [[nodiscard]] std::shared_ptr<HostedSimulation> GetSimulation() const;

    [[nodiscard]] Point GetPointOfTool(Point (tpgraphic::vxToolpathPostHelper::*question)() const);

    void Step(statemachines::StateOperation operation, void (vxRovanShell::*step)());
    [[nodiscard]] bool Ask(statemachines::StateOperation operation, bool (vxRovanShell::*question)() const) const;

    std::shared_ptr<HostedSimulation> m_simulation;
    misc::vxAutoPointer<tpgraphic::vxToolpathBaseManager> m_toolpathManager; ///< of the simulation
    vxIRovanViewService m_viewService{m_simulation};
    misc::vxstring m_caption;

    // Always empty

    misc::vxAutoPointer<misc::vxException> m_unprocessedExceptions;
    std::list<RTCPSetting> m_rtcpParametrization;
};
