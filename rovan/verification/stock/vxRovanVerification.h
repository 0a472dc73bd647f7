#pragma once

#include <rovan/verification/VerifiedStock.h>
#include <rovan/verification/stack/vxRovanVerifierHandle.h>
#include <rovan/verification/stock/DeviationReports.h>
#include <rovan/verification/stock/KeptParts.h>
#include <rovan/verification/stock/MoveCutter.h>
#include <rovan/verification/stock/TakenChunk.h>
#include <rovan/verification/stock/UncutStock.h>

class vxIProgressDialogHandler;

namespace rovan
{

class vxRovanVerificationPrecisionAutoAdjuster;

/// One stock, and the verifier that cuts it.
///
/// Each move of the simulation comes to CutMove, but the first one of an operation to BeginOperation. Cuts wait until
/// ExecuteCuts makes them.
///
/// When a cut can't be made, the stock is inactive from then on, and the machine shows it uncut: one that lacks a cut
/// must never look whole. While it is inactive, nothing is cut.
class vxRovanVerification final : public VerifiedStock, private vxStockHandle
{
public:
    using Point = VerifiedStock::Point;
    using Step = MoveCutter::Step;
    using HeldTools = StockTools::Places;
    using Tools = StockTools::Definitions; ///< by the name of what holds them
    using PrecisionAdjuster = std::shared_ptr<vxRovanVerificationPrecisionAutoAdjuster>;

    /// Bits for the parts of a tool.
    enum PartMask : std::uint32_t
    {
        Edge = 1,
        NonCuttingEdge = 2,
        Arbor = 4,
        Holder = 8
    };

    /// What is kept when cutting begins.
    enum class Start
    {
        Anew,
        KeepCuts,     ///< the stock is another one already, or goes on as it is
        WithoutStock, ///< gets one from elsewhere: from another spindle
    };

    /// @param simulation lives longer
    /// @param group the same
    /// @param index its place among all of them
    vxRovanVerification(VerifiedSimulation& simulation, const TargetGroup& group, std::uint32_t index);
    ~vxRovanVerification() override;

    [[nodiscard]] const misc::vxstring& GetStockName() const;
    [[nodiscard]] misc::vxstring GetWorkpieceName() const;
    [[nodiscard]] std::uint32_t GetIndex() const noexcept { return m_index; }
    /// Never null; the outermost decorator.
    [[nodiscard]] vxRovanVerifier* GetVerifier() const noexcept { return m_verifier.Get(); }
    [[nodiscard]] std::uint32_t GetCutCount() const noexcept { return m_verifier.GetCutCount(); }

    // From start to end

    /// Takes the stock as the machine has it. Without any shape it stays inactive.
    /// Handlers hear of it before the verifier gets the stock, and can still choose its precision.
    /// @throws what the verifier throws. It is inactive then.
    void Initialize(Start start);
    /// To be called when verification begins again.
    /// @param progress hears how far it is, and can end it; the stock is inactive then. Null for nobody
    void Reinitialize(bool keepsCuts, vxIProgressDialogHandler* progress = nullptr);
    /// The machine shows the stock as it was. What is set stays set.
    void Release();
    void ResetForRestart();
    /// There was something to be cut when it began, whatever has become of it.
    [[nodiscard]] bool HasShape() const noexcept { return m_isActive || m_uncutStock.Exists(); }
    /// Cuts are made; there is a stock.
    [[nodiscard]] bool IsActive() const noexcept { return m_isActive; }
    /// It is inactive since something went wrong.
    [[nodiscard]] bool HasFailed() const noexcept { return m_hasFailed; }
    /// The machine may have mounted or taken off the stock.
    void UpdateStockPresence();
    /// Whether the machine has what is left of the stock, for the picture and the checks, or the uncut one. Either way
    /// cutting can go on from here.
    void SetShown(bool isShown);

    // One move

    /// An operation begins, or goes on from here: the tools get to this place without a cut.
    /// @param number names the cuts that follow
    void BeginOperation(const Tools& tools, std::uint32_t number, const SimulationPosition& position);
    /// Any other move, when the machine has made it or a part of it. Nothing happens unless IsCuttingWanted.
    void CutMove(Step step);
    [[nodiscard]] bool IsCuttingWanted() const noexcept { return m_isActive && m_isStockInMachine; }
    /// The next cut goes from where the tools are now.
    void UpdateToolFrames();
    /// Whether the move wants its cuts made at once.
    [[nodiscard]] bool IsCutDone() const noexcept { return m_cutter.HasCutThread(); }
    /// Makes the cuts that wait.
    void ExecuteCuts();
    /// What vxRovanVerifier::ExecuteCuts has returned since the last call, also before a cut that couldn't be made,
    /// with the places of tools in GetToolNames.
    [[nodiscard]] std::vector<CutRecord> TakeRecords() { return std::exchange(m_records, {}); }
    /// See vxRovanVerifier: in the current operation.
    [[nodiscard]] bool HasLostCuts() const { return m_isActive && m_verifier->HasLostCuts(); }
    /// The programme has come to its end.
    void CompleteSimulationCuts();
    /// The machine shows what is left, unless the verifier draws that itself.
    void ShowCuts();
    /// See vxRovanVerifier.
    void SetHurried(bool isHurried) { m_verifier->SetHurried(isHurried); }

    // Tools

    /// All places of the machine that can hold a tool.
    void SetHeldTools(const HeldTools& tools) { m_tools.SetPlaces(tools); }
    void SendToolColors() { m_tools.SendColors(*m_verifier); }
    [[nodiscard]] const std::vector<misc::vxstring>& GetToolNames() const noexcept { return m_tools.GetNames(); }
    /// @param mode as an operation tells it for the spindle of this stock
    void SetTurningSpindleMode(std::uint32_t mode);

    // What hosts can choose; see vxIRovanVerification

    [[nodiscard]] std::uint32_t GetWorkpieceModel() const { return m_verifier->GetWorkpieceModel(); }
    void SetWorkpieceModel(std::uint32_t model) { m_verifier->SetWorkpieceModel(model); }
    [[nodiscard]] std::uint32_t GetCutPartsMask() const noexcept { return m_cutPartsMask; }
    void SetCutPartsMask(std::uint32_t mask);
    [[nodiscard]] std::uint32_t GetCheckedPartsMask() const noexcept { return m_checkedPartsMask; }
    void SetCheckedPartsMask(std::uint32_t mask);
    [[nodiscard]] std::uint32_t GetDrawMode() const noexcept { return m_drawMode; }
    void SetDrawMode(std::uint32_t mode);
    void SetVerifierOption(bool isOn) { m_verifier->SetVerifierOption(isOn); }
    void ShowEdges(bool areShown) { m_verifier->ShowEdges(areShown); }
    void SetGougesAfterFastForwardIn3Axis(bool isOn) noexcept { m_cutter.SetFindsGougesAfterFastForward(isOn); }
    /// @param text for the verifier; see vxRovanVerifier::SetHostString
    void SetHostString(const misc::vxstring& text) { m_hostString = text; }
    /// @param color null to leave it as it is
    void SetStockColorOverride(bool isOn, const misc::vxColor* color);
    /// The box of the uncut stock; empty without one.
    [[nodiscard]] Box GetStockBoundingBox() const;

    // Precision

    /// Makes one when there is none.
    /// @returns whether the job is one for which it can do something
    bool EnsurePrecisionAdjuster(const misc::vxstring& iniFile);
    /// @throws misc::vxException "Can't reuse uninstantiated auto adjuster object" for null
    bool SetPrecisionAdjuster(const PrecisionAdjuster& adjuster);
    [[nodiscard]] const PrecisionAdjuster& GetPrecisionAdjuster() const noexcept { return m_precisionAdjuster; }

    // Reports of gouges and excess material

    void AppendGougeReport(vxRovanDeviationReport& report);
    void AppendExcessReport(vxRovanDeviationReport& report);
    void EnableGougeReport(bool isEnabled) noexcept { m_deviations.gouges.isEnabled = isEnabled; }
    void EnableExcessReport(bool isEnabled) noexcept { m_deviations.excesses.isEnabled = isEnabled; }
    [[nodiscard]] bool IsGougeReportEnabled() const noexcept { return m_deviations.gouges.isEnabled; }
    [[nodiscard]] bool IsExcessReportEnabled() const noexcept { return m_deviations.excesses.isEnabled; }
    /// How many are reported at most; 0 for all.
    /// @throws misc::vxException below 0; the old one stays then
    void SetMaxGougeCount(std::int32_t count) { SetMaxCount(m_deviations.gouges, count); }
    void SetMaxExcessCount(std::int32_t count) { SetMaxCount(m_deviations.excesses, count); }
    [[nodiscard]] std::int32_t GetMaxGougeCount() const noexcept { return m_deviations.gouges.maxCount; }
    [[nodiscard]] std::int32_t GetMaxExcessCount() const noexcept { return m_deviations.excesses.maxCount; }
    [[nodiscard]] float GetDeviationThreshold() const noexcept { return m_deviations.threshold; }
    /// @throws misc::vxException below 0; the old one stays then
    void SetDeviationThreshold(float threshold);
    [[nodiscard]] float GetDeviationOffset() const noexcept { return m_deviations.offset; }
    void SetDeviationOffset(float offset) noexcept { m_deviations.offset = offset; }
    [[nodiscard]] bool GetReportToollessDeviations() const noexcept { return m_deviations.tellsOfUncut; }
    void SetReportToollessDeviations(bool reports) noexcept { m_deviations.tellsOfUncut = reports; }

    // Pieces into which the stock falls

    /// Whether the programme has said which ones stay.
    [[nodiscard]] bool HasPendingChunkWork() const noexcept { return IsCuttingWanted() && m_keptParts.AreWaiting(); }
    /// Else the programme may mean another stock.
    [[nodiscard]] bool IsNamedInKeepParts() const noexcept { return m_keptParts.AreNamed(); }
    /// @throws misc::vxException when none of the stock lies where it is to be kept
    void ApplyKeepParts() { m_keptParts.Apply(m_simulation, *m_verifier); }

    // One of them can be out; it goes back before the next cut. Call these when all cuts have been made.

    /// See vxIRovanVerification::ProbeStock.
    float SelectChunk(std::int32_t chunk, const Point& direction, bool isPreview, bool isAnimated);
    /// @returns whether it is still on its way
    bool StepChunkAnimation() { return m_chunk.MoveOn(); }
    void DeleteChunk(std::uint32_t chunk);
    [[nodiscard]] bool IsChunkOut() const noexcept { return m_chunk.IsOut(); }
    /// Puts back the one that is out.
    void ReleaseChunk() { m_chunk.PutBack(); }
    /// The picture shows stocks in another way.
    void SyncChunkAppearance() { m_chunk.FollowAppearance(); }

    /// Takes the place of what is left. Cuts have been made before.
    /// @throws what the verifier throws; the old one stays then
    void LoadStock(const misc::vxstring& path);

    // For the simulation, which hands stocks over: see VerifiedStock

    [[nodiscard]] std::uint32_t GetState() const override;
    [[nodiscard]] Axis GetAxis() const override { return m_axis; }
    [[nodiscard]] Point GetCentre() const override { return m_centre; }
    [[nodiscard]] Box GetBoundingBox() const override;
    [[nodiscard]] VerifiedStock::Mesh GetMesh() const override;
    [[nodiscard]] std::uint32_t GetChangeCount() const override
    {
        return m_isActive && m_isShown ? m_verifier->GetChangeCount() : 0;
    }
    [[nodiscard]] Box GetAdditions() const override { return m_cutter.GetAdditions(); }
    [[nodiscard]] bool IsReachedBy(const verifier::PassingBody& body, float distance) const override
    {
        return m_verifier->IsReachedBy(body, distance);
    }
    [[nodiscard]] std::optional<Point> Project(const Point& point) const override;
    [[nodiscard]] bool IsCutBetween(const Point& one, const Point& other) const override;
    void CutAt(std::span<const Point> points, float tolerance) override;
    void CutAndTransfer(std::span<const Point> points, VerifiedStock& destination) override;
    void Update() override;

private:
    // For who draws the stock: see vxStockHandle

    void SetStockColor(const misc::vxColor& color, float transparency) override;
    [[nodiscard]] bool CanDraw() const override { return m_verifier->DisplaysStockItself(); }
    void Draw() override { m_verifier->Draw(); }
    std::optional<Point> PickStockPoint(const Point& from, const Point& to) override;

    void Prepare(Start start);
    void PassStockHandle();
    void ShowReplacedMesh();
    [[nodiscard]] bool StandsInMachine() const;
    void Stop();
    template <class Function>
    auto StopOnFailure(Function work);
    static void SetMaxCount(DeviationReports::Kind& kind, std::int32_t count);
    void SendParts();
    void NoteRecords();
    void JoinPieces(Step& step);
    void FollowTurns(const Step& step);
    void Cut(const Step& step);
    [[nodiscard]] bool IsWithdrawing(const Step& step) const;
    [[nodiscard]] mkdKinematicObject::Matrix GetStockPlace() const;
    void UpdateTurningAxis();
    void CheckTurning() const;
    void TellJob(std::uint32_t text) const;

    VerifiedSimulation& m_simulation;
    const TargetGroup& m_group;
    const std::uint32_t m_index;
    vxRovanVerifierHandle m_verifier;
    UncutStock m_uncutStock;
    PrecisionAdjuster m_precisionAdjuster;

    StockTools m_tools;
    MoveCutter m_cutter;
    KeptParts m_keptParts;
    TakenChunk m_chunk;
    DeviationReports m_deviations;

    std::vector<CutRecord> m_records; ///< that nobody has taken yet
    bool m_isActive = false;
    bool m_hasFailed = false;
    bool m_isStockInMachine = false; ///< neither in a magazine, nor replaced by another part
    bool m_isShown = true;
    bool m_replacesMesh = false; ///< the machine's stock is to get another mesh than at first when it is shown again
    bool m_hasNewCuts = false;   ///< since they were last executed
    bool m_hasTarget = false;
    Axis m_axis = Axis::Z;
    Point m_centre;
    float m_axisMiss = 0;                           ///< see TurningAxis
    vxIProgressDialogHandler* m_progress = nullptr; ///< while it begins; null for nobody

    std::uint32_t m_cutPartsMask = Edge | Arbor | Holder;
    std::uint32_t m_checkedPartsMask = Edge | NonCuttingEdge | Arbor | Holder;
    std::uint32_t m_drawMode = vxRovanVerifier::DrawMode::Operation;
    misc::vxstring m_hostString;
    std::optional<misc::vxColor> m_ownColor; ///< while the stock shows another one
};

} // namespace rovan
