/*
 * Looks up, hides, removes and hands over the chunks of a stock by number. The numbers come from
 * GetChunks, which finishes the waiting cuts and renews the map only when the stock has changed;
 * what is remembered by number then lapses. Removing and handing over change the stock through
 * ChangeStock. MoveChunks gives chunks with their labels and comments to another verifier, and
 * TakeChunksBack joins that one's stock, labels and comments to those here.
 */
#include <engines/verifier/Verifier.h>
#include <engines/verifier/core/VerifierException.h>

#include <new>

namespace verifier
{

const ChunkMap& Verifier::GetChunks()
{
    CheckHasStock();
    const Stock& stock = m_stock.Finish();
    return m_chunks.Get(stock,
                        [&](std::optional<ChunkMap>& chunks)
                        {
                            if (chunks)
                                chunks->Update();
                            else
                                chunks.emplace(stock.GetField(), stock.GetThreadCount());
                            // Both sets hold numbers of the former map, which may now mean other
                            // chunks.
                            m_view.settings.hiddenChunks.clear();
                            m_awayChunks.clear();
                        });
}

vxRovanVerifier::Mesh Verifier::GetChunkMesh(std::uint32_t chunk, float tolerance)
{
    const ChunkMap& chunks = GetChunks();
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(GetMesher(tolerance).MakeChunkMesh(m_units, chunks, chunk));
}

void Verifier::RemoveChunk(std::uint32_t chunk)
{
    // A number out of range is ignored, not refused.
    if (chunk < GetNumberOfChunks())
        RemoveChunks([&](std::uint32_t other) { return other == chunk; });
}

void Verifier::RemoveChunks(const Stock::ChunkChoice& isRemoved)
{
    const ChunkMap& chunks = GetChunks();
    ChangeStock([&] { m_stock.Finish().RemoveChunks(chunks, isRemoved); });
}

std::set<std::uint32_t> Verifier::FindChunks(const std::vector<Point>& points, float tolerance)
{
    const ChunkMap& chunks = GetChunks();
    std::set<std::uint32_t> found;
    for (const Point& point : points)
        found.merge(chunks.FindNear(Vector(point), tolerance));
    // Chunks that went to another verifier still have their numbers in the map, since MoveChunks
    // confirms it without an update.
    std::erase_if(found, [&](std::uint32_t chunk) { return m_awayChunks.contains(chunk); });
    // KeepChunksAtPoints relies on this: with an empty set it would remove every chunk.
    if (found.empty())
        throw VerifierException(codes::NoChunkAtPoints);
    return found;
}

void Verifier::KeepChunksAtPoints(const std::vector<Point>& points, float tolerance)
{
    const std::set<std::uint32_t> kept = FindChunks(points, tolerance);
    RemoveChunks([&](std::uint32_t chunk) { return !kept.contains(chunk); });
}

void Verifier::SetChunkVisible(std::uint32_t chunk, bool isVisible)
{
    // Erasing an unknown number does no harm, so only hiding needs the range check.
    if (isVisible)
        m_view.settings.hiddenChunks.erase(chunk);
    else if (chunk < GetNumberOfChunks())
        m_view.settings.hiddenChunks.insert(chunk);
}

bool Verifier::IsChunkVisible(std::uint32_t chunk)
{
    return chunk < GetNumberOfChunks() && !m_view.settings.hiddenChunks.contains(chunk);
}

// The direction must run along an axis, where one component makes up the whole length; its size
// doesn't matter. For (0, 0, -2) the steps are counted down the third axis, and 7 free steps with
// cells of 0.5 give 3.5. Both (1, 1, 0) and a zero vector match no axis and raise the exception.
// The result is empty when CountFreeSteps has no number to give.
std::optional<float> Verifier::GetChunkDistance(std::uint32_t chunk, const Point& direction)
{
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        const float length = direction.*cadcam::Axes<Point>[axis];
        if (length == 0 || std::abs(length) != GetLength(direction))
            continue;
        const std::optional<int> steps = GetChunks().CountFreeSteps(chunk, axis, length > 0);
        if (!steps)
            return {};
        return static_cast<float>(*steps * GetLattice().GetCell());
    }
    throw VerifierException(codes::WayAcrossAxes);
}

void Verifier::MoveChunksTo(const std::vector<std::uint32_t>& chunks, vxRovanVerifier* other)
{
    // Duplicates and numbers out of range drop out: of 3, 3 and 99 with five chunks, only 3 is
    // left.
    std::set<std::uint32_t> known;
    for (const std::uint32_t chunk : chunks)
        if (chunk < GetNumberOfChunks())
            known.insert(chunk);
    if (known.empty())
        throw VerifierException(codes::NoChunksToMove);
    MoveChunks(known, other);
}

void Verifier::MoveChunksAtPointsTo(const std::vector<Point>& points, float tolerance, vxRovanVerifier* other)
{
    MoveChunks(FindChunks(points, tolerance), other);
}

Verifier& Verifier::GetPeer(vxRovanVerifier* other)
{
    auto* const peer = dynamic_cast<Verifier*>(other);
    // A null pointer fails the cast too. The verifier itself is refused, as stock can't move from
    // it into itself.
    if (peer == nullptr || peer == this)
        throw VerifierException(codes::NoOtherVerifier);
    return *peer;
}

void Verifier::MoveChunks(const std::set<std::uint32_t>& chunks, vxRovanVerifier* other)
{
    Verifier& peer = GetPeer(other);
    const ChunkMap& all = GetChunks();
    LongList<MoveLabel> labels;
    // All comments are copied, not just those in use, because labels refer to them by index.
    std::vector<misc::vxstring> comments = m_comments;
    const auto take = [&]
    {
        Stock::TakenChunks taken =
            m_stock.Finish().TakeChunks(all, [&](std::uint32_t chunk) { return chunks.contains(chunk); });
        // Moves are numbered from 1, so move 3 has the label at index 2.
        for (const std::uint32_t move : taken.moves)
            labels.push_back(m_labels[move - 1]);
        // This lasts beyond the change only because Confirm, below, keeps GetChunks from renewing
        // the map and clearing the set.
        m_awayChunks.insert(chunks.begin(), chunks.end());
        return std::move(taken.stock);
    };
    std::unique_ptr<Stock> taken = ChangeStock(take);
    m_chunks.Confirm(m_stock.GetUnfinished()); // so that the others keep their numbers

    peer.TakeStock(std::move(taken), m_units);
    peer.m_labels = std::move(labels);
    peer.m_comments = std::move(comments);
}

void Verifier::TakeChunksBack(vxRovanVerifier* other)
{
    Verifier& peer = GetPeer(other);
    CheckHasStock();
    peer.CheckHasStock();
    // The joined list and the room for labels are made before PutBack, so that running out of
    // memory here leaves the stock as it was.
    std::vector<misc::vxstring> comments = m_comments;
    comments.insert(comments.end(), peer.m_comments.begin(), peer.m_comments.end());
    comments.push_back(m_comments.back());
    m_labels.MakeRoom(peer.m_labels.size());
    try
    {
        m_stock.Finish().PutBack(peer.m_stock.Finish());
    }
    catch (const std::bad_alloc&)
    {
        DropStock(); // as in ChangeStock; chunks that don't belong here are refused beforehand
        throw;
    }
    // Must be read before the longer list replaces m_comments. With four comments here, a peer's
    // label for comment 2 now refers to 6, where that comment stands in the joined list.
    const auto firstComment = static_cast<std::uint32_t>(m_comments.size());
    for (MoveLabel label : peer.m_labels.GetAll())
    {
        label.comment += firstComment;
        m_labels.push_back(label);
    }
    m_comments = std::move(comments);
    peer.DropStock();
}

void Verifier::TellOfChunks()
{
    const misc::vxAutoPointer<VerifierUtil::vxvChunkDetectionHandler> handler = m_chunkHandler; // it may set another
    // A stock in one piece isn't reported. The count comes last, so it isn't made when nobody
    // listens.
    if (m_detectsChunks && handler && GetNumberOfChunks() > 1)
        handler->HandleChunks(*this);
}

}
