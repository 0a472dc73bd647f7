/*
 * Merges a sample programme of two streams, in which a part goes from the main spindle to the
 * sub-spindle, and compares the outcome as text. DescribeSteps gives one string for each merged
 * operation, made of its mountings and its tool jobs. The test moves the marker at which the
 * turret waits, and expects the same steps again after SwapStreams has exchanged the stream
 * numbers.
 */
#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>
#include <rovan/operations/tooljobs/checktooljobs.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/rovan/multistream/compose/Mountings.h>
#include <tests/support/Files.h>

#include <gtest/gtest.h>

#include <set>

namespace
{

using SynchronizationData = vxRovanOperationsSynchronizationData;

/// The same streams in the opposite order.
misc::vxAutoPointer<SynchronizationData> SwapStreams(const SynchronizationData& data)
{
    // Turns 1 into 2 and 2 into 1. It holds for exactly two streams with these numbers: a stream 3
    // would become 0.
    const auto swap = [](std::uint64_t stream) { return 3 - stream; };
    SynchronizationData::Streams streams;
    for (const auto& [stream, operations] : data.GetStreams())
        streams.emplace(swap(stream), operations);
    // A copy, so the data passed in stays as it is. Markers must be renumbered like the streams,
    // or they would name a stream that doesn't run their operation.
    SynchronizationData::StreamsSyncMarkers markers = data.GetStreamsSyncMarkers();
    for (auto& [group, places] : markers)
        for (SynchronizationData::StreamPositionMarker& place : places)
            place.stream = swap(place.stream);
    return misc::MakeAutoPointer<SynchronizationData>(streams, markers);
}

/// What is mounted, and which tools work where, for each operation.
std::vector<std::string> DescribeSteps(const vxRovanOperationsProgramme& programme,
                                       const misc::vxAutoPointer<rovan::vxRovanMachDef>& machine)
{
    vxRovanMultiStreamOperationBuilder builder(programme, machine, nullptr);
    auto operations = builder.BuildMultiStreamOperations();
    vxRovanToolAssociation::CheckToolJobs(operations, *machine);
    std::vector<std::string> steps;
    for (const vxRovanCADCAMInputOperation& operation : operations)
    {
        // Sorted and without duplicates, so that the order in which the streams bring in their
        // jobs doesn't show. Hence back_tool stands before tool in the expected text.
        std::set<std::string> works;
        for (const vxRovanOperationDefines::ToolJob& job : operation.GetToolJobs())
            works.insert(", " + job.toolName.ToAscii() + " on " + job.kinematicBranch.ToAscii());
        steps.push_back(tests::Describe(operation.GetMountings()));
        for (const std::string& work : works)
            steps.back() += work;
    }
    return steps;
}

struct HandOverCase
{
    const char* name;
    SynchronizationData::OperationPositionMarker wait; ///< of the turret, until the part is out of the main spindle
    std::vector<std::string> steps;
};

TEST(vxRovanMultiStreamOperationBuilder, HandsAPartToTheSubSpindle)
{
    const tests::ApplicationLog log;
    const auto file = tests::DataFile("../samples/machines/millturn/millturn.xml");
    vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
    const auto machine = rovan::vxV2XMLReader(stream).Read();
    const std::string millFirst = "workpiece_transform<first_part, tool on main_spindle";
    const std::string take = "sub_workpiece_transform<!first_part@workpiece_transform, tool on sub_spindle";
    const std::string millBoth = "sub_workpiece_transform<!first_part workpiece_transform<second_part, "
                                 "back_tool on sub_spindle, tool on main_spindle";
    // With the wait in operation 11 instead of 10, one more step with the first part in the main
    // spindle comes before the part is taken.
    const HandOverCase cases[] = {
        {"after the first part", {10, 10}, {millFirst, take, millBoth}},
        {"before the second one, which can't come until then", {11, 1}, {millFirst, millFirst, take, millBoth}},
    };
    for (const auto& [name, wait, steps] : cases)
    {
        // Made anew for each case, since its synchronization data is replaced twice below.
        vxRovanOperationsProgramme programme = handover::MakeProgramme();
        SynchronizationData::StreamsSyncMarkers markers = programme.GetSynchronizationData()->GetStreamsSyncMarkers();
        // Replaces the position of the first marker in group 2, which is the one of the turret; at
        // throws if the sample has no such group.
        markers.at(2).front().position = wait;
        programme.SetSynchronizationData(
            misc::MakeAutoPointer<SynchronizationData>(programme.GetSynchronizationData()->GetStreams(), markers));
        EXPECT_EQ(DescribeSteps(programme, machine), steps) << name;
        programme.SetSynchronizationData(SwapStreams(*programme.GetSynchronizationData()));
        EXPECT_EQ(DescribeSteps(programme, machine), steps) << name << ", with the streams in the opposite order";
    }
}

} // namespace
