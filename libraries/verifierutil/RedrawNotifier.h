#pragma once

namespace VerifierUtil
{

/// Asks for a new picture.
class RedrawNotifier
{
public:
    virtual ~RedrawNotifier() = default;
    virtual void RequestRedraw() = 0;
};

}
