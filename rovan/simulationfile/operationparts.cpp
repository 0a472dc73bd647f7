/*
 * Writes and reads spindles and work coordinate points, which have a writer and a reader of their
 * own instead of one common field list. Each reader takes the values in the order in which its
 * writer puts them, so a change on one side needs the same change on the other.
 */
#include <rovan/simulationfile/operationparts.h>

using SpeedMode = vxRovanOperationDefines::TurningSpindleSpeedMode;

void Write(cadcam::RecordWriter& writer, const vxRovanOperationDefines::SpindleInformation& spindle)
{
    const auto speedMode = spindle.GetSpeedMode();
    writer(spindle.GetId(), spindle.GetType(), spindle.GetMode(), speedMode);
    // The speed mode decides how many numbers follow: one for a constant RPM, two for a constant
    // surface speed, none otherwise.
    if (speedMode == SpeedMode::ConstantRPM)
        writer(spindle.GetConstantRPM());
    else if (speedMode == SpeedMode::ConstantSurfaceSpeed)
        writer(spindle.GetConstantSurfaceSpeed(), spindle.GetMaxRPM());
}

void Read(cadcam::RecordReader& reader, vxRovanOperationDefines::SpindleInformation& spindle)
{
    using Spindle = vxRovanOperationDefines::SpindleInformation;
    reader(cadcam::Property(spindle, &Spindle::GetId, &Spindle::SetId),
           cadcam::Property(spindle, &Spindle::GetType, &Spindle::SetType),
           cadcam::Property(spindle, &Spindle::GetMode, &Spindle::SetMode));
    const auto speedMode = reader.Take<SpeedMode>();
    if (speedMode == SpeedMode::ConstantSurfaceSpeed)
    {
        // Taken into a variable first, as C++ doesn't fix the order in which arguments are
        // evaluated, and the maximum RPM comes second in the stream.
        const auto surfaceSpeed = reader.Take<double>();
        spindle.SetConstantSurfaceSpeed(surfaceSpeed, reader.Take<double>());
    }
    else
        spindle.SetConstantRPM(speedMode == SpeedMode::ConstantRPM ? reader.Take<double>() : 0);
}

void Write(cadcam::RecordWriter& writer, const vxRovanOperationDefines::WorkCoordinatePoint& point)
{
    writer(point.GetWorkpieceName(), *point.GetTransforms());
}

void Read(cadcam::RecordReader& reader, vxRovanOperationDefines::WorkCoordinatePoint& point)
{
    point = vxRovanOperationDefines::WorkCoordinatePoint(reader.Take<misc::vxstring>());
    reader(*point.GetTransforms());
}
