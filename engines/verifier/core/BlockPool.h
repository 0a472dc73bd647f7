#pragma once

#include <engines/verifier/core/Block.h>

#include <platform/MemoryBlock.h>

#include <deque>
#include <mutex>
#include <vector>

namespace verifier
{

/// The memory of a stock's blocks, in large pages: a milled surface takes hundreds of megabytes, a little at a time.
/// Any number of threads may take and give back.
class BlockPool
{
public:
    using Slab = std::array<Block, 8>;

    /// @returns one whose content is anything
    [[nodiscard]] Slab& Take();
    void GiveBack(Slab& slab) noexcept;

private:
    std::mutex m_mutex;
    std::deque<platform::MemoryBlock> m_memory;
    std::vector<Slab*> m_free; ///< with room for all that there are
};

}
