#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// The way of the tools as it is drawn.
namespace rovan
{

void ListFields(auto& archive, cadcam::Record<vxToolpathGraphicOpKeeper<float>::vxColor> auto& color)
{
    archive(color.color);
    archive.Since(197, color.colorFlag);
}

void ListFields(auto& archive, cadcam::Record<vxToolpathGraphicOpKeeper<float>::ExtraObject> auto& object)
{
    archive(object.size, object.flag, object.visible);
}

/// Points of a toolpath have doubles in the file, other than those of all else.
void ListPoints(cadcam::RecordWriter& writer, const std::vector<cadcam::vxTPoint3d<float>>& points);
void ListPoints(cadcam::RecordReader& reader, std::vector<cadcam::vxTPoint3d<float>>& points);

void Write(cadcam::RecordWriter& writer, const coloredPolyLine& line);
/// A point in the place of the one before it is left out.
void Read(cadcam::RecordReader& reader, coloredPolyLine& line);

void Write(cadcam::RecordWriter& writer, const vxToolpathGraphicOpKeeper<float>& operation);
void Read(cadcam::RecordReader& reader, vxToolpathGraphicOpKeeper<float>& operation);

void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<vxToolPathGraphic<float>>& graphic);
/// Operations that aren't sound are left out. From files before version 167, which only have coloured lines, the
/// toolpath has one operation.
void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<vxToolPathGraphic<float>>& graphic);

} // namespace rovan
