#pragma once

#include <rovan/notify/vxRovanDeviationReport.h>
#include <rovan/operations/moves/vxRovanCoreMove.h>
#include <rovan/operations/store/vxRovanToolData.h>
#include <rovan/verification/TargetGroup.h>
#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/VerifiedStock.h>
#include <rovan/verification/stack/vxRovanVerifierHandle.h>

#include <map>

namespace rovan
{

class mkdHeldTool;
class vxRovanVerificationPrecisionAutoAdjuster;

/// One stock, and the verifier that cuts it.
///
/// For each move of the simulation: SetCurrentMove; then, if IsCuttingWanted, SetCutPosition, SetMoveComment,
/// PrepareOperation, UpdateToolFrames and CutCurrentMove. Cuts wait until ExecuteCuts makes them.
class vxRovanVerification final : public VerifiedStock, private vxStockHandle
{
public:
    using Move = opCollection::vxRovanCoreMove;
    using HeldTools = std::vector<const mkdHeldTool*>;
    using Tools = std::map<misc::vxstring, const vxRovanToolData*>; ///< by the name of what holds them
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
    /// @param group gets the meshes that are worked out here, so that the next one needn't
    /// @param index its place among all of them
    vxRovanVerification(VerifiedSimulation& simulation, TargetGroup& group, std::uint32_t index,
                        vxRovanVerifierHandle::RedrawRequest redraw);
    ~vxRovanVerification() override;

    [[nodiscard]] misc::vxstring GetStockName() const;
    [[nodiscard]] misc::vxstring GetWorkpieceName() const;
    [[nodiscard]] std::uint32_t GetIndex() const noexcept { return m_index; }
    /// Never null; the outermost decorator.
    [[nodiscard]] vxRovanVerifier* GetVerifier() const noexcept { return m_verifier.Get(); }
    [[nodiscard]] std::uint32_t GetCutCount() const;

    // From start to end

    /// Takes the stock as the machine has it. Without any shape it stays inactive.
    /// @throws misc::vxException without a precision adjuster, and what the verifier throws. It is inactive then.
    void Initialize(Start start);
    /// When verification begins again.
    void Reinitialize(bool keepsCuts);
    /// The machine shows the stock as it was. What is set stays set.
    void Release();
    void ResetForRestart();
    /// Cuts are made; there is a stock.
    [[nodiscard]] bool IsActive() const noexcept { return m_isActive; }
    /// Whether the stock stands in the machine now, or waits in a magazine.
    [[nodiscard]] bool IsStockInMachine() const noexcept { return m_isStockInMachine; }
    /// The machine may have mounted or taken off the stock.
    void UpdateStockPresence();

    // One move

    /// @param isPartial the move ends on its way
    void SetCurrentMove(const Move& move, bool isPartial);
    [[nodiscard]] bool IsCuttingWanted() const;
    /// @param position the NCI number, or that less 1 and the part of the move that is done
    void SetCutPosition(double position) noexcept { m_cutPosition = position; }
    void SetMoveComment(const misc::vxstring& comment) { m_moveComment = comment; }
    void PrepareOperation();
    /// The tools have moved. Cuts go from where they were before.
    void UpdateToolFrames();
    void CutCurrentMove();
    /// Makes the cut that was held back to be joined with the next ones.
    void FlushPendingCut();
    /// Whether the move wants its cuts made at once.
    [[nodiscard]] bool IsCutDone() const noexcept { return m_isCutDone; }
    /// Makes the cuts that wait.
    /// @returns what vxRovanVerifier::ExecuteCuts does, with the places of tools in GetToolNames
    [[nodiscard]] std::vector<CutRecord> ExecuteCuts();
    /// The programme has come to its end.
    void CompleteSimulationCuts();

    // Tools

    /// All places of the machine that can hold a tool.
    void SetHeldTools(const HeldTools& tools) { m_heldTools = tools; }
    /// @param operation names the cuts that follow
    void SendTools(const Tools& tools, std::uint32_t operation);
    void SendToolColors();
    [[nodiscard]] const std::vector<misc::vxstring>& GetToolNames() const noexcept { return m_toolNames; }
    /// @param mode as an operation tells it for the spindle of this stock
    void SetTurningSpindleMode(std::uint32_t mode);

    // What hosts can choose; see vxIRovanVerification

    [[nodiscard]] std::uint32_t GetWorkpieceModel() const { return m_verifier->GetWorkpieceModel(); }
    void SetWorkpieceModel(std::uint32_t model);
    [[nodiscard]] std::uint32_t GetCutPartsMask() const noexcept { return m_cutPartsMask; }
    void SetCutPartsMask(std::uint32_t mask);
    [[nodiscard]] std::uint32_t GetCheckedPartsMask() const noexcept { return m_checkedPartsMask; }
    void SetCheckedPartsMask(std::uint32_t mask);
    [[nodiscard]] std::uint32_t GetDrawMode() const noexcept { return m_drawMode; }
    void SetDrawMode(std::uint32_t mode);
    void SetVerifierOption(bool isOn);
    void SetGougesAfterFastForwardIn3Axis(bool isOn) noexcept { m_findsGougesAfterFastForward = isOn; }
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
    void EnableGougeReport(bool isEnabled) noexcept { m_gouges.isEnabled = isEnabled; }
    void EnableExcessReport(bool isEnabled) noexcept { m_excesses.isEnabled = isEnabled; }
    [[nodiscard]] bool IsGougeReportEnabled() const noexcept { return m_gouges.isEnabled; }
    [[nodiscard]] bool IsExcessReportEnabled() const noexcept { return m_excesses.isEnabled; }
    /// How many are reported at most; 0 for all.
    void SetMaxGougeCount(std::int32_t count) noexcept { m_gouges.maxCount = count; }
    void SetMaxExcessCount(std::int32_t count) noexcept { m_excesses.maxCount = count; }
    [[nodiscard]] float GetDeviationThreshold() const noexcept { return m_deviationThreshold; }
    /// @throws misc::vxException below 0; the old one stays then
    void SetDeviationThreshold(float threshold);
    [[nodiscard]] float GetDeviationOffset() const noexcept { return m_deviationOffset; }
    void SetDeviationOffset(float offset) noexcept { m_deviationOffset = offset; }
    [[nodiscard]] bool GetReportToollessDeviations() const noexcept { return m_reportsToollessDeviations; }
    void SetReportToollessDeviations(bool reports) noexcept { m_reportsToollessDeviations = reports; }

    // Pieces into which the stock falls

    /// Whether the programme has said which ones stay.
    [[nodiscard]] bool HasPendingChunkWork() const;
    void ApplyKeepParts();
    /// The operation has changed: looks for pieces, and for the axis about which the stock turns.
    void UpdateChunksAndTurning();
    /// See vxIRovanVerification::ProbeStock.
    float SelectChunk(std::int32_t chunk, const Point& direction, bool isPreview, bool isAnimated);
    /// @returns whether it is still on its way
    bool StepChunkAnimation();
    void DeleteChunk(std::uint32_t chunk);
    /// Puts back the one that is out.
    void ReleaseChunk();
    /// The picture shows stocks in another way.
    void SyncChunkAppearance();

    // For the simulation, which hands stocks over: see VerifiedStock

    [[nodiscard]] std::uint32_t GetState() const override;
    [[nodiscard]] Axis GetAxis() const override;
    [[nodiscard]] Box GetBoundingBox() const override;
    [[nodiscard]] VerifiedStock::Mesh GetMesh() const override;
    [[nodiscard]] std::optional<Point> Project(const Point& point) const override;
    void CutAt(std::span<const Point> points, float tolerance) override;
    void CutAndTransfer(std::span<const Point> points, VerifiedStock& destination) override;
    void Update() override;

private:
    struct Deviations
    {
        bool isEnabled = true;
        std::int32_t maxCount = 0;
    };

    void SetStockColor(const misc::vxColor& color, float transparency) override;

    VerifiedSimulation& m_simulation;
    TargetGroup& m_group;
    const std::uint32_t m_index;
    vxRovanVerifierHandle m_verifier;
    HeldTools m_heldTools;
    std::vector<misc::vxstring> m_toolNames; ///< as the verifier counts them
    PrecisionAdjuster m_precisionAdjuster;

    bool m_isActive = false;
    bool m_isStockInMachine = false;
    bool m_isCutDone = false;
    double m_cutPosition = 0;
    misc::vxstring m_moveComment;

    std::uint32_t m_cutPartsMask = Edge | Arbor | Holder;
    std::uint32_t m_checkedPartsMask = Edge | Arbor | Holder;
    std::uint32_t m_drawMode = 3;
    bool m_findsGougesAfterFastForward = true;
    misc::vxstring m_hostString;

    Deviations m_gouges;
    Deviations m_excesses;
    float m_deviationThreshold = 0;
    float m_deviationOffset = 0;
    bool m_reportsToollessDeviations = false;
};

} // namespace rovan
