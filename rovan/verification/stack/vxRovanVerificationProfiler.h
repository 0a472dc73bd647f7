/*
 * Counts cuts of all five kinds on their way to the decorated verifier, in a number that belongs
 * to the caller. Its place in a chain decides what it sees: behind a decorator that holds cuts
 * back, it counts them only when they are replayed, with joined pieces as one.
 */
#pragma once

#include <engines/verifier/vxKervaDecorator.h>

/// Counts the cuts that reach a verifier since its last StopCutting.
class vxRovanVerificationProfiler final : public vxKervaDecorator
{
public:
    /// @param count begins at 0; must live as long as this
    vxRovanVerificationProfiler(misc::vxAutoPointer<vxRovanVerifier> verifier, std::uint32_t& count)
        : vxKervaDecorator(std::move(verifier)), m_count(count)
    {
        m_count = 0;
    }

    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override
    {
        // Counted before it is passed on, so a cut that throws is included.
        ++m_count;
        vxKervaDecorator::Cut(from, to);
    }
    void TurningCut(const vxRigidFrame& from, const vxRigidFrame& to) override
    {
        ++m_count;
        vxKervaDecorator::TurningCut(from, to);
    }
    void ThreadCut(const vxRigidFrame& from, const vxRigidFrame& to, float value2, float value3, bool value4) override
    {
        ++m_count;
        vxKervaDecorator::ThreadCut(from, to, value2, value3, value4);
    }
    void CircularCut(const vxRigidFrame& from, const vxRigidFrame& to, const Point& centre, const Point& axis) override
    {
        ++m_count;
        vxKervaDecorator::CircularCut(from, to, centre, axis);
    }
    void CircularSweepCut(const vxRigidFrame& pose, float value1, const Point& value2, const Point& value3,
                          float value4, float value5) override
    {
        ++m_count;
        vxKervaDecorator::CircularSweepCut(pose, value1, value2, value3, value4, value5);
    }
    void StopCutting() override
    {
        // Back to 0 even if the call below throws.
        m_count = 0;
        vxKervaDecorator::StopCutting();
    }

private:
    // Not owned; two profilers sharing one number would reset each other's count.
    std::uint32_t& m_count;
};
