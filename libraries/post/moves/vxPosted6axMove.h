#pragma once

#include <post/moves/PostedMoveOf.h>

namespace post
{

/// A move of a machine with three rotary axes. One that guides a saw also has a direction to cut in.
class ROVAN_API vxPosted6axMove final : public PostedMoveOf<vxPosted6axMove, 3>
{
public:
    using PostedMoveOf::PostedMoveOf;
};

} // namespace post
