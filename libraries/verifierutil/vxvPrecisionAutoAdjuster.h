#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/tools/base/vxTool.h>

#include <misc/core/vxAutoPointer.h>

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace VerifierUtil
{

/// Finds out whether a stock can be kept in finer cells than usual: a flat plate, seen from above, of which a job that
/// isn't too long cuts only a part.
class vxvPrecisionAutoAdjuster
{
public:
    using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;
    using Tools = std::vector<misc::vxAutoPointer<cadcam::vxTool>>;

    /// A step for jobs that sweep up to this share of the stock.
    struct Step
    {
        float area = 0;
        float factor = 1; ///< by which the cells get smaller
    };

    /// Shares are between 0 and 1.
    struct vxAdjustmentSettings
    {
        bool isEnabled = true;
        float maxTriangles = 10'000;
        float minNailsFromAbove = 0.7F; ///< of the lines along which the stock is kept
        float maxMoves = 40'000;
        float rasterX = 100; ///< how finely the stock is looked at
        float rasterY = 100;
        float minFlatShare = 0.8F;
        std::array<Step, 6> steps{{{0.1F, 4.25F}, {0.2F, 4}, {0.3F, 3.75F}, {0.4F, 3.5F}, {0.6F, 3.25F}, {0.8F, 3}}};
    };

    /// What was found about a job: the first reason against it, or that there is none.
    enum class Verdict : std::int32_t
    {
        None, ///< nobody has looked yet
        Suitable,
        Disabled,
        UnsupportedTools, ///< that turn, saw or cut with a wire
        UnsuitableMesh,
        MostlySides,
        TooManyMoves,
        NotFlat,
        NoTools
    };

    /// What nobody has measured is below 0.
    struct vxAdjustmentInfo
    {
        Verdict verdict = Verdict::None;
        std::int32_t triangles = -1;
        float nailsFromAbove = -1;
        float flatShare = -1;
        float coverage = -1; ///< the share of the stock that the job sweeps
        float factor = 1;
        std::int64_t milliseconds = 0; ///< that all of this took
    };

    /// A place of a tool's tip over the stock.
    struct TracePoint
    {
        cadcam::vxTPoint3d<float> position;
        bool isRapid = false; ///< it gets there without cutting, and the next cut counts from where the last one ended
    };

    /// The way of one tool, in the coordinates of the stock.
    struct Trace
    {
        float diameter = 0; ///< of the tool; 0 when it has none
        std::vector<TracePoint> points;
    };

    /// @param stock may be null
    /// @param moveCount of the whole job
    vxvPrecisionAutoAdjuster(const Mesh& stock, std::uint32_t moveCount) : m_stock(stock), m_moveCount(moveCount) {}

    [[nodiscard]] const vxAdjustmentSettings& GetSettings() const noexcept { return m_settings; }
    /// What the file doesn't say stays as it is.
    /// @throws vxmiscException NoNumberInText
    void ReadSettings(const misc::vxstring& iniFile, const misc::vxstring& section);

    /// @param tools of the whole job
    /// @returns whether the job is suitable; the info says why not
    bool CheckApplicability(const Tools& tools, vxAdjustmentInfo& info) const;

    /// The job has to be suitable. A tool without a diameter leaves the factor at 1.
    void ComputeAdjustment(std::span<const Trace> traces, vxAdjustmentInfo& info) const;

private:
    [[nodiscard]] Verdict Judge(const Tools& tools, vxAdjustmentInfo& info) const;
    [[nodiscard]] float ComputeCoverage(std::span<const Trace> traces) const;

    vxAdjustmentSettings m_settings;
    Mesh m_stock;
    std::uint32_t m_moveCount;
};

} // namespace VerifierUtil
