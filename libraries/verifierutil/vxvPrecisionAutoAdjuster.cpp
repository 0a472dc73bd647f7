/*
 * Judges whether a job suits an automatic adjustment of precision and picks a factor by how much
 * of the stock, seen from above, its tools sweep. ReadSettings takes the limits from an ini file,
 * CheckApplicability tests mesh, moves and tools against them, and ComputeAdjustment looks up the
 * factor for the coverage of the traces. The last two report through the caller's info and add
 * their time to it. ComputeAdjustment relies on a stock being there, which a verdict of Suitable
 * ensures.
 */
#include <verifierutil/vxvPrecisionAutoAdjuster.h>

#include <verifierutil/CoverageRaster.h>

#include <cadcam/mesh/ParallelRays.h>
#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/core/numbertext.h>
#include <misc/files/inifile.h>
#include <misc/files/namesetting.h>
#include <misc/threads/vxStopClock.h>

#include <algorithm>
#include <functional>

namespace VerifierUtil
{
namespace
{

using Adjuster = vxvPrecisionAutoAdjuster;
using Settings = Adjuster::vxAdjustmentSettings;
using Info = Adjuster::vxAdjustmentInfo;
using Verdict = Adjuster::Verdict;
using Mesh = cadcam::vxTMesh<float>;
using StockBox = cadcam::vx3dBoundingBox<float>;
using StockPoint = cadcam::vxTPoint3d<float>;

// Ties a key to the setting it fills, so that one loop can read them all.
struct Number
{
    const char16_t* key;
    float Settings::* value;
};

// The files of users have these spellings.
constexpr Number Numbers[] = {
    {u"precautoadjustmentmeshsizetreshold", &Settings::maxTriangles},
    {u"precautoadjustmentnailsmajoritytreshold", &Settings::minNailsFromAbove},
    {u"precautoadjustmenttoolpathsizetreshold", &Settings::maxMoves},
    {u"precautoadjustmentrasterx", &Settings::rasterX},
    {u"precautoadjustmentrastery", &Settings::rasterY},
    {u"precautoadjustmentmeshflatnesstreshold", &Settings::minFlatShare},
};

struct StepKeys
{
    const char16_t* area;
    const char16_t* factor;
};

// The entry at an index belongs to the step at the same index in the settings, so the order
// matters and there must be an entry for each step.
constexpr StepKeys Steps[] = {
    {u"precautoadjustmentfirstadjustmentarea", u"precautoadjustmentfirstadjustmentfactor"},
    {u"precautoadjustmentsecondadjustmentarea", u"precautoadjustmentsecondadjustmentfactor"},
    {u"precautoadjustmentthirdadjustmentarea", u"precautoadjustmentthirdadjustmentfactor"},
    {u"precautoadjustmentfourthadjustmentarea", u"precautoadjustmentfourthadjustmentfactor"},
    {u"precautoadjustmentfifthadjustmentarea", u"precautoadjustmentfifthadjustmentfactor"},
    {u"precautoadjustmentsixthadjustmentarea", u"precautoadjustmentsixthadjustmentfactor"},
};

/// Adds the time that its life takes.
class Timer
{
public:
    // Adds to the total instead of setting it, so that the times of several calls with one info
    // sum up. As this happens on destruction, early returns are counted too.
    explicit Timer(std::int64_t& total) : m_total(total) { m_clock.Start(); }
    Timer(const Timer&) = delete;
    Timer& operator=(const Timer&) = delete;
    ~Timer()
    {
        m_clock.Stop();
        m_total += m_clock.GetTotalMilliseconds();
    }

private:
    std::int64_t& m_total;
    misc::vxStopClock m_clock;
};

/// A stock is kept along lines in three directions, as many as its sides have room for. Gives the share of those that
/// lead down.
float GetNailsFromAbove(const StockBox& box)
{
    // A box of 100 by 100 by 20 gives 10000 / (10000 + 2000 + 2000), about 0.71, and a cube a
    // third. A box without any size gives no number, which Judge refuses.
    const float top = box.GetSizeX() * box.GetSizeY();
    return top / (top + box.GetSizeX() * box.GetSizeZ() + box.GetSizeY() * box.GetSizeZ());
}

/// Where lines from above meet the mesh first. Those that miss it have no place here.
std::vector<float> FindTopHeights(const Mesh& mesh, const StockBox& box, const Settings& settings)
{
    constexpr float Inwards = 1e-6F; // so that the first lines don't run along the sides
    const cadcam::ParallelRays rays(mesh, {0, 0, -1});
    // With a side of 100 and a raster of 50, lines stand about 2 apart, from 0 to 98. A raster
    // need not be whole: 2.5 gives columns 0, 1 and 2.
    const float stepX = box.GetSizeX() / (settings.rasterX - 2 * Inwards);
    const float stepY = box.GetSizeY() / (settings.rasterY - 2 * Inwards);
    std::vector<float> heights;
    for (int column = 0; static_cast<float>(column) < settings.rasterX; ++column)
        for (int row = 0; static_cast<float>(row) < settings.rasterY; ++row)
        {
            // Lines start above the box and lead down, so the hit with the largest z is the one
            // met first.
            const auto hits = rays.CalculateIntersections({box.min.x + (static_cast<float>(column) * stepX + Inwards),
                                                           box.min.y + Inwards + static_cast<float>(row) * stepY,
                                                           box.max.z + 1});
            if (!hits.empty())
                heights.push_back(std::ranges::max(hits, {}, [](const auto& hit) { return hit.point.z; }).point.z);
        }
    return heights;
}

/// The largest share of the view from above that lies at one height.
float GetFlatShare(const Mesh& mesh, const StockBox& box, const Settings& settings)
{
    std::vector<float> heights = FindTopHeights(mesh, box, settings);
    // Sorting puts equal heights side by side, so that each run can be skipped at once: 1, 1, 3,
    // 3, 3 has runs of 2 and 3, and the largest is 3. Heights have to be exactly equal to count as
    // one.
    std::ranges::sort(heights);
    std::ptrdiff_t largest = 0;
    for (auto begin = heights.begin(); begin != heights.end();)
    {
        const auto end = std::upper_bound(begin, heights.end(), *begin);
        largest = std::max(largest, end - begin);
        begin = end;
    }
    // Divided by the whole raster and not by the number of heights, so that lines that miss the
    // mesh lower the share.
    return static_cast<float>(largest) / (settings.rasterX * settings.rasterY);
}

bool IsUnsupported(const misc::vxAutoPointer<cadcam::vxTool>& tool)
{
    using Types = cadcam::vxToolTypes;
    return Types::IsTurningTool(*tool) || Types::IsWireTool(*tool) || Types::IsSawingTool(*tool);
}

} // namespace

void vxvPrecisionAutoAdjuster::ReadSettings(const misc::vxstring& iniFile, const misc::vxstring& section)
{
    constexpr unsigned int Length = 256;
    const auto read = [&](const char16_t* key, float& value)
    {
        // The present value is passed as the default for a key that the file lacks.
        const misc::vxstring text = misc::ReadIniString(section, key, misc::ToString(value, 0), iniFile, Length);
        value = misc::NameSettingOnFailure(section, key, iniFile, [&] { return misc::FromString<float>(text); });
    };

    m_settings.isEnabled = misc::ReadIniBool(section, u"precautoadjustmentenable", m_settings.isEnabled, iniFile);
    for (const auto& [key, value] : Numbers)
        read(key, m_settings.*value);
    for (std::size_t i = 0; i < m_settings.steps.size(); ++i)
    {
        read(Steps[i].area, m_settings.steps[i].area);
        read(Steps[i].factor, m_settings.steps[i].factor);
    }
}

bool vxvPrecisionAutoAdjuster::CheckApplicability(const Tools& tools, vxAdjustmentInfo& info) const
{
    const Timer timer(info.milliseconds);
    // Set before judging, so that a job that is refused ends with a factor of 1.
    info.factor = 1;
    info.verdict = Judge(tools, info);
    return info.verdict == Verdict::Suitable;
}

// The first test that fails decides the verdict, and what later tests would have put into info
// keeps its former value. Shooting lines at the mesh takes the most work and waits until the mesh,
// its box and the moves have passed.
Verdict vxvPrecisionAutoAdjuster::Judge(const Tools& tools, vxAdjustmentInfo& info) const
{
    if (!m_settings.isEnabled)
        return Verdict::Disabled;

    info.triangles = m_stock ? static_cast<std::int32_t>(m_stock->GetTriangles().size()) : 0;
    // A missing stock counts as 0 triangles and ends here, so that m_stock can be used below.
    if (info.triangles == 0 || static_cast<float>(info.triangles) > m_settings.maxTriangles)
        return Verdict::UnsuitableMesh;

    const StockBox box = m_stock->GetBoundingBox();
    info.nailsFromAbove = GetNailsFromAbove(box);
    // Negated, so that a share that is no number is refused as well.
    if (!(info.nailsFromAbove >= m_settings.minNailsFromAbove))
        return Verdict::MostlySides;
    if (static_cast<float>(m_moveCount) > m_settings.maxMoves)
        return Verdict::TooManyMoves;

    info.flatShare = GetFlatShare(*m_stock, box, m_settings);
    if (!(info.flatShare >= m_settings.minFlatShare))
        return Verdict::NotFlat;
    if (tools.empty())
        return Verdict::NoTools;
    return std::ranges::any_of(tools, IsUnsupported) ? Verdict::UnsupportedTools : Verdict::Suitable;
}

void vxvPrecisionAutoAdjuster::ComputeAdjustment(std::span<const Trace> traces, vxAdjustmentInfo& info) const
{
    const Timer timer(info.milliseconds);
    info.coverage = ComputeCoverage(traces);
    // The first step whose area reaches the coverage wins, so areas have to ascend: with 0.1, 0.3
    // and 0.6, a coverage of 0.2 takes the second. Beyond the last area, or when the coverage is
    // no number, the factor is 1.
    const auto step =
        std::ranges::find_if(m_settings.steps, [&](const Step& each) { return each.area >= info.coverage; });
    info.factor = step != m_settings.steps.end() ? step->factor : 1;
}

float vxvPrecisionAutoAdjuster::ComputeCoverage(std::span<const Trace> traces) const
{
    // Without traces, or with a tool that has no diameter, the whole stock is taken as swept.
    if (traces.empty() || std::ranges::any_of(traces, [](const Trace& trace) { return trace.diameter == 0; }))
        return 1;
    const StockBox box = m_stock->GetBoundingBox();
    CoverageRaster raster({{box.min.x, box.min.y}, {box.max.x, box.max.y}}, m_settings.rasterX, m_settings.rasterY);
    for (const Trace& trace : traces)
        for (const TracePoint* last = trace.points.data(); const TracePoint& point : trace.points)
            if (!point.isRapid)
            {
                const StockPoint& from = last->position;
                const StockPoint& to = point.position;
                // Heights are dropped, so a move straight up or down has equal ends here and marks
                // nothing.
                raster.Sweep({from.x, from.y}, {to.x, to.y}, trace.diameter);
                last = &point;
            }
    return raster.GetCoverage();
}

} // namespace VerifierUtil
