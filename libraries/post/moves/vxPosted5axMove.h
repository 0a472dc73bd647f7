#pragma once

#include <post/moves/PostedMoveOf.h>

namespace post
{

/// A move of a machine with two rotary axes.
class ROVAN_API vxPosted5axMove final : public PostedMoveOf<vxPosted5axMove, 2>
{
public:
    using PostedMoveOf::PostedMoveOf;
};

} // namespace post
