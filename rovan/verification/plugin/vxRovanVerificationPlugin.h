/*
 * Declares the object through which the simulation and its hosts reach the stocks, and which owns
 * the parts that do the work. Two interfaces meet in it: through StockCutting the simulation has
 * moves cut, and through vxIRovanVerification hosts address stocks by index. Simple calls go
 * straight to a member, while those that involve several, such as Restart, are defined elsewhere.
 * Notifications come in a third way, through the nested Handler, to the private methods. The parts
 * refer to one another, so the order of the data members matters.
 */
#pragma once

#include <rovan/notify/vxRovanPluginNotificationHandler.h>
#include <rovan/verification/StockCutting.h>
#include <rovan/verification/plugin/ChunkAnimation.h>
#include <rovan/verification/plugin/CutProgress.h>
#include <rovan/verification/plugin/DeviationReporter.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <optional>

// Declared out here because the class isn't in namespace rovan; inside, the name would mean
// another type.
class vxRovanStartUpParams;

namespace rovan
{

/// Has the stocks cut along with the simulation.
///
/// Here its parts are joined, and each notification and each call goes to the one that it concerns: which stocks there
/// are (CutStocks), how far they are cut (CutProgress), when cuts are made and what has touched the stock (CutBatches),
/// reports of what is wrong with them (DeviationReporter).
class vxRovanVerificationPlugin final : public vxIRovanVerification, public StockCutting
{
public:
    /// @param simulation lives longer
    vxRovanVerificationPlugin(VerifiedSimulation& simulation, const vxRovanStartUpParams& params);
    // The handler and the callback given to m_progress refer to this very object, so a copied one
    // would have parts that work on the original.
    vxRovanVerificationPlugin(const vxRovanVerificationPlugin&) = delete;
    vxRovanVerificationPlugin& operator=(const vxRovanVerificationPlugin&) = delete;
    ~vxRovanVerificationPlugin() override;

    // For the simulation: see StockCutting

    [[nodiscard]] bool IsEnabled() const override { return m_isEnabled; }
    void SetEnabled(bool isEnabled) override;
    // As soon as one stock has a chunk out, the probe is ended for all of them; otherwise only the
    // check is made. SetEnabled calls this too before it switches off.
    void OnBeforeApply() override
    {
        if (m_stocks.HasAny([](const vxRovanVerification& stock) { return stock.IsChunkOut(); }))
            EndProbe(All);
    }
    void Cut(const Move& start, const Move& move) override { m_progress.CutHostMove(start, move); }
    void ExecutePendingCuts() override;
    void ShowCuts(const std::function<void()>& draw) override;
    void SynchronizePosition() override;
    [[nodiscard]] std::uint32_t GetLastVerifiedNciNr() const override;
    [[nodiscard]] std::uint32_t GetBatchSize() const override { return m_batches.GetSize(); }
    [[nodiscard]] std::uint32_t GetTotalCutCount() const override;
    void Restart() override;
    // Takes effect when a programme is invalidated or loaded or when the stocks are begun anew;
    // the call itself leaves them as they are.
    void SetKeepMaterial(bool keeps) override { m_keepsMaterial = keeps; }
    // The pointer doesn't own the stock and is null when none has this name. It shouldn't be kept
    // across a restart or a new programme, which can replace the stocks.
    [[nodiscard]] VerifiedStock* FindStock(const misc::vxstring& name) override { return m_stocks.Find(name).get(); }
    [[nodiscard]] std::vector<StockInfo> GetStockInfos() const override;
    [[nodiscard]] bool HasFailedStock() const override;
    // The handler isn't owned, so it must stay alive until another one or null takes its place. It
    // is used when a new programme is loaded; Restart shows no dialog.
    vxIProgressDialogHandler* SetProgressHandler(vxIProgressDialogHandler* handler) override;
    void RefreshToolColours() override;
    void HighlightObject(const misc::vxstring& name, bool isOn) override;

    /// While a presentation is loaded: how its stocks are cut. Empty again afterwards.
    void SetPresentationFile(const misc::vxstring& iniFile) { m_stocks.GetSettings().presentationFile = iniFile; }

    // For hosts: see vxIRovanVerification

    void RunVerifierCommandA(Index index) override;
    void RunVerifierCommandB(Index index) override;
    void SaveStock(Index index, misc::vxstring path) override;
    void LoadStock(Index index, misc::vxstring path) override;
    [[nodiscard]] vxRovanVerifier* GetVerifier(Index index) override;
    [[nodiscard]] std::uint64_t GetVerificationCount() const override { return m_stocks.GetCount(); }
    [[nodiscard]] misc::vxstring GetVerificationName(Index index) const override;
    [[nodiscard]] Index FindVerificationIndex(const misc::vxstring& name) const override;
    void SetVerifierOption(Index index, std::uint32_t value) override;
    void SetVerifierMode(Index index, std::uint32_t mode) override;
    [[nodiscard]] std::uint32_t GetVerifierMode(Index index) const override;
    [[nodiscard]] Mesh GetStockMesh(Index index, const misc::vxstring& path) override;
    void SetVerificationValueA(Index index, std::uint32_t model) override;
    [[nodiscard]] std::uint32_t GetVerificationValueA(Index index) const override;
    void SetVerifierParameter(Index index, float precision) override;
    [[nodiscard]] float GetVerificationValueB(Index index) const override;
    void SetToolSettings(Index index, const ToolPartSettings& settings, bool isForCurrentTool) override;
    void GetToolSettings(Index index, ToolPartSettings& settings, bool isForCurrentTool) const override;
    [[nodiscard]] std::uint64_t QueryVerifierState(Index index) override;
    void SetExcessShown(Index index, bool isShown) override;
    void SetGougesShown(Index index, bool isShown) override;
    [[nodiscard]] bool IsExcessShown(Index index) const override;
    [[nodiscard]] bool AreGougesShown(Index index) const override;
    void ApplyVerifierRequest(Index index, void* request) override;
    void SetVerifierValueC(Index index, std::uint32_t value) override;
    void SetVerifierValueD(Index index, std::uint32_t value) override;
    void GetVerifiedPosition(Index index, misc::vxAutoPointer<opCollection::vxRovanOperationIterator>& operation,
                             misc::vxAutoPointer<opCollection::vxRovanComplexMoveIterator>& move) const override;
    [[nodiscard]] bool GetGougesAfterFastForward() const override;
    void SetGougesAfterFastForward(bool isOn) override;
    [[nodiscard]] bool GetVerifierFlag() const override;
    void SetVerifierFlag(bool isOn) override;
    void SetGuiOption(bool isOn) override;
    [[nodiscard]] bool AreEdgesShown() const noexcept { return m_stocks.GetSettings().showsEdges; }
    float ProbeStock(Index index, std::int32_t chunk, const Point& direction, bool isPreview, bool isAnimated) override;
    void SetProbeValue(Index index, std::uint32_t chunk) override;
    void EndProbe(Index index) override;
    void SetRelativeThreshold(float threshold, Index index) override;
    void SetAbsoluteThreshold(float offset, Index index) override;
    void SetCollisionCheckingEnabled(bool isEnabled, Index index) override;
    void SetReportLimitA(std::int32_t limit, Index index) override;
    void SetReportLimitB(std::int32_t limit, Index index) override;
    void SetUseOperationNumbers(bool uses) override { m_progress.SetUsesOperationNumbers(uses); }
    [[nodiscard]] float GetRelativeThreshold(Index index) const override;
    [[nodiscard]] float GetAbsoluteThreshold(Index index) const override;
    [[nodiscard]] bool IsCollisionCheckingEnabled(Index index) const override;
    void SetStockDisplay(bool isOn, const misc::vxColor* color, Index index) override;
    void SaveStocks(const misc::vxstring& path) override;
    void ExportStocks(const misc::vxstring& path, double tolerance) override;
    [[nodiscard]] misc::vxstring GetEngineSettingsPath() const override;
    void SetEngineSettingsPath(const misc::vxstring& path) override;

    // The verifier has no user interface of its own.

    void NotifyGuiFacadesA() override {}
    void NotifyGuiFacadesB() override {}
    [[nodiscard]] bool IsAnyGuiActive() const override { return false; }

private:
    class Handler;
    friend Handler;

    /// What is sent to the verifiers while the simulation runs.
    struct MeshAdjustment
    {
        // While this is false, no level is sent. While it is true, the verifiers get the level
        // below when the simulation runs and 1 when it doesn't.
        bool isOn = false;
        std::uint32_t level = 1;
    };

    // What it hears of the simulation

    void OnChangedSimulationState(vxRovanSimulationStatus status);
    void OnToolPathInvalidated();
    void OnNewToolPathLoaded();
    void OnMachineDefinitionInvalidated();
    void OnRender();

    // Null stands for no dialog. One that is given is shown at the beginning and closed before the
    // final catching up, also when a stock couldn't be renewed.
    void Begin(vxIProgressDialogHandler* progress);
    // Needs a loaded programme, whose first operation it asks for without a check. If the work
    // itself leads the simulation away from the start, it isn't brought back to where it was.
    void WorkAtStart(const std::function<void()>& work);
    void Unload();

    [[nodiscard]] std::shared_ptr<const void> FinishCuts();
    [[nodiscard]] vxRovanVerifier* FindVerifier(Index index) const;
    void TellOfSettings() const;
    template <class Function>
    void ForSelected(Index index, const Function& function) const;
    template <class Write>
    void WriteStocks(const misc::vxstring& path, const Write& write);

    VerifiedSimulation& m_simulation;
    // Read once from the start-up parameters; later changes to them have no effect here.
    const MeshAdjustment m_meshAdjustment;
    misc::vxAutoPointer<vxRovanPluginNotificationHandler> m_handler;
    // Off at first: until SetEnabled(true), Begin renews no stocks and SynchronizePosition does
    // nothing.
    bool m_isEnabled = false;
    bool m_keepsMaterial = false;
    std::uint32_t m_shownNumber = 0; ///< of the last move in the last picture of a run
    vxIProgressDialogHandler* m_progressHandler = nullptr;
    // An entry lasts from the first highlighting until that is switched off or the stocks are
    // unloaded.
    std::map<misc::vxstring, std::uint32_t> m_drawModes; ///< of stocks that stand out, by name

    // Members are made in the order of their declaration and destroyed in reverse, whatever order
    // the constructor lists. m_batches and m_reporter are given m_stocks, and m_progress is given
    // m_stocks and m_batches, so each has to stay below what it uses.
    CutStocks m_stocks;
    CutBatches m_batches;
    DeviationReporter m_reporter;
    // Its callback calls m_reporter, which therefore has to be declared above: so it exists before
    // the progress and outlives it.
    CutProgress m_progress;
    ChunkAnimation m_animation;
};

} // namespace rovan
