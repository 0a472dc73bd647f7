/*
 * Collects the points at which pieces of a stock are to stay, and has the verifier remove the
 * others. Note reads them from the attributes of a move, or from those of the streams' moves where
 * there are such, and turns lines into rows of points. Points that hold for good are kept apart
 * from those that hold for now. Apply uses both, and leaves the first kind with a handler in the
 * verifier for when the stock falls apart later.
 */
#include <rovan/verification/stock/KeptParts.h>

#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/verification/stock/toolmoves.h>

#include <cadcam/posted/vxConcreteExtendedMoveAttributeRetriever.h>
#include <cadcam/posted/vxKeepPartsAttribute.h>

#include <algorithm>
#include <cmath>

namespace rovan
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;

// Puts points on the line, both ends included, no more than 0.25 apart along each axis. A line of
// length 1 along x gives 4 pieces and 5 points; one without length gives a single piece whose two
// points coincide. Beyond 25,000 the number of pieces stays at 100,000 and they get longer.
void AppendPointsOn(const cadcam::vx3dLine<float>& line, KeptParts::Points& points)
{
    constexpr float Spacing = 0.25F;
    constexpr float MostPieces = 100'000; // of a line that is longer than any stock
    const Point way = line.GetEndPoint() - line.GetStartPoint();
    const float longest = std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)});
    // At least one piece, as the loop divides by the count. The upper limit is applied before the
    // cast, so a huge length can't overflow the int.
    const auto count = static_cast<int>(std::max(1.0F, std::min(MostPieces, std::ceil(longest / Spacing))));
    for (int i = 0; i <= count; ++i)
        points.push_back(line.GetStartPoint() + static_cast<float>(i) / static_cast<float>(count) * way);
}

/// Keeps the same pieces whenever the stock falls apart again.
class Keeper final : public VerifierUtil::vxvChunkDetectionHandler
{
public:
    Keeper(VerifiedSimulation& simulation, KeptParts::Points points)
        : m_simulation(simulation), m_points(std::move(points))
    {
    }

    void HandleChunks(vxRovanVerifier& verifier) override
    {
        try
        {
            verifier.KeepChunksAtPoints(m_points, static_cast<float>(m_simulation.GetTolerances().target));
        }
        catch (const misc::vxException& error) // the cuts themselves are made, and have more to tell
        {
            m_simulation.GetNotificationDispatcher().NotifySimulationError(error);
        }
    }

private:
    VerifiedSimulation& m_simulation;
    const KeptParts::Points m_points;
};

} // namespace

void KeptParts::Note(const VerifiedSimulation& simulation, const Move& move, bool isPartial,
                     const misc::vxstring& stockName)
{
    // Each stream is asked, even after one has said something, since each may have points to add.
    bool saysSo = false;
    if (const auto* const streams = isPartial ? nullptr : FindStreamLocations(simulation, move))
        for (const opCollection::ReferenceStreamLocation& stream : *streams)
            saysSo |= Note(*stream.move, stockName);
    else if (!isPartial)
        saysSo = Note(move, stockName);
    if (saysSo)
        return;
    // A partial move comes here too, as it says nothing. The persistent points stay in their list,
    // but no longer wait for Apply.
    m_current.clear();
    m_hasNewPersistent = false;
    m_areNamed = false;
}

/// @returns whether the move says anything
bool KeptParts::Note(const vxEnrichedPostedMove& move, const misc::vxstring& stockName)
{
    if (move.GetExtendedAttributes().empty()) // as nearly all of millions
        return false;
    const vxConcreteExtendedMoveAttributeRetriever attributes(move.GetExtendedAttributes());
    const auto allKept = attributes.GetKeepPartsAttributes();
    for (const auto& kept : allKept)
    {
        if (!kept->GetStockId().empty() && kept->GetStockId() != stockName)
            continue;
        m_areNamed |= !kept->GetStockId().empty();
        m_hasNewPersistent |= kept->IsPersistent();
        Points& points = kept->IsPersistent() ? m_persistent : m_current;
        points.insert(points.end(), kept->GetPoints().begin(), kept->GetPoints().end());
        for (const cadcam::vx3dLine<float>& line : kept->GetLines())
            AppendPointsOn(line, points);
    }
    // Attributes that name another stock count as well: they add no points here, but don't end the
    // run of moves either.
    return !allKept.empty();
}

void KeptParts::Apply(VerifiedSimulation& simulation, vxRovanVerifier& verifier)
{
    const auto tolerance = static_cast<float>(simulation.GetTolerances().target);
    // The flag is cleared before the verifier is called, so when that throws, the next Apply
    // doesn't try the same points again.
    if (std::exchange(m_hasNewPersistent, false))
    {
        verifier.DetectChunks();
        verifier.SetChunkDetectionHandler({}); // the one before knows fewer of them
        verifier.KeepChunksAtPoints(m_persistent, tolerance);
        // Only reached when the points could be kept. The handler gets its own copy of them, so
        // later changes to m_persistent don't touch it.
        verifier.SetChunkDetectionHandler(misc::MakeAutoPointer<Keeper>(simulation, m_persistent));
    }
    if (!m_current.empty())
        verifier.KeepChunksAtPoints(m_current, tolerance);
}

// The handler in the verifier stays and goes on keeping its copy. Only the list is emptied, so the
// next persistent points start a new one, and their handler replaces the old.
void KeptParts::BeginOperation()
{
    m_persistent.clear();
    m_hasNewPersistent = false;
}

} // namespace rovan
