#pragma once

#include <rovan/verification/stock/CutConditions.h>

#include <vector>

namespace rovan
{

/// Wires go along contours of many short moves. Those that follow each other straight are held back and cut as one.
class WireCuts
{
public:
    explicit WireCuts(vxRovanVerifier& verifier) noexcept : m_verifier(verifier) {}

    /// @param reach up to which moves are joined
    void Cut(const CutConditions& conditions, const vxRigidFrame& from, const vxRigidFrame& to, double reach);
    /// Makes the cuts that were held back.
    void Flush()
    {
        if (!m_held.empty())
            IssueAll();
    }
    /// Drops them.
    void Forget() noexcept { m_held.clear(); }

private:
    /// Of one tool.
    struct HeldCut
    {
        CutConditions conditions;
        std::vector<vxRigidFrame> way;
    };

    [[nodiscard]] bool IsJoinable(const HeldCut& held, const CutConditions& conditions, const vxRigidFrame& to,
                                  double reach) const;
    void Issue(const HeldCut& held);
    void IssueAll();

    vxRovanVerifier& m_verifier;
    std::vector<HeldCut> m_held;
};

} // namespace rovan
