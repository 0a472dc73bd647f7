#pragma once

#include <rovan/verification/stack/bufferedcommands.h>

#include <vector>

/// Cuts that wait, each with what holds for it.
class vxBufferedCmdQueue
{
public:
    [[nodiscard]] bool IsEmpty() const noexcept { return m_cuts.empty(); }
    void AppendCut(const vxBufferedMachiningState& state, const vxBufferedCmd& command);

    /// Gives the cuts to the verifier and forgets them: move by move, in each move one tool after the other, the pieces
    /// of a straight one joined, and with the settings that have changed.
    /// @throws what the verifier throws. All are forgotten then: those that follow would see what a missing one leaves
    void Replay(vxRovanVerifier& verifier);

private:
    struct Cut
    {
        std::uint64_t tool;
        double tag;
        std::size_t settings; ///< their place in m_settings
        vxBufferedCmd command;
    };

    void SortByTools();
    [[nodiscard]] std::size_t AdjustFrame(std::size_t first, float tolerance);

    std::vector<Cut> m_cuts;
    std::vector<vxBufferedSettings> m_settings; ///< most cuts have the same as the one before
};
