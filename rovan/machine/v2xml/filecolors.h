#pragma once

#include <cadcam/stl/vxSTLColorInfo.h>

#include <mmedia/values/vxAppearance.h>

/// STL files carry a colour, which may count instead of that in the machine's file.
namespace rovan
{

/// The appearance gets the colour and the transparency that the file has.
void ApplyFileColors(mmedia::vxAppearance& appearance, const cadcam::vxSTLColorInfo& colors);

/// The other way round. Nothing is written yet.
void TakeColors(cadcam::vxSTLColorInfo& colors, const mmedia::vxAppearance& appearance);

} // namespace rovan
