/*
 * Finds bodies by the stamps of a mesh's two lists and builds those that nobody holds any more.
 * The table has weak references only, so a body dies with its last user, while its entry stays
 * until another body is stored. The mutex guards lookups and storing but is free during building,
 * so that one large mesh doesn't hold up other threads.
 */
#include <engines/collision/core/sharedbody.h>

#include <engines/collision/core/sidebyside.h>

#include <platform/lasting.h>

#include <map>
#include <mutex>

namespace collision
{
namespace
{

struct KnownBodies
{
    using Stamps = std::pair<std::uint64_t, std::uint64_t>; ///< of the lists of points and triangles

    std::mutex mutex;
    std::map<Stamps, std::weak_ptr<const Body>> byStamps;
};

} // namespace

std::shared_ptr<const Body> GetSharedBody(const cadcam::vxTMesh<float>& mesh)
{
    const KnownBodies::Stamps stamps = {mesh.GetPointList().GetStamp(), mesh.GetTriangleList().GetStamp()};
    if (stamps.first == 0 || stamps.second == 0) // somebody may change it without notice
        return std::make_shared<const Body>(mesh);

    auto& known = platform::GetLasting<KnownBodies>();
    {
        const std::lock_guard lock(known.mutex);
        // An entry may outlive its body; then lock() gives null and the body is built anew.
        if (const auto found = known.byStamps.find(stamps); found != known.byStamps.end())
            if (std::shared_ptr<const Body> body = found->second.lock())
                return body;
    }
    auto body = std::make_shared<const Body>(mesh); // two threads may both make it; that costs time only
    const std::lock_guard lock(known.mutex);
    // Without this, the table would grow with each new pair of stamps.
    std::erase_if(known.byStamps, [](const auto& entry) { return entry.second.expired(); });
    known.byStamps[stamps] = body;
    return body;
}

std::vector<std::shared_ptr<const Body>> GetSharedBodies(const std::vector<cadcam::vxTMesh<float>>& meshes)
{
    std::size_t triangles = 0;
    for (const auto& mesh : meshes)
        triangles += mesh.GetNumberOfTriangles();
    // Has its full size beforehand, so that each call writes to its own element and needs no lock.
    std::vector<std::shared_ptr<const Body>> bodies(meshes.size());
    DoEach(triangles,
           meshes.size(),
           [&](std::size_t i)
           {
               try
               {
                   bodies[i] = GetSharedBody(meshes[i]);
               }
               catch (...)
               {
                   bodies[i] = nullptr; // whoever asks for it alone hears why
               }
           });
    return bodies;
}

} // namespace collision
