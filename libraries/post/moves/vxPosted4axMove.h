#pragma once

#include <post/moves/PostedMoveOf.h>

namespace post
{

/// A move of a machine with one rotary axis.
class ROVAN_API vxPosted4axMove final : public PostedMoveOf<vxPosted4axMove, 1>
{
public:
    using PostedMoveOf::PostedMoveOf;
};

} // namespace post
