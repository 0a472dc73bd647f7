/*
 * Edits a machine through its definition nodes while a job is loaded, and checks what the facade
 * does with the rest of its state. A node is looked up by name with GetNodeData, changed, and
 * written back with SetNodeData, removed or highlighted. The tests cover a listener that destroys
 * the facade during an edit, a part moved by the host, and the colours of a cut stock.
 */
#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <tests/rovan/host/Host.h>

#include <gtest/gtest.h>

#include <functional>

using namespace tests;

namespace
{

/// The job can't go on without the axis, and handlers hear that it is taken off.
TEST(vxRovanFacade, CanBeDestroyedWhileItsMachineIsEdited)
{
    Host host("mill3");
    host.Load(sampleJobs[0]);
    bool isDestroyed = false;
    // Set after the job is loaded, so that the edit triggers it and not the loading. The host's
    // destructor calls Destroy once more, which must do no harm.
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

/// As to see whether the tool hits its clamp.
TEST(vxRovanFacade, LeavesPartsWhereItsHostHasPutThem)
{
    const std::pair<const char*, std::function<void(vxRovanFacade&)>> works[] = {
        {"stocks are cut", [](vxRovanFacade& facade) { facade.EnableVerification(true); }},
        {"report", [](vxRovanFacade& facade) { static_cast<void>(facade.SimulateAllAndCreateReport(nullptr)); }}};
    for (const bool isLater : {false, true})
        for (const auto& [name, work] : works)
        {
            SCOPED_TRACE(std::string(name) + (isLater ? " in a later operation" : ""));
            Host host("mill3");
            host.Load(sampleJobs[0]);
            if (isLater)
                host.facade.GoToNextOperation();
            vxRovanMDefNode table;
            table.Name = u"workpiece_transform";
            // Fills in the node's other fields first, so that writing it back changes nothing but
            // the transform.
            host.facade.GetMDef()->GetNodeData(table);
            table.UseProgramTransform = true;
            table.ProgramTransform = vxRovanMDefNode::Matrix::CreateTranslation({0, 0, 90});
            host.facade.GetMDef()->SetNodeData(table);
            // Taken after the table is raised by 90, so it includes the host's transform. If the
            // work put the table back, the tip would differ afterwards.
            const auto tip = host.facade.GetToolTipInWorkpieceCoordinates();
            work(host.facade);
            EXPECT_EQ(host.facade.GetToolTipInWorkpieceCoordinates(), tip);
        }
}

/// While it stands out, it has a single colour.
TEST(vxRovanFacade, GivesAnEditedStockTheColoursOfItsCutsBack)
{
    Host host("mill3");
    host.facade.EnableVerification(true);
    host.Load(sampleJobs[0]);
    // Asks the service anew each time, so a verifier replaced by an edit is not read through an
    // old pointer.
    const auto getDrawMode = [&] { return host.facade.GetVerificationService()->GetVerifier(0)->GetDrawMode(); };
    const std::uint32_t before = getDrawMode();

    vxRovanMDefNode stock;
    stock.Name = u"stock";
    host.facade.GetMDef()->GetNodeData(stock);
    host.facade.GetMDef()->Highlight(stock, false, {1, 0, 0});
    EXPECT_NE(getDrawMode(), before);
    // The stock is edited while it is highlighted: the draw mode to return to is the one from
    // before the highlight, not the one in force during the edit.
    stock.Transparency = 0.5F;
    host.facade.GetMDef()->SetNodeData(stock);
    host.facade.GetMDef()->UnhighlightAll(true);
    EXPECT_EQ(getDrawMode(), before);
}

} // namespace
