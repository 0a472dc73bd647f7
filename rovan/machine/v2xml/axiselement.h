#pragma once

#include <rovan/machine/model/mkdAxis.h>

class TiXmlElement;

/// The element "axis" and its axis.
namespace rovan
{

struct AxisFromFile
{
    misc::vxAutoPointer<mkdAxis> axis;
    bool startsOutsideLimits = false;     ///< then it stands elsewhere: at 0, or between its limits
    std::vector<misc::vxstring> warnings; ///< why it may not move as the user thinks
};

/// @param acceptsAnyStart lets the axis start outside its limits, without a word
/// @throws misc::vxmiscException NoNumberInText for what should be a number and isn't, and what the axis raises
[[nodiscard]] AxisFromFile ReadAxis(const TiXmlElement& element, const misc::vxstring& name, mkdAxis::Units units,
                                    bool acceptsAnyStart);

/// Writes all but the name.
void WriteAxis(TiXmlElement& element, const mkdAxis& axis);

} // namespace rovan
