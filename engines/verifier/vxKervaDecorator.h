/*
 * Forwards the operations of the verifier interface to the verifier held in m_verifier and hands
 * back its results unchanged. Decorators can be nested, so a call travels inward from one to the
 * next until a plain verifier does the work. The operations that take another verifier do more:
 * they first send it through GetPeer, which stops a decorator's cutting and replaces it by the
 * verifier at the end of its chain. Control runs inward only: when the inner verifier calls one of
 * its own methods, an override in a derived decorator isn't reached. Apart from the pointer, no
 * state is kept here.
 */
#pragma once

#include <engines/verifier/vxRovanVerifier.h>

/// Stands before another verifier and passes everything on to it: derive from it to change single operations.
///
/// Without a verifier behind it, every operation raises "Accessing VX_NULL pointer".
class ROVAN_API vxKervaDecorator : public vxRovanVerifier
{
public:
    // The pointer is moved in without a test, so an empty one is accepted here and shows only at
    // the first operation.
    explicit vxKervaDecorator(misc::vxAutoPointer<vxRovanVerifier> verifier) : m_verifier(std::move(verifier)) {}

    /// The one that does the work, behind all decorators. It knows all cuts that were made until now.
    [[nodiscard]] vxRovanVerifier* GetInnermostVerifier();

    // Setters and getters reach the same object behind. A derived class that alters a value on its
    // way in must also undo that in the getter, or the caller reads back something other than what
    // he has set.
    void SetWorkpieceModel(std::uint32_t model) override { m_verifier->SetWorkpieceModel(model); }
    [[nodiscard]] std::uint32_t GetWorkpieceModel() const override { return m_verifier->GetWorkpieceModel(); }
    // The bare pointer is passed on and not kept: this class neither deletes the handler nor can
    // it tell later which one is set.
    void SetProgressHandler(VerifierUtil::ProgressHandler* handler) override
    {
        m_verifier->SetProgressHandler(handler);
    }
    void SetLogger(const misc::vxAutoPointer<misc::vxLogger>& logger) override { m_verifier->SetLogger(logger); }
    void SetPrecision(float cellSize) override { m_verifier->SetPrecision(cellSize); }
    [[nodiscard]] float GetPrecision() const override { return m_verifier->GetPrecision(); }
    void SetStockModel(const Mesh& mesh, float tolerance, const Point& minimum, const Point& maximum) override
    {
        m_verifier->SetStockModel(mesh, tolerance, minimum, maximum);
    }
    [[nodiscard]] bool HasStock() const override { return m_verifier->HasStock(); }
    [[nodiscard]] std::uint32_t GetChangeCount() const override { return m_verifier->GetChangeCount(); }
    [[nodiscard]] cadcam::vx3dBoundingBox<float> GetBoundingBox() override { return m_verifier->GetBoundingBox(); }
    void LoadWorkpieceFile(const misc::vxstring& path) override { m_verifier->LoadWorkpieceFile(path); }
    void SaveWorkpieceFile(const misc::vxstring& path) override { m_verifier->SaveWorkpieceFile(path); }
    void SetTools(const std::vector<VerifierTool>& tools) override { m_verifier->SetTools(tools); }
    void SetCurrentTool(std::uint64_t index) override { m_verifier->SetCurrentTool(index); }
    void SetCutParts(const Parts& parts) override { m_verifier->SetCutParts(parts); }
    [[nodiscard]] Parts GetToolPartFlagsA() const override { return m_verifier->GetToolPartFlagsA(); }
    void SetCheckedParts(const Parts& parts) override { m_verifier->SetCheckedParts(parts); }
    [[nodiscard]] Parts GetToolPartFlagsB() const override { return m_verifier->GetToolPartFlagsB(); }
    // The flag travels with the settings here and in the getter. An override that adjusts the
    // settings must hand on the same flag.
    void SetToolPartSettings(const ToolPartSettings& settings, bool isForCurrentTool) override
    {
        m_verifier->SetToolPartSettings(settings, isForCurrentTool);
    }
    [[nodiscard]] ToolPartSettings GetToolPartSettings(bool isForCurrentTool) const override
    {
        return m_verifier->GetToolPartSettings(isForCurrentTool);
    }
    void SetShaftProximity(float distance) override { m_verifier->SetShaftProximity(distance); }
    void SetArborProximity(float distance) override { m_verifier->SetArborProximity(distance); }
    void SetHolderProximity(float distance) override { m_verifier->SetHolderProximity(distance); }
    [[nodiscard]] float GetShaftProximity() const override { return m_verifier->GetShaftProximity(); }
    [[nodiscard]] float GetArborProximity() const override { return m_verifier->GetArborProximity(); }
    [[nodiscard]] float GetHolderProximity() const override { return m_verifier->GetHolderProximity(); }
    void SetTurningRotaryAxis(std::uint32_t axis) override { m_verifier->SetTurningRotaryAxis(axis); }
    void SetTurningCentre(const Point& centre) override { m_verifier->SetTurningCentre(centre); }
    void SetTurningSpindleMode(std::uint32_t mode) override { m_verifier->SetTurningSpindleMode(mode); }
    [[nodiscard]] std::uint32_t GetTurningSpindleMode() const override { return m_verifier->GetTurningSpindleMode(); }
    // Rapid mode, tag and comment go on at once, in the order of the caller's calls. An override
    // that holds cuts back must hold these back with them, or they would overtake the cuts that
    // they were set for.
    void SetRapidMode(bool isRapid) override { m_verifier->SetRapidMode(isRapid); }
    void SetCutTag(double tag) override { m_verifier->SetCutTag(tag); }
    void SetMoveComment(const misc::vxstring& comment) override { m_verifier->SetMoveComment(comment); }
    // Each kind of cut is forwarded by itself; none of the others comes through here. A derived
    // class that changes the poses of all motions must therefore override TurningCut, ThreadCut,
    // CircularCut and CircularSweepCut as well.
    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override { m_verifier->Cut(from, to); }
    void TurningCut(const vxRigidFrame& from, const vxRigidFrame& to) override { m_verifier->TurningCut(from, to); }
    void ThreadCut(const vxRigidFrame& from, const vxRigidFrame& to, float value2, float value3, bool value4) override
    {
        m_verifier->ThreadCut(from, to, value2, value3, value4);
    }
    void CircularCut(const vxRigidFrame& from, const vxRigidFrame& to, const Point& centre, const Point& axis) override
    {
        m_verifier->CircularCut(from, to, centre, axis);
    }
    void CircularSweepCut(const vxRigidFrame& pose, float value1, const Point& value2, const Point& value3,
                          float value4, float value5) override
    {
        m_verifier->CircularSweepCut(pose, value1, value2, value3, value4, value5);
    }
    [[nodiscard]] float GetTolerance() const override { return m_verifier->GetTolerance(); }
    std::vector<CutRecord> ExecuteCuts() override { return m_verifier->ExecuteCuts(); }
    [[nodiscard]] bool HasLostCuts() const override { return m_verifier->HasLostCuts(); }
    void BeginPieces() override { m_verifier->BeginPieces(); }
    bool EndPieces(bool areKept) override { return m_verifier->EndPieces(areKept); }
    // GetPeer calls this on a decorator that is about to exchange chunks. The call is virtual, so
    // an override in a derived class runs then too; it must pass the call on, or the decorators
    // and the verifier behind it won't hear of it.
    void StopCutting() override { m_verifier->StopCutting(); }
    bool CompleteCuts() override { return m_verifier->CompleteCuts(); }
    void ResetCutState(std::int32_t value) override { m_verifier->ResetCutState(value); }
    [[nodiscard]] Mesh GetStockMesh(const misc::vxstring& path, float tolerance, bool value2) override
    {
        return m_verifier->GetStockMesh(path, tolerance, value2);
    }
    // Chunk numbers aren't translated on the way: what counts as chunk 2 for the verifier behind
    // is also chunk 2 here, in GetChunkMesh, RemoveChunk and MoveChunksTo.
    [[nodiscard]] std::uint32_t GetNumberOfChunks() override { return m_verifier->GetNumberOfChunks(); }
    [[nodiscard]] Mesh GetChunkMesh(std::uint32_t chunk, float tolerance) override
    {
        return m_verifier->GetChunkMesh(chunk, tolerance);
    }
    void RemoveChunk(std::uint32_t chunk) override { m_verifier->RemoveChunk(chunk); }
    void KeepChunksAtPoints(const std::vector<Point>& points, float tolerance) override
    {
        m_verifier->KeepChunksAtPoints(points, tolerance);
    }
    // The reference comes from the verifier behind. Who works through it doesn't call this object,
    // so overrides such as one of RemoveChunk see nothing of it.
    [[nodiscard]] vxvChunkManager& GetChunkManager() override { return m_verifier->GetChunkManager(); }
    void DetectChunks() override { m_verifier->DetectChunks(); }
    void SetChunkDetectionHandler(const misc::vxAutoPointer<VerifierUtil::vxvChunkDetectionHandler>& handler) override
    {
        m_verifier->SetChunkDetectionHandler(handler);
    }
    void MoveChunksTo(const std::vector<std::uint32_t>& chunks, vxRovanVerifier* other) override
    {
        // GetPeer runs before the chunks are moved, as its result is an argument of the call. If
        // other is a decorator A around a decorator B around a verifier V, A is told to stop
        // cutting and V is passed on. A plain verifier goes through as it is, and so does null,
        // for which the cast fails.
        m_verifier->MoveChunksTo(chunks, GetPeer(other));
    }
    void MoveChunksAtPointsTo(const std::vector<Point>& points, float tolerance, vxRovanVerifier* other) override
    {
        // If m_verifier is a decorator too, it calls GetPeer again with the result. That changes
        // nothing, because the innermost verifier is no decorator and comes back as it went in.
        m_verifier->MoveChunksAtPointsTo(points, tolerance, GetPeer(other));
    }
    // In this direction, too, a decorator given as other is told to stop cutting first, while a
    // plain verifier gets no such call from here.
    void TakeChunksBack(vxRovanVerifier* other) override { m_verifier->TakeChunksBack(GetPeer(other)); }
    void SetTargetModel(const Mesh& mesh, bool value1) override { m_verifier->SetTargetModel(mesh, value1); }
    void EnableDeviationCheck(bool isEnabled) override { m_verifier->EnableDeviationCheck(isEnabled); }
    void SetDeviationOffset(float offset) override { m_verifier->SetDeviationOffset(offset); }
    void SetGougeThreshold(float threshold, float value1) override { m_verifier->SetGougeThreshold(threshold, value1); }
    void SetExcessThreshold(float threshold, float value1) override
    {
        m_verifier->SetExcessThreshold(threshold, value1);
    }
    [[nodiscard]] std::vector<DeviationRecord> GetGouges() override { return m_verifier->GetGouges(); }
    [[nodiscard]] std::vector<DeviationRecord> GetExcesses() override { return m_verifier->GetExcesses(); }
    // The number is given out by the verifier behind and returned as it is, so it fits
    // SetBodyPose, EnableBody and RemoveBody at any depth of the chain. Bodies that a derived
    // class adds for itself share this numbering with the caller's.
    std::uint32_t AddBody(const Mesh& mesh, float offset, const vxRigidFrame& frame) override
    {
        return m_verifier->AddBody(mesh, offset, frame);
    }
    void SetBodyPose(std::uint32_t id, const vxRigidFrame& frame) override { m_verifier->SetBodyPose(id, frame); }
    void EnableBody(std::uint32_t id, bool isEnabled) override { m_verifier->EnableBody(id, isEnabled); }
    void RemoveBody(std::uint32_t id) override { m_verifier->RemoveBody(id); }
    bool CheckCollision() override { return m_verifier->CheckCollision(); }
    // A separate call from CheckCollision: an override that leaves out some bodies in one of them
    // must do so in the other, or the answer and the list contradict each other.
    [[nodiscard]] std::vector<std::uint32_t> GetCollidingIds() const override { return m_verifier->GetCollidingIds(); }
    [[nodiscard]] bool IsReachedBy(const verifier::PassingBody& body, float distance) override
    {
        return m_verifier->IsReachedBy(body, distance);
    }
    [[nodiscard]] bool DisplaysStockItself() const override { return m_verifier->DisplaysStockItself(); }
    void Draw() override { m_verifier->Draw(); }
    void SetHurried(bool isHurried) override { m_verifier->SetHurried(isHurried); }
    void SetDrawMode(std::uint32_t mode) override { m_verifier->SetDrawMode(mode); }
    [[nodiscard]] std::uint32_t GetDrawMode() const override { return m_verifier->GetDrawMode(); }
    // The caller gets a pointer to change the scheme with. Such changes go past this object, so an
    // override sees the request for the scheme but not what is done to it.
    [[nodiscard]] VerifierUtil::ColorScheme* GetColorScheme(std::uint32_t mode) override
    {
        return m_verifier->GetColorScheme(mode);
    }
    void SetSectionPlane(std::uint32_t index, const SectionPlane& plane) override
    {
        m_verifier->SetSectionPlane(index, plane);
    }
    [[nodiscard]] SectionPlane GetSectionPlane(std::uint32_t index) const override
    {
        return m_verifier->GetSectionPlane(index);
    }
    // The span only refers to the caller's areas and nothing is copied here. An override that
    // wants to use them after it has returned needs a copy of its own.
    void RefineAreas(std::span<const VerifierUtil::RefineRegion> areas) override { m_verifier->RefineAreas(areas); }
    void StartAdaptiveQuality(std::uint32_t value1, const void* value2) override
    {
        m_verifier->StartAdaptiveQuality(value1, value2);
    }
    void StopAdaptiveQuality() override { m_verifier->StopAdaptiveQuality(); }
    void SetSelectionMode(std::uint32_t mode) override { m_verifier->SetSelectionMode(mode); }
    [[nodiscard]] std::uint32_t GetSelectionMode() const override { return m_verifier->GetSelectionMode(); }
    std::optional<PickedPoint> PickStockPoint(const Point& from, const Point& to) override
    {
        return m_verifier->PickStockPoint(from, to);
    }
    void RunModeCommandA() override { m_verifier->RunModeCommandA(); }
    void RunModeCommandB() override { m_verifier->RunModeCommandB(); }
    [[nodiscard]] std::uint64_t QueryState() const override { return m_verifier->QueryState(); }
    void ApplyRequest(void* request, std::uint32_t value) override { m_verifier->ApplyRequest(request, value); }
    // What the verifier behind reports goes straight to this handler and not through the
    // decorator. To filter or change the messages, a derived class has to pass on a handler of its
    // own that wraps this one.
    void SetNotificationHandler(const misc::vxAutoPointer<VerifierUtil::NotificationHandler>& handler) override
    {
        m_verifier->SetNotificationHandler(handler);
    }
    void SetOperation(std::uint32_t operation) override { m_verifier->SetOperation(operation); }
    void SetFeed(float feed) override { m_verifier->SetFeed(feed); }
    void SetSpindleSpeed(float speed) override { m_verifier->SetSpindleSpeed(speed); }
    void SetTargetModelTolerance(float tolerance) override { m_verifier->SetTargetModelTolerance(tolerance); }
    void SetDeviationTolerance(float tolerance) override { m_verifier->SetDeviationTolerance(tolerance); }
    void AddToolColor(float red, float green, float blue, float opacity) override
    {
        m_verifier->AddToolColor(red, green, blue, opacity);
    }
    // The fourth number is named transparency here but opacity in AddToolColor. Neither is
    // converted on the way, so a value for one can't simply be reused for the other.
    void SetStockColor(float red, float green, float blue, float transparency) override
    {
        m_verifier->SetStockColor(red, green, blue, transparency);
    }
    void ShowEdges(bool areShown) override { m_verifier->ShowEdges(areShown); }
    // The order is holder, arbor, shaft, the reverse of the proximity setters above. As all three
    // are bool, the compiler wouldn't notice if two were swapped.
    void SetCollisionColoring(bool holder, bool arbor, bool shaft) override
    {
        m_verifier->SetCollisionColoring(holder, arbor, shaft);
    }
    void SetCountLimit(std::uint32_t limit) override { m_verifier->SetCountLimit(limit); }
    void SetFirstFixedValue(std::uint32_t value) override { m_verifier->SetFirstFixedValue(value); }
    void SetSecondFixedValue(std::uint32_t value) override { m_verifier->SetSecondFixedValue(value); }
    void SetVerifierOption(bool isOn) override { m_verifier->SetVerifierOption(isOn); }
    void SetHostString(const misc::vxstring& text) override { m_verifier->SetHostString(text); }
    void SetSpindleInformation(const Point& direction, std::uint32_t first, std::uint32_t second) override
    {
        m_verifier->SetSpindleInformation(direction, first, second);
    }
    // An operation added to the interface needs its forwarding here as well. If it has a body in
    // the base class, leaving it out still compiles, but the call then acts on the decorator
    // itself and never reaches the verifier behind.
    void SetRuntimeAdjustmentLevel(std::uint32_t level) override { m_verifier->SetRuntimeAdjustmentLevel(level); }

protected:
    /// The next one.
    [[nodiscard]] vxRovanVerifier& GetVerifier() const { return *m_verifier; }

private:
    /// Verifiers can only exchange chunks with each other, not with decorators.
    [[nodiscard]] static vxRovanVerifier* GetPeer(vxRovanVerifier* other);

    // Private, so that derived classes reach it through GetVerifier and can't exchange it. Being
    // const doesn't extend to what it points at: a const method can still change the verifier
    // behind.
    misc::vxAutoPointer<vxRovanVerifier> m_verifier;
};
