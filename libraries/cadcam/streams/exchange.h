#pragma once

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

#include <misc/core/vxMeasurable.h>

/// For objects that are made from their values and then stay as they are: one function names the values in the order
/// of the file, and makes the object from them.
///
///     misc::vxAutoPointer<vxTool> ListTool(auto& archive, const vxWireTool& wire)
///     {
///         const double diameter = Exchange(archive, wire.GetDiameter());
///         const double length = Exchange(archive, wire.GetLength());
///         return Make<vxWireTool>(archive, diameter, length);
///     }
///
/// When it reads, the object that it gets is a usual one, whose values stand for those that old files lack.
namespace cadcam
{

/// Writes the value; the reader gives another one in its place.
template <class T>
T Exchange(RecordWriter& writer, const T& value)
{
    writer(value);
    return value;
}
template <class T>
T Exchange(RecordReader& reader, const T& /*value*/)
{
    return reader.Take<T>();
}

/// Tools of files without units are in millimetres.
measures::vxMeasurable::Units ExchangeUnits(auto& archive, measures::vxMeasurable::Units units)
{
    return archive.IsSince(25) ? Exchange(archive, units) : measures::vxUnitsFactory::Metric;
}

/// The new object; the writer needs none.
template <class T, class... Values>
misc::vxAutoPointer<T> Make(const RecordWriter& /*writer*/, const Values&... /*values*/)
{
    return {};
}
template <class T, class... Values>
misc::vxAutoPointer<T> Make(const RecordReader& /*reader*/, const Values&... values)
{
    return misc::MakeAutoPointer<T>(values...);
}

} // namespace cadcam
