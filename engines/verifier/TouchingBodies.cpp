#include <engines/verifier/TouchingBodies.h>

#include <engines/collision/core/pairs.h>

#include <atomic>

namespace verifier
{
namespace
{

collision::Pose ToPose(const vxRigidFrame& frame)
{
    const vxQuaternion turn = {frame.qw, frame.qx, frame.qy, frame.qz};
    const auto x = RotateByQuaternion(turn, {1, 0, 0});
    const auto y = RotateByQuaternion(turn, {0, 1, 0});
    const auto z = RotateByQuaternion(turn, {0, 0, 1});
    return {cadcam::vxMatrix<double, 3, 3>({x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z}), {frame.x, frame.y, frame.z}};
}

} // namespace

std::uint32_t TouchingBodies::Add(const cadcam::vxTMesh<float>& mesh, float offset, const vxRigidFrame& frame)
{
    static std::atomic<std::uint32_t> next = 1;
    const std::uint32_t id = next++;
    m_bodies.emplace(id, Entry{collision::Body(mesh), offset, ToPose(frame)});
    return id;
}

void TouchingBodies::SetPose(std::uint32_t id, const vxRigidFrame& frame)
{
    if (const auto found = m_bodies.find(id); found != m_bodies.end())
        found->second.pose = ToPose(frame);
}

void TouchingBodies::Enable(std::uint32_t id, bool isEnabled)
{
    if (const auto found = m_bodies.find(id); found != m_bodies.end())
        found->second.isEnabled = isEnabled;
}

std::vector<std::uint32_t> TouchingBodies::FindTouching(const collision::Body& stock, double depth) const
{
    const collision::Pose atOrigin = {cadcam::vxMatrix<double, 3, 3>(), {}};
    const auto isTouching = [&](const Entry& entry)
    {
        // A body that is larger than its mesh touches before that does.
        if (entry.offset > depth)
        {
            const double distance = entry.offset - depth;
            return collision::GetDistance(stock, atOrigin, entry.body, entry.pose, distance) < distance;
        }
        const double meshDepth = depth - entry.offset;
        return collision::CountExceededDepths(stock, atOrigin, entry.body, entry.pose, std::span(&meshDepth, 1)) > 0;
    };
    std::vector<std::uint32_t> touching;
    for (const auto& [id, entry] : m_bodies)
        if (entry.isEnabled && isTouching(entry))
            touching.push_back(id);
    return touching;
}

}
