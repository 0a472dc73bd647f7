#pragma once

#include <rovan/notify/vxRovanPluginNotificationHandler.h>

namespace tests
{

/// Counts the frames of all views.
class FrameCounter final : public vxRovanPluginNotificationHandler
{
public:
    void OnRender() override { ++count; }
    int count = 0;
};

} // namespace tests
