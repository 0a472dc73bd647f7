/*
 * Defines how transforms, posting parameters, dynamics and machine definitions lie in binary
 * files. The List functions name the fields once in file order, for reading and writing alike, and
 * Since leaves out fields that an older file lacks. Reading starts from defaults fit for the
 * file's version, takes what is there, then derives or repairs the rest before the object is made.
 * A machine goes through a MachineDescription, which Describe fills from a machine and
 * CreateMachDef turns back into one.
 */
#include <post/records/settingrecords.h>

#include <post/machines/machinekinds.h>
#include <post/records/ByteEnum.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <cmath>

namespace cadcam
{

void Write(RecordWriter& writer, const post::Transform& transform)
{
    if (!transform)
        return writer(misc::vxstring(u"VX_NULL"));
    writer(misc::vxstring(u"VALIDE"), *transform);
}

void Read(RecordReader& reader, post::Transform& transform)
{
    transform = nullptr;
    // Files before version 181 have no word here, so none may be taken from them. A word other
    // than VALIDE leaves the transform null.
    if (reader.IsSince(181) && reader.Take<misc::vxstring>() == u"VALIDE")
        transform = misc::MakeAutoPointer<vxMatrix<double, 4, 4>>(reader.Take<vxMatrix<double, 4, 4>>());
}

} // namespace cadcam

namespace post
{
namespace
{

using cadcam::RecordReader;
using cadcam::RecordWriter;
using MachineDescription = vxMachDefUtils::MachineDescription;
using Units = measures::vxMeasurable::Units;
using Point = vxMachDef::Point;

// Parameters

/// In old files a flag or two stand for what has become a choice.
vxQDLParam::PoleHandling TakeOldPoleHandling(RecordReader& reader)
{
    // No flag is stored before version 156, one up to 161 and two from 162 on. A single true in
    // version 160 gives UseRotationAngleAroundPole, but true and false in version 163 give
    // LinearInterpolation.
    if (!reader.IsSince(156))
        return vxQDLParam::FreezeAngleAroundPole;
    const bool isSet = reader.Take<bool>();
    if (!reader.IsSince(162))
        return isSet ? vxQDLParam::UseRotationAngleAroundPole : vxQDLParam::FreezeAngleAroundPole;
    // Both flags are taken before either is judged, since a short-circuit would leave the second
    // in the stream and shift all that follows.
    const bool isSmoothed = reader.Take<bool>();
    return isSet || isSmoothed ? vxQDLParam::LinearInterpolation : vxQDLParam::FreezeAngleAroundPole;
}

void ListLimits(auto& archive, cadcam::Record<vxQDLParam> auto& parameters)
{
    archive.Since(16,
                  cadcam::Property(parameters, &vxQDLParam::GetPoleAngleTolDegree, &vxQDLParam::SetPoleAngleTolDegree));
    // Only a reader meets old forms, and the branch that calls Take isn't compiled for a writer.
    if constexpr (std::remove_reference_t<decltype(archive)>::IsReading)
        if (!archive.IsSince(185))
        {
            // Versions 16 to 184 have a flag instead of the byte, and earlier ones nothing, which
            // counts as NoLimits.
            const bool areKept = archive.IsSince(16) && archive.template Take<bool>();
            parameters.machineLimits = areKept ? vxQDLParam::AllLimits : vxQDLParam::NoLimits;
            return;
        }
    archive(ByteEnum(parameters.machineLimits));
}

void ListPoleHandling(auto& archive, cadcam::Record<vxQDLParam> auto& parameters)
{
    if constexpr (std::remove_reference_t<decltype(archive)>::IsReading)
        if (!archive.IsSince(165))
        {
            parameters.poleHandling = TakeOldPoleHandling(archive);
            return;
        }
    archive(ByteEnum(parameters.poleHandling));
}

void ListParameters(auto& archive, cadcam::Record<vxQDLParam> auto& p)
{
    // The order is that of the file. A new field belongs at the end under a version of its own,
    // since a shift further up would put later fields out of step with existing files.
    archive(p.autoAnglePair,
            p.angleSelectOtherPair,
            p.angleChangeLimit,
            p.interpolationStep,
            p.interpolationDist,
            p.interpolationDistEnable,
            p.retractDistForLargeAngleChange);
    ListLimits(archive, p);
    archive.Since(55,
                  p.angleTolForMachineLimits,
                  ByteEnum(p.startAngleType),
                  ByteEnum(p.solutionForStartAngleType),
                  p.preferredStartAngle);
    archive.Since(100, p.interpolationRapidRateDistEnable);
    ListPoleHandling(archive, p);
    archive.Since(181, p.toolpathAlignmentEnable);
    archive.Since(220, ByteEnum(p.interpolationType), p.retractToolAtMaxEnable);
    archive.Since(342, p.toolpathTolerance, p.startRotationAngleEnable);
    archive.Since(361, p.firstSolutionCloseTo0Enable);
    archive.Since(389,
                  p.interpolationStepEnable,
                  p.interpolationRapidRateStepEnable,
                  p.interpolationRapidRateStep,
                  p.interpolationRapidRateDist);
    archive.Since(390, p.filterDuplicateMoves);
    archive.Since(461, p.retractAndRewindEnable, p.retractAndRewindAngleEnable, p.retractAndRewindAngleStep);
    archive.Since(786, ByteEnum(p.solutionForStartTranslation));
    archive.Since(1021, p.limitLinearAxisTravel);
    archive.Since(1024, p.customStartTranslation);
    archive.Since(1095, p.transformResetFlag);
}

/// Old files had fewer steps, which stood for more.
void DeriveMissingSteps(const RecordReader& reader, vxQDLParam& p)
{
    // This needs the values that the file gave, so it runs after ListParameters. A version 300
    // file with an interpolation step of 2 gets 2 for rapid moves here and, further down, for
    // rewinding.
    if (!reader.IsSince(389))
    {
        p.interpolationRapidRateStep = p.interpolationStep;
        p.interpolationRapidRateDist = p.interpolationDist;
    }
    if (!reader.IsSince(398))
    {
        // Before version 398 a switch for rapid moves counts only along with the general one:
        // rapid on with general off is read as off.
        p.interpolationRapidRateDistEnable = p.interpolationRapidRateDistEnable && p.interpolationDistEnable;
        p.interpolationRapidRateStepEnable = p.interpolationRapidRateStepEnable && p.interpolationStepEnable;
    }
    if (!reader.IsSince(461))
        p.retractAndRewindAngleStep = p.interpolationStep;
}

/// Those that files had before some fields came, where they differ from today's.
vxQDLParam MakeOldParameters(const RecordReader& reader, Units units)
{
    constexpr double OldPoleTolerance = 0.57;
    vxQDLParam parameters(units);
    // The versions match those in ListLimits and ListParameters, which leave the same fields out
    // for older files, so that the values set here stay.
    if (!reader.IsSince(16))
        parameters.SetPoleAngleTolDegree(OldPoleTolerance);
    if (!reader.IsSince(100))
        parameters.interpolationRapidRateDistEnable = false;
    return parameters;
}

// Machines

void ListAxes(auto& archive, cadcam::Record<MachineDescription> auto& machine)
{
    const bool hasFixedAxis = machine.type == vxMachDef::SixAxis;
    // The type's number doubles as the number of rotary axes: 2 lists two, and 4 is capped at
    // three.
    const std::size_t count = std::min<std::size_t>(machine.type, 3);
    const auto list = [&](auto member, std::size_t number)
    {
        // One member is listed for all axes before the next member. For two axes that is both
        // directions, both points, both minima, then both maxima.
        for (std::size_t index = 0; index < number; ++index)
            archive(machine.rotaryAxes[index].*member);
    };
    archive(machine.basics.spindleDirection);
    list(&RotaryAxis::direction, count);
    list(&RotaryAxis::point, count);
    // The third axis of a six-axis machine has no minimum in the file, which thus holds two minima
    // and three maxima.
    list(&RotaryAxis::minimum, hasFixedAxis ? 2 : count);
    list(&RotaryAxis::maximum, count); // a fixed axis stands at it
}

void ListKind(auto& archive, cadcam::Record<MachineDescription> auto& machine)
{
    if (machine.type == vxMachDef::FourAxis)
        archive(machine.rotationType4ax);
    if (machine.type == vxMachDef::FiveAxis)
        archive(machine.rotationType5ax);
    if (machine.type == vxMachDef::SixAxis)
        archive.template Drop<std::int32_t>(0, 243);
    ListAxes(archive, machine);
    if (machine.type == vxMachDef::SixAxis)
        for (auto& position : machine.positions)
            archive.Since(226, position);
    if (machine.type == vxMachDef::ChainSaw)
    {
        for (auto& position : machine.positions)
            archive(position);
        archive(machine.sawDirection);
    }
}

MachineDescription Describe(const vxMachDef& machine)
{
    MachineDescription description{.type = machine.GetMachineType(),
                                   .basics = {.units = machine.GetUnits(),
                                              .spindleDirection = machine.GetSpindleDirection(),
                                              .linearAxes = machine.GetLinearAxes(),
                                              .transforms = machine.GetTransforms(),
                                              .mode = machine.GetMachineMode()}};
    std::ranges::copy(machine.GetRotaryAxes(), description.rotaryAxes.begin());
    std::ranges::copy(machine.GetPositions(), description.positions.begin());
    if (machine.GetMachineType() == vxMachDef::FourAxis)
        description.rotationType4ax = machine.GetPositions().front();
    if (machine.GetMachineType() == vxMachDef::FiveAxis)
        description.rotationType5ax = static_cast<const vx5axMachDef&>(machine).GetRotationType();
    if (machine.GetMachineType() == vxMachDef::ChainSaw)
        description.sawDirection = static_cast<const vx6axCSMachDef&>(machine).GetSawDirection();
    return description;
}

/// There are no kinematics for others.
void CheckKind(const MachineDescription& machine)
{
    const bool isKnown = machine.type <= vxMachDef::ChainSaw;
    const bool is5ax = machine.type == vxMachDef::FiveAxis;
    if (!isKnown || (is5ax && (machine.rotationType5ax < vx5axMachDef::TableTableWithoutTool ||
                               machine.rotationType5ax > vx5axMachDef::TableTable)))
        throw vxPostException(codes::UnknownMachineType);
}

/// No machine can use a second rotary axis that lies along the spindle; it had been written in the wrong place, or
/// wrongly.
void RepairSecondAxis(RecordReader& reader, MachineDescription& machine)
{
    constexpr double Tolerance = cadcam::Rounding * cadcam::Rounding;
    Point& first = machine.rotaryAxes[0].direction;
    Point& second = machine.rotaryAxes[1].direction;
    const Point& spindle = machine.basics.spindleDirection;
    if (!cadcam::AreParallel(spindle, second, Tolerance))
        return;
    // The first axis is usable as the second, so the two directions change places; points and
    // limits keep theirs.
    if (!cadcam::AreParallel(spindle, first, Tolerance))
    {
        std::swap(first, second);
        reader.GetLostData().push_back(cadcam::LostData::RotaryAxesExchanged);
        return;
    }
    // Both axes lie along the spindle, so the second becomes a direction at right angles to it.
    // For (0, 0, 1) that is (-1, 0, 0), for (0, 1, 0) it is (0, 0, -1). Choosing by the larger of
    // x and y keeps the result from being zero.
    const Point d = cadcam::GetNormalized(second);
    second = cadcam::GetNormalized(std::abs(d.x) >= std::abs(d.y) ? Point{-d.z, 0, d.x} : Point{0, d.z, -d.y});
    reader.GetLostData().push_back(cadcam::LostData::SecondRotaryAxisTurned);
}

vxMachDef::MachineMode GuessMode(const MachineDescription& machine) noexcept
{
    if (machine.type == vxMachDef::ChainSaw)
        return vxMachDef::Contour;
    const bool isLathe =
        machine.type == vxMachDef::FiveAxis && (machine.rotaryAxes[0].IsLocked() || machine.rotaryAxes[1].IsLocked());
    return isLathe ? vxMachDef::Turning : vxMachDef::Milling;
}

} // namespace

void Write(RecordWriter& writer, const vxQDLParam& parameters)
{
    writer(parameters.GetUnits());
    ListParameters(writer, parameters);
}

void Read(RecordReader& reader, misc::vxAutoPointer<vxQDLParam>& parameters)
{
    const auto takeOldUnits = [&]
    { return reader.Take<bool>() ? measures::vxUnitsFactory::Metric : measures::vxUnitsFactory::Inch; };
    // The units come first because the defaults are made from them. Files before version 25 have a
    // flag instead, true for metric.
    vxQDLParam read = MakeOldParameters(reader, reader.IsSince(25) ? reader.Take<Units>() : takeOldUnits());
    ListParameters(reader, read);
    DeriveMissingSteps(reader, read);
    // The caller's pointer changes only here, so it keeps its old parameters if reading throws.
    parameters = misc::MakeAutoPointer<vxQDLParam>(read);
}

void Write(RecordWriter& writer, const vxMachDynamics& dynamics)
{
    writer(dynamics.GetUnits(), dynamics.feedRate, dynamics.rapidRate, dynamics.toolChangeTime);
}

void Read(RecordReader& reader, vxMachDynamics& dynamics)
{
    // A file before version 262 leaves default dynamics, not those that the caller had.
    dynamics = vxMachDynamics();
    if (!reader.IsSince(262))
        return;
    dynamics = vxMachDynamics(reader.Take<Units>());
    reader(dynamics.feedRate, dynamics.rapidRate, dynamics.toolChangeTime);
}

void Write(RecordWriter& writer, const vxMachDef& machine)
{
    const MachineDescription description = Describe(machine);
    const LinearAxes& axes = machine.GetLinearAxes();
    writer(machine.GetUnits(), machine.GetMachineType());
    ListKind(writer, description);
    writer(axes.minimum, axes.maximum, axes.x, axes.y, axes.z);
    writer(machine.GetTransforms().tool, machine.GetTransforms().workpiece);
    const auto& dynamicDirection = machine.GetDynamicDirection();
    // Read takes these two as one optional, so the flag has to come right before the direction.
    writer(!dynamicDirection.IsNull());
    if (dynamicDirection)
        writer(*dynamicDirection);
    writer(ByteEnum(description.basics.mode));
}

void Read(RecordReader& reader, misc::vxAutoPointer<vxMachDef>& machine)
{
    // Files before version 109 don't give a type and are read as five-axis machines.
    MachineDescription read{.type = vxMachDef::FiveAxis, .basics = {.validates = false}};
    LinearAxes& axes = read.basics.linearAxes;
    reader.Since(25, read.basics.units);
    reader.Since(109, read.type);
    // The type is checked before ListKind, which relies on it, and again after, since the rotation
    // type is only then read from the file.
    CheckKind(read);
    ListKind(reader, read);
    CheckKind(read);
    // This has to happen before CreateMachDef makes the machine. What was changed is noted in the
    // reader's lost data, which ReadBinaryPostDefinition passes on.
    if (read.type == vxMachDef::FiveAxis && !reader.IsSince(436))
        RepairSecondAxis(reader, read);
    reader.Since(16, axes.minimum, axes.maximum);
    reader.Since(205, axes.x, axes.y, axes.z);
    reader.Since(282, read.basics.transforms.tool, read.basics.transforms.workpiece);
    std::optional<Point> dynamicDirection;
    reader.Since(383, dynamicDirection);
    // The guess needs the rotary axes from ListKind and holds for files before version 449; newer
    // ones overwrite it.
    read.basics.mode = GuessMode(read);
    reader.Since(449, ByteEnum(read.basics.mode));
    machine = vxMachDefUtils::CreateMachDef(read);
    if (dynamicDirection)
        machine->SetDynamicDirection(misc::MakeAutoPointer<Point>(*dynamicDirection));
}

} // namespace post
