#pragma once

#include <engines/verifier/vxRovanVerifier.h>

/// Stands before another verifier and passes everything on to it: derive from it to change single operations.
///
/// Without a verifier behind it, every operation raises "Accessing VX_NULL pointer".
class ROVAN_API vxKervaDecorator : public vxRovanVerifier
{
public:
    explicit vxKervaDecorator(misc::vxAutoPointer<vxRovanVerifier> verifier) : m_verifier(std::move(verifier)) {}

    /// The one that does the work, behind all decorators. It knows all cuts that were made until now.
    [[nodiscard]] vxRovanVerifier* GetInnermostVerifier();

    void SetWorkpieceModel(std::uint32_t model) override { PassOn().SetWorkpieceModel(model); }
    [[nodiscard]] std::uint32_t GetWorkpieceModel() const override { return PassOn().GetWorkpieceModel(); }
    void SetProgressHandler(VerifierUtil::ProgressHandler* handler) override { PassOn().SetProgressHandler(handler); }
    void SetLogger(const misc::vxAutoPointer<misc::vxLogger>& logger) override { PassOn().SetLogger(logger); }
    void SetPrecision(float cellSize) override { PassOn().SetPrecision(cellSize); }
    [[nodiscard]] float GetPrecision() const override { return PassOn().GetPrecision(); }
    void SetStockModel(const Mesh& mesh, float tolerance, const Point& minimum, const Point& maximum) override
    {
        PassOn().SetStockModel(mesh, tolerance, minimum, maximum);
    }
    [[nodiscard]] bool HasStock() const override { return PassOn().HasStock(); }
    [[nodiscard]] std::uint32_t GetChangeCount() const override { return PassOn().GetChangeCount(); }
    [[nodiscard]] cadcam::vx3dBoundingBox<float> GetBoundingBox() override { return PassOn().GetBoundingBox(); }
    void LoadWorkpieceFile(const misc::vxstring& path) override { PassOn().LoadWorkpieceFile(path); }
    void SaveWorkpieceFile(const misc::vxstring& path) override { PassOn().SaveWorkpieceFile(path); }
    void SetTools(const std::vector<VerifierTool>& tools) override { PassOn().SetTools(tools); }
    void SetCurrentTool(std::uint64_t index) override { PassOn().SetCurrentTool(index); }
    void SetCutParts(const Parts& parts) override { PassOn().SetCutParts(parts); }
    [[nodiscard]] Parts GetToolPartFlagsA() const override { return PassOn().GetToolPartFlagsA(); }
    void SetCheckedParts(const Parts& parts) override { PassOn().SetCheckedParts(parts); }
    [[nodiscard]] Parts GetToolPartFlagsB() const override { return PassOn().GetToolPartFlagsB(); }
    void SetToolPartSettings(const ToolPartSettings& settings, bool isForCurrentTool) override
    {
        PassOn().SetToolPartSettings(settings, isForCurrentTool);
    }
    [[nodiscard]] ToolPartSettings GetToolPartSettings(bool isForCurrentTool) const override
    {
        return PassOn().GetToolPartSettings(isForCurrentTool);
    }
    void SetShaftProximity(float distance) override { PassOn().SetShaftProximity(distance); }
    void SetArborProximity(float distance) override { PassOn().SetArborProximity(distance); }
    void SetHolderProximity(float distance) override { PassOn().SetHolderProximity(distance); }
    [[nodiscard]] float GetShaftProximity() const override { return PassOn().GetShaftProximity(); }
    [[nodiscard]] float GetArborProximity() const override { return PassOn().GetArborProximity(); }
    [[nodiscard]] float GetHolderProximity() const override { return PassOn().GetHolderProximity(); }
    void SetTurningRotaryAxis(std::uint32_t axis) override { PassOn().SetTurningRotaryAxis(axis); }
    void SetTurningCentre(const Point& centre) override { PassOn().SetTurningCentre(centre); }
    void SetTurningSpindleMode(std::uint32_t mode) override { PassOn().SetTurningSpindleMode(mode); }
    [[nodiscard]] std::uint32_t GetTurningSpindleMode() const override { return PassOn().GetTurningSpindleMode(); }
    void SetRapidMode(bool isRapid) override { PassOn().SetRapidMode(isRapid); }
    void SetCutTag(double tag) override { PassOn().SetCutTag(tag); }
    void SetMoveComment(const misc::vxstring& comment) override { PassOn().SetMoveComment(comment); }
    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override { PassOn().Cut(from, to); }
    void TurningCut(const vxRigidFrame& from, const vxRigidFrame& to) override { PassOn().TurningCut(from, to); }
    void ThreadCut(const vxRigidFrame& from, const vxRigidFrame& to, float value2, float value3, bool value4) override
    {
        PassOn().ThreadCut(from, to, value2, value3, value4);
    }
    void CircularCut(const vxRigidFrame& from, const vxRigidFrame& to, const Point& centre, const Point& axis) override
    {
        PassOn().CircularCut(from, to, centre, axis);
    }
    void CircularSweepCut(const vxRigidFrame& pose, float value1, const Point& value2, const Point& value3,
                          float value4, float value5) override
    {
        PassOn().CircularSweepCut(pose, value1, value2, value3, value4, value5);
    }
    [[nodiscard]] float GetTolerance() const override { return PassOn().GetTolerance(); }
    std::vector<CutRecord> ExecuteCuts() override { return PassOn().ExecuteCuts(); }
    std::vector<CutRecord> ExecuteCutsAside() override { return PassOn().ExecuteCutsAside(); }
    [[nodiscard]] bool CanExecuteAside() const override { return PassOn().CanExecuteAside(); }
    void BeginPieces() override { PassOn().BeginPieces(); }
    bool EndPieces(bool areKept) override { return PassOn().EndPieces(areKept); }
    void StopCutting() override { PassOn().StopCutting(); }
    bool CompleteCuts() override { return PassOn().CompleteCuts(); }
    void ResetCutState(std::int32_t value) override { PassOn().ResetCutState(value); }
    [[nodiscard]] Mesh GetStockMesh(const misc::vxstring& path, float tolerance, bool value2) override
    {
        return PassOn().GetStockMesh(path, tolerance, value2);
    }
    [[nodiscard]] std::uint32_t GetNumberOfChunks() override { return PassOn().GetNumberOfChunks(); }
    [[nodiscard]] Mesh GetChunkMesh(std::uint32_t chunk, float tolerance) override
    {
        return PassOn().GetChunkMesh(chunk, tolerance);
    }
    void RemoveChunk(std::uint32_t chunk) override { PassOn().RemoveChunk(chunk); }
    void KeepChunksAtPoints(const std::vector<Point>& points, float tolerance) override
    {
        PassOn().KeepChunksAtPoints(points, tolerance);
    }
    [[nodiscard]] vxvChunkManager& GetChunkManager() override { return PassOn().GetChunkManager(); }
    void DetectChunks() override { PassOn().DetectChunks(); }
    void SetChunkDetectionHandler(const misc::vxAutoPointer<VerifierUtil::vxvChunkDetectionHandler>& handler) override
    {
        PassOn().SetChunkDetectionHandler(handler);
    }
    void MoveChunksTo(const std::vector<std::uint32_t>& chunks, vxRovanVerifier* other) override
    {
        PassOn().MoveChunksTo(chunks, GetPeer(other));
    }
    void MoveChunksAtPointsTo(const std::vector<Point>& points, float tolerance, vxRovanVerifier* other) override
    {
        PassOn().MoveChunksAtPointsTo(points, tolerance, GetPeer(other));
    }
    void TakeChunksBack(vxRovanVerifier* other) override { PassOn().TakeChunksBack(GetPeer(other)); }
    void SetTargetModel(const Mesh& mesh, bool value1) override { PassOn().SetTargetModel(mesh, value1); }
    void EnableDeviationCheck(bool isEnabled) override { PassOn().EnableDeviationCheck(isEnabled); }
    void SetDeviationOffset(float offset) override { PassOn().SetDeviationOffset(offset); }
    void SetGougeThreshold(float threshold, float value1) override { PassOn().SetGougeThreshold(threshold, value1); }
    void SetExcessThreshold(float threshold, float value1) override { PassOn().SetExcessThreshold(threshold, value1); }
    [[nodiscard]] std::vector<DeviationRecord> GetGouges() override { return PassOn().GetGouges(); }
    [[nodiscard]] std::vector<DeviationRecord> GetExcesses() override { return PassOn().GetExcesses(); }
    std::uint32_t AddBody(const Mesh& mesh, float offset, const vxRigidFrame& frame) override
    {
        return PassOn().AddBody(mesh, offset, frame);
    }
    void SetBodyPose(std::uint32_t id, const vxRigidFrame& frame) override { PassOn().SetBodyPose(id, frame); }
    void EnableBody(std::uint32_t id, bool isEnabled) override { PassOn().EnableBody(id, isEnabled); }
    void RemoveBody(std::uint32_t id) override { PassOn().RemoveBody(id); }
    bool CheckCollision() override { return PassOn().CheckCollision(); }
    [[nodiscard]] std::vector<std::uint32_t> GetCollidingIds() const override { return PassOn().GetCollidingIds(); }
    [[nodiscard]] bool IsReachedBy(const verifier::PassingBody& body, float distance) override
    {
        return PassOn().IsReachedBy(body, distance);
    }
    [[nodiscard]] bool DisplaysStockItself() const override { return PassOn().DisplaysStockItself(); }
    void Draw() override { PassOn().Draw(); }
    void SetHurried(bool isHurried) override { PassOn().SetHurried(isHurried); }
    void SetDrawMode(std::uint32_t mode) override { PassOn().SetDrawMode(mode); }
    [[nodiscard]] std::uint32_t GetDrawMode() const override { return PassOn().GetDrawMode(); }
    [[nodiscard]] VerifierUtil::ColorScheme* GetColorScheme(std::uint32_t mode) override
    {
        return PassOn().GetColorScheme(mode);
    }
    void SetSectionPlane(std::uint32_t index, const SectionPlane& plane) override
    {
        PassOn().SetSectionPlane(index, plane);
    }
    [[nodiscard]] SectionPlane GetSectionPlane(std::uint32_t index) const override
    {
        return PassOn().GetSectionPlane(index);
    }
    void RefineAreas(std::span<const VerifierUtil::RefineRegion> areas) override { PassOn().RefineAreas(areas); }
    void StartAdaptiveQuality(std::uint32_t value1, const void* value2) override
    {
        PassOn().StartAdaptiveQuality(value1, value2);
    }
    void StopAdaptiveQuality() override { PassOn().StopAdaptiveQuality(); }
    void SetSelectionMode(std::uint32_t mode) override { PassOn().SetSelectionMode(mode); }
    [[nodiscard]] std::uint32_t GetSelectionMode() const override { return PassOn().GetSelectionMode(); }
    std::optional<PickedPoint> PickStockPoint(const Point& from, const Point& to) override
    {
        return PassOn().PickStockPoint(from, to);
    }
    void RunModeCommandA() override { PassOn().RunModeCommandA(); }
    void RunModeCommandB() override { PassOn().RunModeCommandB(); }
    [[nodiscard]] std::uint64_t QueryState() const override { return PassOn().QueryState(); }
    void ApplyRequest(void* request, std::uint32_t value) override { PassOn().ApplyRequest(request, value); }
    void SetNotificationHandler(const misc::vxAutoPointer<VerifierUtil::NotificationHandler>& handler) override
    {
        PassOn().SetNotificationHandler(handler);
    }
    void SetOperation(std::uint32_t operation) override { PassOn().SetOperation(operation); }
    void SetFeed(float feed) override { PassOn().SetFeed(feed); }
    void SetSpindleSpeed(float speed) override { PassOn().SetSpindleSpeed(speed); }
    void SetTargetModelTolerance(float tolerance) override { PassOn().SetTargetModelTolerance(tolerance); }
    void SetDeviationTolerance(float tolerance) override { PassOn().SetDeviationTolerance(tolerance); }
    void AddToolColor(float red, float green, float blue, float opacity) override
    {
        PassOn().AddToolColor(red, green, blue, opacity);
    }
    void SetStockColor(float red, float green, float blue, float transparency) override
    {
        PassOn().SetStockColor(red, green, blue, transparency);
    }
    void ShowEdges(bool areShown) override { PassOn().ShowEdges(areShown); }
    void SetCollisionColoring(bool holder, bool arbor, bool shaft) override
    {
        PassOn().SetCollisionColoring(holder, arbor, shaft);
    }
    void SetCountLimit(std::uint32_t limit) override { PassOn().SetCountLimit(limit); }
    void SetFirstFixedValue(std::uint32_t value) override { PassOn().SetFirstFixedValue(value); }
    void SetSecondFixedValue(std::uint32_t value) override { PassOn().SetSecondFixedValue(value); }
    void SetVerifierOption(bool isOn) override { PassOn().SetVerifierOption(isOn); }
    void SetHostString(const misc::vxstring& text) override { PassOn().SetHostString(text); }
    void SetSpindleInformation(const Point& direction, std::uint32_t first, std::uint32_t second) override
    {
        PassOn().SetSpindleInformation(direction, first, second);
    }
    void SetRuntimeAdjustmentLevel(std::uint32_t level) override { PassOn().SetRuntimeAdjustmentLevel(level); }

protected:
    /// The next one, past BeforePassingOn.
    [[nodiscard]] vxRovanVerifier& GetVerifier() const { return *m_verifier; }

    /// Comes before each call that is passed on.
    virtual void BeforePassingOn() const {}

private:
    [[nodiscard]] vxRovanVerifier& PassOn() const
    {
        BeforePassingOn();
        return *m_verifier;
    }

    /// Verifiers can only exchange chunks with each other, not with decorators.
    [[nodiscard]] static vxRovanVerifier* GetPeer(vxRovanVerifier* other);

    misc::vxAutoPointer<vxRovanVerifier> m_verifier;
};
