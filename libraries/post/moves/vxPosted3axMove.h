#pragma once

#include <post/moves/PostedMoveOf.h>

namespace post
{

/// A move of a machine without rotary axes.
class ROVAN_API vxPosted3axMove final : public PostedMoveOf<vxPosted3axMove, 0>
{
public:
    using PostedMoveOf::PostedMoveOf;
};

} // namespace post
