#pragma once

#include <engines/collision/vxRigidFrame.h>
#include <engines/verifier/ColorScheme.h>
#include <engines/verifier/CutRecord.h>
#include <engines/verifier/DeviationRecord.h>
#include <engines/verifier/PickedPoint.h>
#include <engines/verifier/ToolPartSettings.h>
#include <engines/verifier/VerifierTool.h>
#include <engines/verifier/listeners.h>
#include <engines/verifier/vxvChunkManager.h>

#include <cadcam/mesh/vxTMesh.h>

#include <misc/messages/vxLogger.h>

#include <verifierutil/RefineRegion.h>

#include <functional>
#include <optional>
#include <span>
#include <vector>

namespace verifier
{
struct PassingBody;
}

/// Knows what is left of a stock after any number of cuts, with tools that may stand and turn in any direction.
///
///     const std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
///     verifier->SetPrecision(0.1F);
///     verifier->SetStockModel(block, 0.01F);
///     verifier->SetTools({{mill, 1}});
///     verifier->SetCurrentTool(0);
///     verifier->Cut({10, 10, -2}, {90, 10, -2});
///     verifier->ExecuteCuts();
///     const auto part = verifier->GetStockMesh();
///
/// Everything is in the frame of the stock and in its unit; tools are converted to it. The place of a tool is that of
/// its tip, with +z towards the holder. What isn't built yet raises misc::vxException, so that no cut is ever missing
/// in silence. docs/material-removal.md tells how the stock is kept, and how exact it is.
///
/// One thread at a time may use a verifier; several verifiers may work side by side.
class ROVAN_API vxRovanVerifier
{
public:
    using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;
    using Point = cadcam::vxTPoint3d<float>;

    /// Bits for the parts of a tool.
    struct Parts
    {
        bool edge = true;
        bool nonCuttingEdge = false; ///< the shaft
        bool arbor = false;
        bool holder = false;

        bool operator==(const Parts&) const = default;
    };

    virtual ~vxRovanVerifier() = default;

    /// 1: cuts come from above only; 3, the start value: from anywhere. Any stock can do both, so this is only kept.
    virtual void SetWorkpieceModel(std::uint32_t model) = 0;
    [[nodiscard]] virtual std::uint32_t GetWorkpieceModel() const = 0;

    /// Hears how far a new stock or target has come, and can stop it; null: nobody does. Must last until the next one.
    virtual void SetProgressHandler(VerifierUtil::ProgressHandler* handler) = 0;

    /// Gets a line for each new stock.
    virtual void SetLogger(const misc::vxAutoPointer<misc::vxLogger>& logger) = 0;

    /// The size of the cells in which the stock is kept. It holds for the next stock. 0, the start value, takes a
    /// thousandth of the longest side of that stock.
    virtual void SetPrecision(float cellSize) = 0;
    [[nodiscard]] virtual float GetPrecision() const = 0;

    /// Takes a new, uncut stock, and drops the cuts that still wait.
    /// @param mesh closed, facing outwards
    /// @param tolerance how far the mesh may run from the true shape of the stock
    /// @param minimum, maximum the room in which tools may add material; two equal points for none
    /// @throws misc::vxException for a mesh that isn't closed, and for cells so small that the stock has too many. The
    /// old stock stays then.
    virtual void SetStockModel(const Mesh& mesh, float tolerance, const Point& minimum = {},
                               const Point& maximum = {}) = 0;
    [[nodiscard]] virtual bool HasStock() const = 0;

    /// Goes up whenever the stock changes; 0 for one that is as it was taken.
    [[nodiscard]] virtual std::uint32_t GetChangeCount() const = 0;

    /// The box around what is left; empty without a stock.
    [[nodiscard]] virtual cadcam::vx3dBoundingBox<float> GetBoundingBox() = 0;

    /// Takes the stock of a file as it was saved, with all that had been cut, and drops the cuts that still wait.
    /// @throws misc::vxException for a file that can't be read or is damaged; the old stock stays then
    virtual void LoadWorkpieceFile(const misc::vxstring& path) = 0;

    /// Saves the stock as it is after the executed cuts.
    /// @throws misc::vxException when that fails; an old file stays then
    virtual void SaveWorkpieceFile(const misc::vxstring& path) = 0;

    /// Replaces the tools; the first is the current one.
    virtual void SetTools(const std::vector<VerifierTool>& tools) = 0;
    /// @throws misc::vxIdxRangeException
    virtual void SetCurrentTool(std::uint64_t index) = 0;

    /// Which parts of all tools remove material, from the next cut on. At first only the edge does.
    virtual void SetCutParts(const Parts& parts) = 0;
    [[nodiscard]] virtual Parts GetToolPartFlagsA() const = 0;

    /// Whose contact with material is recorded: at first all, but for an edge that removes it. Other parts can do both.
    virtual void SetCheckedParts(const Parts& parts) = 0;
    [[nodiscard]] virtual Parts GetToolPartFlagsB() const = 0;

    /// What a single tool may do; one that may not cut collides with all its parts.
    /// @param isForCurrentTool else for all, also for those that are set later
    virtual void SetToolPartSettings(const ToolPartSettings& settings, bool isForCurrentTool) = 0;
    [[nodiscard]] virtual ToolPartSettings GetToolPartSettings(bool isForCurrentTool) const = 0;

    // From which distances a near miss is recorded; 0, the start value, for none.
    virtual void SetShaftProximity(float distance) = 0;
    virtual void SetArborProximity(float distance) = 0;
    virtual void SetHolderProximity(float distance) = 0;
    [[nodiscard]] virtual float GetShaftProximity() const = 0;
    [[nodiscard]] virtual float GetArborProximity() const = 0;
    [[nodiscard]] virtual float GetHolderProximity() const = 0;

    /// Along which axis of its coordinates the line runs about which the stock can turn: 0 for x, 1 for y, 2 for z,
    /// which is the start value. Holds for the cuts that follow.
    /// @throws misc::vxException for other numbers
    virtual void SetTurningRotaryAxis(std::uint32_t axis) = 0;

    /// Any point of that line; the origin at first.
    virtual void SetTurningCentre(const Point& centre) = 0;

    /// 1: the stock turns while it is cut. Otherwise it stands still.
    virtual void SetTurningSpindleMode(std::uint32_t mode) = 0;
    [[nodiscard]] virtual std::uint32_t GetTurningSpindleMode() const = 0;

    /// In rapid moves the edge removes material, too, but its contact is recorded. Nothing is added.
    virtual void SetRapidMode(bool isRapid) = 0;

    /// Names the cuts that follow: n is the end of move n, n - 1 + f lies inside it.
    virtual void SetCutTag(double tag) = 0;

    /// Is given back with the deviations that the cuts leave.
    virtual void SetMoveComment(const misc::vxstring& comment) = 0;

    /// Moves the tip straight, while the tool turns evenly about one axis, the shorter way.
    /// @throws misc::vxException without a stock or a tool, and for a tool with a part that would have to cut or to be
    /// checked, but whose shape isn't known; for material that would be added outside the room for it
    virtual void Cut(const vxRigidFrame& from, const vxRigidFrame& to) = 0;

    /// The same.
    virtual void TurningCut(const vxRigidFrame& from, const vxRigidFrame& to) = 0;

    /// The same for an insert in a stock that turns, whatever the mode: all that it passes becomes air, not only the
    /// thread. Taps and the like cut as always. The last three values are kept for callers and have no effect.
    virtual void ThreadCut(const vxRigidFrame& from, const vxRigidFrame& to, float, float, bool) = 0;

    /// The same on an arc that runs counter-clockwise about the axis, less than a full turn, and rises evenly along it.
    /// @param centre anywhere on the axis
    virtual void CircularCut(const vxRigidFrame& from, const vxRigidFrame& to, const Point& centre,
                             const Point& axis) = 0;

    /// @throws misc::vxException always: nobody has said what it sweeps
    virtual void CircularSweepCut(const vxRigidFrame& pose, float, const Point&, const Point&, float, float) = 0;

    /// How far runs of cuts may stray from the line that takes their place.
    [[nodiscard]] virtual float GetTolerance() const = 0;

    /// Removes the material of all cuts since the last call.
    /// @returns in the order of the cuts, the contacts of each move that had any. The last record tells whether the
    /// stock has changed since the last call; when it hasn't and there were no contacts, there is none.
    /// @throws what else goes wrong on the way. The stock is gone then, since cuts may be missing in it.
    virtual std::vector<CutRecord> ExecuteCuts() = 0;

    /// Whether much of what was cut since SetTools has left no trace, since a tool is pointed and the cells are large.
    [[nodiscard]] virtual bool HasLostCuts() const = 0;

    /// All cuts are executed, and pieces of a longer one follow. When it is whole, they can be taken back and it can be
    /// made in one go: a body that comes deeper with each piece may touch too little in any of them to be recorded.
    virtual void BeginPieces() {}
    /// @param areKept else all is as it was before them
    /// @returns whether they have gone. They stay when something else has changed the stock meanwhile
    virtual bool EndPieces(bool /*areKept*/) { return false; }

    /// Drops the cuts that have not been executed.
    virtual void StopCutting() = 0;

    /// The programme has come to its end.
    /// @returns true
    virtual bool CompleteCuts() = 0;

    /// As after the start, but with the same stock, tools and settings: no cuts wait, the first tool is the current
    /// one, and the tag is 0.
    virtual void ResetCutState(std::int32_t) = 0;

    /// The stock as it is after the executed cuts: a closed mesh that faces outwards. The next one with the same
    /// tolerance takes less time.
    /// @param tolerance how far it may run from the surface for the sake of fewer triangles, which makes it several
    /// times smaller. With 0 it follows as closely as the cells allow
    /// @param path of an STL file that gets the mesh, too; empty for none
    /// @throws misc::vxException without a stock, and when the file can't be written
    [[nodiscard]] virtual Mesh GetStockMesh(const misc::vxstring& path = {}, float tolerance = 0, bool = false) = 0;

    /// Into how many separate chunks the executed cuts have divided the stock. Their numbers, from 0, hold until the
    /// next cut or removal; those that are out with another verifier keep theirs.
    [[nodiscard]] virtual std::uint32_t GetNumberOfChunks() = 0;
    /// @param tolerance as for GetStockMesh
    /// @returns a mesh without triangles for a chunk that isn't there
    [[nodiscard]] virtual Mesh GetChunkMesh(std::uint32_t chunk, float tolerance = 0) = 0;
    /// One that isn't there is ignored.
    virtual void RemoveChunk(std::uint32_t chunk) = 0;

    /// Removes all chunks that none of the points is in, or as near to as the tolerance.
    /// @throws misc::vxException when that would leave nothing; the stock stays then
    virtual void KeepChunksAtPoints(const std::vector<Point>& points, float tolerance) = 0;

    /// Hides single chunks, and tells how far they can go. It lasts as long as this verifier.
    [[nodiscard]] virtual vxvChunkManager& GetChunkManager() = 0;

    /// From now on, the handler is told when executed cuts have left more than one chunk.
    virtual void DetectChunks() = 0;
    virtual void
    SetChunkDetectionHandler(const misc::vxAutoPointer<VerifierUtil::vxvChunkDetectionHandler>& handler) = 0;

    /// Gives these chunks to another verifier, whose stock they become. Here, they are gone.
    /// @param chunks those that aren't there are ignored
    /// @param other one that CreateVerifier has made, not a decorator
    /// @throws misc::vxException for other verifiers, and when there is no such chunk
    virtual void MoveChunksTo(const std::vector<std::uint32_t>& chunks, vxRovanVerifier* other) = 0;

    /// The same for the chunks that any of the points is in, or as near to as the tolerance.
    virtual void MoveChunksAtPointsTo(const std::vector<Point>& points, float tolerance, vxRovanVerifier* other) = 0;

    /// Takes back what is left of chunks that another verifier got from this one. It has no stock afterwards.
    /// @throws misc::vxException when its stock has another origin, or this one was replaced
    virtual void TakeChunksBack(vxRovanVerifier* other) = 0;

    /// What the stock should become.
    /// @throws misc::vxException for a mesh that isn't closed; the old target stays then
    virtual void SetTargetModel(const Mesh& mesh, bool) = 0;

    /// Without it, there are no deviations. It is on at first.
    virtual void EnableDeviationCheck(bool isEnabled) = 0;

    /// Deviations are told from the surface of the target moved outwards by this; inwards below 0.
    virtual void SetDeviationOffset(float offset) = 0;

    /// @param threshold below 0: how deep a gouge must be at least
    virtual void SetGougeThreshold(float threshold, float) = 0;
    virtual void SetExcessThreshold(float threshold, float) = 0;

    /// Where too much has been removed: for each move the worst place. Sees the executed cuts.
    /// @returns nothing without a target
    [[nodiscard]] virtual std::vector<DeviationRecord> GetGouges() = 0;

    /// Where too much is left. What no move has cut comes as many small places.
    [[nodiscard]] virtual std::vector<DeviationRecord> GetExcesses() = 0;

    /// Something that may touch the stock, without removing anything.
    /// @param offset by which it is larger than its mesh, which also finds near misses
    /// @returns its number, which nothing else in this process has had
    virtual std::uint32_t AddBody(const Mesh& mesh, float offset, const vxRigidFrame& frame) = 0;

    // Unknown numbers are ignored.
    virtual void SetBodyPose(std::uint32_t id, const vxRigidFrame& frame) = 0;
    virtual void EnableBody(std::uint32_t id, bool isEnabled) = 0;
    virtual void RemoveBody(std::uint32_t id) = 0;

    /// Whether a body is deeper in the stock than a cell: those that rest on it are not. Sees the executed cuts.
    virtual bool CheckCollision() = 0;

    /// Those that the last check has found.
    [[nodiscard]] virtual std::vector<std::uint32_t> GetCollidingIds() const = 0;

    /// Whether the body comes nearer to the stock than the distance on its way, or, when that lies below 0, deeper into
    /// it. Sees the executed cuts.
    [[nodiscard]] virtual bool IsReachedBy(const verifier::PassingBody& body, float distance) = 0;

    // How it looks

    /// Whether Draw shows it. Otherwise whoever shows the stock shows its mesh.
    [[nodiscard]] virtual bool DisplaysStockItself() const = 0;

    /// Draws what the executed cuts have left, in the current context of OpenGL, with its matrices, its lights, and the
    /// opacity of its material. All its state is as before afterwards, also when something is raised.
    virtual void Draw() = 0;
    /// While it is on, Draw shows a much rougher surface, in a fraction of the time: many cuts come.
    virtual void SetHurried(bool /*isHurried*/) {}

    /// By what the surface is coloured.
    struct DrawMode
    {
        enum : std::uint32_t
        {
            Solid = 0,     ///< all in the colour of the stock, as in the other modes what hasn't been cut
            Deviation = 1, ///< by the distance from the target
            Tool = 2,      ///< by the tool that left it
            Operation = 3,
            PathLength = 4,  ///< by the length of the move that left it
            Height = 5,      ///< by how far that move rose or fell
            Orientation = 6, ///< by how far the tool turned in it
            Chunks = 7,
            Textures = 8, ///< there are no textures, so this and the next are as Solid
            TexturesAndCollisions = 9,
            RemovedMaterial = 12, ///< by how much has been taken off there
            GougeAndExcess = 13   ///< by what GetGouges and GetExcesses would tell
        };
    };

    /// 3 at first. Other numbers look like 0.
    virtual void SetDrawMode(std::uint32_t mode) = 0;
    [[nodiscard]] virtual std::uint32_t GetDrawMode() const = 0;

    /// Belongs to the verifier.
    /// @returns null for modes without colours of their own
    [[nodiscard]] virtual VerifierUtil::ColorScheme* GetColorScheme(std::uint32_t mode) = 0;

    /// @param transparency isn't used: Draw asks OpenGL
    virtual void SetStockColor(float red, float green, float blue, float transparency) = 0;

    /// Whether lines show where the surface bends sharply. At first none do.
    virtual void ShowEdges(bool /*areShown*/) {}

    /// Of the tools one after the other, and again from the first. SetTools begins anew.
    virtual void AddToolColor(float red, float green, float blue, float opacity) = 0;

    /// Whether places show that these parts of a tool have touched the stock there. At first all do.
    virtual void SetCollisionColoring(bool holder, bool arbor, bool shaft) = 0;

    struct SectionPlane
    {
        Point direction = {0, 1, 0};
        float distance = 0; ///< from the origin, along the direction
        bool isOn = false;
    };
    static constexpr std::uint32_t SectionPlaneCount = 2;

    /// What lies beyond the plane is neither drawn nor picked, and the cut is closed.
    /// @param index below SectionPlaneCount
    virtual void SetSectionPlane(std::uint32_t index, const SectionPlane& plane) = 0;
    [[nodiscard]] virtual SectionPlane GetSectionPlane(std::uint32_t index) const = 0;

    /// From the next Draw on, shows these parts of the stock as if its cells were smaller, as long as it isn't cut.
    /// Takes the place of what was asked for before. The stock stays as it is, and so does all that is told of it.
    ///
    /// Takes up to some tenths of a second, and none for the same areas again. Has no effect while chunks are hidden or
    /// coloured, nor for a stock whose moves aren't all known: one that another verifier has had, or from an old file.
    virtual void RefineAreas(std::span<const VerifierUtil::RefineRegion> areas) = 0;

    /// While it is on, the stock is drawn faster and a little less exact as long as the view moves or the stock is cut.
    /// The verifiers of a simulation also call RefineAreas for what the user sees, once neither the view nor the stock
    /// has changed for two seconds. Both values are kept for callers and have no effect.
    virtual void StartAdaptiveQuality(std::uint32_t, const void*) = 0;
    virtual void StopAdaptiveQuality() = 0;

    // What the user does with it

    /// What a pick does beside telling its point.
    struct SelectionMode
    {
        enum : std::uint32_t
        {
            KeepChunk = 4,  ///< removes all chunks but the picked one
            DeleteChunk = 5 ///< removes the picked chunk
        };
    };

    /// 0 at first. Other numbers are kept for callers.
    virtual void SetSelectionMode(std::uint32_t mode) = 0;
    [[nodiscard]] virtual std::uint32_t GetSelectionMode() const = 0;

    /// Where a line first meets what is drawn of the stock. Both points are in its coordinates.
    /// @returns nothing when it misses the stock
    virtual std::optional<PickedPoint> PickStockPoint(const Point& from, const Point& to) = 0;

    // Nobody has said what these do: they raise misc::vxException.
    virtual void RunModeCommandA() = 0;
    virtual void RunModeCommandB() = 0;
    [[nodiscard]] virtual std::uint64_t QueryState() const = 0;
    virtual void ApplyRequest(void* request, std::uint32_t value) = 0;

    // What callers may tell, though nothing depends on it.
    virtual void SetNotificationHandler(const misc::vxAutoPointer<VerifierUtil::NotificationHandler>& /*handler*/) {}
    virtual void SetOperation(std::uint32_t /*operation*/) {}
    virtual void SetFeed(float /*feed*/) {}
    virtual void SetSpindleSpeed(float /*speed*/) {}
    virtual void SetTargetModelTolerance(float /*tolerance*/) {}
    virtual void SetDeviationTolerance(float /*tolerance*/) {}
    virtual void SetCountLimit(std::uint32_t /*limit*/) {}
    virtual void SetFirstFixedValue(std::uint32_t /*value*/) {}
    virtual void SetSecondFixedValue(std::uint32_t /*value*/) {}
    virtual void SetVerifierOption(bool /*isOn*/) {}
    virtual void SetHostString(const misc::vxstring& /*text*/) {}
    virtual void SetSpindleInformation(const Point& /*direction*/, std::uint32_t /*first*/, std::uint32_t /*second*/) {}
    virtual void SetRuntimeAdjustmentLevel(std::uint32_t /*level*/) {}
};

extern "C"
{
    /// The caller owns it.
    [[nodiscard]] vxRovanVerifier* CreateVerifier();
    void FreeVerifier(vxRovanVerifier* verifier);
    [[nodiscard]] std::uint32_t GetVerifierVersion() noexcept;
}
