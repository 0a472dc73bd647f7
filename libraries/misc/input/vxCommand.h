#pragma once

namespace misc
{

/// Carries out an action of the user.
class vxCommand
{
public:
    virtual ~vxCommand() = default;
    virtual void Execute() = 0;
};

} // namespace misc
