#include <cadcam/mesh/welding.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <new>

namespace
{

/// How many more times this thread gets memory; below 0 there is no limit.
thread_local int allowance = -1;

void* Allocate(std::size_t size) noexcept
{
    if (allowance == 0)
        return nullptr;
    if (allowance > 0)
        --allowance;
    return std::malloc(size);
}

} // namespace

// For the whole test program, which notices nothing unless a test sets the allowance. Were only some of these inlined,
// the compiler would report a mismatch.
[[gnu::noinline]] void* operator new(std::size_t size)
{
    void* const memory = Allocate(size);
    return memory != nullptr ? memory : throw std::bad_alloc();
}
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    return Allocate(size);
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

namespace
{

using Mesh = cadcam::vxTMesh<double>;
using tests::Cube;

/// Lets the change fail at every place where it asks for memory, and then succeed.
void ExpectAllOrNothing(const char* name, const std::function<void(Mesh&)>& change)
{
    const Mesh before = Cube<double>();
    for (int count = 0;; ++count)
    {
        Mesh mesh = before;
        (void)mesh.GetBoundingBox();
        try
        {
            allowance = count;
            change(mesh);
            allowance = -1;
            EXPECT_GT(count, 0) << name;
            return;
        }
        catch (const std::bad_alloc&)
        {
            allowance = -1;
            ASSERT_TRUE(mesh == before && mesh.GetUnits() == before.GetUnits()) << name << " after " << count;
            ASSERT_EQ(mesh.GetBoundingBox(), before.GetBoundingBox()) << name;
        }
    }
}

TEST(ScarceMemory, LeavesAMeshAsItWas)
{
    const Mesh other = Cube<double>({1, 0, 0});
    Mesh inches = other;
    inches.SetUnits(Mesh::Units::Inch);
    const auto loose = tests::LooseCube<double>({1, 0, 0});
    const std::vector<misc::vxAutoPointer<Mesh>> meshes = {misc::MakeAutoPointer<Mesh>(other),
                                                           misc::MakeAutoPointer<Mesh>(other)};

    ExpectAllOrNothing("assign", [&](Mesh& mesh) { mesh = inches; });
    ExpectAllOrNothing("merge", [&](Mesh& mesh) { mesh.Merge(other); });
    ExpectAllOrNothing("append", [&](Mesh& mesh) { mesh.Append(other); });
    ExpectAllOrNothing("weld", [&](Mesh& mesh) { mesh.SetWelded(loose); });
    ExpectAllOrNothing("merge many", [&](Mesh& mesh) { cadcam::MergeMeshes(meshes, mesh); });
    ExpectAllOrNothing("add a triangle", [](Mesh& mesh) { mesh.AddTriangle({0, 0, 0}, {1, 0, 0}, {0, 1, 0}); });
    ExpectAllOrNothing("move a point", [](Mesh& mesh) { mesh.SetPoint(0, {-1, 0, 0}, true); });
    ExpectAllOrNothing("change units", [](Mesh& mesh) { mesh.SetUnits(Mesh::Units::Inch); });
    ExpectAllOrNothing(
        "transform", [](Mesh& mesh) { mesh.Transform(cadcam::vxMatrix<double, 4, 4>::CreateTranslation({1, 0, 0})); });
}

} // namespace
