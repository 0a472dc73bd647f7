#pragma once

#include <cstdlib>
#include <new>

// Takes the place of the memory functions of the whole test program, which notices nothing unless a test makes memory
// scarce. So only one source of a program may include this.

namespace tests
{

/// As long as the object lives, this thread gets memory only so many more times.
class [[nodiscard]] ScarceMemory
{
public:
    explicit ScarceMemory(int count) noexcept { left = count; }
    ~ScarceMemory() { left = NoLimit; }
    ScarceMemory(const ScarceMemory&) = delete;
    ScarceMemory& operator=(const ScarceMemory&) = delete;

    [[nodiscard]] static void* Allocate(std::size_t size) noexcept
    {
        if (left == 0)
            return nullptr;
        if (left > 0)
            --left;
        return std::malloc(size);
    }

private:
    static constexpr int NoLimit = -1;
    static inline thread_local int left = NoLimit;
};

} // namespace tests

// Were only some of these inlined, the compiler would report a mismatch.
[[gnu::noinline]] void* operator new(std::size_t size)
{
    void* const memory = tests::ScarceMemory::Allocate(size);
    return memory != nullptr ? memory : throw std::bad_alloc();
}
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    return tests::ScarceMemory::Allocate(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, const std::nothrow_t&) noexcept
{
    std::free(memory);
}
