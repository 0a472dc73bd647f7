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

void Write(cadcam::RecordWriter& writer, const vxToolpathGraphicOpKeeper<float>& operation);
void Read(cadcam::RecordReader& reader, vxToolpathGraphicOpKeeper<float>& operation);

void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<vxToolPathGraphic<float>>& graphic);
/// Operations that aren't sound are left out. From files before version 167, which only have coloured lines, the
/// toolpath has one operation.
void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<vxToolPathGraphic<float>>& graphic);

} // namespace rovan
