#pragma once

#include <engines/verifier/vxRovanVerifier.h>

namespace rovan
{

/// What the verifier is told of a cut beside its way.
struct CutConditions
{
    std::uint32_t tool = 0; ///< as the verifier counts
    bool isRapid = false;
    float feedRate = 0;
    float spindleSpeed = 0;
    double position = 0; ///< see vxRovanVerifier::SetCutTag
    misc::vxstring comment;

    /// They hold for the cuts that follow.
    void Tell(vxRovanVerifier& verifier) const
    {
        verifier.SetCurrentTool(tool);
        verifier.SetRapidMode(isRapid);
        verifier.SetFeed(feedRate);
        verifier.SetSpindleSpeed(spindleSpeed);
        verifier.SetCutTag(position);
        verifier.SetMoveComment(comment);
    }
};

} // namespace rovan
