/*
 * Shrinks a block of vertices, each with a depth and a cause, and restores it. BlockContent looks
 * through the block and gathers two bit masks and a short list of causes; isPlain tells whether
 * these are enough to rebuild it. Pack takes them over, with the depths of just those vertices
 * that have a cause, and Unpack derives the others from their side and the band. So Pack needs
 * content for which Holds is true, and Unpack the band with which that content was made.
 */
#include <engines/verifier/core/PackedBlock.h>

#include <engines/collision/core/lanes.h>

#include <algorithm>
#include <bit>

namespace verifier
{
namespace
{

using collision::FourFloats;
using FourNumbers = decltype(FourFloats() < FourFloats());
constexpr std::size_t Width = collision::LaneCount<FourFloats>;

} // namespace

BlockContent::BlockContent(const Block& block, float band) noexcept
{
    std::uint64_t cutOff = 0;
    for (std::size_t first = 0; first < Block::VertexCount; first += Width)
    {
        const auto blockDepths = collision::Load<FourFloats>(&block.depths[first]);
        FourNumbers blockCauses;
        std::memcpy(&blockCauses, &block.causes[first], sizeof blockCauses);
        material |= std::uint64_t{collision::GetBits(blockDepths > 0.0F)} << first;
        near |= std::uint64_t{collision::GetBits(blockCauses != static_cast<int>(NoCause))} << first;
        // This has to be an exact match, as Unpack gives back precisely the band or its negative.
        cutOff |= std::uint64_t{collision::GetBits(collision::Abs(blockDepths) == band)} << first;
    }
    nearCount = static_cast<std::size_t>(std::popcount(near));
    // Some vertex has neither a cause nor the band's depth, so Unpack couldn't restore it. isPlain
    // stays false and the lists stay unfilled.
    if ((near | cutOff) != ~std::uint64_t{0})
        return;
    std::size_t place = 0; // neighbours mostly have the same cause
    std::size_t count = 0;
    for (std::uint64_t left = near; left != 0; left &= left - 1)
    {
        const std::uint32_t cause = block.causes[static_cast<std::size_t>(std::countr_zero(left))];
        // While causeCount is 0, causes holds no values that could be compared.
        if (causeCount == 0 || causes[place] != cause)
        {
            place = 0;
            while (place < causeCount && causes[place] != cause)
                ++place;
            // The list is full of other causes, and a 17th number wouldn't fit into four bits
            // either.
            if (place == MostCauses)
                return;
            if (place == causeCount)
                causes[causeCount++] = cause;
        }
        places[count++] = static_cast<std::uint8_t>(place);
    }
    // Pack reads places in pairs; when their number is odd, this 0 completes the last pair.
    places[count] = 0;
    isPlain = true;
}

template <std::size_t Vertices, std::size_t Causes>
void PackedBlock<Vertices, Causes>::Pack(const Block& block, const BlockContent& content) noexcept
{
    m_material = content.material;
    m_near = content.near;
    std::copy_n(content.causes.begin(), content.causeCount, m_causes.begin());
    // The first place of a pair takes the lower four bits: 3 and 5 become 3 + 5 * 16 = 83.
    for (std::size_t i = 0; 2 * i < content.nearCount; ++i)
        m_places[i] = static_cast<std::uint8_t>(content.places[2 * i] | content.places[2 * i + 1] << 4);
    auto depth = m_depths.begin();
    for (std::uint64_t left = m_near; left != 0; left &= left - 1)
        *depth++ = block.depths[static_cast<std::size_t>(std::countr_zero(left))];
}

template <std::size_t Vertices, std::size_t Causes>
void PackedBlock<Vertices, Causes>::Unpack(float band, Block& block) const noexcept
{
    constexpr auto signs = []
    {
        std::array<std::array<float, Width>, std::size_t{1} << Width> all{}; // of four vertices, by their bits
        for (std::size_t bits = 0; bits < all.size(); ++bits)
            for (std::size_t i = 0; i < Width; ++i)
                all[bits][i] = (bits >> i & 1) != 0 ? 1.0F : -1.0F;
        return all;
    }();
    // Every vertex starts at the band, on the side that its bit tells; those with a cause are
    // overwritten below.
    for (std::size_t first = 0; first < Block::VertexCount; first += Width)
        collision::Store(band * collision::Load<FourFloats>(signs[m_material >> first & (signs.size() - 1)].data()),
                         &block.depths[first]);
    block.causes.fill(NoCause);
    std::size_t count = 0;
    for (std::uint64_t left = m_near; left != 0; left &= left - 1)
    {
        const auto vertex = static_cast<std::size_t>(std::countr_zero(left));
        block.depths[vertex] = m_depths[count];
        // Even counts read the lower four bits, odd ones the upper: 83 gives 3, then 5.
        block.causes[vertex] = m_causes[m_places[count / 2] >> count % 2 * 4 & 15];
        ++count;
    }
}

template class PackedBlock<16, 6>;
template class PackedBlock<32, 8>;
template class PackedBlock<48, 8>;
template class PackedBlock<Block::VertexCount, BlockContent::MostCauses>;

}
