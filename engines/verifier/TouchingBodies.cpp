/*
 * Finds which bodies around the stock reach into it, without changing the stock. A body is
 * presented as cuts that remove nothing and merely check one part, one for each stretch of its
 * way. TouchingBodies keeps such bodies under their numbers, each with a way that starts and ends
 * in the same pose, and asks about those that are enabled.
 */
#include <engines/verifier/TouchingBodies.h>

#include <atomic>

namespace verifier
{

bool IsReachedBy(const Stock& stock, const PassingBody& body, float distance)
{
    // The cuts point to these three, so they must live until the stock has answered.
    const Bodies nothing; // that would be removed
    const Bodies bodies = {{}, {body.solid}};
    const CheckedPart part = {.bodies = &bodies, .distance = distance, .isCutting = false};
    std::vector<Cut> cuts;
    for (const auto& [from, to] : body.way)
        cuts.push_back({{from, to, &nothing}, std::span(&part, 1)});
    return stock.IsTouched(*body.solid, cuts);
}

std::uint32_t TouchingBodies::Add(const cadcam::vxTMesh<float>& mesh, float offset, const vxRigidFrame& frame)
{
    // Shared by all objects and atomic, as verifiers in several threads may add bodies.
    static std::atomic<std::uint32_t> next = 1;
    const std::uint32_t id = next++;
    m_bodies.emplace(id, Entry{{std::make_shared<const Solid>(mesh), {{frame, frame}}}, offset});
    return id;
}

void TouchingBodies::SetPose(std::uint32_t id, const vxRigidFrame& frame)
{
    if (const auto found = m_bodies.find(id); found != m_bodies.end())
        found->second.body.way = {{frame, frame}};
}

void TouchingBodies::Enable(std::uint32_t id, bool isEnabled)
{
    if (const auto found = m_bodies.find(id); found != m_bodies.end())
        found->second.isEnabled = isEnabled;
}

std::vector<std::uint32_t> TouchingBodies::FindTouching(const Stock& stock, float depth) const
{
    std::vector<std::uint32_t> touching;
    // With an offset of 0.5 and a depth of 0.1, it's enough to come within 0.4. Without an offset
    // the distance is -0.1, so the mesh must reach that deep into the stock.
    for (const auto& [id, entry] : m_bodies)
        if (entry.isEnabled && IsReachedBy(stock, entry.body, entry.offset - depth))
            touching.push_back(id);
    return touching;
}

}
