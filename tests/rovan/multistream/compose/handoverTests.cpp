/*
 * Composes three steps of a hand-over programme on a mill-turn machine that is read from XML. The
 * first part is worked on the main spindle, goes to the sub-spindle with its stock, and is worked
 * there while a second part is on the main spindle. All steps use the same composed operation, so
 * each starts from the mountings that the one before has left, and their order can't be changed.
 */
#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/multistream/compose/vxRovanOperationComposer.h>
#include <rovan/operations/tooljobs/checktooljobs.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/rovan/multistream/compose/Mountings.h>
#include <tests/support/Files.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

namespace
{

TEST(vxRovanOperationComposer, HandsAPartToTheSubSpindle)
{
    const tests::ApplicationLog log;
    const auto file = tests::DataFile("../samples/machines/millturn/millturn.xml");
    vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
    const auto machine = rovan::vxV2XMLReader(stream).Read();
    const vxRovanOperationsProgramme programme = handover::MakeProgramme();
    // The number has to occur in the programme, as the result of the search is dereferenced
    // unchecked. The pointer leads into the programme, which therefore has to outlive the steps.
    const auto getOperation = [&](std::int32_t number)
    { return &*std::ranges::find(programme.GetOperations(), number, &vxRovanCADCAMInputOperation::GetNumber); };

    // Operation 10 goes on in the second step, where 21 fetches the part. The source after "@" is
    // gone in the third step, because the stock has been taken over by then.
    const struct
    {
        StreamPart turret;
        StreamPart subSpindle;
        const char* mountings;
        std::vector<misc::vxstring> workedBranches; ///< what carries the workpieces of the tool jobs
    } steps[] = {
        {{1, getOperation(10), true}, {2, getOperation(20), true}, "workpiece_transform<first_part", {u"main_spindle"}},
        {{1, getOperation(10), true, true, true},
         {2, getOperation(21), true},
         "sub_workpiece_transform<!first_part@workpiece_transform",
         {u"sub_spindle"}},
        {{1, getOperation(11), true},
         {2, getOperation(22), true},
         "sub_workpiece_transform<!first_part workpiece_transform<second_part",
         {u"main_spindle", u"sub_spindle"}},
    };
    const SpindleSynchronization spindles(*machine);
    const vxRovanCADCAMInputOperation::Transforms transforms;
    vxRovanOperationsProgramme::Operations done;
    const vxRovanOperationComposer composer(
        *machine, programme.GetSynchronizationData()->GetStreams(), spindles, transforms, done);
    vxRovanCADCAMInputOperation operation;
    operation.SetEnrichedPostedTP(misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>());
    for (const auto& [turret, subSpindle, mountings, workedBranches] : steps)
    {
        SCOPED_TRACE(subSpindle.operation->GetComment().ToAscii());
        composer.Compose(operation, 1, std::array{turret, subSpindle});
        EXPECT_EQ(tests::Describe(operation.GetMountings()), mountings);

        // Follows Compose, so that the list holds just the earlier steps while one is composed.
        done.push_back(operation);
        // The check gets a copy, which leaves the operation as the next step needs it.
        vxRovanOperationsProgramme::Operations loaded = {operation};
        vxRovanToolAssociation::CheckToolJobs(loaded, *machine);
        std::vector<misc::vxstring> branches;
        for (const vxRovanOperationDefines::ToolJob& job : loaded.front().GetToolJobs())
            branches.push_back(job.kinematicBranch);
        EXPECT_EQ(branches, workedBranches);
    }
}

} // namespace
