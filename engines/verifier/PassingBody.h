#pragma once

#include <engines/collision/vxRigidFrame.h>

#include <memory>
#include <vector>

namespace verifier
{

class Solid;

/// Something that comes by the stock without removing anything, as that sees it.
struct PassingBody
{
    /// A part of the way, gone in one go as by vxRovanVerifier::Cut.
    struct Stretch
    {
        vxRigidFrame from;
        vxRigidFrame to;
    };

    std::shared_ptr<const Solid> solid;
    std::vector<Stretch> way;
};

}
