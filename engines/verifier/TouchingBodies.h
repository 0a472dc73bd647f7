#pragma once

#include <engines/verifier/PassingBody.h>
#include <engines/verifier/core/Stock.h>

#include <map>

namespace verifier
{

/// See vxRovanVerifier::IsReachedBy.
[[nodiscard]] bool IsReachedBy(const Stock& stock, const PassingBody& body, float distance);

/// What stands around the stock and may touch it: jaws, clamps, pieces that fall off.
class TouchingBodies
{
public:
    /// @param offset by which the body is larger than its mesh
    /// @returns a number that no other body in this process has had
    std::uint32_t Add(const cadcam::vxTMesh<float>& mesh, float offset, const vxRigidFrame& frame);

    // Unknown numbers are ignored.
    void SetPose(std::uint32_t id, const vxRigidFrame& frame);
    void Enable(std::uint32_t id, bool isEnabled);
    void Remove(std::uint32_t id) { m_bodies.erase(id); }

    /// The numbers of the bodies that are deeper in the stock than this, in ascending order.
    [[nodiscard]] std::vector<std::uint32_t> FindTouching(const Stock& stock, float depth) const;

private:
    struct Entry
    {
        PassingBody body;
        float offset;
        bool isEnabled = true;
    };

    std::map<std::uint32_t, Entry> m_bodies;
};

}
