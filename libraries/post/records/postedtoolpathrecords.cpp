/*
 * Carries posted moves to and from binary files through StepFields, a plain record of what a file
 * may hold of one move. One list of fields, ListStep, serves both reading and writing, so both
 * keep the same order. Writing turns each step into fields and lists them; reading lists them and
 * has ToStep check them and build the step. The number of rotary axes, stored once for the
 * toolpath, decides which fields a step has.
 */
#include <post/records/postedtoolpathrecords.h>

#include <post/moves/vxPosted3axMove.h>
#include <post/moves/vxPosted4axMove.h>
#include <post/moves/vxPosted5axMove.h>
#include <post/moves/vxPosted6axMove.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/posted/codes.h>
#include <cadcam/streams/codes.h>

#include <algorithm>

/// The file has the arc's sweep before its rise.
void ListFields(auto& archive, cadcam::Record<vxHelixFitInfo> auto& arc)
{
    archive(arc.direction, arc.kind, arc.signedRadius, arc.centre, arc.machineCentre, arc.place, arc.axis);
    archive.Since(957, arc.sweepAngle, arc.rise);
}

namespace post
{
namespace
{

using cadcam::RecordReader;
using cadcam::RecordWriter;
using Point = vxPostedMove::Point;

/// A posted move as the file has it.
struct StepFields
{
    vxPostedMove::Basics basics = {};
    std::array<double, 3> angles = {};
    AngleState state = AngleState::Determined;
    double time = 0;
    // Files before version 191 lack this flag, so false makes their steps be read with extended
    // data.
    bool hasNoExtendedData = false;
    vxExtendedPostedMove extendedData = {};
    std::optional<vxHelixFitInfo> arc = {};
    std::optional<Point> sawOrientation = {};
    bool flag1 = false;
};

void ListExtendedData(auto& archive, cadcam::Record<vxExtendedPostedMove> auto& data)
{
    archive.Since(92, data.isFirstPointSet);
    // The flag must come before the points, as a reader learns from it whether they follow. Before
    // version 92 it stays false and none are taken.
    if (data.isFirstPointSet)
        archive(data.firstPoint, data.secondPoint, data.valueA);
    archive.Since(103, data.valueB, data.isInserted);
}

void ListStep(auto& archive, cadcam::Record<StepFields> auto& step, std::size_t rotaryAxisCount)
{
    archive(step.basics.point, step.basics.toolpathPoint, step.basics.toolOrientation);
    for (std::size_t axis = 0; axis < rotaryAxisCount; ++axis)
        archive(step.angles[axis]);
    // With fewer than two rotary axes the state isn't stored, and a step that is read back is
    // Determined.
    if (rotaryAxisCount > 1)
        archive(step.state);
    archive(step.basics.feedRate, step.basics.isRapid);
    archive.Since(191, step.hasNoExtendedData);
    // From version 210 on each step has its type. In version 200 only steps with extended data
    // have one; the others stay at Approach.
    if (archive.IsSince(210) || !step.hasNoExtendedData)
        archive.Since(83, step.basics.type);
    archive.Since(41, step.time);
    if (!step.hasNoExtendedData)
        ListExtendedData(archive, step.extendedData);
    archive.Since(373, step.arc);
    if (rotaryAxisCount == 3)
        archive.Since(426, step.sawOrientation);
    archive.Since(432, step.flag1);
}

StepFields ToFields(const PostedStep& step)
{
    StepFields fields{.basics = {.point = step.GetPoint(),
                                 .toolpathPoint = step.GetToolpathPoint(),
                                 .toolOrientation = step.GetToolOrientation(),
                                 .feedRate = step.GetFeedRate(),
                                 .isRapid = step.IsRapid(),
                                 .type = step.GetMoveType()},
                      .state = step.GetAngleState(),
                      .time = step.GetTime(),
                      .hasNoExtendedData = step.IsExtendedDataMissing(),
                      .flag1 = step.GetFlag1()};
    // A move has at most three angles, one for each place; the places left over stay 0.
    std::ranges::copy(step.GetAngles(), fields.angles.begin());
    if (!step.IsExtendedDataMissing())
        fields.extendedData = step.GetExtendedData();
    if (step.GetHelixFitInfo())
        fields.arc = *step.GetHelixFitInfo();
    if (step.HasSawOrientation())
        fields.sawOrientation = step.GetSawOrientation();
    return fields;
}

PostedStep MakeStep(const StepFields& fields, std::size_t rotaryAxisCount)
{
    switch (rotaryAxisCount)
    {
    case 0:
        return PostedStep(vxPosted3axMove(fields.basics));
    case 1:
        return PostedStep(vxPosted4axMove(fields.basics, {fields.angles[0]}));
    case 2:
        return PostedStep(vxPosted5axMove(fields.basics, {fields.angles[0], fields.angles[1]}));
    default:
        return PostedStep(vxPosted6axMove(fields.basics, fields.angles));
    }
}

PostedStep ToStep(const StepFields& fields, std::size_t rotaryAxisCount)
{
    // Both values are raw numbers from the file, so they are checked before a step is built.
    // EndMarker itself is refused too.
    if (fields.state > AngleState::SecondAngleFree)
        throw vxcadcamException(cadcam::codes::UnknownMoveType);
    if (fields.basics.type >= vxPostedMove::EndMarker)
        throw vxcadcamException(cadcam::codes::UnknownEnumTypes);
    PostedStep step = MakeStep(fields, rotaryAxisCount);
    step.SetAngleState(fields.state);
    step.SetTime(fields.time);
    step.SetFlag1(fields.flag1);
    if (!fields.hasNoExtendedData)
        step.SetExtendedData(fields.extendedData);
    if (fields.arc)
        step.SetHelixFitInfo(misc::MakeAutoPointer<vxHelixFitInfo>(*fields.arc));
    if (fields.sawOrientation)
        step.SetSawOrientation(*fields.sawOrientation);
    return step;
}

} // namespace

void Write(RecordWriter& writer, const PostedToolpathRecord& toolpath)
{
    writer(std::uint64_t{toolpath.steps.size()}, static_cast<std::int32_t>(toolpath.rotaryAxisCount));
    for (const PostedStep& step : toolpath.steps)
    {
        const StepFields fields = ToFields(step);
        ListStep(writer, fields, toolpath.rotaryAxisCount);
    }
    writer(toolpath.transform);
}

void Read(RecordReader& reader, PostedToolpathRecord& toolpath)
{
    std::size_t missing = reader.Take<std::size_t>();
    // Files before version 119 don't give the number of rotary axes and are read with two angles
    // for each step.
    std::uint32_t kind = 2;
    reader.Since(119, kind);
    // The angles in StepFields have three places, so a larger number, say 4, is cut to 3 lest
    // ListStep run past them.
    toolpath = {.steps = {}, .rotaryAxisCount = std::min(kind, 3U)};
    for (; missing > 0; --missing)
    {
        // A fresh record for each step keeps fields that the file lacks at their defaults instead
        // of the last step's values.
        StepFields fields;
        ListStep(reader, fields, toolpath.rotaryAxisCount);
        toolpath.steps.push_back(ToStep(fields, toolpath.rotaryAxisCount));
    }
    reader(toolpath.transform);
}

} // namespace post
