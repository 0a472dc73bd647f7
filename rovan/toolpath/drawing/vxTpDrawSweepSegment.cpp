#include <rovan/toolpath/drawing/vxTpDrawSweepSegment.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <cmath>
#include <new>
#include <numbers>

namespace tpgraphic
{
namespace
{

using Quality = vxTpDrawSweepSegment::Quality;

constexpr std::size_t MemoryBudget = std::size_t{600} << 20;

/// What a volume would take as single triangles. It takes a seventh of that, but so the budget also keeps frames short.
std::size_t EstimateMemory(const vxTpDrawSweepSegment::Plan& plan)
{
    constexpr std::size_t verticesPerPoint = 6;
    constexpr std::size_t bytesPerVertex = 24;
    return verticesPerPoint * bytesPerVertex * SweepDetail::Get(plan.level).pointsPerRing * plan.ringCounts[plan.level];
}

/// @param diameter in mm
std::size_t ChooseLevel(Quality quality, double diameter)
{
    if (quality != Quality::Lowest)
        return static_cast<std::size_t>(quality) - 2;
    constexpr std::array<std::pair<double, std::size_t>, 4> levels = {{{1, 1}, {5, 2}, {10, 3}, {20, 4}}};
    return std::ranges::min_element(levels, {}, [&](const auto& level) { return std::abs(level.first - diameter); })
        ->second;
}

/// So that the ring, which has corners, is as wide as the tool on average: else rough beads would leave gaps.
float GetRadius(float diameter, std::size_t pointsPerRing)
{
    return diameter / (1 + std::cos(std::numbers::pi_v<float> / static_cast<float>(pointsPerRing)));
}

GlRings::Vertex MakeVertex(const SweptRing::Point& center, const SweptRing::Point& normal, float radius)
{
    const auto pack = [](float value) { return static_cast<std::int8_t>(std::lround(127 * value)); };
    return {center + radius * normal, {pack(normal.x), pack(normal.y), pack(normal.z), 0}};
}

} // namespace

void vxTpDrawSweepSegment::SetGraphic(const misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>& graphic)
{
    m_graphic = graphic;
    m_volumes.clear();
    m_owner.reset();
}

bool vxTpDrawSweepSegment::IsSwept(std::size_t operation) const
{
    return operation < m_volumes.size() && m_volumes[operation].rings != nullptr;
}

void vxTpDrawSweepSegment::Prepare(const DrawnSituation& situation)
{
    if (!m_graphic)
        return;
    const vxToolpathGraphicIniParams& settings = situation.settings;
    const auto store = settings.IsSweepFoceUseLists() || settings.IsCompatilibityRenderModeEnabled()
                           ? GlPoints::Store::Memory
                           : GlPoints::Store::OpenGL;
    if (!m_owner || !m_owner->IsCurrent() || m_quality != settings.GetSweepQuality() || m_store != store)
    {
        m_quality = settings.GetSweepQuality();
        m_store = store;
        MakeVolumes();
    }
    if (const PointColors colors(settings); m_colors != colors)
    {
        m_colors = colors;
        UpdateColors({{}, {m_volumes.size(), 0}});
    }
    for (std::size_t operation = 0; operation < m_volumes.size(); ++operation)
        if (m_volumes[operation].changedBegin < m_volumes[operation].changedEnd)
            UploadColors(operation);
}

std::vector<vxTpDrawSweepSegment::Plan> vxTpDrawSweepSegment::MakePlans(Quality quality) const
{
    const double scale = measures::GetScaleFactor(m_graphic->GetUnits(), measures::vxUnitsFactory::Metric);
    std::vector<Plan> plans;
    const auto& operations = *m_graphic->GetOperationsVectorPtr();
    for (std::size_t index = 0; index < std::min(operations.size(), m_diameters.size()); ++index)
        if (m_diameters[index] > 0 && !operations[index].IsDummy())
            plans.push_back({.operation = index,
                             .ringCounts = SweptWay::CountRings(operations[index]),
                             .level = ChooseLevel(quality, scale * m_diameters[index])});
    std::erase_if(plans, [](const Plan& plan) { return plan.ringCounts[plan.level] == 0; });
    return plans;
}

void vxTpDrawSweepSegment::LimitMemory(std::vector<Plan>& plans, std::size_t budget)
{
    const auto takesLess = [&](std::size_t a, std::size_t b)
    { return EstimateMemory(plans[a]) < EstimateMemory(plans[b]); };
    std::size_t total = 0;
    std::vector<std::size_t> heap; // the largest first
    for (std::size_t index = 0; index < plans.size(); ++index)
    {
        total += EstimateMemory(plans[index]);
        heap.push_back(index);
    }
    std::ranges::make_heap(heap, takesLess);
    while (total > budget && !heap.empty())
    {
        std::ranges::pop_heap(heap, takesLess);
        Plan& largest = plans[heap.back()];
        if (largest.level == 0)
        {
            heap.pop_back();
            continue;
        }
        total -= EstimateMemory(largest);
        --largest.level;
        total += EstimateMemory(largest);
        std::ranges::push_heap(heap, takesLess);
    }
}

void vxTpDrawSweepSegment::MakeVolumes()
{
    m_volumes.clear();
    m_indices.clear();
    m_owner.emplace();
    m_volumes.resize(m_graphic->GetOperationsVectorPtr()->size());
    std::vector<Plan> plans = MakePlans(m_quality);
    LimitMemory(plans, MemoryBudget);
    std::size_t taken = 0;
    for (const Plan& plan : plans)
    {
        const std::size_t bytesPerRing =
            SweepDetail::Get(plan.level).pointsPerRing * GlRings::BytesPerPoint + sizeof(std::uint32_t);
        const std::size_t needed = plan.ringCounts[plan.level] * bytesPerRing;
        if (taken + needed > MemoryBudget)
            continue;
        try
        {
            m_volumes[plan.operation] = MakeVolume(plan);
            taken += needed;
        }
        catch (const std::bad_alloc&)
        {
            m_volumes[plan.operation] = {}; // its lines take no more memory
        }
    }
}

vxTpDrawSweepSegment::Volume vxTpDrawSweepSegment::MakeVolume(const Plan& plan)
{
    constexpr std::size_t chunkSize = 1 << 15; // vertices that are handed to OpenGL at a time
    const SweepDetail& detail = SweepDetail::Get(plan.level);
    std::shared_ptr<const RingIndices>& indices = m_indices[detail.pointsPerRing];
    if (indices == nullptr)
        indices = std::make_shared<RingIndices>(detail.pointsPerRing, m_store);

    const auto& operation = m_graphic->GetOperationByIndex(plan.operation);
    Volume volume;
    volume.rings = std::make_unique<GlRings>(plan.ringCounts[plan.level], indices, m_store);
    volume.points.reserve(plan.ringCounts[plan.level]);
    volume.changedEnd = operation.GetPointsPtr()->size();

    const float radius = GetRadius(m_diameters[plan.operation], detail.pointsPerRing);
    std::vector<SweptRing::Point> normals(detail.pointsPerRing);
    std::vector<GlRings::Vertex> vertices;
    std::size_t firstRing = 0;
    const auto write = [&]
    {
        volume.rings->SetRings(firstRing, vertices);
        firstRing = volume.points.size();
        vertices.clear();
    };
    std::vector<SweptRing> rings;
    for (SweptWay way(operation, detail); way.GetNext(rings);)
    {
        for (const SweptRing& ring : rings)
        {
            ring.GetNormals(normals);
            for (const SweptRing::Point& normal : normals)
                vertices.push_back(MakeVertex(ring.center, normal, radius));
            volume.points.push_back(static_cast<std::uint32_t>(ring.point));
        }
        if (vertices.size() >= chunkSize)
            write();
    }
    write();
    return volume;
}

void vxTpDrawSweepSegment::UpdateColors(const ToolpathRange& range)
{
    for (std::size_t index = range.begin.operation; index < m_volumes.size() && index <= range.end.operation; ++index)
    {
        Volume& volume = m_volumes[index];
        if (volume.rings == nullptr)
            continue;
        const std::size_t pointCount = volume.points.back() + std::size_t{1};
        const std::size_t begin = index == range.begin.operation ? range.begin.point : 0;
        const std::size_t end = index == range.end.operation ? std::min(range.end.point, pointCount) : pointCount;
        if (begin >= end)
            continue;
        const bool isFirst = volume.changedBegin >= volume.changedEnd;
        volume.changedBegin = isFirst ? begin : std::min(volume.changedBegin, begin);
        volume.changedEnd = isFirst ? end : std::max(volume.changedEnd, end);
    }
}

void vxTpDrawSweepSegment::UploadColors(std::size_t operation)
{
    constexpr std::size_t chunkSize = 1 << 14;
    Volume& volume = m_volumes[operation];
    const auto find = [&](std::size_t point)
    { return static_cast<std::size_t>(std::ranges::lower_bound(volume.points, point) - volume.points.begin()); };
    const std::size_t end = find(volume.changedEnd);
    std::vector<PointColors::Bytes> ofPoints;
    std::vector<PointColors::Bytes> ofRings;
    for (std::size_t begin = find(volume.changedBegin); begin < end; begin += ofRings.size())
    {
        const auto rings = std::span(volume.points).subspan(begin, std::min(chunkSize, end - begin));
        ofPoints.resize(rings.back() - rings.front() + std::size_t{1});
        m_colors->Fill(m_graphic->GetOperationByIndex(operation), rings.front(), ofPoints);
        ofRings.clear();
        for (const std::uint32_t point : rings)
            ofRings.push_back(ofPoints[point - rings.front()]);
        volume.rings->SetColors(begin, ofRings);
    }
    volume.changedBegin = volume.changedEnd = 0;
}

void vxTpDrawSweepSegment::Draw(const ToolpathRange& displayed, const DrawnSituation& situation)
{
    glEnable(GL_LIGHTING);
    glShadeModel(GL_SMOOTH);
    glEnable(GL_NORMALIZE);
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, 1); // sections show the inner side
    glColorMaterial(GL_FRONT_AND_BACK, GL_AMBIENT_AND_DIFFUSE);
    glEnable(GL_COLOR_MATERIAL);
    glColor3f(0, 1, 0);
    for (std::size_t operation = displayed.begin.operation;
         operation < m_volumes.size() && ToolpathPlace{operation, 0} < displayed.end;
         ++operation)
        if (m_volumes[operation].rings != nullptr)
            m_volumes[operation].rings->Draw(situation.isHighlighted);
}

} // namespace tpgraphic
