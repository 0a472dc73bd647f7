#pragma once

#include <cadcam/values/vxTPoint3d.h>

/// A simulation as the hidden window sees it, which drives it by ticks and moves its tool.
class DrivenSimulation
{
public:
    /// Goes on a little, if the simulation runs. Errors go to the notification handlers, not to the caller.
    virtual void Tick() = 0;

    // The tool as it stands in the machine. They throw when there is none.

    [[nodiscard]] virtual cadcam::vxTPoint3d<float> GetToolPosition() const = 0;
    [[nodiscard]] virtual cadcam::vxTPoint3d<float> GetToolAxisDirection() const = 0;
    virtual void MoveToolTo(const cadcam::vxTPoint3d<float>& tip, const cadcam::vxTPoint3d<float>& direction) = 0;

protected:
    ~DrivenSimulation() = default;
};
