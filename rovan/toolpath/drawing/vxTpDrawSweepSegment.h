#pragma once

#include <rovan/toolpath/drawing/GlRings.h>
#include <rovan/toolpath/drawing/PointColors.h>
#include <rovan/toolpath/drawing/SweptVolumes.h>
#include <rovan/toolpath/drawing/SweptWay.h>

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace tpgraphic
{

/// The material that additive tools lay down: a ball as wide as the tool runs along each way that isn't rapid.
///
/// Volumes are made with the first frame that shows them, as finely as the settings say and the memory allows. Where
/// there is no room for one, the lines stay.
class vxTpDrawSweepSegment final : public SweptVolumes
{
public:
    using Quality = vxToolpathGraphicIniParams::SweepMeshQuality;

    /// @param diameters of the tool in each operation, in the units of the toolpath; 0 where it lays nothing down
    /// @param onRougher hears of the finest quality for which there was room, when that is less than the settings say.
    /// They should have it from then on. May be empty
    explicit vxTpDrawSweepSegment(std::vector<float> diameters, std::function<void(Quality)> onRougher = {})
        : m_diameters(std::move(diameters)), m_onRougher(std::move(onRougher))
    {
    }

    [[nodiscard]] bool IsSwept(std::size_t operation) const override;
    void Prepare(const DrawnSituation& situation) override;
    void Draw(const ToolpathRange& displayed, const DrawnSituation& situation) override;
    void SetGraphic(const misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>& graphic) override;
    void UpdateColors(const ToolpathRange& range) override;

private:
    /// What is to be swept in an operation, and how finely.
    struct Plan
    {
        std::size_t operation = 0;
        std::size_t level = 0; ///< see SweepDetail::Get
        std::size_t ringCount = 0;

        [[nodiscard]] std::size_t EstimateMemory() const;
    };
    struct Volume
    {
        std::unique_ptr<GlRings> rings; ///< null where nothing is swept
        std::vector<SweptMoves> moves;  ///< of each ring
        std::size_t changedBegin = 0;   ///< points that have other colours, as far as the next
        std::size_t changedEnd = 0;
    };

    [[nodiscard]] std::vector<Plan> MakePlans() const;
    [[nodiscard]] Plan MakePlan(std::size_t operation, std::size_t level) const;
    void LimitMemory(std::vector<Plan>& plans) const;
    void TellQuality(const std::vector<Plan>& plans);
    void MakeVolumes();
    [[nodiscard]] Volume MakeVolume(const Plan& plan);
    void UploadColors(std::size_t operation);
    [[nodiscard]] PointColors::Bytes GetColor(std::size_t operation, const SweptMoves& moves);

    misc::vxAutoPointer<rovan::vxToolPathGraphic<float>> m_graphic;
    std::vector<float> m_diameters;
    std::function<void(Quality)> m_onRougher;
    std::vector<Volume> m_volumes;                                       ///< one for each operation, once they are made
    std::map<std::size_t, std::shared_ptr<const RingIndices>> m_indices; ///< by the points of a ring
    std::optional<mmedia::GlOwner> m_owner;                              ///< since volumes are made
    std::optional<PointColors> m_colors;
    std::vector<PointColors::Bytes> m_colorsOfPiece; ///< so that memory isn't asked for each
    Quality m_quality = Quality::Lowest;
    GlPoints::Store m_store = GlPoints::Store::OpenGL;
};

} // namespace tpgraphic
