#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>
#include <rovan/operations/tooljobs/checktooljobs.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/rovan/multistream/compose/Mountings.h>
#include <tests/support/Files.h>

#include <gtest/gtest.h>

namespace
{

TEST(vxRovanMultiStreamOperationBuilder, HandsAPartToTheSubSpindle)
{
    const tests::ApplicationLog log;
    const auto file = tests::DataFile("../samples/machines/millturn/millturn.xml");
    vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
    const auto machine = rovan::vxV2XMLReader(stream).Read();
    const vxRovanOperationsProgramme programme = handover::MakeProgramme();
    vxRovanMultiStreamOperationBuilder builder(programme, machine, nullptr);
    auto operations = builder.BuildMultiStreamOperations();
    vxRovanToolAssociation::CheckToolJobs(operations, *machine);

    std::vector<std::string> steps;
    for (const vxRovanCADCAMInputOperation& operation : operations)
    {
        std::string step = operation.GetComment().ToAscii() + ": " + tests::Describe(operation.GetMountings());
        for (const vxRovanOperationDefines::ToolJob& job : operation.GetToolJobs())
            step += ", " + job.toolName.ToAscii() + " on " + job.kinematicBranch.ToAscii();
        steps.push_back(step);
    }
    const std::vector<std::string> expected = {
        "Mill the first part + Go to the part: workpiece_transform<first_part, tool on main_spindle",
        "Mill the first part + Take the part: sub_workpiece_transform<!first_part@workpiece_transform, "
        "tool on sub_spindle",
        "Mill the second part + Mill the other end: sub_workpiece_transform<!first_part "
        "workpiece_transform<second_part, tool on main_spindle, back_tool on sub_spindle",
    };
    EXPECT_EQ(steps, expected);
}

} // namespace
