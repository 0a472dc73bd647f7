/*
 * Collects cuts that are to be made in a stock and answers questions about that stock: its meshes,
 * chunks, deviations, collisions and display. Setters describe the cuts that come after them, and
 * those that go through Set also discard the settings worked out so far, so that the next cut gets
 * new ones. A cut then waits in m_waiting with its Note in m_notes until ExecuteCuts is called,
 * and StopCutting discards both. The waiting cuts refer to settings and tool bodies by pointer, so
 * these have to stay in place as long as something names them.
 */
#pragma once

#include <engines/verifier/KnownDeviations.h>
#include <engines/verifier/LostCuts.h>
#include <engines/verifier/ToolBodies.h>
#include <engines/verifier/ToolReach.h>
#include <engines/verifier/TouchingBodies.h>
#include <engines/verifier/WhileUnchanged.h>
#include <engines/verifier/WholeStock.h>
#include <engines/verifier/core/SurfaceMesher.h>
#include <engines/verifier/display/StockView.h>
#include <engines/verifier/vxRovanVerifier.h>

#include <deque>
#include <set>

namespace verifier
{

/// Gathers cuts with the settings that hold for them, and hands them to the stock.
class Verifier final : public vxRovanVerifier, private vxvChunkManager
{
public:
    Verifier();

    void SetWorkpieceModel(std::uint32_t model) override { m_workpieceModel = model; }
    [[nodiscard]] std::uint32_t GetWorkpieceModel() const override { return m_workpieceModel; }
    void SetProgressHandler(VerifierUtil::ProgressHandler* handler) override { m_progress = handler; }
    void SetLogger(const misc::vxAutoPointer<misc::vxLogger>& logger) override { m_logger = logger; }

    // Only stores the value; a stock that exists already is not touched here.
    void SetPrecision(float cellSize) override { m_precision = cellSize; }
    [[nodiscard]] float GetPrecision() const override { return m_precision; }

    void SetStockModel(const Mesh& mesh, float tolerance, const Point& minimum, const Point& maximum) override;
    [[nodiscard]] bool HasStock() const override { return static_cast<bool>(m_stock); }
    [[nodiscard]] std::uint32_t GetChangeCount() const override
    {
        // Without a stock the result is 0, and the test has to come first because GetUnfinished is
        // for a stock that exists.
        return m_stock ? m_stock.GetUnfinished().GetChangeCount() : 0;
    }
    [[nodiscard]] cadcam::vx3dBoundingBox<float> GetBoundingBox() override;
    void LoadWorkpieceFile(const misc::vxstring& path) override;
    void SaveWorkpieceFile(const misc::vxstring& path) override;

    /// The same from anywhere.
    void Load(misc::vxBinInputStream& stream);

    void SetTools(const std::vector<VerifierTool>& tools) override;
    void SetCurrentTool(std::uint64_t index) override;
    // The whole set of parts is replaced, not merged with the earlier one. Passing the same parts
    // again keeps the settings already worked out.
    void SetCutParts(const Parts& parts) override { Set(m_cutParts, parts); }
    // Flags A are the parts that cut, flags B the ones that are checked for contact; the names of
    // the getters do not show it.
    [[nodiscard]] Parts GetToolPartFlagsA() const override { return m_cutParts; }
    void SetCheckedParts(const Parts& parts) override { Set(m_checkedParts, parts); }
    [[nodiscard]] Parts GetToolPartFlagsB() const override { return m_checkedParts; }
    void SetToolPartSettings(const ToolPartSettings& settings, bool isForCurrentTool) override;
    [[nodiscard]] ToolPartSettings GetToolPartSettings(bool isForCurrentTool) const override;
    // The three distances go through Set one by one, so changing any of them makes later cuts get
    // new settings. The comparison is exact: 0.5 after 0.5 changes nothing, while 0.5 after
    // 0.50001 does.
    void SetShaftProximity(float distance) override { Set(m_distances.shaft, distance); }
    void SetArborProximity(float distance) override { Set(m_distances.arbor, distance); }
    void SetHolderProximity(float distance) override { Set(m_distances.holder, distance); }
    [[nodiscard]] float GetShaftProximity() const override { return m_distances.shaft; }
    [[nodiscard]] float GetArborProximity() const override { return m_distances.arbor; }
    [[nodiscard]] float GetHolderProximity() const override { return m_distances.holder; }
    void SetRapidMode(bool isRapid) override { Set(m_isRapid, isRapid); }
    void SetTurningRotaryAxis(std::uint32_t axis) override;
    // A plain assignment, as for the spindle mode, the tag and the operation below: the settings
    // worked out so far stay in use. A member of Settings that depended on one of these values
    // would go stale, unless its setter were changed to use Set.
    void SetTurningCentre(const Point& centre) override { m_turningCentre = centre; }
    void SetTurningSpindleMode(std::uint32_t mode) override { m_spindleMode = mode; }
    [[nodiscard]] std::uint32_t GetTurningSpindleMode() const override { return m_spindleMode; }
    void SetCutTag(double tag) override { m_tag = tag; }
    void SetMoveComment(const misc::vxstring& comment) override;
    void SetOperation(std::uint32_t operation) override { m_operation = operation; }

    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override;
    void TurningCut(const vxRigidFrame& from, const vxRigidFrame& to) override { Cut(from, to); }
    void ThreadCut(const vxRigidFrame& from, const vxRigidFrame& to, float, float, bool) override;
    void CircularCut(const vxRigidFrame& from, const vxRigidFrame& to, const Point& centre, const Point& axis) override;
    void CircularSweepCut(const vxRigidFrame& pose, float, const Point&, const Point&, float, float) override;
    [[nodiscard]] float GetTolerance() const override;
    std::vector<CutRecord> ExecuteCuts() override;
    // False as long as m_lostCuts is empty, so callers need not ask for a stock first.
    [[nodiscard]] bool HasLostCuts() const override { return m_lostCuts && m_lostCuts->AreMany(); }
    void BeginPieces() override;
    bool EndPieces(bool areKept) override;
    void StopCutting() override
    {
        // Both lists are cleared together because a cut and its note belong to each other;
        // clearing one alone would pair later cuts with the wrong labels. What the stock has
        // already received stays in it.
        m_waiting.clear();
        m_notes.clear();
    }
    bool CompleteCuts() override { return true; }
    void ResetCutState(std::int32_t) override;

    [[nodiscard]] Mesh GetStockMesh(const misc::vxstring& path, float, bool) override;

    // Not const, since GetChunks may have to work out the chunks before it can count them.
    [[nodiscard]] std::uint32_t GetNumberOfChunks() override { return GetChunks().GetCount(); }
    [[nodiscard]] Mesh GetChunkMesh(std::uint32_t chunk, float) override;
    void RemoveChunk(std::uint32_t chunk) override;
    void KeepChunksAtPoints(const std::vector<Point>& points, float tolerance) override;
    // The base class is private, so code outside cannot convert a Verifier to its chunk manager;
    // this is the way to get at it.
    [[nodiscard]] vxvChunkManager& GetChunkManager() override { return *this; }
    // Sets a flag and returns at once; no search for chunks takes place in this call.
    void DetectChunks() override { m_detectsChunks = true; }
    void SetChunkDetectionHandler(const misc::vxAutoPointer<VerifierUtil::vxvChunkDetectionHandler>& handler) override
    {
        m_chunkHandler = handler;
    }
    void MoveChunksTo(const std::vector<std::uint32_t>& chunks, vxRovanVerifier* other) override;
    void MoveChunksAtPointsTo(const std::vector<Point>& points, float tolerance, vxRovanVerifier* other) override;
    void TakeChunksBack(vxRovanVerifier* other) override;

    void SetTargetModel(const Mesh& mesh, bool) override;
    void EnableDeviationCheck(bool isEnabled) override { m_findsDeviations = isEnabled; }
    void SetDeviationOffset(float offset) override { m_deviationOffset = offset; }
    // The second argument has no effect, here and in SetExcessThreshold.
    void SetGougeThreshold(float threshold, float) override { m_gougeThreshold = threshold; }
    void SetExcessThreshold(float threshold, float) override { m_excessThreshold = threshold; }
    [[nodiscard]] std::vector<DeviationRecord> GetGouges() override;
    [[nodiscard]] std::vector<DeviationRecord> GetExcesses() override;

    std::uint32_t AddBody(const Mesh& mesh, float offset, const vxRigidFrame& frame) override;
    void SetBodyPose(std::uint32_t id, const vxRigidFrame& frame) override { m_touching.SetPose(id, frame); }
    void EnableBody(std::uint32_t id, bool isEnabled) override { m_touching.Enable(id, isEnabled); }
    void RemoveBody(std::uint32_t id) override { m_touching.Remove(id); }
    bool CheckCollision() override;
    [[nodiscard]] std::vector<std::uint32_t> GetCollidingIds() const override { return m_collidingIds; }
    [[nodiscard]] bool IsReachedBy(const verifier::PassingBody& body, float distance) override;

    [[nodiscard]] bool DisplaysStockItself() const override { return true; }
    void Draw() override;
    void SetHurried(bool isHurried) override { m_view.isHurried = isHurried; }
    void SetDrawMode(std::uint32_t mode) override { m_view.settings.mode = mode; }
    [[nodiscard]] std::uint32_t GetDrawMode() const override { return m_view.settings.mode; }
    [[nodiscard]] VerifierUtil::ColorScheme* GetColorScheme(std::uint32_t mode) override;
    // Takes three components of the colour; the fourth argument is ignored.
    void SetStockColor(float red, float green, float blue, float) override
    {
        m_view.settings.stockColor = {red, green, blue};
    }
    void ShowEdges(bool areShown) override { m_view.settings.showsEdges = areShown; }
    void AddToolColor(float red, float green, float blue, float) override;
    void SetCollisionColoring(bool holder, bool arbor, bool shaft) override;
    // Access by at() makes a standard container throw std::out_of_range for a bad index, instead
    // of writing outside the sections.
    void SetSectionPlane(std::uint32_t index, const SectionPlane& plane) override { m_view.sections.at(index) = plane; }
    [[nodiscard]] SectionPlane GetSectionPlane(std::uint32_t index) const override { return m_view.sections.at(index); }
    void RefineAreas(std::span<const VerifierUtil::RefineRegion> areas) override;
    // Both arguments are ignored: the call only switches the view to adaptive drawing, until
    // StopAdaptiveQuality.
    void StartAdaptiveQuality(std::uint32_t, const void*) override { m_view.isAdaptive = true; }
    void StopAdaptiveQuality() override;
    void SetSelectionMode(std::uint32_t mode) override { m_selectionMode = mode; }
    [[nodiscard]] std::uint32_t GetSelectionMode() const override { return m_selectionMode; }
    std::optional<PickedPoint> PickStockPoint(const Point& from, const Point& to) override;

    void RunModeCommandA() override;
    void RunModeCommandB() override;
    [[nodiscard]] std::uint64_t QueryState() const override;
    void ApplyRequest(void* request, std::uint32_t value) override;

    struct Distances
    {
        float shaft = 0;
        float arbor = 0;
        float holder = 0;
    };

private:
    /// What holds for the cuts that follow, worked out when the first of them comes.
    struct Settings
    {
        std::uint32_t tool;
        std::uint32_t toolNumber;
        // Not owned: the bodies must outlive these settings and every waiting cut that uses them.
        const Bodies* cuttingBodies; ///< or adding ones
        std::vector<CheckedPart> checkedParts;
        // Parallel to checkedParts, so both must grow together: contacts[2] is what a contact of
        // checkedParts[2] is recorded as.
        std::vector<std::uint32_t> contacts; ///< CutRecord::Contact for each of these parts
        bool hasSolids;
        bool isAdding;
        bool mayGetLost = false;             ///< see LostCuts
        bool isBlunt = false;                ///< see Move
        const Settings* following = nullptr; ///< of a cut that comes after each one; null for none
        ToolReach reach = {};                ///< of all these bodies
    };

    /// What belongs to a cut that waits.
    struct Note
    {
        MoveLabel label;
        // Not owned. The settings must neither move nor be destroyed while this note waits, even
        // when newer ones have become current.
        const Settings* settings;
    };

    /// Changes what holds for the cuts that follow.
    template <class T>
    void Set(T& setting, const T& value)
    {
        // Callers may repeat a setting before each move at no cost: only a real change makes the
        // settings be worked out again. With a distance of 2, setting 2 returns here, and setting
        // 3 goes on.
        if (setting == value)
            return;
        // Assigning comes first: should it throw, the settings worked out so far are still there.
        // ForgetSettings is noexcept, so a changed value is never left with settings made for the
        // old one.
        setting = value;
        ForgetSettings();
    }
    void ForgetSettings() noexcept;

    // In VerifierChunks.cpp, with all else that concerns chunks

    void SetChunkVisible(std::uint32_t chunk, bool isVisible) override;
    [[nodiscard]] bool IsChunkVisible(std::uint32_t chunk) override;
    [[nodiscard]] std::optional<float> GetChunkDistance(std::uint32_t chunk, const Point& direction) override;
    [[nodiscard]] const ChunkMap& GetChunks();
    // The result is a set, so several points that lie on one chunk name it once, and a chunk is
    // not moved or removed twice.
    [[nodiscard]] std::set<std::uint32_t> FindChunks(const std::vector<Point>& points, float tolerance);
    void RemoveChunks(const Stock::ChunkChoice& isRemoved);
    void MoveChunks(const std::set<std::uint32_t>& chunks, vxRovanVerifier* other);
    [[nodiscard]] Verifier& GetPeer(vxRovanVerifier* other);
    void TellOfChunks();

    // The pointer to member chooses which point of a Deviation is the worst one to report, and
    // isWanted which deviations count, so that one search can serve different kinds.
    [[nodiscard]] std::vector<DeviationRecord> FindDeviations(Deviation::Point Deviation::* worst,
                                                              const auto& isWanted);

    /// Drops the stock when the change fails half-way: it may lack parts of it, and nobody could tell.
    auto ChangeStock(const auto& change)
    {
        try
        {
            // Passes on what the change returns, which may be nothing. Because the return type is
            // plain auto, a reference would come back as a copy.
            return change();
        }
        catch (...)
        {
            // Comes before the exception goes on, so whoever catches it already finds the stock
            // gone. DropStock is noexcept, hence the original exception is the one that arrives,
            // with its own type.
            DropStock();
            throw;
        }
    }

    // Needs a stock and does not test for one, unlike GetChangeCount; callers have to make sure of
    // it first.
    [[nodiscard]] const Lattice& GetLattice() const noexcept { return m_stock.GetUnfinished().GetField().GetLattice(); }
    void MarkContact(MoveLabel& label, const Move& move, const Settings& settings, std::size_t part);
    [[nodiscard]] bool ReportProgress(std::uint32_t step);
    [[nodiscard]] StockView::Subject GetViewed();
    void Describe(auto& record, std::uint32_t cause) const;
    [[nodiscard]] SurfaceMesher& GetMesher(double tolerance);
    void AddCut(const vxRigidFrame& from, const vxRigidFrame& to, bool isTurning);
    void CheckHasRoom(const Bodies& bodies, const vxRigidFrame& from, const vxRigidFrame& to) const;
    [[nodiscard]] TurningLine GetTurningLine() const noexcept;
    [[nodiscard]] const Settings& GetSettings(Meeting meeting);
    [[nodiscard]] Settings MakeSettings(Meeting meeting);
    [[nodiscard]] const Settings* MakeFollowingSettings(Meeting meeting, cadcam::ToolParts::Mask parts);
    [[nodiscard]] ToolBodies& GetCurrentBodies();
    void CheckHasStock() const;
    void DropStock() noexcept;
    // Takes ownership of the stock, and gets its units in the same call so that the two cannot get
    // out of step.
    void TakeStock(std::unique_ptr<Stock> stock, measures::vxMeasurable::Units units);

    std::uint32_t m_workpieceModel = 3;
    std::uint32_t m_selectionMode = 0;
    VerifierUtil::ProgressHandler* m_progress = nullptr;
    misc::vxAutoPointer<misc::vxLogger> m_logger;

    float m_precision = 0;
    // The mesher, the lost cuts and the units below describe this one stock and have to be renewed
    // or dropped along with it.
    WholeStock m_stock;
    std::unique_ptr<SurfaceMesher> m_mesher; ///< when a mesh of this stock has been asked for
    std::optional<LostCuts> m_lostCuts;      ///< of this stock
    measures::vxMeasurable::Units m_units;
    LongList<MoveLabel> m_labels;
    std::vector<Touch> m_touches;
    // Starts with one empty comment, so there is a last one even before SetMoveComment is called.
    std::vector<misc::vxstring> m_comments = {{}}; ///< the last one is the current one
    WhileUnchanged<ChunkMap> m_chunks;
    std::set<std::uint32_t> m_awayChunks; ///< that another verifier has
    bool m_detectsChunks = false;
    misc::vxAutoPointer<VerifierUtil::vxvChunkDetectionHandler> m_chunkHandler;

    StockView m_view;
    std::size_t m_coloredTools = 0; ///< since the tools were set, or all had colours

    std::optional<Target> m_target;
    std::optional<KnownDeviations> m_deviations;
    bool m_findsDeviations = true;
    float m_deviationOffset = 0;
    float m_gougeThreshold = 0;
    float m_excessThreshold = 0;

    WhileUnchanged<cadcam::vx3dBoundingBox<float>> m_box;
    TouchingBodies m_touching;
    std::vector<std::uint32_t> m_collidingIds;
    // A deque, because adding at its end leaves the existing elements where they are. In a vector,
    // growth would move them and break the pointers held by settings and by Current.
    std::deque<ToolBodies> m_bodies; ///< of all tools that the stock has met: their moves name them

    std::vector<VerifierTool> m_tools;
    ToolPartSettings m_partSettings;                  ///< of tools that are set later
    std::vector<ToolPartSettings> m_toolPartSettings; ///< for each tool
    // Is 0 even while m_tools is empty, so it is a valid index only once tools have been set.
    std::size_t m_currentTool = 0;
    Parts m_cutParts = {};
    // Holds until SetCheckedParts is called, which replaces all flags at once: a part left out
    // there is no longer checked.
    Parts m_checkedParts = {.edge = true, .nonCuttingEdge = true, .arbor = true, .holder = true};
    Distances m_distances;
    TurningAxis m_turningAxis = TurningAxis::Z;
    Point m_turningCentre;
    std::uint32_t m_spindleMode = 0;
    bool m_isRapid = false;
    double m_tag = 0;
    std::uint32_t m_operation = 0;

    /// What has been worked out for the cuts of a tool that follow.
    struct Current
    {
        ToolBodies* bodies = nullptr;
        // Both start as null, which means not worked out yet. The value of a Meeting is the index,
        // so an additional Meeting would need a larger array.
        std::array<const Settings*, 2> settings{}; ///< for each Meeting
    };

    // Also a deque for the sake of stable addresses: notes, Current and the following member of
    // other settings point into it. Elements may go only when none of these names them any more.
    std::deque<Settings> m_settings;          ///< those that waiting cuts name, and the current ones
    // Lets tools alternate without losing work: if cuts use the tools at places 0 and 1 in turn,
    // each finds its own entry again instead of replacing that of the other.
    std::map<std::size_t, Current> m_current; ///< by the places of the tools: those of a turret take turns
    std::vector<verifier::Cut> m_waiting;
    // Kept in the same order and length as m_waiting: m_notes[5] belongs to m_waiting[5].
    std::vector<Note> m_notes; ///< of each that waits
};

}
