#pragma once

#include <cstdint>
#include <cstdlib>

namespace tests
{

/// Seeds of random tests. They take others, and as many as wanted, when COLLISION_ROUNDS is set to "first-last".
struct Rounds
{
    std::uint64_t first = 0;
    std::uint64_t last;

    explicit Rounds(std::uint64_t count) : last(count)
    {
        if (const char* const wanted = std::getenv("COLLISION_ROUNDS"))
        {
            char* end = nullptr;
            first = std::strtoull(wanted, &end, 10);
            last = std::strtoull(end + 1, nullptr, 10);
        }
    }
};

} // namespace tests
