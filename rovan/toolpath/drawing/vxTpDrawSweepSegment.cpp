/*
 * Builds and draws the volumes that a tool lays down, as rings of vertices along its way. Prepare
 * must run before Draw in each frame: it makes the volumes anew when context, quality or store
 * have changed, and uploads colours for points marked as changed. Making them starts with a plan
 * for each operation, whose level of detail is lowered until the memory suffices. UpdateColors
 * just widens the range of changed points in each volume, which the next Prepare works off. An
 * operation without rings isn't swept.
 */
#include <rovan/toolpath/drawing/vxTpDrawSweepSegment.h>

#include <mmedia/drawing/ProjectionState.h>
#include <mmedia/drawing/opengl.h>

#include <cadcam/values/vxMatrix.h>

#include <algorithm>
#include <cmath>
#include <new>
#include <numbers>

namespace tpgraphic
{
namespace
{

using Quality = vxToolpathGraphicIniParams::SweepMeshQuality;

// 600 MiB. LimitMemory holds the estimates against it, MakeVolumes what the volumes really take.
constexpr std::size_t MemoryBudget = std::size_t{600} << 20;

// The quality that belongs to level 0. The one below it has no level of its own, as it leaves the
// choice to ChooseLevel.
constexpr std::int32_t RoughestQuality = static_cast<std::int32_t>(Quality::Lowest) + 1;

/// The lowest quality stands for what suits the tool.
/// @param diameter in mm
std::size_t ChooseLevel(Quality quality, double diameter)
{
    constexpr auto finest = static_cast<std::int32_t>(Quality::Highest);
    if (quality != Quality::Lowest)
        return static_cast<std::size_t>(std::clamp(static_cast<std::int32_t>(quality), RoughestQuality, finest) -
                                        RoughestQuality);
    // Pairs of diameter and level, of which the nearest diameter wins. For 7 mm, 5 is 2 away and
    // 10 is 3 away, which gives level 2; in a tie the smaller one is taken. Level 0 isn't chosen
    // here, so LimitMemory can make each of these rougher.
    constexpr std::array<std::pair<double, std::size_t>, 4> levels = {{{1, 1}, {5, 2}, {10, 3}, {20, 4}}};
    return std::ranges::min_element(levels, {}, [&](const auto& level) { return std::abs(level.first - diameter); })
        ->second;
}

/// Whether one may see the inner side of volumes.
bool IsCutOpen()
{
    // OpenGL has at least six. SectionScope takes the first free ones, so if it cuts at all, one
    // of these is enabled.
    constexpr GLenum planeCount = 6;
    for (GLenum plane = 0; plane < planeCount; ++plane)
        if (glIsEnabled(GL_CLIP_PLANE0 + plane) == GL_TRUE)
            return true;
    return false;
}

/// Half of the triangles needn't be drawn then.
void LeaveInnerSideOut()
{
    using Matrix = cadcam::vxMatrix<double, 4, 4>;
    const mmedia::ProjectionState state = mmedia::ProjectionState::Get();
    // The sign tells whether the matrices together mirror the scene, which turns the winding of
    // triangles round. With glOrtho and an unmirrored modelview it is negative and GL_CCW holds; a
    // modelview that mirrors one axis makes it positive, and without GL_CW the outer side would
    // vanish.
    const double scale = Matrix(state.modelView).GetDeterminant() * Matrix(state.projection).GetDeterminant();
    glFrontFace(scale > 0 ? GL_CW : GL_CCW); // OpenGL's own projections mirror the depth
    glCullFace(GL_BACK);
    glEnable(GL_CULL_FACE);
}

/// So that the ring, which has corners, is as wide as the tool on average: else rough beads would leave gaps.
float GetRadius(float diameter, std::size_t pointsPerRing)
{
    // Corners lie at the radius r, the middles of the sides at r * cos(pi / n), and the mean of
    // both shall be half the diameter. For 4 points and diameter 2, r is 2 / 1.707 = 1.17, the
    // sides are 0.83 away, and the mean is 1.
    return diameter / (1 + std::cos(std::numbers::pi_v<float> / static_cast<float>(pointsPerRing)));
}

GlRings::Vertex MakeVertex(const SweptRing::Point& center, const SweptRing::Point& normal, float radius)
{
    // Maps -1 to 1 onto -127 to 127, so each part of a unit normal fits a byte: -0.5 becomes -64.
    // Rounding changes the length a little, which GL_NORMALIZE evens out in Draw.
    const auto pack = [](float value) { return static_cast<std::int8_t>(std::lround(127 * value)); };
    return {center + radius * normal, {pack(normal.x), pack(normal.y), pack(normal.z), 0}};
}

} // namespace

void vxTpDrawSweepSegment::SetGraphic(const misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>& graphic)
{
    m_graphic = graphic;
    m_volumes.clear();
    // Without an owner, the next Prepare makes the volumes anew even if settings and context are
    // the same.
    m_owner.reset();
}

bool vxTpDrawSweepSegment::IsSwept(std::size_t operation) const
{
    // False for all operations until Prepare has run, and for those that found no room.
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
    // TellQuality may lower m_quality below what the settings say. Unless they take that over,
    // they differ here in the next frame, and all volumes are made again.
    if (!m_owner || !m_owner->IsCurrent() || m_quality != settings.GetSweepQuality() || m_store != store)
    {
        m_quality = settings.GetSweepQuality();
        m_store = store;
        MakeVolumes();
    }
    // Has to come before the upload, which reads m_colors. It is empty at first, so the first call
    // gets here too.
    if (const PointColors colors(settings); m_colors != colors)
    {
        m_colors = colors;
        UpdateColors({{}, {m_volumes.size(), 0}});
    }
    // New volumes have all their points marked as changed, so they get their first colours here as
    // well.
    for (std::size_t operation = 0; operation < m_volumes.size(); ++operation)
        if (m_volumes[operation].changedBegin < m_volumes[operation].changedEnd)
            UploadColors(operation);
}

/// What the volume would take as single triangles. It takes a seventh of that, but so the budget also keeps frames
/// short.
std::size_t vxTpDrawSweepSegment::Plan::EstimateMemory() const
{
    constexpr std::size_t verticesPerPoint = 6;
    constexpr std::size_t bytesPerVertex = 24;
    // With 8 points in each of 1000 rings: 6 * 24 * 8 * 1000 = 1,152,000 bytes.
    return verticesPerPoint * bytesPerVertex * SweepDetail::Get(level).pointsPerRing * ringCount;
}

vxTpDrawSweepSegment::Plan vxTpDrawSweepSegment::MakePlan(std::size_t operation, std::size_t level) const
{
    const auto& way = m_graphic->GetOperationByIndex(operation);
    // The number of rings depends on the level, so a plan can't just get another level: it has to
    // be counted again.
    return {operation, level, SweptWay::CountRings(way, SweepDetail::Get(level), m_diameters[operation])};
}

std::vector<vxTpDrawSweepSegment::Plan> vxTpDrawSweepSegment::MakePlans() const
{
    // The diameters are in the toolpath's units, while ChooseLevel compares with mm.
    const double scale = measures::GetScaleFactor(m_graphic->GetUnits(), measures::vxUnitsFactory::Metric);
    std::vector<Plan> plans;
    const auto& operations = *m_graphic->GetOperationsVectorPtr();
    // Operations for which no diameter was given are treated like those with 0: they get no
    // volume.
    for (std::size_t index = 0; index < std::min(operations.size(), m_diameters.size()); ++index)
        if (m_diameters[index] > 0 && !operations[index].IsDummy())
            plans.push_back(MakePlan(index, ChooseLevel(m_quality, scale * m_diameters[index])));
    // UpdateColors reads the last ring of each volume, so one without rings mustn't be made.
    std::erase_if(plans, [](const Plan& plan) { return plan.ringCount == 0; });
    LimitMemory(plans);
    return plans;
}

/// Makes the largest volumes rougher until all fit, or are as rough as can be.
void vxTpDrawSweepSegment::LimitMemory(std::vector<Plan>& plans) const
{
    const auto takesLess = [](const Plan& a, const Plan& b) { return a.EstimateMemory() < b.EstimateMemory(); };
    std::size_t total = 0;
    for (const Plan& plan : plans)
        total += plan.EstimateMemory();
    // The heap keeps the largest plan at hand. It reorders the plans, which does no harm, as each
    // knows its operation.
    std::ranges::make_heap(plans, takesLess);
    for (auto end = plans.end(); total > MemoryBudget && end != plans.begin();)
    {
        std::pop_heap(plans.begin(), end, takesLess);
        Plan& largest = *std::prev(end);
        // Can't get rougher. Moving the end takes it off the heap but leaves it among the plans,
        // and the next largest has its turn. If all end up here, the total stays above the budget
        // and MakeVolumes decides what is left out.
        if (largest.level == 0)
        {
            --end;
            continue;
        }
        // Taken off before the plan changes, and added again with the new count. If plans of 500
        // and 300 MiB exceed the budget and the first shrinks to 250, the total is 550 and the
        // loop ends.
        total -= largest.EstimateMemory();
        largest = MakePlan(largest.operation, largest.level - 1);
        total += largest.EstimateMemory();
        std::push_heap(plans.begin(), end, takesLess);
    }
}

void vxTpDrawSweepSegment::TellQuality(const std::vector<Plan>& plans)
{
    // With the lowest quality the levels follow the tools, so there is no wish that could have
    // been missed.
    if (!m_onRougher || m_quality == Quality::Lowest || plans.empty())
        return;
    // One volume at the wanted level is enough to keep the quality; it is lowered when all are
    // rougher. The diameter 0 below plays no part, as the quality isn't the lowest here.
    const std::size_t finest = std::ranges::max_element(plans, {}, &Plan::level)->level;
    if (finest >= ChooseLevel(m_quality, 0))
        return;
    // Reverses ChooseLevel: if level 3 was wanted and the plans have 2 and 1, the quality of level
    // 2 is told. It is kept first, so that Prepare finds no difference once the settings have it.
    m_quality = static_cast<Quality>(RoughestQuality + static_cast<std::int32_t>(finest));
    m_onRougher(m_quality);
}

void vxTpDrawSweepSegment::MakeVolumes()
{
    m_volumes.clear();
    m_indices.clear();
    m_owner.emplace();
    // An entry for each operation, swept or not, so that the index of an operation is also that of
    // its volume.
    m_volumes.resize(m_graphic->GetOperationsVectorPtr()->size());
    const std::vector<Plan> plans = MakePlans();
    TellQuality(plans);
    std::size_t taken = 0;
    for (const Plan& plan : plans)
    {
        const std::size_t bytesPerRing =
            SweepDetail::Get(plan.level).pointsPerRing * GlRings::BytesPerPoint + sizeof(SweptMoves);
        const std::size_t needed = plan.ringCount * bytesPerRing;
        // Goes on instead of stopping, since a smaller volume may still fit.
        if (taken + needed > MemoryBudget)
            continue;
        try
        {
            // Assigned when complete. If making it fails, the entry keeps null rings, nothing is
            // counted as taken, and the other operations still get their turn.
            m_volumes[plan.operation] = MakeVolume(plan);
            taken += needed;
        }
        catch (const std::bad_alloc&)
        {
            // its lines take no more memory
        }
        catch (const misc::vxException&)
        {
            // nor do they take any of OpenGL
        }
    }
}

vxTpDrawSweepSegment::Volume vxTpDrawSweepSegment::MakeVolume(const Plan& plan)
{
    constexpr std::size_t chunkSize = 1 << 15; // vertices that are handed to OpenGL at a time
    const SweepDetail& detail = SweepDetail::Get(plan.level);
    // A reference into the map, so what is made here is kept for later volumes with as many points
    // per ring.
    std::shared_ptr<const RingIndices>& indices = m_indices[detail.pointsPerRing];
    if (indices == nullptr)
        indices = std::make_shared<RingIndices>(detail.pointsPerRing, m_store);

    const auto& operation = m_graphic->GetOperationByIndex(plan.operation);
    Volume volume;
    volume.rings = std::make_unique<GlRings>(plan.ringCount, indices, m_store);
    volume.moves.reserve(plan.ringCount);
    // Marks all points as changed, as the rings have no colours yet.
    volume.changedEnd = operation.GetPointsPtr()->size();

    const float radius = GetRadius(m_diameters[plan.operation], detail.pointsPerRing);
    std::vector<SweptRing::Point> normals(detail.pointsPerRing);
    std::vector<GlRings::Vertex> vertices;
    std::size_t firstRing = 0;
    const auto write = [&]
    {
        // Fills the buffer from the ring after the last chunk on. The moves have one entry per
        // ring, so their number is where the next chunk begins.
        volume.rings->SetRings(firstRing, vertices);
        firstRing = volume.moves.size();
        vertices.clear();
    };
    std::vector<SweptRing> rings;
    // Has to use the same detail and diameter as the plan, whose ring count gave the buffer its
    // size.
    for (SweptWay way(operation, detail, m_diameters[plan.operation]); way.GetNext(rings);)
    {
        for (const SweptRing& ring : rings)
        {
            ring.GetNormals(normals);
            for (const SweptRing::Point& normal : normals)
                vertices.push_back(MakeVertex(ring.center, normal, radius));
            volume.moves.push_back(ring.moves);
        }
        // Checked between batches, so a chunk may be somewhat larger but has whole rings, as
        // SetRings counts in rings.
        if (vertices.size() >= chunkSize)
            write();
    }
    write();
    return volume;
}

void vxTpDrawSweepSegment::UpdateColors(const ToolpathRange& range)
{
    // The operation where the range ends is included, as some of its points may belong to it. From
    // point 5 of operation 1 to point 2 of operation 3, that is 1 from point 5 on, all of 2, and
    // points 0 and 1 of 3.
    for (std::size_t index = range.begin.operation; index < m_volumes.size() && index <= range.end.operation; ++index)
    {
        Volume& volume = m_volumes[index];
        if (volume.rings == nullptr)
            continue;
        const std::size_t pointCount = volume.moves.back().end;
        const std::size_t begin = index == range.begin.operation ? range.begin.point : 0;
        const std::size_t end = index == range.end.operation ? std::min(range.end.point, pointCount) : pointCount;
        if (begin >= end)
            continue;
        // An empty range is replaced; widening it would draw in point 0. Otherwise one range spans
        // both: 10 to 20 and 40 to 50 become 10 to 50, and the points between are coloured again
        // too.
        const bool isFirst = volume.changedBegin >= volume.changedEnd;
        volume.changedBegin = isFirst ? begin : std::min(volume.changedBegin, begin);
        volume.changedEnd = isFirst ? end : std::max(volume.changedEnd, end);
    }
}

/// Of a straight piece of several moves: one that the move before hasn't, if there is any. So nothing gets lost that
/// one of them alone shows.
PointColors::Bytes vxTpDrawSweepSegment::GetColor(std::size_t operation, const SweptMoves& moves)
{
    // Starts one move early to have something to compare with, except at the first move. For moves
    // 4 to 6, the colours of 3 to 6 are fetched, and the first that differs from that of 3 is
    // taken; if none does, they are all alike.
    const std::size_t before = std::max(moves.first, 1U) - 1;
    m_colorsOfPiece.resize(moves.end - before);
    m_colors->Fill(m_graphic->GetOperationByIndex(operation), before, m_colorsOfPiece);
    const auto other =
        std::ranges::find_if(m_colorsOfPiece, [&](const auto& color) { return color != m_colorsOfPiece[0]; });
    return other != m_colorsOfPiece.end() ? *other : m_colorsOfPiece[0];
}

void vxTpDrawSweepSegment::UploadColors(std::size_t operation)
{
    constexpr std::size_t chunkSize = 1 << 14;
    Volume& volume = m_volumes[operation];
    // The piece after the changed moves depends on the last one of these.
    auto ring = std::ranges::upper_bound(volume.moves, volume.changedBegin, {}, &SweptMoves::end);
    // Takes in a piece that begins right at the end of the changes. If points 3 and 4 have changed
    // and pieces begin at 0, 3, 5 and 8, those at 3 and 5 are coloured, as GetColor looks at point
    // 4 for the latter.
    const auto last = std::ranges::upper_bound(volume.moves, volume.changedEnd, {}, &SweptMoves::first);
    std::vector<PointColors::Bytes> colors;
    while (ring < last)
    {
        const auto first = ring;
        colors.clear();
        while (ring < last && colors.size() < chunkSize)
        {
            // Rings with the same first move belong to one piece, so its colour is found once and
            // repeated for each of them. The search relies on the moves being in ascending order.
            const auto next = std::ranges::upper_bound(ring, volume.moves.end(), ring->first, {}, &SweptMoves::first);
            colors.insert(colors.end(), static_cast<std::size_t>(next - ring), GetColor(operation, *ring));
            ring = next;
        }
        // Rings are numbered as in the list of moves, so the distance from its start is the ring
        // where this chunk begins.
        volume.rings->SetColors(static_cast<std::size_t>(first - volume.moves.begin()), colors);
    }
    // Reached when all chunks are uploaded, so after a failure the range is still marked for the
    // next frame.
    volume.changedBegin = volume.changedEnd = 0;
}

void vxTpDrawSweepSegment::Draw(const ToolpathRange& displayed, const DrawnSituation& situation)
{
    glEnable(GL_LIGHTING);
    glShadeModel(GL_SMOOTH);
    glEnable(GL_NORMALIZE);
    // Where a plane cuts volumes open, their inner sides are seen and need light of their own;
    // else they are hidden and can be culled. The planes must therefore be enabled before this is
    // called.
    if (IsCutOpen())
        glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, 1);
    else
        LeaveInnerSideOut();
    constexpr GLfloat white[] = {1, 1, 1, 1};
    glMaterialfv(GL_FRONT_AND_BACK, GL_SPECULAR, white);
    glMaterialf(GL_FRONT_AND_BACK, GL_SHININESS, 32);
    // Set before GL_COLOR_MATERIAL is enabled, as from then on the current colour goes into the
    // material.
    glColorMaterial(GL_FRONT_AND_BACK, GL_AMBIENT_AND_DIFFUSE);
    glEnable(GL_COLOR_MATERIAL);
    glColor3f(0, 1, 0);
    // Volumes are drawn whole, whatever the points at which the range begins and ends. With an end
    // at point 0 of operation 3, that operation is left out; with point 1, all of it is drawn.
    for (std::size_t operation = displayed.begin.operation;
         operation < m_volumes.size() && ToolpathPlace{operation, 0} < displayed.end;
         ++operation)
        if (m_volumes[operation].rings != nullptr)
            m_volumes[operation].rings->Draw(situation.isHighlighted);
}

} // namespace tpgraphic
