#pragma once

#include <engines/verifier/Target.h>
#include <engines/verifier/ToolBodies.h>
#include <engines/verifier/TouchingBodies.h>
#include <engines/verifier/core/SurfaceMesher.h>
#include <engines/verifier/vxRovanVerifier.h>

#include <deque>
#include <set>

namespace verifier
{

/// Gathers cuts with the settings that hold for them, and hands them to the stock.
class Verifier final : public vxRovanVerifier
{
public:
    Verifier();

    void SetPrecision(float cellSize) override { m_precision = cellSize; }
    [[nodiscard]] float GetPrecision() const override { return m_precision; }

    void SetStockModel(const Mesh& mesh, float tolerance, const Point& minimum, const Point& maximum) override;
    [[nodiscard]] bool HasStock() const override { return m_stock != nullptr; }
    void LoadWorkpieceFile(const misc::vxstring& path) override;
    void SaveWorkpieceFile(const misc::vxstring& path) override;

    /// The same from anywhere.
    void Load(misc::vxBinInputStream& stream);

    void SetTools(const std::vector<VerifierTool>& tools) override;
    void SetCurrentTool(std::uint64_t index) override;
    void SetCutParts(const Parts& parts) override;
    void SetCheckedParts(const Parts& parts) override;
    void SetProximity(const Distances& distances) override;
    void SetRapidMode(bool isRapid) override;
    void SetTurningRotaryAxis(std::uint32_t axis) override;
    void SetTurningSpindleMode(std::uint32_t mode) override { m_spindleMode = mode; }
    [[nodiscard]] std::uint32_t GetTurningSpindleMode() const override { return m_spindleMode; }
    void SetCutTag(double tag) override { m_tag = tag; }

    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override;
    void TurningCut(const vxRigidFrame& from, const vxRigidFrame& to) override { Cut(from, to); }
    void ThreadCut(const vxRigidFrame& from, const vxRigidFrame& to, float, float, bool) override;
    void CircularCut(const vxRigidFrame& from, const vxRigidFrame& to, const Point& centre, const Point& axis) override;
    std::vector<CutRecord> ExecuteCuts() override;
    void StopCutting() override { m_waiting.clear(); }

    [[nodiscard]] Mesh GetStockMesh() override;

    [[nodiscard]] std::uint32_t GetNumberOfChunks() override { return GetChunks().GetCount(); }
    [[nodiscard]] Mesh GetChunkMesh(std::uint32_t chunk) override;
    void RemoveChunk(std::uint32_t chunk) override;
    void KeepChunksAtPoints(const std::vector<Point>& points, float tolerance) override;

    void SetTargetModel(const Mesh& mesh, bool) override { m_target.emplace(*mesh); }
    void SetDeviationOffset(float offset) override { m_deviationOffset = offset; }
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

private:
    /// What holds for the cuts that follow, worked out when the first of them comes.
    struct Settings
    {
        std::uint32_t tool;
        std::uint32_t toolNumber;
        const Bodies* cuttingBodies;
        std::vector<CheckedPart> checkedParts;
        std::vector<std::uint32_t> contacts; ///< CutRecord::Contact for each of these parts
        bool hasSolids;
    };

    struct WaitingCut
    {
        vxRigidFrame from;
        vxRigidFrame to;
        TurningAxis turningAxis;
        double tag;
        const Settings* settings;
    };

    /// Of the moves that the stock remembers.
    struct MoveLabel
    {
        double tag;
        std::uint64_t toolNumber; ///< as wide as the tag, so that files have no gaps
    };

    [[nodiscard]] std::vector<DeviationRecord> FindDeviations(const std::function<bool(double)>& isWanted) const;
    [[nodiscard]] const ChunkMap& GetChunks();
    [[nodiscard]] SurfaceMesher& GetMesher();
    void AddCut(const vxRigidFrame& from, const vxRigidFrame& to, bool isTurning);
    [[nodiscard]] bool IsOnTurningAxis(const vxRigidFrame& pose) const;
    [[nodiscard]] const Settings& GetSettings(Meeting meeting);
    [[nodiscard]] Settings MakeSettings(Meeting meeting);
    [[nodiscard]] ToolBodies& GetCurrentBodies();
    void CheckHasStock() const;
    void DropStock() noexcept;
    void TakeStock(std::unique_ptr<Stock> stock, measures::vxMeasurable::Units units);

    float m_precision = 0;
    std::unique_ptr<Stock> m_stock;
    std::unique_ptr<SurfaceMesher> m_mesher; ///< when a mesh of this stock has been asked for
    measures::vxMeasurable::Units m_units;
    std::vector<MoveLabel> m_labels;
    std::optional<ChunkMap> m_chunks; ///< those of the change
    std::uint32_t m_chunksChange = 0;

    std::optional<Target> m_target;
    float m_deviationOffset = 0;
    float m_gougeThreshold = 0;
    float m_excessThreshold = 0;

    std::optional<collision::Body> m_stockBody; ///< that of the change
    std::uint32_t m_stockBodyChange = 0;
    TouchingBodies m_touching;
    std::vector<std::uint32_t> m_collidingIds;
    std::deque<ToolBodies> m_bodies; ///< of all tools that the stock has met: their moves name them

    std::vector<VerifierTool> m_tools;
    std::size_t m_currentTool = 0;
    Parts m_cutParts = {};
    Parts m_checkedParts = {.edge = true, .nonCuttingEdge = true, .arbor = true, .holder = true};
    Distances m_distances;
    TurningAxis m_turningAxis = TurningAxis::Z;
    std::uint32_t m_spindleMode = 0;
    bool m_isRapid = false;
    double m_tag = 0;

    /// What has been worked out for the cuts that follow.
    struct Current
    {
        ToolBodies* bodies = nullptr;
        std::array<const Settings*, 2> settings{}; ///< for each Meeting

        bool operator==(const Current&) const = default;
    };

    std::deque<Settings> m_settings; ///< those that waiting cuts name, and the current ones
    Current m_current;
    std::vector<WaitingCut> m_waiting;
};

}
