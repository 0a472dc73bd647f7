#include <rovan/machine/editing/vxRovanMDef.h>

#include <tests/rovan/host/Host.h>

#include <gtest/gtest.h>

using namespace tests;

namespace
{

/// The job can't go on without the axis, and handlers hear that it is taken off.
TEST(vxRovanFacade, CanBeDestroyedWhileItsMachineIsEdited)
{
    Host host("mill3");
    host.Load(sampleJobs[0]);
    bool isDestroyed = false;
    host.listener.react = [&](const std::string&)
    {
        isDestroyed = true;
        vxRovanFacade::Destroy();
    };
    vxRovanMDefNode axis;
    axis.Name = u"Y";
    host.facade.GetMDef()->GetNodeData(axis);
    host.facade.GetMDef()->RemoveNode(axis);
    EXPECT_TRUE(isDestroyed);
    EXPECT_EQ(host.facade.GetMDef(), nullptr);
}

} // namespace
