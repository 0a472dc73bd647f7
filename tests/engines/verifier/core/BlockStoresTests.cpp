/*
 * Puts random blocks into the stores, takes some out again and compares what is read with a plain
 * map that remembers the same blocks. The place that Add returns is the key for Read, GetMaterial
 * and Remove, so the map also shows when a place is given out twice. The same limit has to go to
 * Add and Read, and the seed is fixed, so each run sees the same blocks.
 */
#include <engines/verifier/core/BlockPool.h>

#include <gtest/gtest.h>

#include <map>
#include <random>

namespace
{

using verifier::Block;

constexpr float Limit = 0.125F;

// The end must not be 0. The remainder gives the same numbers with each standard library, which
// the distributions of the library don't promise.
unsigned GetNumber(std::mt19937& random, unsigned end)
{
    return static_cast<unsigned>(random() % end);
}

/// @param near so many vertices of 64 have a cause, and a depth within the limit
Block MakeBlock(std::mt19937& random, unsigned near, unsigned causes)
{
    Block block;
    for (std::size_t i = 0; i < Block::VertexCount; ++i)
    {
        const bool isNear = GetNumber(random, 64) < near;
        // Runs from -1 to 0.998: 0 gives -1, 500 gives 0 and 999 gives 0.998.
        const auto part = static_cast<float>(GetNumber(random, 1000)) / 500 - 1;
        // Vertices that aren't near have exactly the limit, with one sign or the other, and no
        // cause. With near at 0 the whole block is like that, and with 64 none of it is.
        block.depths[i] = isNear ? Limit * part : GetNumber(random, 2) == 0 ? Limit : -Limit;
        block.causes[i] =
            isNear ? 1 + GetNumber(random, causes) + GetNumber(random, 2) * verifier::StockCause : verifier::NoCause;
    }
    return block;
}

TEST(BlockStores, GiveBackWhatTheyHaveGot)
{
    std::mt19937 random(1);
    verifier::BlockPool pool;
    verifier::BlockStores stores(pool);
    std::map<std::uint32_t, Block> known;
    for (int round = 0; round < 5000; ++round)
    {
        // Keeps the stores at no more than 101 blocks, so places are given back and used again
        // through most of the rounds.
        if (known.size() > 100)
        {
            const auto gone = std::next(known.begin(), GetNumber(random, 100));
            stores.Remove(gone->first);
            known.erase(gone);
        }
        Block block = MakeBlock(random, GetNumber(random, 65), 1 + GetNumber(random, 20));
        if (GetNumber(random, 10) == 0)
            block.depths[GetNumber(random, Block::VertexCount)] = Limit / 3; // be there a cause or not
        // Fails if the stores return a place that is still in use by another block.
        ASSERT_TRUE(known.emplace(stores.Add(block, Limit), block).second);

        // Reads one of all the known blocks and not the newest, so damage that a later Add or
        // Remove does to an older one is found.
        const auto& [place, expected] =
            *std::next(known.begin(), GetNumber(random, static_cast<unsigned>(known.size())));
        Block found;
        stores.Read(place, Limit, found);
        ASSERT_EQ(found.depths, expected.depths);
        ASSERT_EQ(found.causes, expected.causes);
        // One bit for each vertex, set where the depth is above 0. A depth of exactly 0 counts as
        // no material.
        for (std::size_t i = 0; i < Block::VertexCount; ++i)
            ASSERT_EQ(stores.GetMaterial(place) >> i & 1, expected.depths[i] > 0 ? 1U : 0U);
    }
}

} // namespace
